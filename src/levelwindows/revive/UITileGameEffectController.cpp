/*
 * Plays the flight of a clock icon to a given place and then closes, without the default sounds
 * for opening and closing. FlyClock has to be called to start it; LeaveAfter waits for the length
 * of the curve.
 */
#include "levelwindows/revive/UITileGameEffectController.h"

#include "engine/ui/UIRect.h"
#include "ui/widgets/CurveAttr.h"
#include "util/CommonUtils.h"

REGISTER_WINDOW(UITileGameEffectController);

void UITileGameEffectController::PrivateAwake() { isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false; }

void UITileGameEffectController::FlyClock(const SceneObject* clock) {
    auto* icon = GetItem<CurveAttr>("IconClock");
    SceneObject* end = GetItem("ClockEndPoint");
    if (!clock || !icon || !end) return Leave(CloseHandler, true);
    end->SetPosition(clock->Position());
    icon->Owner().SetActive(true);
    icon->DoCurve();
    Start(LeaveAfter(icon->Length()));
}

Routine UITileGameEffectController::LeaveAfter(float seconds) {
    co_await Seconds(seconds);
    // Hidden first, so that it doesn't linger while the window closes.
    CommonUtils::SetVisible(GetItem("IconClock"), false);
    Leave();
}
