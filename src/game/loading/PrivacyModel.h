#pragma once

#include "core/events/BaseEvent.h"
#include "framework/Singleton.h"

// The player has agreed to how the game handles his data.
class PrivacyAcceptedEvent : public BaseEvent {
public:
    PrivacyAcceptedEvent() : BaseEvent("PRIVACY_ACCEPTED") {}
};

// The player's consent, which comes before everything else. The device and the save both remember it: neither
// a new device nor a lost save asks again.
class PrivacyModel : public Singleton<PrivacyModel> {
public:
    // Whether he has agreed. Until then nothing about him leaves the device.
    bool HasAgreed() const;
    bool ShouldShowPrivacy() const;
    // Asks the player; false when that isn't possible.
    bool TryToShowPrivacy();
    void SetPrivacyAgreed(bool agreed);

private:
    friend class Singleton<PrivacyModel>;
};
