// What moves, pulses, fades and runs up.

#include "config/localization/LocalizeRichText.h"
#include "core/timers/spare/CommonRoutine.h"
#include "debug/exhibits/Exhibit.h"
#include "engine/draw/Figure.h"
#include "engine/objects/Template.h"
#include "engine/ui/UIRect.h"
#include "util/CommonUtils.h"
#include "util/spare/TransformExtension.h"

namespace {

using Tapped = Exhibit::Tapped;

// The distance of the marks on the left and the right from the middle.
constexpr float side = 110;

// A diamond, so far from the middle of its place.
Ref<SceneObject> Diamond(SceneObject& place, float x = 0) {
    SceneObject* diamond = Templates::Create("Debug/Diamond", &place);
    diamond->Rectangle()->SetAnchored({x, 0});
    return diamond;
}

Ref<LocalizeRichText> Words(SceneObject& place, const std::string& text) {
    auto* words = Templates::Create("Debug/Words", &place)->Get<LocalizeRichText>();
    words->SetText(text);
    return words;
}

Tapped NumberJump(SceneObject& place) {
    // The words begin as "0 ×", just as the run does with its 0 and the same ending, so nothing
    // jumps at the first tap. It reaches 250 in a second, and each tap starts from 0 again.
    return [words = Words(place, "0 ×")] { words->Start(CommonUtils::DoNumberJump(words, 0, 250, 1, " ×")); };
}

Tapped Fade(SceneObject& place) {
    return [words = Words(place, "Hello!")] {
        // Asked at each tap: with any alpha above 0 the text counts as there. A tap while it is
        // still appearing makes it fade out again.
        const bool isThere = words->GetColor().a > 0;
        words->DoFade(isThere ? 0 : 1, 1);
    };
}

Tapped Pulse(SceneObject& place) {
    return [diamond = Diamond(place)] { CommonUtils::DoScale(*diamond, "exhibit", false); };
}

Tapped BoughtBoost(SceneObject& place) {
    return [diamond = Diamond(place)] { CommonUtils::TweenBuyBoost(*diamond); };
}

// They need the purse, which lies behind this window.
Tapped FlyDiamonds(SceneObject& place) {
    return [diamond = Diamond(place)] { CommonUtils::AotuFlyDiamonds(*diamond); };
}

Tapped ResetAnim(SceneObject& place) {
    constexpr int anybody = 1;
    Figure* figure = CommonUtils::CreateSpineNpcAt(place, anybody, "idle", false);
    // Without a figure the place stays empty and gets no tap, so the lines below can count on
    // having one.
    if (!figure) return {};
    figure->Owner().SetScale(0.22f);
    figure->Owner().SetLocalPosition(place.Rectangle()->Area().Center() - Vec2{0, 40});
    // The tap keeps a Ref to the figure's owner and not the bare pointer, which would tell nothing
    // once the person is gone.
    return [person = Ref<SceneObject>(&figure->Owner())] { CommonUtils::ResetSpineAnim(person.Get(), 0.5f); };
}

Tapped MoveToForSec(SceneObject& place) {
    // Two of the three stay at the ends as marks; the first one moves and begins on the left.
    return [diamond = Diamond(place, -side), left = Diamond(place, -side), right = Diamond(place, side)] {
        // The side is taken from where the diamond is now: at -30 it sets out to the right, at 30
        // to the left. A tap on the way can therefore turn it round.
        const bool isLeft = diamond->LocalPosition().x < 0;
        // The target is a position in the world, unlike the local one that was compared above.
        const Vec3 target = (isLeft ? right : left)->Position();
        diamond->Rectangle()->Start(CommonRoutine::MoveToForSec(diamond, target, 0.5f));
    };
}

Tapped Easing(SceneObject& place) {
    // The diamond waits in the middle until the first tap. Where it is doesn't matter here, as
    // each tap passes on the same two ends and one second.
    return [diamond = Diamond(place), left = Diamond(place, -side), right = Diamond(place, side)] {
        diamond->Rectangle()->Start(TransformUtil::Easing(diamond, left, right, 1));
    };
}

const Exhibit exhibits[] = {
    {"Number that runs up", NumberJump},
    {"Text that comes and goes", Fade},
    {"Pulse", Pulse},
    {"Pulse of a purchase", BoughtBoost},
    {"Diamonds to the purse", FlyDiamonds},
    {"Person begins anew", ResetAnim},
    {"There and back", MoveToForSec},
    {"From left to right", Easing},
};

}  // namespace
