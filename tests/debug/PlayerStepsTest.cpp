/*
 * Starts the game with scripts of debug steps and checks what they leave behind in the storage, in
 * the managers or on the screen. The first test joins all wishes into one run, where a look step
 * after each wish checks its condition while the game is still running. The others judge from
 * outside, by exit code, output and files: steps that are refused, a storage deleted between two
 * starts, and pictures taken of windows.
 */
#include <gmock/gmock.h>

#include <functional>

#include "debug/DebugGame.h"
#include "engine/draw/PictureFile.h"
#include "engine/system/Steps.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Server.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"

using testing::HasSubstr;

namespace {

StorageMain& Main() { return *StorageManager::Instance().GetStorage<StorageMain>(); }
// A set that isn't in the bag counts as 0 tiles.
int Tiles(int set) {
    const auto bag = Main().InventoryData.TileGroupInBag.Get(set);
    return bag ? int(bag->TilesAlreadyGot.Count()) : 0;
}
bool IsOpen(const char* window) { return UIManager::Instance().GetOpenedWindowByPath(window); }

// What whoever tries something out asks for, and what has to be there then.
struct Wish {
    const char* steps;
    std::function<bool()> isGranted;
};
// All of these run in one game, in this order, and some rest on the one before. The 19 tiles are
// the 18 of the wish above plus one, and BuyShopId is checked by the closing of the Home/UISet
// that OpenUI has just opened. A new wish in between must leave such states alone.
const Wish wishes[] = {
    {"own 101 50", [] { return UserData::Instance().GetRes(ResourceId::Diamond) == 50; }},
    {"tiles 100101 18", [] { return Tiles(100101) == 18; }},
    {"option TileGroupID 100101\noption GetTileGroupOneTile", [] { return Tiles(100101) == 19; }},
    {"effect 3", [] { return Main().InventoryData.TileEffectInBag.Contains(3); }},
    {"chests 6", [] { return Main().AdData.CurPiggyDiamond > 0; }},
    {"season 30",
     [] {
         const StorageBattlePass& saved = Main().BattlePassData;
         return saved.BattlePassData.Get(saved.CurBattlePassID)->Exp > 0;
     }},
    {"option SendRoomRewardLetter",
     [] {
         // There has to be one letter for each chest of the room. Without the check for more than
         // 0, a room with no chests and no letters would pass.
         const int chests = int(RoomManager::Instance().CurrentInRoom()->Data().AllRoomChests().size());
         return chests > 0 && Main().MailData.RoomRewards.Count() == chests;
     }},
    {"option SendRoomSpecialNodes", [] { return Main().InventoryData.ChestGainNodes.Count() > 0; }},
    {"option DlgName Home/UISet\noption OpenUI", [] { return IsOpen("Home/UISet"); }},
    {"option BuyShopId\nwait 60", [] { return !IsOpen("Home/UISet"); }},
    {"window Tile/UIExit", [] { return IsOpen("Tile/UIExit"); }},
    {"offer 3", [] { return IsOpen("Shop/UIGift2"); }},
    {"option LevelIndex 70\noption JumpLevel",
     [] { return InGameLevelSubSystem::Instance().GetPassedLevelCount() == 70; }},
    {"option SummerBeachWarm\ntap UILevelChallengeWellDone/Root/ButtonClaim\nwait 60",
     [] { return !IsOpen("Home/UILevelChallengeWellDone"); }},
    {"coupon\noption SetShopCouponExpire",
     [] {
         auto& shop = PurchaseSubSystem::Instance();
         return shop.IsShopCouponNearExpired() && shop.ShouldShowLobbyCouponNearExpired();
     }},
    {"option LevelIndex 10005\noption PlayLevel\nprop 2\nwait 120",
     [] { return M3GameManager::Instance()->Board().TileCrashCount() == 1; }},
    {"option Easter\ntap ButtonGroup/PlayButton\nwait 600\noption DebugEasterEgg",
     [] {
         return IsOpen("Easter/UIEasterSmashEgg") && UserData::Instance().GetRes(ResourceId::EasterEgg) >= 4;
     }},
};

class PlayerStepsTest : public DebugGameTest {
protected:
    // The scripts call look and coupon by name, so both are registered here, before a test calls
    // Run. The look step keeps a reference into the table, which is static and outlives the run.
    PlayerStepsTest() {
        Steps::Register("look", [](const std::string& wish) {
            return [&wish = wishes[std::stoi(wish)]] { return Look(wish); };
        });
        Steps::Register("coupon", [](const std::string&) { return BuyCoupon; });
    }

private:
    // A wish that isn't granted is only noted, and the script goes on, so one run can show several
    // failures.
    static Routine Look(const Wish& wish) {
        EXPECT_TRUE(wish.isGranted()) << wish.steps;
        co_return;
    }
    // For a week, as the card brings it.
    static Routine BuyCoupon() {
        // The length is in seconds: 7 * 86,400 = 604,800. The option that follows in the script
        // then has to bring the coupon close to its end.
        PurchaseSubSystem::Instance().AddShopCoupon(1, 7 * 86'400);
        co_return;
    }
};

constexpr const char* wayHome = "wins 60\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 500\n";

TEST_F(PlayerStepsTest, TheyMakeHimWhoeverIsWanted) {
    std::string steps = wayHome;
    // The index ties each check to its wish. The first one becomes "own 101 50", then "look 0",
    // each on its own line.
    for (std::size_t i = 0; i < std::size(wishes); ++i)
        steps += std::string(wishes[i].steps) + "\nlook " + std::to_string(i) + "\n";
    const ServerProcess server(folder / "server");
    EXPECT_EQ(Run(steps, {"--settings", server.Settings()}), 0);
    EXPECT_EQ(said, "");
}

TEST_F(PlayerStepsTest, AWishThatCantBeGrantedEndsTheRun) {
    // This player has only waited, without the wins and the way home of the test above. That's why
    // "chests 6", "season 30" and "offer 3" are refused here although they are granted there.
    const std::pair<const char*, const char*> cases[] = {
        {"tiles 99 3", "there are no tiles 99"}, {"effect 999", "there is no effect 999"},
        {"chests 6", "he has no piggy bank"},    {"season 30", "no season runs for him"},
        {"offer 999", "there is no offer 999"},  {"offer 3", "there is no store, or he has no use for it"},
        {"furnish", "the player is in no room"}, {"window Home/UINone", "there is no window"}};
    for (const auto& [step, reason] : cases) {
        EXPECT_EQ(Run(std::string("wait 60\n") + step), 1) << step;
        EXPECT_THAT(said, HasSubstr(reason));
        // Each case gets an empty folder, so nothing that the last run saved or wrote can change
        // the next one.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
    }
}

// Only a new player is asked to agree.
TEST_F(PlayerStepsTest, WhoeverForgetsAllBeginsAnew) {
    // All three runs share one folder, so each begins with what the last one left. The second
    // follows the deletion and ends with 0. The third follows a run that deleted nothing and has
    // to end with 1, which shows that the deletion made the difference.
    EXPECT_EQ(Run("wait 60\noption DeleteAllStorage\nwait 1000\n"), 0);
    EXPECT_EQ(Run("wait 60\n"), 0) << said;
    EXPECT_EQ(Run(""), 1);
}

TEST_F(PlayerStepsTest, AWindowHasItsPictureTakenAndGoesOn) {
    const std::string steps =
        "option DlgName Home/UISet\noption SnapShot\nwait 90\ntap UISet/Root/CloseButton\n"
        "option DlgName Home/UIMsgBox\noption SnapShotTemplate\nwait 90\npicture " +
        (folder / "last.png").string();
    EXPECT_EQ(Run(wayHome + steps), 0);
    EXPECT_EQ(said, "");
    for (const char* name : {"Home UISet.jpg", "Home UIMsgBox.jpg"}) {
        // The file is named after the window's path, with a space for the slash: Home/UISet
        // becomes "Home UISet.jpg".
        const std::string file = Read(std::string("SnapShots/") + name);
        const auto size = PictureFile::Measure(file);
        EXPECT_TRUE(size && size->width == 1365) << name;
        EXPECT_GT(file.size(), 20'000u) << "an empty one takes less";
    }
}

}  // namespace
