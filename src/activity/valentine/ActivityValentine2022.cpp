/*
 * Pays flowers for won levels and as a daily share, and counts what they would buy in the event's
 * room. Amounts come from the activity table through Rules(), while the last popup time and the
 * video count are saved in Progress(). A won level sets lastFlowers_, which decides whether the
 * reward window opens and what it shows, and GiveAgain later pays the second portion. Once the
 * room is finished, the level flowers, the daily share, the icons on the play buttons and the
 * invitations stop.
 */
#include "activity/valentine/ActivityValentine2022.h"

#include <algorithm>

#include "activity/ActivityDataManager.h"
#include "activity/events/RewardOverlay.h"
#include "config/localization/LocalizeRichText.h"
#include "home/formats/RoomRows.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/currency/TopCurrencyType.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/TimeUtils.h"

namespace {

const Valentine2022Config& Rules() {
    return ActivityDataManager::Instance().GetActivityData(&ActivityTable::activity_valentine2022);
}

// Looked up each time: the whole progress may be replaced.
StorageActivityValentine2022& Progress() {
    return StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.Valentine2022;
}

}  // namespace

int ActivityValentine2022::FirstPresent() const { return Rules().initFlowerCount; }

int ActivityValentine2022::DailyShare(bool hasCard) const {
    // Nothing is due before the player has entered the event or after the room is finished. The
    // card only chooses between two configured amounts.
    if (!HasEntered() || IsRoomFinished()) return 0;
    return hasCard ? Rules().dailyBonusFlowerMasterCard : Rules().dailyBonusFlower;
}

// ---- Levels ----

void ActivityValentine2022::NormalLevelPassed(bool isWon) {
    // Set on every call, so a lost level or a finished room clears the flowers of the level before
    // and HasGameRewardExtra() turns false.
    lastFlowers_ = isWon && !IsRoomFinished() ? Rules().levelFlower : 0;
    if (lastFlowers_ > 0)
        UserData::Instance().Give({RewardOf(event.currency, lastFlowers_)}, {event.reason, "1"});
}

DailyLimit ActivityValentine2022::Doubles() const {
    constexpr int night = 0;
    return {Progress().DoubleRewardAdBeginTime, Progress().DoubleRewardADCount,
            Rules().levelDoubleAdCountPerDay, night};
}

void ActivityValentine2022::GiveAgain(int flowers, int coins) {
    // The amounts come from the caller, because lastFlowers_ may belong to a newer level by the
    // time the video ends.
    UserData::Instance().Give({RewardOf(event.currency, flowers), RewardOf(ResourceId::Coin, coins)},
                              {BiEventRovanti::ITEM_CHANGE_REASON_ADS, ConstDefine::ValentineDoubleReward});
    Doubles().Count();
}

bool ActivityValentine2022::GameRewardExtra(Callback<> goOn) {
    // With no flowers this answers false before goOn is handed over, so goOn isn't run from here.
    return HasGameRewardExtra() && RewardOverlay::Show(event.Window("GetRewardButton"), std::move(goOn));
}

// ---- At home ----

// The flower hangs on the button into the next level.
void ActivityValentine2022::UpdatePlayBtn(SceneObject& button) {
    CommonUtils::SetVisible(button.Parent()->Find("BtnNextGoToLevel/Activity/ValentineDay"),
                            HasEntered() && IsRoomReady() && !IsRoomFinished());
}

// The event invites the player again and again, as long as there is something to furnish.
bool ActivityValentine2022::PopAtReturnHome() {
    constexpr std::int64_t second = 1000;
    // PopUp() stands last because it opens the window and restarts the interval. The earlier
    // conditions must all hold first. The table gives the interval in seconds and the clock counts
    // milliseconds, so 60 becomes 60000.
    return IsRoomReady() && !CurrentRoom() && !IsRoomFinished() && EndTime() > DateTime::Now() &&
           TimeUtils::HasPassed(Progress().LastPopupEnterTime, Rules().popUpEnterInterval * second) &&
           PopUp();
}

bool ActivityValentine2022::PopUp() {
    // Written before the window opens, so any opening through here delays the next invitation.
    Progress().LastPopupEnterTime = CommonUtils::GetCurTime();
    return RoomActivity::PopUp();
}

// ---- In the room ----

void ActivityValentine2022::SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight) {
    RoomActivity::SetUpButtons(bottom, left, upperRight);
    SceneObject* play = bottom.Find("ValentineDay/BtnPoint/BtnValentineDay");
    if (!play) return;
    BindMainButton(play, UIMainGroupController::PlayGame);
    play->GetAt<LocalizeRichText>("Normal/Text")
        ->SetText(std::to_string(InGameLevelSubSystem::Instance().GetCurLevelCount()), true);
    CommonUtils::SetVisible(play->Find("Icon2"), !IsRoomFinished());
}

bool ActivityValentine2022::ChangeCurrencyShow(TopCurrencyType& currencies) const {
    // On false the caller's currencies are left untouched.
    if (IsRoomFinished()) return false;
    currencies = TopCurrencyType::Energy | TopCurrencyType::Diamond | TopCurrencyType::ChristmasBell;
    return true;
}

// The cheapest come first.
int ActivityValentine2022::GetAffordableNode() const {
    Room* room = IsRoomReady() ? RoomManager::Instance().GetRoom(GetActivityRoomID()) : nullptr;
    if (!room) return 0;
    // The suggestions are brought up to date before they are read below.
    room->UpdateCurrentSuggestNode();
    std::vector<int> prices;
    for (const TableRoom_Node* node : room->SuggestNodes())
        if (room->Data().CanPutUp(*node)) prices.push_back(node->GetCost().cost);
    std::ranges::sort(prices);
    int flowers = UserData::Instance().GetRes(event.currency), count = 0;
    // Prices are taken from one shared purse. With 10 flowers and prices 3, 4 and 5 the rest is 7,
    // 3 and -2, so two places count.
    for (const int price : prices)
        if ((flowers -= price) >= 0) ++count;
    return count;
}

// A player who has found nothing in the shop is told where else there are flowers.
void ActivityValentine2022::OpenGiftShop(Callback<> closed) {
    RoomActivity::OpenGiftShop(Bound(this, [this, closed] {
        closed();
        // Checked when the shop closes, so flowers bought there already count.
        if (!IsRoomFinished() && GetAffordableNode() == 0)
            UIManager::Instance().OpenActivityWindow("ValentineDay/UIValentineNoDiamond");
    }));
}
