/*
 * Buys and closes offers in their real windows, first over a running level and then at home. Store
 * and Videos note in asked what the game wants and leave the answer to the test, which may give it
 * late, twice or when the offer has ended. Open shows an offer with two callbacks that write into
 * heard, so a test can tell a purchase from a closed window. The tests at home keep two of the
 * checks that run when the player comes in, and collect the offers whose windows came up.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <regex>
#include <string>
#include <utility>

#include "engine/data/Resources.h"
#include "engine/draw/Label.h"
#include "engine/objects/Template.h"
#include "engine/time/Clock.h"
#include "home/visit/StateInHome.h"
#include "shop/IapDataConfigManager.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Levels.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "tilegame/board/M3GameHelper.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/PathManager.h"

namespace {

using Reason = PackGroupSubSystem::Reason;

constexpr int start = 1, evening = 3, treats = 4, magnets = 5, energy = 6,
              calmWeek = 8;  // Offers of "Configs/Home/iapdata".

// A level, and offers that open in it.
class PackWindowTest : public LevelTest {
protected:
    PackWindowTest() {
        BePoor();
        Enter(10001);
        // The tests ask whether an offer stops the level, so it has to be playable first.
        EXPECT_TRUE(Comes(CanPlay));
    }

    static PackGroupSubSystem& Offers() { return PackGroupSubSystem::Instance(); }
    static const PackGroup& Offer(int id) { return *IapDataConfigManager::Instance().GetPackGroup(id); }
    UIWindow* Open(int id) {
        // An offer that is already open isn't opened again, so a test can come back to it with the
        // videos that were counted.
        if (!Offers().IsPackGroupIsOpening(id)) Offers().OpenPackGroup(Offer(id));
        UIWindow* window = Offers().OpenPackUI(
            Offer(id), Reason::Lack, [this] { heard += "bought "; }, [this] { heard += "closed "; });
        Play(1);
        return window;
    }
    static void SeeReward() {
        Play(3);
        ASSERT_TRUE(Opened(UINameConst::UIGetReward));
        Opened(UINameConst::UIGetReward)->SimulateButtonClick("");
        Play(1);
    }
    static int Magnets() { return UserData::Instance().GetRes(ResourceId::RESOURCE_ITEM_MATCH_ID); }

    Store store;
    Videos ads;
    std::string heard;
};

TEST_F(PackWindowTest, TheLevelStandsStillWhileHeBuysAndGoesOnAfterwards) {
    for (const PackGroup& offer : IapDataConfigManager::Instance().GetAllPackGroup()) {
        SCOPED_TRACE(offer.id());
        StorageManager::Instance().GetStorage<StorageMain>()->RemoveAd =
            false;  // An earlier one brings that.
        UIWindow* window = Open(offer.id());
        ASSERT_TRUE(window);
        EXPECT_FALSE(CanPlay());
        // The windows name their buy button differently; names that this one doesn't have are
        // passed over.
        for (const char* button : {"Root/ButtonBuyNow", "Root/BuyButton", "Root/ButtonGroup/ButtonBuyNow"})
            if (window->Owner().Find(button)) window->SimulateButtonClick(button);
        const std::string product = store.asked.back();
        // A refusal leaves the window open and calls neither callback. The yes that follows
        // answers the same product, without another tap.
        store.answer(false, product);
        Play(1);
        EXPECT_TRUE(Opened(offer.uiPath())) << "he may try again";
        const int before = Magnets();
        store.answer(true, product);
        SeeReward();
        const PurchaseItem* item = IapDataConfigManager::Instance().GetPurchaseItem(product);
        EXPECT_EQ(Magnets() > before, item->ContainsReward(int(ResourceId::RESOURCE_ITEM_MATCH_ID)));
        EXPECT_TRUE(Offers().IsPackGroupBought(offer.id()));
        EXPECT_FALSE(Opened(offer.uiPath()));
        // A purchase reports itself without a "closed " after it. The exchange also empties the
        // text for the next offer.
        EXPECT_EQ(std::exchange(heard, ""), "bought ");
        EXPECT_TRUE(CanPlay());
    }
}

// Whatever the order in the table, and whether there are diamonds.
TEST_F(PackWindowTest, ShowsUpToThreeThingsDiamondsFirst) {
    // Read before a case changes the file, so each case starts from the untouched table and not
    // from the one before it.
    const std::string table = *Resources::Read(PathManager::IapDataConfigPath, ResourceKind::Table);
    // In the first row the 200 diamonds stand last in the table and come first in the window,
    // without a sign. The third row has four things, and the fourth place, ×3, is left out. The
    // window of treats puts the sign before diamonds too.
    const struct {
        int offer, product;
        const char *things, *amounts, *shown;
    } cases[] = {{start, 31, "2,101", "3,200", "200 ×3 "},
                 {start, 31, "2,3,4", "1,2,3", "×1 ×2 ×3 "},
                 {evening, 33, "2,3,4,101", "1,2,3,200", "200 ×1 ×2 "},
                 {treats, 34, "2,101", "3,200", "×200 ×3 "}};
    for (const auto& [offer, product, things, amounts, shown] : cases) {
        SCOPED_TRACE(things);
        const auto lists =
            fmt::format(R"("bundleItemList":[{}],"bundleItemCountList":[{}])", things, amounts);
        // The group in brackets runs from the product's id to its bundle lists without leaving the
        // object; what follows, up to a square bracket just before the closing brace, is replaced.
        // So this works while the two lists stand at the end of the object.
        const std::regex before(fmt::format(R"re(("id":{},[^}}]*)"bundleItemList.*?\](?=}}))re", product));
        files[PathManager::IapDataConfigPath] = std::regex_replace(table, before, "$1" + lists);
        IapDataConfigManager::Instance().InitConfigs();
        const SceneObject* middle = Open(offer)->Owner().Find("Root/Middle");
        std::string found;
        // Places that have nothing to show stay in the window but are inactive, so they are
        // skipped.
        for (const Label* label : middle->GetAll<Label>())
            if (label->Owner().IsActive() && label->Owner().name == "PropsCount") found += label->text + " ";
        EXPECT_EQ(found, shown);
        UIManager::Instance().Back();
        Play(1);
    }
}

TEST_F(PackWindowTest, WhatHeLacksIsOfferedOnceADayAndThenTheUsualWindowFollows) {
    Offers().OpenPackGroup(Offer(magnets));
    // With none left, using one leads to a window that offers more, and the open offer goes before
    // the usual one.
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_MATCH_ID, 0);
    const auto use = [] {
        M3GameHelper::UseGameProp(int(ResourceId::RESOURCE_ITEM_MATCH_ID), {}, false);
        Play(1);
    };
    use();
    ASSERT_TRUE(Opened(Offer(magnets).uiPath()));
    EXPECT_FALSE(Opened(UINameConst::UIFREEPROPS));
    // Closing the offer without buying leads to the usual window, and closing that gives the level
    // back.
    Opened(Offer(magnets).uiPath())->SimulateButtonClick("Root/CloseButton");
    Play(1);
    ASSERT_TRUE(Opened(UINameConst::UIFREEPROPS));
    Opened(UINameConst::UIFREEPROPS)->SimulateButtonClick("Root/UI/ButtonClose");
    Play(1);
    EXPECT_TRUE(CanPlay());
    // The offer is still open, but it has had its turn today, so the usual window comes at once.
    use();
    EXPECT_FALSE(Opened(Offer(magnets).uiPath()));
    EXPECT_TRUE(Opened(UINameConst::UIFREEPROPS));
}

TEST_F(PackWindowTest, AnOfferThatEndsMeanwhileStillBringsWhatItPromised) {
    UIWindow* window = Open(start);
    window->SimulateButtonClick("Root/ButtonBuyNow");
    // Turns the clock to the offer's end while the store still owes its answer; the update then
    // closes the offer.
    Clock::SetWallTime(CommonUtils::GetUTCTime() + Offer(start).existTimeInMs());
    Offers().UpdateOpeningPackGroup();
    Play(2);
    EXPECT_FALSE(Offers().IsPackGroupIsOpening(start));
    const int before = Magnets();
    // The late yes has to find its way without an open offer: the magnets arrive, the purchase is
    // recorded and the callback is heard.
    store.answer(true, store.asked.back());
    SeeReward();
    EXPECT_EQ(Magnets(), before + 3);
    EXPECT_TRUE(Offers().IsPackGroupBought(start));
    EXPECT_EQ(heard, "bought ");
}

TEST_F(PackWindowTest, SomeVideosBringThePackAlsoWhenItsOfferHasEnded) {
    UIWindow* window = Open(calmWeek);
    const int before = Magnets();
    // Each round first answers the video of the round before, so the last one is still unanswered
    // after the loop. If three were needed, rounds 2 and 3 would answer the first two, and the
    // third answer would come below, after the offer has been closed.
    for (int video = 1; video <= Offer(calmWeek).RVCount(); ++video) {
        if (video > 1) ads.asked.back()(true);
        EXPECT_EQ(Magnets(), before);
        window->SimulateButtonClick("Root/ButtonGroup/ButtonWatchADS");
        Play(1);
    }
    Offers().ClosePackGroup(calmWeek);
    ads.asked.back()(true);
    EXPECT_EQ(Magnets(), before + 1);
    SeeReward();
    EXPECT_EQ(heard, "bought ");
    EXPECT_TRUE(CanPlay());
}

TEST_F(PackWindowTest, AVideoThatComesAfterAllCountsOnce) {
    UIWindow* window = Open(calmWeek);
    const int before = Magnets(), needed = Offer(calmWeek).RVCount();
    for (int video = 1; video <= needed; ++video) {
        window->SimulateButtonClick("Root/ButtonGroup/ButtonWatchADS");
        // The same request is answered twice, first as broken off and then as seen. The no must
        // not use the request up, or the video that was seen would be lost.
        ads.asked.back()(false);
        ads.asked.back()(true);
        Play(1);
    }
    EXPECT_EQ(Magnets(), before + 1);
    // He has seen enough of them, so a further tap must not ask for another video or bring the
    // pack twice.
    window->SimulateButtonClick("Root/ButtonGroup/ButtonWatchADS");
    EXPECT_EQ(int(ads.asked.size()), needed);
    SeeReward();
    EXPECT_EQ(Magnets(), before + 1);
    EXPECT_EQ(heard, "bought ");
    EXPECT_FALSE(Offers().IsPackGroupIsOpening(calmWeek)) << "it comes once";
}

// He closes the window under each of them, and looks at the offer again.
TEST_F(PackWindowTest, EachVideoCountsWhicheverWindowItWasFor) {
    const std::string watch = "Root/ButtonGroup/ButtonWatchADS";
    const int before = Magnets(), needed = Offer(calmWeek).RVCount();
    for (int video = 1; video <= needed; ++video) {
        EXPECT_EQ(Magnets(), before);
        // The video is asked for in one window and answered when another is open. The count
        // therefore has to belong to the offer, and the new window must show it. The pointer is
        // replaced because the first window has been closed.
        UIWindow* window = Open(calmWeek);
        window->SimulateButtonClick(watch);
        window->SimulateButtonClick("Root/ButtonClose");
        Play(1);
        window = Open(calmWeek);
        ads.asked.back()(true);
        Play(1);
        EXPECT_EQ(window->Owner().GetAt<Label>(watch + "/ADSCount/Text")->text,
                  fmt::format("{}/{}", video, needed));
        // After the last video the window is left alone, since it has to go by itself once the
        // reward has been seen.
        if (video < needed) window->SimulateButtonClick("Root/ButtonClose");
        Play(1);
    }
    EXPECT_EQ(Magnets(), before + 1);
    SeeReward();
    EXPECT_FALSE(Opened(Offer(calmWeek).uiPath())) << "he has it";
}

TEST_F(PackWindowTest, WhatComesWithTheHundredthLevelDoesntWaitForALookAtTheHome) {
    // One short of a hundred, so the win below reaches it while he is still in the level.
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 99;
    EXPECT_TRUE(Win(10001));
    EXPECT_TRUE(Comes([] { return Offers().IsPackGroupIsOpening(treats); }));
}

TEST_F(PackWindowTest, AWindowThatCantOpenLeadsOn) {
    files["Prefabs/UI/" + Offer(energy).uiPath()] = "torn";
    // The window may have been loaded before, and a cached one would hide the torn file.
    Templates::ClearCache();
    Offers().OpenPackGroup(Offer(energy));
    // No window can appear, yet the callback has to run, or whatever waits for it would stand
    // still.
    Offers().CheckPopupForLack(PackGroupPopupType::LackOfEnergy, {}, [this] { heard += "closed "; });
    EXPECT_EQ(heard, "closed ");
    EXPECT_TRUE(CanPlay());
    // The torn file is meant to be reported; an error that names this window is let pass.
    Forgive(testing::HasSubstr(Offer(energy).uiPath()));
}

// The real home, with a store and nothing else to tell. He wins three levels between two looks.
class OffersAtHomeTest : public LevelTest {
protected:
    OffersAtHomeTest() {
        // Other checks could bring up windows of their own and take the turn of the offers. They
        // go before ComeHome, so that the first arrival is quiet too.
        std::erase_if(StateInHome::Instance().Checks, [](const HomeCheck& check) {
            return check.tag != "BeginOffers" && check.tag != "CheckGift";
        });
        ComeHome();
    }
    // The checks are kept in a singleton, so the full list is put back for the tests that follow.
    ~OffersAtHomeTest() override { StateInHome::Instance().Checks = HomeChecks(); }

    // The packs that come up by themselves when he comes home so many times.
    std::string Look(int times) {
        std::string came;
        for (int look = 0; look < times; ++look) {
            StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = wins += 3;
            StateInHome::Instance().enterRoom();
            Play(1);
            // An offer may be open without showing itself. CloseWindow tells whether there was a
            // window to close, which is what counts as having come up; the offer itself stays open
            // for the next look.
            for (const PackGroup* offer : PackGroupSubSystem::Instance().GetAllOpeningPackGroup())
                if (UIManager::Instance().CloseWindow(offer->uiPath(), true))
                    came += std::to_string(offer->id());
        }
        return came;
    }

    Store store;
    int wins = 0;
};

TEST_F(OffersAtHomeTest, EachComesOnceADayAsLongAsItIsOpenAlsoWhenTheClockIsSetBack) {
    // Wins go on from row to row, three a look: 39 after the first row, 51 after the second. Offer
    // 1 comes once on each of the first three days and is over on the 4th; offer 3 comes on the
    // 5th and 6th. Back on the 5th it comes once more, because that is another day than the one it
    // was last shown on.
    const struct {
        int day, hour, looks;
        const char* come;
    } visits[] = {{1, 9, 13, ""}, {1, 10, 4, "1"}, {2, 11, 4, "1"}, {3, 12, 1, "1"}, {4, 11, 3, ""},
                  {5, 9, 4, "3"}, {6, 10, 2, "3"}, {5, 12, 2, "3"}, {7, 10, 2, ""}};
    for (const auto& [day, hour, looks, come] : visits) {
        SetDate({2027, 4, day, hour});
        EXPECT_EQ(Look(looks), come) << day << ". at " << hour << ", after " << wins << " levels";
    }
}

// What he lacks at home waits for its turn. An interstitial has had it, and its pack may follow.
TEST_F(OffersAtHomeTest, OnlyThePackAfterAnInterstitialComesAtOnce) {
    const Videos ads;
    auto& offers = PackGroupSubSystem::Instance();
    for (const int id : {energy, calmWeek})
        offers.OpenPackGroup(*IapDataConfigManager::Instance().GetPackGroup(id));
    StateInHome::Instance().Offer([] { return true; });
    std::string heard;
    const auto closed = [&] { heard += "closed "; };
    // The callback is heard at once, so the caller doesn't wait for a window that isn't coming
    // now.
    offers.CheckPopupForLack(PackGroupPopupType::LackOfEnergy, {}, closed);
    EXPECT_EQ(heard, "closed ");
    // This time a window does open, so the callback is held back until Back closes it.
    offers.CheckPopupForLack(PackGroupPopupType::IntSuc, {}, closed);
    EXPECT_EQ(heard, "closed ");
    ASSERT_TRUE(UIManager::Instance().Back());
    Play(1);
    EXPECT_EQ(heard, "closed closed ");
}

}  // namespace
