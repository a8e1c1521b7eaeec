/*
 * Checks for each resetting debug option that it changes the fields named in a table and no
 * others. Before every option the three storage records are filled through their generic parts, so
 * that there is something to clear wherever the option may reach. The whole storage is turned into
 * JSON before and after, and the paths in the difference are traced back to the names in the
 * table.
 */
#include <nlohmann/json.hpp>

#include <algorithm>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "debug/options/DebugOptions.h"
#include "deco/story/StorySubSystem.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/records/StorageTovel.h"
#include "support/Global.h"
#include "support/Saves.h"

namespace {

// Something in each field, list and map of a record.
void Fill(StorageBase& record);
// A nested record is filled part by part. Anything else is offered true, 7 and "seven" in turn
// until it takes one. What takes none of them is asked to open an item under the key "7", which is
// filled in the same way, and if it opens none, it stays as it is. This key is the 7 in paths such
// as opening_packgroup/7/show_time below.
void Fill(SavedPart& part) {
    if (auto* record = dynamic_cast<StorageBase*>(&part)) return Fill(*record);
    for (const StoredValue value : {StoredValue(true), StoredValue(std::uint64_t(7)), StoredValue("seven")})
        if (part.Read("7", value)) return;
    if (SavedPart* item = part.Open("7")) Fill(*item);
}
void Fill(StorageBase& record) {
    for (SavedPart* part = record.First(); part; part = part->Next()) Fill(*part);
}

struct Reset {
    const char* option;
    // Each name is the beginning of a path and covers all that lies below it. "/StorageMain/spin"
    // also takes in spin/spin_last_popup_time, while ClearSpinPopUpTime names that one field
    // alone.
    std::set<std::string> fields;  // What it changes, and nothing else.
};

// Written the way the paths of a JSON difference are: from the root, with a slash before each key.
const std::string main = "/StorageMain/", m3 = "/StorageM3Game/", tovel = "/StorageTovel/";

const Reset resets[] = {
    {"ResetDialog", {main + "storyData/finishedStoryTrigger", main + "storyData/finishedStoryGroup"}},
    {"ClearChapterRoomStorage", {main + "homeData"}},
    {"DelGuide", {main + "guide/finished_guide_trigger"}},
    {"ClearDailyBonus", {main + "daily_login_time"}},
    {"ClearBoostUnlockState", {m3 + "boost_item_unlock_state"}},
    {"ClearPlayedLevels", {m3}},
    {"ClearHomeChest", {m3 + "gained_deco_chest"}},
    {"ClearGainedDecos", {main + "inventoryData/chest_gain_nodes"}},
    {"ClearAllTiles",
     {main + "inventoryData/tilegroup_in_bag", main + "inventoryData/new_tile_list",
      main + "inventoryData/full_tile_list"}},
    {"ClearPackGroupRecord", {main + "shopPack/opening_packgroup", main + "shopPack/opened_packgroup"}},
    {"ClearPackGroupPopuptime",
     {main + "shopPack/opening_packgroup/7/show_time", main + "shopPack/opening_packgroup/7/popup_time"}},
    {"ClearAdData", {main + "adData/ad_play_records", main + "adData/played_interstital_today"}},
    {"ClearINTCD", {main + "adData/last_interstital_time"}},
    {"ClearRateUs", {tovel + "rateUsData"}},
    {"ClearGainedNodeItems",
     {main + "homeData/node_items", main + "homeData/new_items", main + "homeData/node_item_room"}},
    {"ClearRVShopPopupRecord", {main + "adData/last_rv_shop_popup_time"}},
    {"ClearLikeUs", {tovel + "likeUsData/isLiked", tovel + "likeUsData/dt"}},
    {"ClearSpinRecord", {main + "spin"}},
    {"ClearSpinPopUpTime", {main + "spin/spin_last_popup_time"}},
    {"ClearRVShop", {main + "adData/cur_rv_shop_list_id", main + "adData/cur_rv_shop_list_index"}},
    {"ClearBalloon", {m3 + "balloon_got_number", m3 + "balloon_last_buy_time"}},
    {"ClearRVMarket",
     {main + "adData/rvmarket_activate_time", main + "adData/rvmarket_ad_count",
      main + "adData/rvmarket_claim_data", main + "adData/rvmarket_pos_index"}},
    {"ClearMasterCard",
     {main + "iap_data/mastercard_end_time", main + "iap_data/shop_coupons", main + "iap_data/iap_records",
      main + "iap_data/last_begin_mastercard_level_coin_time",
      main + "iap_data/last_tip_coupon_expire_in_lobby"}},
    {"ClearAllActivity", {main + "activityData"}},
    {"ResetOldRoomMark", {main + "use_old_home_data"}},
    {"SetUseNewRoom", {main + "use_old_home_data"}},
    {"ClearThanksGivingSlotRecord",
     {main + "activityData/thanks_giving2021/cur_day_slot_count",
      main + "activityData/thanks_giving2021/slot_acc_count",
      main + "activityData/thanks_giving2021/room_nodes_hit_counts",
      main + "activityData/thanks_giving2021/last_slot_time"}},
    {"ClearBattlePass", {main + "battle_pass_data"}},
    {"ClearLevelTrain", {m3 + "level_train_id", m3 + "participated_train"}},
    {"ClearTileEffects", {main + "inventoryData/tile_effect_in_bag"}},
};

using ResetTest = SaveTest;

// A field that is named and doesn't change, or changes and isn't named, stands in the difference.
TEST_F(ResetTest, ChangesNothingElse) {
    Start();
    Global<StorySubSystem> story;
    for (const auto& [option, fields] : resets) {
        // Filled again for every option, since the one before has emptied some of it, and a field
        // that is already empty would show no change.
        Fill(*Manager().GetStorage<StorageMain>());
        Fill(*Manager().GetStorage<StorageM3Game>());
        Fill(*Manager().GetStorage<StorageTovel>());
        const auto before = nlohmann::json::parse(Manager().ToJson());
        // Only options that are plain actions can stand in the table. For one of another kind
        // std::get throws.
        std::get<DebugOption::Action>(DebugOptions::Find(option)->what)();
        std::set<std::string> changed;
        for (const auto& change : nlohmann::json::diff(before, nlohmann::json::parse(Manager().ToJson()))) {
            const std::string path = change["path"];
            const auto field =
                std::ranges::find_if(fields, [&](const std::string& name) { return path.starts_with(name); });
            // Many changes below one name become a single entry. If an option empties two lists
            // inside homeData, both paths turn into "/StorageMain/homeData". A path that no name
            // covers goes in as it is, so the failure message shows which field was touched.
            changed.insert(field == fields.end() ? path : *field);
        }
        EXPECT_EQ(changed, fields) << option;
    }
}

}  // namespace
