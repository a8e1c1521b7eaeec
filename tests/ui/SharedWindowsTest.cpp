/*
 * Checks windows and helpers that features share: notices, hints, tips, the currency bar, item
 * rows, the block on board touches, and the links that lead out of the game. The first group
 * starts at home, where its fixture brings the player; the touch test enters a level instead.
 * Resources are booked at once, while what the player sees of them follows as Play lets time pass,
 * so checks stand on both sides of it.
 */
#include <gmock/gmock.h>

#include "config/localization/LocalizeRichText.h"
#include "core/events/EventDispatcher.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Label.h"
#include "engine/objects/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UIRect.h"
#include "home/mainscreen/UICurrencyGroupController.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/resources/UserData.h"
#include "support/Levels.h"
#include "support/Server.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/currency/spare/TopUIController.h"
#include "ui/popups/UINoInternetHintController.h"
#include "ui/popups/UITipBoxController.h"
#include "ui/popups/UIUtils.h"
#include "ui/popups/spare/Notice4Controller.h"
#include "ui/popups/spare/UIItemData.h"
#include "util/CommonUtils.h"
#include "util/EColor.h"
#include "util/Utils.h"

namespace {

// What features take from a common stock, at home.
class SharedWindowsTest : public LevelTest {
protected:
    SharedWindowsTest() { ComeHome(); }
    static std::string Text(const UIWindow& window, const char* label) {
        return window.Owner().GetAt<Label>(label)->text;
    }
    static int Has(ResourceId resource) { return UserData::Instance().GetRes(resource); }
};

TEST_F(SharedWindowsTest, NoticesSayWhatTheyAreTold) {
    auto* notice = UIManager::Instance().OpenHomeWindow<Notice4Controller>(UINameConst::Notice4);
    ASSERT_TRUE(notice);
    notice->SetData(UserData::GetResourceIcon(ResourceId::Coin), 3, "Three coins",
                    [] { Recorder::Say("ok"); });
    // This call replaces title and number but brings no callback, and the one from the first call
    // still answers the button.
    notice->SetData(nullptr, 4, "Four coins");
    EXPECT_EQ(Text(*notice, "Notice4/Title") + " " + Text(*notice, "Notice4/TextNumber"), "Four coins ×4");
    Play(0.5f);
    EXPECT_TRUE(Press(UINameConst::Notice4, "Notice4/Button"));
    Play(0.5f);
    EXPECT_EQ(Recorder::Said(), "ok");

    const auto foot = [] {
        return UIMainGroupController::Instance()->Owner().Find("Root/Bottom")->Rectangle()->Anchored().y;
    };
    // Taken before the hint opens. The last check wants exactly this value, so the bar must be put
    // back at its place and not merely moved up by about as much.
    const float atRest = foot();
    const auto* hint = UINoInternetHintController::Show("No network", "More rooms wait there.");
    ASSERT_TRUE(hint);
    EXPECT_EQ(Text(*hint, "Root/TitleText") + ": " + Text(*hint, "Root/TextHint"),
              "No network: More rooms wait there.");
    Play(1);
    EXPECT_LT(foot(), atRest) << "the buttons make room for it";
    EXPECT_TRUE(Press(UINameConst::UINoInternetHint, "Root/ButtonOk"));
    Play(1.5f);
    EXPECT_EQ(foot(), atRest);

    UITipBoxController::Show("Tapped");
    auto* tip = UIManager::Instance().GetOpenedWindowByPath<UITipBoxController>(UINameConst::UITipBox);
    ASSERT_TRUE(tip);
    const SceneObject& button =
        *UIMainGroupController::Instance()->Owner().Find("Root/Bottom/MsgUI/BtnNextGoToLevel");
    // 0 and 20 are an offset in the button's own space, so the expected place comes from the
    // button's transform and not from adding 20 to its world position.
    tip->ShowTipMsg("The next level", button, 0, 20);
    EXPECT_EQ(Text(*tip, "Input/Image/Text2"), "The next level");
    const Vec3 place = tip->Owner().Find("Input")->Position();
    EXPECT_NEAR((place - button.ToWorld().Apply({0, 20})).Length(), 0, 0.01f);
    // Turning the place into the window's coordinates and back must lead to the same spot; depth
    // is left out, since the window's coordinates have only two parts.
    const Vec2 inWindow = CommonUtils::WorldToCanvasPos(tip->Owner(), place);
    EXPECT_NEAR((tip->Owner().ToWorld().Apply(inWindow) - place).XY().Length(), 0, 0.01f);
}

TEST_F(SharedWindowsTest, WhatIsGivenFliesToItsSlot) {
    const auto isShown = [](const char* slot) {
        return CurrencyUtils::InsUi()->Owner().Find(slot)->IsActive();
    };
    constexpr const char *diamonds = "Root/DiamondButton", *energy = "Root/EnergyButton";
    CurrencyUtils::Show(TopCurrencyType::Energy, false, true, false);
    Play(2);
    ASSERT_FALSE(isShown(diamonds));

    // The event carries two whole numbers, the amount before and what is added. A value of another
    // type would throw in any_cast and fail the test.
    EventDispatcher::Instance().AddEventListener("Diamond", [](const BaseEvent& event) {
        for (const auto& data : event.datas) Recorder::Say(std::to_string(std::any_cast<int>(data)));
    });
    const int before = Has(ResourceId::Diamond);
    // The purse has the 7 at once; the flight is only for show. The event comes within 0.6
    // seconds, the callback only later with the landing, and then the slot hides again.
    CurrencyUtils::AddItemData({ResourceId::Diamond, 7}, {}, BiEventRovanti::ITEM_CHANGE_REASON_DEBUG,
                               [] { Recorder::Say("landed"); });
    EXPECT_EQ(Has(ResourceId::Diamond), before + 7);
    Play(0.6f);
    EXPECT_TRUE(isShown(diamonds));
    EXPECT_EQ(Recorder::Said(), std::to_string(before) + " 7");
    Play(4);
    EXPECT_EQ(Recorder::Said(), "landed");
    EXPECT_FALSE(isShown(diamonds));
    EXPECT_EQ(
        CurrencyUtils::InsUi()->GetText(TopCurrencyType::Diamond)->GetText()->Owner().Get<Label>()->text,
        std::to_string(before + 7));

    // Shows the slot without giving anything, until Pop takes it back.
    CurrencyUtils::Append(TopCurrencyType::Diamond, [] { Recorder::Say("there"); });
    Play(0.2f);
    EXPECT_EQ(Recorder::Said(), "there");
    EXPECT_TRUE(isShown(diamonds));
    CurrencyUtils::Pop();
    Play(2);
    EXPECT_FALSE(isShown(diamonds));

    UserData::Instance().SetRes(ResourceId::Energy, 0);
    const auto leadsOn = [](bool isEnabled) {
        CurrencyUtils::SetButtonEnabled(isEnabled);
        CurrencyUtils::InsUi()->SimulateButtonClick(std::string(energy) + "/Root/TopEnergyBT");
        Play(0.5f);
        return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIBuyEnergy) != nullptr;
    };
    // The disabled case has to come first: the window that the enabled one opens stays open, so a
    // later check would find it whatever the tap did.
    EXPECT_FALSE(leadsOn(false));
    EXPECT_TRUE(leadsOn(true));
}

TEST_F(SharedWindowsTest, ItemsAreListedWithTheirAmounts) {
    SceneObject& row = SceneObject::Make("Row");
    for (const char* part : {"Icon", "Name", "Value"}) SceneObject::Make(part, &row).Add<UIRect>();
    row.Find("Icon")->Add<Image>();
    for (const char* part : {"Name", "Value"}) row.Find(part)->Add<Label>();
    UIItemData item(&row, "Icon", "Name", "Value");
    const Colour usual = item.GetValueText()->colour;
    // One coin short of the 1,000 asked for. Only the first row wants red for that, and the two
    // after it also show that the red is taken back.
    UserData::Instance().SetRes(ResourceId::Coin, 999);
    const struct {
        UIItemData::ValueTextFormat format;
        bool redIfLack;
        const char* text;
        bool isRed;
    } cases[] = {{UIItemData::Plain, true, "1,000", true},
                 {UIItemData::Added, false, "+ 1,000", false},
                 {UIItemData::Times, false, "x 1,000", false}};
    for (const auto& [format, redIfLack, text, isRed] : cases) {
        item.SetData({ResourceId::Coin, 1000}, format, true, redIfLack);
        EXPECT_EQ(item.GetValueText()->text, text);
        EXPECT_EQ(item.GetValueText()->colour, isRed ? EColor::NOT_HAS_COINS : usual);
    }
    EXPECT_EQ(row.GetAt<Label>("Name")->text, UserData::GetResourceName(ResourceId::Coin));

    Image& icon = *item.GetImage()->Get<Image>();
    EXPECT_TRUE(icon.IsEnabled());
    UIUtils::SetImage(item.GetImage(), "");
    EXPECT_FALSE(icon.IsEnabled()) << "without a picture it would be a plain rectangle";
    for (const char* name : {"UICommonAtlas/icon_star", "UICommonAtlas/nothing"})
        UIUtils::SetImage(item.GetImage(), name);
    EXPECT_EQ(icon.sprite, "UICommonAtlas/icon_star") << "one that isn't there leaves the one before";
    EXPECT_EQ(Errors(), "there is no sprite \"UICommonAtlas/nothing\"");
}

TEST_F(SharedWindowsTest, ATemplateMayHaveAPurseOfItsOwn) {
    // The controller finds its label by these names. No window is opened: the amount is there as
    // soon as the template is created, and follows the purse afterwards.
    files["Strip"] = R"({"TopUIController": {}, "children": [{"name": "TopUILayout", "children": [
        {"name": "TopCoinUI", "children": [{"name": "CoinText", "Label": ""}]}]}]})";
    const SceneObject& strip = *Templates::Create("Strip");
    const auto coins = [&strip] { return strip.GetAt<Label>("TopUILayout/TopCoinUI/CoinText")->text; };
    EXPECT_EQ(coins(), std::to_string(Has(ResourceId::Coin)));
    UserData::Instance().AddRes(ResourceId::Coin, 5, BiEventRovanti::ITEM_CHANGE_REASON_DEBUG);
    Play(0.1f);
    EXPECT_EQ(coins(), std::to_string(Has(ResourceId::Coin)));
    for (const bool isShown : {false, true}) {
        TopUIController::InsUi->SetCoinUIActive(isShown);
        EXPECT_EQ(strip.Find("TopUILayout/TopCoinUI")->IsActive(), isShown);
    }
}

// ---- What lies below the windows ----

class TouchBlockTest : public LevelTest {};

TEST_F(TouchBlockTest, KeepsTouchesFromTheBoardAndNotFromTheWindows) {
    BePoor();
    Enter(10005);
    ASSERT_TRUE(Comes(IsPlaying));
    Play(1);
    // The id is kept, not the item, so that each look at the board finds its present state.
    const int tile = Board().Board().TopItems().front()->id;
    // Find is used without asking for null, so a taken tile must still be known to the board a
    // second later.
    const auto isTaken = [tile] {
        Tap(tile);
        Play(1);
        return !Board().Board().Find(tile)->IsOnBoard();
    };
    // The same tile is tapped with and without the block, so nothing but the block can explain why
    // it stays the first time.
    UIRoot::Instance().AddTouchBlock();
    EXPECT_FALSE(isTaken());
    const UIWindow* display = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGameMain);
    EXPECT_TRUE(Touch::PlaceOn(*display->Owner().Find("Root/RightGroup/StopButton")));
    UIRoot::Instance().RemoveTouchBlock();
    EXPECT_TRUE(isTaken());
}

// ---- What opens outside of the game ----

struct OwnPages {
    OwnPages() {
        NameServer("http://127.0.0.1:1",
                   R"(, "SupportMail": "help@example.org", "gpstore_url": "market://details?id=home")");
    }
};

// Bases are built in the order written, so the addresses are set before LevelTest's constructor
// runs. With the two swapped it would run without them.
class AddressesTest : OwnPages, public LevelTest {};

TEST_F(AddressesTest, LeadToTheSupportAndToTheStore) {
    // Set before the tap, because the mail's subject and text carry the player's id.
    StorageManager::Instance().GetStorage<StorageCommon>()->PlayerId = 4711;
    const SceneObject& button = *UIRoot::Instance().mUILoading->Find("MailButton");
    EXPECT_TRUE(button.IsActiveSelf());
    button.Get<Button>()->Tap();
    const std::string player = Utils::PlayerIdToString(4711);
    // The link is percent-encoded: %0A is a line break and %3A a colon. The start alone is
    // compared, as the device's id comes after it.
    EXPECT_THAT(Lines(), testing::Contains(testing::StartsWith(
                             "opens mailto:help@example.org?subject=HelpMail_from_" + player +
                             "&body=%0A%0Aplayer_id%3A" + player + "_device_id%3A")));
    Global::OpenAppStore();
    EXPECT_THAT(Lines(), testing::Contains("opens market://details?id=home"));
}

}  // namespace
