/*
 * Drives two sheets, one for round holes and one for rectangles. Open activates the right one and
 * sets isRound_, by which Sheet() then picks the material, so Open has to run before anything is
 * written to it. MoveTo writes the centre only to the sheet in use, so it must follow each change
 * of shape.
 */
#include "deco/guide/GuideMask.h"

#include <cmath>

#include "engine/draw/Material.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(GuideMask);

// The hole as something to tap.
class GuideHole : public PointerListener {
public:
    FIELDS(GuideHole)
    void PointerTapped(const PointerEvent& event) override {
        Owner().GetUpwards<GuideMask>()->PointerTapped(event);
    }
};
REGISTER_COMPONENT(GuideHole);

// A round hole opens by so much larger, and shrinks to its size.
constexpr float opening = 1.5f;

constexpr const char* sheets[] = {"Mask", "MaskRect"};

}  // namespace

// Read once from the first sheet, before SetTransparent can overwrite it; both sheets get this
// value back.
void GuideMask::Created() { darkness_ = Owner().GetAt<Image>(sheets[0])->colour.a; }

void GuideMask::ChangeTarget(float radius, float gradient) {
    Open(true, {radius, radius});
    // A radius of 100 starts at 150, and Frame brings it down to 100.
    currentRadius_ = radius * opening;
    speed_ = 0;
    Sheet().Set("_Gradient", gradient);
}

void GuideMask::ChangeRectTarget(Vec2 halfSize, Vec2 gradient) {
    Open(false, halfSize);
    Material& sheet = Sheet();
    sheet.Set("_SliderX", halfSize.x);
    sheet.Set("_SliderY", halfSize.y);
    sheet.Set("_GradientX", gradient.x);
    sheet.Set("_GradientY", gradient.y);
}

void GuideMask::Close() {
    ChangeRectTarget({}, {});
    // Open has just switched the hole on, so this has to come after it.
    Owner().Find("Hole")->SetActive(false);
}

void GuideMask::SetTransparent(bool isTransparent) {
    for (const char* sheet : sheets) Owner().GetAt<Image>(sheet)->colour.a = isTransparent ? 0 : darkness_;
}

void GuideMask::Open(bool isRound, Vec2 halfSize) {
    SetTransparent(false);
    isRound_ = isRound;
    halfSize_ = halfSize;
    Owner().Find("Mask")->SetActive(isRound);
    Owner().Find("MaskRect")->SetActive(!isRound);
    SceneObject& hole = *Owner().Find("Hole");
    // Half sizes run from the middle to the edge: {100, 50} makes a rectangle of 200 by 100.
    hole.Rectangle()->SetSize(halfSize * 2);
    hole.SetActive(true);
    hole.Find("Circle")->SetActive(isRound);
    hole.Find("Frame")->SetActive(!isRound);
    Owner().SetActive(true);
}

Material& GuideMask::Sheet() const { return *Owner().GetAt<Material>(isRound_ ? "Mask" : "MaskRect"); }

void GuideMask::MoveTo(Vec2 screen) {
    center_ = ScreenToLocal(Owner(), screen);
    Owner().Find("Hole")->SetLocalPosition(center_);
    Sheet().Set("_Center", {center_.x, center_.y, 0, 0});
}

void GuideMask::Frame() {
    if (!isRound_) return;
    currentRadius_ = Approach(currentRadius_, halfSize_.x, speed_, smoothDuration, float(Clock::FrameTime()));
    Sheet().Set("_Silder", currentRadius_);
}

// The final size counts, also while the hole still shrinks.
bool GuideMask::IsTouchMask(Vec2 screen) const {
    const Vec2 away = ScreenToLocal(Owner(), screen) - center_;
    if (isRound_) return away.Length() <= halfSize_.x;
    // With a half size of {100, 40}, a tap {90, -30} from the centre is inside and one at {90, 50}
    // is beside it.
    return std::abs(away.x) <= halfSize_.x && std::abs(away.y) <= halfSize_.y;
}
