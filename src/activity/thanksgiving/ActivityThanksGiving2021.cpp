/*
 * Runs the Thanksgiving event around a slot machine: it earns the player pumpkins, spends them on
 * turns and hands out what the turns bring. Slot takes the price, lets SlotMachine decide and note
 * the result, and then gives the prizes through Give. NormalLevelPassed counts won levels against
 * a daily limit and pays a pumpkin for each full group of them. The remaining methods fit the
 * event into the home screen and the room, where a lesson comes before the offer of a video. Rules
 * and progress are fetched at each use and not kept.
 */
#include "activity/thanksgiving/ActivityThanksGiving2021.h"

#include "activity/ActivityDataManager.h"
#include "activity/events/RewardOverlay.h"
#include "assets/ResourcesManager.h"
#include "config/localization/LocalizeRichText.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/Room.h"
#include "home/visit/StateInHome.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

using enum BiEventRovanti::GameEventType;
using enum BiEventRovanti::ItemChangeReason;

namespace {

constexpr int bubbles = 2;  // Of places that are still to be won.
constexpr int priceOfTurn = 1;

const ThanksGiving2021Config& Rules() {
    return ActivityDataManager::Instance().GetActivityData(&ActivityTable::activity_thanksgiving2021);
}

// Looked up each time: the whole progress may be replaced.
StorageActivityThanksGiving& Progress() {
    return StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.ThanksGiving2021;
}

}  // namespace

// ---- The slot machine ----

SlotMachine ActivityThanksGiving2021::Machine() const {
    // The machine refers to the saved progress and holds no copy, so it should be made for the
    // moment and not stored: replaced progress would leave it pointing at the old one.
    return {Rules(), Progress(), CommonUtils::GetRandomer()};
}

std::optional<SlotMachine::Turn> ActivityThanksGiving2021::Slot(const std::vector<SlotField>& reels) {
    // The price is taken before anything is rolled, so a player who can't pay changes neither the
    // progress nor the chances.
    if (!UserData::Instance().Pay(event.currency, priceOfTurn, event.reason, "1")) return {};
    // Read before the turn, so that the event below is sent only by the turn that wins the last
    // place, and not by each one after it.
    const bool hadAll = Machine().IsAllFurnitureGot();
    const SlotMachine::Turn turn = Machine().Slot(reels);
    // The machine has only noted the win in its own progress; the place or the bonus reaches the
    // player here.
    Give(turn.prize, false);
    if (turn.milestone) Give(*turn.milestone, true);
    if (!hadAll && Machine().IsAllFurnitureGot()) MirelBI::SendGameEvent(GAME_EVENT_THANKSGIVING_NODE_ALLGET);
    MirelBI::SendGameEvent(GAME_EVENT_THANKSGIVING_SLOT);
    return turn;
}

void ActivityThanksGiving2021::Give(const SlotField& prize, bool isMilestone) {
    // A place goes to the room and a bonus to the purse. The second word tells the two sources
    // apart: a milestone is "gift" or "2", a turn's own prize "slot" or "1".
    if (prize.IsFurniture()) return GivePlace(prize.node, isMilestone ? "gift" : "slot");
    if (const ActivityBonusJson* bonus = ActivityDataManager::Instance().GetActivityBonus(prize.bonus))
        UserData::Instance().Give({bonus->ToResData()}, {event.reason, isMilestone ? "2" : "1"});
}

// ---- Pumpkins for won levels ----

DailyLimit ActivityThanksGiving2021::LevelCoins() {
    const ThanksGiving2021Config& rules = Rules();
    // The limit counts wins, not pumpkins: with 3 wins for a pumpkin and 5 pumpkins a day, 15 wins
    // count.
    return {Progress().LastBeginLevelCoinTime, Progress().PassThroughCount,
            rules.levelCountPerGain * rules.levelGainCoinCount, rules.levelGainRefreshTime};
}

void ActivityThanksGiving2021::NormalLevelPassed(bool isWon) {
    // A lost level leaves hasGrown_ as the last won one has set it.
    if (!isWon) return;
    // Asked before the win is counted. Afterwards the last win of the day would find nothing left
    // and seem not to have counted.
    hasGrown_ = CanPlayLevelGainCoin();
    if (!hasGrown_) return;
    LevelCoins().Count();
    // With 3 wins for a pumpkin, the third, sixth and ninth win bring one. levelCountPerGain must
    // not be 0, since it is the divisor.
    if (Progress().PassThroughCount % Rules().levelCountPerGain == 0)
        UserData::Instance().Give({RewardOf(event.currency, 1)}, {ITEM_CHANGE_REASON_LEVELPASS});
}

ActivityThanksGiving2021::Harvest ActivityThanksGiving2021::GetHarvest() const {
    const int perPumpkin = Rules().levelCountPerGain, pumpkins = Rules().levelGainCoinCount;
    // The wins so far are the limit less what is left of it: of 15 with 11 left, 4 have been won.
    return {.wins = perPumpkin * pumpkins - LevelCoins().Left(),
            .winsPerPumpkin = perPumpkin,
            .pumpkins = pumpkins,
            .timeToNext = LevelCoins().TimeToNext(),
            .hasGrown = hasGrown_};
}

bool ActivityThanksGiving2021::GameRewardExtra(Callback<> goOn) {
    return RewardOverlay::Show(event.Window("RewardSlider"), std::move(goOn));
}

// ---- At home, and in the barn ----

// A player who has found pumpkins in his levels looks for what they are good for.
std::string ActivityThanksGiving2021::GetEntranceOnMain() const {
    const bool looksForIt = IsRoomReady() && UserData::Instance().CanAford(event.currency, priceOfTurn);
    // Only with the room ready and a turn within the player's means does the event's own entrance
    // replace the usual one.
    if (looksForIt) return Rules().uiEntranceMain;
    return RoomActivity::GetEntranceOnMain();
}

bool ActivityThanksGiving2021::ActivityDoGuide() {
    if (!RoomActivity::ActivityDoGuide()) return false;
    MirelBI::SendGameEvent(GAME_EVENT_THANKSGIVING_OPEN);
    return true;
}

int ActivityThanksGiving2021::FirstPresent() const { return Rules().initPumpkinCoin; }

int ActivityThanksGiving2021::DailyShare(bool hasCard) const {
    return hasCard ? Rules().dailyBonusThanksGivingCoinMasterCard : Rules().dailyBonusThanksGivingCoin;
}

bool ActivityThanksGiving2021::DecoDailyBonus(SceneObject& root) {
    return ResourcesManager::Instance().LoadTemplate("Activity/ThanksGiving/ThanksGivingBgTop", &root);
}

bool ActivityThanksGiving2021::HasNews() const {
    return RoomActivity::HasNews() || UserData::Instance().CanAford(event.currency, priceOfTurn) ||
           gifts.HasVideo();
}

void ActivityThanksGiving2021::SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight) {
    RoomActivity::SetUpButtons(bottom, left, upperRight);
    SceneObject* blueprint = upperRight.Find("BtnBlueprint");
    CommonUtils::SetVisible(blueprint, true);
    BindMainButton(blueprint, [] { UIManager::Instance().OpenWindow(UINameConst::UIBluePrint); });
    // The button is loaded into the bottom bar on demand and may be missing, which is why its
    // count is looked up only when it is there.
    SceneObject* button = GetOrLoad(bottom.Find("ThanksGiving/BtnSlotPoint"), "BtnThanksGivingSlot");
    BindMainButton(button, [] { UIManager::Instance().OpenActivityWindow(SlotWindow); });
    if (SceneObject* count = button ? button->Find("Icon/Count/Text") : nullptr)
        count->GetOrAdd<LocalizeRichText>().SetText(
            std::to_string(UserData::Instance().GetRes(event.currency)), true);
}

bool ActivityThanksGiving2021::UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const {
    AddPlacesToWin(nodes, Rules().rewardNodes, bubbles);
    return CurrentRoom();
}

bool ActivityThanksGiving2021::TryActivityBubbleClick(const TableRoom_Node& node) {
    // A place that is already won doesn't open the machine, and false leaves the tap to the
    // caller.
    return IsToWin(node.id) && UIManager::Instance().OpenActivityWindow(SlotWindow);
}

bool ActivityThanksGiving2021::ActivityRoomEnter(int room) {
    if (!IsRoomInActivity(room)) return false;
    // One thing at a time: a lesson that starts keeps the video from being offered. The room
    // counts as handled either way.
    if (!Teach()) OfferVideo();
    return true;
}

void ActivityThanksGiving2021::OnSlotLeft() {
    RefreshButtons();
    // Coming back, the player is offered a video only when he can't pay for another turn.
    if (!Teach() && !UserData::Instance().CanAford(event.currency, priceOfTurn)) OfferVideo();
}

// Where the machine is, and later that what has come out of it waits for the player to choose how it looks.
bool ActivityThanksGiving2021::Teach() const {
    constexpr int machine = 4990111, furnishing = 4990131;
    const Room* room = CurrentRoom();
    // The list must hold a place before front() is read.
    if (!room || Rules().rewardNodes.empty()) return false;
    const int first = Rules().rewardNodes.front();
    // Both lessons are about the first place. Once the room owns it, neither comes again.
    if (room->Data().IsNodeOwned(first)) return false;
    // Still to be won, it calls for the lesson about the machine; won but not yet owned, for the
    // one about furnishing.
    return GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity,
                                                   {IsToWin(first) ? machine : furnishing});
}

void ActivityThanksGiving2021::OfferVideo() {
    if (!gifts.HasVideo()) return;
    StateInHome::Instance().Offer([this] {
        OpenGiftShop();
        return true;
    });
}
