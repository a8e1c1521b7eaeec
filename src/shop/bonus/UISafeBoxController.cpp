/*
 * Shows the running piggy bank, keeps its clock going and opens it by purchase or by video. The
 * bank and its amounts belong to AdSubSystem and are asked for again at each refresh; the window
 * itself keeps just the closing callback and the handle of the filling animation. ShowPiggy draws
 * everything, while KeepUpToDate renews the clock and the buttons once a second. A purchase or an
 * opening video ends in GoOn, which shows the next bank at home and otherwise leaves.
 */
#include <memory>
#include <string>

#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UIRect.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "network/MirelBI.h"
#include "scenes/SceneFsm.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

constexpr float barLength = 500;

// The piggy bank: what it holds, until when, and the way to open it. In a level it opens with what follows
// there.
class UISafeBoxController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/CloseButton", Bound(this, &UISafeBoxController::Leave));
        BindEvent("Root/HintButton", Bound(this, [this] {
                      SceneObject* hint = GetItem("Root/Middle/BubbleHint");
                      CommonUtils::SetVisible(hint, hint && !hint->IsActiveSelf());
                  }));
        // This way out hands on PlayGame in place of closed_, so the opener's callback isn't
        // passed along here.
        BindEvent("Root/Middle/Less/CollectButton",
                  Bound(this, [this] { CloseWindowWithinUIMgr(true, UIMainGroupController::PlayGame); }));
        BindEvent("Root/Middle/ButtonGroup/BuyButton", Bound(this, &UISafeBoxController::OnBuyPiggy));
        BindEvent("Root/Middle/ButtonGroup/AdButton", Bound(this, &UISafeBoxController::OnAdPiggy));
        VideoButton::Bind(GetItem("Root/Middle/ButtonGroup"), "AdButton", "AdLoadButton",
                          ConstDefine::PiggyRV);
    }

    void OnOpenWindow(const Args& objs) override {
        // Has to be kept before ShowPiggy is asked, since the early way out below already hands it
        // on.
        closed_ = objs.Get(0, Callback<>());
        if (!ShowPiggy()) return CloseWindowWithinUIMgr(true, closed_);
        Start(KeepUpToDate());
        if (!IsAtHome()) return;
        auto& ads = AdSubSystem::Instance();
        ads.NotePiggyBankSeen();
        // ShowPiggy has answered true above, so there is a bank to dereference.
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_PIGGY_BANK,
                               std::to_string(ads.GetCurPiggyBank()->id),
                               std::to_string(ads.GetPiggyBankPhase()), "0");
    }

    static bool IsAtHome() { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Home; }
    void Leave() { CloseWindowWithinUIMgr(true, closed_); }

    // ---- What it holds ----

    // False when there is none.
    bool ShowPiggy() {
        auto& ads = AdSubSystem::Instance();
        const PiggyBankDataJson* bank = ads.GetCurPiggyBank();
        if (!bank) return false;
        CommonUtils::SetVisible(GetItem("Root/Middle/Less"), !ads.IsCurPiggyFull());
        CommonUtils::SetVisible(GetItem("Root/Middle/Full"), ads.IsCurPiggyFull());
        SetText("Root/Middle/Bubble/Text", std::to_string(ads.GetCurPiggyDiamond()));
        if (auto* bar = GetItem<Slider>("Root/Middle/Less/Slider")) bar->Set(ads.GetCurPiggyProgress());
        SetText("Root/Middle/Less/Slider/DiaminRight/Text", std::to_string(bank->gem2nd));
        SetText("Root/Middle/Less/Slider/DiaminCenter/Text", std::to_string(bank->gem1st));
        // The mark of the first threshold stands at its share of the bar: 200 of 400 gives 0.5 *
        // 500 = 250. Without the casts the division of two ints would give 0. A gem2nd of 0 isn't
        // allowed for here.
        if (auto* mark = GetItem<UIRect>("Root/Middle/Less/Slider/DiaminCenter"))
            mark->SetAnchored(
                {float(int(float(bank->gem1st) / float(bank->gem2nd) * barLength)), mark->Anchored().y});
        SetText("Root/Middle/BubbleHint/Text", LocalizationManager::Instance().GetLocalizedStringWithFormat(
                                                   "&key.PiggyBank_Txt1", std::to_string(bank->gem1st)));
        ShowButtons(*bank);
        // An animation that still runs is stopped first; otherwise two routines would switch the
        // same diamonds, each with its own idea of how many belong there.
        filling_.Stop();
        filling_ = Start(Fill());
        return true;
    }

    // One sees the diamonds drop into the pig.
    Routine Fill() {
        const Ref<SceneObject> belly = GetItem("Root/Middle/Pig/Diamonds");
        const std::size_t places = belly ? belly->ChildCount() : 0;
        // With 10 places and a progress of 0.35 this is 3.5, so places 0 to 3 are lit. As soon as
        // there is any progress, one diamond shows.
        const float full = float(places) * AdSubSystem::Instance().GetCurPiggyProgress();
        for (std::size_t place = 0; place < places; ++place) {
            const bool isFull = float(place) < full;
            // Diamonds that are right already cost no time, so a refresh animates just the change.
            if (belly->Child(place).IsActiveSelf() == isFull) continue;
            belly->Child(place).SetActive(isFull);
            // The pause follows only a diamond that appears. Those that go, as when an emptier
            // bank takes over, vanish together.
            if (isFull) co_await Seconds(0.06f);
        }
    }

    void ShowButtons(const PiggyBankDataJson& bank) {
        auto& ads = AdSubSystem::Instance();
        // One way is offered at a time: back to the game while it can't be opened, then the
        // purchase or the video according to its type.
        const bool isOpen = ads.CanPiggyGet(), isSold = bank.type == PiggyBankDataJson::Bought;
        CommonUtils::SetVisible(GetItem("Root/Middle/Less/CollectButton"), !isOpen);
        CommonUtils::SetVisible(GetItem("Root/Middle/ButtonGroup/BuyButton"), isOpen && isSold);
        VideoButton::Offer(GetItem("Root/Middle/ButtonGroup"), isOpen && !isSold);
        // As the clock calls this every second, a price that the store learns later still gets
        // onto the button.
        if (isSold)
            SetText("Root/Middle/ButtonGroup/BuyButton/Text",
                    PurchaseSubSystem::Instance().GetLocalizePrice(Product(bank)));
        const std::string open = LocalizationManager::Instance().GetLocalizedString("&key.UI_button_open");
        // The count of videos is added only where more than one is needed.
        SetText("Root/Middle/ButtonGroup/AdButton/Text",
                bank.watchTimes > 1 ? open + " " + ads.GetCurPiggyAdCountString() : open);
    }

    // The piggy bank's clock runs.
    Routine KeepUpToDate() {
        // The bank is fetched anew each round, because another may have taken its place during the
        // wait. Without one the routine ends, but the window stays open.
        while (const PiggyBankDataJson* bank = AdSubSystem::Instance().GetCurPiggyBank()) {
            SetText("Root/Middle/TimeGroup/Text", AdSubSystem::Instance().GetCurPiggyLeftDetailTime());
            ShowButtons(*bank);
            co_await Seconds(1);
        }
    }

    // ---- Opening it ----

    static std::string Product(const PiggyBankDataJson& bank) {
        const PurchaseItem* item = IapDataConfigManager::Instance().GetPurchaseItem(bank.iapID);
        // A number that the purchase table doesn't know gives an empty product.
        return item ? item->product_id : "";
    }

    void OnBuyPiggy() {
        const PiggyBankDataJson* bank = AdSubSystem::Instance().GetCurPiggyBank();
        if (!bank) return;
        // The callback only moves the window on. What the payment brings is left to the delivery
        // passed with it.
        PurchaseSubSystem::Instance().PurchaseItem(Product(*bank),
                                                   Bound(this,
                                                         [this](bool isPaid, const std::string&) {
                                                             if (isPaid) GoOn();
                                                         }),
                                                   AdSubSystem::Instance().PiggyBankDelivery());
    }

    void OnAdPiggy() {
        // Carries the amount from the giving callback to the closing one. It stays 0 unless
        // WatchPiggyBank runs and answers more, and ShowVideo goes by it alone, ignoring the bool.
        const auto diamonds = std::make_shared<int>(0);
        AdSubSystem::Instance().PlayRV(ConstDefine::PiggyRV,
                                       Bound(this, [this, diamonds](bool) { ShowVideo(*diamonds); }),
                                       [diamonds] { *diamonds = AdSubSystem::Instance().WatchPiggyBank(); });
    }

    void ShowVideo(int diamonds) {
        // Nothing was paid out, so the window stays and is drawn again, with the new count of
        // videos if there is one.
        if (diamonds == 0) return void(ShowPiggy());
        const Callback<> goOn = Bound(this, &UISafeBoxController::GoOn);
        // GoOn is handed to the reward window, or runs at once if that couldn't be opened; else
        // the player would be left with the old bank on show.
        if (!UIManager::Instance().OpenWindow(UINameConst::UISafeBoxReward, Args{diamonds, goOn})) GoOn();
    }

    // At home the next bank takes its place.
    void GoOn() {
        // ShowPiggy is more than a test: at home it has already drawn the next bank when it
        // answers true. In a level it isn't reached.
        if (!IsAtHome() || !ShowPiggy()) Leave();
    }

    Callback<> closed_;
    RoutineHandle filling_;
};
REGISTER_WINDOW(UISafeBoxController);

}  // namespace
