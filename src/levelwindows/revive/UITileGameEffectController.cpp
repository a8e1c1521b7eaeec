#include "levelwindows/revive/UITileGameEffectController.h"

#include "engine/ui/UIRect.h"
#include "ui/widgets/CurveAttr.h"
#include "util/CommonUtils.h"

REGISTER_WINDOW(UITileGameEffectController);

static constexpr float flightTime = 0.6f;

void UITileGameEffectController::PrivateAwake() { isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false; }

void UITileGameEffectController::FlyClock(const SceneObject* clock) {
    SceneObject* icon = GetItem("IconClock");
    SceneObject* end = GetItem("ClockEndPoint");
    if (!clock || !icon || !end) return Leave(CloseHandler, true);
    end->SetPosition(clock->Position());
    icon->SetActive(true);
    if (auto* flight = GetItem<CurveAttr>(icon)) flight->DoCurve();
    Start(LeaveSoon());
}

Routine UITileGameEffectController::LeaveSoon() {
    co_await Seconds(flightTime);
    CommonUtils::SetVisible(GetItem("IconClock"), false);
    Leave();
}
