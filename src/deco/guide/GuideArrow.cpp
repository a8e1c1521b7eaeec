/*
 * Puts the hand beside a target, then plays its tap clip or repeats a drag without end. Both
 * methods kill the running tween, and Drag starts from wherever PointTo has just put the hand, so
 * PointTo comes first.
 */
#include "deco/guide/GuideArrow.h"

#include "engine/time/Animator.h"
#include "engine/ui/Canvas.h"

REGISTER_COMPONENT(GuideArrow);

void GuideArrow::PointTo(Vec2 screen, Vec2 offset, bool leftToRight) {
    tweener_.Kill();
    Owner().SetLocalPosition(ScreenToLocal(*Owner().Parent(), screen) + offset);
    Owner().SetScale({leftToRight ? -1.0f : 1.0f, 1, 1});
    Owner().SetActive(true);
    auto& animator = *Owner().Get<Animator>();
    if (animator.Current() != "GuideArrow_Tap") animator.Play("GuideArrow_Tap");
}

void GuideArrow::Drag(Vec2 by) {
    Owner().Get<Animator>()->Play("GuideArrow_Normal");
    tweener_.Kill();
    tweener_ = Tween::MoveLocal(Owner(), Owner().LocalPosition() + Vec3(by), 1);
    tweener_.SetEase(Ease::Linear).SetRepeat(-1);
}
