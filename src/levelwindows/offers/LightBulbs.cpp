#include "core/audio/AudioManager.h"
#include "levelwindows/LevelWindow.h"

namespace {

// A lamp lights up over the seats while a revive gets ready. It goes out by itself.
class LightBulb : public LevelWindow {
protected:
    explicit LightBulb(float seconds) : seconds_(seconds) {}

private:
    void PrivateAwake() override {
        isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
        PlaySound("sfx_biglight_A");
    }
    void OnOpenWindow(const Args&) override { Start(Shine()); }
    bool OnBack() override { return true; }  // There is nothing to go back to.

    Routine Shine() {
        co_await Seconds(seconds_);
        Leave();
    }

    const float seconds_;
};

// Before some tiles go back to the board,
class UILightBulbNewController : public LightBulb {
public:
    UILightBulbNewController() : LightBulb(3) {}
};
REGISTER_WINDOW(UILightBulbNewController);

// and before others are fetched to them.
class UILightBulbController : public LightBulb {
public:
    UILightBulbController() : LightBulb(2.33f) {}
};
REGISTER_WINDOW(UILightBulbController);

}  // namespace
