/*
 * Tests a loaded AdTable: that its texts can be read, that its numbers keep their ranges, and that
 * the numbers in one list have their rows in another. AdTable::Check goes from list to list and
 * hands rows to the helpers above it, with the whole table where a row names others. The helpers
 * read texts with the rows' own operations, whose exceptions pass through here uncaught. Tests
 * with IsForMakers or ExpectOfMakers concern those who make tables; the last ones, for missing
 * rows of players and for wheels that pay too much, come after everything else.
 */
#include <algorithm>
#include <numeric>

#include "activity/ActivityType.h"
#include "ads/formats/AdTable.h"
#include "config/tables/formats/Seasons.h"
#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "util/ConstDefine.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"
#include "util/formats/RandomSource.h"
#include "util/formats/TableDate.h"

namespace {

REGISTER_TABLE(PathManager::AdDataConfigPath, AdTable);

// The resource number by which the train's presents and the wheel's prizes are known to be
// diamonds.
constexpr int diamond = 101;

// Their windows say what a video brings.
constexpr const char* placesWithBonus[] = {ConstDefine::DailyBonusRV, ConstDefine::BuyEnergyRV,
                                           ConstDefine::InGameFreePropsRV, ConstDefine::InGameFreeShuffleRV};

// The first half holds for whoever loads the table; what follows IsForMakers judges whether the
// numbers make sense for the game.
void CheckPlayer(TableCheck& check, const AdCommonDataJson& row, const AdTable& table) {
    RandomSource anything;
    // The result is dropped: the call is there to throw for a text that can't be read. It reads
    // all numbers of the second part before it draws one, so chance can't hide a bad one.
    row.GenLevelWinBonus(anything);
    // SpinStrategy throws when it names no wheel, so at least one is looked up here.
    for (const auto& [wheel, turns] : row.SpinStrategy()) check.ExpectRow("spinStrategy", table.spin, wheel);
    // DiamondsOfATurn divides the jackpot by this number.
    check.Expect(row.SpinJackpotRange().first >= 1, "spinJackpotRange: a number of turns is expected");
    check.ExpectRows("piggyBankList", table.piggybank, row.piggyBankList);
    check.ExpectRows("rvshopList", table.rvshoplist, row.rvshopList);
    // 0 means that there is no thank-you, so only other numbers need a row.
    if (row.interstitialADReward)
        check.ExpectRow("interstitialADReward", table.bonus, row.interstitialADReward);
    for (const int balloon : row.ballonOpen) check.ExpectThere("ballonOpen", "balloon", balloon);
    if (!check.IsForMakers()) return;

    constexpr int shortest = 3600;
    // The pause, at least an hour, matters only where videos bring turns: spinCounts 3 with spinCD
    // 600 is reported, spinCounts 0 passes with whatever spinCD.
    check.Expect(row.spinCounts < 1 || row.spinCD >= shortest, "spinCD: turns for videos have no limit");
    check.Expect(!row.levelwinRewardList.empty(), "levelwinRewardList: the box after a win would be empty");
    // The bonus that is certain and those that are drawn need rows alike: "5#7,8" looks up 5, 7
    // and 8.
    for (const std::string& part : ReadParts(row.levelwinRewardList, '#'))
        check.ExpectRows("levelwinRewardList", table.bonus, ReadNumbers(part));
}

// Reads the three texts first, so that an unreadable fixedResult is noticed for everybody, though
// what it says is judged for makers only.
void CheckWheel(TableCheck& check, const SpinDataJson& row, const AdTable& table) {
    const std::vector<int> prizes = row.Rewards(),
                           arranged = ReadColumn("fixedResult", row.fixedResult, ReadNumbers, ',');
    const std::vector<double> chances = row.Chances();
    // The return keeps the lines below within bounds: they use prizes[0] and step prizes.size()
    // chances ahead. More chances than prizes are allowed.
    if (!check.Expect(!prizes.empty() && prizes.size() <= SpinDataJson::MostFields,
                      "rewardPool: a wheel has one to six fields") ||
        !check.Expect(chances.size() >= prizes.size(), "rewardProb: each field needs a chance"))
        return;
    check.ExpectRows("rewardPool", table.spinreward, prizes);
    // Only chances that belong to a field count: two prizes with "0,0,3" have the sum 0 and are
    // reported. ReadChance lets no negative number through, so a sum of 0 means that each of them
    // is 0.
    check.Expect(std::accumulate(chances.begin(), chances.begin() + std::ptrdiff_t(prizes.size()), 0.0) > 0,
                 "rewardProb: it would never stop");
    if (row.finishJumpSpin > 0) check.ExpectRow("finishJumpSpin", table.spin, row.finishJumpSpin);
    if (!check.IsForMakers()) return;

    // fixedResult holds numbers of prizes, not of fields. GetFixReward looks each of them up in
    // rewardPool and answers -1 for one that isn't there.
    for (const int id : arranged)
        check.Expect(std::ranges::count(prizes, id) && id != prizes[0],
                     "fixedResult: {} is no field, or the first one: no arranged turn would come any more",
                     id);
    // Null when the jackpot has no row. That was reported with rewardPool above, so the next test
    // lets it pass.
    const SpinRewardDataJson* jackpot = FindRow(table.spinreward, prizes[0]);
    check.Expect(row.finishJumpSpin <= 0 || !jackpot || jackpot->Own().type == SpinRewardType::FullTile,
                 "rewardPool: who is led on from here wins a whole set of tiles first");
}

// One lambda tests both the prize and what takes its place, so the two keep the same rules and
// differ only in the column that is named.
void CheckPrize(TableCheck& check, const SpinRewardDataJson& row) {
    const auto expect = [&](const char* column, const SpinRewardDataJson::Prize& prize) {
        check.Expect(prize.id >= 1 && prize.num >= 1, "{}: it gives nothing", column);
        // Both kinds of tile prizes, whole sets and single tiles, name a set of tiles by their
        // number; only resources are looked up elsewhere.
        check.ExpectThere(column, prize.type == SpinRewardType::Resource ? "resource" : "set of tiles",
                          prize.id);
        check.ExpectThere(column, "sprite", prize.atlas + "/" + prize.icon);
    };
    expect("reward_id", row.Own());
    // 0 in fallback_reward means that nothing takes the prize's place. That suits a resource,
    // which can be won again and again, but not tiles, which a player may have already.
    if (row.fallback_reward != 0)
        expect("fallback_reward", row.Fallback());
    else
        check.ExpectOfMakers(row.Own().type == SpinRewardType::Resource,
                             "fallback_reward: who has all of these tiles would pay for nothing");
}

// The larger of the prize and its fallback, not their sum, since a turn brings one or the other.
// Prizes that aren't diamonds count as 0, and so does a missing row.
double DiamondsOf(const SpinRewardDataJson* prize) {
    const auto diamonds = [](const SpinRewardDataJson::Prize& won) {
        return won.type == SpinRewardType::Resource && won.id == diamond ? double(won.num) : 0;
    };
    return prize ? std::max(diamonds(prize->Own()), diamonds(prize->Fallback())) : 0;
}

// What a turn brings on the average to whoever has all tiles already.
double DiamondsOfATurn(const AdTable& table, const SpinDataJson& wheel, int turnsToJackpot) {
    const std::vector<int> prizes = wheel.Rewards();
    const std::vector<double> chances = wheel.Chances();
    double all = 0, won = 0;
    // The shorter list sets the end, because this also runs for wheels whose lists CheckWheel has
    // found to differ in length.
    for (std::size_t field = 0; field < std::min(prizes.size(), chances.size()); ++field) {
        all += chances[field];
        won += chances[field] * DiamondsOf(FindRow(table.spinreward, prizes[field]));
    }
    // The jackpot is the first field. It counts among the chances above and once more here, since
    // it also comes after a number of turns whatever the chances say.
    const double jackpot = prizes.empty() ? 0 : DiamondsOf(FindRow(table.spinreward, prizes[0]));
    // With chances 1 and 3, prizes of 300 and 20 diamonds and a jackpot after 15 turns, it is (300
    // + 60) / 4 + 300 / 15 = 110. Both lower bounds prevent a division by zero.
    return won / std::max(all, 1e-9) + jackpot / std::max(turnsToJackpot, 1);
}

void CheckBank(TableCheck& check, const PiggyBankDataJson& row) {
    // What opens the bank depends on its type: a product for Bought, a number of videos for
    // anything else. AdTable::Check limits type to these two.
    check.Expect((row.type == PiggyBankDataJson::Bought ? int(row.iapID) : row.watchTimes) >= 1,
                 "iapID, watchTimes: it opens by itself");
    // Equal numbers are fine: such a bank can be opened only when it is full.
    check.Expect(row.gem2nd >= row.gem1st, "gem1st, gem2nd: it never has enough");
}

// Several trains may be open at once: open_day parts them.
void CheckTrain(TableCheck& check, const LevelTrainDataJson& row, const AdTable& table) {
    check.Expect(ReadColumn("start_date", row.start_date, TableDate::Read).year != 0 &&
                     ReadColumn("end_date", row.end_date, TableDate::Read).year != 0,
                 "start_date, end_date: a year is missing");
    const auto presents = row.Presents();
    // More than fourteen presents pass, fewer don't.
    check.Expect(presents.size() >= LevelTrainDataJson::Days, "bonus: a present for each day is expected");
    for (const auto& present : presents) {
        check.ExpectThere("bonus", "present", present.resource);
        // An empty sprite stands for the resource's own picture, so there is nothing to look up.
        if (!present.sprite.empty()) check.ExpectThere("bonus", "sprite", "UICommonAtlas/" + present.sprite);
        // Playing a day again must cost more than its present returns: at a price of 60, a present
        // of 60 diamonds is reported and one of 59 isn't. Without paid repeats the price doesn't
        // matter.
        check.Expect(row.pay_refresh_limit < 1 || present.resource != diamond ||
                         present.amount < row.pay_refresh_price,
                     "pay_refresh_price: a present gives it back");
    }
    for (const auto& chest : row.Chests()) check.ExpectRows("chests", table.bonus, chest.bonuses);
    check.ExpectOfMakers(row.pay_refresh_limit < 1 || row.pay_refresh_price > 0,
                         "pay_refresh_price: other levels would cost nothing");
    // The key is the way and a level on it. A level_group of 3 asks for "3/14", the last day's
    // level, while the ways for repeated days are asked for their first level only, such as "5/1".
    const auto expectLevels = [&](const char* column, int way, int levels) {
        check.ExpectThere(column, "level of a way", fmt::format("{}/{}", way, levels));
    };
    expectLevels("level_group", row.level_group, LevelTrainDataJson::Days);
    expectLevels("level_group_odd", row.level_group_odd, 1);
    expectLevels("level_group_even", row.level_group_even, 1);
}

// The market has six places.
bool IsWhole(const std::vector<int>& market, const AdTable& table) {
    // A set, so that a place named twice counts once: six numbers of which two share a pos make
    // five places, and the market isn't whole. The count relies on CheckShops keeping pos between
    // 0 and End - 1.
    std::set<int> places;
    for (const int id : market)
        if (const auto* place = FindRow(table.rvmarketposition, id)) places.insert(place->pos);
    return places.size() == std::size_t(RVMarketPos::End);
}

// Groups without the market may leave its lists empty, and a missing packGroupOpen names no offers
// to look up.
void CheckGroup(TableCheck& check, const ControlDataJson& row, const AdTable& table) {
    check.Expect(
        !row.UseRVMarket() || (IsWhole(row.rvmarket_free, table) && IsWhole(row.rvmarket_master, table)),
        "rvmarket_free, rvmarket_master: the market lacks a place");
    for (const int offer : row.packGroupOpen.value_or(std::vector<int>()))
        check.ExpectThere("packGroupOpen", "offer", offer);
}

}  // namespace

// Whoever comes from anywhere, and pays whatever, has his rows.
void AdTable::CheckPlayers(TableCheck& check) {
    // These two groups are asked for even if control doesn't mention them; the loop adds those
    // that it does.
    std::set<int> groups{200, 700};
    for (const ControlDataJson& row : control) groups.insert(row.platform);
    for (const int group : groups) {
        // Only the two fixed groups can fail here, as the others were taken from control itself.
        check.Expect(FindRow(control, &ControlDataJson::platform, group),
                     "control: platform: group {} has no row, and everybody is in it", group);
        for (const int player : {101, 201, 301, 302, 303, 304, 401}) {
            const auto isHis = [&](const AdCommonDataJson& row) {
                return row.platform == group && row.userGroup == player;
            };
            check.Expect(std::ranges::any_of(common, isHis),
                         "common: platform, userGroup: group {} has no row for players {}", group, player);
            // The places with a row for this pair of group and kind are gathered first, because
            // the row that covers a place may stand behind one that doesn't.
            std::set<std::string> his;
            for (const RvAdDataJson& row : rvad)
                if (std::ranges::count(row.platformGroup, group) && std::ranges::count(row.userGroup, player))
                    his.insert(row.placeId);
            // A place that appears anywhere in rvad needs a row for each pair: if its only row is
            // for group 200 and players 101, it is reported for players 201 of that group.
            check.Rows(rvad, [&](const RvAdDataJson& row) {
                check.Expect(his.contains(row.placeId),
                             "platformGroup, userGroup: players {} of group {} would have no limits", player,
                             group);
            });
        }
    }
}

void AdTable::Check(TableCheck& check) {
    check.NeedsWithin(common, {{"rvshopOpenType", 1, 1, "nothing would open it"}});
    check.Within(
        common, {Limits::Wins("adSettingLevel"), Limits::Pause("adOpenTime"), Limits::Pause("adsMinInterval"),
                 Limits::Wins("rvshopParameter"), Limits::Pause("rvshopCD"), Limits::Pause("balloonInterval"),
                 Limits::Pause("spinCD")});
    check.Rows(common, [&](const AdCommonDataJson& row) { CheckPlayer(check, row, *this); });
    check.Within(rvad, {Limits::Pause("showInterval"), Limits::Amount("limitPerDay")});
    check.Rows(rvad, [&](const RvAdDataJson& row) {
        // 0 means that the video brings nothing, which is allowed except at the places whose
        // windows promise something.
        if (row.bonus) check.ExpectRow("bonus", bonus, row.bonus);
        check.ExpectOfMakers(row.bonus || !std::ranges::count(placesWithBonus, row.placeId),
                             "bonus: he would watch a video for nothing");
    });
    check.Within(bonus, {Limits::Present("num")});

    // The same numbers as in SpinRewardType, to which Own() and Fallback() cast these columns
    // without a test.
    check.NeedsWithin(spinreward, {{"reward_type", 0, 2, "there is no such kind of prize"},
                                   {"fallback_type", 0, 2, "there is no such kind of prize"}});
    check.Rows(spinreward, [&](const SpinRewardDataJson& row) { CheckPrize(check, row); });
    check.Rows(spin, [&](const SpinDataJson& row) { CheckWheel(check, row, *this); });
    // A player who has everything is led from wheel to wheel, and has to arrive.
    check.LeadOn(spin, "finishJumpSpin", &SpinDataJson::finishJumpSpin);
    // CheckBank takes whatever isn't Bought for a bank with videos, so other types have to be
    // caught here.
    check.NeedsWithin(piggybank, {{"type", 1, 2, "a bank is bought, or opened by videos"},
                                  {"gem1st", 1, 1e6, "it would never have enough"},
                                  {"levelGem", 1, 1e6, "it would stay empty"}});
    check.Rows(piggybank, [&](const PiggyBankDataJson& row) { CheckBank(check, row); });

    constexpr const char* isOver = "coupons of a card that he has paid for would be over at once";
    // Coupons last from an hour to sixty days, in seconds. Spin_Popup_CD is in hours, so its limit
    // of 60 * 24 is sixty days too.
    check.Within(global, {{"Spin_Once_Diamond", 1, 1000, "turns would be free"},
                          {"RVMasterCardCount", 1, 100, "one video would bring the card"},
                          {"ShopCouponTime_7", 3600, 60 * 86400, isOver},
                          {"ShopCouponTime_30", 3600, 60 * 86400, isOver},
                          {"ShopCouponTime_RV", 3600, 60 * 86400, isOver},
                          {"Spin_Popup_CD", 0, 60 * 24, "hours: it would never come back"},
                          Limits::Amount("ShopCouponCount_7"),
                          Limits::Amount("ShopCouponCount_30"),
                          Limits::Amount("ShopCouponCount_RV"),
                          Limits::Amount("DailyBonusAddByMasterCard"),
                          Limits::Amount("DailyBonusAddBubbleByMasterCard"),
                          Limits::Amount("LevelCoinAddByMasterCard"),
                          Limits::Amount("LevelCoinAddCountPerDay"),
                          Limits::Wins("Daily_Bonus_Level"),
                          Limits::Wins("Spin_Open_Level"),
                          Limits::Wins("PiggyBank_Unlock_Level"),
                          Limits::Wins("Levelwin_RVreward_level"),
                          Limits::Wins("Levelwin_RVreward_RV"),
                          Limits::Wins("Levelwin_RVreward_GiveUp"),
                          Limits::Pause("ShopCouponExpireTipCDAtLobby"),
                          Limits::Pause("MasterCardExpireTipCD"),
                          Limits::Pause("PiggyBank_BackHome_CD"),
                          Limits::Pause("PiggyBank_InGame_CD")});
    // Both texts are read only for what they may throw. An empty Campaign_Group_Time is allowed
    // and has to be skipped.
    check.Rows(global, [&](const AdGlobalDataJson& row) {
        row.PiggyBankHours();
        if (!row.Campaign_Group_Time.empty())
            ReadColumn("Campaign_Group_Time", row.Campaign_Group_Time, TableDate::Read);
    });
    check.Within(control, {Limits::Wins("rvmarket_open_level"), Limits::Pause("rvmarket_popup_interval")});
    if (check.IsForMakers())
        check.Rows(control, [&](const ControlDataJson& row) { CheckGroup(check, row, *this); });
    CheckShops(check);
    check.NeedsWithin(leveltrain, {{"level_per_day", 1, 1, "a day has one level"}});
    check.Within(leveltrain, {Limits::Wins("open_level"), {"open_day", 0, 1000, "it would never set out"}});
    check.Rows(leveltrain, [&](const LevelTrainDataJson& row) { CheckTrain(check, row, *this); });

    // Other rows name these by id, so a number may occur only once. The lists below have keys of
    // their own: a group, a server's number, a country, an event.
    check.OneOfEach(bonus, spinreward, spin, piggybank, leveltrain);
    check.OneOfEach(control, &ControlDataJson::platform);
    check.OneOfEach(serverusergroup, &ServerUserGroupDataJson::userGroup);
    check.OneOfEach(initplatformgroup, &InitPlatformGroupJson::country);
    check.OneOfEach(activitycontrol, &ActivityControlDataJson::activity);
    // 0 and End itself are no events, so both ends are left out.
    check.Within(activitycontrol, {{"activity", 1, int(ActivityType::End) - 1, "there is no such event"},
                                   {"last_time", 0, 365, "it would be over before it begins"},
                                   Limits::Wins("open_level")});
    // What windows ask an event answers for itself, so there is one at a time.
    ExpectSeasons(check, activitycontrol, "open_time, end_time", &ActivityControlDataJson::open_time,
                  &ActivityControlDataJson::end_time);
    check.Rows(mailclaimreward, [&](const MailClaimRewardDataJson& row) {
        check.ExpectOfMakers(!row.mail_id.empty(), "mail_id: nobody would be thanked");
    });
    if (!check.IsForMakers()) return;

    CheckPlayers(check);
    // Diamonds can't be made at the wheel.
    const int price = global.empty() ? 0 : global.front().Spin_Once_Diamond;
    // Each kind of player is paired with each wheel, even one that his spinStrategy doesn't name.
    for (const AdCommonDataJson& player : common)
        check.Rows(spin, [&](const SpinDataJson& wheel) {
            // At a price of 25 the limit is 12.5, as 2.0 keeps the half. Without a row in global
            // the price is 0, and only wheels without diamonds pass.
            check.Expect(DiamondsOfATurn(*this, wheel, player.SpinJackpotRange().first) <= price / 2.0,
                         "rewardPool: a turn gives back more than half of its price");
        });
}
