/*
 * Takes pictures of the tile effects and of furniture that does something. One visit starts in a
 * level, where LookAround plays tiles with one set of effects after another and then opens the
 * pause and the effect window; the other starts at home, where LookAtHome puts one piece after
 * another into its room. Both change the saved data first, let the game take it up, and wait
 * before each picture until there is something to see.
 */
#include <gtest/gtest.h>

#include "core/events/EventDispatcher.h"
#include "deco/inventory/InventorySubSystem.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Touch.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "levels/LevelSources.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Gallery.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

constexpr int level = 10012;

// Asks for the place again until the tile can be touched, for at most 10 seconds of game time. If
// it still cannot, value() throws and the visit does not go on with a tap into nowhere.
Routine Tap(int tile) {
    const auto place = [tile] { return M3GameManager::Instance()->PlaceToTouch(tile); };
    const double end = Clock::GameTime() + 10;
    co_await Until([&] { return place() || Clock::GameTime() > end; });
    Touch::Press(0, place().value());
    co_await NextFrame();
    Touch::Release(0);
}

// One effect of each kind after the other, on the board and where the player chooses them.
Routine LookAround() {
    auto& inventory = InventorySubSystem::Instance();
    for (int effect = 1; effect <= 9; ++effect)
        if (!inventory.IsTileEffectOwned(effect)) inventory.GiveTileEffect(effect);
    // Starts the level afresh, because the taps below are followed from the first one on.
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_REPLAY_CURR_LEVEL);
    co_await Seconds(3);
    const std::vector<int> taps = LevelSources::Read("content").Taps(level);
    auto tile = taps.begin();
    for (const int tail : {1, 2, 3}) {
        const std::string name = "effects " + std::to_string(tail);
        StorageInventory& saved = StorageManager::Instance().GetStorage<StorageMain>()->InventoryData;
        // The nine effects are three of each kind: 1 to 3 for the tail, 4 to 6 for the click, 7 to
        // 9 for the crash. Round 2, for example, shows 2, 5 and 8.
        saved.CurTileTailEffect = tail;
        saved.CurTileClickEffect = tail + 3;
        saved.CurTileCrashEffect = tail + 6;
        M3GameManager::Instance()->RefreshTailEffect();
        const M3Board& board = M3GameManager::Instance()->Board();
        // Goes on tapping until the count of crashes rises. The iterator is not set back between
        // rounds, so each one continues where the last stopped.
        for (const int before = board.TileCrashCount(); board.TileCrashCount() == before;) {
            co_await Tap(*tile++);
            co_await Seconds(0.2f);
            Gallery::Take(name + ", flying");
            co_await Seconds(0.45f);
        }
        Gallery::Take(name + ", vanished");
        co_await Seconds(2);
    }
    UIManager::Instance().OpenWindow(UINameConst::UIGamePause);
    co_await RealSeconds(1);
    Gallery::Take("break with effects");
    UIManager::Instance().CloseWindow(UINameConst::UIGamePause, true);
    UIManager::Instance().OpenWindow(UINameConst::UITileEffectInventory);
    for (const char* tab : {"ToggleTail", "ToggleTouch", "ToggleElimate"}) {
        SceneObject::FindActive(tab)->Get<Toggle>()->Set(true);
        co_await Seconds(tab == std::string("ToggleTail") ? 2.2f : 0.45f);
        Gallery::Take(std::string("effect window, ") + tab);
    }
    UIManager::Instance().CloseWindow(UINameConst::UITileEffectInventory, true);
}

// The pieces of furniture that do something. Nobody stands before them and talks.
Routine LookAtHome() {
    // Each line counts as told before the triggers are set up again, so that none of them starts a
    // scene.
    auto& told = StorageManager::Instance().GetStorage<StorageMain>()->StoryData.FinishedStoryTrigger;
    for (const StoryDataConfig& line : StoryDataConfigManager::Instance().GetAllStoryData())
        told.Add(line.id);
    StorySubSystem::Instance().InitStoryTrigger();
    struct Piece {
        int room, place;
        const char* id;
    };
    for (const Piece& piece :
         {Piece{1, 400103, "400103_cake"}, {1, 400110, "400110_fish"}, {3, 400303, "400303_cherry"}}) {
        auto& rooms = RoomManager::Instance();
        rooms.UnLockRoom(piece.room);
        // The room may be used only once the callback has come; until then CurrentInRoom() need
        // not be the one asked for.
        bool stands = false;
        rooms.PrepareRoom(piece.room, [&] { stands = true; });
        co_await Until([&] { return stands; });
        rooms.CurrentInRoom()->SetItem(piece.place, piece.id, false);
        UIManager::Instance().CloseAllWindows();
        co_await Seconds(7);
        Gallery::Take(std::string("home, ") + piece.id);
    }
}

TEST(EffectPictures, AreTakenAtHome) { Gallery::Visit(Gallery::WayHome, LookAtHome); }

TEST(EffectPictures, AreTaken) {
    Gallery::Visit("wins 14\nwait 320\n", LookAround, {"--level", std::to_string(level)});
}

}  // namespace
