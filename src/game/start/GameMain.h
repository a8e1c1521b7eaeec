#pragma once

#include "engine/objects/Component.h"

// The root component that drives the frames of the scenes and of the tile game, and that takes care of what a
// pause, a return and the end of the program mean for reminders, advertising and analytics.
class GameMain : public Component {
public:
    static GameMain& Instance() { return *instance_; }

    void Created() override;
    void Frame() override;
    void PauseChanged(bool paused) override;
    void FocusChanged(bool focused) override;
    void Quitting() override;
    void LowMemory() override;
    void Destroyed() override;

private:
    void LeaveToBackground();
    void ComeBack();

    inline static Ref<GameMain> instance_;
};
