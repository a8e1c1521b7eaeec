#include <fmt/format.h>

#include <algorithm>

#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "engine/ui/Image.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "network/MirelBI.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/GoodsText.h"
#include "storage/resources/ResourceId.h"
#include "storage/resources/UserData.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

constexpr std::size_t cells = 3;

// The parcel of a balloon, for as long as somebody may still pay for it: videos end when they like. It is
// claimed once.
struct Parcel {
    const InGameBalloon* balloon = nullptr;  // Only to be compared: it may have gone.
    int id = 0;
    std::vector<ResData> rewards;
    int videos = 0;  // Watched so far.
    bool isClaimed = false;
};
using SharedParcel = std::shared_ptr<Parcel>;

// None when the balloon has flown away.
InGameBalloon* BalloonOf(const Parcel& parcel) {
    InGameBalloon* hanging = InGameLevelSubSystem::Instance().CurActiveBalloon();
    return hanging == parcel.balloon ? hanging : nullptr;
}

void Report(BiEventRovanti::GameEventType what, const Parcel& parcel) {
    const auto& level = LevelDataModel::Instance();
    MirelBI::SendGameEvent(what, std::to_string(parcel.id), std::to_string(level.CurrLevelID()),
                           std::to_string(level.CurLevelRunTime()),
                           InGameLevelSubSystem::Instance().GetLevelCountText());
}

void ShowGain(const Parcel& parcel) {
    constexpr int magnet = int(ResourceId::RESOURCE_ITEM_MATCH_ID);
    const auto isMagnet = [](const ResData& reward) { return reward.id == magnet; };
    auto* display = UIGameMainController::Instance();
    if (display && std::ranges::any_of(parcel.rewards, isMagnet)) display->PlayAddEffect(magnet);
}

// Nobody else can have it any more. False when somebody has.
bool Take(Parcel& parcel) {
    if (std::exchange(parcel.isClaimed, true)) return false;
    Report(BiEventRovanti::GAME_EVENT_BALLOON_CLAIM, parcel);
    if (BalloonOf(parcel)) {
        InGameLevelSubSystem::Instance().BalloonBought();
        if (auto* display = UIGameMainController::Instance()) display->BalloonReset();
    }
    return true;
}

void Claim(Parcel& parcel) {
    if (!Take(parcel)) return;
    parcel.rewards = UserData::Instance().Give(
        parcel.rewards, {BiEventRovanti::ITEM_CHANGE_REASON_BALLOON, std::to_string(parcel.id),
                         InGameLevelSubSystem::Instance().GetLevelCountText()});
}

// One more video; the last one brings the parcel, whether its window still stands or not.
void CountVideo(Parcel& parcel, int needed) {
    ++parcel.videos;
    if (InGameBalloon* balloon = BalloonOf(parcel)) balloon->WatchedAdCount = parcel.videos;
    if (parcel.videos >= needed) Claim(parcel);
}

// A parcel that is paid with money: its rewards travel with the payment.
std::vector<ResData> Give(const PurchaseItem& product, const std::string& rewards) {
    return UserData::Instance().Give(
        GoodsText::Read(rewards),
        {.reason = BiEventRovanti::ITEM_CHANGE_REASON_BALLOON, .data1 = product.product_id, .isPaid = true});
}

const DeliveryRule forMoney{"Parcel", {.give = Give}};

// What a balloon has brought, what that costs, and how long it still hangs there. Members of the club see
// another offer.
class UIParcelController : public LevelWindow {
    void PrivateAwake() override {
        const InGameBalloon* balloon = InGameLevelSubSystem::Instance().CurActiveBalloon();
        auto& shop = PurchaseSubSystem::Instance();
        isMember_ = shop.IsMasterCardUser();
        isMasterType_ = shop.IsMasterCardOpen() && AdSubSystem::Instance().HasAds() && balloon &&
                        balloon->BuyType() == BalloonBuyType::Diamond;
        placement_ = isMasterType_ ? ConstDefine::MasterCardBalloon : ConstDefine::InGameBalloon_;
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
        if (!balloon) return;
        parcel_ = std::make_shared<Parcel>(
            Parcel{balloon, balloon->ID(), balloon->GetRewards(), balloon->WatchedAdCount});
        buyType_ = balloon->BuyType();
        price_ = balloon->BuyParam();
        Report(BiEventRovanti::GAME_EVENT_BALLOON_CLICK_POP, *parcel_);
        ShowRewards();
        SetText("Root/Middle/Bubble/Text", balloon->SayText());
        UIRoot::Instance().TriggerWindowEvent(placement_, true);
        Start(Follow());
    }

    void ShowRewards() {
        const bool isOne = parcel_->rewards.size() == 1;
        CommonUtils::SetVisible(GetItem("Root/Middle/RewardSingle"), isOne);
        CommonUtils::SetVisible(GetItem("Root/Middle/RewardGroup"), !isOne);
        const SceneObject* layout = GetItem(isOne ? "Root/Middle/RewardSingle" : "Root/Middle/RewardGroup");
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
            const InGameBalloon* balloon = BalloonOf(*parcel_);
            const bool isHanging = balloon && !balloon->IsTimeup();
            SetText("Root/TimeGroup/Text", isHanging ? balloon->GetLeftTimeString() : "--:--");
            ShowButtons();
            co_await Seconds(1);
        }
    }

    void ShowButtons() override {
        isMember_ = PurchaseSubSystem::Instance().IsMasterCardUser();  // Maybe since a moment ago.
        const bool isDiamond = buyType_ == BalloonBuyType::Diamond;
        const bool isForVideo = isMasterType_ ? isMember_ : buyType_ == BalloonBuyType::Ad;
        VideoButton::Offer(group_.Get(), isForVideo);
        CommonUtils::SetVisible(GetItem("ButtonDiamond", group_.Get()), isDiamond);
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup/ButtonBuy"), buyType_ == BalloonBuyType::IAP);
        CommonUtils::SetVisible(GetItem("Root/ButtonGroup2/ButtonMasterOnly"), !isMember_);
        if (isDiamond) SetText("ButtonDiamond/Text", std::to_string(price_), group_.Get());
        if (buyType_ == BalloonBuyType::IAP)
            SetText("Root/ButtonGroup/ButtonBuy/Text",
                    PurchaseSubSystem::Instance().GetLocalizePrice(Product()));
        if (isForVideo) SetText("ButtonOpen/Text", VideoText(), group_.Get());
    }
    std::string VideoText() const {
        return isMasterType_ || price_ == 1
                   ? LocalizationManager::Instance().GetLocalizedString("&key.UI_button_open")
                   : fmt::format("{}/{}", parcel_->videos, price_);
    }
    std::string Product() const {
        const auto* item = IapDataConfigManager::Instance().GetPurchaseItem(price_);
        return item ? item->product_id : std::string();
    }

    // ---- Paying ----

    void PayDiamonds() {
        if (!parcel_ || isBusy_ || parcel_->isClaimed) return;
        if (!M3GameHelper::PayDiamonds(price_, BiEventRovanti::ITEM_CHANGE_REASON_BALLOON))
            return PurchaseSubSystem::Instance().OpenShopPanel();  // Coming back, one can tap once more.
        Claim(*parcel_);
        ShowClaimed(this, parcel_);
    }

    void Watch() {
        if (!parcel_ || isBusy_) return;
        if (parcel_->isClaimed) return ShowClaimed(this, parcel_);  // A video that came late has brought it.
        isBusy_ = true;
        const int needed = isMasterType_ ? 1 : price_;
        const auto seen = [window = Ref(this), parcel = parcel_](bool) {
            if (window) window->isBusy_ = false;
            if (parcel->isClaimed) return ShowClaimed(window, parcel);
            if (window) window->ShowButtons();
        };
        AdSubSystem::Instance().PlayRV(placement_, seen,
                                       [parcel = parcel_, needed] { CountVideo(*parcel, needed); });
    }

    void BuyProduct() {
        if (!parcel_ || std::exchange(isBusy_, true)) return;
        const auto bought = [window = Ref(this), parcel = parcel_](bool isPaid, const std::string&) {
            if (window) window->isBusy_ = false;
            if (!isPaid || !Take(*parcel)) return;
            const auto show = [parcel] { ShowGain(*parcel); };
            if (window)
                window->Leave(show);
            else
                show();
        };
        PurchaseSubSystem::Instance().PurchaseItem(Product(), bought,
                                                   {"Parcel", GoodsText::Write(parcel_->rewards)});
    }

    void ShowCard() {
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_MASTERCARD_OPEN_REASON, "2");
        UIManager::Instance().OpenWindow(UINameConst::UIMasterCard);
    }

    static void ShowClaimed(const Ref<UIParcelController>& window, const SharedParcel& parcel) {
        UIGetRewardController::ShowGiven(parcel->rewards, [window, parcel] {
            const auto show = [parcel] { ShowGain(*parcel); };
            if (window)
                window->Leave(show);
            else
                show();
        });
    }

    bool isMember_ = false;
    bool isMasterType_ = false;  // The offer that members see, and others may join for.
    std::string placement_;
    Ref<SceneObject> group_;  // The buttons of this offer.
    SharedParcel parcel_;
    BalloonBuyType buyType_{};
    int price_ = 0;
    bool isBusy_ = false;
};
REGISTER_WINDOW(UIParcelController);

}  // namespace
