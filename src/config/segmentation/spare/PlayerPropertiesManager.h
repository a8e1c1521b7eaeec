#pragma once

#include <memory>
#include <string_view>

#include "framework/Manager.h"

namespace QuorraKit::Network::API::Protocol {
class Personas;
}

// How likely it is that a player buys something.
enum class PlayerPurchaseType {
    UNKNOWN = 0,
    PAID = 1,
    HIGH_POSSIBILITY_TO_PAY = 2,
    LOW_POSSIBILITY_TO_PAY = 3,
    NO_POSSIBILITY_TO_PAY = 4
};

// What the server knows of the player, and what the device tells it of him, with his name and mail address if
// he has given them. So it only runs where somebody has asked for it: no other part of the game does.
class PlayerPropertiesManager : public Manager<PlayerPropertiesManager> {
public:
    using Personas = QuorraKit::Network::API::Protocol::Personas;

    PlayerPropertiesManager();
    ~PlayerPropertiesManager() override;

    // Asks the server and tells it, at once; from then on both come by themselves, every few minutes.
    void Init(Callback<bool> synced);
    // False at once while another question is on its way.
    void Sync(Callback<bool> synced = {});
    void Upload();
    void ManualUpload();

    // What the server has said last, and whether it has in this run.
    const Personas& PlayerProperties() const { return *personas_; }
    bool IsInitialized() const { return isInitialized_; }

    PlayerPurchaseType PurchaseType() const { return type_; }
    void FetchPlayerPurchaseType();
    // What the makers say of players who came through the same advertisement.
    void FetchMarketingOverrides(Callback<PlayerPurchaseType> found);
    // Whether a text contains another, in whatever letters, and with or without blanks.
    static bool FuzzyContains(std::string_view text, std::string_view part);

    void Frame() override;

private:
    void Load();
    void Save() const;
    void TakeOverride(PlayerPurchaseType type);

    std::unique_ptr<Personas> personas_;
    PlayerPurchaseType type_ = PlayerPurchaseType::UNKNOWN;
    float syncTimer_ = 0, uploadTimer_ = 0;  // Seconds.
    bool isSyncing_ = false, isInitialized_ = false;
};
