/*
 * Turns the raw pass tables into seasons with full dates and tracks of levels with running totals
 * and resolved rewards. InitConfigs has to come first: it reads the tables, builds the tracks and
 * calls UpdateSeasons, which can be repeated as the date moves on. The getters hand out pointers
 * into these lists.
 */
#include "activity/pass/BattlePassConfigManager.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/Reward.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"
#include "util/formats/FindRow.h"
#include "util/formats/TableDate.h"

void BattlePassConfigManager::InitConfigs() {
    auto table = Tables::Read<BattlePassTable>(PathManager::BattlePassDataConfigPath);
    // A failed read leaves the earlier tables and tracks as they were.
    if (!table) return;
    // This must come before the loop, as GetBonuses looks its ids up in table_.
    table_ = std::move(*table);
    tracks_.clear();
    for (const BattlePassDataJson& row : table_.battle_pass) {
        auto track = std::ranges::find(tracks_, row.battle_pass_id, &BattlePassData::id);
        if (track == tracks_.end()) track = tracks_.insert(track, {.id = row.battle_pass_id});
        // A level holds the sum so far, itself included: requirements of 0, 10 and 20 give 0, 10
        // and 30, and FullExp ends at 30. So a pass's rows must stand in level order, though rows
        // of different passes may mix.
        track->FullExp += row.exp_require;
        track->Levels.push_back(
            {row.level, track->FullExp, GetBonuses(row.free_bonus), GetBonuses(row.pay_bonus)});
    }
    UpdateSeasons();
    for (const BattlePassControlDataJson& pass : passes_)
        DebugUtil::Log("battlepass {0} open from {1} to {2}", pass.id, pass.start_date, pass.end_date);
    DebugUtil::Log("battlepass init suc!!!");
}

void BattlePassConfigManager::UpdateSeasons() {
    const TableDate today = TableDate::Of(DateTime::Now());
    passes_.resize(table_.battle_pass_control.size());
    for (std::size_t i = 0; i < passes_.size(); ++i) {
        // Starts from the raw row each time, so a year filled in by an earlier call doesn't stick.
        BattlePassControlDataJson& pass = passes_[i] = table_.battle_pass_control[i];
        FillYears(pass.start_date, pass.end_date, today);
        pass.OpenTime = TableDate::Read(pass.start_date).Moment();
        pass.EndTime = TableDate::Read(pass.end_date).Moment();
        ReadColour("#" + pass.ui_time_color, pass.CountDownColor);
    }
}

const BattlePassControlDataJson* BattlePassConfigManager::GetBattlePassControl(int id) const {
    return FindRow(passes_, id, "Can't find Battle Pass {0}'s control data");
}

const BattlePassData* BattlePassConfigManager::GetBattlePass(int id) const {
    return FindRow(tracks_, id, "Can't find data for battle pass {0}");
}

const BattlePassBonusDataJson* BattlePassConfigManager::GetBonus(int id) const {
    return FindRow(table_.bonus, id, "Can't find BattlePass Bonus {0}");
}

std::vector<BattlePassBonusDataJson> BattlePassConfigManager::GetBonuses(const std::vector<int>& ids) const {
    std::vector<BattlePassBonusDataJson> bonuses;
    // An unknown id is left out, so the answer can be shorter than the list of ids.
    for (const int id : ids)
        if (const auto* bonus = GetBonus(id)) bonuses.push_back(*bonus);
    return bonuses;
}

const BattlePassExpDataJson* BattlePassConfigManager::GetExpData(int id) const {
    return FindRow(table_.battle_pass_exp, id, "Can't find BattlePass Exp {0}");
}

ResData BattlePassConfigManager::ToResData(const BattlePassBonusDataJson& bonus) {
    ResData reward = RewardOf(bonus.rewardid, bonus.num);
    reward.sprite_name = bonus.icon_res;
    return reward;
}
