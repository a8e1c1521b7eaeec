/*
 * Flips the state when the button is pressed and lets the knob and the two state objects follow.
 * The constructor puts the knob in place at once, without the callback.
 */
#include "ui/widgets/spare/UIToggleButton.h"

#include "util/CommonUtils.h"

UIToggleButton::UIToggleButton(SceneObject* go, InitInfo initInfo)
    : UISceneObjectWrapper(go), info_(std::move(initInfo)) {
    BindButton(info_.btnName, Bound(this, [this] { Toggle(!On()); }));
    if (SceneObject* knob = GetItem(info_.goAnimName)) knob->SetLocalPosition(PlaceOfKnob());
    ShowState();
}

void UIToggleButton::Toggle(bool isOn) {
    if (isOn == On()) return;
    // Set before the callback, so that On() is already new there. The steps after it ask On()
    // again instead of using isOn.
    info_.isOn = isOn;
    info_.onToggle(isOn);  // The callback may put the switch back.
    if (SceneObject* knob = GetItem(info_.goAnimName))
        Tween::MoveLocal(*knob, PlaceOfKnob(), info_.animDuration).SetEase(info_.easeType);
    ShowState();
}

void UIToggleButton::ShowState() {
    CommonUtils::SetVisible(TryGetItem(info_.goStateOnName), On());
    CommonUtils::SetVisible(TryGetItem(info_.goStateOffName), !On());
}

Vec3 UIToggleButton::PlaceOfKnob() const {
    const SceneObject* place = GetItem(On() ? info_.goPosOn : info_.goPosOff);
    // Without a place, the knob goes to its parent's origin.
    return place ? place->LocalPosition() : Vec3();
}
