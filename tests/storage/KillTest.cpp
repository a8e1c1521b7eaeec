#include <fmt/format.h>

#include <chrono>
#include <random>
#include <thread>

#include "engine/data/Preferences.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Program.h"
#include "home/formats/RoomRows.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/UserDataModel.h"
#include "support/Kills.h"
#include "support/Rooms.h"
#include "support/Saves.h"

// The player's device may end the game at any instant. Here that happens a hundred times, or as often as the
// variable KILLS says: a second process plays, notes down what it does, and is killed in the middle of it.
// The next start has to find everything that was confirmed, and no purchase torn apart.

namespace {

constexpr int gift = 1000;  // Coins of a new player.
constexpr int price = 10;   // Of a prop.
constexpr int prize = 5;    // For a level.
constexpr int prop = 1;

// Places in a room, each of which opens the next and costs as much as a prop. Every second one sends a
// letter. The last one opens the next room, which has letters as well.
std::vector<SmallHome::Node> Places() {
    std::vector<SmallHome::Node> places;
    for (int id = 400101; id < 400199; ++id)
        places.push_back(
            {id, fmt::format(R"("node_Constraint": [{}], "price": {})", id == 400101 ? 0 : id - 1, price)});
    return places;
}
std::string Letters() {
    std::string rows = R"({"id": 50, "roomResID": 4002, "nodeAmount": 99, "content": "201,1"})";
    for (int id = 1; id < 50; ++id)
        rows += fmt::format(R"(, {{"id": {}, "roomResID": 4001, "nodeAmount": {}, "content": "201,1"}})", id,
                            2 * id);
    return R"("room_reward": [)" + rows + "]";
}

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// What the player notes: that he has done so many things, or that so many are safe.
struct Note {
    enum Kind : int { Done, Safe } kind;
    int count = 0;
    double time = 0;
};

int PlacesBought() {
    const auto room = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.Rooms.Get(1);
    return room ? room->NodeInstallOrder.Count() : 0;
}

int ThingsDone() {
    const auto levels = StorageManager::Instance().GetStorage<StorageM3Game>();
    return UserDataModel::Instance().GetResourceAmount(prop) + levels->PlayedLevelIDs.Count() +
           levels->LastPlayedLevel + PlacesBought();
}

// One life of the game, from its start to a kill or an orderly end.
class Player {
public:
    Player(const Diary<Note>& diary, unsigned seed) : diary_(diary), chance_(seed) {}

    void Play(const std::filesystem::path& folder) {
        Preferences::Open(folder);
        const SmallHome home({});
        PlayToTheEnd();
        ObjectWorld::Instance().Clear();
        Preferences::Close();
    }

private:
    void PlayToTheEnd() {
        auto& manager = StorageManager::Instance();
        manager.Init();
        manager.RunOnce(StorageManager::Beginning, [] {
            CoinModel::Instance().AddCoin(gift, BiEventRovanti::ITEM_CHANGE_REASON_GAMEINIT, true);
        });
        SmallHome::ReadTables(Places(), Letters());
        RoomManager::Instance().InitStorage();
        done_ = ThingsDone();
        for (int frame = Below(120); frame > 0; --frame) {
            const double start = Now();
            for (int i = Below(3); i > 0; --i) DoSomething();
            if (Below(10) == 0)
                manager.AfterSaved([this, count = done_] { diary_.Write({Note::Safe, count}); });
            Program::Frame(1.0 / 60);
            std::this_thread::sleep_for(std::chrono::duration<double>(start + 1.0 / 60 - Now()));
        }
        manager.SaveToLocal();
        Preferences::Flush();
        diary_.Write({Note::Safe, done_});
    }

    int Below(int end) { return int(chance_() % unsigned(end)); }

    void DoSomething() {
        const auto levels = StorageManager::Instance().GetStorage<StorageM3Game>();
        switch (Below(kinds_)) {
            case 0:
                levels->LastPlayedLevel += 1;  // Counts nothing and asks for nothing.
                break;
            case 1: {
                auto& bag = UserDataModel::Instance();
                if (!CoinModel::Instance().CostCoin(price,
                                                    BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_BOOST_BUY))
                    return;
                bag.SetResourceAmount(prop, bag.GetResourceAmount(prop) + 1, true);
                break;
            }
            case 2: {
                Room& room = *RoomManager::Instance().GetRoom(1);
                room.UpdateCurrentSuggestNode();
                const bool isLeft = !room.SuggestNodes().empty();
                if (!isLeft || !room.PayAndBuyNode(room.SuggestNodes()[0]->id,
                                                   BiEventRovanti::ITEM_CHANGE_REASON_BUILD, {}))
                    return;
                break;
            }
            default:
                levels->MainLevelCount += 1;
                levels->PlayedLevelCount += 1;
                levels->PlayedLevelIDs.Add(10001);
                CoinModel::Instance().AddCoin(prize, BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_WIN, true);
        }
        diary_.Write({Note::Done, ++done_, Now()});
    }

    const Diary<Note>& diary_;
    std::minstd_rand chance_;
    const int kinds_ = Below(4) ? 4 : 1;  // Some do nothing that has to be saved at once.
    int done_ = 0;
};

class KillTest : public SaveTest, public testing::WithParamInterface<int> {
protected:
    // What a player has noted who is killed after this time.
    std::vector<Note> PlayAndDie(unsigned seed, std::chrono::milliseconds time) const {
        const Diary<Note> diary;
        LiveAndDie([&] {
            DieIn(time);
            Player(diary, seed).Play(folder);
        });
        return diary.Read();
    }

    // What was paid for stands there, and its letters have come.
    static void ExpectFurniture() {
        const auto saved = Manager().GetStorage<StorageMain>();
        const auto room = saved->HomeData.Rooms.Get(1);
        if (!room) return;
        int owned = 0;
        for (const auto& [id, node] : room->Nodes) {
            owned += node->Status == 2;
            EXPECT_EQ(node->Status == 2, !std::string(node->SelectedItemId).empty()) << id;
        }
        EXPECT_EQ(owned, room->NodeInstallOrder.Count());
        EXPECT_EQ(saved->MailData.RoomRewards.Count(), owned / 2);
    }
};

TEST_P(KillTest, NothingIsTornApartAndNothingConfirmedIsLost) {
    const int kills = ShareOfKills(100);
    std::minstd_rand chance(unsigned(GetParam() + 1));
    double oldestLost = 0;
    for (int round = 0; round < kills && !HasFailure(); ++round) {
        const unsigned seed = chance();
        const auto notes = PlayAndDie(seed, std::chrono::milliseconds(chance() % 1300));
        const double end = Now();

        Restart();
        const auto levels = Manager().GetStorage<StorageM3Game>();
        const int props = UserDataModel::Instance().GetResourceAmount(prop);
        const int wins = levels->PlayedLevelIDs.Count();
        const int coins = CoinModel::Instance().CoinNumber();
        if (Preferences::Has(StorageManager::Beginning))
            EXPECT_EQ(coins, gift + prize * wins - price * (props + PlacesBought()));
        else
            EXPECT_EQ(coins + wins + props, 0);
        EXPECT_EQ(levels->MainLevelCount, wins);
        EXPECT_EQ(levels->PlayedLevelCount, wins);
        ExpectFurniture();

        const int kept = ThingsDone();
        double firstLost = end;
        for (const Note& note : notes) {
            if (note.kind == Note::Safe) EXPECT_GE(kept, note.count);
            if (note.kind == Note::Done && note.count > kept) firstLost = std::min(firstLost, note.time);
        }
        oldestLost = std::max(oldestLost, end - firstLost);
        if (PlacesBought() == int(Places().size()))
            Preferences::DeleteAll();  // The next one has something to buy again.
        EXPECT_EQ(Errors(), "");
    }
    std::printf("%d kills; the oldest change that was lost was %.2f s old\n", kills, oldestLost);
}

// Several at a time, each with a folder of its own.
INSTANTIATE_TEST_SUITE_P(Players, KillTest, testing::Range(0, 8));

}  // namespace
