#pragma once

#include <memory>
#include <string>

#include "engine/system/Pending.h"
#include "framework/Singleton.h"
#include "plugins/IUserLogin.h"

class AdjustPlugin;
class SocialNetwork;

// The outside service that counts what players do.
class FirebasePlugin {
public:
    void TrackEvent(const std::string& eventId, double seconds, const std::string& info) {
        Pending("FirebasePlugin::TrackEvent");
    }
};

// Starts the services of other makers, in their fixed order.
class SDK : public Singleton<SDK> {
public:
    FirebasePlugin* firebasePlugin = nullptr;  // None where the game runs without it.
    AdjustPlugin* adjustPlugin = nullptr;      // The same.
    IUserLogin* loginService = nullptr;        // With which the player can sign in.
    std::unique_ptr<SocialNetwork> socialNetwork;

    UserLoginDispatcher loginDispatcher, AppleLoginDispatcher;

    void Initialize(bool isLowPowerDevice);

private:
    friend class Singleton<SDK>;
    SDK();
    ~SDK();

    std::unique_ptr<IUserLogin> facebook_;
};
