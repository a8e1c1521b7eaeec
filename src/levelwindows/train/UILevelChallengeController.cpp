/*
 * Draws the train's days as stations and offers the chosen one, on top of what TrainWindow does.
 * The base calls ShowDay for each cell on a refresh, and ShowOffer on a refresh and each second. A
 * click either selects a day or, if it is locked, opens the window that unlocks it. A day that is
 * won offers its repeats in one of two groups, which have children of the same names and so share
 * their code.
 */
#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "ads/formats/AdTable.h"
#include "levelwindows/train/TrainReward.h"
#include "levelwindows/train/TrainWindow.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// How a day can be played once more: in two ways, or in one.
constexpr const char* both = "Root/FillCheckGroup";
constexpr const char* single = "Root/FillCheckGroupSingleReplacement";

InGameLevelSubSystem& Trains() { return InGameLevelSubSystem::Instance(); }

// The train as a railway: a station for each day, and beside them what the chosen one brings.
class UILevelChallengeController : public TrainWindow {
public:
    UILevelChallengeController()
        : TrainWindow({.day = "Root/CalendarGroup/DateItem", .lengthOfWay = 780, .lesson = 990301}) {}

private:
    void PrivateAwake() override {
        // The base builds the cells and chests, and has to be called because this overrides it.
        TrainWindow::PrivateAwake();
        BindWayOut("Root/ButtonClose");
        BindEvent("Root/CheckInGroup/ButtonPlay", Bound(this, [this] { Play(); }));
        for (const char* group : {both, single}) {
            SceneObject* ways = GetItem(group);
            BindEvent("ButtonADS", Bound(this, [this] { PlayOnceMoreForVideo(); }), ways);
            BindEvent("ButtonDiamond", Bound(this, [this] { PlayOnceMoreForDiamonds(); }), ways);
            VideoButton::Bind(ways, "ButtonADS", "ButtonLoad", ConstDefine::TrainRefresh);
        }
    }

    void ShowDay(SceneObject& cell, int day) override {
        const auto show = [&](const char* child, bool isShown) {
            CommonUtils::SetVisible(GetItem(child, &cell), isShown);
        };
        const bool hasCome = bool(DataOf(day)), isWon = Trains().IsTrainDayPlayedOut(day);
        // Several layers can show at once: a day to come has just the lock, a won one is normal
        // with its finish mark, and one that has come but isn't won adds UIFillCheck. The chosen
        // day gets UICheckIn as well.
        show("UILock", !hasCome);
        show("UINormal", hasCome);
        show("UINormal/FinishImg", isWon);
        show("UIFillCheck", hasCome && !isWon);
        show("UIFillCheck/UIHint", !isWon && IsLocked(day));
        show("UICheckIn", hasCome && day == Chosen());
        // Each layer has a number of its own, so all four are set, whichever shows. Day 0 reads 1.
        for (const char* roof : {"UILock", "UINormal", "UIFillCheck", "UICheckIn"})
            SetText("Text", std::to_string(day + 1), GetItem(roof, &cell));
        if (const auto present = Trains().GetTrainBonusOnDay(day)) TrainReward::Show(cell, *present);
    }

    void OnDayClicked(int day) override {
        // The choice stays as it was for now; the window that opens selects the day after the
        // video.
        if (IsLocked(day))
            UIManager::Instance().OpenWindow(UINameConst::UILevelChallengeResign, Args{day});
        else
            SelectDay(day);
    }

    void ShowOffer() override {
        const int day = Chosen();
        const SceneObject* reward = GetItem("Root/RewardGroup");
        const auto present = Trains().GetTrainBonusOnDay(day);
        if (present && reward) TrainReward::Show(*reward, *present);

        const bool isWon = Trains().IsTrainDayPlayedOut(day), isLast = day == LevelTrainDataJson::Days - 1;
        CommonUtils::SetVisible(GetItem("Root/CheckInGroup"), DataOf(day) && !isWon);
        // Once a day is won the time shows unless it is the last day, which has no next one.
        // Before that it shows for today's only.
        CommonUtils::SetVisible(GetItem("Root/TimeGroup"), isWon ? !isLast : day == CurDayIndex());
        SetText("Root/TimeGroup/Text", TimeToMidnight());

        const int videos = AdSubSystem::Instance().HasAds() ? Trains().TrainRefreshesLeft(day, true) : 0;
        const int diamonds = Trains().TrainRefreshesLeft(day, false);
        // Both kinds left show the double group, exactly one kind the single group, and none hides
        // both. With 2 videos and 0 diamond repeats, the single group shows with a count of 2.
        CommonUtils::SetVisible(GetItem(both), videos > 0 && diamonds > 0);
        CommonUtils::SetVisible(GetItem(single), (videos > 0) != (diamonds > 0));
        // The hidden group is filled too, so it is up to date when it takes over.
        for (const char* group : {both, single}) ShowWays(GetItem(group), videos, diamonds);
    }

    void ShowWays(const SceneObject* group, int videos, int diamonds) {
        VideoButton::Offer(group, videos > 0);
        CommonUtils::SetVisible(GetItem("ButtonDiamond", group), diamonds > 0);
        SetText("ButtonDiamond/UIBubble/Text", std::to_string(PriceOfAnother()), group);
        SetText("CountGroup/TextCount", std::to_string(videos + diamonds), group);
    }
};
REGISTER_WINDOW(UILevelChallengeController);

}  // namespace
