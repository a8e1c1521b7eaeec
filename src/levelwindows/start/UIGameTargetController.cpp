#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "levelwindows/LevelWindow.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIUtils.h"

namespace {

constexpr float readingTime = 2;

// Before the first tap of some levels: the chest that a win will bring. It flies to its place on the display,
// and the level begins. Who knows that already taps.
class UIGameTargetController : public LevelWindow {
public:
    // Told by the opening animation: the display's chest takes over from here.
    void OnBoxAniStart() {
        if (!std::exchange(hasFlown_, true))
            EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_LEVEL_BOX_APPEAR);
    }
    METHODS(UIGameTargetController, OnBoxAniStart)

private:
    void PrivateAwake() override {
        isPlayDefaultOpenAudio = false;
        Owner().GetOrAdd<Button>().tapped.Add(Bound(this, [this] { Leave(); }));
    }

    void OnOpenWindow(const Args&) override {
        PlaySound("sfx_level_gift");
        const auto& chest = LevelDataModel::Instance().CurLevelChest;
        if (chest) UIUtils::SetAtlasImage(GetItem<Image>("Root/Box/Image"), "UITileAtlas", chest->pic);
        Start(LeaveSoon());
    }
    void OnAppearAnimFinished() override { OnBoxAniStart(); }
    void OnCloseWindow(bool) override { OnBoxAniStart(); }

    Routine LeaveSoon() {
        co_await Seconds(readingTime);
        Leave();
    }

    bool hasFlown_ = false;
};
REGISTER_WINDOW(UIGameTargetController);

}  // namespace
