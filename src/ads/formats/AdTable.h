#pragma once

#include <string>
#include <vector>

#include "engine/data/Fields.h"

class TableCheck;

// A reward that other tables name by its number.
struct BonusConfig {
    int id = 0;
    int rewardid = 0;  // The resource.
    int num = 0;
    FIELDS(BonusConfig, id, rewardid, num)
};

// A train: one level on each of fourteen days, with a present each, and chests on the way.
struct LevelTrainDataJson {
    static constexpr int Days = 14;

    int id = 0;
    std::string start_date, end_date;  // It can set out between these.
    int level_group = 0;               // Its levels, among "simple_levels".
    // Other levels for days that are played once more: for the first, the third and so on, and for the rest.
    int level_group_odd = 0, level_group_even = 0;
    int level_per_day = 1;
    std::string bonus;  // "201,60,#3,1,icon_gift": resource, amount and sprite of each day's present.
    int pay_refresh_limit = 0, ad_refresh_limit = 0;  // How often a day can be played once more,
    int pay_refresh_price = 0;                        // and for how many diamonds.
    int open_level = 0, open_day = 0;                 // So many wins, and so many days after the first.
    std::string chests;             // "4#11|8#12,13": so many days, and the numbers of the bonuses.
    std::vector<int> popup_counts;  // It comes up by itself after so many wins in a row.
    FIELDS(LevelTrainDataJson, id, start_date, end_date, level_group, level_group_odd, level_group_even,
           level_per_day, bonus, pay_refresh_limit, ad_refresh_limit, pay_refresh_price, open_level, open_day,
           chests, popup_counts)

    struct Present {
        int resource = 0, amount = 0;
        std::string sprite;  // Empty: the resource's own.
    };
    struct Chest {
        int days = 0;
        std::vector<int> bonuses;
    };
    // These throw std::invalid_argument, with the column, for a text that isn't as it should be.
    std::vector<Present> Presents() const;
    std::vector<Chest> Chests() const;
};

// "Configs/Home/addata": rewards, and what runs beside the way through the levels.
struct AdTable {
    std::vector<BonusConfig> bonus;
    std::vector<LevelTrainDataJson> leveltrain;
    FIELDS(AdTable, bonus, leveltrain)

    void Check(TableCheck& check);
};
