#pragma once

#include "framework/Manager.h"

struct Sprite;

// Lets a handful of pictures fly in bows from one point of the screen to another: the more there is to give,
// the more of them fly. They belong to no window, so none can stop them. All points are in the world.
class EffectManager : public Manager<EffectManager> {
public:
    // The point of a bow from a to c, drawn towards b, after a share of the way.
    static Vec2 Bezier(float t, Vec2 a, Vec2 b, Vec2 c);

    // ---- Spare: the game does without these ----

    // Each calls back once, after its time, and gives back the seconds until all have landed.
    float FlySprite(const Sprite* sprite, Vec2 srcPos, Vec2 destPos, float time, int objNum,
                    Callback<> action = {}, float scale = 1);
    float FlyDiamonds(Vec2 srcPos, Vec2 destPos, float time, int diamondNum, Callback<> action = {});
    // Copies of an object, which follow their target and go with it.
    float FlyPrefab(const SceneObject& flyObj, Vec3 srcPos, SceneObject& targetTransform, float time,
                    int objNum, Callback<> action = {}, float scale = 1);

    // What a bow bends towards: somewhere along the way, and up to this share of it aside, so that no two fly
    // alike.
    static Vec2 ControlPoint(Vec2 from, Vec2 to, float sideways);

private:
    // ---- Spare: the game does without these ----

    struct Flight {
        Vec2 from, control, to;
        Ref<SceneObject> target;  // Followed, where there is one.
        float delay = 0, time = 0;
    };
    float FlySprites(const Sprite* sprite, Vec2 srcPos, Vec2 destPos, float time, int count, float scale,
                     float sideways, float spread);
    static Routine Fly(Ref<SceneObject> object, Flight flight);
};
