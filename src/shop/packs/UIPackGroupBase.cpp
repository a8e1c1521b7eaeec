/*
 * Sells one pack of a running offer, for money or for watched videos, and delivers what was paid
 * for. SetPackGroup picks the pack and its product once, fills in price and rewards, and starts a
 * routine that refreshes clock and video count. Buying and watching then run separately and meet
 * in Leave, which closes the window and calls BuyCB, while the close button ends in CloseHandler.
 * Since a video can outlast its window, its count and its rewards live in shared objects that a
 * reopened window takes over. The windows at the end differ by their Plan alone.
 */
#include "shop/packs/UIPackGroupBase.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <ranges>
#include <vector>

#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "engine/ui/Image.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "network/MirelBI.h"
#include "shop/Delivery.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/records/StorageShopPack.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/formats/ColumnText.h"

namespace {

constexpr int companion = ConstDefine::HostNpcID, neighbour = ConstDefine::NeighbourNpcID;
constexpr const char* watchButton = "Root/ButtonGroup/ButtonWatchADS";

// ---- What is sold with them ----

// For a pack: its offer and its number.
std::string ValuesOf(int offer, int pack) { return fmt::format("{},{}", offer, pack); }

// Finds from the product alone the same values that OnBuyClicked passes along with a purchase. The
// search goes through offers and their packs in table order, so of several packs with one
// shopItemId the first counts; an unknown product gives nothing.
std::optional<std::string> FindPack(const PurchaseItem& product) {
    const auto& table = IapDataConfigManager::Instance();
    for (const PackGroup& offer : table.GetAllPackGroup())
        for (const int pack : offer.PackData())
            if (const PackDataJson* row = table.GetPackData(pack); row && row->shopItemId == product.id)
                return ValuesOf(offer.id(), pack);
    return {};
}

// The name is the one that OnBuyClicked hands over with the purchase, and the two must stay the
// same.
const DeliveryRule packs{"Pack",
                         {.give =
                              [](const PurchaseItem&, const std::string& values) {
                                  // The reverse of ValuesOf: "12,3" becomes offer 12 and pack 3.
                                  // With fewer than two numbers, at() throws before anything is
                                  // booked.
                                  const std::vector<int> ids = ReadNumbers(values);
                                  PackGroupSubSystem::Instance().PackGroupBought(ids.at(0), ids.at(1));
                                  return std::vector<ResData>();
                              },
                          .recognise = FindPack}};

// ---- What it looks like ----

// Freedom from advertising has a name in place of a number, and maybe an end.
std::string AmountOf(const ResData& reward, const char* prefix) {
    const auto resource = ResourceId(reward.id);
    const std::string amount = reward.ShouldShowNum() ? reward.NumString(prefix) : "";
    if (resource != ResourceId::RemoveAd && resource != ResourceId::RemoveAdWithTime) return amount;
    const std::string name = LocalizationManager::Instance().GetLocalizedString("&key.IAP_Pack_110_Txt1");
    return amount.empty() ? name : name + " " + amount;
}

}  // namespace

// ---- Coming and going ----

void UIPackGroupBase::PrivateAwake() {
    // CloseHandler is read when the player closes, not here, so it may be set after the window has
    // awoken.
    BindWayOut(plan_.close, Bound(this, [this] { CloseWindowWithinUIMgr(true, CloseHandler); }));
    BindEvent(plan_.buy, Bound(this, &UIPackGroupBase::OnBuyClicked));
    // Templates without this button sell for money alone, and the rest concerns videos.
    if (!TryGetItem(watchButton)) return;
    BindEvent(watchButton, Bound(this, &UIPackGroupBase::OnWatchClicked));
    VideoButton::Bind(GetItem("Root/ButtonGroup"), "ButtonWatchADS", "ButtonLoadADS", ConstDefine::GiftRV);
}

void UIPackGroupBase::OnOpenWindow(const Args&) {
    if (SceneObject* place = plan_.person ? GetItem(plan_.person) : nullptr)
        CommonUtils::CreateSpineNpcAt(*place, plan_.npc, plan_.pose, false);
}

// He keeps his purse in sight while he chooses furniture.
bool UIPackGroupBase::NeedsRoom() const {
    return UIDecorationMainController::Status() != UIDecorationMainController::DecoStatus::Decorating;
}

// ---- What it shows ----

void UIPackGroupBase::SetPackGroup(const PackGroup& group, PackGroupSubSystem::Reason reason) {
    // The offer must be running at this point, because its record supplies the count of videos.
    // From here on the window keeps its own pack, so OnBuyClicked and the videos stay with the
    // pack shown even if the offer moves on. The fields come first, as ShowPrice, ShowRewards and
    // KeepUpToDate read them without a check.
    const auto& offers = PackGroupSubSystem::Instance();
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_BUNDLE01, std::to_string(group.id()),
                           reason == PackGroupSubSystem::Reason::Click ? "True" : "False");
    group_ = &group;
    pack_ = offers.GetCurrentPack(group.id());
    item_ = IapDataConfigManager::Instance().GetPurchaseItem(pack_->shopItemId);
    // A fresh count and an empty list for this opening. A video still running from an earlier
    // opening replaces both when it ends, see OnWatchClicked.
    videos_ = std::make_shared<int>(offers.GetOpeningPackGroup(group.id())->RVCount);
    given_ = std::make_shared<std::vector<ResData>>();
    SetText(plan_.title, LocalizationManager::Instance().GetLocalizedString(pack_->name));
    if (auto* icon = TryGetItem<Image>("Root/Middle/Icon"))
        UIUtils::SetAtlasImage(icon, "UICommonAtlas", pack_->img);
    ShowPrice();
    ShowRewards();
    Start(KeepUpToDate());
    UIRoot::Instance().TriggerWindowEvent(item_->product_id, true);
    if (TryGetItem(watchButton)) UIRoot::Instance().TriggerWindowEvent(ConstDefine::GiftRV, true);
}

// Beside the price stands what the same costs elsewhere, and how much less that is.
void UIPackGroupBase::ShowPrice() {
    auto& shop = PurchaseSubSystem::Instance();
    SceneObject* before = TryGetItem("Root/DiscountGroup/TextOld");
    SetText(plan_.price, shop.GetLocalizePrice(item_->product_id));
    CommonUtils::SetVisible(GetItem(plan_.buy), shop.HasStore());
    // A discount of 0 hides the old price altogether.
    CommonUtils::SetVisible(before, pack_->discount > 0);
    if (before) SetText("", shop.GetLocalizedPriceString(item_->product_id, pack_->discount), before);
    // Templates put the discount label in one place or the other, and a pack without such a text
    // hides it.
    for (const char* path : {"Root/OffGroup", "Root/Middle/Label"})
        if (SceneObject* label = TryGetItem(path)) {
            label->SetActive(!pack_->desc_discount.empty());
            SetText("Text", LocalizationManager::Instance().GetLocalizedString(pack_->desc_discount), label);
        }
}

// The main thing has a place of its own, the others stand in a row beside it, or alone in the middle. There
// is room for three things, diamonds first.
void UIPackGroupBase::ShowRewards() {
    // Windows for a single thing have just this text, so the first reward stands for the product,
    // which must have at least one.
    if (TryGetItem("Root/Middle/TextCount"))
        return SetText("Root/Middle/TextCount", item_->rewards.front().NumString(plan_.prefix));
    SceneObject* main = TryGetItem("Root/Middle/RewardMain");
    SceneObject* others = GetItem("Root/Middle/RewardGroup");
    CommonUtils::SetVisible(main, false);
    for (const auto& place : others->Children()) place->SetActive(false);
    std::vector<ResData> rewards = item_->rewards;
    const auto diamonds = std::ranges::find(rewards, int(ResourceId::Diamond), &ResData::id);
    // Brings diamonds to the front and leaves the order of the rest: a, b, diamonds, c becomes
    // diamonds, a, b, c. Without this, diamonds in fourth place would fall to the limit of three
    // below.
    if (diamonds != rewards.end()) std::rotate(rewards.begin(), diamonds, diamonds + 1);
    int next = 0;
    for (const ResData& reward : rewards | std::views::take(3)) {
        const bool isMain = main && ResourceId(reward.id) == plan_.main;
        // The number rises only for things in the row, so the main one leaves no gap: if it comes
        // first, the other two take PropsReward1 and PropsReward2.
        SceneObject* place = isMain ? main : TryGetItem("PropsReward" + std::to_string(++next), others);
        if (!place) continue;
        place->SetActive(true);
        // Templates keep the amount in different places, so whichever is there gets filled.
        for (const char* label : {"PropsCount", "ImageBg/PropsCount"})
            if (TryGetItem(label, place)) SetText(label, AmountOf(reward, isMain ? "" : plan_.prefix), place);
        if (SceneObject* icon = TryGetItem("PropsIcon", place))
            UIUtils::ShowPicture(icon->Get<Image>(), reward);
    }
    // The main place was hidden above, so if it is still inactive, no reward has claimed it and
    // the row moves to the middle.
    if (main && !main->IsActiveSelf()) others->SetLocalPosition({});
}

// The time runs, and videos count when they end.
Routine UIPackGroupBase::KeepUpToDate() {
    // Runs once a second without an end of its own. It reads the count through videos_ anew each
    // time, so a watched video appears at the next round at the latest.
    for (;;) {
        if (TryGetItem("Root/TimeGroup/Text"))
            SetText("Root/TimeGroup/Text", PackGroupSubSystem::Instance().GetPackLeftTimeString(*group_));
        if (SceneObject* button = TryGetItem(watchButton))
            SetText("ADSCount/Text", fmt::format("{}/{}", *videos_, group_->RVCount()), button);
        co_await RealSeconds(1);
    }
}

// ---- Getting it ----

void UIPackGroupBase::OnBuyClicked() {
    // Before SetPackGroup there is no product to buy.
    if (!item_) return;
    const auto bought = Bound(this, [this](bool isPaid, const std::string&) {
        if (isPaid) Leave();
    });
    PurchaseSubSystem::Instance().PurchaseItem(item_->product_id, bought,
                                               {"Pack", ValuesOf(group_->id(), pack_->id)});
}

void UIPackGroupBase::OnWatchClicked() {
    // One video at a time, and none once the pack is earned. OnWatched clears the flag.
    if (!item_ || isWatching_ || IsEarned()) return;
    isWatching_ = true;
    // He may have closed the window and opened it again by the time it ends.
    const auto seen = [pack = pack_->id, videos = videos_, given = given_](bool) {
        auto* window = UIManager::Instance().GetOpenedWindow<UIPackGroupBase>();
        if (!window || !window->pack_ || window->pack_->id != pack) return;
        window->videos_ = videos;
        window->given_ = given;
        window->OnWatched();
    };
    // The second callback books the video without needing a window, so it also counts after the
    // player has closed this one.
    AdSubSystem::Instance().PlayRV(
        ConstDefine::GiftRV, seen,
        [group = group_->id(), pack = pack_->id, videos = videos_, given = given_] {
            *given = PackGroupSubSystem::Instance().CountVideo(group, pack, *videos);
        });
}

// An offer that asks for 0 videos still needs one, otherwise its pack would be earned before
// anything was watched. With 3, two are too few and the third earns it.
bool UIPackGroupBase::IsEarned() const { return *videos_ >= std::max(group_->RVCount(), 1); }

void UIPackGroupBase::OnWatched() {
    isWatching_ = false;
    // Until the last video the window simply stays, ready for the next one.
    if (!IsEarned()) return;
    UIGetRewardController::ShowGiven(*given_, Bound(this, &UIPackGroupBase::Leave));
}

// The player has the pack, and has seen what it brings.
void UIPackGroupBase::Leave() {
    // Callback and rewards are copied, because they are used after the window has closed. The
    // effects start before BuyCB is called.
    CloseWindowWithinUIMgr(true, [next = BuyCB, rewards = item_->rewards] {
        for (const ResData& reward : rewards)
            if (reward.IsCounted()) UIGameMainController::PlayAddEffect(reward.id);
        next();
    });
}

// ---- The windows ----

namespace {

using Plan = UIPackGroupBase::Plan;

// The values follow the order of the fields in Plan, so a new field there must not come between
// them. The prefix keeps its default.
constexpr Plan Several(const char* person, int npc, const char* pose, ResourceId main) {
    return {"Root/ButtonClose",
            "Root/ButtonBuyNow",
            "Root/Title/Title",
            "Root/DiscountGroup/TextNow",
            person,
            npc,
            pose,
            main};
}
constexpr Plan OneThing(const char* prefix) {
    return {.close = "Root/CloseButton",
            .buy = "Root/BuyButton",
            .title = "Root/TitleText",
            .price = "Root/BuyButton/Text",
            .prefix = prefix};
}
// The place in this list decides the window: the first plan belongs to Gift<1>, the last to
// Gift<7>. Moving a row gives its paths to another template. The windows keep references into the
// list, which lives as long as the program.
constexpr Plan plans[] = {
    Several("Root/BgUI/Person", neighbour, "idle", ResourceId::Diamond),
    Several("Root/BgUI/Person", companion, "happy", ResourceId::Diamond),
    Several("Root/Person", neighbour, "suprise", ResourceId::NotDefined),
    OneThing("×"),
    OneThing(""),
    OneThing(""),
    {"Root/ButtonClose", "Root/ButtonGroup/ButtonBuyNow", "Root/Title/Title",
     "Root/ButtonGroup/ButtonBuyNow/Text", "Root/Person", neighbour, "suprise", ResourceId::RemoveAdWithTime},
};

template <int number>
class Gift : public UIPackGroupBase {
public:
    Gift() : UIPackGroupBase(plans[number - 1]) {}
};
using UIGiftController = Gift<1>;
using UIGift2Controller = Gift<2>;
using UIGift3Controller = Gift<3>;
using UIGift4Controller = Gift<4>;
using UIGift5Controller = Gift<5>;
using UIGift6Controller = Gift<6>;
using UIGift7Controller = Gift<7>;
REGISTER_WINDOW(UIGiftController);
REGISTER_WINDOW(UIGift2Controller);
REGISTER_WINDOW(UIGift3Controller);
REGISTER_WINDOW(UIGift4Controller);
REGISTER_WINDOW(UIGift5Controller);
REGISTER_WINDOW(UIGift6Controller);
REGISTER_WINDOW(UIGift7Controller);

}  // namespace
