/*
 * Switches a toggle and turns off the others of its group. A tap goes to Set, which shows the new
 * state, then switches the others, and tells its own listeners last.
 */
#include "engine/ui/Toggle.h"

#include "engine/system/Sound.h"

namespace {
REGISTER_COMPONENT(Toggle);
REGISTER_COMPONENT(ToggleGroup);
}  // namespace

void Toggle::Created() { ShowState(); }

void Toggle::Set(bool on) {
    if (on == isOn) return;
    const Ref<Toggle> self = this;
    SetSilently(on);
    // The old choice goes before the new one is told of.
    if (const auto* group = Owner().GetUpwards<ToggleGroup>(); group && on)
        for (Toggle* other : group->Owner().GetAll<Toggle>())
            if (other != this) other->Set(false);
    // Listeners of the others have run by now and may have destroyed this toggle or turned it
    // back; then there is nothing to tell.
    if (self && isOn == on) changed(on);
}

void Toggle::SetSilently(bool on) {
    isOn = on;
    ShowState();
}

void Toggle::PointerTapped(const PointerEvent&) {
    if (!IsUsable()) return;
    Sounds::PlayTap(sound);
    const auto* group = Owner().GetUpwards<ToggleGroup>();
    if (!isOn || !group || group->mayBeEmpty) Set(!isOn);
}

void Toggle::ShowState() {
    if (shownWhenOn) shownWhenOn->SetActive(isOn);
    if (shownWhenOff) shownWhenOff->SetActive(!isOn);
}

Toggle* ToggleGroup::Chosen() const {
    for (Toggle* toggle : Owner().GetAll<Toggle>())
        if (toggle->IsOn()) return toggle;
    return nullptr;
}
