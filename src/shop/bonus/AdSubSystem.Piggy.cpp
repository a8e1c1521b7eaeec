// The piggy bank: which one the player has, how it fills, and when it opens.

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <sstream>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "shop/Delivery.h"
#include "shop/PurchaseItem.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

static StorageAdData& Kept() { return StorageManager::Instance().GetStorage<StorageMain>()->AdData; }
static const AdGlobalDataJson& Settings() { return AdDataConfigManager::Instance().GlobalData(); }

// ---- Which one it is ----

static const std::vector<int>& BanksOfADay() {
    return AdDataConfigManager::Instance().GetPlayerData().piggyBankList;
}
// The piggy bank; none when it can't be paid for here.
static const PiggyBankDataJson* FindBank(int id) {
    const PiggyBankDataJson* bank = AdDataConfigManager::Instance().GetPiggyBankData(id);
    if (!bank) return nullptr;
    const bool canBePaid = bank->type == PiggyBankDataJson::Bought ? PurchaseSubSystem::Instance().HasStore()
                                                                   : AdSubSystem::Instance().HasAds();
    return canBePaid ? bank : nullptr;
}

void AdSubSystem::ResetPiggyBank(int position) {
    const std::vector<int>& banks = BanksOfADay();
    const auto isThere = [&] { return position >= 0 && position < int(banks.size()); };
    while (isThere() && !FindBank(banks[std::size_t(position)])) ++position;
    DebugUtil::Log("Reset PiggyBank to Index {0}", position);
    StorageAdData& saved = Kept();
    saved.CurPiggyBankIndex = position;
    saved.CurPiggyDiamond = 0;
    saved.CurPiggyAdCount = 0;
    if (position >= 0) saved.CurPiggyBankOpenTime = CommonUtils::GetCurTime();
    saved.CurPiggyID = isThere() ? banks[std::size_t(position)] : 0;
}

const PiggyBankDataJson* AdSubSystem::GetCurPiggyBank() {
    const int id = Kept().CurPiggyID;
    return id == 0 ? nullptr : FindBank(id);
}

// ---- Its day ----

static std::int64_t TodayAt(int hour) {
    return CommonUtils::GetTodayZero().Milliseconds() + std::int64_t(hour) * 3600 * 1000;
}
static std::int64_t LeftTime() {
    return TodayAt(Settings().PiggyBankHours().second) - CommonUtils::GetCurTime();
}

// From the record of the running bank to that of the replaced one, or back.
template <class From, class To>
static void CopyBank(const From& from, To& to) {
    to.CurPiggyBankOpenTime = from.CurPiggyBankOpenTime.Get();
    to.CurPiggyBankIndex = from.CurPiggyBankIndex.Get();
    to.CurPiggyID = from.CurPiggyID.Get();
    to.CurPiggyDiamond = from.CurPiggyDiamond.Get();
    to.CurPiggyAdCount = from.CurPiggyAdCount.Get();
}

void AdSubSystem::UpdatePiggyBank() {
    StoragePiggyBank& replaced = Kept().ReplacedPiggyBank;
    if (!CommonUtils::IsToday(Kept().CurPiggyBankOpenTime) &&
        CommonUtils::IsToday(replaced.CurPiggyBankOpenTime))
        CopyBank(replaced, Kept());
    const bool isOver = !CommonUtils::IsToday(Kept().CurPiggyBankOpenTime) || LeftTime() < 0;
    if (!isOver || InGameLevelSubSystem::Instance().GetPassedLevelCount() < Settings().PiggyBank_Unlock_Level)
        return;
    if (Kept().CurPiggyDiamond > 0) CopyBank(Kept(), replaced);
    const bool isActive =
        LeftTime() >= 0 && CommonUtils::GetCurTime() >= TodayAt(Settings().PiggyBankHours().first);
    if (isActive && std::ranges::any_of(BanksOfADay(), FindBank))
        ResetPiggyBank(0);
    else if (Kept().CurPiggyID != 0)
        ResetPiggyBank(-1);
}

std::string AdSubSystem::GetCurPiggyLeftTime() { return CommonUtils::GetLeftTimeString(LeftTime()); }
std::string AdSubSystem::GetCurPiggyLeftDetailTime() {
    const std::int64_t left = LeftTime();
    return left > 0 ? TimeSpanExtensions::GetTimeStringByHourMinSec(left / 1000) : "--:--:--";
}

// ---- What is in it ----

int AdSubSystem::GetPiggyBankPhase() {
    const PiggyBankDataJson* bank = GetCurPiggyBank();
    if (!bank) return -1;
    return (Kept().CurPiggyDiamond >= bank->gem1st) + (Kept().CurPiggyDiamond >= bank->gem2nd);
}
bool AdSubSystem::CanPiggyGet() { return GetPiggyBankPhase() >= 1; }
bool AdSubSystem::IsCurPiggyFull() { return GetPiggyBankPhase() == 2; }

int AdSubSystem::GetCurPiggyDiamond() {
    const PiggyBankDataJson* bank = GetCurPiggyBank();
    return bank ? std::min(int(Kept().CurPiggyDiamond), bank->gem2nd) : 0;
}

float AdSubSystem::GetCurPiggyProgress() {
    const PiggyBankDataJson* bank = GetCurPiggyBank();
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

void AdSubSystem::PiggyBankUpdate() {
    if (const PiggyBankDataJson* bank = GetCurPiggyBank())
        Kept().CurPiggyDiamond = std::min(Kept().CurPiggyDiamond + bank->levelGem, bank->gem2nd);
}

bool AdSubSystem::InvokeCurPiggy() {
    const PiggyBankDataJson* bank = GetCurPiggyBank();
    if (!bank) {
        DebugUtil::LogError("Can't fin piggy to Invoke");
        return false;
    }
    if (bank->type == PiggyBankDataJson::Videos) {
        Kept().CurPiggyAdCount += 1;
        if (Kept().CurPiggyAdCount < bank->watchTimes) return false;
    }
    ResetPiggyBank(Kept().CurPiggyBankIndex + 1);
    return true;
}

// ---- What it brings ----

int AdSubSystem::WatchPiggyBank() {
    const int bank = Kept().CurPiggyID, diamonds = GetCurPiggyDiamond();
    if (!InvokeCurPiggy()) return 0;
    UserData::Instance().Give(
        {RewardOf(ResourceId::Diamond, diamonds)},
        {BiEventRovanti::ITEM_CHANGE_REASON_ADS, InGameLevelSubSystem::Instance().GetLevelCountText(),
         ReportedLevel(), ConstDefine::PiggyRV, std::to_string(bank)});
    return diamonds;
}

namespace {

// The purchase may end on another day, when this bank has gone: it is known by its beginning.
struct Savings {
    int bank = 0, diamonds = 0;
    std::int64_t begin = 0;

    std::string ToText() const { return fmt::format("{} {} {}", bank, diamonds, begin); }
    static Savings Parse(const std::string& text) {
        Savings savings;
        std::istringstream(text) >> savings.bank >> savings.diamonds >> savings.begin;
        return savings;
    }
};

// More may have come into it since the player wanted to pay.
std::vector<ResData> GiveSavings(const PurchaseItem&, const std::string& values) {
    const Savings savings = Savings::Parse(values);
    int diamonds = savings.diamonds;
    if (savings.bank == Kept().CurPiggyID && savings.begin == Kept().CurPiggyBankOpenTime) {
        diamonds = std::max(diamonds, AdSubSystem::Instance().GetCurPiggyDiamond());
        AdSubSystem::Instance().InvokeCurPiggy();
    }
    return UserData::Instance().Give(
        {RewardOf(ResourceId::Diamond, diamonds)},
        {BiEventRovanti::ITEM_CHANGE_REASON_PIGGYBANK, std::to_string(savings.bank)});
}

void ShowSavings(const PurchaseItem&, const Delivery& delivery, Callback<> seen) {
    const Args whatAndThen{delivery.given.at(0).num.Num(), seen};
    if (!UIManager::Instance().OpenWindow(UINameConst::UISafeBoxReward, whatAndThen)) seen();
}

// Nobody knows how much was in it: then it was full.
std::optional<std::string> FullBankOf(const PurchaseItem& product) {
    for (const PiggyBankDataJson& bank : AdDataConfigManager::Instance().table.piggybank)
        if (bank.type == PiggyBankDataJson::Bought && bank.iapID == product.id)
            return Savings{bank.id, bank.gem2nd}.ToText();
    return {};
}

const DeliveryRule rule{"PiggyBank", {.give = GiveSavings, .show = ShowSavings, .recognise = FullBankOf}};

}  // namespace

Delivery AdSubSystem::PiggyBankDelivery() {
    return {"PiggyBank",
            Savings{Kept().CurPiggyID, GetCurPiggyDiamond(), Kept().CurPiggyBankOpenTime}.ToText()};
}

// ---- When it comes up by itself ----

static bool TakeTurn(Saved<std::int64_t, Plain>& last, int pause) {
    if (!TimeUtils::HasPassed(last, std::int64_t(pause) * 1000)) return false;
    last = CommonUtils::GetCurTime();
    return true;
}

void AdSubSystem::NotePiggyBankSeen() { Kept().PiggyBackHomeTime = CommonUtils::GetCurTime(); }

bool AdSubSystem::CanShowBackMainPiggyBank() {
    return IsCurPiggyFull() && TakeTurn(Kept().PiggyBackHomeTime, Settings().PiggyBank_BackHome_CD);
}

bool AdSubSystem::CanShowInGamePiggyBank() {
    return IsCurPiggyFull() && TakeTurn(Kept().PiggyInGamePopupTime, Settings().PiggyBank_InGame_CD);
}

void AdSubSystem::ShowInGamePiggyBank(Callback<> closed) {
    if (!UIManager::Instance().OpenWindow(UINameConst::UISafeBox, Args{closed})) closed();
}
