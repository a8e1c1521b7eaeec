/*
 * Shows the offers of the video market as cards and keeps them in step with AdSubSystem, which
 * holds the offers and their progress. Opening the window builds the cards and starts a routine
 * that refreshes the time and the buttons every second, or rebuilds the market when the membership
 * has changed. A tap plays a video: one callback records it, the other shows the reward or
 * refreshes the buttons. The list of cards ties places to scene objects, and rebuilding replaces
 * both together.
 */
#include <fmt/format.h>

#include <memory>
#include <vector>

#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "network/MirelBI.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/Reward.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "ui/widgets/UINumberText.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

using Item = AdSubSystem::RVMarketItem;

constexpr float secondsBetweenOffers = 0.1f;
constexpr float countingTime = 0.5f;

// The order in which cards are added to their groups and later unfold. It differs from the enum,
// which goes down the left column before the right one: here the small places come as 2, 4, 3, 5.
constexpr RVMarketPos lineByLine[] = {RVMarketPos::Big1,           RVMarketPos::Big2,
                                      RVMarketPos::SmallLeftUpper, RVMarketPos::SmallRightUpper,
                                      RVMarketPos::SmallLeftLower, RVMarketPos::SmallRightLower};

AdSubSystem& Ads() { return AdSubSystem::Instance(); }

ResData Some(const std::pair<int, int>& resourceAndAmount) {
    return RewardOf(resourceAndAmount.first, resourceAndAmount.second);
}

// The video market: two large offers and four small ones. Some are for holders of the card, and lead others
// there.
class UIADSShopPanelController : public HomeWindow {
    // The monitor's check goes through a Ref, so it answers false once the window is gone, and
    // also as long as UpdateButtons has found nothing to watch.
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose");
        // Six buttons make one offer.
        AdRewardedVideoPlacementMonitor::Bind(GetItem("Root/UI"), ConstDefine::RVMarket,
                                              [window = Ref(this)] { return window && window->hasOffer_; });
        diamonds_ = std::make_unique<UINumberText>(GetItem("Root/DiamondButton"), "Root/CountText");
    }

    void OnOpenWindow(const Args&) override {
        diamonds_->SetCurrent(DiamondModel::Instance().DiamondNumber());
        // Comes before the routine starts, because the routine compares the membership with the
        // one stored here.
        ShowMarket();
        Start(KeepUpToDate());
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::RVMarket, true);
    }

    // ---- The offers ----

    // Holders of the card have a market of their own.
    void ShowMarket() {
        PurchaseSubSystem::Instance().CheckMasterCard();
        Ads().UpdateRVMarket();
        // Remembers which membership these cards were built for; KeepUpToDate rebuilds the market
        // as soon as the current one differs.
        isForMembers_ = PurchaseSubSystem::Instance().IsMasterCardUser();
        ShowOffers();
    }

    // Big1 is 0 and Big2 is 1, so places 0 and 1 are large and 2 to 5 are small.
    static bool IsLarge(int place) { return place <= int(RVMarketPos::Big2); }

    void ShowOffers() {
        SceneObject* content = GetItem("Root/UI/Scroll View/Viewport/Content");
        SceneObject* large = GetItem("ShopADSBigItemGroup", content);
        SceneObject* small = GetItem("ShopADSSmallItemGroup", content);
        if (!large || !small) return;
        // Old cards and their entries go together, which lets this run again after a reward or a
        // change of membership without doubling the offers.
        for (SceneObject* group : {large, small}) group->DestroyChildren();
        cards_.clear();
        for (const RVMarketPos place : lineByLine)
            if (const auto item = Ads().GetRVMarketItem(int(place)))
                ShowOffer(*item, IsLarge(item->place) ? *large : *small);
        // Needs the filled list of cards: it is what first sets the buttons of the new ones.
        UpdateButtons();
        Start(Unfold());
    }

    void ShowOffer(const Item& item, SceneObject& group) {
        const bool isLarge = IsLarge(item.place);
        // Size and membership choose among four templates: a large offer for members takes
        // "Prefabs/UI/Shop/ShopADSBigSuperItem", a small ordinary one
        // "Prefabs/UI/Shop/ShopADSSmallItem".
        const std::string path = std::string("Prefabs/UI/Shop/ShopADS") + (isLarge ? "Big" : "Small") +
                                 (item.offer.IsMasterBonus() ? "SuperItem" : "Item");
        SceneObject* card = ResourcesManager::Instance().LoadTemplate(path, &group);
        if (!card) return;
        if (isLarge)
            ShowLarge(*card, item.offer);
        else
            ShowSmall(*card, item.offer);
        // The button keeps the place and not the item, so Watch looks up the offer as it stands at
        // the time of the tap.
        BindEvent("ButtonGroup/ButtonADS", Bound(this, [this, place = item.place] { Watch(place); }), card);
        if (item.offer.IsMasterBonus())
            BindEvent("ButtonGroup/ButtonMasterOnly", Bound(this, &UIADSShopPanelController::ShowCard), card);
        cards_.push_back({item.place, card});
    }

    void ShowLarge(const SceneObject& card, const RVMarketBonusDataJson& offer) const {
        const auto& texts = LocalizationManager::Instance();
        SetText("TextName", texts.GetLocalizedString(offer.name), &card);
        CommonUtils::SetVisible(GetItem("TextVideos", &card), offer.ad_count > 1);
        SetText("TextVideos",
                texts.GetLocalizedStringWithFormat("&key.UI_rvmarket_videos", std::to_string(offer.ad_count)),
                &card);
        // The pattern is cloned once for each reward and hidden last, so the copies are made while
        // it is still active.
        SceneObject* pattern = GetItem("MiddleGroup/ContentGroup/ContentItem", &card);
        if (!pattern) return;
        for (const auto& each : offer.Rewards()) {
            const SceneObject& thing = pattern->Clone(pattern->Parent());
            UIUtils::ShowPicture(GetItem<Image>("Icon", &thing), Some(each));
            SetText("Text", Some(each).NumString("×"), &thing);
        }
        pattern->SetActive(false);
    }

    void ShowSmall(const SceneObject& card, const RVMarketBonusDataJson& offer) const {
        UIUtils::SetAtlasImage(GetItem<Image>("Icon", &card), "UICommonAtlas", offer.icon);
        // A small card has room for one reward, the first. The offer must have at least one, as
        // front() needs a list that isn't empty.
        SetText("ButtonGroup/CountText/Text", Some(offer.Rewards().front()).NumString("×"), &card);
    }

    Routine Unfold() {
        // A copy, because ShowOffers may replace the list while this routine waits between two
        // cards. A card whose object is gone by then is passed over.
        const auto cards = cards_;
        for (const Card& card : cards) {
            if (auto* animator = card.object ? card.object->Get<Animator>() : nullptr)
                animator->Play("ShopADSBigSuperItemUnfold");
            co_await RealSeconds(secondsBetweenOffers);
        }
    }

    // ---- What they still take ----

    Routine KeepUpToDate() {
        for (;;) {
            SetText("Root/Title/TimeGroup/Text", Ads().GetRVMarketLeftTimeString());
            // A card that runs out while the player looks: he would get other things than he sees.
            if (PurchaseSubSystem::Instance().IsMasterCardUser() != isForMembers_)
                ShowMarket();
            else
                UpdateButtons();
            // The wait comes last, so the time is filled in on the first pass and not a second
            // after opening.
            co_await RealSeconds(1);
        }
    }

    void UpdateButtons() {
        const bool hasVideo = Ads().CanPlayRV(ConstDefine::RVMarket);
        const bool isMember = PurchaseSubSystem::Instance().IsMasterCardUser();
        hasOffer_ = false;
        for (const Card& card : cards_) {
            // Progress is read anew here; the cards keep only the place.
            const auto item = Ads().GetRVMarketItem(card.place);
            const SceneObject* buttons =
                card.object && item ? GetItem("ButtonGroup", card.object.Get()) : nullptr;
            if (!buttons) continue;
            const bool isClosed = item->offer.IsMasterBonus() && !isMember;
            // An offer shows one of four looks. Finished: UIFinish. Open to the player: ButtonADS,
            // or ButtonLoadADS while there is no video. For members only, and the player isn't
            // one: ButtonMasterOnly.
            const bool canWatch = !item->isFinished && !isClosed;
            // Leaves out whether a video is ready: an offer still counts while its video is
            // loading.
            hasOffer_ |= canWatch;
            const auto show = [&](const char* button, bool shown) {
                CommonUtils::SetVisible(GetItem(button, buttons), shown);
            };
            show("UIFinish", item->isFinished);
            show("ButtonADS", canWatch && hasVideo);
            show("ButtonLoadADS", canWatch && !hasVideo);
            if (item->offer.IsMasterBonus()) show("ButtonMasterOnly", !item->isFinished && isClosed);
            // With one of three videos watched this reads "1/3".
            SetText("ButtonADS/Text", fmt::format("{}/{}", item->watched, item->offer.ad_count), buttons);
        }
    }

    // ---- Taking one ----

    void Watch(int place) {
        const auto item = Ads().GetRVMarketItem(place);
        // The offer may have been finished or have gone since the buttons were last drawn; then a
        // tap only redraws them.
        if (!item || item->isFinished) return UpdateButtons();
        // Shared by the two callbacks below, which outlive this call. The reward depends on what
        // RVMarketItemWatched returned, not on the argument of seen, since an offer may ask for
        // several videos.
        const auto isEarned = std::make_shared<bool>(false);
        const auto seen = [this, item, isEarned](bool) {
            if (*isEarned)
                ShowReward(item->offer);
            else
                UpdateButtons();
        };
        // The recording callback uses nothing of the window, so it doesn't need the window to be
        // open. It has to run before seen, which reads the flag it sets.
        Ads().PlayRV(ConstDefine::RVMarket, Bound(this, seen),
                     [item, isEarned] { *isEarned = Ads().RVMarketItemWatched(*item); });
    }

    void ShowReward(const RVMarketBonusDataJson& offer) {
        diamonds_->AnimateTo(DiamondModel::Instance().DiamondNumber(), countingTime);
        std::vector<ResData> rewards;
        for (const auto& each : offer.Rewards()) rewards.push_back(Some(each));
        // Once the rewards have been shown, the cards are built again and the offer appears as
        // finished.
        UIGetRewardController::ShowGiven(rewards, Bound(this, &UIADSShopPanelController::ShowOffers));
    }

    // The card lies in a window of its own, and leads back here.
    void ShowCard() {
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_MASTERCARD_OPEN_REASON, "1");
        const Callback<> back = [] { UIManager::Instance().OpenWindow(UINameConst::UIRVMarket); };
        // The card's window opens from the closing callback, and gets as its argument the function
        // that opens the market again.
        CloseWindowWithinUIMgr(
            true, [back] { UIManager::Instance().OpenWindow(UINameConst::UIMasterCard, {back}); });
    }

    struct Card {
        int place = 0;
        // A Ref, since the scene object can be destroyed while an entry, or Unfold's copy of it,
        // still exists.
        Ref<SceneObject> object;
    };
    std::unique_ptr<UINumberText> diamonds_;
    std::vector<Card> cards_;
    bool hasOffer_ = false;  // Whether a video would bring the player something.
    bool isForMembers_ = false;
};
REGISTER_WINDOW(UIADSShopPanelController);

}  // namespace
