/*
 * Leads the player through his eggs in rounds. Begin sets up the eggs and waits for a tap, Smash
 * takes the rewards from the event and plays the opening, and ShowNext shows them, then starts the
 * next round or leaves when no eggs remain. The state decides what a tap does; while it is None,
 * taps are lost. The animation calls EggsOpen, which brings up the first reward. The rewards are
 * the player's already when they come from the event, and rewards_ only holds what is still to be
 * shown.
 */
#include "activity/easter/UIEasterSmashEggController.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "activity/ActivitySubSystem.h"
#include "activity/easter/ActivityEaster2022.h"
#include "activity/easter/EggPrize.h"
#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "core/audio/AudioManager.h"
#include "core/audio/SfxNameConst.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "ui/UIManager.h"
#include "util/CommonUtils.h"

using RewardType = Easter2022EggReward::RewardType;

namespace {

REGISTER_WINDOW(UIEasterSmashEggController);

constexpr const char *hill = "Root/SmashEggGroup", *eggs = "Root/SmashEggGroup/Eggs",
                     *hint = "Root/SmashEggGroup/TitleHint", *allButton = "Root/ButtonAll",
                     *prizes = "Root/GetRewardGroup";

// How to smash them, what is in them, and where it can be seen.
constexpr int lessons[] = {49904201, 49904301, 49904401};

bool BeginLesson(int lesson) {
    return GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {lesson});
}

}  // namespace

bool UIEasterSmashEggController::Show(Callback<> closed) {
    auto* window =
        UIManager::Instance().OpenActivityWindow<UIEasterSmashEggController>("Easter/UIEasterSmashEgg");
    // The handler is set when the window has been opened, but it must be there before the
    // appearing animation ends: with no eggs, Leave is called right then and reads it.
    if (window) window->CloseHandler = std::move(closed);
    return window;
}

void UIEasterSmashEggController::PrivateAwake() {
    BindWayOut("", Bound(this, &UIEasterSmashEggController::Tap), false);
    BindEvent(allButton, Bound(this, &UIEasterSmashEggController::TapAll));
    event_ = ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>();
}

void UIEasterSmashEggController::OnAppearAnimFinished() {
    if (event_ && event_->Eggs() > 0)
        Start(Begin());
    else
        Leave();
}

void UIEasterSmashEggController::Tap() {
    if (state_ == ClickState::WaitSmash)
        Start(Smash());
    else if (state_ == ClickState::WaitReward)
        ShowNext();
}

void UIEasterSmashEggController::TapAll() {
    if (state_ != ClickState::WaitSmash) return;
    // Must be set before Smash, which chooses its call to the event by it. It stays set until
    // ShowNext gathers the rewards.
    isAll_ = true;
    Start(Smash());
}

void UIEasterSmashEggController::Show(const char* part, bool isShown) {
    CommonUtils::SetVisible(GetItem(part), isShown);
}

// The eggs move by themselves, and so does what is around them. Answers how long it takes.
float UIEasterSmashEggController::PlayState(const char* state) {
    for (const auto& egg : GetItem(eggs)->Children()) egg->Get<Animator>()->Play(state);
    auto* animator = Owner().Get<Animator>();
    return animator && animator->Play(state) ? animator->Length() : 0;
}

// ---- The eggs ----

// A player who waits is told what to do.
Routine UIEasterSmashEggController::Begin() {
    state_ = ClickState::None;
    // Asked anew for each round, as the number of eggs has changed. Smash picks its sound by the
    // same answer.
    isBig_ = event_->IsBigSmash();
    Show(prizes, false);
    Show(hint, false);
    Show(hill, true);
    for (const auto& egg : GetItem(eggs)->Children()) egg->SetActive(isBig_ || egg->name == "Middle");
    SetText(hint, LocalizationManager::Instance().GetLocalizedString(isBig_ ? "&key.UI_easter_smash_all"
                                                                            : "&key.UI_easter_smash"));
    SetText("Root/SmashEggGroup/EggButton/Root/CountText", std::to_string(event_->Eggs()));
    SetText("Root/ButtonAll/Text", LocalizationManager::Instance().GetLocalizedStringWithFormat(
                                       "&key.UI_easter_open_all", std::to_string(event_->Eggs())));
    co_await Seconds(PlayState("appear"));
    state_ = ClickState::WaitSmash;
    Show(allButton, event_->HasManyEggs());
    // Once true it stays so for the later rounds, and the guide isn't asked again. Leave needs it
    // to decide about the last lesson.
    hasLesson_ = hasLesson_ || BeginLesson(lessons[0]);
    co_await Seconds(1.5f);
    // The player may have tapped during the wait. Then the state has moved on and the hint stays
    // hidden.
    if (state_ == ClickState::WaitSmash) Show(hint, true);
}

Routine UIEasterSmashEggController::Smash() {
    state_ = ClickState::None;
    Show(hint, false);
    Show(allButton, false);
    PlaySound(isBig_ ? SfxNameConst::easter_smash_egg_3 : SfxNameConst::easter_smash_egg_1);
    const auto found = isAll_ ? event_->SmashAllEggs() : event_->SmashEggs();
    if (found.empty()) co_return Leave();
    rewards_.assign(found.begin(), found.end());
    co_await Seconds(PlayState("openReward"));
    Show(hill, false);
    // Until here a tap does nothing, so the first reward, shown by EggsOpen, can't be skipped
    // while the eggs still open.
    state_ = ClickState::WaitReward;
}

void UIEasterSmashEggController::EggsHop() { PlaySound(SfxNameConst::easter_egg_jump); }

void UIEasterSmashEggController::EggsOpen() {
    Show(prizes, true);
    ShowNext();
    BeginLesson(lessons[1]);
}

// ---- What is in them ----

void UIEasterSmashEggController::ShowNext() {
    if (shown_) shown_->Destroy();
    // The flag is cleared as it is read, so the heap is shown once and the next tap goes on with
    // single rewards.
    if (std::exchange(isAll_, false)) {
        ShowLittleThings();
    } else if (!rewards_.empty()) {
        ShowReward(rewards_.front());
        rewards_.pop_front();
    } else if (event_->Eggs() > 0) {
        Start(Begin());
    } else {
        Leave();
    }
}

// What all the eggs have brought lies side by side, and things of a kind are one. Furniture has its own
// moment after that.
void UIEasterSmashEggController::ShowLittleThings() {
    std::vector<Easter2022EggReward> things;
    // The loop ends at the first place. It counts on places being last; a thing behind one would
    // be shown by itself.
    for (; !rewards_.empty() && rewards_.front().rtype != RewardType::Node; rewards_.pop_front()) {
        const Easter2022EggReward& next = rewards_.front();
        // Two finds of the same resource, 5 and 10, become one cell with 15. The id stays that of
        // the first.
        const auto alike =
            std::ranges::find_if(things, [&](const auto& thing) { return EggPrize::AreAlike(thing, next); });
        if (alike == things.end())
            things.push_back(next);
        else
            alike->num += next.num;
    }
    // Only places were found. isAll_ is already false, so ShowNext goes on to the first of them
    // and doesn't come back here.
    if (things.empty()) return ShowNext();
    PlaySound(SfxNameConst::easter_egg_reward_normal);
    shown_ = ResourcesManager::Instance().LoadTemplate("Activity/Easter/EasterRewardHeap", GetItem(prizes));
    SceneObject* pattern = GetItem("Prizes/Prize", shown_.Get());
    for (const Easter2022EggReward& thing : things) {
        const SceneObject& cell = pattern->Clone(pattern->Parent());
        EggPrize::ShowPicture(GetItem<Image>("Mask/Icon", &cell), thing);
        SetText("TextCount", EggPrize::Name(thing) + EggPrize::Amount(thing), &cell);
    }
    pattern->SetActive(false);
    // "Petals" alone tells nobody what that is.
    const auto effects = std::ranges::count(things, RewardType::Effect, &Easter2022EggReward::rtype);
    CommonUtils::SetVisible(GetItem("Effect", shown_.Get()), effects == 1);
    CommonUtils::SetVisible(GetItem("Effects", shown_.Get()), effects > 1);
}

void UIEasterSmashEggController::ShowReward(const Easter2022EggReward& reward) {
    const bool isPlace = reward.rtype == RewardType::Node;
    PlaySound(isPlace ? SfxNameConst::easter_egg_reward_furniture : SfxNameConst::easter_egg_reward_normal);
    shown_ = ResourcesManager::Instance().LoadTemplate(
        isPlace ? "Activity/Easter/EasterRewardItemBig" : "Activity/Easter/EasterRewardItemSmall",
        GetItem(prizes));
    EggPrize::ShowPicture(GetItem<Image>(isPlace ? "IconGroup/Mask/Icon" : "IconGroup/Icon", shown_.Get()),
                          reward);
    SetText("IconGroup/Text", EggPrize::Name(reward) + EggPrize::Amount(reward), shown_.Get());
    CommonUtils::SetVisible(TryGetItem("IconGroup/Effect", shown_.Get()), reward.rtype == RewardType::Effect);
}

// After his first eggs the player is shown the room; the home goes on when he comes back from there.
void UIEasterSmashEggController::Leave() {
    state_ = ClickState::None;
    // The handler and the flag are copied into the callback, which thus needs nothing of the
    // window when it runs.
    CloseWindowWithinUIMgr(true, [closed = CloseHandler, hasLesson = hasLesson_] {
        const auto* screen = UIMainGroupController::Instance();
        const bool isAtHome = screen && screen->isBtnsShowed();
        if (isAtHome) UIDecorationMainController::UpdateBubbles();
        // The handler runs here unless the player is at home, has had the first lesson and the
        // last one really starts. In that case the guide takes the lead.
        if (!isAtHome || !hasLesson || !BeginLesson(lessons[2])) closed();
    });
}
