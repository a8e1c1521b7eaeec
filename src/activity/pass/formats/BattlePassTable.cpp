#include "activity/pass/formats/BattlePassTable.h"

#include <algorithm>
#include <map>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"
#include "util/formats/TableDate.h"

namespace {

REGISTER_TABLE(PathManager::BattlePassDataConfigPath, BattlePassTable);

template <class Row>
bool Has(const std::vector<Row>& rows, int id) {
    return std::ranges::find(rows, id, &Row::id) != rows.end();
}

std::string FaultOfBonus(const BattlePassBonusDataJson& row, const TableCheck& check) {
    if (row.rewardid < 1 || row.num < 1) return "it gives nothing";
    if (const std::string fault = FaultOfPresent(check, row.rewardid); !fault.empty()) return fault;
    const std::string picture = "UICommonAtlas/" + row.icon_res;
    return row.icon_res.empty() || check.ThereIs("sprite", picture)
               ? ""
               : "icon_res: there is no sprite \"" + picture + "\"";
}

std::string FaultOfDates(const BattlePassControlDataJson& row) {
    const auto start = ReadColumn("start_date", row.start_date, TableDate::Read);
    const auto end = ReadColumn("end_date", row.end_date, TableDate::Read);
    if ((start.year == 0) != (end.year == 0)) return "start_date, end_date: one of them has no year";
    return start == end || (start.year != 0 && end < start) ? "end_date: it is over before it begins" : "";
}

std::string FaultOfPass(const BattlePassControlDataJson& row, const BattlePassTable& table,
                        const TableCheck& check) {
    if (row.id < 1) return "id: the first one is 1";
    if (const std::string fault = FaultOfDates(row); !fault.empty()) return fault;
    if (!check.ThereIs("product", std::to_string(row.purchase_item)))
        return "purchase_item: there is no such product";
    if (Colour colour; !ReadColour("#" + row.ui_time_color, colour)) return "ui_time_color: it is no colour";
    for (const int bonus : {row.last_reward_free, row.last_reward_paid})
        if (bonus != 0 && !Has(table.bonus, bonus))
            return "last_reward_free, last_reward_paid: no such bonus";
    if (row.HasFinalRecycleReward() && row.last_reward_exp < 1)
        return "last_reward_exp: the last reward would come without end";
    for (const int source : row.exp_source)
        if (!Has(table.battle_pass_exp, source)) return "exp_source: there is none of this number";
    return {};
}

std::string FaultOfRewards(const BattlePassDataJson& row,
                           const std::vector<BattlePassBonusDataJson>& bonuses) {
    if (row.free_bonus.empty()) return "free_bonus: a reward is expected";
    if (row.pay_bonus.empty() || int(row.pay_bonus.size()) > BattlePassDataJson::MostGolden)
        return "pay_bonus: one to three rewards are expected";
    for (const auto* side : {&row.free_bonus, &row.pay_bonus})
        for (const int bonus : *side)
            if (!Has(bonuses, bonus)) return "there is no bonus " + std::to_string(bonus);
    return {};
}

}  // namespace

void BattlePassTable::Check(TableCheck& check) {
    check.NeedsFirstRow(global, "global");
    check.Rows(bonus, [&](const auto& row) { return FaultOfBonus(row, check); });
    check.OneOfEach(bonus, &BattlePassBonusDataJson::id);
    check.Rows(battle_pass_exp, [](const BattlePassExpDataJson& row) {
        const bool isKnown = row.type >= int(BattlePassExpType::LevelWin) &&
                             row.type <= int(BattlePassExpType::EasterEggSmash);
        return isKnown ? row.exp < 1 ? "exp: it brings nothing" : "" : "type: there is no such source";
    });
    check.OneOfEach(battle_pass_exp, &BattlePassExpDataJson::id);

    // Each level adds to the one before it, so their order counts.
    std::map<int, int> reached;  // By pass.
    check.Rows(battle_pass, [&](const BattlePassDataJson& row) -> std::string {
        const auto last = reached.find(row.battle_pass_id);
        if (last == reached.end() && (row.level != 0 || row.exp_require != 0))
            return "level: the first one is level 0, with 0 points";
        if (last != reached.end() && row.level <= last->second) return "level: it stands behind a later one";
        if (last != reached.end() && row.exp_require < 1) return "exp_require: a level needs points";
        reached[row.battle_pass_id] = row.level;
        return FaultOfRewards(row, bonus);
    });
    check.Rows(battle_pass_control, [&](const BattlePassControlDataJson& row) -> std::string {
        if (!reached.contains(row.id)) return "id: it has no levels";
        try {
            return FaultOfPass(row, *this, check);
        } catch (const std::invalid_argument& error) {
            return error.what();
        }
    });
    check.OneOfEach(battle_pass_control, &BattlePassControlDataJson::id);
}
