/*
 * Draws the train's days as a timetable and, below it, either the train of the chosen day or the
 * wait for the next one. TrainWindow calls ShowDay for each cell on a refresh, and ShowOffer on a
 * refresh and each second; ShowOffer picks ShowTrain or ShowWaiting by whether the day is played
 * out. A locked day can be selected like others that have come, and its video button then unlocks
 * it in place.
 */
#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "engine/time/Animator.h"
#include "levelwindows/train/TrainReward.h"
#include "levelwindows/train/TrainWindow.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// Parent of the buttons that open a missed day; its children are looked up by names that the other
// group uses as well.
constexpr const char* unlock = "Root/MiddleTrain/ButtonGroupRetroactive";
// Parent of the buttons that play a won day once more.
constexpr const char* again = "Root/MiddleWaiting/ButtonGroup";

InGameLevelSubSystem& Trains() { return InGameLevelSubSystem::Instance(); }

// The train as a train: its timetable, and the carriage of the chosen day, which waits at a roadblock when
// that was missed.
class UITrainController : public TrainWindow {
public:
    UITrainController()
        : TrainWindow({.day = "Root/TrainSchedule/Scroll View/Viewport/Content/ButtonDay1",
                       .lengthOfWay = 1375,
                       .lesson = 1990101}) {}

private:
    void PrivateAwake() override {
        TrainWindow::PrivateAwake();
        BindWayOut("Root/CloseButton");
        // The help window closes this one and opens the train again when it is left by its button,
        // so the two never need to lie on top of each other.
        BindEvent("Root/HelpButton", Bound(this, [this] {
                      CloseWindowWithinUIMgr(
                          true, [] { UIManager::Instance().OpenWindow(UINameConst::UILevelTrainHelp); });
                  }));
        BindEvent("Root/MiddleTrain/PlayButton", Bound(this, [this] { Play(); }));
        BindEvent("DiamondButton", Bound(this, [this] { PlayOnceMoreForDiamonds(); }), GetItem(again));
        SceneObject* more =
            BindEvent("RVButton", Bound(this, [this] { PlayOnceMoreForVideo(); }), GetItem(again));
        SceneObject* missed = BindEvent("RVButton", Bound(this, [this] { Unlock(); }), GetItem(unlock));
        // Each video button is tied to its own placement, the same one that its click plays and
        // that HasVideo asks about.
        AdRewardedVideoPlacementMonitor::Bind(more, ConstDefine::TrainRefresh);
        AdRewardedVideoPlacementMonitor::Bind(missed, ConstDefine::TrainResign);
    }

    // ---- The timetable ----

    void ShowDay(SceneObject& cell, int day) override {
        const auto& texts = LocalizationManager::Instance();
        // Exactly one of the three groups applies. Today's day stays in NormalGroup even when it
        // is played out, because IsOver leaves it out.
        const char* state = !DataOf(day) ? "LockGroup" : IsOver(day) ? "FinishGroup" : "NormalGroup";
        // A std::string makes the comparison with state go by the text and not by the pointer.
        for (const std::string group : {"LockGroup", "FinishGroup", "NormalGroup"})
            CommonUtils::SetVisible(GetItem(group, &cell), group == state);
        const std::string number = std::to_string(day + 1);
        SetText("Text", texts.GetLocalizedStringWithFormat("&key.UI_Train_Day", number),
                GetItem(state, &cell));
        // Both texts go into the visible group only, since the others are hidden anyway.
        SetText("Text2", TextOf(day), GetItem(state, &cell));
        CommonUtils::SetVisible(GetItem("NormalGroup/UIBgChose", &cell), day == Chosen());
    }
    std::string TextOf(int day) const {
        const auto& texts = LocalizationManager::Instance();
        // The order matters: a day that is over has data too, and would read as arrived if that
        // were asked first.
        if (IsOver(day)) return texts.GetLocalizedString("&key.UI_Train_Departured");
        if (DataOf(day)) return texts.GetLocalizedString("&key.UI_Train_Arrived");
        return texts.GetLocalizedString("&key.UI_Train_ArriveIn") + " " + Trains().GetTime2TrainDay(day);
    }
    // Today's can be won and still be played once more, so it doesn't count as departed until the
    // day has passed.
    bool IsOver(int day) const { return Trains().IsTrainDayPlayedOut(day) && day != CurDayIndex(); }

    // A train that has something to offer rolls in.
    void OnDayClicked(int day) override {
        // Selecting redraws the offer, so it has to come before the look at whether the train is
        // active.
        SelectDay(day);
        const SceneObject* train = GetItem("Root/MiddleTrain/TrainGroup");
        if (train && train->IsActive()) train->Get<Animator>()->Play("appear");
    }

    // ---- The train, or the wait for the next one ----

    void ShowOffer() override {
        const int day = Chosen();
        const bool isWon = Trains().IsTrainDayPlayedOut(day);
        // The two halves exclude each other, and only the visible one is filled.
        CommonUtils::SetVisible(GetItem("Root/MiddleTrain"), !isWon);
        CommonUtils::SetVisible(GetItem("Root/MiddleWaiting"), isWon);
        if (isWon)
            ShowWaiting(day);
        else
            ShowTrain(day);
    }

    void ShowTrain(int day) {
        const bool isLocked = IsLocked(day), hasVideo = HasVideo(ConstDefine::TrainResign);
        const SceneObject* carriage = GetItem("Root/MiddleTrain/TrainGroup/CarriageItem1");
        const auto present = Trains().GetTrainBonusOnDay(day);
        if (carriage && present) TrainReward::Show(*carriage, *present);
        CommonUtils::SetVisible(GetItem("UILock", carriage), isLocked);
        CommonUtils::SetVisible(GetItem("Root/MiddleTrain/UIRoadblock"), isLocked);
        // A day still to come has no data, so it gets no play button; it isn't locked either, so
        // no video is offered. A missed day has the roadblock in place of the play button until it
        // is unlocked.
        CommonUtils::SetVisible(GetItem("Root/MiddleTrain/PlayButton"), DataOf(day) && !isLocked);
        CommonUtils::SetVisible(GetItem(unlock), isLocked);
        // Inside the unlock group one button takes the other's place, depending on whether a video
        // can be played right now. This is asked again each second.
        CommonUtils::SetVisible(GetItem("RVButton", GetItem(unlock)), hasVideo);
        CommonUtils::SetVisible(GetItem("LoadButton", GetItem(unlock)), !hasVideo);
    }

    void ShowWaiting(int day) {
        const bool isLast = day == LevelTrainDataJson::Days - 1,
                   hasVideo = HasVideo(ConstDefine::TrainRefresh);
        const SceneObject *texts = GetItem("Root/MiddleWaiting/WaitingGroup"), *ways = GetItem(again);
        // After the last day there is no next one to count down to, so NextText replaces the hint
        // and the time.
        CommonUtils::SetVisible(GetItem("HintText", texts), !isLast);
        CommonUtils::SetVisible(GetItem("TimeText", texts), !isLast);
        CommonUtils::SetVisible(GetItem("NextText", texts), isLast);
        SetText("TimeText", TimeToMidnight(), texts);

        // Without advertising no video repeats are counted, so neither of the two video buttons
        // below shows.
        const int videos = AdSubSystem::Instance().HasAds() ? Trains().TrainRefreshesLeft(day, true) : 0;
        const int diamonds = Trains().TrainRefreshesLeft(day, false);
        CommonUtils::SetVisible(GetItem("DiamondButton", ways), diamonds > 0);
        // With 2 video repeats left the player sees RVButton if a video is ready and LoadButton if
        // not; with 0 he sees neither.
        CommonUtils::SetVisible(GetItem("RVButton", ways), videos > 0 && hasVideo);
        CommonUtils::SetVisible(GetItem("LoadButton", ways), videos > 0 && !hasVideo);
        // The label counts the repeats left for diamonds, while the text after it is the price of
        // one.
        SetText("DiamondButton/Label/Text", std::to_string(diamonds), ways);
        SetText("DiamondButton/Text", std::to_string(PriceOfAnother()), ways);
        SetText("RVButton/Label/Text", std::to_string(videos), ways);
    }

    static bool HasVideo(const char* placement) { return AdSubSystem::Instance().CanPlayRV(placement); }

    void Unlock() {
        // The day is copied before the video starts, so both callbacks mean the same one even if
        // chosen_ changes meanwhile.
        const int day = Chosen();
        const auto show = [this, day](bool isWatched) {
            if (isWatched) SelectDay(day);
        };
        // Unlocking needs only the day and not the window; the bound callback selects the day
        // again, which redraws it, if the video was watched.
        AdSubSystem::Instance().PlayRV(ConstDefine::TrainResign, Bound(this, show),
                                       [day] { Trains().UnlockTrainDay(day); });
    }
};
REGISTER_WINDOW(UITrainController);

}  // namespace
