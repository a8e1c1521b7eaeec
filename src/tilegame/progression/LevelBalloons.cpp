/*
 * Drops balloons with a parcel into an open level and keeps count of what the player paid there.
 * Begin has to come first, as it clears what the last level left. TripleGone and Paid both go
 * through IsCanGenBalloon, the rules for all balloons, then through MayDrop and luck for single
 * candidates, until Drop makes one the active balloon. It blocks the others until Bought or
 * OutOfTime takes it away, and from then the interval runs. The count of bought parcels lives in
 * the saved progress and outlasts the level.
 */
#include "tilegame/progression/LevelBalloons.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/time/Clock.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/ResourceId.h"
#include "storage/resources/Reward.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/formats/RandomSource.h"

// The day of those who have bought all its parcels ends at this hour.
static constexpr int FirstHour = 3;

// The log says why none comes, to whoever waits for one.
template <class... A>
static bool Refuse(std::string_view why, const A&... details) {
    DebugUtil::Log(why, details...);
    return false;
}

// ---- One balloon ----

std::string InGameBalloon::SayText() const {
    return LocalizationManager::Instance().GetLocalizedString(m_Data_.sayText);
}

// One group of bonuses, as likely as the others.
static std::vector<ResData> DrawRewards(const std::vector<std::vector<int>>& groups) {
    std::vector<ResData> rewards;
    if (groups.empty()) return rewards;
    // One draw picks the group, and all bonuses in it are given; an id that the table has lost is
    // left out.
    for (const int id : groups[CommonUtils::GetRandomer().Draw(int(groups.size()))])
        if (const auto* bonus = M3ConfigManager::Instance().GetBalloonReward(id))
            rewards.push_back(RewardOf(bonus->rewardid, bonus->num));
    return rewards;
}

std::vector<ResData> InGameBalloon::GetRewards() const {
    if (!IsReturnCost()) return m_RandomReward_;
    std::vector<ResData> rewards;
    const auto add = [&](BalloonScoreObject what, ResourceId resource, int each) {
        // After Bought a kind may remain in the record with a count of 0, which must not become a
        // reward of nothing. Two revives at a ReviveCost of 30 bring back 60 diamonds.
        const auto paid = m_ReturnReward_.find(what);
        if (paid != m_ReturnReward_.end() && paid->second * each > 0)
            rewards.push_back(RewardOf(int(resource), paid->second * each));
    };
    add(BalloonScoreObject::Revive, ResourceId::Diamond,
        MainDataConfigManager::Instance().GlobalConfig().ReviveCost);
    add(BalloonScoreObject::MatchItem, ResourceId::RESOURCE_ITEM_MATCH_ID, 1);
    return rewards;
}

bool InGameBalloon::IsTimeup() const { return Clock::RealTime() > m_DownTime_ + m_Data_.time; }

std::string InGameBalloon::GetLeftTimeString() const {
    // Fractions are cut off: 75.9 seconds show as 01:15, and 00:00 appears shortly before IsTimeup
    // agrees.
    const int left = std::max(int(m_DownTime_ + m_Data_.time - Clock::RealTime()), 0);
    return fmt::format("{:02}:{:02}", left / 60, left % 60);
}

bool InGameBalloon::MayDrop(double levelSeconds) const {
    if (m_ShowCount_ >= m_Data_.maxCount)
        return Refuse("Balloon {0} reach level max cur {1} max {2}", ID(), m_ShowCount_, m_Data_.maxCount);
    if (levelSeconds < m_Data_.startTime || levelSeconds > m_Data_.endTime)
        return Refuse("Balloon {0} can't gen for not in time", ID());
    return true;
}

// ---- All of a level ----

void LevelBalloons::Begin(const std::vector<const BalloonDataJson*>& balloons, const Limits& limits) {
    *this = {};
    limits_ = limits;
    m_LevelStartTime_ = Clock::RealTime();
    for (const BalloonDataJson* balloon : balloons)
        m_CandidateBalloons_.push_back(std::make_unique<InGameBalloon>(*balloon));
}

InGameBalloon* LevelBalloons::TripleGone(const Moment& now) {
    if (!IsCanGenBalloon(now)) return nullptr;
    // Luck is asked last, so a balloon that can't drop costs no draw. The first in the list that
    // passes is taken.
    for (const auto& balloon : m_CandidateBalloons_)
        if (!balloon->IsReturnCost() && balloon->MayDrop(LevelSeconds()) && IsLucky(*balloon, now))
            return Drop(*balloon);
    return nullptr;
}

// The first one that a player ever earns comes for certain.
InGameBalloon* LevelBalloons::Paid(int score, BalloonScoreObject what, const Moment& now) {
    // Written down before the checks, so a payment that brings no balloon still counts: scores of
    // 30 and 40 together reach one that needs 60.
    m_BalloonScore_ += score;
    ++m_CostRecord_[what];
    if (!IsCanGenBalloon(now)) return nullptr;
    for (const auto& balloon : m_CandidateBalloons_) {
        if (!balloon->IsReturnCost() || balloon->m_Data_.score > m_BalloonScore_) continue;
        if (!balloon->MayDrop(LevelSeconds())) continue;
        // The draw is skipped until the saved progress has the flag; from then on luck decides.
        if (now.saved.HasMustGenBalloonType1 && !IsLucky(*balloon, now)) continue;
        now.saved.HasMustGenBalloonType1 = true;
        return Drop(*balloon);
    }
    return nullptr;
}

double LevelBalloons::LevelSeconds() const { return Clock::RealTime() - m_LevelStartTime_; }

bool LevelBalloons::IsLucky(const InGameBalloon& balloon, const Moment& now) {
    const int draw = now.chance.Draw(100);
    DebugUtil::Log("Balloon {0} chance {1} appear{2}", balloon.ID(), draw, balloon.m_Data_.chance);
    return draw < balloon.m_Data_.chance;
}

bool LevelBalloons::IsCanGenBalloon(const Moment& now) const {
    if (m_CurActiveBalloon_)
        return Refuse("Can't Gen Balloon for exist active {0}", m_CurActiveBalloon_->ID());
    if (now.isParcelOpen) return Refuse("Can't Gen Balloon for UIParcel is still Open");
    // No time is set when a level begins, so its first balloon needn't wait for the interval.
    if (m_LastBalloonTime_ && Clock::RealTime() - *m_LastBalloonTime_ < limits_.balloonInterval)
        return Refuse("Can't Gen Balloon for global inverval");
    StorageM3Game& saved = now.saved;
    if (saved.BalloonGotNumber < limits_.balloonMaxCount) return true;
    if (!CommonUtils::IsTimeOverNextClock(saved.BalloonLastBuyTime, FirstHour))
        return Refuse("Can't Gen Balloon for {0} global max count {1}", saved.BalloonGotNumber.Get(),
                      limits_.balloonMaxCount);
    // This check writes: the count starts again even if no balloon drops afterwards.
    saved.BalloonGotNumber = 0;
    return true;
}

InGameBalloon* LevelBalloons::Drop(InGameBalloon& balloon) {
    ++balloon.m_ShowCount_;
    balloon.WatchedAdCount = 0;
    balloon.m_DownTime_ = Clock::RealTime();
    if (balloon.IsReturnCost()) {
        // A copy, since the player may pay more while the balloon hangs. With two revives in it
        // and a third one later, Bought takes off two, and one is left for the next balloon.
        balloon.m_ReturnReward_ = m_CostRecord_;
        balloon.m_ReturnScore_ = m_BalloonScore_;
    } else {
        // Drawn once here, so GetRewards answers the same for as long as the balloon hangs.
        balloon.m_RandomReward_ = DrawRewards(balloon.m_Data_.Rewards());
    }
    return m_CurActiveBalloon_ = &balloon;
}

void LevelBalloons::OutOfTime() {
    m_CurActiveBalloon_ = nullptr;
    m_LastBalloonTime_ = Clock::RealTime();
}

void LevelBalloons::Bought(StorageM3Game& saved) {
    if (!m_CurActiveBalloon_) return;
    saved.BalloonGotNumber += 1;
    saved.BalloonLastBuyTime = CommonUtils::GetCurTime();
    if (m_CurActiveBalloon_->IsReturnCost()) {
        for (const auto& [what, count] : m_CurActiveBalloon_->m_ReturnReward_) m_CostRecord_[what] -= count;
        m_BalloonScore_ -= m_CurActiveBalloon_->m_ReturnScore_;
    }
    // This comes last because it clears the pointer that the lines above use.
    OutOfTime();
}
