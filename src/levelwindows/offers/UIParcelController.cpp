/*
 * Shows what the active balloon has brought and takes diamonds, a video or money for it.
 * PrivateAwake chooses one of two groups of buttons, OnOpenWindow makes the Parcel, and Follow
 * then redraws time and buttons every second. The callbacks of videos and purchases share the
 * Parcel and hold the window only by a Ref, so a payment that ends after the window has gone still
 * counts. ShowGain closes whatever window shows the same balloon by then, and plays the effects on
 * the prop buttons.
 */
#include <fmt/format.h>

#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "engine/ui/Image.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "levelwindows/offers/Parcel.h"
#include "network/MirelBI.h"
#include "shop/Delivery.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// The cells of the group layout, Item1 to Item3.
constexpr std::size_t cells = 3;

using SharedParcel = std::shared_ptr<Parcel>;

// What a balloon has brought, what that costs, and how long it still hangs there. Members of the club see
// another offer.
class UIParcelController : public LevelWindow {
    void PrivateAwake() override {
        const InGameBalloon* balloon = InGameLevelSubSystem::Instance().CurActiveBalloon();
        auto& shop = PurchaseSubSystem::Instance();
        isMember_ = shop.IsMasterCardUser();
        // The club's offer takes the place of a diamond offer only, and needs the card on sale as
        // well as ads. Without a balloon the plain group is used.
        isMasterType_ = shop.IsMasterCardOpen() && AdSubSystem::Instance().HasAds() && balloon &&
                        balloon->BuyType() == BalloonBuyType::Diamond;
        placement_ = isMasterType_ ? ConstDefine::MasterCardBalloon : ConstDefine::InGameBalloon_;
        // Chosen before the bindings below, which look for their buttons inside this group.
        group_ = GetItem(isMasterType_ ? "Root/ButtonGroup2" : "Root/ButtonGroup");
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup"), !isMasterType_);
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup2"), isMasterType_);
        CommonUtils::SetVisible(GetItem("Root/LevelBg"), !isMember_);
        CommonUtils::SetVisible(GetItem("Root/LevelBg2"), isMember_);
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup/ButtonOpen/IconMaster"), isMember_);

        VideoButton::Bind(group_.Get(), "ButtonOpen", "ButtonLoadADS", placement_);
        BindEvent("ButtonOpen", Bound(this, &UIParcelController::Watch), group_.Get());
        BindEvent("ButtonDiamond", Bound(this, &UIParcelController::PayDiamonds), group_.Get());
        BindEvent("Root/ButtonGroup2/ButtonMasterOnly", Bound(this, &UIParcelController::ShowCard));
        BindEvent("Root/ButtonGroup/ButtonBuy", Bound(this, &UIParcelController::BuyProduct));
        BindEvent("Root/CloseButton", Bound(this, &UIParcelController::OnCloseClick));
        if (SceneObject* person = GetItem("Root/Middle/Person"))
            CommonUtils::CreateSpineNpcAt(*person, ConstDefine::HostNpcID, "happy", false);
    }

    void OnOpenWindow(const Args&) override {
        const InGameBalloon* balloon = InGameLevelSubSystem::Instance().CurActiveBalloon();
        // Without a balloon there is no parcel and Follow isn't started. The payment handlers
        // check for that themselves.
        if (!balloon) return;
        // The Parcel keeps a copy of the balloon, so it can outlast the one that hangs there.
        // Making it also reports the click, so it is made once for each opening.
        parcel_ = std::make_shared<Parcel>(*balloon);
        ShowRewards();
        SetText("Root/Middle/Bubble/Text", balloon->SayText());
        UIRoot::Instance().TriggerWindowEvent(placement_, true);
        // Comes after the parcel has been made, as Follow reads it without asking.
        Start(Follow());
    }

    void ShowRewards() {
        const bool isOne = parcel_->rewards.size() == 1;
        CommonUtils::SetVisible(GetItem("Root/Middle/RewardSingle"), isOne);
        CommonUtils::SetVisible(GetItem("Root/Middle/RewardGroup"), !isOne);
        const SceneObject* layout = GetItem(isOne ? "Root/Middle/RewardSingle" : "Root/Middle/RewardGroup");
        // Goes through the cells and not the rewards, so that empty cells are hidden: two rewards
        // fill Item1 and Item2, and Item3 disappears. A single reward uses Item1 of its own
        // layout.
        for (std::size_t i = 0; i < (isOne ? 1 : cells); ++i) {
            SceneObject* cell = GetItem("Item" + std::to_string(i + 1), layout);
            const bool isFull = i < parcel_->rewards.size();
            CommonUtils::SetVisible(cell, isFull);
            if (!isFull) continue;
            const ResData& reward = parcel_->rewards[i];
            UIUtils::ShowPicture(GetItem<Image>("Icon", cell), reward);
            SetText("TextCount", reward.NumString("×"), cell);
        }
    }

    // ---- What it costs ----

    Routine Follow() {
        for (;;) {
            const bool isOver = parcel_->isClaimed || parcel_->balloon.IsTimeup();
            SetText("Root/TimeGroup/Text", isOver ? "--:--" : parcel_->balloon.GetLeftTimeString());
            // Repeated with the clock, so that a membership bought elsewhere changes the buttons
            // within about a second.
            ShowButtons();
            co_await Seconds(1);
        }
    }

    void ShowButtons() override {
        isMember_ = PurchaseSubSystem::Instance().IsMasterCardUser();  // Maybe since a moment ago.
        const BalloonBuyType payment = parcel_->balloon.BuyType();
        const std::string price = std::to_string(parcel_->balloon.BuyParam());
        const bool isDiamond = payment == BalloonBuyType::Diamond, isProduct = payment == BalloonBuyType::IAP;
        // In the club's offer the video is for members, while others get the button that leads to
        // the card; both can still pay diamonds. In the plain offer the balloon's own payment
        // decides.
        const bool isForVideo = isMasterType_ ? isMember_ : payment == BalloonBuyType::Ad;
        VideoButton::Offer(group_.Get(), isForVideo);
        CommonUtils::SetVisible(GetItem("ButtonDiamond", group_.Get()), isDiamond);
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup/ButtonBuy"), isProduct);
        // Needs no check of the offer, because its whole group is hidden in the plain one.
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup2/ButtonMasterOnly"), !isMember_);
        if (isDiamond) SetText("ButtonDiamond/Text", price, group_.Get());
        if (isProduct)
            SetText("Root/ButtonGroup/ButtonBuy/Text",
                    PurchaseSubSystem::Instance().GetLocalizePrice(Product()));
        if (isForVideo) SetText("ButtonOpen/Text", VideoText(), group_.Get());
    }
    std::string VideoText() const {
        const int needed = parcel_->VideosNeeded();
        // One video gets the plain word for opening. When 3 are needed and 1 has been watched, the
        // button says 1/3.
        return needed == 1 ? LocalizationManager::Instance().GetLocalizedString("&key.UI_button_open")
                           : fmt::format("{}/{}", parcel_->balloon.WatchedAdCount, needed);
    }
    std::string Product() const {
        const auto* item = IapDataConfigManager::Instance().GetPurchaseItem(parcel_->balloon.BuyParam());
        // An empty id when the table has no such item.
        return item ? item->product_id : std::string();
    }

    // ---- Paying ----

    void PayDiamonds() {
        if (!parcel_ || isBusy_ || parcel_->isClaimed) return;
        // A claimed parcel has been ruled out above, so false means here that the diamonds weren't
        // enough, and the shop is the next step.
        if (!parcel_->PayDiamonds())
            return PurchaseSubSystem::Instance().OpenShopPanel();  // Coming back, one can tap once more.
        ShowClaimed(parcel_);
    }

    void Watch() {
        if (!parcel_ || isBusy_ || parcel_->isClaimed) return;
        isBusy_ = true;
        // By the time it comes he may have paid with diamonds.
        const auto hasOpened = std::make_shared<bool>(false);
        // Runs at the end of the video, and reads what the reward callback below has left in
        // hasOpened, so the reward has to be counted before. The window may have gone; the parcel
        // is kept alive by the capture.
        const auto seen = [window = Ref(this), parcel = parcel_, hasOpened](bool) {
            if (window) window->isBusy_ = false;
            if (*hasOpened) return ShowClaimed(parcel);
            if (window) window->ShowButtons();
        };
        // True only for the video that opens the parcel. The second of three leaves it false, and
        // the buttons are redrawn with 2/3.
        AdSubSystem::Instance().PlayRV(placement_, seen,
                                       [parcel = parcel_, hasOpened] { *hasOpened = parcel->CountVideo(); });
    }

    void BuyProduct() {
        // Checks and sets the flag in one step, and leaves it alone when there is no parcel.
        if (!parcel_ || std::exchange(isBusy_, true)) return;
        const auto bought = [window = Ref(this), parcel = parcel_](bool isPaid, const std::string&) {
            if (window) window->isBusy_ = false;
            // Calls Take and not a full claim, since the goods come with the delivery and would
            // otherwise be given twice. When the parcel was his already, no gain is shown.
            if (isPaid && parcel->Take()) ShowGain(parcel);
        };
        PurchaseSubSystem::Instance().PurchaseItem(Product(), bought, parcel_->ForMoney());
    }

    void ShowCard() {
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_MASTERCARD_OPEN_REASON, "2");
        UIManager::Instance().OpenWindow(UINameConst::UIMasterCard);
    }

    static void ShowClaimed(const SharedParcel& parcel) {
        // By now the rewards are what Give returned, so he sees what he has really got.
        UIGetRewardController::ShowGiven(parcel->rewards, [parcel] { ShowGain(parcel); });
    }
    // On the buttons of the props, which he sees when the window has gone. He may have closed and opened it
    // since he began to pay.
    static void ShowGain(const SharedParcel& parcel) {
        const auto show = [parcel] {
            for (const ResData& reward : parcel->rewards) UIGameMainController::PlayAddEffect(reward.id);
        };
        auto* window = UIManager::Instance().GetOpenedWindow<UIParcelController>();
        // The window found may be a later one with another balloon. That one stays open, and the
        // effects play at once; only a window with this balloon is closed first.
        if (window && window->parcel_ && window->parcel_->balloon.Is(parcel->balloon))
            window->Leave(show);
        else
            show();
    }

    // Read anew by ShowButtons, whereas the kind of offer stays as PrivateAwake found it.
    bool isMember_ = false;
    bool isMasterType_ = false;  // The offer that members see, and others may join for.
    std::string placement_;
    Ref<SceneObject> group_;  // The buttons of this offer.
    SharedParcel parcel_;
    // Set while a video or a purchase runs. Diamonds are settled within one call and don't need
    // it.
    bool isBusy_ = false;
};
REGISTER_WINDOW(UIParcelController);

}  // namespace
