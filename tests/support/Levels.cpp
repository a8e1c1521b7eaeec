/*
 * Plays levels of the packed game by touch, the way a finger would. The constructor waits for the
 * title, Enter changes to a level, and the taps wait until a tile or a button can be reached
 * before they press its place. Win follows a list of tile ids that is stored for the level, while
 * WorstTile and TapThreeAlike choose from what lies on top of the board. Levels of a test's own
 * are written into the text of the level table, which is then read anew.
 */
#include "support/Levels.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "core/events/EventDispatcher.h"
#include "engine/data/Resources.h"
#include "engine/draw/Renderer.h"
#include "engine/ui/Touch.h"
#include "levels/LevelSources.h"
#include "scenes/SceneStates.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/UIManager.h"
#include "util/PathManager.h"

LevelTest::LevelTest() : GameTest(Files()) {
    Comes([] { return Place() == "Login LoginScene"; });
    Play(0.05f);  // A new player finds something in his purse.
}

// The renderer's size outlives the test, so one that has resized it must not leave that to the
// next.
LevelTest::~LevelTest() { Resize(1365, 768); }

bool LevelTest::CanPlay() { return IsPlaying() && !SceneFsmTileGame::Instance().Pause(); }

void LevelTest::Resize(int width, int height) { Renderer::Choose(Renderer::Target::Nothing, width, height); }

void LevelTest::AddLevels(const std::string& rows, const std::string& groups) {
    AddRows({{"level_config", rows}, {"level_group", groups}});
}

void LevelTest::AddRows(const std::map<std::string, std::string>& rowsOfSections) {
    std::string table = *Resources::Read(PathManager::LevelConfigPath, ResourceKind::Table);
    for (const auto& [section, rows] : rowsOfSections) {
        if (rows.empty()) continue;
        // Finds the quoted name of the section, which must be in the table, and then the place
        // right behind its opening bracket.
        const std::size_t first = table.find('[', table.find('"' + section + '"')) + 1;
        // New rows come first: [] becomes [new], and [old] becomes [new,old]. A comma in an empty
        // list would spoil the JSON.
        table.insert(first, table[first] == ']' ? rows : rows + ",");
    }
    files[PathManager::LevelConfigPath] = table;
    EXPECT_TRUE(M3ConfigManager::Instance().InitConfigs());
    InGameLevelSubSystem::Instance().Init();
}

// Copies layout, difficulty and random state from level 10001. `more` follows a comma, so it must
// hold at least one field.
std::string LevelTest::LikeTheFirst(int id, const std::string& more) {
    const HomeTileLevelConfig& first = *M3ConfigManager::Instance().GetLevelConfig(10001);
    return fmt::format(R"({{"id": {}, "layout": {}, "difficulty": {}, "randomState": "{}", {}}})", id,
                       first.layout, first.difficulty, first.randomState, more);
}

void LevelTest::BePoor() {
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_REVIVE_ID, 0);
    UserData::Instance().SetRes(ResourceId::Diamond, 0);
    // A day in milliseconds: 86400000, which still fits an int.
    EnergyModel::Instance().SetEnergyUnlimitedTimeDirectly(24 * 3600 * 1000);
}

void LevelTest::Enter(int level) {
    LevelDataModel::Instance().SetLevel(level);
    UIManager::Instance().SaveExistWindows();  // Those of the home stay there.
    SceneFsm::Instance().ChangeScene(SceneType::TileGame, {});
}

void LevelTest::Tell(const char* key) { EventDispatcher::Instance().DispatchEvent(key); }

// Press and release each get a frame of their own, so the game sees the finger down before it is
// up again.
void LevelTest::Tap(Vec2 place) {
    Touch::Press(0, place);
    Play(1 / 60.0f);
    Touch::Release(0);
    Play(1 / 60.0f);
}

bool LevelTest::Tap(int id) {
    // The game manager may not be there yet just after Enter, so it is asked for before the board.
    // If the tile can't be reached in time, nothing is tapped.
    if (!Comes([id] { return M3GameManager::Instance() && Board().PlaceToTouch(id); })) return false;
    Tap(*Board().PlaceToTouch(id));
    return true;
}

// Picks the top tile of whose kind the banner holds the fewest. With counts of 2 and 0 it is the
// second; tiles that can't be selected count as 9 and so fall behind. At least one tile must be
// left on top.
int LevelTest::WorstTile() {
    const M3Board& board = Board().Board();
    const auto count = [&](const M3Item* tile) {
        return tile->CanSelect() ? board.Banner().CountOf(tile->kind) : 9;
    };
    return (*std::ranges::min_element(board.TopItems(), {}, count))->id;
}

bool LevelTest::TapThreeAlike() {
    for (int kind = 0; kind < M3GameCollectionBanner::Kinds; ++kind) {
        std::vector<int> alike;
        // The ids are gathered before the first tap, because each tap changes what lies on top.
        for (const M3Item* tile : Board().Board().TopItems())
            if (tile->CanSelect() && tile->kind == kind) alike.push_back(tile->id);
        if (alike.size() < 3) continue;
        return Tap(alike[0]) && Tap(alike[1]) && Tap(alike[2]);
    }
    return false;
}

// Where a finger reaches this button of a window; none as long as it doesn't.
static std::optional<Vec2> PlaceOf(const char* path, const char* button) {
    const UIWindow* window = UIManager::Instance().GetOpenedWindowByPath(path);
    const SceneObject* object = window ? window->Owner().Find(button) : nullptr;
    for (const Touch::Target& target : object ? Touch::Targets() : std::vector<Touch::Target>())
        if (target.object == object) return target.at;
    return {};
}

bool LevelTest::Press(const char* path, const char* button) {
    std::optional<Vec2> place;
    // A window may still be sliding in, so the button must be found in two looks running, less
    // than 1 apart: from 300 to 310 it still moves, from 310 to 310.4 it lies still. The first
    // look has nothing to compare with and never suffices.
    const auto liesStill = [&] {
        const auto before = std::exchange(place, PlaceOf(path, button));
        return place && before && (*place - *before).Length() < 1;
    };
    if (!Comes(liesStill)) return false;
    Tap(*place);
    return true;
}

std::vector<int> LevelTest::Taps(int level) { return LevelSources::Read("content").Taps(level); }

// Stops at the first tile that can't be reached. After the last tap the board may need some frames
// until it is cleared, so that is waited for.
bool LevelTest::Win(int level) {
    for (const int id : Taps(level))
        if (!Tap(id)) return false;
    return Comes([] { return Board().Board().IsCleared(); });
}
