/*
 * Runs the buttons on the main screen that lead to other windows. A table ties each button to its
 * window and to a test of whether it is there; BindEntries connects the taps, and
 * KeepEntriesUpToDate calls UpdateEntries once a second. That first lets the features move on,
 * then shows or hides the buttons with their details, then the gift offers and the marks for new
 * things, and last fits the two side panels to the buttons that are left. Gift buttons stand
 * outside the table because their offers are found by button name.
 */
#include <algorithm>

#include "activity/pass/BattlePassSubSystem.h"
#include "activity/tasks/DailyTaskSubSystem.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "core/audio/AudioManager.h"
#include "deco/furnitureshop/FurnitureShop.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UIRect.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "network/MirelBI.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "social/friends/FBModel.h"
#include "social/friends/InviteBackgroundController.h"
#include "social/mail/MailModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/RedPointCenter.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/DebugSwitches.h"
#include "util/DebugUtil.h"

namespace {

// The buttons in the panels at both sides.
#define LEFT "Root/LeftGroup/UIBg/Scroll View/Viewport/Content/"
// Both are macros because literals that stand side by side are joined at compile time, as the
// table below needs.
#define RIGHT "Root/RightGroup/UIBg/Scroll View/Viewport/Content/"

// A button, the window that it leads to, and whether that has something for the player now.
struct Entry {
    const char* button;
    const char* window;
    // A plain function pointer, so the tests in the table can't capture anything; they ask the
    // subsystems anew at each call.
    bool (*isThere)();
};
constexpr Entry entries[] = {
    {"Root/RightButton/IntegrationUI/Set", UINameConst::Settings, [] { return true; }},
    {"Root/RightButton/IntegrationUI/LetterButton", UINameConst::Mail,
     [] { return MailModel::Instance().HasUnReadMail(); }},
    {"Root/RightButton/IntegrationUI/InviteButton", UINameConst::InviteBackground, FBModel::IsOpen},
    {"Root/Bottom/MsgUI/BtnRoomList", UINameConst::UIChoseRoom, [] { return true; }},
    {"Root/Bottom/MsgUI/BtnTheme", UINameConst::UIInventory,
     [] {
         // One of three things is enough: a tile group in the bag, a letter received for a room,
         // or a room gained from an activity.
         const StorageInventory& mine = StorageManager::Instance().GetStorage<StorageMain>()->InventoryData;
         return mine.TileGroupInBag.Count() > 0 || mine.ReceivedRoomLetter.Count() > 0 ||
                !InventorySubSystem::Instance().GetGainedActivityRooms().empty();
     }},
    {"Root/Bottom/MsgUI/ButtonDownLoad", UINameConst::UIDownLoading,
     [] { return ResourceUpdateSubSystem::Instance().HasRoomResToDownLoad(); }},
    {"Root/Bottom/MsgUI/RightGroup/ButtonClockOfCake", UINameConst::UILevelRush,
     [] { return InGameLevelSubSystem::Instance().HasRunningLevelRush(); }},
    {"Root/Bottom/MsgUI/RightGroup/ButtonTrain", UINameConst::UILevelTrain,
     [] { return InGameLevelSubSystem::Instance().HasRunningTrain(); }},
    {"Root/LeftUI/DailyTaskButton", UINameConst::UIDailyTask,
     [] { return DailyTaskSubSystem::Instance().IsOpen(); }},
    {LEFT "ButtonSpinner", UINameConst::UISpin, [] { return AdSubSystem::Instance().IsSpinOpen(); }},
    {LEFT "ButtonMasterCard", UINameConst::GameShopPanel,
     [] {
         // Whatever its name says, this button stands for the shop's coupon: it needs a store and
         // a coupon, and it opens the shop.
         auto& shop = PurchaseSubSystem::Instance();
         return shop.HasStore() && shop.HasShopCoupon();
     }},
    {LEFT "ButtonBattlePass", UINameConst::UIBattlePass,
     [] { return BattlePassSubSystem::Instance().ShouldShowBattlePassBtn(); }},
    {RIGHT "ButtonRvShop", UINameConst::UIRVShop, [] { return AdSubSystem::Instance().IsRVShopOpen(); }},
    {RIGHT "ButtonSafeBox", UINameConst::UISafeBox,
     [] { return AdSubSystem::Instance().CanShowPiggyBank(); }},
    {RIGHT "ButtonADSShop", UINameConst::UIRVMarket, [] { return AdSubSystem::Instance().IsRVMarketOpen(); }},
    {RIGHT "ButtonFurnitureShop", UINameConst::UIFurnitureShop, FurnitureShop::IsOpen},
};

// These names are also the keys under which PackGroupSubSystem lists its offers, so a button that
// is renamed in the layout has to be renamed there as well.
constexpr const char* gifts[] = {"ButtonGift",  "ButtonGift2", "ButtonGift3", "ButtonGift4",
                                 "ButtonGift5", "ButtonGift6", "ButtonGift7", "ButtonGift8"};

}  // namespace

// The callbacks keep copies of the window, the gift's name and the state, since the loop variables
// are gone when somebody taps.
void UIMainGroupController::BindEntries() {
    for (const Entry& entry : entries)
        BindEvent(entry.button, Bound(this, [this, window = entry.window] { OpenEntry(window); }), nullptr,
                  false);
    for (const std::string gift : gifts)
        BindEvent(RIGHT + gift, Bound(this, [this, gift] { OpenGift(gift); }), nullptr, false);
    for (const std::string panel : {"Root/LeftGroup", "Root/RightGroup"}) {
        auto* animator = GetItem<Animator>(panel);
        // The state's name is played as it is, so the animators of both panels need the states
        // Open and Close.
        for (const std::string state : {"Open", "Close"})
            BindEvent(panel + (state == "Open" ? "/ButtonOpen" : "/UIBg/ButtonClose"),
                      [animator = Ref<Animator>(animator), state] { animator->Play(state); });
    }
}

void UIMainGroupController::OpenEntry(const std::string& window) {
    // Checked before the click is played, so a tap that is blocked makes no sound either.
    if (!ButtonClickEnable) return;
    PlayClick();
    // Inviting has an opening of its own that is told the purpose, so it leaves here and skips the
    // general way below.
    if (window == UINameConst::InviteBackground)
        return InviteBackgroundController::Open(InviteBackgroundController::Send);
    UIManager::Instance().OpenWindow(window, window == UINameConst::UISpin ? Args{1} : Args{});
    if (window == UINameConst::Settings)
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SETTINGS_OPEN, "lobby");
    if (window == UINameConst::UIChoseRoom)
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_CHOOSEROOM_OPEN, "lobby");
    if (window == UINameConst::UISpin) MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SPIN, "false");
}

void UIMainGroupController::OpenGift(const std::string& button) {
    PlayClick();
    const auto groups = PackGroupSubSystem::Instance().GetCanOpenPackGroup();
    const auto group = groups.find(button);
    // The buttons are refreshed once a second, so an offer can end while its button can still be
    // tapped. Such a tap is logged and opens nothing.
    if (group == groups.end()) return DebugUtil::LogError(button + " Click a not opened PackGroup");
    PackGroupSubSystem::Instance().OpenPackUI(*group->second, PackGroupSubSystem::Reason::Click);
}

// For those who try out the friends' windows: those come back by themselves.
void UIMainGroupController::Frame() {
    constexpr int often = 150;
    // Looks at every 150th frame, which is 2.5 seconds at 60 frames a second: frame 300 passes,
    // frame 301 doesn't.
    if (!DebugSwitches::isFBVersion || Clock::FrameCount() % often != 0) return;
    const auto isOpen = [](const char* window) {
        return UIManager::Instance().GetOpenedWindowByPath(window);
    };
    // Nothing is opened while one of the two is still there; otherwise another would be asked for
    // at each turn.
    if (isOpen(UINameConst::InviteBackground) || isOpen(UINameConst::FBLoginFirst)) return;
    OpenEntry(UINameConst::InviteBackground);
}

// ---- What is there ----

// Offers begin and end while the player looks at them, and their clocks run.
Routine UIMainGroupController::KeepEntriesUpToDate() {
    // Waits before it updates, so the first refresh comes a second after the start. Whoever needs
    // the right buttons at once has to call UpdateEntries directly.
    while (true) {
        co_await Seconds(1);
        UpdateEntries();
    }
}

// The order matters: the features are brought up to date before the table asks them, and the
// panels come last, because ShowPanel counts the buttons that the steps before have switched on.
// Called earlier, it would fold or size a panel by what was there a second ago.
void UIMainGroupController::UpdateEntries() {
    // The piggy bank's day and the shop's don't end while the player looks at them.
    if (!UIManager::Instance().GetOpenedWindowByPath(UINameConst::UISafeBox))
        AdSubSystem::Instance().UpdatePiggyBank();
    if (!UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIRVShop))
        AdSubSystem::Instance().UpdateRVShopState();
    PurchaseSubSystem::Instance().CheckMasterCard();
    PurchaseSubSystem::Instance().UpdateShopCoupon();
    auto& pass = BattlePassSubSystem::Instance();
    pass.UpdateBattlePass();
    // Asked after the update, which may have ended the running pass, so that a new one can start
    // in the same round.
    if (!pass.HasRunningBattlePass()) pass.TryActivateBattlePass();
    InGameLevelSubSystem::Instance().CheckLevelTrain();
    for (const Entry& entry : entries) {
        SceneObject* button = GetItem(entry.button);
        const bool isThere = entry.isThere();
        CommonUtils::SetVisible(button, isThere);
        // Details are filled in only for buttons that can be seen.
        if (isThere && button) ShowDetails(*button);
    }
    UpdatePackGroupState();
    UpdateNewState();
    for (const char* panel : {"Root/LeftGroup", "Root/RightGroup"}) ShowPanel(panel);
}

// What a button says about its feature.
void UIMainGroupController::ShowDetails(const SceneObject& button) {
    auto& ads = AdSubSystem::Instance();
    const auto show = [&](const char* child, bool shown) {
        CommonUtils::SetVisible(GetItem(child, &button), shown);
    };
    if (button.name == "InviteButton")
        show("UIHint", RedPointCenter::Instance().Get("menu.mailbox.friend") > 0);
    if (button.name == "ButtonDownLoad")
        show("UIHint", !ResourceUpdateSubSystem::Instance().IsDownloadingRoomRes());
    if (button.name == "ButtonSpinner")
        show("UIHint", ads.GetSpinRVState() == AdSubSystem::SpinRVState::Ready);
    if (button.name == "ButtonADSShop") show("FreeTag", !ads.IsRVMarketFinished());
    if (button.name == "ButtonMasterCard") {
        // The bubble also waits for isBtnsShowed_, but its text is written either way, so it is up
        // to date when the bubble appears.
        show("UIBubble", saysCouponEnds_ && isBtnsShowed_);
        SetText("UIBubble/TextTime", PurchaseSubSystem::Instance().GetShopCouponMinExpireTime(), &button);
    }
    if (button.name == "ButtonRvShop") {
        // There may be no next item. Then both tags are hidden and the icon keeps its last
        // picture, as nothing is read from the empty value.
        const auto next = ads.GetCurRVShopItem();
        show("HintTag", next.has_value());
        show("FreeTag", next && next->thing.ConsumeType() == RVShopConsumeType::Ad);
        auto* icon = button.GetAt<Image>("HintTag/Icon");
        if (icon && next) icon->sprite = next->SmallPicture();
    }
    if (button.name == "ButtonSafeBox") {
        // A full box and one that is filling exclude each other: the first shows the bubble and
        // the time left, the second the slider. The texts of both are written, also the one that
        // is hidden.
        const bool isFull = ads.IsCurPiggyFull();
        UIUtils::SetAtlasImage(button.GetAt<Image>("Face/Icon"), "UIDecorationMainAtlas",
                               isFull ? "ui_home_icon_safeBox_open" : "ui_home_icon_safeBox_close");
        show("Bubble", isFull);
        show("TimeGroup", isFull);
        show("Slider", !isFull);
        SetText("TimeGroup/Text", ads.GetCurPiggyLeftTime(), &button);
        SetText("Slider/Text", ads.GetCurPiggyProgressString(), &button);
        if (auto* slider = button.GetAt<Slider>("Slider")) slider->Set(ads.GetCurPiggyProgress());
    }
    if (button.name == "ButtonBattlePass") {
        auto& pass = BattlePassSubSystem::Instance();
        // An id of 0 means that no pass is running. The finished pass is looked at as well,
        // because it may still hold rewards to take.
        const int running = pass.CurBattlePassID(), last = pass.FinishedBattlePassID();
        // FirstToTake is below 0 when there is nothing to take, so 0 already counts as a reward.
        show("UIHint", pass.FirstToTake(running) >= 0 || pass.FirstToTake(last) >= 0);
        show("CountDown", running != 0);
        SetText("CountDown/Text", pass.GetCurBattlePassCountTimeText(), &button);
        // With running 0 and last 3 the icon takes look 3; with running 4 it takes look 4,
        // whatever was finished before.
        UIUtils::ShowLook(button.Find("Icon"), running ? running : last);
    }
}

void UIMainGroupController::UpdatePackGroupState() {
    auto& offers = PackGroupSubSystem::Instance();
    // Has to come before the list is fetched, which would otherwise still hold the state of the
    // last round.
    offers.UpdateOpeningPackGroup();
    const auto groups = offers.GetCanOpenPackGroup();
    for (const std::string gift : gifts) {
        SceneObject* button = GetItem(RIGHT + gift);
        const auto group = groups.find(gift);
        // Being open isn't enough: the offer must also be the one with the first claim to this
        // button.
        const bool isThere = group != groups.end() && offers.IsFirstPriorityUIButton(*group->second);
        CommonUtils::SetVisible(button, isThere);
        if (!isThere || !button) continue;
        SetText("CountDown/Text", offers.GetPackLeftTimeString(*group->second), button);
        const PackDataJson* pack = offers.GetCurrentPack(group->second->id());
        // Not all gift buttons need a label, and a group may have no current pack; the text is
        // left alone in both cases.
        if (pack && button->Find("Label"))
            SetText("Label/Text", LocalizationManager::Instance().GetLocalizedString(pack->desc_discount),
                    button);
    }
}

void UIMainGroupController::UpdateNewState() {
    UIMainGroupController* screen = Instance();
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    // Works on the screen from Instance(), not on this object, and does nothing while there is no
    // screen or no saved data.
    if (!screen || !saved) return;
    const bool isFull = saved->InventoryData.FullTileList.Count() > 0;
    const auto show = [&](const char* path, bool shown) {
        CommonUtils::SetVisible(screen->GetItem(path), shown);
    };
    show("Root/Bottom/MsgUI/BtnTheme/UIHint", isFull);
    // The hint goes before the word for new: with one entry in FullTileList and three in
    // NewTileList, only the hint is shown.
    show("Root/Bottom/MsgUI/BtnTheme/TextNew", !isFull && saved->InventoryData.NewTileList.Count() > 0);
    show("Root/Bottom/MsgUI/BtnRoomList/TextNew", saved->HomeData.NewRoomList.Count() > 0);
}

// A panel comes with its first button and goes with the last. In between the player folds it as he likes.
void UIMainGroupController::ShowPanel(const std::string& panel) {
    auto* animator = GetItem<Animator>(panel);
    const SceneObject* content = GetItem(panel + "/UIBg/Scroll View/Viewport/Content");
    if (!animator || !content) return;
    const bool isEmpty =
        std::ranges::none_of(content->Children(), [](const auto& button) { return button->IsActiveSelf(); });
    // Plays a state only when the panel changes between empty and not empty. A panel that the
    // player has closed is in neither case, so the refresh each second doesn't unfold it again.
    if (isEmpty != (animator->Current() == "NoBtn")) animator->Play(isEmpty ? "NoBtn" : "Normal");
    // The way to an event stands beside the right panel, or in its place.
    if (panel == "Root/RightGroup")
        GetItem<UIRect>("Root/ActivityUI/Viewport")->SetAnchored({isEmpty ? 130.0f : 0, 0});

    // No taller than its buttons need, and those that don't fit are scrolled.
    Layout::Refresh(*content);
    // Sizes are read after the refresh above, since buttons may have come or gone in this round.
    auto* background = GetItem<UIRect>(panel + "/UIBg");
    const float edges =
        background->Size().y - GetItem<UIRect>(panel + "/UIBg/Scroll View/Viewport")->Size().y;
    // The background's edges are added to the buttons. With a background of 500 and a viewport of
    // 460 the edges are 40: buttons of 300 need 340, while buttons of 700 need 740 and are held to
    // 600 in a panel of that height.
    const float needed = content->Get<UIRect>()->Size().y + edges;
    background->SetSizeDelta({0, std::min(needed, GetItem<UIRect>(panel)->Size().y)});
}
