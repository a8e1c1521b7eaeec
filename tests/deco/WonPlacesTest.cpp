/*
 * Plays one stretch of the game through its windows: a level is won, then places in three rooms
 * are furnished by tapping bubbles and choices. Tap waits for a button and presses it, TapPlace
 * and Choose hand it the paths, Enter gets a room ready, and FurnishWhatIsWon strings them
 * together. All of it happens in the singletons of one running game, so each step builds on what
 * the earlier ones left there.
 */
#include <gtest/gtest.h>

#include "deco/decorating/UIDecorationMainController.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/ui/Button.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/DiamondModel.h"
#include "support/Gallery.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/AttentionHold.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// Taps a button as soon as it is there, and looks at what comes of it.
Routine Tap(const char* window, std::string button, float seconds) {
    // Searches anew at each call, because the window may open long after the tap was asked for. An
    // empty path means the button on the window itself, and an inactive button counts as none.
    const auto find = [=]() -> Button* {
        UIWindow* open = UIManager::Instance().GetOpenedWindowByPath(window);
        Button* found = !open            ? nullptr
                        : button.empty() ? open->Owner().Get<Button>()
                                         : open->Owner().GetAt<Button>(button);
        return found && found->Owner().IsActive() ? found : nullptr;
    };
    co_await Until([find] { return find() != nullptr; });
    find()->Tap();
    co_await Seconds(seconds);
}

Routine TapPlace(int node, float seconds) {
    return Tap(UINameConst::UIDecorationMain,
               "ScreenOrigin/FurniturePointButton_" + std::to_string(node) + "/PlaceBg", seconds);
}

// The piece is chosen first and the button pressed last, so that the picture shows the choice
// before it is settled. The number goes into the item's name as it is: 1 leads to FurnitureItem1.
Routine Choose(int piece, const char* button) {
    const std::string choice = "SelectUI/SelectFurnituresGroup/";
    co_await Tap(UINameConst::UIDecorationMain,
                 choice + "FurnituresLayout/FurnitureItem" + std::to_string(piece), 1);
    Gallery::Take("won places choice " + std::to_string(piece));
    co_await Tap(UINameConst::UIDecorationMain, choice + button, 3);
}

Routine Enter(int room) {
    bool isThere = false;
    RoomManager::Instance().UnLockRoom(room);
    // The callback writes to a local of this coroutine. That is still alive when the answer comes,
    // as the loop below doesn't end before.
    RoomManager::Instance().PrepareRoom(room, [&] { isThere = true; });
    while (!isThere) co_await NextFrame();
    UIDecorationMainController::UpdateBubbles();
    co_await Seconds(1);
}

// Nobody has anything to tell the player, and no letter lies in front of his room.
void KeepQuiet() {
    StorageMain& saved = *StorageManager::Instance().GetStorage<StorageMain>();
    for (const StoryDataConfig& scene : StoryDataConfigManager::Instance().GetAllStoryData())
        if (!saved.StoryData.FinishedStoryTrigger.Contains(scene.id))
            saved.StoryData.FinishedStoryTrigger.Add(scene.id);
    // Has to follow the loop, so that the triggers are set up with every scene already entered as
    // finished.
    StorySubSystem::Instance().InitStoryTrigger();
    saved.MailData.RoomRewards.Clear();
}

Routine WinAChest() {
    co_await Tap(UINameConst::UIMainGroup, "Root/Bottom/MsgUI/BtnNextGoToLevel", 1);
    // There may be no manager at all before the level has begun, hence the test for null.
    co_await Until([] { return M3GameManager::Instance() && M3GameManager::Instance()->IsPlaying(); });
    LevelDataModel::Instance().GameVictory();
    co_await Tap(UINameConst::UIGameOpenBox, "", 5);
    Gallery::Take("won places chest");
    co_await Tap(UINameConst::UIGameOpenBox, "", 6);
    Gallery::Take("won places home");
}

Routine FurnishWhatIsWon() {
    const auto undisturbed = AttentionHold::Take();
    KeepQuiet();
    co_await WinAChest();
    co_await Enter(1);
    Gallery::Take("won places corner");
    co_await TapPlace(400113, 1);
    co_await Choose(1, "SureSelectButton/SureSelectButton");  // The dog's house, the highest of the four.
    Gallery::Take("won places corner furnished");

    co_await Enter(2);
    CoinModel::Instance().SetCoin(300, true);
    co_await TapPlace(400201, 1);
    co_await Tap(UINameConst::UIDecorationMain, "NodePurcharse/BuyGroup/BuyButton", 3);
    co_await Choose(2, "SureSelectButton/SureSelectButton");
    Gallery::Take("won places along with a bed");

    RoomManager::Instance().UnLockRoom(3);
    RoomManager::Instance().GetRoom(3)->DebugFinish();
    // Once more, because room 3 has been unlocked and finished since the first call.
    KeepQuiet();
    DiamondModel::Instance().SetDiamondNumber(70);
    co_await Enter(3);
    Gallery::Take("won places garden");
    co_await TapPlace(400315, 1);
    co_await Choose(0, "BuyButton");
    Gallery::Take("won places garden furnished");
    // Of the 70 diamonds set above, 60 were paid for the piece.
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), 10);

    const auto isHis = [](int room, int place) {
        return RoomManager::Instance().GetRoom(room)->Data().IsNodeOwned(place);
    };
    // In room 2 the place tapped was 400201, but 400212 is asked for: the one that comes along
    // with it.
    EXPECT_TRUE(isHis(1, 400113) && isHis(2, 400212) && isHis(3, 400315));
}

// A player wins a chest, gets something along with a bed, and pays with diamonds.
TEST(WonPlaces, AreFurnished) {
    Gallery::Visit(Gallery::WayHome + std::string("wins 14\nfurnish\nwait 300\n"), FurnishWhatIsWon);
}

}  // namespace
