/*
 * Decides which piggy bank runs, how full it is and when the next one comes, from the saved
 * record, the settings and one fixed moment. Update brings the record into line with the clock.
 * Begin resets it for a new place, and both Update and Open go through it. A CurPiggyID of 0
 * stands for no bank, which Current turns into a null pointer that its callers here check.
 */
#include "shop/bonus/PiggyBankRules.h"

#include <algorithm>

#include "ads/formats/AdTable.h"
#include "storage/records/StorageAdData.h"
#include "util/DateTime.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

// ---- Which one it is ----

const PiggyBankDataJson* PiggyBankRules::Current() const {
    return saved_.CurPiggyID == 0 ? nullptr : find_(saved_.CurPiggyID);
}

void PiggyBankRules::Begin(int place) {
    const auto isThere = [&] { return place >= 0 && place < int(banks_.size()); };
    while (isThere() && !find_(banks_[std::size_t(place)])) ++place;
    DebugUtil::Log("Reset PiggyBank to Index {0}", place);
    saved_.CurPiggyBankIndex = place;
    saved_.CurPiggyDiamond = 0;
    saved_.CurPiggyAdCount = 0;
    // At -1 the old time stays. Past the last bank the time is set though the ID becomes 0, so
    // Update finds a day already begun and doesn't start again at 0.
    if (place >= 0) saved_.CurPiggyBankOpenTime = now_;
    saved_.CurPiggyID = isThere() ? banks_[std::size_t(place)] : 0;
}

// ---- Its day ----

std::int64_t PiggyBankRules::TodayAt(int hour) const {
    return DateTime::FromMilliseconds(now_).Date().Milliseconds() + std::int64_t(hour) * 3600 * 1000;
}
std::int64_t PiggyBankRules::TimeLeft() const { return TodayAt(settings_.PiggyBankHours().second) - now_; }

// From the record of the running bank to that of the replaced one, or back.
template <class From, class To>
static void CopyBank(const From& from, To& to) {
    to.CurPiggyBankOpenTime = from.CurPiggyBankOpenTime.Get();
    to.CurPiggyBankIndex = from.CurPiggyBankIndex.Get();
    to.CurPiggyID = from.CurPiggyID.Get();
    to.CurPiggyDiamond = from.CurPiggyDiamond.Get();
    to.CurPiggyAdCount = from.CurPiggyAdCount.Get();
}

void PiggyBankRules::Update() {
    StoragePiggyBank& replaced = saved_.ReplacedPiggyBank;
    const auto isOfToday = [&](const auto& bank) {
        return TimeUtils::IsSameDay(bank.CurPiggyBankOpenTime, now_);
    };
    // If the clock jumps to tomorrow and back, the bank put aside at the first jump is of today
    // again and returns with its diamonds.
    if (!isOfToday(saved_) && isOfToday(replaced)) CopyBank(replaced, saved_);
    if (isOfToday(saved_) && TimeLeft() >= 0) return;
    // An empty bank isn't put aside, as it would overwrite one that still holds something. This
    // has to come before Begin, which clears the diamonds.
    if (saved_.CurPiggyDiamond > 0) CopyBank(saved_, replaced);
    const bool isActive = TimeLeft() >= 0 && now_ >= TodayAt(settings_.PiggyBankHours().first);
    if (isActive && std::ranges::any_of(banks_, find_))
        Begin(0);
    else if (saved_.CurPiggyID != 0)
        Begin(-1);
}

// ---- What is in it ----

int PiggyBankRules::Phase() const {
    const PiggyBankDataJson* bank = Current();
    if (!bank) return -1;
    // The two comparisons add up: with thresholds of 100 and 200, 150 diamonds give 1 and 200 give
    // 2.
    return (saved_.CurPiggyDiamond >= bank->gem1st) + (saved_.CurPiggyDiamond >= bank->gem2nd);
}

// The last chest is cut to what still fits: 190 and 20 more with a gem2nd of 200 make 200.
void PiggyBankRules::AddChest() {
    if (const PiggyBankDataJson* bank = Current())
        saved_.CurPiggyDiamond = std::min(saved_.CurPiggyDiamond + bank->levelGem, bank->gem2nd);
}

bool PiggyBankRules::Open() {
    const PiggyBankDataJson* bank = Current();
    if (!bank) {
        DebugUtil::LogError("Can't fin piggy to Invoke");
        return false;
    }
    if (bank->type == PiggyBankDataJson::Videos) {
        saved_.CurPiggyAdCount += 1;
        // With a watchTimes of 3, the first two videos end here and the third opens it.
        if (saved_.CurPiggyAdCount < bank->watchTimes) return false;
    }
    // This clears the diamonds, so a caller who wants to pay them out has to read the amount
    // before Open.
    Begin(saved_.CurPiggyBankIndex + 1);
    return true;
}
