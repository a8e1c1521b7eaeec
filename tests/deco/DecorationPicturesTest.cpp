/*
 * Takes pictures of a place being bought: its price with and without dragging, the payment, the
 * choice of a piece, the furnished home and the preview. Gallery::Visit first plays a script that
 * furnishes place 400101 and gets past the story, then hands over to Furnish, which goes on with
 * 400102.
 */
#include <gtest/gtest.h>

#include <string>

#include "deco/decorating/UIDecorationMainController.h"
#include "storage/resources/CoinModel.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// A player buys and chooses, and looks at his whole room.
Routine Furnish() {
    const auto tap = [](const char* button) {
        UIManager::Instance()
            .GetOpenedWindowByPath(UINameConst::UIDecorationMain)
            ->SimulateButtonClick(button);
    };
    CoinModel::Instance().SetCoin(800, true);
    // The window is closed and opened again after each change of the flag. False comes last,
    // because the purchase below goes through BuyButton and not through dragging.
    for (const bool isDragged : {true, false}) {
        UINodePurcharsePanel::m_UseDrag = isDragged;
        UIManager::Instance().CloseWindow(UINameConst::UIDecorationMain, true);
        co_await RealSeconds(0.5f);
        UIManager::Instance().OpenHomeWindow(UINameConst::UIDecorationMain, {true});
        tap("ScreenOrigin/FurniturePointButton_400102/PlaceBg");
        co_await RealSeconds(1);
        Gallery::Take(isDragged ? "price to drag" : "price");
    }
    tap("NodePurcharse/BuyGroup/BuyButton");
    co_await RealSeconds(0.5f);
    Gallery::Take("price paid");
    co_await RealSeconds(2);
    Gallery::Take("choice");
    tap("SelectUI/SelectFurnituresGroup/SureSelectButton/SureSelectButton");
    co_await RealSeconds(2);
    UIManager::Instance().CloseWindow(UINameConst::UIStory, true);  // Nobody stands in front.
    Gallery::Take("home furnished");
    // The preview comes last, so the home is pictured before it changes the view.
    UIDecorationMainController::SetPreview(true);
    co_await RealSeconds(1);
    Gallery::Take("preview");
}

TEST(DecorationPictures, AreTaken) {
    Gallery::Visit(
        Gallery::WayHome +
            std::string(
                "tap FurniturePointButton_400101/PlaceBg\ntap NodePurcharse/BuyGroup/BuyButton\n"
                "tap SureSelectButton/SureSelectButton\nwait 120\ntap UIStory/Root/MaskButton\nwait 120\n"),
        Furnish);
}

}  // namespace
