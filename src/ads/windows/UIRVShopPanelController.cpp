/*
 * Shows the day's things of the video shop as a row of cards and lets the player take the current
 * one for a video or for diamonds. AdSubSystem holds the list and its states, while the window
 * remembers what each card last showed; GoOn compares the two, animates the changes and hides
 * cards that are no longer listed. Both buttons first ask Next, which hands out a thing only if
 * the row shows it as obtainable. The reward window then leads back to GoOn, and a routine
 * refreshes time and price every second.
 */
#include <algorithm>
#include <cstddef>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "core/timers/TimeScheduler.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Touch.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/DiamondModel.h"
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

using Item = AdSubSystem::RVShopItem;
using State = Item::State;

constexpr int lady = 5;
constexpr std::size_t thingsInView = 5;  // More of them scroll.
constexpr float countingTime = 0.5f;

AdSubSystem& Ads() { return AdSubSystem::Instance(); }

// The video shop: today's things in a row. The player gets the first that he hasn't taken, for a video or for
// diamonds, and then the next one opens.
class UIRVShopPanelController : public HomeWindow {
    METHODS(UIRVShopPanelController, RefreshShopList)

    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose");
        BindEvent("Root/UI/ButtonAD", Bound(this, &UIRVShopPanelController::Watch));
        BindEvent("Root/UI/ButtonBuy", Bound(this, &UIRVShopPanelController::Buy));
        VideoButton::Bind(GetItem("Root/UI"), "ButtonAD", "ButtonLoad", ConstDefine::RVShop);
        diamonds_ = std::make_unique<UINumberText>(GetItem("Root/DiamondButton"), "Root/CountText");
    }

    void OnOpenWindow(const Args&) override {
        if (SceneObject* person = GetItem("Root/Person"))
            CommonUtils::CreateSpineNpcAt(*person, lady, "smile", false);
        diamonds_->SetCurrent(DiamondModel::Instance().DiamondNumber());
        // Goes first, because the row, the price and the time are all read from this state.
        Ads().UpdateRVShopState();
        ShowThings();
        Start(KeepUpToDate());
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::RVShop, true);
    }

    // ---- The row ----

    struct Card {
        // Both are needed to tell a thing apart: another day's list can use the same places.
        int list = 0, place = 0;
        Ref<SceneObject> object;
        // The state last played on the card, which GoOn compares with the current one.
        State state = State::Locked;
    };

    void ShowThings() {
        SceneObject* pattern = GetItem("Root/UI/Scroll View/Viewport/Content/RVShopSmallItem");
        if (!pattern) return;
        for (const Item& item : Ads().GetCurRVShopItems()) {
            SceneObject& card = pattern->Clone(pattern->Parent());
            // The number comes from the count of cards so far, so the list must be empty at the
            // start: the first card gets 1, the second 2.
            ShowThing(card, item, int(cards_.size()) + 1);
            cards_.push_back({item.list, item.place, &card, item.state});
            Play(cards_.back());
        }
        pattern->SetActive(false);
        // Five cards leave fitsWidth false, a sixth sets it.
        if (auto* row = GetItem<Layout>(pattern->Parent())) row->fitsWidth = cards_.size() > thingsInView;
    }

    // Today's list may be another one now.
    void RefreshShopList() {
        // The exchange empties the member at once and the loop runs over the old cards, so nothing
        // later meets an entry whose object was destroyed here.
        for (const Card& card : std::exchange(cards_, {}))
            if (card.object) card.object->Destroy();
        // ShowThings hid the pattern after the last copy, so it is made active again before new
        // copies are taken.
        if (SceneObject* pattern = GetItem("Root/UI/Scroll View/Viewport/Content/RVShopSmallItem"))
            pattern->SetActive(true);
        // The new row comes a frame later than the destruction of the old one. Until then there
        // are no cards, so a GoOn called in between has none to change.
        TimeScheduler::NextFrame(Bound(this, [this] {
            ShowThings();
            ShowPrice();
        }));
    }

    void ShowThing(const SceneObject& card, const Item& item, int number) const {
        const std::string amount = item.Reward().NumString("×");
        // All three looks are filled in advance, so a later change of state needs only an
        // animation and no new texts or pictures.
        for (const char* state : {"UILock", "UICurrent", "UIFinish"}) {
            const SceneObject* look = GetItem(state, &card);
            if (auto* icon = GetItem<Image>("Icon", look)) icon->sprite = item.Picture();
            for (const char* back : {"UIBgNormal", "UIBgSpecial"}) {
                SceneObject* shown = GetItem(back, look);
                // One side is a std::string because comparing two const char* would compare
                // addresses. Exactly one of the two backgrounds is meant to be visible:
                // UIBgSpecial for a purple thing, UIBgNormal otherwise.
                CommonUtils::SetVisible(shown, item.isPurple == (back == std::string("UIBgSpecial")));
                SetText("TextName", std::to_string(number), shown);
                SetText("TextCount", amount, shown);
            }
        }
    }

    static void Play(const Card& card) {
        // Indexed by the number of the state, so the order here must follow that of State.
        constexpr const char* looks[] = {"Finish", "Current", "Lock"};
        if (auto* animator = card.object ? card.object->Get<Animator>() : nullptr)
            animator->Play(looks[int(card.state)]);
    }

    // What the player has taken may have made others useless to him: those go.
    void GoOn() {
        // With nothing left to take, the window closes and the cards stay as they are.
        if (Ads().IsRVShopListFinished()) return CloseWindowWithinUIMgr(true);
        const std::vector<Item> items = Ads().GetCurRVShopItems();
        for (Card& card : cards_) {
            const auto item = std::ranges::find(items, card.place, &Item::place);
            CommonUtils::SetVisible(card.object.Get(), item != items.end());
            // A card that is no longer listed has just been hidden, and one whose state is the
            // same doesn't play its animation again.
            if (item == items.end() || item->state == card.state) continue;
            card.state = item->state;
            Play(card);
        }
        Touch::LetLook();  // The next thing may cost diamonds where the last one was free.
        ShowPrice();
    }

    // ---- What the next thing costs ----

    Routine KeepUpToDate() {
        for (;;) {
            SetText("Root/UI/TimeGroup/Text", Ads().GetCurRVShopListRestTimeString());
            ShowPrice();
            co_await RealSeconds(1);
        }
    }

    void ShowPrice() {
        // Empty when there is nothing to take. Then both ways to pay and the hint are hidden, and
        // the label beside the time speaks of the reset instead of the limit.
        const auto next = Ads().GetCurRVShopItem();
        const bool isForDiamonds = next && next->thing.ConsumeType() == RVShopConsumeType::Diamond;
        CommonUtils::SetVisible(GetItem("Root/UI/ButtonBuy"), isForDiamonds);
        // Either this or ButtonBuy is offered, not both: a thing that costs diamonds turns the
        // video button off.
        VideoButton::Offer(GetItem("Root/UI"), next && !isForDiamonds);
        CommonUtils::SetVisible(GetItem("Root/UI/TextHint"), next.has_value());
        if (isForDiamonds) SetText("Root/UI/ButtonBuy/Text", std::to_string(next->thing.consumeAmount));
        const auto say = [&](const char* label, const char* key) {
            SetText(label, LocalizationManager::Instance().GetLocalizedString(key));
        };
        say("Root/UI/TextHint", isForDiamonds ? "&key.Rvshop_Txt_Gem" : "&key.Rvshop_Txt");
        say("Root/UI/TimeGroup/TextHint", next ? "&key.RVshop_LimitTime" : "&key.RVshop_ResetTime");
    }

    // ---- Taking it ----

    // What a tap brings. When a late video has brought that already, or a new day has begun, the row says so
    // first.
    std::optional<Item> Next() {
        const auto next = Ads().GetCurRVShopItem();
        const auto isNext = [&](const Card& card) {
            return card.list == next->list && card.place == next->place && card.state == State::CanGet;
        };
        // The test of next must come first, as isNext reads through it.
        if (next && std::ranges::any_of(cards_, isNext)) return next;
        // The shop has something to take that the row doesn't show as obtainable, so the row is
        // rebuilt. Without a next thing, GoOn alone closes the window or brings the cards up to
        // date. In both cases the tap itself brings nothing.
        if (next) RefreshShopList();
        GoOn();
        return {};
    }

    void Watch() {
        const auto next = Next();
        if (!next) return;
        const auto seen = [this, next, reward = next->Reward()](bool isWatched) {
            if (isWatched)
                ShowReward(*next, reward);
            else
                ShowPrice();
        };
        // Finishing the item uses only the captured thing, not the window. What is shown
        // afterwards does need the window: the reward if the video was watched, otherwise just the
        // price again.
        Ads().PlayRV(ConstDefine::RVShop, Bound(this, seen), [next] { Ads().RVShopFinishItem(*next); });
    }

    void Buy() {
        const auto next = Next();
        if (!next) return;
        // An exact balance is enough: at a price of 50, a player with 50 buys and one with 49 is
        // led to the diamonds.
        if (DiamondModel::Instance().DiamondNumber() < next->thing.consumeAmount) return FetchDiamonds();
        const ResData reward = next->Reward();
        // If the purchase is refused, no reward is shown and the row stays as it was.
        if (Ads().BuyRVShopItem(*next)) ShowReward(*next, reward);
    }

    // The player goes for diamonds, and comes back.
    void FetchDiamonds() {
        // The shop opens from the closing callback. Its own callback ignores the bool it gets, so
        // this window opens again whatever the outcome there.
        CloseWindowWithinUIMgr(true, [] {
            PurchaseSubSystem::Instance().OpenShopPanel(
                [](bool) { UIManager::Instance().OpenWindow(UINameConst::UIRVShop); });
        });
    }

    // With the reward as it was before the player had it: the last tiles of a set leave no more to show.
    void ShowReward(const Item& item, const ResData& reward) {
        // Turns off the trail on the card just taken, under both backgrounds, so it needn't know
        // which of them is visible.
        for (const Card& card : cards_)
            if (card.place == item.place && card.object)
                for (const char* back : {"UICurrent/UIBgNormal", "UICurrent/UIBgSpecial"})
                    CommonUtils::SetVisible(GetItem("vfx_trail", GetItem(back, card.object.Get())), false);
        // Counts from the number shown to the present balance, which is lower after a purchase
        // with diamonds.
        diamonds_->AnimateTo(DiamondModel::Instance().DiamondNumber(), countingTime);
        // GoOn is handed over as a callback, so the next card opens after the reward window and
        // not behind it.
        UIGetRewardController::ShowGiven({reward}, Bound(this, &UIRVShopPanelController::GoOn));
    }

    std::unique_ptr<UINumberText> diamonds_;
    std::vector<Card> cards_;
};
REGISTER_WINDOW(UIRVShopPanelController);

}  // namespace
