/*
 * Plays a new player's first minutes on the title: what he is given, how Play leads to the home,
 * and how energy is sold. The journeys are compared as text, stage by stage. The energy cases set
 * energy and diamonds directly, then press the button in the window and read the amounts back from
 * the models.
 */
#include <gmock/gmock.h>

#include "config/localization/LocalizeRichText.h"
#include "engine/ui/Button.h"
#include "home/rooms/RoomManager.h"
#include "storage/StorageManager.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/UserData.h"
#include "support/Levels.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// A new player on the title.
class LoginTest : public LevelTest {
protected:
    // The order of the ids is the order of the amounts in the expectation below: 201 gives 150,
    // 101 gives 50, 301 gives 5, then come 1 to 4.
    static std::vector<int> Purse() {
        std::vector<int> amounts;
        for (const int id : {201, 101, 301, 1, 2, 3, 4})
            amounts.push_back(UserData::Instance().GetRes(ResourceId(id)));
        return amounts;
    }
    static void TapPlay() {
        UIManager::Instance()
            .GetOpenedWindowByPath(UINameConst::UILogin)
            ->SimulateButtonClick("ButtonGroup/PlayButton");
    }
};

TEST_F(LoginTest, GivesANewPlayerSomethingOnce) {
    const auto given = Purse();
    EXPECT_THAT(given, testing::ElementsAre(150, 50, 5, 3, 3, 3, 1));
    // Saved before the end, so that the second start has something to find. Gifts handed out twice
    // would show in the purse, as 300 instead of 150 for the first.
    StorageManager::Instance().SaveToLocal();
    End();
    Begin();
    Comes([] { return Place() == "Login LoginScene"; });
    Play(0.1f);
    EXPECT_EQ(Purse(), given);
}

TEST_F(LoginTest, TwoTapsEnterTheHomeOnce) {
    TapPlay();
    TapPlay();
    // The loading and the home appear in one single run, so the second tap has started nothing of
    // its own.
    EXPECT_EQ(Journey(5),
              "Login LoginScene\nLoading LoadingScene covered\nLoading DecorationStart covered\n"
              "Home DecorationStart covered\nHome DecorationStart");
}

TEST_F(LoginTest, AnAnswerForAClosedTitleEntersNothing) {
    TapPlay();
    // Closed right after the tap, before any frame is played, so whatever the tap has set going
    // finds no title.
    UIManager::Instance().CloseWindow(UINameConst::UILogin, true);
    EXPECT_EQ(Journey(1), "Login LoginScene");
}

// ---- Out of energy ----

TEST_F(LoginTest, EnergyCostsExactlyItsPrice) {
    // One diamond too few, and just enough. With 19 the energy stays 4 and 19 % 20 leaves all 19;
    // with 20 the energy becomes 5 and 20 % 20 leaves none.
    for (const int diamonds : {19, 20}) {
        EnergyModel::Instance().SetEnergy(4);
        DiamondModel::Instance().SetDiamondNumber(diamonds);
        UIManager::Instance().OpenWindow(UINameConst::UIBuyEnergy);
        ASSERT_TRUE(Press(UINameConst::UIBuyEnergy, "Root/UI/ButtonRefillLives"));
        EXPECT_EQ(EnergyModel::Instance().EnergyNumber(), diamonds < 20 ? 4 : 5);
        EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), diamonds % 20);
        const auto isToldWhy = [] {
            return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMsgBox);
        };
        // Comes also gives the answer no: with 20 diamonds it has to run out of time without a
        // message box.
        EXPECT_EQ(Comes(isToldWhy), diamonds < 20);
        UIManager::Instance().CloseWindow(UINameConst::UIMsgBox, true);
    }
}

TEST_F(LoginTest, EnergyThatReturnsIsSeenAndNoLongerSold) {
    EnergyModel::Instance().SetEnergy(4);
    UIManager::Instance().OpenWindow(UINameConst::UIBuyEnergy);
    auto* window = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIBuyEnergy);
    // Fetched once and kept, so the later "5" proves that the open window follows the model
    // without being opened again.
    const auto* count = window->Owner().Find("Root/UI/Middle/TextCount")->Get<LocalizeRichText>();
    EXPECT_EQ(count->GetText(), "4");
    EnergyModel::Instance().AddEnergy(1, UserData::Reason::ITEM_CHANGE_REASON_GAMEINIT);
    Play(0.1f);
    EXPECT_EQ(count->GetText(), "5");
    // Counted after the energy has returned and before the press, so a sale would show as a
    // difference.
    const int diamonds = DiamondModel::Instance().DiamondNumber();
    ASSERT_TRUE(Press(UINameConst::UIBuyEnergy, "Root/UI/ButtonRefillLives"));
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), diamonds);
}

}  // namespace
