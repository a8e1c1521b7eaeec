/*
 * Takes a picture of the packs in the running game: for each offer it opens the window, waits a
 * second, takes the picture, closes the window and buys the pack to get to the next one.
 */
#include <gtest/gtest.h>

#include "shop/IapDataConfigManager.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// All packs of all offers.
Routine LookAtOffers() {
    UIManager::Instance().CloseWindow(UINameConst::UIStory, true);
    Store store;
    const Videos ads;
    store.currency = "euros";
    auto& offers = PackGroupSubSystem::Instance();
    for (const PackGroup& offer : IapDataConfigManager::Instance().GetAllPackGroup())
        for (offers.OpenPackGroup(offer); offers.IsPackGroupIsOpening(offer.id());) {
            offers.OpenPackUI(offer, PackGroupSubSystem::Reason::Click);
            co_await RealSeconds(1);
            const int pack = offers.GetCurrentPack(offer.id())->id;
            Gallery::Take("pack " + std::to_string(pack));
            UIManager::Instance().CloseWindow(offer.uiPath(), true);
            // The purchase moves the offer to its next pack or, after the last, closes it, and
            // that ends the inner loop.
            offers.PackGroupBought(offer.id(), pack);
        }
}

TEST(PackPictures, AreTaken) {
    Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 60\nwait 200\n",
                   LookAtOffers);
}

}  // namespace
