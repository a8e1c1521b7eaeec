#pragma once

#include "engine/objects/Component.h"

class ProfileReplacedEvent;

// Tells the player what happens to his account while he plays. Nothing of it disturbs a level or the loading
// screen: questions and notices wait until he is at home or on the title. It stands in the first scene.
class SDKEventsHandler : public Component {
public:
    // The first thing that the home has for him. Whether there was something.
    static bool Tell();

    void Created() override;
    void Frame() override;

private:
    void OnProfileReplaced(const ProfileReplacedEvent& event);
    bool HasNews() const;
    void AskForProgress();
    void TellOfOtherDevice();

    bool isElsewhere_ = false;  // The player has logged in on another device.
    double nextLook_ = 0;
    inline static Ref<SDKEventsHandler> instance_;
};
