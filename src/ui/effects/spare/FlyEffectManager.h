#pragma once

#include <vector>

#include "framework/Manager.h"

class Label;

// How much of a resource somebody has, and by how much that changes.
struct FlyAnimationData {
    FlyAnimationData(int rid, int deltaCount);  // From what the player has now.
    FlyAnimationData(int rid, int deltaCount, int currentCount)
        : rewardId(rid), currentCount(currentCount), deltaCount(deltaCount) {}

    int rewardId, currentCount, deltaCount;
};

// Lets copies of an object fly in a bow with the sound of coins, and lets numbers count. Unlike TransformFly
// it flashes where they arrive, and can take back what is in the air. All points are in the world.
class FlyEffectManager : public Manager<FlyEffectManager> {
public:
    // How far the bow bends: a little, or somewhere else each time.
    enum FlyType { Slight = 0, Random = 1 };

    // `hitObj`, where there is one, flashes up at each arrival. Calls back once, after the last of them, and
    // gives back the seconds until all are there.
    float FlyTransform(Vec3 sourcePos, Vec3 targetPos, const SceneObject& flyObj, const SceneObject* hitObj,
                       SceneObject* parent, Callback<> cb, int objCount, float duration, int flyType);
    // Bends towards a point.
    float FlyTransform(Vec3 sourcePos, Vec3 targetPos, Vec2 controlPos, const SceneObject& flyObj,
                       const SceneObject* hitObj, SceneObject* parent, Callback<> cb, int objCount,
                       float duration);
    // Takes away all that flies or flashes. Nobody is called back.
    void DestroyFlyAnimation();

    // Count up or down within a second, which they give back. The last number stays.
    float PlayNumIncreaseAnim(Label* text, const FlyAnimationData& data, Callback<> callBack);
    float PlayNumReduceAnim(Label* text, const FlyAnimationData& data, Callback<> callBack);

private:
    void Arrive(Ref<SceneObject> flyer, Vec3 at, const SceneObject* hitObj, SceneObject* parent,
                Callback<> done);
    SceneObject& Copy(const SceneObject& object, SceneObject* parent, Vec3 at);

    std::vector<Ref<SceneObject>> _flyObjs_;
};
