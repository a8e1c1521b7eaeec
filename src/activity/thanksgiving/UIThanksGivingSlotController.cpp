/*
 * Shows the slot machine and plays out turns whose result is already settled. OnSpinPressed has
 * the event pay for and decide a turn, and ShowTurn then plays the spin, the prize and the way of
 * the day one after the other. fields_ are the reels both sides work with, renewed after a big
 * prize so that the next turn rolls on current ones. pumpkins_ is only the amount on the screen
 * and trails the purse during a turn. Without a pumpkin, the tap leads to the gift shop or to a
 * level.
 */
#include <fmt/format.h>

#include <algorithm>
#include <string>
#include <vector>

#include "activity/ActivityDataManager.h"
#include "activity/ActivitySubSystem.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "config/localization/LocalizationManager.h"
#include "core/audio/AudioManager.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/time/Animator.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/formats/RandomSource.h"

namespace {

// Rows count from 0, so row 2 is the third of five, with two fields above and two below it.
constexpr int reels = 3, rows = 5, middleRow = 2;
// Looked up by the number of the reel, so there must be as many names as reels.
constexpr const char* reelNames[] = {"LeftGroup", "CenterGroup", "RightGroup"};
constexpr const char* prizeDisplay = "Root/RewardEffectGroup";
constexpr const char* way = "Root/MiddleGroup/Slider";
constexpr const char* lever = "Root/MiddleGroup/SpinGroup/Lever";
// What the next present on the way is.
constexpr const char* present = "SecondPrizeGroup/DialogBox/Content";

constexpr const char* barnMusic = "BGM_ThanksgivingDay";

void PlayMusic(const char* music) { Velmora::AudioManager::Instance().PlayMusic(music); }

// The slot machine in the barn. A turn is decided, paid for and the player's with the tap; all that follows
// only shows it, and lets the amounts rise when he sees why.
class UIThanksGivingSlotController : public HomeWindow {
public:
    // The player's tap, by the hand of the guide.
    void GuideSpin(const std::string& text) { OnSpinPressed(); }
    METHODS(UIThanksGivingSlotController, GuideSpin)

private:
    void PrivateAwake() override {
        BindWayOut("Root/BtnDisplayReturn/BtnDisplayReturn",
                   Bound(this, &UIThanksGivingSlotController::OnBackClicked));
        // Button and lever do the same, and a turn that is running stops both.
        for (const char* spin : {"Root/MiddleGroup/ButtonSpin", lever})
            BindEvent(spin, Bound(this, &UIThanksGivingSlotController::OnSpinPressed));
        BindEvent("Root/LeftButtonGroup/ButtonThanksGivingGift1", Bound(this, [this] {
                      event_->OpenGiftShop(Bound(this, &UIThanksGivingSlotController::ShowPurse));
                  }));
        for (const bool isFirst : {true, false})
            BindEvent(isFirst ? "FirstPrizeGroup/Icon" : "SecondPrizeGroup/Icon",
                      Bound(this, [this, isFirst] { Start(ShowPresent(isFirst)); }), GetItem(way));
    }

    void OnOpenWindow(const Args&) override {
        event_ = ActivitySubSystem::Instance().GetActivity<ActivityThanksGiving2021>();
        if (!event_) return;
        fields_ = event_->Machine().GenSlots();
        // Empty reels can't be shown: StopAt draws one of the fields, and FillItems divides by
        // their number.
        if (fields_.empty()) return CloseWindowWithinUIMgr(true);
        // No field is asked for, so the window opens on a mixed picture that doesn't look like a
        // win.
        StopAt(-1);
        ShowPurse();
        ShowWay();
        Start(KeepUpToDate());
        PlaySound("thanksgiving_sfx_down");
    }

    void OnCloseWindow(bool) override {
        // Closed in the middle of a turn, ShowTurn may not get to bring the barn's music back.
        if (turning_.IsRunning()) PlayMusic(barnMusic);
    }

    void OnAppearAnimFinished() override {
        constexpr int lesson = 4990121;
        GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {lesson});
    }

    void OnBackClicked() {
        // The callback holds its own reference to the event, so it doesn't need the window when it
        // runs.
        CloseWindowWithinUIMgr(true, [event = event_] {
            if (event) event->OnSlotLeft();
        });
    }

    // ---- What it shows ----

    void ShowPrize(const SceneObject* display, const SlotField& prize) const {
        CommonUtils::SetVisible(GetItem("Icon", display), !prize.IsFurniture());
        CommonUtils::SetVisible(GetItem("Furniture", display), prize.IsFurniture());
        if (prize.IsFurniture())
            return UIUtils::ShowPicture(GetItem<Image>("Furniture/Mask/Icon", display),
                                        PlaceIn(event_->GetActivityRoomID(), prize.node));
        const ActivityBonusJson* bonus = ActivityDataManager::Instance().GetActivityBonus(prize.bonus);
        // An unknown bonus leaves the earlier picture and number in place.
        if (!bonus) return;
        // A bonus without a picture of its own shows that of the resource it gives.
        if (bonus->icon_res.empty())
            UIUtils::ShowPicture(GetItem<Image>("Icon", display), bonus->ToResData());
        else
            UIUtils::SetImage(GetItem("Icon", display), "ThanksGivingAtlas/" + bonus->icon_res);
        SetText("Icon/Text", bonus->ToResData().NumString("×"), display);
    }

    SceneObject* Item(int reel, int row) const {
        // Rows count from 0 in the code and from 1 in the scene.
        return GetItem(
            fmt::format("Root/MiddleGroup/SpinGroup/{}/RewardGroup/Item{}", reelNames[reel], row + 1));
    }

    // All reels at one field, or each anywhere: then they mustn't look alike.
    void StopAt(int field) {
        const int count = int(fields_.size());
        // A turn's hit can be passed straight in: -1 for a miss takes the same path as an idle
        // picture.
        for (int& middle : middles_) middle = field >= 0 ? field : CommonUtils::GetRandomer().Draw(count);
        int& last = middles_[reels - 1];
        // Only the last reel moves on, until the three differ. The steps are limited to the number
        // of fields, since with fields that all look the same the loop would never end.
        for (int i = 0; i < count && field < 0 && LookAlike(); ++i) last = (last + 1) % count;
        FillItems();
    }
    bool LookAlike() const {
        const SlotField& first = fields_[std::size_t(middles_[0])];
        return std::ranges::all_of(middles_, [&](int middle) {
            const SlotField& field = fields_[std::size_t(middle)];
            // Two places differ in their node, while two bonuses look the same whenever the bonus
            // is the same, whichever place they belong to.
            return first.IsFurniture() ? field == first : field.bonus == first.bonus;
        });
    }
    void FillItems() const {
        const int count = int(fields_.size());
        for (int reel = 0; reel < reels; ++reel)
            for (int row = 0; row < rows; ++row)
                ShowPrize(Item(reel, row),
                          fields_[std::size_t((middles_[reel] + row - middleRow + count) % count)]);
    }
    void PlayItems(const char* state) const {
        for (int reel = 0; reel < reels; ++reel)
            for (int row = 0; row < rows; ++row)
                if (auto* item = GetItem<Animator>(Item(reel, row))) item->Play(state);
    }

    void ShowPurse() {
        const bool hasPumpkin = UserData::Instance().GetRes(event_->event.currency) > 0;
        // An empty purse doesn't block the lever as long as pumpkins can still be had today: the
        // tap then leads to FindPumpkins. Only when both ways are closed does the sign for
        // tomorrow appear.
        const bool findsSome = event_->gifts.IsOpen() || event_->CanPlayLevelGainCoin();
        ShowPumpkins();
        const bool canSpin = hasPumpkin || findsSome;
        CommonUtils::SetVisible(GetItem("Root/MiddleGroup/ButtonSpin"), canSpin);
        CommonUtils::SetVisible(GetItem("Root/MiddleGroup/Tomorrow"), !canSpin);
        GetItem<Button>(lever)->interactable = canSpin;
        CommonUtils::SetVisible(GetItem("Root/LeftButtonGroup"), event_->gifts.IsOpen());
        CommonUtils::SetVisible(GetItem("Root/LeftButtonGroup/ButtonThanksGivingGift1/UIHint"),
                                event_->gifts.HasVideo());
    }
    void ShowPumpkins(int more = 0) {
        // With a number, the shown amount moves by it; with 0, it is read from the purse. During a
        // turn the purse may already hold the prize, and reading it then would give the result
        // away.
        pumpkins_ = more ? pumpkins_ + more : UserData::Instance().GetRes(event_->event.currency);
        SetText("Root/CoinThanksGivingButton/Root/CountText", std::to_string(pumpkins_));
    }

    // ---- The way of the day's turns ----

    void ShowWay() {
        const SlotMachine machine = event_->Machine();
        const auto [first, last] = machine.Milestones();
        const int turns = machine.CurDaySlotCount();
        // With 10 turns on the way, 4 of them fill 0.4 of the bar. The second milestone must not
        // be 0.
        if (auto* bar = GetItem<Slider>(way)) bar->Set(float(turns) / float(last));
        const auto count = [&](const char* prize, int goal) {
            // The count stops at its goal: after 7 turns, a first goal of 5 reads 5/5 and a last
            // one of 10 reads 7/10.
            SetText(prize, fmt::format("{}/{}", std::min(turns, goal), goal), GetItem(way));
        };
        count("FirstPrizeGroup/CountGroup/Text", first);
        count("SecondPrizeGroup/CountGroup/Text", last);
        CommonUtils::SetVisible(GetItem("FirstPrizeGroup", GetItem(way)), turns < first);
        // Before the first turn there is nothing to reset, so the clock stays hidden.
        CommonUtils::SetVisible(GetItem("ResetGroup", GetItem(way)), turns > 0);
        TellOfPresent(false);
    }

    // What is in one of the two presents, and how many turns away it is: the last one, unless he taps the
    // first.
    void TellOfPresent(bool isFirst) const {
        if (!event_) return;
        const SlotMachine machine = event_->Machine();
        const auto [first, last] = machine.Milestones();
        // With the end at 10 and 4 turns made, 6 are left. At 0 or below the text points to
        // tomorrow.
        const int left = (isFirst ? first : last) - machine.CurDaySlotCount();
        const SceneObject* bubble = GetItem(present, GetItem(way));
        ShowPrize(GetItem("MiddleGroup", bubble),
                  isFirst ? machine.NextProgress1Prize() : machine.NextProgress2Prize());
        auto& texts = LocalizationManager::Instance();
        SetText("TextHint",
                left > 0 ? texts.GetLocalizedStringWithFormat("&key.UI_Thanksgiving_Bubble_1",
                                                              std::to_string(left))
                         : texts.GetLocalizedString("&key.UI_thanksgiving_tomorrow"),
                bubble);
    }

    // The bubble comes anew, for what he asks may stand there already.
    Routine ShowPresent(bool isFirst) {
        const Ref<SceneObject> bubble = GetItem(present, GetItem(way));
        if (!bubble) co_return;
        // Hidden for a tenth of a second, so that even a second tap on the same present visibly
        // opens a new bubble.
        bubble->SetActive(false);
        co_await Seconds(0.1f);
        TellOfPresent(isFirst);
        bubble->SetActive(true);
        bubble->SetScale(0.85f);
        Tween::Scale(*bubble, {1, 1, 1}, 0.25f).SetEase(Ease::OutBack);
    }

    Routine KeepUpToDate() {
        for (;;) {
            SetText("ResetGroup/TextTime",
                    LocalizationManager::Instance().GetLocalizedStringWithFormat(
                        "&key.UI_thanksgiving_way_resets", event_->Machine().GetProgressResetTimeLeft()),
                    GetItem(way));
            co_await RealSeconds(1);
        }
    }

    // ---- A turn ----

    void OnSpinPressed() {
        // Taps during a turn are dropped before Slot is reached, so none of them costs a pumpkin.
        if (!event_ || turning_.IsRunning()) return;
        PlaySound("thanksgiving_sfx_button");
        // From here on the turn is paid for and its prizes are given, even if the window closes
        // before they are shown.
        const auto turn = event_->Slot(fields_);
        if (!turn) return FindPumpkins();
        // Only the price leaves the screen for now: 3 becomes 2, even if the turn has won
        // pumpkins. Hand shows those later.
        ShowPumpkins(-1);
        // The turn goes in by value, as the routine outlives this call.
        turning_ = Start(ShowTurn(*turn));
    }

    Routine ShowTurn(SlotMachine::Turn turn) {
        constexpr float untilBlur = 0.5f;
        // Held in the routine itself, so touches stay masked until the whole show has ended, the
        // milestone included.
        const TouchMaskHold quiet = TouchMaskHold::Take(50);
        PlayMusic("thanksgiving_sfx_spin");
        PlayState("Root/MiddleGroup/SpinGroup/LightGroup", "Loop");
        const float seconds = PlayState("Root/MiddleGroup/SpinGroup", "Spin");
        co_await Seconds(untilBlur);
        // The fields are exchanged half a second into the spin, under the blur, so that the
        // animation comes to rest on the result.
        StopAt(turn.hit);
        // The rest of the animation, so that both waits together last as long as the spin.
        co_await Seconds(seconds - untilBlur);
        PlayMusic(barnMusic);
        // A miss has a prize too, but is celebrated in the small way.
        co_await Hand(turn.prize, turn.hit >= 0);
        co_await GoOnWay(turn.milestone);
        PlayState("Root/MiddleGroup/SpinGroup/LightGroup", "Normal");
        // Brings the screen back in line with the purse, and decides whether another turn is
        // possible.
        ShowPurse();
    }

    // Behind the pumpkins that all fields turn into for a moment, the reels change: three alike would look
    // like a second prize.
    Routine Hand(SlotField prize, bool isBig) {
        PlaySound(isBig ? "thanksgiving_sfx_bigreward" : "thanksgiving_sfx_gem");
        CommonUtils::SetVisible(GetItem(prizeDisplay), true);
        ShowPrize(GetItem("MiddleGroup", GetItem(prizeDisplay)), prize);
        if (isBig) PlayItems("ChangePumpkin");
        co_await Seconds(PlayState(prizeDisplay, isBig ? "Show2" : "Show1"));
        CommonUtils::SetVisible(GetItem(prizeDisplay), false);
        // The prize has been seen, so the amount may now catch up with the purse.
        ShowPumpkins();
        // A small prize leaves the reels alone; they show a mixed picture already, and no place
        // has changed through it.
        if (!isBig) co_return;
        // Renewed from the saved states while the pumpkins cover the items. fields_ has to change
        // along with the picture, because the next turn is rolled on it.
        fields_ = event_->Machine().Renew(fields_);
        StopAt(-1);
        PlayItems("ChangeBackPumpkin");
    }

    Routine GoOnWay(std::optional<SlotField> milestone) {
        constexpr float seconds = 0.7f;
        auto* bar = GetItem<Slider>(way);
        const SlotMachine machine = event_->Machine();
        // The turn is already counted, so this is where the bar must arrive, while the bar itself
        // still stands where the last turn left it.
        const float end = float(machine.CurDaySlotCount()) / float(machine.Milestones().second);
        // After the last milestone the count stops growing and the bar has nowhere to go. The same
        // holds when a new day has set the count back.
        if (!bar || bar->Value() >= end) co_return ShowWay();
        co_await CommonUtils::DoProgressJump(bar, bar->Value(), end, seconds);
        if (milestone) {
            PlaySound("thanksgiving_sfx_pumpkin");
            // Short of the end, it can only be the first present.
            co_await Seconds(PlayState(way, end < 1 ? "FirstPrize" : "SecondPrize"));
            // A place is handed over in the big way, which also renews the reels: its field must
            // now bring the bonus instead of the place.
            co_await Hand(*milestone, milestone->IsFurniture());
            PlayState(way, "Normal");
        }
        // Last, since it moves the bubble on to the next present and may hide the first one.
        ShowWay();
    }

    // How long it takes.
    float PlayState(const char* object, const char* state) const {
        auto* animator = GetItem<Animator>(object);
        // A missing animator or state gives 0, so whoever waits for the length goes straight on.
        return animator && animator->Play(state) ? animator->Length() : 0;
    }

    // ---- Without a pumpkin ----

    void FindPumpkins() {
        const auto offerLevel = [this] {
            // Read anew first, because the gift shop may have brought pumpkins, and the check
            // below uses the amount shown.
            ShowPurse();
            // A level is suggested only when the purse is still empty and a win today would still
            // count.
            if (pumpkins_ == 0 && event_->CanPlayLevelGainCoin())
                UIManager::Instance().OpenActivityWindow(event_->event.Window("MsgBoxWithTexture"));
        };
        // The shop comes first, and the level is offered when it calls back. With the shop closed,
        // the offer comes at once.
        if (event_->gifts.IsOpen())
            event_->OpenGiftShop(Bound(this, offerLevel));
        else
            offerLevel();
    }

    Ref<ActivityThanksGiving2021> event_;
    std::vector<SlotField> fields_;
    int middles_[reels] = {};  // The field in the middle of each reel.
    int pumpkins_ = 0;         // As the player sees them.
    RoutineHandle turning_;
};
REGISTER_WINDOW(UIThanksGivingSlotController);

}  // namespace
