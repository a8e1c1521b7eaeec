/*
 * Buys the furniture on sale in three rooms, one after the other, and takes a picture at each
 * stage. Every round goes from the unlocked room through the shop, the store's answer and the
 * reward to the choice at the new place. The steps build on one another: a window has to be open
 * before its button can be tapped, and the pauses let it come to rest for the picture.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <string>

#include "home/rooms/RoomManager.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// A player buys what each of the rooms sells, and chooses a piece for it.
Routine BuyAll() {
    Store store;
    // Room number to the place its shop sells. The place also ends the name of the bubble: room 1
    // leads to FurniturePointButton_400112.
    const std::map<int, int> places{{1, 400112}, {2, 400211}, {3, 400314}};
    for (const auto& [id, place] : places) {
        RoomManager::Instance().UnLockRoom(id);
        bool stands = false;
        // The callback writes to a local of this round, so the routine waits until it has been
        // called.
        RoomManager::Instance().PrepareRoom(id, [&] { stands = true; });
        while (!stands) co_await NextFrame();
        RoomManager::Instance().CurrentInRoom()->Data().Reset();  // He has bought it in another language.
        const std::string name = "furniture shop " + std::to_string(id);
        UIWindow* shop = UIManager::Instance().OpenWindow(UINameConst::UIFurnitureShop);
        co_await RealSeconds(1);
        Gallery::Take(name);
        shop->SimulateButtonClick(
            "Root/UI/Scroll View/Viewport/Content/ShopFurnitureBigItemGroup/"
            "ShopFurnitureBigItem/ButtonGroup/ButtonBuy");
        store.answer(true, store.asked.back());
        co_await RealSeconds(2);
        Gallery::Take(name + " bought");
        UIManager::Instance()
            .GetOpenedWindowByPath(UINameConst::UIFurnitureShopBuyReward)
            ->SimulateButtonClick("");
        co_await RealSeconds(1);
        Gallery::Take(name + " sold out");
        shop->SimulateButtonClick("Root/ButtonClose");
        co_await RealSeconds(1.5f);
        Gallery::Take(name + " place");
        UIWindow* home = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIDecorationMain);
        home->SimulateButtonClick(fmt::format("ScreenOrigin/FurniturePointButton_{}/PlaceBg", place));
        co_await RealSeconds(1.5f);
        Gallery::Take(name + " choice");
        home->SimulateButtonClick("SelectUI/SelectFurnituresGroup/SureSelectButton/SureSelectButton");
        co_await RealSeconds(3);
        Gallery::Take(name + " furnished");
        EXPECT_NE(RoomManager::Instance().CurrentInRoom()->Data().GetNodeSelectedItemId(place), "");
    }
}

TEST(FurnitureShopPictures, AreTaken) { Gallery::Visit(Gallery::WayHomeAfter(60), BuyAll); }

}  // namespace
