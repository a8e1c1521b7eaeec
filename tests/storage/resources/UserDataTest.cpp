/*
 * Drives the player's purse and the models behind it, and compares the amounts kept with the
 * events and reports that others receive. The fixture writes a small table, sets a fixed time,
 * starts the game and subscribes to changes. Its listeners collect texts in told_, and Told
 * appends the reports queued since its last call and hands everything over. As this empties the
 * list, a test can also call Told to forget what its own preparation caused.
 */
#include "storage/resources/UserData.h"

#include <gmock/gmock.h>

#include <limits>

#include "activity/pass/BattlePassSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "engine/time/Clock.h"
#include "network/BIManager.h"
#include "network/MirelBI.h"
#include "protocol/ProtocolText.h"
#include "protocol/bi.pb.h"
#include "protocol/rovanti_bi.pb.h"
#include "scenes/SceneFsm.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/GoodsText.h"
#include "storage/resources/ItemData.h"
#include "storage/resources/ResourceEvents.h"
#include "storage/resources/spare/BoostModel.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "tilegame/GameApp.h"
#include "tilegame/progression/LevelChestData.h"
#include "util/DateTime.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int highest = std::numeric_limits<int>::max();
constexpr auto reason = BiEventRovanti::ITEM_CHANGE_REASON_SPIN;

std::string Words(const auto& list) { return fmt::format("{}", fmt::join(list.begin(), list.end(), " ")); }

// A new player with full energy, who listens to everything that his purse tells.
class UserDataTest : public SaveTest {
protected:
    // The order matters: the table must be in place before InitConfigs reads it, and the energy is
    // filled before anyone listens, so that this change isn't collected. The launch event makes
    // sure that a last report exists, from which Told can count on.
    UserDataTest() {
        files["Configs/Home/globaldata"] =
            R"({"global": [{"MaxUserEnergy": 5, "EnergyRefillTime": 1800, "EnergyRefillAmount": 1,
                            "EnergyGemPrice": 20}], "resource": [],
                "boosts": [{"id": 2, "initAmount": 3}, {"id": 3, "initAmount": 1}]})";
        MainDataConfigManager::Instance().InitConfigs();
        Clock::SetWallTime(1'900'000'000'000);
        Start();
        Energy().SetEnergyFull();
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_LAUNCH_APP);
        lastReport_ = BIManager::Instance().WaitingEvents().back();
        Listen<CoinChangedEvent>("COIN_CHANGED");
        Listen<DiamondChangedEventd>("DIAMOND_CHANGED");
        Listen<EnergyChangedEvent>("ENERGY_CHANGED");
        EventDispatcher::Instance().AddEventListener("global_BagChanged", [this](const BaseEvent& event) {
            const auto& numbers = static_cast<const EventData&>(event).Integers;
            told_.push_back(fmt::format("{} {} was {}", event.type, numbers.at(1), numbers.at(2)));
        });
    }

    static UserData& Purse() { return UserData::Instance(); }
    static EnergyModel& Energy() { return EnergyModel::Instance(); }

    // What the others have heard since the last time: events first, then reports.
    std::vector<std::string> Told() {
        Frame();
        const auto waiting = BIManager::Instance().WaitingEvents();
        // The exchange hands the old mark to the search and moves the mark to the newest report in
        // the same step. The queue must not be empty here, as back() needs an element.
        const auto known = std::ranges::find(waiting, std::exchange(lastReport_, waiting.back()));
        // If the marked report has already left the queue, whatever still waits there is newer and
        // is taken from the beginning.
        for (auto event = known == waiting.end() ? waiting.begin() : known + 1; event != waiting.end();
             ++event) {
            QuorraKit::Network::API::Protocol::BiEventRovanti report;
            report.ParseFromString((*event)->payload());
            const auto& change = report.item_change();
            told_.push_back(
                fmt::format("{} {:+} = {}", ValueText(change.item()), change.amount(), change.current()));
        }
        return std::exchange(told_, {});
    }

private:
    template <class Event>
    void Listen(const char* key) {
        EventDispatcher::Instance().AddEventListener(key, [this](const BaseEvent& event) {
            // The cast checks nothing, so a key has to be registered with the very event type that
            // is sent under it.
            const auto& change = static_cast<const Event&>(event);
            told_.push_back(
                fmt::format("{} {:+} = {}", event.type, change.ChangedNumber, change.CurrentNumber));
        });
    }

    Global<UserData> userData_;
    Global<BattlePassSubSystem> battlePass_;
    std::vector<std::string> told_;
    // Reports are recognised by their address. Holding a share keeps the marked one alive, so a
    // later report can't get the same address and be taken for it.
    std::shared_ptr<const BIManager::BiEvent> lastReport_;
};

// The cases build on each other, so their order counts. Coins go 30, 50, 5, and then a price of 6
// is refused without a word. Adding 10 energy to 3 tells +2, since only what really changed is
// told. Unlimited time is told as a change of 0, and while it runs, spending energy costs and
// tells nothing.
TEST_F(UserDataTest, EachChangeIsToldAndReportedOnce) {
    const struct {
        std::function<void()> change;
        std::vector<std::string> told;
    } cases[] = {
        {[] { Purse().AddRes(ResourceId::Coin, 30, reason); }, {"COIN_CHANGED +30 = 30", "Coin +30 = 30"}},
        {[] { CoinModel::Instance().AddCoin(20, reason, true); }, {"COIN_CHANGED +20 = 50", "Coin +20 = 50"}},
        {[] { CoinModel::Instance().CostCoin(45, reason); }, {"COIN_CHANGED -45 = 5", "Coin -45 = 5"}},
        {[] { CoinModel::Instance().CostCoin(6, reason); }, {}},
        {[] { Purse().AddRes(ResourceId::Diamond, 9, reason); },
         {"DIAMOND_CHANGED +9 = 9", "Diamond +9 = 9"}},
        {[] { DiamondModel::Instance().AddDiamond(1, reason, true); },
         {"DIAMOND_CHANGED +1 = 10", "Diamond +1 = 10"}},
        {[] { DiamondModel::Instance().CostDiamond(4, reason, true); },
         {"DIAMOND_CHANGED -4 = 6", "Diamond -4 = 6"}},
        {[] { DiamondModel::Instance().CostDiamond(7, reason, true); }, {}},
        {[] { Purse().CosumeRes(ResourceId::Energy, 2, reason); },
         {"ENERGY_CHANGED -2 = 3", "Energy -2 = 3"}},
        {[] { Energy().AddEnergy(10, reason); }, {"ENERGY_CHANGED +2 = 5", "Energy +2 = 5"}},
        {[] { Energy().CostEnergy(1, reason); }, {"ENERGY_CHANGED -1 = 4", "Energy -1 = 4"}},
        {[] { Purse().AddRes(ResourceId::RESOURCE_ITEM_MATCH_ID, 2, reason); },
         {"global_BagChanged 2 was 0", "Remove +2 = 2"}},
        {[] { Purse().AddRes(ResourceId::ThanksGivingCoin, 8, reason); }, {"PumpkinCoin +8 = 8"}},
        {[] { Purse().AddRes(ResourceId::infinity_energy, 3600, reason); },
         {"ENERGY_CHANGED +0 = 4", "EnergyInfinite +3600 = 3600"}},
        {[] { Energy().CostEnergy(1, reason); }, {}},
    };
    for (const auto& [change, told] : cases) {
        change();
        EXPECT_EQ(Told(), told);
    }
}

TEST_F(UserDataTest, AmountsStopAtTheirEnds) {
    // Taking 8 from 5 stops at 0, and adding 8 to one below the largest int stops at the largest
    // instead of wrapping round to a negative amount.
    for (const int id : {2, 101, 201, 49901, 77}) {
        const auto resource = ResourceId(id);
        Purse().SetRes(resource, 5);
        Purse().CosumeRes(resource, 8, reason);
        EXPECT_EQ(Purse().GetRes(resource), 0) << id;
        Purse().SetRes(resource, highest - 1);
        Purse().AddRes(resource, 8, reason);
        EXPECT_EQ(Purse().GetRes(resource), highest) << id;
    }
    // Id 77 has no name for the reports, yet its amount is kept. The two complaints come from
    // taking and from adding; SetRes reports nothing.
    EXPECT_EQ(Errors(), "Unknown itemchange bi item 77\nUnknown itemchange bi item 77");
    // Energy behaves differently: a cost of 8 with only 5 there is refused as a whole, and the 5
    // stay.
    Purse().CosumeRes(ResourceId::Energy, 8, reason);
    EXPECT_EQ(Energy().EnergyNumber(), 5);
    // A month is 2'592'000 seconds, which fits an int, but as 2'592'000'000 milliseconds it
    // doesn't. The sum has to be made with 64 bits.
    const int month = 30 * 24 * 3600;
    Purse().AddRes(ResourceId::infinity_energy, month, reason);
    EXPECT_EQ(Purse().GetRes(ResourceId::infinity_energy), month);
}

// Diamonds and energy change together, or not at all.
TEST_F(UserDataTest, BuysAllMissingEnergyAtOnce) {
    // The 20 diamonds pay for the whole refill, not for one piece: four are missing in the first
    // case. One diamond too few, or nothing missing, leaves both amounts as they were.
    const struct {
        int diamonds, energy;
        bool isSold;
    } cases[] = {{20, 1, true}, {19, 1, false}, {20, 5, false}};
    for (const auto& [diamonds, energy, isSold] : cases) {
        Purse().SetRes(ResourceId::Diamond, diamonds);
        Energy().SetEnergy(energy);
        EXPECT_EQ(Energy().BuyEnergyWithDiamond(), isSold);
        EXPECT_EQ(Energy().EnergyNumber(), isSold ? 5 : energy);
        EXPECT_EQ(Purse().GetRes(ResourceId::Diamond), isSold ? 0 : diamonds);
    }
}

TEST_F(UserDataTest, EnergyComesBackWhileTheGameRuns) {
    Energy().SetEnergy(3);
    // Forgets the change to 3 made above, which also began the period of 1800 seconds.
    Told();
    Frame(1799);
    EXPECT_THAT(Told(), IsEmpty());
    Frame(1);
    EXPECT_THAT(Told(), ElementsAre("ENERGY_CHANGED +1 = 4", "Energy +1 = 4"));
}

TEST_F(UserDataTest, AnHourThatHeHasWonOutlastsTheBeginningOfSummerTime) {
    // In this zone the clocks jump from 2:00 to 3:00 on 31 March 2030, which is 1:00 UTC. tzset
    // makes the C library take over the new TZ.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    const std::int64_t change = DateTime(2030, 3, 31, 1).Milliseconds();
    for (const ResourceId hour : {ResourceId::infinity_energy, ResourceId::RemoveAdWithTime}) {
        Clock::SetWallTime(change - 1000);
        Purse().AddRes(hour, 3600, reason);
        Clock::SetWallTime(change + 1000);
        // Two seconds have passed, so 3598 of 3600 are left. An end kept in local time would be
        // wrong by the skipped hour.
        EXPECT_EQ(Purse().GetRes(hour), 3598) << int(hour);
    }
}

TEST_F(UserDataTest, OldDiamondsAreTakenOverOnce) {
    EXPECT_TRUE(
        Manager().ReplaceTree(R"({"StorageTovel": {"diamond": 30, "tovelingDiamond": {"_vc1": 4}}})", 1));
    // The old field's 30 replaces what the new one holds and isn't added to it. After 10 are spent
    // there must be 20: taking the old field over again would bring back the 30.
    EXPECT_EQ(Purse().GetRes(ResourceId::Diamond), 30);
    DiamondModel::Instance().CostDiamond(10, reason, true);
    EXPECT_EQ(Purse().GetRes(ResourceId::Diamond), 20);
}

TEST_F(UserDataTest, ANewPlayerGetsThePropsThatHeLacks) {
    // The table gives three of prop 2 and one of prop 3. He already has seven of prop 3, so these
    // stay seven, and only prop 2 is filled up, in the save as well.
    Purse().SetRes(ResourceId(3), 7);
    GameApp(&SceneObject::Make("Pools")).InitStorage();
    EXPECT_EQ(BoostModel::GetBoostCount(2), 3);
    EXPECT_EQ(BoostModel::GetBoostCount(3), 7);
    EXPECT_EQ(Stored()->M3Game.Bag.Get(2), 3);
}

TEST_F(UserDataTest, FurnitureIsGivenOnce) {
    SceneObject::Make("Scenes").Add<SceneFsm>();
    LevelChestData places{.id = 5, .chestRoom = 1, .resources = {{.id = 400101}, {.id = 400102}}};
    LevelChestData items{.id = 6, .chestRoom = 3, .resources = {{.sid = "sofa"}, {.sid = "lamp"}}};
    // The lamp is refused in the first round already, because the chest of items has just given
    // it. In the second round everything is refused, which makes six complaints in all.
    for (int time = 0; time < 2; ++time) {
        Purse().GainDecoChest(places);
        Purse().GainItemChest(items);
        Purse().GiveNodeItemDirectly("lamp", 3, reason);
        Purse().GiveNodeItemDirectly("rug", 4, reason);
    }
    EXPECT_EQ(Errors(),
              "directly give item lamp already give to player\n"
              "DecoChest reward 5 repeated added\n"
              "item sofa already give to player\n"
              "item lamp already give to player\n"
              "directly give item lamp already give to player\n"
              "directly give item rug already give to player");
    // The chest with two places makes a single report, while sofa, lamp and rug make one each. The
    // second round adds none.
    EXPECT_THAT(Told(), ElementsAre("Node +1 = 1", "Item +1 = 1", "Item +1 = 1", "Item +1 = 1"));
    const StorageMain& main = *Manager().GetStorage<StorageMain>();
    EXPECT_EQ(Words(main.HomeData.GainedNodeItems), "sofa lamp rug");
    EXPECT_EQ(Words(main.HomeData.NewItems), "sofa lamp rug") << "he is shown where it belongs";
    EXPECT_EQ(Words(main.HomeData.NewRoomList), "1 3 4");
    EXPECT_EQ(main.HomeData.NodeItemRoom.Get("rug"), 4);
    EXPECT_EQ(main.InventoryData.ChestGainNodes.Count(), 2);
}

TEST_F(UserDataTest, ItemsAreReadFromTheirTexts) {
    Purse().SetRes(ResourceId::Coin, 40);
    // An entry that can't be read keeps its place with a count of 0, so the positions of the
    // others don't shift. captureCount is what he owned at the time of reading, here 40 coins.
    const auto items = ItemData::ParseList("201,1500;0;302,5400;abc;101");
    ASSERT_EQ(items.size(), 5u);
    EXPECT_EQ(items[0].captureCount, 40);
    EXPECT_EQ(ItemData::GetValueTextFormat(items[0]), "1,500");
    EXPECT_EQ(ItemData::GetValueTextFormat(items[2]), "1h");
    for (const int bad : {1, 3, 4}) EXPECT_EQ(items[std::size_t(bad)].count, 0);
    Forgive(testing::StartsWith("cfg:abc: "));
    Forgive(testing::StartsWith("cfg:101: "));
}

TEST_F(UserDataTest, APriceOfSeveralThingsNeedsAllOfThem) {
    const std::vector<ItemData> price = {{ResourceId::Coin, 30}, {ResourceId::Diamond, 4}};
    EXPECT_TRUE(Purse().CanAford(std::vector<ItemData>()));
    Purse().AddRes(price, reason);
    EXPECT_TRUE(Purse().CanAford(price));
    Purse().CosumeRes(price, reason);
    // Amounts don't go below 0, so a sum of 0 proves that both are used up.
    EXPECT_EQ(Purse().GetRes(ResourceId::Coin) + Purse().GetRes(ResourceId::Diamond), 0);
    Purse().AddRes(ResourceId::Coin, 30, reason);
    EXPECT_FALSE(Purse().CanAford(price));
}

TEST_F(UserDataTest, TimeOnItsWayToTheBarIsHisAndNotShownYet) {
    Purse().AddRes(ResourceId::infinity_energy, 3600, reason);
    // For unlimited time SetRes doesn't replace the amount: the 600 seconds are those still on
    // their way. He has 3600 seconds, and the bar shows 3600 - 600 = 3000.
    Purse().SetRes(ResourceId::infinity_energy, 600);
    EXPECT_EQ(Energy().EnergyUnlimitedLeftTime(), 3'600'000);
    EXPECT_EQ(Energy().EnergyUnlimitedLeftShowTime(), 3'000'000);
}

TEST_F(UserDataTest, APropKnowsHowManyHeHas) {
    const BoostDataJson row{.id = 2};
    Purse().SetRes(ResourceId(2), 7);
    // Props that were bought are counted apart, under the id as text. They don't add to Count,
    // which stays 7 and not 11.
    Manager().GetStorage<StorageTovel>()->BoostsFromIAPData.Set("2", 4);
    BoostModel prop(row);
    EXPECT_EQ(prop.Count, 7);
    Purse().SetRes(ResourceId(2), 6);
    // Count is a copy taken from the purse, and Refresh takes it anew.
    prop.Refresh();
    EXPECT_EQ(prop.Count, 6);
    EXPECT_EQ(BoostModel::GetBoostFromIAPCount(2), 4);
}

TEST_F(UserDataTest, AmountsAreWrittenAsOneReadsThem) {
    const struct {
        ResourceId id;
        int amount;
        const char* text;
    } cases[] = {
        {ResourceId::Coin, 1500, "1500"},
        {ResourceId::Coin, 0, "0"},
        {ResourceId::infinity_energy, 59, "0m"},
        {ResourceId::infinity_energy, 5400, "90m"},
        {ResourceId::infinity_energy, 7200, "2h"},
        {ResourceId::infinity_energy, 172800, "2d"},
        {ResourceId::RemoveAdWithTime, 604800, "7d"},
    };
    for (const auto& [id, amount, text] : cases) EXPECT_EQ(UserData::ParseRewardNumText(id, amount), text);
}

TEST_F(UserDataTest, GoodsThatCantBeReadCostOnlyThemselves) {
    // "#" parts the goods and commas part their fields. The second one lacks its amount, so it is
    // reported and left out, while its neighbours are written back unchanged.
    const std::string text = "101,5#101#400101,1,room";
    const auto goods = GoodsText::Read(text);
    EXPECT_EQ(Errors(), "Can't read the goods 101");
    EXPECT_EQ(GoodsText::Write(goods), "101,5#400101,1,room");
}

}  // namespace
