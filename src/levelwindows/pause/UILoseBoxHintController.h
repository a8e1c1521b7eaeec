#pragma once

#include "levelwindows/LevelWindow.h"

// Whoever leaves a level with a chest is asked once more: the chest is lost as well. CloseHandler is what
// follows when he leaves all the same.
class UILoseBoxHintController : public LevelWindow {
public:
    // He plays on.
    Callback<> OKHandler;

private:
    void PrivateAwake() override;
    bool OnBack() override;
    void PlayOn();
    void GiveUp();
};
