/*
 * Takes pictures of the title and, with the energy set to zero, of two energy windows, each closed
 * before the next is opened.
 */
#include <gtest/gtest.h>

#include "storage/resources/EnergyModel.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// The title, and what a player sees who has no energy left.
Routine LookAround() {
    Gallery::Take("title");
    EnergyModel::Instance().SetEnergy(0);
    for (const char* window : {UINameConst::UIBuyEnergy, "Common/RewardNWInfinityEnergy"}) {
        UIManager::Instance().OpenWindow(window);
        co_await RealSeconds(1);
        // This compares pointers, not letters, which holds because window was copied from this
        // same constant.
        Gallery::Take(std::string("energy ") + (window == UINameConst::UIBuyEnergy ? "empty" : "unlimited"));
        UIManager::Instance().CloseWindow(window, true);
    }
}

TEST(LoginPictures, AreTaken) { Gallery::Visit("tap AgreeButton\nwait 90\n", LookAround); }

}  // namespace
