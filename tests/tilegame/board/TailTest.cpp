/*
 * Checks the effect that trails behind tiles, first on the board through taps, props and replays,
 * then through the windows where a player chooses it. ExpectTails compares the state of each tile
 * view with its emitter, and is called again after whatever might have mixed up the tiles. A
 * choice made in the saved data reaches the tiles with a replay, one made in the window when play
 * goes on.
 */
#include <gmock/gmock.h>

#include "deco/inventory/InventorySubSystem.h"
#include "engine/draw/Emitter.h"
#include "engine/ui/Button.h"
#include "scenes/SceneStates.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Levels.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/board/M3ItemView.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// The numbers are the ids of the effects in the inventory and in the saved data; 0 there means no
// tail.
enum Effect { Petals = 1, Bubbles = 2 };

// What trails behind the tiles of a board.
class TailTest : public LevelTest {
protected:
    static StorageInventory& Saved() {
        return StorageManager::Instance().GetStorage<StorageMain>()->InventoryData;
    }

    static const Emitter* TailOf(const M3ItemView& view) { return view.m_Body->GetAt<Emitter>("TailEffect"); }
    // All open tiles have this tail, those in the seats too, and no covered one shows any.
    static void ExpectTails(const std::string& sprite) {
        int open = 0;
        for (const M3ItemView* view : Board().m_LayerRootTr->GetAll<M3ItemView>()) {
            const M3ItemState state = view->Item()->state;
            // A vanishing tile may have its tail or not, so it is passed over.
            if (state == M3ItemState::TweeningHide) continue;
            const Emitter* tail = TailOf(*view);
            // A covered tile may lack the emitter or have it switched off; both count as no tail.
            const bool isShown = tail && tail->Owner().IsActive();
            EXPECT_EQ(isShown ? tail->sprite.name : "", state == M3ItemState::Overlap ? "" : sprite)
                << "tile " << view->Item()->id;
            open += state != M3ItemState::Overlap;
        }
        // Without an open tile the loop would have proved nothing.
        EXPECT_GT(open, 0);
    }
    static void Use(int prop) {
        // The prop is put into the player's stock first, so that there is one to use.
        UserData::Instance().SetRes(ResourceId(prop), 1);
        M3GameHelper::UseGameProp(
            prop, [] {}, false);
    }
};

TEST_F(TailTest, OpenTilesHaveOneWhateverHappensToThem) {
    InventorySubSystem::Instance().GiveTileEffect(Petals);
    Enter(10012);
    ASSERT_TRUE(Comes(CanPlay));
    ExpectTails("petal");

    const int tile = WorstTile();
    ASSERT_TRUE(Tap(tile));
    // After 0.1 seconds the tile is still flying. An emitter with an area has left something
    // behind it, and a resting tile must not have done so.
    Play(0.1f);
    for (const M3ItemView* view : Board().m_LayerRootTr->GetAll<M3ItemView>())
        if (TailOf(*view))
            EXPECT_EQ(TailOf(*view)->Bounds().width > 0, view->Item()->id == tile) << view->Item()->id;
    ExpectTails("petal");

    Play(1);
    Use(1);  // Back to the board.
    Forgive(testing::HasSubstr("Unknown itemchange bi item 1"));
    Play(1);
    ExpectTails("petal");
    Use(3);  // A shuffle.
    Play(3);
    ExpectTails("petal");

    // The cast gives both pairs the same type, which the list needs. The second pair takes the
    // tail away again.
    for (const auto& [effect, sprite] : {std::pair(int(Bubbles), "bubble"), std::pair(0, "")}) {
        Saved().CurTileTailEffect = effect;
        Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
        // Lets the replay begin, so that the wait doesn't end on the board before it.
        Play(0.1f);
        ASSERT_TRUE(Comes(CanPlay));
        ExpectTails(sprite);
    }
}

TEST_F(TailTest, ABreakLeadsOwnersOfAnEffectToTheirChoice) {
    Enter(10012);
    ASSERT_TRUE(Comes(CanPlay));
    const auto opened = [](const char* path) { return UIManager::Instance().GetOpenedWindowByPath(path); };
    // Asking opens the break and leaves it open, so the test has to press Continue before it can
    // play on.
    const auto isOffered = [&] {
        UIManager::Instance().OpenWindow(UINameConst::UIGamePause);
        return opened(UINameConst::UIGamePause)->Owner().Find("Root/UI/Middle/ButtonEffect")->IsActive();
    };
    EXPECT_FALSE(isOffered());
    ASSERT_TRUE(Press(UINameConst::UIGamePause, "Root/UI/ButtonContinue"));
    ASSERT_TRUE(Comes(CanPlay));
    for (const int effect : {Petals, Bubbles}) InventorySubSystem::Instance().GiveTileEffect(effect);
    EXPECT_TRUE(isOffered());

    ASSERT_TRUE(Press(UINameConst::UIGamePause, "Root/UI/Middle/ButtonEffect"));
    ASSERT_TRUE(Comes([&] { return opened(UINameConst::UITileEffectInventory); }));
    const SceneObject& list = *opened(UINameConst::UITileEffectInventory)
                                   ->Owner()
                                   .Find("Root/RoomInformation/TailItem/Scroll View/Viewport/Content");
    ASSERT_EQ(list.ChildCount(), 3) << "none, petals and bubbles";
    // The first entry is the one for no effect, so the petals are the second, at index 1.
    list.Child(1).Get<Button>()->Tap();
    EXPECT_EQ(InventorySubSystem::Instance().CurTileTailEffectID(), Petals);
    Play(1);
    // The level still stands while the window for choosing is open; leaving it leads straight back
    // to play.
    EXPECT_FALSE(CanPlay());
    ASSERT_TRUE(Press(UINameConst::UITileEffectInventory, "Root/BtnDisplayReturn"));
    ASSERT_TRUE(Comes(CanPlay)) << "back in the level, not in the break";
    ExpectTails("petal");
}

}  // namespace
