// A play from its beginning to its outcome.

#include "tilegame/progression/LevelDataModel.h"

#include <algorithm>

#include "activity/ActivitySubSystem.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/time/Clock.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "levelwindows/revive/SecondChance.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/EnergyModel.h"
#include "tilegame/board/FirstLevelsFunnel.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/Props.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "tilegame/progression/PlayEnd.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

static InGameLevelSubSystem& Progression() { return InGameLevelSubSystem::Instance(); }

static void Tell(const char* event) { EventDispatcher::Instance().DispatchEvent(event); }

// ---- The beginning ----

void LevelDataModel::BeginPlay() {
    isOver_ = hasPaidEnergy_ = false;
    LevelRuntime_ = {};
    // Has to follow the reset of hasPaidEnergy_, which it sets again when the energy is really
    // taken.
    TakeEnergy();
    if (Activity* event = ActivitySubSystem::Instance().GetActivity(LevelActivityType))
        event->ActivityLevelBegins();
    const LevelChestData* chest = FindChest();
    // A copy, fixed for the whole play: PayWin needs the chest only after PassLevel has moved the
    // progress on, when FindChest would no longer be asking about this level.
    CurLevelChest = chest ? std::optional(*chest) : std::nullopt;
}

bool LevelDataModel::CostsEnergy() const { return IsMain() && !EnergyModel::Instance().IsEnergyUnlimited(); }

void LevelDataModel::TakeEnergy() {
    if (!CostsEnergy()) return;
    hasPaidEnergy_ = EnergyModel::Instance().CostEnergy(
        1, BiEventRovanti::ITEM_CHANGE_REASON_PLAY_LEVEL_START, Progression().GetLevelCountText());
}

// A deco chest is remembered as a whole by its id, a node item chest piece by piece by sid. A
// random chest never counts as owned, so it can come again and again. A node item chest without
// resources counts as owned.
static bool HasAllOf(const LevelChestData& chest) {
    const auto& saved = StorageManager::Instance();
    if (chest.type == LevelChestType::DecoChest)
        return saved.GetStorage<StorageM3Game>()->GainedDecoChest.Contains(chest.id);
    const auto& pieces = saved.GetStorage<StorageMain>()->HomeData.GainedNodeItems;
    return chest.type == LevelChestType::NodeItemChest &&
           std::ranges::all_of(chest.resources,
                               [&](const ResData& piece) { return pieces.Contains(piece.sid); });
}

static bool CanBePutUp(const LevelChestData& chest) {
    return chest.type == LevelChestType::RandomChest ||
           std::ranges::all_of(chest.resources, [&](const ResData& won) {
               auto& rooms = RoomManager::Instance();
               // A piece is known either by sid or by number; an empty sid means that the number
               // counts. One piece that doesn't fit rules out the whole chest.
               return won.sid.empty() ? rooms.CanFurnish(chest.chestRoom, won.id)
                                      : rooms.CanFurnish(chest.chestRoom, won.sid);
           });
}

// Chests belong to the main way. Whoever has lost the level has lost its chest, too. Furniture comes once,
// and only when it can be put up; otherwise another chest may take its place.
const LevelChestData* LevelDataModel::FindChest() const {
    if (!IsMain() || !Progression().IsCurrentLevelFirst()) return nullptr;
    const auto& tables = HomeDataConfigManager::Instance();
    const auto* count = tables.GetLevelCount2Chest(Progression().GetCurLevelCount());
    const HomeTileLevelConfig* level = CurrLevel();
    if (!count || !level || level->bannerTreasure > 0) return nullptr;

    const LevelChestData* chest = tables.GetLevelChest(count->levelChestID);
    // An unknown chest leaves here as null, before its fallback is read. The fallback itself is
    // returned without these two tests.
    if (!chest || (CanBePutUp(*chest) && !HasAllOf(*chest))) return chest;
    return tables.GetLevelChest(chest->fallback_chest);
}

void LevelDataModel::GameStart(bool retry) {
    LevelRuntime_ = {.FirstEnterFlag = Progression().IsCurrentLevelFirst() ? 1 : 2,
                     .LevelStartTime = CommonUtils::GetCurTime(),
                     .RetryPlay = retry};
    // Gets through only because BeginPlay has cleared isOver_; after an ended play without a new
    // BeginPlay the level would stay paused.
    GamePause(false);
    // Two retries in a row give 1, then 2; a start that is no retry sets it back to 0. End copies
    // the number into the result.
    RetryCount_ = retry ? RetryCount_ + 1 : 0;
    DebugUtil::Log("{0} Is Retry {1}, cur Retry Count {2}", CurrLevelID_, retry, RetryCount_);
    Tell(M3GameEvent::M3_LEVEL_START);
    Progression().ResetLevelParam();
    TriggerGuides();
    CurLevelRunTime_ = 0;
    AdSubSystem::Instance().Check4InGamePropUI();
    AdSubSystem::Instance().LevelStart4LevelWinRV();
}

void LevelDataModel::TriggerGuides() const {
    auto& guide = GuideSubSystem::Instance();
    guide.TriggerGuide(GuideTriggerType::LevelID, {CurrLevelID_});
    const HomeTileLevelConfig* level = CurrLevel();
    if (level && level->bannerTreasure > 0) guide.TriggerGuide(GuideTriggerType::Activity, {1990103});
}

// ---- In between ----

void LevelDataModel::Update(float deltaTime) {
    M3GameManager* board = M3GameManager::Instance();
    const bool isTimed = board && CurLevelType() == LevelType::FastCrash;
    // The left time is read before and after the run time grows, so that ShowTips can see which
    // marks were crossed in this step. Without a board, or in a level without a clock, only the
    // run time grows.
    const int before = isTimed ? board->FastCrashLeftTime() : 0;
    CurLevelRunTime_ += deltaTime;
    if (isTimed) ShowTips(before, board->FastCrashLeftTime(), board->FastCrashTip1Time);
}

// Tells the player that his time runs short, once for each mark. Marks that lie above the clock when time was
// added are over.
void LevelDataModel::ShowTips(int before, int now, std::vector<int>& marks) {
    UIGameMainController* display = UIGameMainController::Instance();
    // Marks have to be in descending order, as only the front one is tested. With marks 60 and 30,
    // a step from 60 to 59 shows the tip and removes 60; a step from 26 to 25 with both left
    // removes both silently. The list belongs to the board, so a removed mark stays gone.
    while (!marks.empty() && now < marks.front()) {
        if (before >= marks.front() && display) display->ShowFastCrashTip1();
        marks.erase(marks.begin());
    }
    const int hurry = M3ConfigManager::Instance().GlobalData().FastCrashTimeTip2;
    // This limit isn't used up like the marks: if added time lifts the clock above it, crossing it
    // again shows the tip again. With a limit of 10, the step from 10 to 9 shows it, the one from
    // 9 to 8 doesn't.
    if (display && before >= hurry && now < hurry) display->ShowFastCrashTip2();
}

void LevelDataModel::GamePause(bool pause) {
    // Only going on is refused after the end; a pause still gets through. This keeps a window that
    // closes late from waking a finished board.
    if (isOver_ && !pause) return;
    auto data = std::make_shared<EventData>();
    data->Boolean = pause;
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_GAME_PAUSE, data);
}

void LevelDataModel::GameResurrect() {
    if (isOver_) return;
    GamePause(true);
    Tell(M3GameEvent::M3_GAME_FAILED_CAN_RESURRECT);
    SecondChance::OfferRevive();
}

// A player who has just filled his row needs more than time; a revive brings both.
void LevelDataModel::GameTimeUp() {
    if (isOver_ || PlayEnd::Instance().IsOffered()) return;
    GamePause(true);
    Tell(M3GameEvent::M3_TIME_UP);
    SecondChance::OfferTime();
}

// ---- The outcome ----

void LevelDataModel::GameVictory() {
    // Whoever ends the play first decides it. A second call, or a victory after a loss, stops
    // here, before anything is paid or counted.
    if (!End(LevelResultVO::STRING_RESULT_PASS)) return;
    StorageManager::Instance().NotePlay();
    FirstLevelsFunnel::Won(LevelResult_.LevelCount);
    // Has to come after End, which builds LevelResult_ anew and would wipe it. PayWin pays this
    // number and SendLevelInfo reports it.
    LevelResult_.GainCoin = MainDataConfigManager::Instance().GlobalConfig().Level_Coin;
    PassLevel();
    ActivitySubSystem::Instance().LevelWon();
    if (const auto* level = CurrLevel(); level && HasPhase1())
        Progression().Phase1LevelGroupPassed(level->firstStageLevelGroup);
    // Asks what this play has paid, not whether energy is unlimited now, so a play that cost
    // nothing gives nothing back.
    if (hasPaidEnergy_) EnergyModel::Instance().AddEnergy(1, BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_WIN);
    PayWin();
    SendLevelInfo();
    // Comes last, so that listeners find the winnings and the result complete.
    Tell(M3GameEvent::M3_GAME_VICTORY);
}

void LevelDataModel::GameFailed() { LoseLevel(LevelResultVO::STRING_RESULT_FAIL); }

void LevelDataModel::GameForceQuit() { LoseLevel(LevelResultVO::STRING_RESULT_QUIT); }

// The result shows the counts and the group as they were in this play, so it is made before they move on.
bool LevelDataModel::End(const char* result) {
    if (isOver_) return false;
    GamePause(true);
    // From here on GamePause(false), GameResurrect, GameTimeUp and another End return at once.
    isOver_ = true;
    PlayEnd::Instance().Clear();

    const HomeTileLevelConfig* level = CurrLevel();
    const M3GameManager* board = M3GameManager::Instance();
    // Emptied for each outcome, so a lost play doesn't show the winnings of the one before.
    // PassLevel and PayWin fill it after a win.
    winnings_ = {};
    // A missing row or board leaves zeros in the fields taken from it. An event is asked for
    // before a train, so a level that is both is reported as type 2 with its activity.
    LevelResult_ = {
        .LevelCount = Progression().GetCurLevelCount(),
        .LevelId = CurrLevelID_,
        .LayoutId = level ? level->layout : 0,
        .LevelDifficulty = CurLevelFinalDiff,
        .LevelGroupId = Progression().CurLevelGroup(),
        .LevelGroupType = int(IsEvent() ? LevelGroupType::Activity : Progression().CurLevelGroupType()),
        .RetryTime = RetryCount_,
        .LevelResultStr = result,
        .BoostsRemoveCount = LevelRuntime_.UseMathBoostTimes,
        .ShuffleCount = LevelRuntime_.UseRefreshBoostTimes,
        .RespawnCount = LevelRuntime_.ResurrectTimes,
        .MoveSteps = board ? board->Board().TileCrashCount() : 0,
        .LevelType = IsEvent()   ? 2
                     : IsTrain() ? 3
                                 : 0,
        .LevelTypeParam = IsEvent()   ? int(LevelActivityType)
                          : IsTrain() ? LevelSubParam
                                      : 0,
        .LevelTypeParam2 = board ? board->Board().TreasureCrashCount() : 0};
    return true;
}

void LevelDataModel::PassLevel() {
    if (IsTrain()) {
        const auto present = Progression().TrainLevelPassed(LevelTrainDayIndex, CurrLevelID_);
        if (present) winnings_.GiveTrainPresent(*present);
        // A train level leaves the main progress and the battle pass untouched; its present is all
        // that it adds here.
        return;
    }
    // A won event level goes to its event alone and doesn't complete a level of the main way, but
    // it counts for the battle pass, too.
    if (IsEvent())
        TellEvent(true);
    else
        Progression().LevelComplete();
    BattlePassSubSystem::Instance().LevelVictroy();
}

// A player who closes the game right after his last tile finds all of it when he comes back.
void LevelDataModel::PayWin() {
    // Treasures are read from the board, so they can be paid only while it still exists.
    if (const M3GameManager* board = M3GameManager::Instance())
        winnings_.GiveTreasures(CurrLevelID_, board->GetAllTreasures());
    if (!IsTrain()) winnings_.GiveCoins(LevelResult_.GainCoin);
    if (CurLevelChest) winnings_.GiveChest(*CurLevelChest);
}

void LevelDataModel::LoseLevel(const char* result) {
    // Failing and quitting differ only in the result's text. A lost train level changes no
    // progress and is just reported.
    if (!End(result)) return;
    if (IsEvent())
        TellEvent(false);
    else if (!IsTrain())
        Progression().LevelFail();
    SendLevelInfo();
}

// The event may have closed while its level was played.
void LevelDataModel::TellEvent(bool isWon) const {
    if (Activity* event = ActivitySubSystem::Instance().GetActivity(LevelActivityType))
        event->ActivityLevelPassed(isWon);
}

void LevelDataModel::SendLevelInfo() {
    // Cut to whole seconds: 83.7 is reported as 83. Pauses aren't in it, as Update doesn't run
    // then.
    LevelResult_.LevelPlayTime = std::int64_t(CurLevelRunTime_);
    DebugUtil::Log("{0} played time for {1} sec", CurrLevelID_, CurLevelRunTime_);
    MirelBI::SendLevelInfo(LevelResult_);
}

// ---- What the player does ----

void LevelDataModel::UseItemSuccess(int propId, int count) {
    // The wait starts even when the prop is unknown and nothing is counted.
    lastItemTime_ = Clock::RealTime();
    // Each prop points to its own counter in LevelRuntimeVO, so no choice by id is needed here.
    if (const Prop* prop = FindProp(propId)) LevelRuntime_.*prop->count += count;
}

bool LevelDataModel::IsInItemCD() const {
    const int wait = MainDataConfigManager::Instance().GlobalConfig().ItemCDTime;
    // The clock gives seconds, the setting is in milliseconds. With a setting of 500, a prop used
    // 0.3 seconds ago still blocks (300), one used 0.6 seconds ago doesn't (600). Before the first
    // prop there is no wait.
    return lastItemTime_ && (Clock::RealTime() - *lastItemTime_) * 1000 <= wait;
}

void LevelDataModel::RecordResurrect() {
    // This count is the play's own and ends up in the result as RespawnCount; the progression is
    // told separately.
    ++LevelRuntime_.ResurrectTimes;
    Progression().DoResurrect();
}

void LevelDataModel::RecordCollectionBannerLength(int seats) {
    // Keeps the peak: after 5 seats, a report of 3 changes nothing. BeginPlay and GameStart set it
    // back to 0.
    LevelRuntime_.CollectionBannerMaxLength = std::max(LevelRuntime_.CollectionBannerMaxLength, seats);
}
