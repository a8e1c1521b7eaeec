#pragma once

#include <string>
#include <vector>

#include "config/tables/formats/PackName.h"
#include "engine/data/Fields.h"
#include "engine/objects/Geometry.h"
#include "util/DateTime.h"

class TableCheck;

// A season's track of rewards, which is called a pass.
struct BattlePassControlDataJson {
    int id = 0;                                      // From 1 on.
    std::string start_date, end_date;                // By the player's own clock; "12-1" returns every year.
    int open_level = 0;                              // It begins after so many won levels.
    ProductNumber purchase_item;                     // It opens its golden side.
    std::string ui_time_color;                       // Of its countdown: "7A4A12".
    OrNone<WindowName> preview_ui;                   // The window that shows what is to be won,
    OrNone<PackName<"atlas">> preload_atlas;         // and the atlas that it needs.
    int last_reward_free = 0, last_reward_paid = 0;  // After the last level every
    int last_reward_exp = 0;                         // so many points bring one of these bonuses; 0 for none.
    std::vector<int> exp_source;                     // What brings points, among "battle_pass_exp".
    FIELDS(BattlePassControlDataJson, id, start_date, end_date, open_level, purchase_item, ui_time_color,
           preview_ui, preload_atlas, last_reward_free, last_reward_paid, last_reward_exp, exp_source)

    bool HasFinalRecycleReward() const { return last_reward_free >= 1 || last_reward_paid >= 1; }

    // What stands in the texts above, once the table has been read.
    DateTime OpenTime, EndTime;
    Colour CountDownColor;
};

// One reward.
struct BattlePassBonusDataJson {
    int id = 0;
    PackNumber<"present"> rewardid;
    int num = 0;
    OrNone<CommonSprite> icon_res;  // None: the resource's own.
    FIELDS(BattlePassBonusDataJson, id, rewardid, num, icon_res)
};

// A level of a pass, and what each side has there.
struct BattlePassDataJson {
    static constexpr int MostGolden = 3;  // Rewards of its golden side.

    int battle_pass_id = 0, level = 0;
    std::vector<int> free_bonus, pay_bonus;
    int exp_require = 0;  // Points from the level before to this one.
    FIELDS(BattlePassDataJson, battle_pass_id, level, free_bonus, pay_bonus, exp_require)
};

enum class BattlePassExpType { LevelWin = 1, Cost100Coin = 2, EasterEggSmash = 3 };

// How many points something brings.
struct BattlePassExpDataJson {
    int id = 0;
    int type = 0;  // A BattlePassExpType.
    int exp = 0;
    FIELDS(BattlePassExpDataJson, id, type, exp)
};

struct BattlePassGlobalDataJson {
    int PopUpInterval = 0;  // Seconds between two times that the window comes up by itself.
    FIELDS(BattlePassGlobalDataJson, PopUpInterval)
};

// "Configs/Home/battlepass"
struct BattlePassTable {
    std::vector<BattlePassControlDataJson> battle_pass_control;
    std::vector<BattlePassBonusDataJson> bonus;
    std::vector<BattlePassDataJson> battle_pass;
    std::vector<BattlePassExpDataJson> battle_pass_exp;
    std::vector<BattlePassGlobalDataJson> global;  // The first row counts.
    FIELDS(BattlePassTable, battle_pass_control, bonus, battle_pass, battle_pass_exp, global)

    void Check(TableCheck& check);
};
