#include <gtest/gtest.h>
#include <signal.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "deco/inventory/InventorySubSystem.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "home/rooms/RoomManager.h"
#include "levels/LevelSources.h"
#include "storage/StorageManager.h"
#include "storage/resources/CoinModel.h"
#include "support/Kills.h"
#include "tilegame/progression/InGameLevelSubSystem.h"

namespace {

// What the player has worked for.
struct Belongings {
    int coins = 0, pieces = 0, level = 0, tail = 0;

    static Belongings Now() {
        auto& rooms = RoomManager::Instance();
        const Room* room = rooms.Inited() ? rooms.MaxUnlockedRoom() : nullptr;
        return {CoinModel::Instance().CoinNumber(), room ? room->Data().GetFinishedNodeCount() : 0,
                InGameLevelSubSystem::Instance().GetCurLevelID(),
                InventorySubSystem::Instance().CurTileTailEffectID()};
    }
    bool operator==(const Belongings&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Belongings& all) {
        return out << all.coins << " coins, " << all.pieces << " pieces, level " << all.level << ", tail "
                   << all.tail;
    }
};

Routine Tell(const Diary<Belongings>* diary) {
    // A run without a window plays seconds in an instant, and the disk needs its time.
    bool isSaved = false;
    StorageManager::Instance().AfterSaved([&] { isSaved = true; });
    co_await Until([&] { return isSaved; });
    diary->Write(Belongings::Now());
}

Routine Die() {
    raise(SIGKILL);
    co_return;
}

// The whole game, in one life after another. Each begins with what the one before has left, and is killed in
// the middle of something.
class KilledGameTest : public testing::Test {
protected:
    KilledGameTest() { std::filesystem::create_directories(folder_); }
    ~KilledGameTest() override { std::filesystem::remove_all(folder_); }

    // Plays these steps, and is killed then. Each "tell" among them, and the end, gives what he has by then.
    std::vector<Belongings> PlayAndDie(const std::string& steps) const {
        std::ofstream(folder_ / "steps") << steps << "\ntell\ndie\n";
        const Diary<Belongings> diary;
        LiveAndDie([&] {
            Steps::Register("tell", [&](const std::string&) { return [&] { return Tell(&diary); }; });
            Steps::Register("die", [](const std::string&) { return Die; });
            Program::Run(
                {"--headless", "--content", "build/pack", "--data", folder_, "--steps", folder_ / "steps"},
                "killed game", [] { Scenes::Load("Start"); });
            ADD_FAILURE() << "it came to an end before";
        });
        return diary.Read();
    }

private:
    const std::filesystem::path folder_ = testing::TempDir() + "killed game" + std::to_string(getpid());
};

TEST_F(KilledGameTest, TheNextStartFindsAllThatWasPaidForOrWon) {
    const std::string home = "tap ButtonGroup/PlayButton\nwait 200\ntell\n";
    const std::string level = home + "tap MsgUI/BtnNextGoToLevel\n";
    const std::string buy = "tap FurniturePointButton_400101/PlaceBg\ntap NodePurcharse/BuyGroup/BuyButton\n";
    const std::vector<int> taps = LevelSources::Read("content").Taps(10001);
    std::string allTiles;
    for (const int tile : taps) allTiles += "tile " + std::to_string(tile) + "\n";
    // A hand points at the first three.
    const std::string someTiles =
        "tap GuideMask/Hole\ntap GuideMask/Hole\ntap GuideMask/Hole\ntile " + std::to_string(taps[3]) + "\n";

    const std::pair<const char*, std::string> ends[] = {
        {"on the title", "tap UI/AgreeButton\nwait 300"},
        {"in the film", "tap ButtonGroup/PlayButton\nwait 100"},
        {"in the first scene", home},
        // The scene comes again, and a hand points at the sofa and at its price.
        {"while the price flies away",
         home + "tap UIStory/Root/MaskButton\ntap GuideMask/Hole\ntap GuideMask/Hole\nwait 30"},
        {"in the room list", home + "tap MsgUI/BtnRoomList\nwait 60"},
        {"before the look of what he bought is chosen", home + buy + "tap FurnituresLayout/FurnitureItem3"},
        // First he hears what he was to hear about the sofa, and a hand leads him on.
        {"in a level", home + "tap UIStory/Root/MaskButton\ntap GuideMask/Hole\n" + someTiles},
        {"at the victory", level + allTiles + "wait 120"},
        {"with a new tail for his tiles", home + "effect 3"},
        {"when he has chosen none", home + "window Tile/UIInventoryEffect\nwait 30\ntap Content/Item"},
        {"at home", home},
    };
    Belongings left;
    for (const auto& [place, steps] : ends) {
        SCOPED_TRACE(std::string("killed ") + place);
        const auto told = PlayAndDie(steps);
        ASSERT_FALSE(HasFailure());
        if (told.size() > 1) EXPECT_EQ(told[0], left) << "this is how the home was found";
        left = told.back();
    }
    EXPECT_EQ(left, (Belongings{100, 1, 10002, 0}));
}

}  // namespace
