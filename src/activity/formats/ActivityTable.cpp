/*
 * Checks the rules of the events, row by row, against each other and against the rooms, levels,
 * sprites and windows they name, and turns some of their columns into values for use.
 * ActivityTable::Check leads: first the bonuses, then what the gift shops have in common, then
 * what is peculiar to each event. The helpers before it take one row each and report to the same
 * `check`; those that follow a bonus number get the whole table as well, because the bonuses are
 * in a section of their own.
 */
#include "activity/formats/ActivityTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "activity/formats/EventGoods.h"
#include "config/tables/formats/TableReader.h"
#include "storage/resources/Reward.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::ActivityDataConfigPath, ActivityTable);

void CheckBeach(TableCheck& check, const SummerBeachConfig& row) {
    // One key asks for the group and the number of its levels together: with 20 groups of 3
    // levels, group 7 is looked up as "7/60".
    constexpr int levels = SummerBeachConfig::Groups * SummerBeachConfig::LevelsPerGroup;
    check.ExpectThere("levelGroup", "level of a group", fmt::format("{}/{}", row.levelGroup, levels));
    ExpectPresents(check, "levelPassRewards", row.levelPassRewards);
}

// Each thing has a label of its own on its card of the gift shop.
void CheckLabels(TableCheck& check, const char* column, const EventGoods& goods, int card,
                 const std::vector<int>& bonuses, const ActivityTable& table) {
    // The paths already given to a bonus of this card. A second bonus with the same resource finds
    // the same label, its insert fails, and it is reported.
    std::set<std::string> taken;
    for (const int id : bonuses) {
        // A number without a row is passed over here, since CheckGifts has already asked for it
        // with ExpectRows.
        const ActivityBonusJson* bonus = FindRow(table.bonus, id);
        if (!bonus) continue;
        const auto label =
            std::ranges::find(goods.labels, ResourceId(bonus->rewardid), &EventGoods::Label::goods);
        // The order matters. An effect's rewardid may happen to equal the number of a resource, so
        // effects drop out first; then the label must exist before its path is read; and only then
        // is it marked as taken.
        const bool hasLabel =
            !bonus->IsEffect() && label != goods.labels.end() && taken.insert(label->path).second;
        // `hasLabel` has to come first: without a label, `label->path` would read past the end of
        // the list.
        check.Expect(hasLabel && check.ThereIs("node", fmt::format("{}:{}/{}", goods.giftWindow,
                                                                   EventGoods::Card(card), label->path)),
                     "{}: no label of the card says how much bonus {} is", column, id);
    }
}

// What the gift shops of all events have in common.
void CheckGifts(TableCheck& check, const RoomEventConfig& row, ActivityType event,
                const ActivityTable& table) {
    // The three cards in one form, so that one loop can check them; their order gives the index
    // for EventGoods::Card. The left one has a single number, and 0 becomes an empty list, so that
    // no row 0 is looked for.
    const struct {
        const char* column;
        std::vector<int> bonuses;
        bool isPaid;
    } cards[] = {{"giftLeftBonus", row.giftLeftBonus ? std::vector{row.giftLeftBonus} : std::vector<int>(),
                  row.giftLeftIAPID || row.giftLeftCoinCount || row.giftLeftDiamondCount},
                 {"giftCenterBonus", row.giftCenterBonus,
                  row.giftCenterIAPID || row.giftCenterCoinCount || row.giftCenterDiamondCount},
                 {"giftRightBonus", row.giftRightBonus, row.giftRightRVCount > 0}};
    for (int card = 0; card < 3; ++card) {
        const auto& [column, bonuses, isPaid] = cards[card];
        check.ExpectRows(column, table.bonus, bonuses);
        // A card with neither price nor goods passes, and so do goods without a price. Two videos
        // for an empty giftRightBonus don't.
        check.ExpectOfMakers(!isPaid || !bonuses.empty(), "{}: he would pay for nothing", column);
        if (check.IsForMakers()) CheckLabels(check, column, EventGoods::Of(event), card, bonuses, table);
    }
    // The range in ActivityTable::Check admits 0, which suits a shop without this offer; with
    // goods on the card, at least 1 is needed.
    check.ExpectOfMakers(row.giftCenterBonus.empty() || row.giftCenterBuyCount > 0,
                         "giftCenterBuyCount: its countdown would never end");
    check.ExpectThere("roomID", "room", row.roomID);
    // Its places may be paid in what it brings.
    check.ThereIs("currency", fmt::format("{} for room {}", int(EventGoods::Of(event).currency), row.roomID));
}

// Room and place form one key, such as "902/4990201", so a place is asked for in its own room.
void ExpectPlaces(TableCheck& check, const char* column, int room, const std::vector<int>& places) {
    for (const int place : places)
        check.ExpectThere(column, "place to win", fmt::format("{}/{}", room, place));
}

// Each place has its bonus, and there are enough others to fill the reels.
void CheckThanksgiving(TableCheck& check, const ThanksGiving2021Config& row, const ActivityTable& table) {
    // The two lists belong together by position, so eight places with seven fallbacks fail, and so
    // does an empty pair.
    check.Expect(!row.rewardNodes.empty() && row.rewardNodes.size() == row.nodesFallback.size(),
                 "nodesFallback: one for each of rewardNodes is expected");
    // The set drops repeated numbers: 1, 2, 3, 4, 4 are five entries but only four different
    // bonuses, and fail.
    check.Expect(std::set(row.lastBonuses.begin(), row.lastBonuses.end()).size() >=
                     ThanksGiving2021Config::FewestFields,
                 "lastBonuses: five different ones are expected");
    check.Expect(row.progress1Count >= 1 && row.progress1Count < row.progress2Count,
                 "progress1Count, progress2Count: they have to rise");
    ExpectPlaces(check, "rewardNodes", row.roomID, row.rewardNodes);
    check.ExpectRow("leastBonus", table.bonus, row.leastBonus);
    check.ExpectRow("normalProgressBonus", table.bonus, row.normalProgressBonus);
    check.ExpectRow("fullProgressBonus1", table.bonus, row.fullProgressBonus1);
    check.ExpectRow("fullProgressBonus2", table.bonus, row.fullProgressBonus2);
    check.ExpectRows("nodesFallback", table.bonus, row.nodesFallback);
    check.ExpectRows("lastBonuses", table.bonus, row.lastBonuses);
    // The first two are added because either is enough: a base of 0 still leads to a hit if the
    // chance grows with each miss. The share of furniture has to be above 0 by itself, since
    // without it no hit is a place.
    check.ExpectOfMakers(
        row.baseHitProb + row.baseHitAccProb > 0 && row.hitProbFurniture > 0,
        "baseHitProb, baseHitAccProb, hitProbFurniture: furniture would come only at the end");
}

// Places and effects are found once. Something else must always be there, or there would be an empty egg.
void CheckEaster(TableCheck& check, const Easter2022Config& row, const ActivityTable& table) {
    ExpectPlaces(check, "rewardNodes", row.roomID, row.rewardNodes);
    bool hasResource = false;
    for (const auto& [id, count] : row.Bonuses()) {
        const ActivityBonusJson* bonus = check.ExpectRow("rewardBonus", table.bonus, id);
        // A missing row gives null, which counts as no resource. An entry with the count 0 doesn't
        // help either: "1#30,2#0" fails if 1 is an effect, even when 2 is a resource.
        hasResource |= bonus && !bonus->IsEffect() && count > 0;
    }
    check.Expect(hasResource, "rewardBonus: a resource is expected");
}

// Each place needs levels of its own, and each has to be in the list.
void CheckChristmas(TableCheck& check, const Christmas2021Config& row) {
    // Gathers the places of all three columns, repeated ones included, for the comparisons below;
    // these have to wait until the last `add` has run.
    std::vector<int> won;
    const auto add = [&](const char* column, const std::string& text, int levels) {
        const std::vector<int> places = ReadColumn(column, text, ReadNumbers, ',');
        // The key is made of the levels for each place and the number of places: five places with
        // two levels ask for "2/5". An empty column asks for nothing.
        if (!places.empty())
            check.ExpectThere(column, "row of levels", fmt::format("{}/{}", levels, places.size()));
        ExpectPlaces(check, column, row.roomID, places);
        won.insert(won.end(), places.begin(), places.end());
    };
    add("NodesWithOneLevel", row.NodesWithOneLevel, 1);
    add("NodesWithTwoLevels", row.NodesWithTwoLevels, 2);
    add("NodesWithThreeLevels", row.NodesWithThreeLevels, 3);
    // Order is free, but each place must occur equally often on both sides: "3,1,2" fits the
    // places 1, 2 and 3, while "1,2" and "1,1,2,3" don't.
    check.Expect(std::ranges::is_permutation(ReadColumn("NodeOrder", row.NodeOrder, ReadNumbers, ','), won),
                 "NodeOrder: the places that have levels are expected");
    check.ExpectOfMakers(std::ranges::count(won, Christmas2021Config::FirstPlace),
                         "NodesWithOneLevel: {} is missing", Christmas2021Config::FirstPlace);
    for (const int place : row.shrinkNodes)
        check.ExpectOfMakers(std::ranges::count(won, place), "shrinkNodes: {} has no levels", place);
    // A layer 0 is passed over and not looked up.
    for (const int layer : row.homeLayers)
        if (layer) check.ExpectThere("homeLayers", "sub-room", fmt::format("{}/{}", row.roomID, layer));
}

}  // namespace

std::vector<std::pair<int, int>> Easter2022Config::Bonuses() const {
    // The first sign parts the entries, the second the two numbers in each: "5#10,6#4" gives {5,
    // 10} and {6, 4}. The text is read anew at each call.
    return ReadColumn("rewardBonus", rewardBonus, ReadPairs, ',', '#');
}

ResData ActivityBonusJson::ToResData() const {
    // An effect takes only its number along, and `num` is dropped; a resource gets its amount
    // through RewardOf.
    return IsEffect() ? ResData{.id = rewardid, .kind = ResData::Kind::Effect} : RewardOf(rewardid, num);
}

void ActivityTable::Check(TableCheck& check) {
    check.NeedsWithin(bonus, {Limits::Present("num")});
    check.Rows(bonus, [&](const ActivityBonusJson& row) {
        // bonus_type decides where rewardid is looked up, as the same number can mean an effect or
        // a present.
        check.ExpectThere("rewardid", row.IsEffect() ? "effect" : "present", row.rewardid);
        // The slot machine has an atlas of its own.
        if (!row.icon_res.empty() && !check.ThereIs("sprite", "ThanksGivingAtlas/" + row.icon_res))
            check.ExpectThere("icon_res", "sprite", "UICommonAtlas/" + row.icon_res);
    });
    check.OneOfEach(bonus);

    // `section` is generic because a vector of an event's rows isn't a vector of RoomEventConfig;
    // a single row does pass as one. Another event with a room needs its own call below, or its
    // gift shop isn't checked.
    const auto checkGifts = [&](auto& section, ActivityType event) {
        check.NeedsWithin(section, {{"giftResetTime", 0, 23, "a day has no such hour"},
                                    {"giftCenterBuyCount", 0, 3, "the card has no ticket for it"},
                                    {"giftRightRVCount", 0, 3, "the card has no ticket for it"}});
        check.Rows(section, [&](const RoomEventConfig& row) { CheckGifts(check, row, event, *this); });
    };
    checkGifts(activity_thanksgiving2021, ActivityType::ThanksGiving2021);
    checkGifts(activity_christmas2021, ActivityType::Christmas2021);
    checkGifts(activity_valentine2022, ActivityType::Valentine2022);
    checkGifts(activity_easter2022, ActivityType::Easter2022);

    check.NeedsWithin(summerbeach, {{"enterWinNumber", 1, 1e6, "a lost group would cost nothing"}});
    check.Within(summerbeach, {{"extraClaimDiamondNum", 1, 1000, "he would watch a video for nothing"},
                               Limits::Pause("popupInterval")});
    check.Rows(summerbeach, [&](const SummerBeachConfig& row) { CheckBeach(check, row); });
    // Both counts start at 1 because either being 0 would stop the gain: with 3 levels for a coin
    // and 5 coins a day, the first 15 wins of a day count.
    check.NeedsWithin(activity_thanksgiving2021, {{"levelCountPerGain", 1, 1e6, "no win would count"},
                                                  {"levelGainCoinCount", 1, 1e6, "no win would count"},
                                                  {"levelGainRefreshTime", 0, 23, "a day has no such hour"}});
    check.Within(activity_thanksgiving2021,
                 {Limits::Amount("dailyBonusThanksGivingCoin"),
                  Limits::Amount("dailyBonusThanksGivingCoinMasterCard"), Limits::Amount("initPumpkinCoin")});
    check.Rows(activity_thanksgiving2021,
               [&](const ThanksGiving2021Config& row) { CheckThanksgiving(check, row, *this); });
    check.NeedsWithin(activity_easter2022, {{"eggWinLevel", 1, 1e6, "no egg would ever be smashed"},
                                            {"eggFailLevel", 1, 1e6, "no egg would ever be smashed"}});
    check.Within(activity_easter2022, {{"eggLimitPerDay", 1, 1000, "playing would bring no eggs"},
                                       Limits::Amount("dailyBonusEgg"),
                                       Limits::Amount("dailyBonusEggMasterCard")});
    check.Rows(activity_easter2022, [&](const Easter2022Config& row) { CheckEaster(check, row, *this); });
    // This shop asks for coins, and its FIELDS name neither products nor diamonds; those stay at
    // 0, so only the coin counts tell CheckGifts that a card is paid. Valentine's Day does the
    // same with diamonds.
    check.Within(activity_christmas2021,
                 {Limits::Amount("giftLeftCoinCount"), Limits::Amount("giftCenterCoinCount"),
                  Limits::Amount("initBellCount"), Limits::Amount("dailyBonusXrimasCoin"),
                  Limits::Amount("dailyBonusXrimasCoinMasterCard")});
    check.Rows(activity_christmas2021, [&](const Christmas2021Config& row) { CheckChristmas(check, row); });
    // Valentine's Day has no helper of its own: beyond these ranges, its row is checked only by
    // what the gift shops share.
    check.Within(activity_valentine2022, {{"levelFlower", 1, 1000, "playing would bring no flowers"},
                                          Limits::Amount("giftLeftDiamondCount"),
                                          Limits::Amount("giftCenterDiamondCount"),
                                          Limits::Amount("initFlowerCount"),
                                          Limits::Amount("dailyBonusFlower"),
                                          Limits::Amount("dailyBonusFlowerMasterCard"),
                                          Limits::Pause("popUpEnterInterval")});
}
