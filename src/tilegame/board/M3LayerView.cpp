#include "tilegame/board/M3LayerView.h"

#include <fmt/format.h>

#include "config/tables/MainDataConfigManager.h"
#include "engine/objects/SceneObject.h"
#include "tilegame/board/rules/M3Layer.h"

REGISTER_COMPONENT(M3LayerView);

// How far above or below its place a layer waits, in tiles.
static constexpr float BirthDistance = 20;

static const GlobalDataJson& Config() { return MainDataConfigManager::Instance().GlobalConfig(); }

void M3LayerView::Init(const M3Layer& layer) {
    order_ = layer.order;
    Owner().name = fmt::format("M3Layer_{}", order_);
    Owner().SetScale(1);
    Owner().SetLocalPosition({0, order_ % 2 ? -BirthDistance : BirthDistance, float(-order_)});
}

void M3LayerView::Appear() {
    Tween::MoveLocal(Owner(), {0, 0, float(-order_)}, Config().LayerAppearDuration)
        .SetDelay(Config().LayerAppearDelay * float(order_ - 1))
        .SetEase(ease, overshoot);
}

float M3LayerView::AppearTime(int layers) {
    return Config().LayerAppearDuration + Config().LayerAppearDelay * float(layers - 1);
}

// Another board may be the next to use this layer.
void M3LayerView::Hidden() { Tween::KillTarget(Owner()); }
