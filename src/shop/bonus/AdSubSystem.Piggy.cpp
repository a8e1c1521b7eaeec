// The piggy bank, and what its videos or its purchase bring.

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <sstream>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "shop/Delivery.h"
#include "shop/PurchaseItem.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/bonus/PiggyBankRules.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/TimeUtils.h"

// A reference into the storage: what is assigned through it is kept.
static StorageAdData& Kept() { return StorageManager::Instance().GetStorage<StorageMain>()->AdData; }
static const AdDataConfigManager& Table() { return AdDataConfigManager::Instance(); }

// The piggy bank; none when it can't be paid for here.
static const PiggyBankDataJson* FindBank(int id) {
    const PiggyBankDataJson* bank = Table().GetPiggyBankData(id);
    const bool isSold = bank && bank->type == PiggyBankDataJson::Bought;
    // An unknown id counts as not sold and asks for ads, but the result is null either way because
    // the bank is.
    const bool canPay = isSold ? PurchaseSubSystem::Instance().HasStore() : AdSubSystem::Instance().HasAds();
    return canPay ? bank : nullptr;
}

// Made anew for each call with the time of that moment. Nothing may be remembered in the rules
// object itself; what lasts is in Kept().
PiggyBankRules AdSubSystem::PiggyBank() {
    return {Table().GetPlayerData().piggyBankList, FindBank, Table().GlobalData(), Kept(),
            CommonUtils::GetCurTime()};
}

// Its day doesn't end under the video that opens it.
void AdSubSystem::UpdatePiggyBank() {
    if (playingAd_ != 0) return;
    // Below the unlock level the rules aren't brought up to date at all.
    if (InGameLevelSubSystem::Instance().GetPassedLevelCount() >= Table().GlobalData().PiggyBank_Unlock_Level)
        PiggyBank().Update();
}

const PiggyBankDataJson* AdSubSystem::GetCurPiggyBank() { return PiggyBank().Current(); }
int AdSubSystem::GetPiggyBankPhase() { return PiggyBank().Phase(); }
void AdSubSystem::PiggyBankUpdate() { PiggyBank().AddChest(); }
bool AdSubSystem::InvokeCurPiggy() { return PiggyBank().Open(); }

// ---- When it comes up by itself ----

void AdSubSystem::NotePiggyBankSeen() { Kept().PiggyBackHomeTime = CommonUtils::GetCurTime(); }

bool AdSubSystem::CanShowBackMainPiggyBank() {
    // Fullness is asked first, so that a bank that isn't full doesn't use up the turn.
    return IsCurPiggyFull() &&
           TimeUtils::TakeTurn(Kept().PiggyBackHomeTime, Table().GlobalData().PiggyBank_BackHome_CD);
}

bool AdSubSystem::CanShowInGamePiggyBank() {
    return IsCurPiggyFull() &&
           TimeUtils::TakeTurn(Kept().PiggyInGamePopupTime, Table().GlobalData().PiggyBank_InGame_CD);
}

void AdSubSystem::ShowInGamePiggyBank(Callback<> closed) {
    // If the window doesn't open, nobody else would run `closed`, and the level would go on
    // waiting.
    if (!UIManager::Instance().OpenWindow(UINameConst::UISafeBox, Args{closed})) closed();
}

// ---- As windows show it ----

int AdSubSystem::GetCurPiggyDiamond() {
    const PiggyBankDataJson* bank = GetCurPiggyBank();
    // Capped at what the bank holds: 120 collected in a bank of 100 count as 100. Progress, texts
    // and payout all use this number.
    return bank ? std::min(int(Kept().CurPiggyDiamond), bank->gem2nd) : 0;
}

float AdSubSystem::GetCurPiggyProgress() {
    const PiggyBankDataJson* bank = GetCurPiggyBank();
    // Converted before dividing: 50 of 200 is 0.25, where whole numbers would give 0.
    return bank ? float(GetCurPiggyDiamond()) / float(bank->gem2nd) : 0;
}

std::string AdSubSystem::GetCurPiggyProgressString() {
    const PiggyBankDataJson* bank = GetCurPiggyBank();
    return bank ? fmt::format("{}/{}", GetCurPiggyDiamond(), bank->gem2nd) : "";
}

std::string AdSubSystem::GetCurPiggyAdCountString() {
    const PiggyBankDataJson* bank = GetCurPiggyBank();
    return bank ? fmt::format("{}/{}", int(Kept().CurPiggyAdCount), bank->watchTimes) : "";
}

std::string AdSubSystem::GetCurPiggyLeftTime() {
    return CommonUtils::GetLeftTimeString(PiggyBank().TimeLeft());
}
std::string AdSubSystem::GetCurPiggyLeftDetailTime() {
    const std::int64_t left = PiggyBank().TimeLeft();
    // The time left is in milliseconds. Nothing left shows dashes, not zeros.
    return left > 0 ? TimeSpanExtensions::GetTimeStringByHourMinSec(left / 1000) : "--:--:--";
}

// ---- What it brings ----

int AdSubSystem::WatchPiggyBank() {
    // Read before the bank is opened, since opening may change what is kept.
    const int bank = Kept().CurPiggyID, diamonds = GetCurPiggyDiamond();
    // A bank that doesn't open gives nothing, and 0 tells the caller so.
    if (!InvokeCurPiggy()) return 0;
    UserData::Instance().Give(
        {RewardOf(ResourceId::Diamond, diamonds)},
        {BiEventRovanti::ITEM_CHANGE_REASON_ADS, InGameLevelSubSystem::Instance().GetLevelCountText(),
         ReportedLevel(), ConstDefine::PiggyRV, std::to_string(bank)});
    return diamonds;
}

namespace {

// The purchase may end on another day, when this bank has gone: it is known by its beginning. More may have
// come into it since the player wanted to pay.
std::vector<ResData> GiveSavings(const PurchaseItem&, const std::string& savings) {
    int bank = 0, diamonds = 0;
    std::int64_t begin = 0;
    // The order is the one PiggyBankDelivery writes. "3 80 1000" is bank 3 with 80 diamonds, begun
    // at 1000.
    std::istringstream(savings) >> bank >> diamonds >> begin;
    // The id alone isn't enough, since the same bank can come round again. If either differs, the
    // bank of today stays closed and the player gets the amount from the text.
    if (bank == Kept().CurPiggyID && begin == Kept().CurPiggyBankOpenTime) {
        // Asked before the bank is opened. With 80 in the text and 95 by now he gets 95; the
        // amount he agreed to pay for never shrinks.
        diamonds = std::max(diamonds, AdSubSystem::Instance().GetCurPiggyDiamond());
        AdSubSystem::Instance().InvokeCurPiggy();
    }
    return UserData::Instance().Give({RewardOf(ResourceId::Diamond, diamonds)},
                                     {BiEventRovanti::ITEM_CHANGE_REASON_PIGGYBANK, std::to_string(bank)});
}

void ShowSavings(const PurchaseItem&, const Delivery& delivery, Callback<> seen) {
    // GiveSavings gives a single reward, so the first entry is the whole amount. The delivery must
    // have been given before it is shown.
    const Args whatAndThen{delivery.given.at(0).num.Num(), seen};
    if (!UIManager::Instance().OpenWindow(UINameConst::UISafeBoxReward, whatAndThen)) seen();
}

// Nobody knows how much was in it: then it was full.
std::optional<std::string> FullBankOf(const PurchaseItem& product) {
    for (const PiggyBankDataJson& bank : Table().table.piggybank)
        if (bank.type == PiggyBankDataJson::Bought && bank.iapID == product.id)
            return fmt::format("{} {} 0", bank.id, bank.gem2nd);
    // Empty when no bank is sold under this product, so the rule doesn't claim it.
    return {};
}

// The name has to be the one that PiggyBankDelivery uses.
const DeliveryRule rule{"PiggyBank", {.give = GiveSavings, .show = ShowSavings, .recognise = FullBankOf}};

}  // namespace

// Fixes the bank, its contents and its beginning at the moment the player wants to pay.
// GiveSavings reads them back by position, so the order must change in both places.
Delivery AdSubSystem::PiggyBankDelivery() {
    return {"PiggyBank", fmt::format("{} {} {}", Kept().CurPiggyID.Get(), GetCurPiggyDiamond(),
                                     Kept().CurPiggyBankOpenTime.Get())};
}
