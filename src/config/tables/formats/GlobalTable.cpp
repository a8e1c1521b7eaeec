/*
 * States what the main table must fulfil, from the limits of single values to the texts and props
 * that other parts expect. GlobalTable::Check goes through the sections in turn, and some demands
 * are put only to those who make tables. SensibleValues serves twice: here for the table's own
 * row, and in GlobalDataModule for the values of a group.
 */
#include "config/tables/formats/GlobalTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/ResourceId.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::GlobalDataConfigPath, GlobalTable);

// What those who make tables should know besides.
void CheckContent(TableCheck& check, const GlobalDataJson& row) {
    check.Expect(check.ThereIs("first piece for coins", row.InitCoin),
                 "InitCoin: no first piece of furniture costs so little, and only playing earns coins");
    // The texts are numbered by position, not by day: "1,3,7" is three days, so Noti_Text_1 to
    // Noti_Text_3 are expected.
    const std::size_t days = ReadColumn("notification_days", row.notification_days, ReadNumbers, ',').size();
    for (int day = 1; day <= int(days); ++day)
        check.ExpectThere("notification_days", "text", "Noti_Text_" + std::to_string(day));
    // The time matters only where there are days; without them it isn't read at all.
    if (days) ReadColumn("notification_time", row.notification_time, ReadTime);
    ReadColumn("TaskRefreshTime", row.TaskRefreshTime, ReadTime);
}

}  // namespace

const std::vector<Limits>& GlobalDataJson::SensibleValues() {
    constexpr const char *isSlow = "each level would keep him waiting",
                         *isNothing = "energy would never come back";
    // Each entry has a column, its smallest and largest value, and what would happen outside them.
    // The names must be spelled as in FIELDS, oddities included. LikeUsNotShowTime counts minutes,
    // so 60 * 1440 is 60 days. The list is built at the first call and lasts for the whole run, so
    // a reference to it stays good.
    static const std::vector<Limits> limits = {
        {"MoveSpeed", 50, 400, "tiles would never arrive"},
        {"AlignSpeed", 5, 60, "tiles would never close up"},
        {"ItemCDTime", 0, 3000, "the next prop would be refused"},
        {"ItemScaleTo", 0.5, 2, "a touched tile would look wrong"},
        {"ItemScaleDuration", 0, 0.5, isSlow},
        {"HideScaleTo", 0, 2, "vanishing tiles would look wrong"},
        {"HideScaleDuration", 0, 0.5, isSlow},
        {"HideScaleToOneTime", 0, 0.5, isSlow},
        {"HideScaleToZeroTime", 0, 0.5, isSlow},
        {"LayerAppearDuration", 0.1, 2, isSlow},
        {"LayerAppearDelay", 0, 0.5, isSlow},
        {"InGameHint1Time", 1, 120, "hints would come all the time, or never"},
        {"MaxUserEnergy", 1, 100, "nobody could play"},
        {"EnergyRefillTime", 1, 86400, isNothing},
        {"EnergyRefillAmount", 1, 100, isNothing},
        {"Max_Level_Limit", 1, 1e6, "only the last levels would come"},
        {"Level_Coin", 1, 1e6, "nobody could furnish anything"},
        {"Tile_To_Gem", 1, 100, "tiles that he has already would be worth nothing"},
        Limits::Amount("EnergyGemPrice"),
        Limits::Amount("ReviveCost"),
        Limits::Amount("LikeUsBonusDiamond"),
        Limits::Amount("InviteRewardDiamond"),
        Limits::Amount("InitCoin"),
        Limits::Amount("InitDiamond"),
        Limits::Wins("RateUSLevelId"),
        Limits::Wins("AnouncementUnlockLevel"),
        Limits::Wins("LikeUsUnlockLevel"),
        Limits::Wins("InviteRewardLevel"),
        Limits::Wins("Prop_Remove_Triger_Start"),
        Limits::Wins("Download_Room_Level"),
        {"LikeUsNotShowTime", 0, 60 * 1440, "it would never come back"},
        Limits::Pause("Prop_Remove_Triger_CD"),
        Limits::Pause("SeverActivityDataFetchCD")};
    return limits;
}

void GlobalTable::Check(TableCheck& check) {
    check.Within(global, GlobalDataJson::SensibleValues());
    check.Rows(global, [&](const GlobalDataJson& row) {
        // "101,10;201,500" is cut at the semicolon, and "101,10" and "201,500" are checked one by
        // one.
        for (const std::string& reward : ReadParts(row.link_fb_reward, ';'))
            ExpectPresents(check, "link_fb_reward", reward);
        for (const std::string& reward : ReadParts(row.link_apple_reward, ';'))
            ExpectPresents(check, "link_apple_reward", reward);
        if (check.IsForMakers()) CheckContent(check, row);
    });
    // MainDataConfigManager takes the first row without looking whether there is one.
    check.NeedsRows(global, "global");
    check.Needs(resource, "resource");
    check.Needs(boosts, "boosts");
    // Needs has dealt with a missing section already; this test keeps an empty optional from being
    // opened.
    if (resource) {
        // Resource 101 needs the texts UI_boost_name_101 and UI_boost_desc_101.
        check.Rows(*resource, [&](const ResourceDataJson& row) {
            for (const std::string text : {"UI_boost_name_", "UI_boost_desc_"})
                check.ExpectThere("id", "text", text + std::to_string(row.id));
        });
        // Of several rows with one id the last stays, so a lookup by id has a single answer.
        check.OneOfEach(*resource, &ResourceDataJson::id, TableCheck::Stays::Last);
    }
    if (boosts) {
        check.Within(*boosts, {{"buyCount", 1, 100, "it couldn't be had"},
                               Limits::Amount("costAmount"),
                               Limits::Amount("initAmount"),
                               Limits::Wins("unlockLevel")});
        check.OneOfEach(*boosts, &BoostDataJson::id, TableCheck::Stays::Last);
        // Both ends belong to the range, and each number between them is taken for a prop. A
        // ResourceId put in between needs a row in boosts too.
        constexpr int first = int(ResourceId::RESOURCE_ITEM_BACK_ID),
                      last = int(ResourceId::RESOURCE_ITEM_REVIVE_ID);
        for (int prop = first; prop <= last; ++prop)
            check.ExpectOfMakers(FindRow(*boosts, prop), "boosts: prop {} is missing: a dead button", prop);
    }
    // Type 1 needs a time above 0. Type 2 goes by the energy, so its timeInSecond may be 0; other
    // types are reported.
    check.Rows(pushnotification, [&](const NotificationConfig& row) {
        check.ExpectOfMakers((row.type == 1 && row.timeInSecond > 0) || row.type == 2,
                             "type, timeInSecond: it would never come");
    });
    check.OneOfEach(pushnotification);
}
