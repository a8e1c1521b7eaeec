#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/formats/LevelTable.h"
#include "ui/widgets/CurveAttr.h"
#include "util/CommonUtils.h"

namespace {

// Before the first tap of a level against the clock: how much time there is. The clock flies to the display,
// and runs from the first tap on.
class UIGameTargetTimeController : public LevelWindow {
public:
    // Told by the opening animation.
    void OnBoxAniStart() {
        if (!flight_.IsRunning()) flight_ = Start(FlyClock());
    }
    METHODS(UIGameTargetTimeController, OnBoxAniStart)

private:
    void PrivateAwake() override { isPlayDefaultOpenAudio = false; }

    void OnOpenWindow(const Args&) override {
        PlaySound("sfx_level_gift");
        const auto& play = LevelDataModel::Instance();
        const HomeTileLevelConfig* level = play.CurrLevelID() ? play.CurrLevel() : nullptr;
        if (level)
            SetText("Root/Time/Text", CommonUtils::ConvertMSDiff2Time(std::int64_t(level->matchTime) * 1000));
    }
    void OnAppearAnimFinished() override { OnBoxAniStart(); }

    // A chest comes after the clock.
    void OnCloseWindow(bool) override {
        if (LevelDataModel::Instance().CurLevelChest)
            EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_LEVEL_BOX_APPEAR);
    }

    Routine FlyClock() {
        const auto* display = UIGameMainController::Instance();
        const SceneObject* clock = display ? display->GetClockJumpTarget() : nullptr;
        const Ref<CurveAttr> icon = GetItem<CurveAttr>("Root/IconTime");
        SceneObject* end = GetItem("Root/EndPoint");
        if (clock && icon && end) {
            end->SetPosition(clock->Position());
            icon->Owner().SetActive(true);
            icon->DoCurve();
            co_await Seconds(icon->Length());
            icon->Owner().SetActive(false);
        }
        Leave();
    }

    RoutineHandle flight_;
};
REGISTER_WINDOW(UIGameTargetTimeController);

}  // namespace
