/*
 * Puts an arrow beside a target, turned for the side that dir names, and lets it swing there
 * without end. The arrow is loaded at the first call and used again later.
 */
#include "ui/widgets/spare/Arrow.h"

#include "assets/ResourcesManager.h"
#include "engine/time/Tween.h"
#include "util/PathManager.h"

namespace {

REGISTER_COMPONENT(Arrow);

// How it stands for each side, and where it stands back from its target.
struct Stand {
    float turn;
    Vec2 back;
};
constexpr Stand stands[] = {{}, {-90, {1, 0}}, {90, {-1, 0}}, {180, {0, -1}}, {0, {0, 1}}};

}  // namespace

void Arrow::SetTarget(const SceneObject& target, int dir, float scale) {
    if (!arrow_)
        arrow_ = ResourcesManager::Instance().LoadTemplate(
            std::string(PathManager::uiTemplatePathUnderExport) + "Home/Arrow", &Owner());
    if (!arrow_) return;
    // The swing of the last call never ends by itself and would go on moving the arrow at its old
    // target.
    Tween::KillTarget(*arrow_);
    arrow_->SetScale(scale);
    arrow_->SetPosition(target.Position());
    if (dir < LEFT || dir > DOWN) return;
    const auto& [turn, back] = stands[dir];
    arrow_->SetTurn(turn);
    arrow_->SetPosition(target.Position() + back * (2 * scale));
    Tween::MoveWorld(*arrow_, arrow_->Position() + back * 0.5f, 0.5f).SetRepeat(-1, Repeat::BackAndForth);
}
