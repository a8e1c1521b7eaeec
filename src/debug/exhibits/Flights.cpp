// What flies, and the numbers that it brings.

#include "debug/exhibits/Exhibit.h"
#include "engine/draw/Label.h"
#include "engine/objects/Template.h"
#include "engine/ui/UIRect.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "ui/UIManager.h"
#include "ui/effects/EffectManager.h"
#include "ui/effects/spare/BezierUtils.h"
#include "ui/effects/spare/FlyEffectManager.h"
#include "ui/effects/spare/FlyTransformEffect.h"

namespace {

using Tapped = Exhibit::Tapped;

// Things stand this far to the left and to the right, so what flies between them has 220 units to
// go.
constexpr float side = 110;

SceneObject& Thing(SceneObject& place, float x) {
    SceneObject& thing = *Templates::Create("Debug/Thing", &place);
    thing.Rectangle()->SetAnchored({x, 0});
    return thing;
}

// Over all windows. A tap meanwhile takes back what is in the air.
Tapped Coins(SceneObject& place) {
    // `sky` is the window that the coins fly in, and it lasts from tap to tap. While it is there,
    // coins are in the air; once it has closed, the next tap starts a new flight.
    return
        [from = Ref(&Thing(place, -side)), to = Ref(&Thing(place, side)), sky = Ref<UIWindow>()]() mutable {
            auto& flights = FlyEffectManager::Instance();
            if (sky) {
                // The coins hang below the window, so the flight is ended before the window
                // closes.
                flights.DestroyFlyAnimation();
                return sky->CloseWindowWithinUIMgr(true);
            }
            sky = UIManager::Instance().OpenTovelingWindow("Home/FlyMain", UIWindowLayer::Effect,
                                                           UIWindowType::Fixed);
            // The end of the flight closes the window, which also makes `sky` empty for the next
            // tap.
            const auto end = [sky] { sky->CloseWindowWithinUIMgr(true); };
            flights.FlyTransform(from->Position(), to->Position(), *from, to.Get(), &sky->Owner(), end, 5,
                                 0.8f, FlyEffectManager::Random);
        };
}

// Over all windows as well; there are more of them for more diamonds.
Tapped Diamonds(SceneObject& place) {
    return [from = Ref(&Thing(place, -side)), to = Ref(&Thing(place, side)), amount = 25]() mutable {
        const Vec2 start = from->Position().XY(), end = to->Position().XY();
        EffectManager::Instance().FlyDiamonds(start, end, 2.5f, amount);
        // The taps send 25, 35, 45, 5, 15 and then 25 again: from 40 on the number falls back to
        // 5.
        amount = amount < 40 ? amount + 10 : 5;
    };
}

Tapped Bow(SceneObject& place) {
    // Three things: two stay as marks, and the coin, which begins on the left one, flies between
    // them.
    return [left = Ref(&Thing(place, -side)), right = Ref(&Thing(place, side)),
            coin = Ref(&Thing(place, -side))] {
        // Only a coin exactly on the left mark counts as left. A tap in mid flight therefore sends
        // it from the right mark to the left one.
        const bool isLeft = coin->Position() == left->Position();
        FlyTransformEffect::DoBezier(*coin, (isLeft ? left : right)->Position(),
                                     (isLeft ? right : left)->Position(), 1, {});
    };
}

// Bent once, and bent twice.
Tapped Points(SceneObject& place) {
    // Keeps which bow comes next. It is called once before it is returned, so the place isn't
    // empty at first, and the copy that becomes the tap already has isBentTwice set: the first tap
    // shows the bow with two bends.
    auto lay = [place = Ref(&place), isBentTwice = false]() mutable {
        constexpr int count = 9;
        constexpr Vec2 start{-side, -50}, up{-side / 2, 90}, down{side / 2, -150}, end{side, 50};
        // The dots of the last bow have to go, or nine more would lie over them each time.
        place->DestroyChildren();
        // The bow with one bend makes no use of `down`.
        const auto points = isBentTwice ? BezierUtils::GetBeizerList3(start, up, down, end, count)
                                        : BezierUtils::GetBeizerList(start, up, end, count);
        for (const Vec3 point : points) {
            SceneObject& dot = Thing(*place, 0);
            dot.SetScale(0.4f);
            dot.Rectangle()->SetAnchored(point.XY());
        }
        isBentTwice = !isBentTwice;
    };
    lay();
    return lay;
}

Tapped Number(SceneObject& place) {
    return [label = Ref(Templates::Create("Debug/Number", &place)->Get<Label>()), isFull = false]() mutable {
        constexpr int most = 12345;
        auto& numbers = FlyEffectManager::Instance();
        // The first tap runs from 0 up to 12345, the next one back down. isFull changes at the tap
        // and not when the number arrives, so the direction changes each time, even in the middle
        // of a run.
        if (isFull)
            numbers.PlayNumReduceAnim(label.Get(), {0, most, most}, {});
        else
            numbers.PlayNumIncreaseAnim(label.Get(), {0, most, 0}, {});
        isFull = !isFull;
    };
}

Tapped Strip(SceneObject& place) {
    Templates::Create("Debug/TopStrip", &place);
    return [] {
        // This goes to the player's own purse: each tap leaves him a coin and a diamond richer.
        // The strip gets no word of it from here.
        UserData::Instance().Give({RewardOf(ResourceId::Coin, 1), RewardOf(ResourceId::Diamond, 1)},
                                  {BiEventRovanti::ITEM_CHANGE_REASON_DEBUG});
    };
}

const Exhibit exhibits[] = {
    {"Coins that flash", Coins}, {"Swarm of diamonds", Diamonds}, {"Another bow each time", Bow},
    {"Points of a bow", Points}, {"Grouped digits", Number},      {"Second purse", Strip},
};

}  // namespace
