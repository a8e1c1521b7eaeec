#pragma once

#include <cstdint>
#include <string>

#include "engine/objects/Component.h"

class AnalyticsService;

// Brings up the service that counts and gathers errors, once the player has agreed, and tells it who he is.
// By the token that comes back pushes find this device, so the game's server gets it, however long that
// takes.
class CrashlyticsInit : public Component {
public:
    // `ready` is called when the service can be used; never, when it can't.
    void Begin(AnalyticsService& service, Callback<> ready);
    void Frame() override;

private:
    void StartService();
    void OnStarted(const std::string& problem);
    void OnTokenReceived(const std::string& token);
    void BindToken(const std::string& token);
    Routine BindAgain();

    AnalyticsService* service_ = nullptr;
    Callback<> ready_;
    bool isReady_ = false;
    std::uint64_t userId_ = 0;   // The player that the service knows.
    bool tokenUpdated_ = false;  // The server doesn't have it yet.
};
