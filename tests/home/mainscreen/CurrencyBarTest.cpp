/*
 * Plays the currency bar at home and checks which slots stand in it, when its buttons may lead
 * into a store, and that a flying reward and a running number reach their end. The fixture opens
 * the bar with energy and coins; the tests change it through the bar or CurrencyUtils, let time
 * pass with Play, and then read the scene objects. Bar dereferences the open bar, so a test that
 * may have closed it has to ask InsUi first.
 */
#include "engine/ui/UIRect.h"
#include "home/mainscreen/UICurrencyGroupController.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/UserData.h"
#include "support/Game.h"
#include "support/Store.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/currency/CurrencyUtils.h"

namespace {

using enum TopCurrencyType;

// The real bar, at home.
class CurrencyBarTest : public GameTest {
protected:
    CurrencyBarTest() {
        ComeHome();
        CurrencyUtils::Show(Energy | Coin, false, false, false);
        Play(2);
    }

    static UICurrencyGroupController& Bar() { return *CurrencyUtils::InsUi(); }
    // The slots that are there: "Energy Coin".
    static std::string Slots() {
        const std::pair<const char*, const char*> slots[] = {{"Root/EnergyButton", "Energy"},
                                                             {"Root/CoinButton", "Coin"},
                                                             {"Root/DiamondButton", "Diamond"},
                                                             {"PlayButton", "Item"}};
        std::string seen;
        // The names come out in the order of the table, whatever order the slots were added in.
        for (const auto& [path, name] : slots)
            if (Bar().Owner().Find(path)->IsActive()) seen += (seen.empty() ? "" : " ") + std::string(name);
        return seen;
    }
};

TEST_F(CurrencyBarTest, AddsSlotsAndTakesThemBack) {
    EXPECT_EQ(Slots(), "Energy Coin");
    const int first = Bar().Append(Diamond), second = Bar().Append(Item);
    Play(1);
    EXPECT_EQ(Slots(), "Energy Coin Diamond Item");
    Bar().Remove(first);  // Two flights that cross: the first to land leaves the other its slot.
    Play(2);
    EXPECT_EQ(Slots(), "Energy Coin Item");
    Bar().Remove(second);
    // Neither a second removal by the same handle nor a Pop may take away the wish from the
    // constructor.
    Bar().Remove(second);
    Bar().Pop();
    Play(2);
    EXPECT_EQ(Slots(), "Energy Coin") << "the last wish stays";
}

TEST_F(CurrencyBarTest, LeadsIntoAStoreOnlyWhereThereIsOne) {
    const auto has = [](const char* button) { return Bar().Owner().Find(button)->IsActive(); };
    const auto showAnew = [] {
        UIManager::Instance().CloseWindow(UINameConst::UICurrencyGroup, true);
        CurrencyUtils::Show(Energy | Coin | Diamond, false, false, false);
        Play(2);
    };
    showAnew();
    EXPECT_FALSE(has("Root/DiamondButton/Root/TopDiamondsBT"));
    EXPECT_FALSE(has("Root/ButtonMasterCard"));
    const Store store;
    showAnew();
    EXPECT_TRUE(has("Root/DiamondButton/Root/TopDiamondsBT"));
    EXPECT_TRUE(has("Root/ButtonMasterCard"));
}

TEST_F(CurrencyBarTest, ASlotThatWasAboutToGoGoesAllTheSame) {
    Bar().Show(Coin, true);
    Play(0.2f);
    // The new wish arrives 0.2 seconds after energy was left out, and must not keep that slot
    // alive.
    Bar().Push(Coin | Item, true);
    Play(2);
    EXPECT_EQ(Slots(), "Coin Item");
}

// Whoever waits for the end of a flight may hold the player up until then.
TEST_F(CurrencyBarTest, EveryFlightEndsOnceAndGivesItsSlotBack) {
    const Ref<SceneObject> target = &SceneObject::Make("Target");
    target->SetPosition({3, 2, 0});
    const struct {
        const char* name;
        CurrencyUtils::FlyData data;
        std::function<void()> onTheWay;
    } cases[] = {
        {"as usual", {}, [] {}},
        {"no icon", {.objCount = 0}, [] {}},
        {"the target vanishes", {.targetTF = target}, [&] { target->Destroy(); }},
        {"the bar closes", {}, [] { UIManager::Instance().CloseWindow(UINameConst::UICurrencyGroup); }},
    };
    // The case that closes the bar has to stay last, because nothing here opens it again.
    for (const auto& [name, data, onTheWay] : cases) {
        CurrencyUtils::flyRewardItem(ResourceId::Diamond, Vec3{}, data, [] { Recorder::Say("landed"); });
        Play(0.5f);
        onTheWay();
        Play(5);
        // Reading the record also empties it, so a callback that ran twice would show as a second
        // word.
        EXPECT_EQ(Recorder::Said(), "landed") << name;
        if (CurrencyUtils::InsUi()) EXPECT_EQ(Slots(), "Energy Coin") << name;
    }
    EXPECT_FALSE(CurrencyUtils::InsUi()) << "a closed bar stays closed";
}

TEST_F(CurrencyBarTest, ANumberRunsUpToWhatThePlayerHas) {
    UserData::Instance().SetRes(ResourceId::Coin, 0);
    Play(0.5f);
    UINumberText& coins = *Bar().GetText(Coin);
    coins.AnimateTo(1000, 1, [] { Recorder::Say("there"); });
    Play(0.5f);
    EXPECT_NEAR(coins.Current(), 500, 50);
    // A new run replaces the one under way: it starts near 500, ends at 200, and the first
    // callback is never heard.
    coins.AnimateTo(200, 1, [] { Recorder::Say("there again"); });
    Play(1.1f);
    EXPECT_EQ(coins.Current(), 200);
    EXPECT_EQ(Recorder::Said(), "there again");

    // The player now has 300, but with false the bar isn't told and keeps its 200.
    CoinModel::Instance().SetCoin(300, false);
    Play(0.1f);
    EXPECT_EQ(coins.Current(), 200) << "this change is shown later";
}

}  // namespace
