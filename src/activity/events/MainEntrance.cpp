/*
 * Gives a button of the main screen a single action and keeps the time left beside it fresh: Bind
 * shows it at once, and Update about once a second while a button is bound.
 */
#include "activity/events/MainEntrance.h"

#include "activity/Activity.h"
#include "config/localization/LocalizeRichText.h"
#include "core/audio/AudioManager.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "util/CommonUtils.h"

void BindMainButton(SceneObject* button, Callback<> action) {
    Button* tap = button ? button->Get<Button>() : nullptr;
    if (!tap) return;
    tap->tapped.Clear();
    tap->sound.clear();  // Its template's: one click is enough.
    // Without an action the button stays dead, with neither tap nor click.
    if (!action) return;
    tap->tapped.Add(PlayClick);
    tap->tapped.Add(std::move(action));
}

void MainEntrance::Bind(SceneObject& button, Callback<> enter) {
    button_ = &button;
    BindMainButton(&button, std::move(enter));
    ShowTime();
}

void MainEntrance::Update(float deltaTime) {
    passed_ += deltaTime;
    if (!button_ || passed_ < 1) return;
    // Starts from 0 again instead of taking 1 off: after a frame of 2.5 seconds the time is shown
    // once, not in two frames running.
    passed_ = 0;
    ShowTime();
}

void MainEntrance::Hide() { CommonUtils::SetVisible(button_.Get(), false); }

// Needs a bound button; both callers see to that.
void MainEntrance::ShowTime() const {
    if (SceneObject* clock = button_->Find(clock_))
        clock->GetOrAdd<LocalizeRichText>().SetText(event_.GetLeftTimeText(), true);
}
