/*
 * Spoils a copy of the game's own content and checks that packing it is refused with lines that
 * name what is wrong. The fixture copies the content and moves the working directory there, so
 * that relative paths lead to the copy. Change() rewrites one JSON file, and Refusals() packs the
 * folder and returns the lines of the refusal. The first test lays all slips over the tables
 * before a single run, so the packer has to report them together instead of stopping at the first.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <nlohmann/json.hpp>

#include "packer/Pack.h"
#include "packer/Sources.h"

namespace fs = std::filesystem;
using Tree = nlohmann::ordered_json;

namespace {

// Values that would reach all players at their next start, laid over a row of today's tables; "-" adds a row.
// Each column has to be refused by its name, or else this word.
struct Slip {
    // The table is the end of a file's path without ".json", and the row is a JSON pointer without
    // its leading slash: "global/0" is the first row of the section global. With named left empty,
    // each column in values is looked for. Otherwise that word alone is: level_config/3 changes
    // type and matchTime, but only matchTime has to be refused.
    const char *table, *row, *values, *named = "";
};

constexpr const char *ads = "Home/addata", *constants = "Home/globaldata", *events = "activitydata",
                     *home = "Home/homedata", *lessons = "Home/guidedata", *levels = "Home/leveldata",
                     *pass = "Home/battlepass", *shop = "Home/iapdata", *story = "Home/storydata";

// Slips that share a row, such as the two for balloon/0, must not share a column: the later value
// would replace the earlier one, which would then go untested.
const Slip slips[] = {
    // Somebody is stranded, pays for nothing, or gets something without end.
    {constants, "global/0",
     R"({"MoveSpeed": 0, "AlignSpeed": 0, "EnergyRefillTime": 0, "EnergyRefillAmount": 0,
        "MaxUserEnergy": 0, "Loop_Level_Group": 77, "Max_Level_Limit": 0, "Level_Coin": 0, "EnergyGemPrice": -1,
        "ReviveCost": -1, "Tile_To_Gem": -1, "LikeUsBonusDiamond": -1, "link_fb_reward": "101,-5",
        "link_apple_reward": "101,5#101,5"})"},
    {constants, "boosts/0", R"({"costAmount": -1, "buyCount": 0, "unlockLevel": 99999})"},
    {levels, "global/0", R"({"FastCrashAddTimeAtTimeUp": 0, "FastCrashTimeUpDiamond": -1})"},
    {levels, "level_config/3", R"({"type": 1, "matchTime": 0})", "matchTime"},
    {levels, "balloon/0", R"({"rewards": "11#99", "buyParam": -1})"},
    {levels, "balloonbonus/0", R"({"num": 0})"},
    {levels, "levelitems/4", R"({"res": "201,-5"})"},
    {shop, "all/0", R"({"bundleItemCountList": [0]})"},
    {shop, "all/1", R"({"purchaseType": 3, "shopCouponDiamond": -5})"},
    {shop, "all/2", R"({"product_id": ""})"},
    {shop, "pack/0", R"({"shopItemId": 11})"},
    {shop, "furnitureshop/0", R"({"extra_bonus": "101,-100"})"},
    {events, "activity_thanksgiving2021/0",
     R"({"giftLeftBonus": 0, "giftCenterBonus": [], "giftRightBonus": [],
        "giftCenterIAPID": 999, "dailyBonusThanksGivingCoin": -1, "initPumpkinCoin": -1, "hitProbFurniture": 0})"},
    {events, "activity_christmas2021/0", R"({"giftLeftCoinCount": -150, "giftCenterCoinCount": -1,
        "giftRightBonus": [253], "initBellCount": -1, "homeLayers": [7], "shrinkNodes": [1], "NodesWithOneLevel": "4990203"})"},
    {events, "activity_valentine2022/0",
     R"({"giftLeftDiamondCount": -10, "dailyBonusFlower": -1, "roomID": 999,
        "uiEntranceMain": "Root/None", "levelFlower": 0})"},
    {events, "activity_easter2022/0", R"({"giftLeftIAPID": 999, "giftCenterBuyCount": 0, "eggLimitPerDay": 0,
        "eggEntranceMain": "None"})"},
    {events, "summerbeach/0", R"({"levelPassRewards": "201,0", "extraClaimDiamondNum": 0, "bgm": "None",
        "inGameBack": "None"})"},
    {events, "bonus/0", R"({"icon_res": "none"})"},
    {ads, "bonus/0", R"({"num": 0})"},
    {ads, "common/0",
     R"({"levelwinRewardList": "", "spinCD": 0, "ballonOpen": [99], "rvshopParameter": 99999})"},
    {ads, "spinreward/4", R"({"reward_id": 101, "fallback_reward": 0})"},
    {ads, "spin/0", R"({"fixedResult": "99"})"},
    {ads, "global/0", R"({"Spin_Once_Diamond": 0, "ShopCouponTime_7": 0, "ShopCouponTime_30": 0,
        "ShopCouponTime_RV": 0, "RVMasterCardCount": 0, "DailyBonusAddByMasterCard": -1,
        "LevelCoinAddByMasterCard": -1})"},
    {ads, "leveltrain/0", R"({"pay_refresh_price": 0, "open_day": 99999})"},
    {ads, "initplatformgroup/-", R"({"country": "US", "platformGroup_Android": 99})",
     "platformGroup_Android"},
    {pass, "battle_pass_control/0", R"({"last_reward_free": 0, "preload_atlas": "None"})"},
    {pass, "battle_pass_control/1", R"({"exp_source": [], "preview_ui": "Home/None"})"},
    {pass, "battle_pass_control/2", R"({"end_date": "12-5"})"},
    {home, "levelchest/0", R"({"amount": "0#0", "pic": "none"})"},
    {home, "tileeffect/0", R"({"type": 3})"},
    {lessons, "step/0", R"({"holeRadius": 6})"},
    {lessons, "step/1", R"({"nextId": 1001, "rectMaskLen": [122, 6]})"},
    {lessons, "step/4", R"({"actionParam2": "%GameObject/9999"})", "actionParam2 of step 1012"},
    // Something is named in vain.
    {constants, "global/0", R"({"notification_days": "1,2,3,4,5,6,7,8,9", "notification_time": "soon",
        "facebook_url": "facebook", "RateUSLevelId": 99999, "ItemCDTime": 500000, "InGameHint1Time": 0})"},
    {constants, "pushnotification/-", R"({"id": 7, "type": 3, "text": "none"})", "text"},
    {levels, "global/0", R"({"FastCrashCombo": "2,5,none,1,none,none"})"},
    {levels, "balloon/0", R"({"balloonColor": "none", "sayText": "none", "buyType": 4, "levelGroups": [77],
        "startTime": 1000, "time": 0, "maxCount": 0})"},
    {levels, "levelrush/0", R"({"bonus1": "3,1#2,1"})"},
    {levels, "level_group/2", R"({"groupType": "3302"})"},
    {ads, "rvad/0", R"({"placeId": "NONE"})"},
    {ads, "rvad/1", R"({"userGroup": [101]})"},
    {ads, "rvad/4", R"({"bonus": 0})"},
    {ads, "rvshopresource/-", R"({"id": 99, "rewardID": 101, "amount": 3})", "icon"},
    {ads, "activitycontrol/0", R"({"activity": 9, "res_name": "Valentine"})"},
    {ads, "activitycontrol/1", R"({"last_time": -1})"},
    {ads, "rvmarketbonus/0", R"({"name": "none"})"},
    {shop, "packgroup/0", R"({"uiPath": "None", "buttonName": "None", "prePack": 99, "existenceTime": 0})"},
    {shop, "packgroup/2", R"({"triggerLevel": [80, 7, 0]})"},
    {shop, "packgroup/3", R"({"uiPath": "Shop/UIGift5"})", "pack 4 sells resource 2 and 101"},
    {shop, "shopmain/1", R"({"shopItemId": 37})"},
    {shop, "shopmain/0", R"({"name": "none", "icon": "none"})"},
    {shop, "privilege/-", R"({"privilege": 1, "product_id": "none"})", "product_id"},
    {lessons, "step/3", R"({"dialogKey": "none", "objectCamera": "none", "npcType": 9,
        "addtionalFinishTrigger": [77]})"},
    {lessons, "step/2", R"({"triggerParam": "1010302"})", "no scene 1010302"},  // A scene's second line.
    {lessons, "step/12", R"({"triggerParam": "1#77"})", "no room 77"},
    {lessons, "step/13", R"({"triggerParam": "99999"})", "no level 99999"},
    {story, "npc/0", R"({"npcid": 77, "nameKey": "none"})", "nameKey"},
};

// What comes of the content when somebody has changed it, in a folder where all pictures are drawn already.
class SlipsTest : public testing::Test {
protected:
    // The sources are relative paths, so they are copied before the working directory changes. The
    // build folder has to exist first, because copy does not create missing parents.
    SlipsTest() {
        fs::create_directories(folder_ / "build");
        for (const char* made : {"content", "build/pack.assets"})
            fs::copy(made, folder_ / made, fs::copy_options::recursive);
        fs::current_path(folder_);
    }
    ~SlipsTest() override {
        // Going back comes first: the next test copies from here, and the process should not stand
        // in a folder that is being removed.
        fs::current_path(root_);
        fs::remove_all(folder_);
    }

    static std::set<std::string> Refusals() {
        // components.json lies beside the test program. It is found through the program's own
        // path, since the working directory is now the copy.
        const fs::path programs = fs::read_symlink("/proc/self/exe").parent_path();
        try {
            packer::Pack("content", "build/pack", programs / "components.json");
        } catch (const packer::Refused& refused) {
            return refused.lines;
        }
        // Nothing was refused, so whatever a test looks for in the set will be missing.
        return {};
    }
    static void Change(const fs::path& file, const std::function<void(Tree&)>& change) {
        // An ordered tree keeps the columns in the file's order; plain json would sort them by
        // name.
        Tree text = Tree::parse(packer::ReadJson(file));
        change(text);
        packer::WriteFile(file, text.dump());
    }

    // Taken before the constructor's body runs, while the process still stands in the original
    // folder.
    const fs::path root_ = fs::current_path();
    const fs::path folder_ = fs::temp_directory_path() / ("slips" + std::to_string(getpid()));
};

TEST_F(SlipsTest, NoneReachesAPlayer) {
    std::map<std::string, fs::path> files;
    // Finds the file behind each table name. A name that matches no file makes files.at() throw
    // below, so a misspelt table cannot pass unnoticed.
    for (const fs::path& file : packer::FilesBelow("content/tables", ".json"))
        for (const Slip& slip : slips)
            if (file.string().ends_with(std::string(slip.table) + ".json")) files[slip.table] = file;
    for (const Slip& slip : slips)
        Change(files.at(slip.table), [&](Tree& table) {
            // The pointer "/privilege/-" means the place after the last row: indexing it appends a
            // null, and update() turns that into an object. For a row that exists, update()
            // replaces the given columns and keeps the rest.
            table[Tree::json_pointer(std::string("/") + slip.row)].update(Tree::parse(slip.values));
        });
    Change("content/settings/ConfigurationController.json",
           [](Tree& settings) { settings["Version"] = "RELEASE"; });

    const std::set<std::string> refusals = Refusals();
    // One and the same line has to contain all three texts; finding them spread over several lines
    // is not enough. An empty column matches whatever the line says.
    const auto expect = [&](const std::string& file, const std::string& section, const std::string& column) {
        EXPECT_THAT(refusals,
                    testing::Contains(testing::AllOf(testing::HasSubstr(file), testing::HasSubstr(section),
                                                     testing::HasSubstr(column))));
    };
    for (const Slip& slip : slips) {
        // "boosts/0" becomes ": boosts". The number of the row is not looked for.
        const std::string row = slip.row, section = ": " + row.substr(0, row.find('/'));
        if (*slip.named) expect(files.at(slip.table), section, slip.named);
        const Tree values = Tree::parse(slip.values);
        for (const auto& [column, value] : values.items())
            if (!*slip.named) expect(files.at(slip.table), section, column);
    }
    expect("ConfigurationController.json", "Version", "");
}

// A board, its kinds or its seats that were changed by hand.
TEST_F(SlipsTest, NoLevelGoesOutThatIsNotKnownToBeWinnable) {
    // One level gets another layout and the next another difficulty, and for both the refusal
    // names the two columns together. The rows count from zero and the ids from 10001, so row 10
    // is level 10011.
    Change("content/tables/Configs/Home/leveldata.json", [](Tree& table) {
        table["level_config"][10]["layout"] = 7;
        table["level_config"][11]["difficulty"] = 9;
    });
    const std::set<std::string> refusals = Refusals();
    for (const char* level :
         {"level_config, 10011: layout, difficulty", "level_config, 10012: layout, difficulty"})
        EXPECT_THAT(refusals, testing::Contains(testing::HasSubstr(level)));
}

}  // namespace
