/*
 * Registers the battle pass table and checks its rows against each other before they are used.
 * Check first tests the simple ranges, then walks the levels, and only then the seasons, because a
 * season must have levels and the walk is what records them. CheckRewards and CheckPass follow the
 * ids of a row into the bonus and source lists. Some findings go through Expect, others through
 * ExpectOfMakers.
 */
#include "activity/pass/formats/BattlePassTable.h"

#include <algorithm>
#include <map>
#include <set>

#include "config/tables/formats/Seasons.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"

namespace {

REGISTER_TABLE(PathManager::BattlePassDataConfigPath, BattlePassTable);

void CheckPass(TableCheck& check, const BattlePassControlDataJson& row, const BattlePassTable& table) {
    Colour colour;
    // The table keeps the colour without its "#", so it is put in front here: "7A4A12" is read as
    // "#7A4A12".
    check.Expect(ReadColour("#" + row.ui_time_color, colour), "ui_time_color: it is no colour");
    if (row.last_reward_free) check.ExpectRow("last_reward_free", table.bonus, row.last_reward_free);
    if (row.last_reward_paid) check.ExpectRow("last_reward_paid", table.bonus, row.last_reward_paid);
    // The points per repeated reward are also what the track window divides by after the last
    // level, so 0 is allowed only when there is no such reward.
    check.Expect(!row.HasFinalRecycleReward() || row.last_reward_exp >= 1,
                 "last_reward_exp: the last reward would come without end");
    // Collects kinds, not ids. Three sources of the types 1, 1 and 2 leave two kinds, and the
    // sizes compared below differ. An id without a row adds nothing and makes them differ as well.
    std::set<int> types;
    for (const int id : row.exp_source)
        if (const auto* source = check.ExpectRow("exp_source", table.battle_pass_exp, id))
            types.insert(source->type);

    // The negations turn both ids into yes or no, so two different bonuses pass, and so do two
    // zeros.
    check.ExpectOfMakers(
        !row.last_reward_free == !row.last_reward_paid,
        "last_reward_free, last_reward_paid: one of them alone has a button that does nothing");
    check.ExpectOfMakers(!types.empty() && types.size() == row.exp_source.size(),
                         "exp_source: nothing would bring points, or one thing would count for another");
    check.Expect(check.ThereIs("node", fmt::format("Prefabs/UI/Home/UIBattlePass:Root/UIBgGroup/{}", row.id)),
                 "id: its window has no pictures for it");
}

void CheckRewards(TableCheck& check, const BattlePassDataJson& row, const BattlePassTable& table) {
    check.Expect(!row.free_bonus.empty(), "free_bonus: a reward is expected");
    // The upper bound comes from MostGolden, but the message spells it out, so both must change
    // together.
    check.Expect(!row.pay_bonus.empty() && int(row.pay_bonus.size()) <= BattlePassDataJson::MostGolden,
                 "pay_bonus: one to three rewards are expected");
    check.ExpectRows("free_bonus", table.bonus, row.free_bonus);
    check.ExpectRows("pay_bonus", table.bonus, row.pay_bonus);
}

}  // namespace

void BattlePassTable::Check(TableCheck& check) {
    check.Within(global, {Limits::Pause("PopUpInterval")});
    check.NeedsRows(global, "global");
    check.NeedsWithin(bonus, {{"rewardid", 1, 1e6, "it would give nothing"}, Limits::Present("num")});
    check.NeedsWithin(battle_pass_exp, {{"type", 1, 3, "there is no such source"}, Limits::Present("exp")});
    check.OneOfEach(bonus, battle_pass_exp);

    // Each level adds to the one before it, so their order counts.
    std::map<int, int> reached;  // By pass.
    // The last good level is kept by pass, so rows of several passes may be mixed as long as each
    // pass rises in itself. Gaps are allowed: 0, 2, 5 passes, while in 0, 2, 1 the 1 is reported.
    check.Rows(battle_pass, [&](const BattlePassDataJson& row) {
        const auto last = reached.find(row.battle_pass_id);
        const bool isFirst = last == reached.end();
        // The first failed test ends the row, so one mistake gives one message. A failed row isn't
        // recorded either, and the next one is measured against the last good level.
        if (!check.Expect(!isFirst || (row.level == 0 && row.exp_require == 0),
                          "level: the first one is level 0, with 0 points") ||
            !check.Expect(isFirst || row.level > last->second, "level: it stands behind a later one") ||
            !check.Expect(isFirst || row.exp_require >= 1, "exp_require: a level needs points"))
            return;
        reached[row.battle_pass_id] = row.level;
        CheckRewards(check, row, *this);
    });
    check.NeedsWithin(battle_pass_control, {{"id", 1, 1e6, "the first one is 1"}});
    check.Within(battle_pass_control, {Limits::Wins("open_level")});
    check.Rows(battle_pass_control, [&](const BattlePassControlDataJson& row) {
        // Relies on the walk above: a pass whose rows all failed there counts as having no levels.
        check.Expect(reached.contains(row.id), "id: it has no levels");
        CheckPass(check, row, *this);
    });
    // In the game the next one cuts it short.
    ExpectSeasons(check, battle_pass_control, "start_date, end_date", &BattlePassControlDataJson::start_date,
                  &BattlePassControlDataJson::end_date, check.IsForMakers());
    check.OneOfEach(battle_pass_control);
}
