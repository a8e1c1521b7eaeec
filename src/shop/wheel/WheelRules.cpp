/*
 * Decides when videos may turn the wheel and on which field it stops. Both parts work on saved
 * counts: one pair for the round of videos, the others for arranged turns and the way to the
 * jackpot.
 */
#include "shop/wheel/WheelRules.h"

#include "ads/formats/AdTable.h"
#include "storage/records/StorageMain.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"
#include "util/formats/RandomSource.h"

// ---- Turns for a video ----

std::int64_t WheelRules::Pause() const { return std::int64_t(player_.spinCD) * 1000; }

bool WheelRules::HasVideoTurn() {
    // Asking starts the new round itself, so this has to come before the count is compared.
    if (TimeUtils::HasPassed(saved_.LastRoundEndTime, Pause(), now_)) {
        saved_.CurRoundSpinCount = 0;
        saved_.LastRoundEndTime = now_;
    }
    return saved_.CurRoundSpinCount < player_.spinCounts;
}

std::int64_t WheelRules::TimeToVideoTurns() const { return saved_.LastRoundEndTime + Pause() - now_; }

void WheelRules::CountVideoTurn() {
    saved_.CurRoundSpinCount += 1;
    // The last turn of a round starts the pause afresh: with spinCounts 3, the third one does.
    if (saved_.CurRoundSpinCount >= player_.spinCounts) saved_.LastRoundEndTime = now_;
}

// ---- Where it stops ----

int WheelRules::DrawJackpotCount() {
    const auto [fewest, most] = player_.SpinJackpotRange();
    // Both ends belong to the range: for 3 to 5 it draws among three numbers.
    return fewest + chance_.Draw(most - fewest + 1);
}

// The first ones are arranged and don't count. Of the others, the jackpot comes in time.
int WheelRules::Turn(const SpinDataJson& wheel, bool counts) {
    if (saved_.SpinFixRewardCount < settings_.Spin_Fix_Count)
        if (const int field = wheel.GetFixReward(saved_.SpinFixRewardCount); field > 0) {
            DebugUtil::Log("use spin fix reward on fix {0} ret {1} on spin {2}",
                           saved_.SpinFixRewardCount.Get(), field, wheel.id);
            saved_.SpinFixRewardCount += 1;
            return field;
        }
    if (saved_.SpinJackpotCount == 0) saved_.SpinJackpotCount = DrawJackpotCount();
    int field = 0;
    // With a limit of 5, counted turns at 0 to 4 draw normally and the sixth brings field 0. That
    // one counts too, so the next way starts at 1.
    if (saved_.SpinCount4Jackpot < saved_.SpinJackpotCount) {
        field = wheel.GenRetByBase(chance_);
        DebugUtil::Log("Local Gen Ret {0} in Spin {1}", field, wheel.id);
    } else {
        DebugUtil::Log("Local count {0} over jackpot {1}", saved_.SpinCount4Jackpot.Get(),
                       saved_.SpinJackpotCount.Get());
        saved_.SpinCount4Jackpot = 0;
        saved_.SpinJackpotCount = DrawJackpotCount();
    }
    saved_.SpinCount += counts;
    saved_.SpinCount4Jackpot += counts;
    return field;
}
