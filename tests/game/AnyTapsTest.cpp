#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/ui/Touch.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "support/PackedWorld.h"
#include "support/PlayedGame.h"
#include "support/Server.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// Whether the back key has led him to the question if he wants to leave the game. That of the loading screen
// may still be there when it is gone.
bool IsAskedToLeave() {
    const auto& windows = UIManager::Instance();
    return windows.GetOpenedWindowByPath(UINameConst::UINotice) ||
           windows.GetOpenedWindowByPath(UINameConst::UIMsgBox);
}

// Whoever taps without sense, a child or a cat, finds the corners that nobody thought of. Now and then it is
// the back key; but the game isn't left that way.
Routine TapAnywhere(int taps, std::vector<std::pair<int, SceneType>>* way) {
    std::minstd_rand random{unsigned(taps)};
    for (int i = 0; i < taps; ++i) {
        const Vec2 place{float(random() % 1365), float(random() % 768)};
        if (IsAskedToLeave()) UIManager::Instance().Back();
        if (random() % 20 == 0)
            Program::PressBack();
        else
            Touch::Press(0, place);
        co_await NextFrame();
        Touch::Release(0);
        co_await Seconds(float(random() % 60) / 60);
        const SceneType scene = SceneFsm::Instance().GetCurrSceneType();
        if (way->empty() || way->back().second != scene) way->push_back({i, scene});
    }
    way->push_back({taps, SceneType::Non});
}

Routine BringCake() {
    const auto saved = StorageManager::Instance().GetStorage<StorageM3Game>();
    saved->CurrentLevelRushActive = 45;
    saved->CurrentLevelRushProgress = 6;
    co_return;
}

// TAPS=100000 plays longer.
void TapThroughTheGame(const std::string& begin, const std::vector<std::string>& options = {}) {
    const char* wish = std::getenv("TAPS");
    const int taps = wish ? std::atoi(wish) : 10000;
    std::vector<std::pair<int, SceneType>> way;  // By the number of taps until then.
    Steps::Register("anywhere", [&](const std::string&) { return [&] { return TapAnywhere(taps, &way); }; });
    Steps::Register("cake", [](const std::string&) { return BringCake; });
    PlayedGame().Play(begin + "anywhere\n", options);
    EXPECT_GT(std::ranges::count(way, SceneType::TileGame, &std::pair<int, SceneType>::second), 1);
    EXPECT_EQ(way.back().first, taps) << "he has left the game";
    for (std::size_t i = 1; i < way.size(); ++i)
        EXPECT_LT(way[i].first - way[i - 1].first, taps / 2) << "stuck in scene " << int(way[i - 1].second);
}

// The whole game, from the consent on.
TEST(AnyTaps, LeadThroughTheGameWithoutAnError) { TapThroughTheGame(""); }

// With friends, news, a store and videos there is more to tap.
TEST(AnyTaps, LeadThroughTheGameWithAServer) {
    const std::filesystem::path folder = testing::TempDir() + "tapped server" + std::to_string(getpid());
    {
        const ServerProcess server(folder);
        TapThroughTheGame("tap UI/AgreeButton\ntap ButtonGroup/PlayButton\nwait 200\nwins 50\n",
                          {"--date", "2030-3-1", "--settings", server.Settings()});
    }
    std::filesystem::remove_all(folder);
}

TEST(AnyTaps, FindNoDeadEndInATrainOrACake) {
    TapThroughTheGame(
        "tap UI/AgreeButton\ntap ButtonGroup/PlayButton\nwait 200\nwins 50\ncake\ndate 2030-3-3\n");
}

// The events of the seasons, from the steps that lead to each of them.
class AnyTapsInSeason : public testing::TestWithParam<std::pair<std::string, std::string>> {};

TEST_P(AnyTapsInSeason, FindNoDeadEnd) {
    const auto [event, date] = GetParam();
    TapThroughTheGame(ReadWhole("tests/activity/" + event + ".steps"), {"--date", date});
}
INSTANTIATE_TEST_SUITE_P(Events, AnyTapsInSeason,
                         testing::Values(std::pair("thanksgiving", "2026-11-10"),
                                         std::pair("christmas", "2026-12-10"),
                                         std::pair("easter", "2027-3-20"), std::pair("valentine", "2027-2-1"),
                                         std::pair("summer_beach", "2027-7-1")),
                         [](const auto& info) { return info.param.first; });

}  // namespace
