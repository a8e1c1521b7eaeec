/*
 * Runs an event in which normal wins open a short group of special levels, and winning a whole
 * group in a row gives a tile. All progress is in one saved record: SummerBeachCurGroupIndex is
 * noGroup while closed and otherwise counts the wins in the open group, while
 * SummerBeachPassedGroupCount counts groups won or given. NormalLevelPassed opens a group,
 * ActivityLevelPassed moves through it, and EndGroup closes it either way. What the latest beach
 * level or gift brought stays in win_ for the windows to show. They call TryFinish on closing, so
 * the event ends after the last prize has been seen.
 */
#include "activity/beach/ActivitySummerBeach.h"

#include <algorithm>

#include "activity/ActivityDataManager.h"
#include "ads/AdSubSystem.h"
#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/timers/TimeScheduler.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "home/visit/StateInHome.h"
#include "levelwindows/PriceOfLosing.h"
#include "network/MirelBI.h"
#include "storage/Exchange.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"

using enum BiEventRovanti::ItemChangeReason;

namespace {

constexpr int noGroup = -1;
constexpr int lesson = 2001;  // How the next group opens.
constexpr int levelsPerGroup = SummerBeachConfig::LevelsPerGroup, groups = SummerBeachConfig::Groups;

const SummerBeachConfig& Rules() {
    return ActivityDataManager::Instance().GetActivityData(&ActivityTable::summerbeach);
}

// Looked up each time: the whole progress may be replaced.
StorageActivitySummerBeach& Progress() {
    return StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.SummerBeach;
}

// With enterWinNumber at 3 and 2 wins counted, 1 is left. NormalLevelPassed opens the group as
// soon as this is no longer above 0.
int WinsToOpen() { return Rules().enterWinNumber - Progress().SummerBeachNormalLevelPassCount; }

// After two lost groups in a row, or three since the last time.
bool NeedsComfort() {
    // A win sets inRow back but leaves lost alone. So lost, won, lost, won, lost never has two in
    // a row, yet returns true at the third loss.
    int lost = 0, inRow = 0;
    for (const bool isWon : Progress().GroupRetRecord) {
        inRow = isWon ? 0 : inRow + 1;
        lost += isWon ? 0 : 1;
        if (inRow == 2 || lost == 3) return true;
    }
    return false;
}

}  // namespace

// While no group is open the index is -1, which must count as 0 wins here.
int ActivitySummerBeach::WinsInRow() const { return std::max<int>(Progress().SummerBeachCurGroupIndex, 0); }
int ActivitySummerBeach::TileID() const { return Rules().tileReward; }
int ActivitySummerBeach::ClaimMoreDiamond() const { return Rules().extraClaimDiamondNum; }

void ActivitySummerBeach::ClaimMore() const {
    UserData::Instance().Give({RewardOf(ResourceId::Diamond, ClaimMoreDiamond())},
                              {ITEM_CHANGE_REASON_SUMMERBEACH});
}

// ---- Its opening ----

// Games that ended before the player had seen his third win, or his last tile, have left that to be done.
bool ActivitySummerBeach::Init(const ActivityControlDataJson& row) {
    // The level group is checked first, so without one the base class isn't started at all.
    if (Rules().levelGroup == 0 || !Activity::Init(row)) return false;
    // An index this high means the row was won but EndGroup hasn't run, as EndGroup would have set
    // it to noGroup. The tile and the count are made up for here.
    if (Progress().SummerBeachCurGroupIndex >= levelsPerGroup) {
        GiveTile();
        EndGroup(true);
    }
    // This has to follow the block above, since that may have added the last group.
    TryFinish();
    return !IsFinished();
}

void ActivitySummerBeach::ExchangeActivityStorage(StorageReplacedOpening& other) {
    Exchange(Progress(), other.SummerBeach);
}

void ActivitySummerBeach::ClearActivityStorage() {
    StorageActivitySummerBeach& saved = Progress();
    // The group index isn't reset here; ActivityBegin sets it.
    saved.SummerBeachPassedGroupCount = saved.SummerBeachNormalLevelPassCount = 0;
    saved.GroupRetRecord.Clear();
}

// This is 0 and not noGroup, so the first group is open from the start and needs no normal wins.
void ActivitySummerBeach::ActivityBegin() { Progress().SummerBeachCurGroupIndex = 0; }

void ActivitySummerBeach::TryFinish() {
    if (Progress().SummerBeachPassedGroupCount >= groups) ActivityFinish();
}

void ActivitySummerBeach::ActivityFinish() {
    // The buttons on the home screen were set up for a running event, so they are hidden along
    // with its end.
    Activity::ActivityFinish();
    entrance_.Hide();
    CommonUtils::SetVisible(playButton_.Get(), false);
}

// ---- Levels ----

bool ActivitySummerBeach::Change2ActivityLevel() const {
    return Progress().SummerBeachCurGroupIndex > noGroup;
}

int ActivitySummerBeach::GetCurActivityLevelID() const {
    const auto& all = M3ConfigManager::Instance().RawLevelGroupData();
    const auto group = std::ranges::find(all, Rules().levelGroup, &LevelGroupJson::id);
    const std::vector<int> levels = group == all.end() ? std::vector<int>() : LevelGroupData(*group).levels;
    // Each group won or given moves the start on by one group, and the index picks the level
    // within it. With three levels per group, 2 groups passed and 1 win in the open one, next is 2
    // * 3 + 1 = 7, the eighth level of the list. A lost group doesn't raise the count, so the same
    // levels come again.
    const int next =
        Progress().SummerBeachPassedGroupCount * levelsPerGroup + Progress().SummerBeachCurGroupIndex;
    // A missing level group leaves the list empty, so that case ends in -1 too, as does an index
    // past the end.
    return next >= 0 && next < int(levels.size()) ? levels[next] : -1;
}

// All that the level brings is given here, so it doesn't matter how much of it the player gets to see.
void ActivitySummerBeach::ActivityLevelPassed(bool isWon) {
    // Cleared before anything else, so after a loss inRow is 0 and PopActivityGameSuc doesn't open
    // the reward window for an older win.
    win_ = {};
    if (!isWon) return EndGroup(false);
    StorageActivitySummerBeach& saved = Progress();
    saved.SummerBeachCurGroupIndex += 1;
    // Copied now, because EndGroup below sets the saved index back to noGroup.
    win_.inRow = saved.SummerBeachCurGroupIndex;
    DebugUtil::Log("SummerBeach Activity Level Passed {0} times", win_.inRow);
    win_.rewards = UserData::Instance().Give(
        CommonUtils::ConvertString2CommonResData(Rules().levelPassRewards), {ITEM_CHANGE_REASON_SUMMERBEACH});
    if (win_.inRow < levelsPerGroup) return;
    win_.prize = GiveTile();
    EndGroup(true);
    // Can be told only after EndGroup, which has just raised the count.
    win_.isLast = saved.SummerBeachPassedGroupCount >= groups;
}

// A player who has the whole set from an earlier summer gets what the tile is worth.
ResData ActivitySummerBeach::GiveTile() {
    // The result of Give decides what is shown, not the request, because something else may have
    // been given in place of the tile. Only a tile needs its picture looked up.
    const auto given = UserData::Instance().Give({RewardOf(TileID(), 1)}, {ITEM_CHANGE_REASON_SUMMERBEACH});
    ResData prize = given.at(0);
    if (prize.kind == ResData::Kind::Tiles)
        prize.sprite = InventorySubSystem::Instance().GetTileGroupLastTile(prize.id);
    return prize;
}

void ActivitySummerBeach::EndGroup(bool isWon) {
    StorageActivitySummerBeach& saved = Progress();
    // Sent before the count is raised, so it carries the number of groups passed before this one:
    // the third group is reported as 2, whether won or lost.
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SUMMERBEACH_LEVEL_RESULT,
                           std::to_string(saved.SummerBeachPassedGroupCount),
                           std::to_string(LevelDataModel::Instance().CurrLevelID()),
                           isWon ? "true" : "false");
    if (isWon) saved.SummerBeachPassedGroupCount += 1;
    // A won group closes as well. The next one has to be opened by normal wins again.
    saved.SummerBeachCurGroupIndex = noGroup;
    saved.GroupRetRecord.Add(isWon);
    DebugUtil::Log("SummerBeach Activity {0}", isWon ? "Group Finished" : "Level Failed");
    SetGuide(lesson);
}

void ActivitySummerBeach::NormalLevelPassed(bool isWon) {
    StorageActivitySummerBeach& saved = Progress();
    // Lost levels don't take away wins already counted. Nothing is counted while a group is open
    // or once all groups are passed, so no wins are saved up for later.
    if (!isWon || Change2ActivityLevel() || saved.SummerBeachPassedGroupCount >= groups) return;
    saved.SummerBeachNormalLevelPassCount += 1;
    DebugUtil::Log("SummerBeach Normal Level passed {0} times", saved.SummerBeachNormalLevelPassCount.Get());
    if (WinsToOpen() > 0) return;
    // Set back once the group opens, so that the wait for the following one starts from nothing.
    saved.SummerBeachNormalLevelPassCount = 0;
    saved.SummerBeachCurGroupIndex = 0;
    DebugUtil::Log("SummerBeach New Group Begin");
}

std::string ActivitySummerBeach::GetInGameTitle() const {
    return LocalizationManager::Instance().GetLocalizedString("&key.UI_summerholiday_summer");
}

std::string ActivitySummerBeach::ChangeInGameBoardAppearence() const {
    return Change2ActivityLevel() ? Rules().inGameBack : "";
}

bool ActivitySummerBeach::ChangeTileGameMusic(std::string& music) const {
    // On false the caller's music is left as it was.
    if (!Change2ActivityLevel()) return false;
    music = Rules().bgm;
    return true;
}

bool ActivitySummerBeach::PopActivityGameSuc() {
    // Only ActivityLevelPassed sets inRow above 0, and only for a win. GiveWarmPass leaves it at
    // 0, so a gift doesn't bring up this window.
    return win_.inRow > 0 && UIManager::Instance().OpenActivityWindow("SummerBeach/UISummerBeachGetReward");
}

// ---- A full row ----

SceneObject* ActivitySummerBeach::GetReviveDialog(SceneObject& root) {
    SceneObject* dialog =
        ResourcesManager::Instance().LoadTemplate("Activity/SummerBeach/UIResurgenceDialogBox", &root);
    if (dialog) Global::SetLocal(*dialog);
    return dialog;
}

// How much of the next tile the player would give up. This level isn't won yet, so it has no part in it.
std::function<void(SceneObject&)> ActivitySummerBeach::GetReviveDialogChangeHandler() {
    // Only the tile's id is captured, so the handler doesn't hold on to this object. Progress is
    // read when the handler runs: after two wins of three, the picture is filled to 2/3.
    return [tile = TileID()](const SceneObject& dialog) {
        UIUtils::SetImage(dialog.Find("UIBox2/Tile/box"),
                          InventorySubSystem::Instance().GetTileGroupNextTile(tile));
        // The cast comes before the division; whole numbers would give 0 for every unfinished
        // group.
        if (Image* share = dialog.GetAt<Image>("UIBox2/Tile/box/Image"))
            share->filled = float(Progress().SummerBeachCurGroupIndex) / levelsPerGroup;
    };
}

void ActivitySummerBeach::AddActivityDecor4ReviveDialog(SceneObject& root) {
    ResourcesManager::Instance().LoadTemplate("Activity/SummerBeach/DecorateGroup", &root);
}

std::optional<PriceOfLosing> ActivitySummerBeach::GetPriceOfLosing() const {
    return {{"ActivitySummerBeachGroup",
             LocalizationManager::Instance().GetLocalizedString("&key.UI_beach_lose_text")}};
}

// ---- At home ----

std::string ActivitySummerBeach::GetEntranceOnMain() const { return Rules().uiEntranceMain; }

void ActivitySummerBeach::BindMainEntrance(SceneObject& button) {
    entrance_.Bind(button, [] { UIManager::Instance().OpenActivityWindow(Window); });
}

void ActivitySummerBeach::UnBindMainEntrance() {
    entrance_.UnBind();
    playButton_ = nullptr;
}

void ActivitySummerBeach::UpdatePlayBtn(SceneObject& button) {
    // Kept so that ActivityFinish can hide the button later. UnBindMainEntrance drops it again.
    playButton_ = &button;
    button.SetActive(true);
    SceneObject* beach = button.Find("Activity/SummerBeach");
    if (!beach) return;
    beach->SetActive(true);
    const bool isOpen = Change2ActivityLevel();
    for (const char* part : {"Activity/SummerBeach/Icon", "TextPlay"})
        CommonUtils::SetVisible(button.Find(part), isOpen);
    CommonUtils::SetVisible(button.Find("Activity/SummerBeach/UILock"), !isOpen);
    // There are three states: a group is open, one win is missing, or more than one is.
    if (Animator* animator = beach->Get<Animator>())
        animator->Play(isOpen ? "Six" : WinsToOpen() == 1 ? "Three" : "Rest");
}

std::string ActivitySummerBeach::WayToOpen() const {
    const auto& texts = LocalizationManager::Instance();
    // An empty text means that a group is open. UISummerBeachNewTileController relies on this to
    // show its play button.
    if (Change2ActivityLevel()) return "";
    return WinsToOpen() == 1
               ? texts.GetLocalizedString("&key.UI_beach_one_more")
               : texts.GetLocalizedStringWithFormat("&key.UI_beach_locked", std::to_string(WinsToOpen()));
}

// One bubble for several wins, and another for the last.
bool ActivitySummerBeach::ShowEnterLevelTip(SceneObject& button) {
    constexpr float seconds = 2;
    SceneObject* bubble = button.Find(WinsToOpen() == 1 ? "Activity/SummerBeach/BubbleGroup2"
                                                        : "Activity/SummerBeach/BubbleGroup1");
    if (!bubble) return false;
    bubble->SetActive(true);
    if (SceneObject* text = bubble->Find("Text"))
        text->GetOrAdd<LocalizeRichText>().SetText(WayToOpen(), true);
    // The screen may have gone before the time is up, so the bubble is held through a Ref and
    // asked for again then, not kept as a bare pointer.
    TimeScheduler::Schedule(
        seconds, [bubble = Ref<SceneObject>(bubble)] { CommonUtils::SetVisible(bubble.Get(), false); });
    return true;
}

int ActivitySummerBeach::GetPopUpIntervalInSecond() const { return Rules().popupInterval; }

bool ActivitySummerBeach::PopUp() { return UIManager::Instance().OpenActivityWindow(Window); }

bool ActivitySummerBeach::PopAtReturnHome() {
    const auto comfort = [] {
        // Without a video to play the record stays as it is, so a later return home can offer the
        // comfort again.
        if (!AdSubSystem::Instance().CanPlayRV(ConstDefine::SummerBeachWarmYourHeart)) return false;
        // Losses count from zero after an offer, whether or not the player takes it. Otherwise the
        // same losses would bring the window up at each return.
        Progress().GroupRetRecord.Clear();
        return UIManager::Instance().OpenActivityWindow("SummerBeach/UIFailureConcern") != nullptr;
    };
    return NeedsComfort() && StateInHome::Instance().Offer(comfort);
}

void ActivitySummerBeach::GiveWarmPass() {
    // Replaces the whole of win_, so no rewards or wins of an earlier level show up beside the
    // gift.
    win_ = {.prize = GiveTile()};
    Progress().SummerBeachPassedGroupCount += 1;
    // Read after the count is raised, as the gift itself may complete the set.
    win_.isLast = Progress().SummerBeachPassedGroupCount >= groups;
    DebugUtil::Log("SummerBeach Give Warm cur passed group {0}",
                   Progress().SummerBeachPassedGroupCount.Get());
}
