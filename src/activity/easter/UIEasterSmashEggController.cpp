#include "activity/easter/UIEasterSmashEggController.h"

#include <utility>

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
#include "game/mainscreen/UIMainGroupController.h"
#include "ui/UIManager.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIEasterSmashEggController);

constexpr const char *hill = "Root/SmashEggGroup", *eggs = "Root/SmashEggGroup/Eggs",
                     *hint = "Root/SmashEggGroup/TitleHint", *prizes = "Root/GetRewardGroup";

// How to smash them, what is in them, and where it can be seen.
constexpr int lessons[] = {49904201, 49904301, 49904401};

bool BeginLesson(int lesson) {
    return GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {lesson});
}

void PlaySound(const char* sound) { Velmora::AudioManager::Instance().PlaySound(sound); }

}  // namespace

bool UIEasterSmashEggController::Show(Callback<> closed) {
    auto* window = dynamic_cast<UIEasterSmashEggController*>(
        UIManager::Instance().OpenActivityWindow("Easter/UIEasterSmashEgg"));
    if (window) window->CloseHandler = std::move(closed);
    return window;
}

void UIEasterSmashEggController::PrivateAwake() {
    BindWayOut("", Bound(this, &UIEasterSmashEggController::Tap), false);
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
    isBig_ = event_->IsBigSmash();
    Show(prizes, false);
    Show(hint, false);
    Show(hill, true);
    for (const auto& egg : GetItem(eggs)->Children()) egg->SetActive(isBig_ || egg->name == "Middle");
    SetText(hint, LocalizationManager::Instance().GetLocalizedString(isBig_ ? "&key.UI_easter_smash_all"
                                                                            : "&key.UI_easter_smash"));
    SetText("Root/SmashEggGroup/EggButton/Root/CountText", std::to_string(event_->Eggs()));
    co_await Seconds(PlayState("appear"));
    state_ = ClickState::WaitSmash;
    hasLesson_ = hasLesson_ || BeginLesson(lessons[0]);
    co_await Seconds(1.5f);
    if (state_ == ClickState::WaitSmash) Show(hint, true);
}

Routine UIEasterSmashEggController::Smash() {
    state_ = ClickState::None;
    Show(hint, false);
    PlaySound(isBig_ ? SfxNameConst::easter_smash_egg_3 : SfxNameConst::easter_smash_egg_1);
    const auto found = event_->SmashEggs();
    if (found.empty()) co_return Leave();
    rewards_.assign(found.begin(), found.end());
    co_await Seconds(PlayState("openReward"));
    Show(hill, false);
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
    if (!rewards_.empty()) {
        ShowReward(rewards_.front());
        rewards_.pop_front();
    } else if (event_->Eggs() > 0) {
        Start(Begin());
    } else {
        Leave();
    }
}

void UIEasterSmashEggController::ShowReward(const Easter2022EggReward& reward) {
    const bool isPlace = reward.rtype == Easter2022EggReward::RewardType::Node;
    PlaySound(isPlace ? SfxNameConst::easter_egg_reward_furniture : SfxNameConst::easter_egg_reward_normal);
    shown_ = ResourcesManager::Instance().LoadTemplate(
        isPlace ? "Activity/Easter/EasterRewardItemBig" : "Activity/Easter/EasterRewardItemSmall",
        GetItem(prizes));
    EggPrize::ShowPicture(GetItem<Image>(isPlace ? "IconGroup/Mask/Icon" : "IconGroup/Icon", shown_.Get()),
                          reward);
    SetText("IconGroup/Text", EggPrize::Name(reward) + EggPrize::Amount(reward), shown_.Get());
}

// After his first eggs the player is shown the room; the home goes on when he comes back from there.
void UIEasterSmashEggController::Leave() {
    state_ = ClickState::None;
    CloseWindowWithinUIMgr(true, [closed = CloseHandler, hasLesson = hasLesson_] {
        const auto* screen = UIMainGroupController::Instance();
        const bool isAtHome = screen && screen->isBtnsShowed();
        if (isAtHome) UIDecorationMainController::UpdateBubbles();
        if (!isAtHome || !hasLesson || !BeginLesson(lessons[2])) closed();
    });
}
