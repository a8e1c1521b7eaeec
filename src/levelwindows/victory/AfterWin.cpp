/*
 * Chains the windows after a win through callbacks: a step opens its window and names the step
 * that follows, or goes straight on when it has nothing to show. Begin lets an activity come
 * first, then come the treasures, and then one branch of event, train, chest, video box or plain
 * coins. The chest window stands in for the coin window, while the video box leads on to it. The
 * remaining methods are the ways out and the giving of coins after a video.
 */
#include "levelwindows/victory/AfterWin.h"

#include "activity/ActivitySubSystem.h"
#include "ads/AdSubSystem.h"
#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "levelwindows/LevelWindow.h"
#include "scenes/ClientMgr.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UINameConst.h"
#include "util/ConstDefine.h"

static LevelDataModel& Level() { return LevelDataModel::Instance(); }

// What the last window leads to when there is none: the player mustn't be left in front of an empty board.
static void GoHomeWithCoins() { AfterWin::GoHome(Level().Winnings().Coins()); }

static void ShowCoins() { LevelWindow::OpenThen(UINameConst::UIGameNormalReward, GoHomeWithCoins); }

static void ShowReward() {
    // An event level whose activity answers false isn't finished here: it falls through to the
    // checks below like an ordinary level.
    if (Level().IsEvent() && ActivitySubSystem::Instance().PopActivityGameSuc()) return;
    if (Level().IsTrain()) {
        LevelWindow::OpenThen(UINameConst::UIGameTrainGetReward, GoHomeWithCoins);
        return;
    }
    // Train levels and events that went their own way have returned above, so the guide is not
    // triggered for them.
    GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::LevelSuc, {Level().CurrLevelID()});
    if (Level().CurLevelChest)
        LevelWindow::OpenThen(UINameConst::UIGameOpenBox, GoHomeWithCoins);
    else if (AdSubSystem::Instance().CanShowLevelWinRV())
        LevelWindow::OpenThen(UINameConst::UILevelWinRVBox, ShowCoins);
    else
        ShowCoins();
}

static void ShowTreasures() {
    if (Level().Winnings().Treasures().empty()) return ShowReward();
    LevelWindow::OpenThen(UINameConst::UITreasureReward, ShowReward);
}

void AfterWin::Begin() {
    // The activity receives ShowTreasures to go on with. When it answers false, the chain has to
    // be started here, or no window would follow.
    if (!ActivitySubSystem::Instance().PopAfterGameSuc(ShowTreasures)) ShowTreasures();
}

bool AfterWin::LeadsHome() {
    auto& rooms = RoomManager::Instance();
    // Rooms are asked for only when the manager is ready. Without a room the answer is false, and
    // the player may go on to the next level.
    const Room* room = rooms.Inited() ? rooms.MaxUnlockedRoom() : nullptr;
    return room && room->Id() == 1 && room->Data().GetFinishedNodeCount() == 1;
}

void AfterWin::GiveCoinsAgain(int coins) {
    AdSubSystem::Instance().SkipAPauseInt();
    UserData::Instance().Give({RewardOf(ResourceId::Coin, coins)}, {BiEventRovanti::ITEM_CHANGE_REASON_ADS,
                                                                    ConstDefine::NormalDoubleLevelRewards});
}

void AfterWin::PlayNext() { EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_PLAY_NEXT_LEVEL); }

void AfterWin::PlayNextOfEvent() { ClientMgr::Instance().GoNextLevelDirectly({.UseMiddleTransition = true}); }

void AfterWin::GoHome(int coins) {
    const int wins = InGameLevelSubSystem::Instance().GetPassedLevelCount();
    ClientMgr::Instance().BeforeEnterWorld({.UseMiddleTransition = true,
                                            .UnPlayedRewardCoins = coins,
                                            .CompletedLevelId = Level().CurrLevelID(),
                                            .CompletedLevelCount = wins,
                                            .sucLevelCount = wins,
                                            .IntPos = ConstDefine::InGameSucReturnHome});
}
