#pragma once

#include "core/events/BaseEvent.h"
#include "framework/Singleton.h"

// The player has agreed to how the game handles his data.
class PrivacyAcceptedEvent : public BaseEvent {
public:
    PrivacyAcceptedEvent() : BaseEvent("PRIVACY_ACCEPTED") {}
};

// The player's consent, which comes before everything else. The device and the save both remember it: neither
// a new device nor a lost save asks again. But whoever has agreed while nobody was listening is asked once
// more as soon as somebody does: after an update that brings a server, for example.
class PrivacyModel : public Singleton<PrivacyModel> {
public:
    // Whether the player has agreed to all that the game does. Until then nothing of him leaves the device.
    bool HasAgreed() const;
    // Whether anybody beyond this device hears how the player plays.
    bool HasListeners() const;
    bool ShouldShowPrivacy() const;
    // Asks the player; false when that isn't possible.
    bool TryToShowPrivacy();
    // Notes that the player has been asked. The device takes any answer for a yes from then on: only the save
    // keeps a no.
    void SetPrivacyAgreed(bool agreed);

private:
    friend class Singleton<PrivacyModel>;
};
