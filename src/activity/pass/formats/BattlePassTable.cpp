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
    check.Expect(row.id >= 1, "id: the first one is 1");
    check.Expect(check.ThereIs("product for many times", row.purchase_item),
                 "purchase_item: there is no product {} that can be bought each season", row.purchase_item);
    check.Expect(ReadColour("#" + row.ui_time_color, colour), "ui_time_color: it is no colour");
    for (const int bonus : {row.last_reward_free, row.last_reward_paid})
        check.Expect(!bonus || FindRow(table.bonus, bonus),
                     "last_reward_free, last_reward_paid: there is no bonus {}", bonus);
    check.Expect(!row.HasFinalRecycleReward() || row.last_reward_exp >= 1,
                 "last_reward_exp: the last reward would come without end");
    for (const int source : row.exp_source)
        check.Expect(FindRow(table.battle_pass_exp, source), "exp_source: there is no source {}", source);
    if (!check.IsForMakers()) return;

    check.Expect(!row.last_reward_free == !row.last_reward_paid,
                 "last_reward_free, last_reward_paid: one without the other has a button that does nothing");
    std::set<int> types;
    for (const int source : row.exp_source)
        if (const auto* found = FindRow(table.battle_pass_exp, source)) types.insert(found->type);
    check.Expect(!types.empty() && types.size() == row.exp_source.size(),
                 "exp_source: nothing would bring points, or one thing would count for another");
    check.Expect(check.ThereIs("node", fmt::format("Prefabs/UI/Home/UIBattlePass:Root/UIBgGroup/{}", row.id)),
                 "id: its window has no pictures for it");
}

void CheckRewards(TableCheck& check, const BattlePassDataJson& row, const BattlePassTable& table) {
    check.Expect(!row.free_bonus.empty(), "free_bonus: a reward is expected");
    check.Expect(!row.pay_bonus.empty() && int(row.pay_bonus.size()) <= BattlePassDataJson::MostGolden,
                 "pay_bonus: one to three rewards are expected");
    for (const auto* side : {&row.free_bonus, &row.pay_bonus})
        for (const int bonus : *side)
            check.Expect(FindRow(table.bonus, bonus), "free_bonus, pay_bonus: there is no bonus {}", bonus);
}

}  // namespace

void BattlePassTable::Check(TableCheck& check) {
    check.Within(global, {Limits::Pause("PopUpInterval")});
    check.NeedsFirstRow(global, "global");
    check.Rows(bonus, [&](const BattlePassBonusDataJson& row) {
        check.Expect(row.rewardid >= 1 && row.num >= 1, "rewardid, num: it gives nothing");
        ExpectPresent(check, "rewardid", row.rewardid);
    });
    check.OneOfEach(bonus, &BattlePassBonusDataJson::id);
    check.Rows(battle_pass_exp, [&](const BattlePassExpDataJson& row) {
        check.Expect(row.type >= int(BattlePassExpType::LevelWin) &&
                         row.type <= int(BattlePassExpType::EasterEggSmash),
                     "type: there is no such source");
        check.Expect(row.exp >= 1, "exp: it brings nothing");
    });
    check.OneOfEach(battle_pass_exp, &BattlePassExpDataJson::id);

    // Each level adds to the one before it, so their order counts.
    std::map<int, int> reached;  // By pass.
    check.Rows(battle_pass, [&](const BattlePassDataJson& row) {
        const auto last = reached.find(row.battle_pass_id);
        const bool isFirst = last == reached.end();
        if (!check.Expect(!isFirst || (row.level == 0 && row.exp_require == 0),
                          "level: the first one is level 0, with 0 points") ||
            !check.Expect(isFirst || row.level > last->second, "level: it stands behind a later one") ||
            !check.Expect(isFirst || row.exp_require >= 1, "exp_require: a level needs points"))
            return;
        reached[row.battle_pass_id] = row.level;
        CheckRewards(check, row, *this);
    });
    check.Within(battle_pass_control, {Limits::Wins("open_level")});
    check.Rows(battle_pass_control, [&](const BattlePassControlDataJson& row) {
        check.Expect(reached.contains(row.id), "id: it has no levels");
        CheckPass(check, row, *this);
    });
    // In the game the next one cuts it short.
    ExpectSeasons(check, battle_pass_control, "start_date, end_date", &BattlePassControlDataJson::start_date,
                  &BattlePassControlDataJson::end_date, check.IsForMakers());
    check.OneOfEach(battle_pass_control, &BattlePassControlDataJson::id);
}
