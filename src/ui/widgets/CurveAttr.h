#pragma once

#include <map>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/time/Animator.h"

// What a curve drives: x, y1 and z go from 0, where the object was, to 1, where it has to go; y is its height
// over that place, scale its size.
enum class CurveUsage { x, y, y1, z, scale };
NAMES(CurveUsage, x, y, y1, z, scale)

// Lets an object fly to another one on a way that its template draws: a won treasure to its place, a clock to
// the time that it adds. The other one may move meanwhile.
class CurveAttr : public Component {
public:
    struct Curve {
        CurveUsage usage = CurveUsage::x;
        std::vector<AnimatorKey> keys;
        Ease ease = Ease::InOutSine;
        FIELDS(Curve, usage, keys, ease)
    };
    std::vector<Curve> Curves;
    Ref<SceneObject> DestPoint;
    FIELDS(CurveAttr, Curves, DestPoint)

    // Begins, or begins anew.
    void DoCurve();
    // How long that takes.
    float Length() const;
    // From here on it begins where it is now.
    void UpdateOrg();
    // Puts it back to its beginning.
    void Reset();
    METHODS(CurveAttr, DoCurve, UpdateOrg, Reset)

    void Started() override { UpdateOrg(); }
    void Frame() override;

    // ---- Spare: the game does without these ----

    // Until Reset the curve at this place drives something of the caller's in place of the object.
    void BindFunc(int index, Callback<float> handler);

private:
    void Pose();

    bool m_Animate_ = false, hasOrigin_ = false;
    float m_Time_ = 0;
    Vec3 m_OrgPos_;
    std::map<std::size_t, Callback<float>> handlers_;
};
