/*
 * Plays through the video shop and the video market with a small configuration of their own, from
 * AdSubSystem down to diamonds, tiles and furniture. The fixture puts the tables in place, wins
 * enough levels, prepares a room and sets the clock to noon of day 1. The tests then move the
 * clock, call the update of a shop and look at what it offers, gives and charges. A new day or a
 * changed player shows in the chosen list only after UpdateRVShopState, while the row leaves out
 * useless things at once.
 */
#include <gmock/gmock.h>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "scenes/ClientMgr.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "tilegame/progression/InGameLevelSubSystem.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Wins 25 levels and has 10 diamonds. The video shop has three lists: two things for videos and tiles for six
// diamonds; tiles of one set; a piece of furniture. In the market, the first place has two offers on its
// first day, and the second of them takes two videos; there is one on the second, and another from then on.
constexpr const char* shops = R"({
    "common": [{"userGroup": 101, "platform": 200, "rvshopParameter": 25, "rvshopCD": 86400, "rvshopList": [1, 2, 3],
                "spinStrategy": "1,-1", "spinJackpotRange": "3"}],
    "spin": [{"id": 1, "rewardPool": "1", "rewardProb": "1"}],
    "spinreward": [{"id": 1, "reward_id": 101, "num": 1}],
    "control": [{"platform": 200, "rvshop_or_rvmarket": 3, "rvmarket_free": [1, 2, 3, 4, 5, 6],
                 "rvmarket_master": [11, 2, 3, 4, 5, 6], "rvmarket_open_level": 25, "rvmarket_popup_interval": 86400}],
    "rvshoplist": [{"id": 1, "list": [1, 2, 3], "colorlist": [0, 0, 1]}, {"id": 2, "list": [4], "colorlist": [0]},
                   {"id": 3, "list": [5], "colorlist": [0]}],
    "rvshopresource": [
        {"id": 1, "rewardID": 101, "amount": 4}, {"id": 2, "rewardID": 201, "amount": 50},
        {"id": 3, "rewardType": 2, "rewardID": 7, "amount": 2, "consumeType": 2, "consumeAmount": 6},
        {"id": 4, "rewardType": 2, "rewardID": 7, "amount": 20},
        {"id": 5, "rewardType": 3, "rewardID": "400101_lamp,1"}],
    "rvmarketposition": [
        {"id": 1, "pos": 0, "bonusList": "1#2,3,4"}, {"id": 2, "pos": 1, "bonusList": "1"},
        {"id": 3, "pos": 2, "bonusList": "1"}, {"id": 4, "pos": 3, "bonusList": "1"},
        {"id": 5, "pos": 4, "bonusList": "1"}, {"id": 6, "pos": 5, "bonusList": "1"},
        {"id": 11, "pos": 0, "bonusList": "5"}],
    "rvmarketbonus": [
        {"id": 1, "rewards": "101#5"}, {"id": 2, "rewards": "201#7", "ad_count": 2}, {"id": 3, "rewards": "201#9"},
        {"id": 4, "rewards": "101#1,201#1"}, {"id": 5, "rewards": "101#9", "is_master": 1}]})";

// The real subsystem, except that the test decides whether there is any advertising.
struct Advertising : Global<AdSubSystem> {
    bool HasAds() override { return isThere; }
    bool isThere = true;
};

class VideoShopsTest : public SaveTest {
protected:
    VideoShopsTest() {
        files["Configs/Home/globaldata"] = R"({"global": [{}], "resource": [], "boosts": []})";
        files["Configs/Home/homedata_old"] = "{}";
        // Node 400101, where the lamp belongs, depends on node 400102, so the lamp has a place
        // only once 400102 is bought.
        files["Configs/Home/homedata"] =
            R"({"world": [{"worldID": 1}], "room": [{"roomID": 1, "prefabPath_ID": 4001}],
                "room_node": [{"id": 400101, "roomResID": 4001, "node_Constraint": [400102, -2]},
                              {"id": 400102, "roomResID": 4001, "node_Constraint": [0]}],
                "room_reward": [{"id": 1, "roomResID": 4001, "nodeAmount": 9, "content": "201,1"}],
                "tile": [{"id": 1, "type": 0}, {"id": 7, "type": 7}, {"id": 8, "type": 7}]})";
        files["Configs/Home/addata"] = shops;
        // The managers read the files here, so all of them must be set before.
        MainDataConfigManager::Instance().InitConfigs();
        HomeDataConfigManager::Instance().InitConfigs();
        AdDataConfigManager::Instance().InitConfigs();
        Start();
        // Exactly the level at which both shops open.
        Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 25;
        ClientMgr::Instance().EnterScene = SceneType::TileGame;
        DiamondModel::Instance().SetDiamondNumber(10);
        rooms.UnLockRoom(1);
        // Makes room for the lamp of list 3; a test that wants it useless resets the room.
        rooms.GetRoom(1)->Data().BuyNode(400102);
        GoTo(1);
    }
    // The table is shared by the whole program and would otherwise reach the next test.
    ~VideoShopsTest() override { AdDataConfigManager::Instance().table = {}; }

    // That hour of a day in March, at the player's own place.
    static void GoTo(int day, int hour = 12) { SetDate({2030, 3, day, hour}); }
    static int Diamonds() { return DiamondModel::Instance().DiamondNumber(); }
    static StorageAdData& Kept() { return Manager().GetStorage<StorageMain>()->AdData; }

    // The things of today's list that he sees, by their places.
    std::vector<int> Row() {
        std::vector<int> places;
        for (const auto& item : ads.GetCurRVShopItems()) places.push_back(item.place);
        return places;
    }
    // There must be a thing left to take, as the result is used unchecked.
    void Take() { ads.RVShopFinishItem(*ads.GetCurRVShopItem()); }
    // What the first place of the market has, and whether a video earns it.
    int Offer() { return ads.GetRVMarketItem(0)->offer.id; }
    bool Watch() { return ads.RVMarketItemWatched(*ads.GetRVMarketItem(0)); }

    Global<InGameLevelSubSystem> levels;
    Global<UserData> purse;
    Global<InventorySubSystem> bag;
    Global<PurchaseSubSystem> store;
    Advertising ads;
    Global<RoomManager> rooms;
};

TEST_F(VideoShopsTest, AWeekInTheVideoShop) {
    // A reference into the saved game, so an assignment changes the player's wins.
    auto& wins = Manager().GetStorage<StorageM3Game>()->PlayedLevelCount;
    wins = 24;
    ads.UpdateRVShopState();
    EXPECT_FALSE(ads.IsRVShopOpen());
    wins = 25;
    ads.UpdateRVShopState();
    ASSERT_TRUE(ads.IsRVShopOpen());
    EXPECT_TRUE(ads.Time2PopUpRVShop());
    EXPECT_FALSE(ads.Time2PopUpRVShop()) << "once a day";
    // The shop's day ends at midnight, twelve hours after noon.
    EXPECT_EQ(ads.GetCurRVShopListRestTimeString(), "12:00:00");
    Take();
    Take();
    // The first thing brings 4 diamonds to his 10; the second is another resource.
    EXPECT_EQ(Diamonds(), 14);
    // The third costs 6 of the 14 diamonds and brings two tiles of set 7.
    EXPECT_TRUE(ads.BuyRVShopItem(*ads.GetCurRVShopItem()));
    EXPECT_EQ(Diamonds(), 8);
    EXPECT_EQ(bag.GetTileProgressText(7), "2/20");
    EXPECT_TRUE(ads.IsRVShopListFinished());
    EXPECT_TRUE(ads.IsRVShopOpen()) << "he can see what he has got";
    EXPECT_THAT(Row(), ElementsAre(0, 1, 2));

    GoTo(2);
    ads.UpdateRVShopState();
    EXPECT_EQ(Kept().CurRVShopListID, 2);
    EXPECT_TRUE(ads.Time2PopUpRVShop()) << "a new day";
    Take();
    // Set 7 holds 2 of 20 and couldn't take twenty more, so they all go to set 8.
    EXPECT_EQ(bag.GetTileProgressText(8), "20/20") << "the other set has room for all of them";
    GoTo(3);
    ads.UpdateRVShopState();
    EXPECT_EQ(Kept().CurRVShopListID, 3);

    // Tiles and lamp can't be given any more, so only the first list is left. Of that, the tiles still fit.
    Manager().GetStorage<StorageMain>()->HomeData.GainedNodeItems.Add("400101_lamp");
    // The lamp was the whole of list 3, and he has it from elsewhere. The day's list isn't
    // replaced, so the shop closes until tomorrow.
    ads.UpdateRVShopState();
    EXPECT_FALSE(ads.IsRVShopOpen());
    GoTo(4);
    // Set 8 is full and set 7 has room for 18, so the twenty tiles of list 2 fit nowhere, but the
    // two of list 1 do.
    ads.UpdateRVShopState();
    EXPECT_EQ(Kept().CurRVShopListID, 1);
    EXPECT_THAT(Row(), ElementsAre(0, 1, 2));
    // With both sets full, the tiles at place 2 leave the row without another update.
    bag.AddTileByTileGroup(20, 7, -1, {});
    EXPECT_THAT(Row(), ElementsAre(0, 1));
}

TEST_F(VideoShopsTest, IsClosedWhenNothingInItIsOfUse) {
    // Without list 1, what remains is tiles and a lamp, and the next lines make both useless.
    AdDataConfigManager::Instance().table.common[0].rvshopList = {2, 3};
    bag.AddTileByTileGroup(20, 7, -1, {});
    bag.AddTileByTileGroup(20, 8, -1, {});
    rooms.GetRoom(1)->Data().Reset();  // The lamp has no place yet.
    ads.UpdateRVShopState();
    EXPECT_FALSE(ads.IsRVShopOpen());
    EXPECT_FALSE(ads.Time2PopUpRVShop());
}

TEST_F(VideoShopsTest, NobodyPaysForWhatHeCantUse) {
    ads.UpdateRVShopState();
    Take();
    Take();
    // A copy, made while the thing is still on offer; once the sets are full, the shop no longer
    // hands it out.
    const auto tiles = *ads.GetCurRVShopItem();
    bag.AddTileByTileGroup(20, 7, -1, {});
    bag.AddTileByTileGroup(20, 8, -1, {});
    EXPECT_FALSE(ads.BuyRVShopItem(tiles));
    // 10 and the 4 from the first thing: the refused purchase has cost nothing.
    EXPECT_EQ(Diamonds(), 14);
    EXPECT_FALSE(ads.GetCurRVShopItem());
    // The list counts as finished after this update, though its last thing was never bought.
    ads.UpdateRVShopState();
    EXPECT_TRUE(ads.IsRVShopListFinished());
}

TEST_F(VideoShopsTest, AKillTakesNeitherThePriceAloneNorTheGoods) {
    Restart();
    // The restart goes back to what is on the disk, so the wins have to be set again.
    Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 25;
    DiamondModel::Instance().SetDiamondNumber(5);
    ads.UpdateRVShopState();
    Take();
    Take();
    Manager().SaveToLocal();
    // Reads everything after a restart, so it sees what was saved and not what was in memory.
    const auto state = [&] {
        Restart();
        return std::tuple(Diamonds(), bag.GetTileProgressText(7), ads.IsRVShopListFinished());
    };
    // 5 diamonds and 4 from the first thing make 9, with nothing bought yet.
    EXPECT_EQ(state(), std::tuple(9, "0/20", false));
    EXPECT_TRUE(ads.BuyRVShopItem(*ads.GetCurRVShopItem()));
    Manager().SaveToLocal();
    // Price and goods arrive together: 9 less 6 leaves 3, and the two tiles are there.
    EXPECT_EQ(state(), std::tuple(3, "2/20", true));
}

TEST_F(VideoShopsTest, AVisitToTheMarket) {
    ASSERT_TRUE(ads.IsRVMarketOpen());
    ads.UpdateRVMarket();
    EXPECT_TRUE(ads.Time2PopUpRVMarket());
    EXPECT_FALSE(ads.Time2PopUpRVMarket());
    // The market's day ends at three in the morning, fifteen hours after noon.
    EXPECT_EQ(ads.GetRVMarketLeftTimeString(), "15h00m");
    EXPECT_EQ(Offer(), 1);
    EXPECT_TRUE(Watch());
    EXPECT_EQ(Diamonds(), 15);
    EXPECT_EQ(Offer(), 2);
    // The second offer takes two videos, so the first is merely counted and earns nothing yet.
    EXPECT_FALSE(Watch());
    EXPECT_EQ(ads.GetRVMarketItem(0)->watched, 1);
    EXPECT_TRUE(Watch());
    // "1#2" gives the first day two offers, and both are now earned.
    EXPECT_TRUE(ads.GetRVMarketItem(0)->isFinished);
    EXPECT_FALSE(ads.IsRVMarketFinished());
    // The other places have one offer each, for a single video, so one round is enough.
    for (int place = 1; place < AdSubSystem::RVMarketPlaces; ++place)
        ads.RVMarketItemWatched(*ads.GetRVMarketItem(place));
    EXPECT_TRUE(ads.IsRVMarketFinished()) << "he has been everywhere";
}

TEST_F(VideoShopsTest, HoldersOfTheCardHaveOffersOfTheirOwn) {
    ads.UpdateRVMarket();
    Watch();
    store.GiveMasterCard(1, 0, 0);
    ads.UpdateRVMarket();
    // With the card, position 11 takes the place of position 1, and its offer 5 is still to be
    // had.
    EXPECT_EQ(Offer(), 5);
    EXPECT_FALSE(ads.GetRVMarketItem(0)->isFinished);
    // The card was for one day from noon of day 1, so it has run out by now.
    GoTo(3);
    store.CheckMasterCard();
    ads.UpdateRVMarket();
    // Back at position 1 he begins with the offers of a first day, though he had taken this one
    // before.
    EXPECT_EQ(Offer(), 1);
}

// His clock ran a month ahead when he was there.
TEST_F(VideoShopsTest, AWrongClockLocksNobodyOut) {
    GoTo(31);
    ads.UpdateRVShopState();
    ads.Time2PopUpRVShop();
    ads.UpdateRVMarket();
    ads.Time2PopUpRVMarket();
    Watch();
    GoTo(1);
    // An earlier date is a new day like any other, so list 2 follows list 1.
    ads.UpdateRVShopState();
    ads.UpdateRVMarket();
    EXPECT_EQ(Kept().CurRVShopListID, 2);
    // The last showing lies a month in the future, and that doesn't hold this one back.
    EXPECT_TRUE(ads.Time2PopUpRVShop());
    // The market too moves on by one day, to the single offer of the second.
    EXPECT_EQ(Offer(), 3);
    EXPECT_TRUE(ads.Time2PopUpRVMarket());
}

TEST_F(VideoShopsTest, AreNotThereWithoutAdvertising) {
    // Both are opened first, so that the missing advertising alone can be what closes them.
    ads.UpdateRVShopState();
    ads.UpdateRVMarket();
    ads.isThere = false;
    EXPECT_FALSE(ads.IsRVShopOpen());
    EXPECT_FALSE(ads.IsRVMarketOpen());
}

}  // namespace
