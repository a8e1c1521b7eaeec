/*
 * Settles one balloon's parcel, whichever way it is paid for. Each way ends in Take, which lets
 * only the first claim through, reports it and clears the balloon if it still hangs. Diamonds and
 * videos go through Claim, which takes first and then gives the goods. Money goes another way: the
 * goods come through the delivery rule, and the buyer calls Take alone.
 */
#include "levelwindows/offers/Parcel.h"

#include <utility>

#include "levelwindows/hud/UIGameMainController.h"
#include "network/MirelBI.h"
#include "shop/Delivery.h"
#include "shop/PurchaseItem.h"
#include "storage/resources/GoodsText.h"
#include "storage/resources/UserData.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"

using enum BiEventRovanti::ItemChangeReason;

static InGameLevelSubSystem& Progression() { return InGameLevelSubSystem::Instance(); }

static void Report(BiEventRovanti::GameEventType what, const InGameBalloon& balloon) {
    const auto& level = LevelDataModel::Instance();
    MirelBI::SendGameEvent(what, std::to_string(balloon.ID()), std::to_string(level.CurrLevelID()),
                           std::to_string(level.CurLevelRunTime()), Progression().GetLevelCountText());
}

Parcel::Parcel(const InGameBalloon& hanging) : balloon(hanging), rewards(hanging.GetRewards()) {
    Report(BiEventRovanti::GAME_EVENT_BALLOON_CLICK_POP, balloon);
}

InGameBalloon* Parcel::Hanging() const {
    InGameBalloon* hanging = Progression().CurActiveBalloon();
    return hanging && hanging->Is(balloon) ? hanging : nullptr;
}

bool Parcel::Take() {
    // Reads the old flag and sets it in one step, so a second call ends here, before it can report
    // or clear anything.
    if (std::exchange(isClaimed, true)) return false;
    Report(BiEventRovanti::GAME_EVENT_BALLOON_CLAIM, balloon);
    if (Hanging()) {
        Progression().BalloonBought();
        if (auto* display = UIGameMainController::Instance()) display->BalloonReset();
    }
    return true;
}

bool Parcel::Claim() {
    if (!Take()) return false;
    rewards = UserData::Instance().Give(rewards, {ITEM_CHANGE_REASON_BALLOON, std::to_string(balloon.ID()),
                                                  Progression().GetLevelCountText()});
    return true;
}

bool Parcel::PayDiamonds() {
    // The flag is checked before the payment: otherwise diamonds would go for a parcel that Claim
    // then refuses.
    if (isClaimed || !M3GameHelper::PayDiamonds(balloon.BuyParam(), ITEM_CHANGE_REASON_BALLOON)) return false;
    return Claim();
}

int Parcel::VideosNeeded() const { return balloon.BuyType() == BalloonBuyType::Ad ? balloon.BuyParam() : 1; }

bool Parcel::CountVideo() {
    InGameBalloon* hanging = Hanging();  // He may have watched another one since he last opened the window.
    // Counts on the hanging balloon if there is one, so that the next window starts from there.
    // With 3 needed and 1 watched, this makes 2 and the parcel stays shut.
    balloon.WatchedAdCount = ++(hanging ? *hanging : balloon).WatchedAdCount;
    return balloon.WatchedAdCount >= VideosNeeded() && Claim();
}

static std::vector<ResData> Give(const PurchaseItem& product, const std::string& rewards) {
    return UserData::Instance().Give(
        GoodsText::Read(rewards),
        {.reason = ITEM_CHANGE_REASON_BALLOON, .data1 = product.product_id, .isPaid = true});
}

// ForMoney uses the same name, and Give reads the text that ForMoney writes.
static const DeliveryRule forMoney{"Parcel", {.give = Give}};

Delivery Parcel::ForMoney() const { return {"Parcel", GoodsText::Write(rewards)}; }
