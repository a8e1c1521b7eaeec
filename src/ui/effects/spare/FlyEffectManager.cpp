/*
 * Sends clones of an object along a curve and counts numbers up or down in a label. Both
 * FlyTransform overloads end in the one that takes a control point; it gives each clone a
 * FlyTransformEffect, whose callback leads to Arrive, where the optional flash is cloned in turn.
 * Flyers and flashes alike are made by Copy, which notes them in _flyObjs_, the list that
 * DestroyFlyAnimation clears.
 */
#include "ui/effects/spare/FlyEffectManager.h"

#include "core/audio/AudioManager.h"
#include "core/audio/SfxNameConst.h"
#include "core/timers/TimeScheduler.h"
#include "engine/draw/Label.h"
#include "engine/time/Tween.h"
#include "storage/resources/UserData.h"
#include "ui/effects/EffectManager.h"
#include "ui/effects/TransformFly.h"
#include "ui/effects/spare/FlyTransformEffect.h"
#include "util/CommonUtils.h"
#include "util/Utils.h"

namespace {

REGISTER_COMPONENT(FlyEffectManager);

constexpr float PlayNumberIncreaseDuration = 1;
constexpr float secondsBetween = 0.15f;
constexpr float afterArrival = 0.5f;

void PlaySound(const char* name, float volume) { Velmora::AudioManager::Instance().PlaySound(name, volume); }

Vec2 ControlPoint(Vec2 from, Vec2 to, int flyType) {
    if (flyType == FlyEffectManager::Slight)
        return TransformFly::getControlType(from, to, TransformFly::ControlType::Right);
    if (flyType != FlyEffectManager::Random) return {};
    return EffectManager::ControlPoint(from, {from.x + 1, to.y}, 1.5f);  // So many units aside at most.
}

float Count(Label* text, int from, int to, Callback<> callBack) {
    if (!text) return PlayNumberIncreaseDuration;
    const auto show = [text = Ref(text)](float number) {
        text->text = Utils::FormatNumber(std::int64_t(number));
    };
    // Writes the int itself, as the tween runs in floats, which hold whole numbers exactly only up
    // to 16,777,216.
    const auto end = [text = Ref(text), to, callBack] {
        text->text = Utils::FormatNumber(to);
        callBack();
    };
    Tween::Number(float(from), float(to), PlayNumberIncreaseDuration, show, text).OnComplete(end);
    return PlayNumberIncreaseDuration;
}

}  // namespace

FlyAnimationData::FlyAnimationData(int rid, int deltaCount)
    : FlyAnimationData(rid, deltaCount, UserData::Instance().GetRes(ResourceId(rid))) {}

// ---- Flights ----

float FlyEffectManager::FlyTransform(Vec3 sourcePos, Vec3 targetPos, const SceneObject& flyObj,
                                     const SceneObject* hitObj, SceneObject* parent, Callback<> cb,
                                     int objCount, float duration, int flyType) {
    return FlyTransform(sourcePos, targetPos, ControlPoint(sourcePos.XY(), targetPos.XY(), flyType), flyObj,
                        hitObj, parent, std::move(cb), objCount, duration);
}

float FlyEffectManager::FlyTransform(Vec3 sourcePos, Vec3 targetPos, Vec2 controlPos,
                                     const SceneObject& flyObj, const SceneObject* hitObj,
                                     SceneObject* parent, Callback<> cb, int objCount, float duration) {
    // Forgets what has been destroyed since, or the list would grow with each flight.
    std::erase(_flyObjs_, nullptr);
    PlaySound(SfxNameConst::coin_fly, 1);
    for (int i = 0; i < objCount; ++i) {
        SceneObject& flyer = Copy(flyObj, parent, sourcePos);
        // Only the last copy carries cb; the others get an empty Callback, which Arrive calls like
        // any other. With an objCount of 0 nothing flies and cb isn't called.
        const Callback<> done = i == objCount - 1 ? cb : Callback<>();
        const auto arrive = [this, i, done, flyer = Ref(&flyer), targetPos, hitObj = Ref(hitObj),
                             parent = Ref(parent)] {
            if (i == 0) PlaySound(SfxNameConst::add_coins, 0.3f);
            Arrive(flyer, targetPos, hitObj.Get(), parent.Get(), done);
        };
        // All set out at once, but each takes 0.15 seconds longer than the one before: with a
        // duration of 1, three copies arrive after 1, 1.15 and 1.3 seconds.
        flyer.Add<FlyTransformEffect>().InitData(sourcePos.XY(), controlPos, targetPos.XY(),
                                                 duration + secondsBetween * float(i), 0,
                                                 Bound(this, arrive));
    }
    // In that example 1.45, one interval more than the last flight. With a hitObj cb comes later
    // still, at about 1.8, once the last flash is gone.
    return duration + secondsBetween * float(objCount);
}

// It can still be seen for a moment, below the flash.
void FlyEffectManager::Arrive(Ref<SceneObject> flyer, Vec3 at, const SceneObject* hitObj, SceneObject* parent,
                              Callback<> done) {
    TimeScheduler::Schedule(afterArrival, Bound(flyer.Get(), [flyer] { flyer->Destroy(); }));
    if (!hitObj) return done();
    SceneObject& flash = Copy(*hitObj, parent, at);
    CommonUtils::TransformDelayWork(flash, afterArrival, [flash = Ref(&flash), done] {
        flash->Destroy();
        done();
    });
}

SceneObject& FlyEffectManager::Copy(const SceneObject& object, SceneObject* parent, Vec3 at) {
    SceneObject& copy = object.Clone(parent);
    _flyObjs_.push_back(&copy);
    copy.SetPosition(at);
    copy.SetActive(true);
    return copy;
}

void FlyEffectManager::DestroyFlyAnimation() {
    // The member is emptied first, so the loop walks a list that nothing else can change
    // meanwhile.
    for (const auto& object : std::exchange(_flyObjs_, {}))
        if (object) object->Destroy();
}

// ---- Numbers ----

float FlyEffectManager::PlayNumIncreaseAnim(Label* text, const FlyAnimationData& data, Callback<> callBack) {
    return Count(text, data.currentCount, data.currentCount + data.deltaCount, std::move(callBack));
}

// deltaCount is taken as positive here, too: from 100 with a deltaCount of 30 this ends at 70,
// PlayNumIncreaseAnim at 130.
float FlyEffectManager::PlayNumReduceAnim(Label* text, const FlyAnimationData& data, Callback<> callBack) {
    return Count(text, data.currentCount, data.currentCount - data.deltaCount, std::move(callBack));
}
