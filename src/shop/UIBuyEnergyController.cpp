/*
 * Runs the window that refills energy for diamonds or a video. PrivateAwake binds the buttons,
 * OnOpenWindow fills in prices and amounts, and from then on Frame drives the bar and the clock
 * while ENERGY_CHANGED refreshes the counts. The layout holds two groups, one with the diamond
 * button alone and one with the video beside it, and ShowWays decides which is seen. What follows
 * the window, such as the shop or the friends, is opened from the callback of its closing.
 */
#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "core/timers/TimeScheduler.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "engine/ui/Image.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "shop/PurchaseSubSystem.h"
#include "social/friends/FBModel.h"
#include "social/friends/InviteBackgroundController.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/EnergyModel.h"
#include "ui/UIRoot.h"
#include "ui/UIWindow.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/Utils.h"

namespace {

constexpr const char* buttons = "Root/UI/ButtonGroup";  // Where a video can be watched as well.
constexpr const char* single = "Root/UI/ButtonRefillLives";

// Opens when levels cost more energy than the player has: tells when it returns, and sells all of it at once
// for diamonds, or some for a video.
class UIBuyEnergyController : public UIWindowController {
    void PrivateAwake() override {
        // Both groups have a button of this name. Each is bound with a reference to itself, so
        // that Buy knows from where the energy should fly.
        for (const SceneObject* group : {GetItem("Root/UI"), GetItem(buttons)})
            if (SceneObject* button = GetItem("ButtonRefillLives", group))
                BindEvent("", Bound(this, [this, from = Ref(button)] { Buy(from); }), button);
        BindEvent("ButtonWatch", Bound(this, &UIBuyEnergyController::Watch), GetItem(buttons));
        BindWayOut("Root/UI/ButtonClose");
        CommonUtils::SetVisible(BindFriends("Root/UI/ButtonAsk", InviteBackgroundController::Ask),
                                FBModel::IsOpen());
        BindFriends("Root/UI/ButtonGive",
                    InviteBackgroundController::Send);  // Hidden: one has none to give now.
        VideoButton::Bind(GetItem(buttons), "ButtonWatch", "ButtonLoadADS", ConstDefine::BuyEnergyRV,
                          VideoButton::Word::AfterAVideo);
        // After the binding, because ShowWays asks VideoButton about the same group.
        ShowWays();
        EventDispatcher::Instance().AddEventListener("ENERGY_CHANGED",
                                                     Bound(this, [this](const BaseEvent&) { ShowEnergy(); }));
    }

    void OnOpenWindow(const Args&) override {
        if (SceneObject* root = GetItem("Root")) CommonUtils::TweenOpen(*root);
        // One price, however much energy is missing. The paths below differ because `single` is
        // the button itself, while `buttons` is the group around one.
        const std::string price =
            std::to_string(MainDataConfigManager::Instance().GlobalConfig().EnergyGemPrice);
        SetText("DiamondCount/Text", price, GetItem(single));
        SetText("ButtonRefillLives/DiamondCount/Text", price, GetItem(buttons));
        // Read once per opening: a purchase with diamonds closes the window, so the number needn't
        // follow it.
        SetText("DiamondButton/Root/CountText", std::to_string(DiamondModel::Instance().DiamondNumber()));
        ShowEnergy();
        ShowVideoReward();
        // While decorating, the main group isn't hidden here, and OnCloseWindow doesn't bring it
        // back. The two tests have to stay alike.
        if (IsDecorating())
            UIDecorationMainController::CancelSelect();
        else
            UIMainGroupController::AnimHide();
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::BuyEnergyRV, true, "UIBuyEnergyController");
    }

    void OnCloseWindow(bool) override {
        if (!IsDecorating()) UIMainGroupController::TryAnimShow();
    }

    SceneObject* BindFriends(const char* button, InviteBackgroundController::TabType tab) {
        return BindEvent(button, Bound(this, [this, tab] {
                             // The friends' window opens from the callback of the closing, not on
                             // top of this one.
                             CloseWindowWithinUIMgr(true, [tab] { InviteBackgroundController::Open(tab); });
                         }));
    }

    static bool IsDecorating() {
        return UIDecorationMainController::Status() == UIDecorationMainController::DecoStatus::Decorating;
    }

    // Once there has been a video, the price stays beside its place: a tap that was meant for it costs
    // nothing.
    void ShowWays() {
        // Both groups follow this one answer, so exactly one is visible and the player never sees
        // two diamond buttons.
        const bool hadVideo = VideoButton::Look(GetItem(buttons));
        CommonUtils::SetVisible(GetItem(buttons), hadVideo);
        CommonUtils::SetVisible(GetItem(single), !hadVideo);
    }

    void ShowVideoReward() {
        const SceneObject* goods = GetItem("ButtonWatch/EneryCount", GetItem(buttons));
        for (const ResData& bonus : AdDataConfigManager::Instance().GetVideoBonus(ConstDefine::BuyEnergyRV)) {
            UIUtils::ShowPicture(GetItem<Image>("Energy", goods), bonus);
            SetText("Text2", bonus.NumString("+"), goods);
        }
    }

    void ShowEnergy() {
        const auto& energy = EnergyModel::Instance();
        SetText("Root/UI/Middle/TextCount", std::to_string(energy.EnergyNumber()));
        // With 3 of 5 the badge says "+2". Energy can exceed the maximum: 7 of 5 gives -2, and the
        // badge is hidden, so its odd text isn't seen.
        const int missing = energy.MaxEnergy() - energy.EnergyNumber();
        for (SceneObject* badge :
             {GetItem("Gives", GetItem(single)), GetItem("ButtonRefillLives/Gives", GetItem(buttons))}) {
            CommonUtils::SetVisible(badge, missing > 0);
            SetText("Text", "+" + std::to_string(missing), badge);
        }
    }

    // The time to the next refill, in words only when its second has changed.
    void Frame() override {
        const auto& energy = EnergyModel::Instance();
        const std::int64_t left = energy.LeftAutoAddEnergyTime();
        // The table has seconds and the time left is in milliseconds. The cast comes first, so
        // that the product is computed in 64 bits.
        const std::int64_t whole =
            std::int64_t(MainDataConfigManager::Instance().GlobalConfig().EnergyRefillTime) * 1000;
        const bool isComing = !energy.IsEnergyFull() && whole > 0;
        // Full energy fills the bar, and a refill time of 0 leaves it empty instead of dividing by
        // zero. In between, 450000 ms left of 1800000 give 0.75.
        const float share = energy.IsEnergyFull() ? 1 : whole > 0 ? 1 - float(left) / float(whole) : 0;
        if (auto* bar = GetItem<Image>("Root/UI/Middle/Image/Image2")) bar->filled = share;
        // -1 stands for no clock. While one runs, 90500 and 90100 ms are both 90 seconds, so the
        // texts and ShowWays are touched about once a second and not in each frame.
        if (const std::int64_t seconds = isComing ? left / 1000 : -1; seconds != shownSeconds_) {
            shownSeconds_ = seconds;
            ShowWays();  // There may be a video now.
            CommonUtils::SetVisible(GetItem("Root/UI/Middle/TextTime"), isComing);
            if (isComing) SetText("Root/UI/Middle/TextTime", Utils::GetTimeString("%mm:%ss", seconds));
        }
    }

    void Buy(const Ref<SceneObject>& button) {
        auto& energy = EnergyModel::Instance();
        // A tap can still arrive while the window closes, or after energy has filled up by itself.
        // Neither may cost diamonds.
        if (!IsWindowOpened() || energy.IsEnergyFull()) return;
        if (energy.BuyEnergyWithDiamond()) {
            // Before closing, while the button still has its place on the screen.
            CurrencyUtils::flyRewardItem(ResourceId::Energy, button->Position(), {.objCount = 10});
            return CloseWindowWithinUIMgr(true);
        }
        // The purchase didn't go through, so the player is led to the shop. It opens a frame after
        // this window has closed.
        CloseWindowWithinUIMgr(
            true, [] { TimeScheduler::NextFrame([] { PurchaseSubSystem::Instance().OpenShopPanel(); }); });
    }

    void Watch() {
        AdSubSystem::Instance().PlayRV(ConstDefine::BuyEnergyRV, Bound(this, [this](bool isWatched) {
                                           // No energy is credited here. A video that wasn't
                                           // watched to its end leaves the window open, and the
                                           // ways are looked at again because the offer may have
                                           // changed.
                                           if (isWatched)
                                               CloseWindowWithinUIMgr(true);
                                           else
                                               ShowWays();
                                       }));
    }

    // Neither a time nor the -1 for no clock, so the first frame always draws, and hides the clock
    // text when energy is full.
    std::int64_t shownSeconds_ = -2;
};
REGISTER_WINDOW(UIBuyEnergyController);

}  // namespace
