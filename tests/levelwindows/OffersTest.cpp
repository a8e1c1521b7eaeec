/*
 * Checks what is sold during a level: a handful of props in a window, and the parcel of the
 * balloon beside the board. The tests click through the windows of a running level and compare
 * diamonds, coins and props before and after, and whether the game is paused. Videos and Store
 * keep the requests made to them, and the test answers these itself, so an answer can come late or
 * twice. Hang has to come before Open, which clicks on the balloon.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "ads/AdDataConfigManager.h"
#include "ads/UserTypeRules.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/draw/Label.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "levelwindows/offers/Parcel.h"
#include "scenes/SceneStates.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "storage/resources/UserDataModel.h"
#include "support/Levels.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/PlayEnd.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

namespace {

class OffersTest : public LevelTest {
protected:
    OffersTest() {
        Enter(10001);
        Comes(IsPlaying);
    }

    // Three for 27 diamonds, which isn't the usual price.
    static UIWindow& OfferMagnets() {
        // A copy, so that the table keeps its usual price. The amount is for a single prop: 9 for
        // each of 3 makes 27.
        BoostDataJson boost = *MainDataConfigManager::Instance().GetBoost(2);
        boost.costAmount = 9;
        return *UIManager::Instance().OpenWindow(UINameConst::UIFREEPROPS, {boost});
    }
    // What stands on the button that buys, alone or beside the one for a video.
    static std::string Price(const UIWindow& offer, bool hasVideo) {
        // With a video on offer the button sits one group deeper. A wrong hasVideo looks in a
        // place where there is no label to read.
        const std::string group = hasVideo ? "Root/UI/ButtonGroup" : "Root/UI";
        return offer.Owner().GetAt<Label>(group + "/ButtonPlayOn/DiamondCount/Text")->text;
    }
    static int Magnets() { return UserDataModel::Instance().GetResourceAmount(2); }
    static bool IsPaused() { return SceneFsmTileGame::Instance().Pause(); }
    // Looks at a reward, and leaves it.
    static void TakeReward() {
        // A failing ASSERT leaves only this helper, and the test that called it goes on.
        ASSERT_TRUE(Comes([] { return Opened(UINameConst::UIGetReward); }));
        EXPECT_TRUE(IsPaused());
        Play(2);
        Tap(Vec2{600, 100});
        Play(1);
    }
};

TEST_F(OffersTest, AHandfulOfPropsForAllDiamonds) {
    const int before = Magnets();
    DiamondModel::Instance().SetDiamondNumber(27);
    UIWindow& offer = OfferMagnets();
    EXPECT_EQ(Price(offer, false), "27");
    offer.SimulateButtonClick("Root/UI/ButtonPlayOn");
    // The first click has spent all 27. This one comes before the window has gone, and must
    // neither give more nor lead to the message about missing diamonds.
    offer.SimulateButtonClick("Root/UI/ButtonPlayOn");
    EXPECT_EQ(Magnets(), before + 3);
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), 0);
    // The props were his before this window came. The same count afterwards shows that looking at
    // the reward doesn't give them a second time.
    TakeReward();
    EXPECT_FALSE(IsPaused());
    EXPECT_EQ(Magnets(), before + 3);
}

TEST_F(OffersTest, WhatCostsNothingIsFree) {
    DiamondModel::Instance().SetDiamondNumber(0);
    const int before = Magnets();
    // Three times zero is zero, which even an empty purse can pay, and the full count of three is
    // given.
    EXPECT_TRUE(M3GameHelper::BuyGameProps({.id = 2, .costAmount = 0, .buyCount = 3}));
    EXPECT_EQ(Magnets(), before + 3);
}

TEST_F(OffersTest, OneDiamondTooFewLeadsOutAndBack) {
    const int before = Magnets();
    DiamondModel::Instance().SetDiamondNumber(26);
    OfferMagnets().SimulateButtonClick("Root/UI/ButtonPlayOn");
    ASSERT_TRUE(Comes([] { return Opened(UINameConst::UIMsgBox); }));
    EXPECT_TRUE(IsPaused());
    // The way out of the message leads back to the offer, which must then be closed by its own
    // button before the game goes on. The 26 diamonds stay whole, as nothing is paid in part.
    Opened(UINameConst::UIMsgBox)->SimulateButtonClick("GeneralPopupContent/ButtonGroup/ButtonOK");
    ASSERT_TRUE(Comes([] { return Opened(UINameConst::UIFREEPROPS); }));
    Opened(UINameConst::UIFREEPROPS)->SimulateButtonClick("Root/UI/ButtonClose");
    Play(0.5f);
    EXPECT_FALSE(IsPaused());
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), 26);
    EXPECT_EQ(Magnets(), before);
}

TEST_F(OffersTest, AVideoIsAskedForOnce) {
    Videos videos;
    UIWindow& offer = OfferMagnets();
    EXPECT_EQ(Price(offer, true), "27");
    const auto watch = [&] { offer.SimulateButtonClick("Root/UI/ButtonGroup/ButtonWatch"); };
    watch();
    // The first request has no answer yet, so this click must not make another.
    watch();
    ASSERT_EQ(videos.asked.size(), 1);
    // An answer of false leaves the offer open and the button ready, and the next click makes the
    // second request. Only true ends the offer.
    videos.asked[0](false);
    EXPECT_TRUE(Opened(UINameConst::UIFREEPROPS));
    watch();
    ASSERT_EQ(videos.asked.size(), 2);
    videos.asked[1](true);
    Play(0.5f);
    EXPECT_FALSE(Opened(UINameConst::UIFREEPROPS));
    EXPECT_FALSE(IsPaused());
}

TEST_F(OffersTest, OnlyWhoHasNoPropLeftIsOfferedSome) {
    const Videos videos;
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 20;
    // The order matters: with one of each left nothing opens, and that look doesn't use up the
    // offer. With none left it does open.
    for (const int left : {1, 0}) {
        for (const auto prop : {ResourceId::RESOURCE_ITEM_MATCH_ID, ResourceId::RESOURCE_ITEM_REFRESH_ID})
            UserData::Instance().SetRes(prop, left);
        AdSubSystem::Instance().Check4InGamePropUI();
        EXPECT_EQ(Opened(UINameConst::UIFREEPROPS) != nullptr, left == 0);
    }
    UIManager::Instance().CloseWindow(UINameConst::UIFREEPROPS, true);
    // Both props still stand at zero and the window is gone, so only the offer already made can
    // keep it from opening again.
    AdSubSystem::Instance().Check4InGamePropUI();
    EXPECT_FALSE(Opened(UINameConst::UIFREEPROPS)) << "not in each level";
}

// ---- Balloons ----

class ParcelTest : public OffersTest {
protected:
    // The table belongs to a singleton and outlives the test. Left filled, it would hang balloons
    // in the tests that follow.
    ~ParcelTest() override { AdDataConfigManager::Instance().table = {}; }

    // A balloon with five coins and a whirl comes down beside the board. Types: 1 diamonds, 2 videos.
    static void Hang(int buyType, int price, int seconds = 60) {
        // The price depends on the type: Hang(1, 10) asks for 10 diamonds, Hang(2, 3) for three
        // videos. Type 3 is paid with money.
        auto& ads = AdDataConfigManager::Instance().table;
        ads.common = {{.userGroup = 101, .platform = 200, .balloonMaxCount = 9, .ballonOpen = {1}}};
        // This row goes through fmt::format, where a doubled brace gives a single one. The bonus
        // rows don't, and have single braces. Their ids 1 and 2 are what "rewards" names.
        AddRows({{"balloon", fmt::format(R"({{"id": 1, "levelGroups": [-1], "chance": 100, "time": {}, )"
                                         R"("endTime": 999, "rewards": "1,2", "maxCount": 2, "buyType": {}, )"
                                         R"("buyParam": {}}})",
                                         seconds, buyType, price)},
                 {"balloonbonus",
                  R"({"id": 1, "rewardid": 201, "num": 5}, {"id": 2, "rewardid": 3, "num": 1})"}});
        // The level from the constructor began without these rows. A new one has to begin, since a
        // level asks at its start which balloons it may have.
        Board().PlayLevel();
        ASSERT_TRUE(Comes(IsPlaying));
        // The balloon doesn't hang there from the start, but comes after tiles have been matched.
        ASSERT_TRUE(TapThreeAlike());
        ASSERT_TRUE(Comes([] { return InGameLevelSubSystem::Instance().CurActiveBalloon(); }));
    }
    static UIWindow& Open() {
        // The parcel opens within the click, so the result can be used at once. There must be a
        // balloon, and no second chance on offer, or there is no window to return.
        UIGameMainController::Instance()->SimulateButtonClick("BoxWithBalloon/ButtonTargetGraphic/Image");
        return *Opened(UINameConst::UIParcel);
    }
    static int Coins() { return UserData::Instance().GetRes(ResourceId::Coin); }
};

TEST_F(ParcelTest, IsPaidAndGivenInOneCall) {
    Hang(1, 10);
    const int before = Coins();
    DiamondModel::Instance().SetDiamondNumber(10);
    UIWindow& parcel = Open();
    EXPECT_TRUE(IsPaused());
    parcel.SimulateButtonClick("Root/ButtonGroup/ButtonDiamond");
    // The purse held exactly the price. A second click on the same button must not give the coins
    // again.
    parcel.SimulateButtonClick("Root/ButtonGroup/ButtonDiamond");
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), 0);
    EXPECT_EQ(Coins(), before + 5);
    // The balloon goes with the payment and doesn't wait until the reward has been looked at.
    EXPECT_FALSE(InGameLevelSubSystem::Instance().CurActiveBalloon());
    TakeReward();
    EXPECT_FALSE(Opened(UINameConst::UIParcel));
    EXPECT_FALSE(IsPaused());
    const SceneObject& display = UIGameMainController::Instance()->Owner();
    EXPECT_FALSE(display.Find("BoxWithBalloon/ButtonTargetGraphic")->IsActive()) << "its balloon has gone";
    // The parcel held a whirl too, and the number on its button has to follow without a new level.
    EXPECT_EQ(display.GetAt<Label>("Root/RightBottomGroup/ShuffleButton/PropsCount/CountTxt")->text,
              std::to_string(UserData::Instance().GetRes(ResourceId::RESOURCE_ITEM_REFRESH_ID)));
}

TEST_F(ParcelTest, IsPaidForOnceAlsoWhenItsBalloonHasGone) {
    Hang(1, 10);
    const int before = Coins();
    DiamondModel::Instance().SetDiamondNumber(30);
    // Made while the balloon still hangs, because it is built from it. From then on it can be paid
    // for without either balloon or window.
    Parcel parcel(*InGameLevelSubSystem::Instance().CurActiveBalloon());
    InGameLevelSubSystem::Instance().BalloonOutOfTime();
    EXPECT_TRUE(parcel.PayDiamonds());
    // Of 30 diamonds 20 are left, enough for another 10, so it isn't the purse that refuses.
    EXPECT_FALSE(parcel.PayDiamonds());
    // Neither a video nor Take may bring the goods again once they are paid for. The coins rise by
    // 5 in all.
    parcel.CountVideo();
    EXPECT_FALSE(parcel.Take());
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), 20);
    EXPECT_EQ(Coins(), before + 5);
}

// Whoever pays for the first time becomes another kind of player while he plays.
TEST_F(ParcelTest, EachLevelAsksWhoseParcelsItHas) {
    Hang(1, 10);
    constexpr int hasPaid = int(CommercialUserType::FirstPayWithin24hours);
    // This group has no ballonOpen, and so gets no balloon. It is added after Hang, which replaces
    // the whole list.
    AdDataConfigManager::Instance().table.common.push_back(
        {.userGroup = hasPaid, .platform = 200, .balloonMaxCount = 9});
    StorageManager::Instance().GetStorage<StorageMain>()->AdData.UserGroup = hasPaid;
    Board().PlayLevel();
    ASSERT_TRUE(Comes(IsPlaying));
    ASSERT_TRUE(TapThreeAlike());
    // Nothing can be waited for when nothing should come, so a balloon simply gets a second in
    // which it could appear.
    Play(1);
    EXPECT_FALSE(InGameLevelSubSystem::Instance().CurActiveBalloon());
}

// What is paid with money is his when the store says so.
TEST_F(ParcelTest, ForMoneyComesWithThePayment) {
    Store store;
    Hang(3, 400112);
    const int before = Coins();
    Open().SimulateButtonClick("Root/ButtonGroup/ButtonBuy");
    // The click only asks the store. The coins come within its answer, before the reward is even
    // shown, and the reward adds none.
    ASSERT_EQ(store.asked.size(), 1);
    store.answer(true, store.asked.back());
    EXPECT_EQ(Coins(), before + 5);
    TakeReward();
    EXPECT_FALSE(InGameLevelSubSystem::Instance().CurActiveBalloon());
    EXPECT_FALSE(Opened(UINameConst::UIParcel));
    EXPECT_EQ(Coins(), before + 5);
}

// The first is remembered when the window closes, the second comes when he looks at it again, and the third
// ends after it has closed.
TEST_F(ParcelTest, WatchedVideosCountWithoutTheWindow) {
    Videos videos;
    Hang(2, 3);
    const int before = Coins();
    // First turn: video 0 is asked for and seen, which makes one. Second: video 1 is asked for,
    // and the window closes without an answer. Third: video 1 is answered while he looks, which
    // makes two, and video 2 is asked for. Its answer after the loop makes three and brings the
    // coins.
    for (const int video : {0, 1, 2}) {
        UIWindow& parcel = Open();
        if (video == 2) videos.asked[1](true);
        parcel.SimulateButtonClick("Root/ButtonGroup/ButtonOpen");
        ASSERT_EQ(videos.asked.size(), video + 1);
        if (video == 0) videos.asked[0](true);
        parcel.SimulateButtonClick("Root/CloseButton");
        Play(0.5f);
        EXPECT_EQ(Coins(), before);
    }
    videos.asked[2](true);
    EXPECT_EQ(Coins(), before + 5);
    TakeReward();
    EXPECT_FALSE(IsPaused());
}

// Members of the club get it for a video. Others are led to the card, and back to their parcel.
TEST_F(ParcelTest, ACardOpensItForAVideo) {
    Store store;
    Videos videos;
    Hang(1, 10);
    Open();
    const char* onlyForMembers = "Root/ButtonGroup2/ButtonMasterOnly";
    ASSERT_TRUE(Press(UINameConst::UIParcel, onlyForMembers));
    // The first visit to the card ends without buying, and must lead back to the same parcel. The
    // second one buys.
    ASSERT_TRUE(Press(UINameConst::UIMasterCard, "Root/BtnDisplayReturn"));
    ASSERT_TRUE(Press(UINameConst::UIParcel, onlyForMembers));
    ASSERT_TRUE(Press(UINameConst::UIMasterCard, "Root/ButtonGroup/ButtonBuy1"));
    store.answer(true, store.asked.back());
    Play(3);
    ASSERT_TRUE(Press(UINameConst::UIMasterCardReward, ""));
    EXPECT_TRUE(IsPaused());
    // Counted only after the card has been bought, so that whatever came with it stays out of the
    // sum.
    const int before = Coins();
    ASSERT_TRUE(Press(UINameConst::UIParcel, "Root/ButtonGroup2/ButtonOpen"));
    videos.asked.back()(true);
    EXPECT_EQ(Coins(), before + 5);
    TakeReward();
    EXPECT_FALSE(IsPaused());
}

// He has touched the game before the video appeared, and has seen it all the same.
TEST_F(ParcelTest, AVideoThatCameLateIsTheLastOne) {
    Videos videos;
    Hang(2, 1);
    const int before = Coins();
    UIWindow& parcel = Open();
    parcel.SimulateButtonClick("Root/ButtonGroup/ButtonOpen");
    videos.asked.at(0)(false);
    // The same request is answered a second time. One video is the whole price, so this pays for
    // the parcel although the first answer was false.
    videos.asked.at(0)(true);
    // The parcel is paid for by now, so this click must not ask for another video.
    parcel.SimulateButtonClick("Root/ButtonGroup/ButtonOpen");
    EXPECT_EQ(videos.asked.size(), 1);
    TakeReward();
    EXPECT_FALSE(Opened(UINameConst::UIParcel));
    EXPECT_EQ(Coins(), before + 5);
    EXPECT_FALSE(IsPaused());
}

// A member of the club has given up on it, and paid with diamonds.
TEST_F(ParcelTest, ALateVideoDoesntShowAgainWhatHeHasBought) {
    const Store store;
    Videos videos;
    // An end that still lies ahead makes him a member at once, without the way through the store.
    StorageManager::Instance().GetStorage<StorageMain>()->IAPData.MastercardEndTime =
        CommonUtils::GetUTCTime() + 1'000'000;
    Hang(1, 10);
    const int before = Coins();
    DiamondModel::Instance().SetDiamondNumber(10);
    Open();
    ASSERT_TRUE(Press(UINameConst::UIParcel, "Root/ButtonGroup2/ButtonOpen"));
    // Giving up on the video leaves the parcel open, and its price of 10 diamonds can still be
    // paid.
    videos.asked.at(0)(false);
    ASSERT_TRUE(Press(UINameConst::UIParcel, "Root/ButtonGroup2/ButtonDiamond"));
    TakeReward();
    // The video counts for a parcel that is already his, so no reward shows and the coins stay at
    // 5 more than before.
    videos.asked.at(0)(true);
    EXPECT_FALSE(Opened(UINameConst::UIGetReward));
    EXPECT_EQ(Coins(), before + 5);
}

// The next one may hang there by then. What he watches for the last one leaves it alone.
TEST_F(ParcelTest, ALateVideoLeavesTheNextBalloonWhereItIs) {
    const Videos videos;
    Hang(2, 1);
    // Tied to the first balloon, and kept while that one goes and another comes down.
    Parcel last(*InGameLevelSubSystem::Instance().CurActiveBalloon());
    InGameLevelSubSystem::Instance().BalloonOutOfTime();
    ASSERT_TRUE(TapThreeAlike());
    ASSERT_TRUE(Comes([] { return InGameLevelSubSystem::Instance().CurActiveBalloon(); }));
    // The video is accepted for the parcel it was watched for, but the balloon hanging now belongs
    // to another one and must stay.
    EXPECT_TRUE(last.CountVideo());
    EXPECT_TRUE(InGameLevelSubSystem::Instance().CurActiveBalloon());
}

// He had closed it, and looks at it again.
TEST_F(ParcelTest, ALateVideoEndsTheOffer) {
    Videos videos;
    Hang(2, 1);
    Open().SimulateButtonClick("Root/ButtonGroup/ButtonOpen");
    videos.asked.at(0)(false);
    ASSERT_TRUE(Press(UINameConst::UIParcel, "Root/CloseButton"));
    Play(0.5f);
    Open();
    // The request came from the window he closed, yet its answer counts for the same parcel. The
    // window he has open now must close as well, since there is nothing left to sell.
    videos.asked.at(0)(true);
    TakeReward();
    EXPECT_FALSE(Opened(UINameConst::UIParcel));
}

// It would lie over his second chance.
TEST_F(ParcelTest, StaysClosedNearTheEnd) {
    Hang(1, 10);
    // From here on a second chance is being offered, which keeps the parcel shut although its
    // balloon still hangs.
    PlayEnd::Instance().Offer({[] { return true; }, [] {}, [] {}});
    // Clicked directly and not through Open, which would use the window that must not be there.
    UIGameMainController::Instance()->SimulateButtonClick("BoxWithBalloon/ButtonTargetGraphic/Image");
    EXPECT_FALSE(Opened(UINameConst::UIParcel));
}

// Whoever looks at it may still take it.
TEST_F(ParcelTest, StaysAsLongAsItIsLookedAt) {
    Hang(1, 10, 7);
    // Six of its seven seconds are gone when he opens it, and three more would make nine. It must
    // still hang there, and go within a second and a half of his closing the window.
    Play(6);
    UIWindow& parcel = Open();
    Play(3);
    EXPECT_TRUE(InGameLevelSubSystem::Instance().CurActiveBalloon());
    parcel.SimulateButtonClick("Root/CloseButton");
    Play(1.5f);
    EXPECT_FALSE(InGameLevelSubSystem::Instance().CurActiveBalloon());
}

}  // namespace
