#include "core/audio/AudioManager.h"
#include "levelwindows/LevelWindow.h"

namespace {

// A lamp lights up over the seats while a revive gets ready, and goes out by itself.
class LightBulb : public LevelWindow {
    void PrivateAwake() override {
        isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
        PlaySound("sfx_biglight_A");
    }
    void OnAppearAnimFinished() override { Leave(); }
    bool OnBack() override { return true; }  // There is nothing to go back to.
};

// Before some tiles go back to the board,
class UILightBulbNewController : public LightBulb {};
REGISTER_WINDOW(UILightBulbNewController);

// and before others are fetched to them.
class UILightBulbController : public LightBulb {};
REGISTER_WINDOW(UILightBulbController);

}  // namespace
