/*
 * Sends pictures or clones of an object from one point to another, more of them for a larger
 * amount. The public flights settle the count and schedule the callback apart from the movement,
 * so it comes by time even if nothing is drawn or a flyer is destroyed. Each flyer then runs its
 * own Fly routine, which waits its turn, follows the curve and destroys the flyer.
 */
#include "ui/effects/EffectManager.h"

#include <algorithm>

#include "core/timers/TimeScheduler.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "storage/resources/UserData.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"
#include "util/formats/RandomSource.h"

namespace {

REGISTER_COMPONENT(EffectManager);

// An amount of 25 gives 25 / 10 * 4 = 8 in whole numbers; 30 would give 12 and is cut to this.
constexpr int most = 10;
constexpr float secondsBetween = 0.03f;

float Random(float from, float to) {
    return Mix(from, to, float(CommonUtils::GetRandomer().Draw(1001)) / 1000);
}

// How many fly for an amount.
int Flyers(int amount, int fewest) { return std::min(amount < 10 ? fewest : amount / 10 * 4, most); }

// Adds up all the waits: four flyers and a time of 1 give 1 + 0.03 * 6 = 1.18.
float Duration(float time, int count) { return time + secondsBetween * float(count * (count - 1)) / 2; }

}  // namespace

Vec2 EffectManager::ControlPoint(Vec2 from, Vec2 to, float sideways) {
    // With sideways at 0.4, a way from (0, 0) to (10, 20) bends towards an x between -4 and 4 and
    // a y between 4 and 18.
    return {Mix(from.x, to.x, Random(-sideways, sideways)), Mix(from.y, to.y, Random(0.2f, 0.9f))};
}

float EffectManager::FlySprite(const Sprite* sprite, Vec2 srcPos, Vec2 destPos, float time, int objNum,
                               Callback<> action, float scale) {
    TimeScheduler::Schedule(time, std::move(action));
    return FlySprites(sprite, srcPos, destPos, time, Flyers(objNum, 2), scale, 0.4f, 0);
}

float EffectManager::FlyDiamonds(Vec2 srcPos, Vec2 destPos, float time, int diamondNum, Callback<> action) {
    const int count = Flyers(diamondNum, 2);
    // Eight diamonds call back 0.24 seconds after `time`, when the last one, which set out 0.21
    // late, is down.
    TimeScheduler::Schedule(time + secondsBetween * float(count), std::move(action));
    const Sprite* diamond = UserData::GetResourceIcon(ResourceId::Diamond);
    return FlySprites(diamond, srcPos, destPos, time, count, 1, 0.6f, 0.5f);
}

float EffectManager::FlySprites(const Sprite* sprite, Vec2 srcPos, Vec2 destPos, float time, int count,
                                float scale, float sideways, float spread) {
    for (int i = 0; sprite && i < count; ++i) {
        SceneObject& flyer = SceneObject::Make("EffectFly", UIRoot::Instance().mRoot->Find("UIEffect"));
        flyer.layer = flyer.Parent()->layer;
        flyer.Add<UIRect>();
        Image& image = flyer.Add<Image>();
        // The pictures cross other controls, which must stay open to touch.
        image.catchesTouch = false;
        image.SetSprite(sprite);
        image.SetNativeSize();
        flyer.SetScale(scale);
        const Vec2 from = srcPos + Vec2{Random(-spread, spread), Random(-spread, spread)};
        flyer.SetPosition({from, flyer.Position().z});
        // The bend is reckoned from the common srcPos, not from the scattered start; without a
        // target the end stays fixed.
        Start(Fly(&flyer, {from, ControlPoint(srcPos, destPos, sideways), destPos, nullptr,
                           secondsBetween * float(i), time}));
    }
    return Duration(time, count);
}

float EffectManager::FlyPrefab(const SceneObject& flyObj, Vec3 srcPos, SceneObject& targetTransform,
                               float time, int objNum, Callback<> action, float scale) {
    const int count = Flyers(objNum, 1);
    const Vec2 from = srcPos.XY(), to = targetTransform.Position().XY();
    for (int i = 0; i < count; ++i) {
        // As a child of the target it is destroyed along with it, which ends its routine.
        SceneObject& flyer = flyObj.Clone(&targetTransform);
        flyer.SetPosition(srcPos);
        flyer.SetScale(scale);
        flyer.SetActive(true);
        Start(Fly(&flyer, {from, ControlPoint(from, to, 0.4f), to, &targetTransform,
                           secondsBetween * float(i), time}));
    }
    TimeScheduler::Schedule(time, std::move(action));
    return Duration(time, count);
}

Routine EffectManager::Fly(Ref<SceneObject> object, Flight flight) {
    co_await Seconds(flight.delay);
    // The object is tested after each wait, before it is touched again; a time of 0 skips the loop
    // and with it the division.
    for (float time = 0; object && time < flight.time; time += Clock::FrameTime()) {
        if (flight.target) flight.to = flight.target->Position().XY();
        const Vec2 at = Bezier(time / flight.time, flight.from, flight.control, flight.to);
        object->SetPosition({at, object->Position().z});
        co_await NextFrame();
    }
    if (object) object->Destroy();
}
