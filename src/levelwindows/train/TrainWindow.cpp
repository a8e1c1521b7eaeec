/*
 * Builds a cell for each day and a box for each chest once, then redraws them from
 * InGameLevelSubSystem and the stored records. Opening updates the train, reads today_ and picks a
 * day; SelectDay sets chosen_ and runs Refresh, which goes through ShowDay, ShowChest and
 * ShowOffer. Play and both ways to play once more act on chosen_. A train whose days are over
 * gives its last reward when the opening animation has finished.
 */
#include "levelwindows/train/TrainWindow.h"

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/time/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UIRect.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "levelwindows/train/TrainReward.h"
#include "network/MirelBI.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"

static constexpr int Days = LevelTrainDataJson::Days;

static InGameLevelSubSystem& Trains() { return InGameLevelSubSystem::Instance(); }

static StorageM3Game& Records() { return *StorageManager::Instance().GetStorage<StorageM3Game>(); }

void TrainWindow::PrivateAwake() {
    BuildDays();
    BuildChests();
}

void TrainWindow::OnOpenWindow(const Args& objs) {
    // The update comes first, so that the index read next belongs to the train as it stands now.
    Trains().UpdateLevelTrain();
    today_ = Trains().GetCurTrainDayIndex();
    // today_ reaches Days when the train is over. With 14 days an index of 14 is clamped to 13, so
    // chosen_ is still a real day, while today_ keeps the 14 that OnAppearAnimFinished looks for.
    SelectDay(std::clamp(objs.Get(0, today_), 0, Days - 1));
    Start(KeepUpToDate());
}

void TrainWindow::OnAppearAnimFinished() {
    if (Trains().HasRunningTrain() && today_ >= Days) return ShowLastReward();
    GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {plan_.lesson});
}

Routine TrainWindow::KeepUpToDate() {
    while (true) {
        co_await Seconds(1);
        // Only the offer is redrawn each second; the days and chests wait for the next Refresh.
        ShowOffer();
    }
}

void TrainWindow::SelectDay(int day) {
    chosen_ = day;
    Refresh();
}

void TrainWindow::Refresh() {
    for (int day = 0; day < int(days_.size()); ++day) {
        SceneObject& cell = *days_[std::size_t(day)];
        ShowDay(cell, day);
        cell.Get<Button>()->interactable = CanChoose(day);
    }
    for (const auto& [days, chest] : chests_) ShowChest(*chest, days);
    // The same scale as the chests' places: 7 finished days of 14 give 0.5, which is where a chest
    // for 7 days stands.
    if (auto* progress = GetItem<Slider>("Root/Slider"))
        progress->Set(float(Trains().GetFinishedTrainDays()) / Days);
    ShowOffer();
}

// ---- Its days ----

void TrainWindow::BuildDays() {
    SceneObject* pattern = GetItem(plan_.day);
    if (!pattern) return;
    for (int day = 0; day < Days; ++day) {
        SceneObject& cell = pattern->Clone(pattern->Parent());
        cell.name += std::to_string(day + 1);
        // The lambda copies day, so each cell keeps its own number when the loop has moved on.
        BindEvent("", Bound(this, [this, day] { OnDayClicked(day); }), &cell);
        days_.emplace_back(&cell);
    }
    pattern->SetActive(false);
}

Ref<StorageOneDayTrains> TrainWindow::DataOf(int day) {
    return Trains().HasRunningTrain() ? Records().TrainDayData.Get(day) : nullptr;
}

bool TrainWindow::CanChoose(int day) const {
    return DataOf(day) && (day == today_ || !Trains().IsTrainDayPlayedOut(day));
}

bool TrainWindow::IsLocked(int day) const {
    const auto data = DataOf(day);
    return data && day != today_ && !data->HasFinished && !data->UnLocked && AdSubSystem::Instance().HasAds();
}

int TrainWindow::PriceOfAnother() {
    const LevelTrainDataJson* train = Trains().GetCurTrain();
    return train ? train->pay_refresh_price : 0;
}

std::string TrainWindow::TimeToMidnight() {
    return CommonUtils::GetLeftTimeString(CommonUtils::TimeDiffToNextClock(CommonUtils::GetCurTime(), 0));
}

// ---- What can be done with the chosen one ----

static int NextLevel(const StorageOneDayTrains& day) {
    // Takes the first level in stored order that has no state yet: of 11, 12 and 13, with a state
    // for 11 alone, it is 12. When each has one, the result is 0, which Play refuses.
    for (const int level : day.Levels)
        if (!day.LevelStates.Contains(level)) return level;
    return 0;
}

void TrainWindow::Play() {
    const auto data = DataOf(chosen_);
    const int level = data ? NextLevel(*data) : 0;
    if (level == 0) return DebugUtil::LogError("Got 0 level when play {0}", chosen_);
    // 1 is a day other than today's, 2 is today's after it was finished, and 0 is today's before
    // that. The event and the home screen get the same value.
    const int state = chosen_ != today_ ? 1 : data->HasFinished ? 2 : 0;
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_TRAIN_LEVEL_START, std::to_string(state),
                           std::to_string(today_), std::to_string(chosen_), std::to_string(level));
    // Day, level and state are captured as copies, because the lambda belongs to the closing of
    // this window and must not read its members.
    CloseWindowWithinUIMgr(true, [day = chosen_, level, state] {
        if (auto* home = UIMainGroupController::Instance()) home->PlayLevelTrainGame(day, level, state);
    });
}

void TrainWindow::PlayOnceMoreForDiamonds() {
    // The false stands for diamonds, where the video passes true. If the refresh fails, the shop
    // takes this window's place, and afterwards the train is opened again on the same day, whether
    // or not anything was bought.
    if (Trains().RefreshTrain(chosen_, false)) return Refresh();
    const auto comeBack = [day = chosen_](bool) {
        UIManager::Instance().OpenWindow(UINameConst::UILevelTrain, Args{day});
    };
    CloseWindowWithinUIMgr(true, [comeBack] { PurchaseSubSystem::Instance().OpenShopPanel(comeBack); });
}

// The video counts for this day, whatever the player looks at when it ends.
void TrainWindow::PlayOnceMoreForVideo() {
    // The two callbacks share the work: the last one refreshes the day and needs no window, the
    // bound one only redraws.
    AdSubSystem::Instance().PlayRV(ConstDefine::TrainRefresh, Bound(this, [this](bool) { Refresh(); }),
                                   [day = chosen_] { Trains().RefreshTrain(day, true); });
}

// ---- Its chests ----

void TrainWindow::BuildChests() {
    SceneObject* pattern = GetItem("Root/Slider/UIBox");
    const LevelTrainDataJson* train = Trains().GetCurTrain();
    if (!pattern) return;
    for (const auto& chest : train ? train->Chests() : std::vector<LevelTrainDataJson::Chest>()) {
        SceneObject& box = pattern->Clone(pattern->Parent());
        box.name += std::to_string(chest.days);
        auto& place = *box.Rectangle();
        // A chest stands at its share of the way: for 7 of 14 days and a length of 780 that is
        // 390. The cast keeps the division from being cut to 0, and the height stays that of the
        // pattern.
        place.SetAnchored({float(chest.days) / Days * plan_.lengthOfWay, place.Anchored().y});
        BindEvent("", Bound(this, [this, &box, days = chest.days] { OnChestClicked(box, days); }), &box);
        // The preview inside the box is filled once, here; a click on a chest that can't be taken
        // yet only plays it.
        if (SceneObject* item = GetItem("DialogBox/UIBox2/Item1", &box))
            TrainReward::ShowAll(*item, AdDataConfigManager::Instance().GetBonuses(chest.bonuses));
        chests_.emplace_back(chest.days, &box);
    }
    pattern->SetActive(false);
}

void TrainWindow::ShowChest(const SceneObject& chest, int days) {
    const bool isTaken = Records().TakenTrainChests.Contains(days);
    // Taken and ready to take are asked for separately. A chest that is neither shows its number
    // and rests in its normal animation.
    const bool isFull = Trains().CanTakeTrainChest(days);
    SetText("Text", std::to_string(days), &chest);
    CommonUtils::SetVisible(GetItem("Text", &chest), !isTaken);
    CommonUtils::SetVisible(GetItem("ImageSure", &chest), isTaken);
    CommonUtils::SetVisible(GetItem("VFX_Star", &chest), isFull);
    if (auto* animator = GetItem<Animator>(&chest)) animator->Play(isFull ? "loop" : "normal");
}

// What was in the chest is the player's before it opens.
void TrainWindow::OnChestClicked(const SceneObject& chest, int days) {
    // An empty result means that nothing could be taken. Then the preview appears, unless the
    // chest was emptied before, in which case the click does nothing.
    const std::vector<ResData> rewards = Trains().TakeTrainChest(days);
    if (!rewards.empty()) {
        Refresh();
        Start(OpenChest(rewards));
    } else if (auto* preview = GetItem<Animator>("DialogBox", &chest);
               preview && !Records().TakenTrainChests.Contains(days)) {
        preview->Play("Appear");
    }
}

// The rewards come by value, since the routine goes on after the caller's own list is gone.
Routine TrainWindow::OpenChest(std::vector<ResData> rewards) {
    TouchMaskHold quiet = TouchMaskHold::Take();
    auto* box = GetItem<Animator>("Root/BoxAni");
    if (box && box->Play("Open")) co_await Seconds(box->Length());
    // Touches are held back only during the animation, and are let through again before the reward
    // window needs them. Without an animation there is no wait.
    quiet.Release();
    UIGetRewardController::ShowGiven(rewards, {});
}

// The train's days are over: all that was left in it is the player's now, and the next one can set out.
void TrainWindow::ShowLastReward() {
    const std::vector<ResData> rewards = Trains().GiveTrainLastReward();
    const Callback<> leave = Bound(this, [this] { CloseWindowWithinUIMgr(true); });
    // The window for the rewards gets leave as its closing callback, so this one stays until then.
    // If it can't be opened, leave is called at once, so that the player isn't kept here.
    if (!UIManager::Instance().OpenWindow(UINameConst::UITrainGetReward, Args{rewards, leave})) leave();
}
