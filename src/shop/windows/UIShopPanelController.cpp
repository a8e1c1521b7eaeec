/*
 * Sells packs of diamonds on one of two kinds of card, chosen on opening by whether the player has
 * a coupon. sellsWithCoupon_ holds that choice for the cards, their amounts and the delivery,
 * while the coupon display is read anew every second. A tap goes to PurchaseSubSystem and comes
 * back in OnPurchaseEnd, which refreshes the coupon, moves the diamond count and notes a success
 * for CloseHandler.
 */
#include "shop/windows/UIShopPanelController.h"

#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "core/timers/TimeScheduler.h"
#include "engine/ui/Image.h"
#include "network/MirelBI.h"
#include "scenes/Main.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/DiamondModel.h"
#include "ui/UIRoot.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/UIUtils.h"
#include "ui/widgets/UINumberText.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIShopPanelController);

constexpr int favourite = 2, bestValue = 1;  // What the table says about a pack.
constexpr float countingTime = 0.5f;

std::string Amount(ResData reward) { return std::to_string(reward.num.Num()); }

}  // namespace

// Defined here because the header only declares UINumberText, and the unique_ptr needs the whole
// type to delete it.
UIShopPanelController::~UIShopPanelController() = default;

void UIShopPanelController::PrivateAwake() {
    BindWayOut("Root/ButtonClose");
    // OnOpenWindow and CountDiamonds use this without a test, so it must exist before the window
    // opens.
    m_DiamondText_ = std::make_unique<UINumberText>(GetItem("Root/DiamondButton"), "Root/CountText");
}

void UIShopPanelController::OnOpenWindow(const Args&) {
    if (Main::Game().IsInHome()) MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SHOP_OPEN, "lobby");
    // The coupons are brought up to date first, then the choice is fixed, and only then are the
    // cards built, since ShowPacks and ShowPack both read it.
    PurchaseSubSystem::Instance().UpdateShopCoupon();
    sellsWithCoupon_ = PurchaseSubSystem::Instance().HasShopCoupon();
    ShowPacks();
    m_DiamondText_->SetCurrent(DiamondModel::Instance().DiamondNumber());
    Start(KeepCouponUpToDate());
    UIRoot::Instance().TriggerWindowEvent("com.tarnwick.rovanti.diamond1", true);
}

// Emptied before the call, so the handler hears of one visit only once.
void UIShopPanelController::OnCloseWindow(bool) { std::exchange(CloseHandler, {})(HasBoughtProduct_); }

// ---- The packs ----

void UIShopPanelController::ShowPacks() {
    SceneObject* content = GetItem("Root/UI/Scroll View/Viewport/Content");
    if (!content) return;
    // Clears the cards that are there already, so that filling the list again doesn't double them.
    content->DestroyChildren();
    const char* path =
        sellsWithCoupon_ ? "Prefabs/UI/Shop/ShopSmallMasterItem" : "Prefabs/UI/Shop/ShopSmallItem";
    for (const ShopDataJson& row : IapDataConfigManager::Instance().GetAllShopItems())
        if (SceneObject* card = ResourcesManager::Instance().LoadTemplate(path, content))
            ShowPack(*card, row);
}

void UIShopPanelController::ShowPack(SceneObject& card, const ShopDataJson& row) {
    const PurchaseItem* item = IapDataConfigManager::Instance().GetPurchaseItem(row.shopItemId);
    // A row without an item or without rewards keeps its card, but hidden. The test also guards
    // front() below, which needs at least one reward.
    if (!item || item->rewards.empty()) return card.SetActive(false);
    const std::string amount = Amount(item->rewards.front());
    if (sellsWithCoupon_) {
        SetText("TextOld", amount, &card);
        // A pack of 100 with 20 more by coupon shows 100 as the old amount and 120 as the new one.
        SetText("DiamondCount/Text2", std::to_string(std::stoi(amount) + item->shopCouponDiamond), &card);
    } else {
        SetText("DiamondCount/Text2", amount, &card);
        SetText("TextName", LocalizationManager::Instance().GetLocalizedString(row.name), &card);
        // The mark consists of three parts that must show or hide together. A pack that is neither
        // favourite nor best value shows no mark at all.
        for (const char* part : {"UITag1", "Button/Edge/UITag1", "Button/Face/UITag1"})
            CommonUtils::SetVisible(GetItem(part, &card), row.best_deal == favourite);
        CommonUtils::SetVisible(GetItem("UITag2", &card), row.best_deal == bestValue);
    }
    UIUtils::SetAtlasImage(GetItem<Image>("Icon", &card), "UIShopAtlas", row.icon);
    SetText("Button/Text", PurchaseSubSystem::Instance().GetLocalizePrice(item->product_id), &card);
    BindEvent("Button",
              Bound(this, [this, pack = Ref(&card),
                           product = item->product_id] { OnShopItemClicked(pack, product); }),
              &card);
}

// ---- Buying ----

void UIShopPanelController::OnShopItemClicked(const Ref<SceneObject>& card, const std::string& product) {
    PurchaseSubSystem::Instance().PurchaseItem(
        product,
        Bound(this, [this, card](bool suc, const std::string& pid) { OnPurchaseEnd(card, suc, pid); }),
        sellsWithCoupon_ ? Delivery{"Coupon", ""} : Delivery());
}

void UIShopPanelController::OnPurchaseEnd(const Ref<SceneObject>& card, bool suc, const std::string& pid) {
    DebugUtil::Log("Shop product {0} purchase {1}", pid, suc);
    // Comes before the test of success, so the coupon is shown as it stands now and not up to a
    // second later.
    UpdateCoupon();
    if (!suc) return CountDiamonds();  // What he paid for earlier may have come meanwhile.
    HasBoughtProduct_ = true;
    if (card) FlyDiamonds(*card);
    // The next visit shows what the packs bring without a coupon.
    if (sellsWithCoupon_ && !PurchaseSubSystem::Instance().HasShopCoupon())
        TimeScheduler::NextFrame(Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
}

void UIShopPanelController::CountDiamonds() {
    // Counts to what the model holds, not by what was bought, so calling it more than once adds
    // nothing twice.
    m_DiamondText_->AnimateTo(DiamondModel::Instance().DiamondNumber(), countingTime);
}

void UIShopPanelController::FlyDiamonds(const SceneObject& card) {
    const auto count = Bound(this, [this](int) { CountDiamonds(); });
    SceneObject* purse = GetItem("Root/DiamondButton/Root/Image");
    SceneObject* diamond = CurrencyUtils::CreateFlyPrefab(ResourceId::Diamond);
    // Without a purse or a picture nothing flies, but the number must still change. The 0 is a
    // filler, as count ignores its argument.
    if (!purse || !diamond) return count(0);
    TransformFly::FlyToTargetTransform(card.Position(), *purse, *diamond, nullptr,
                                       UIRoot::Instance().mRoot->Find("UIEffect"), {.objCount = 8}, count);
    diamond->Destroy();
}

// ---- Coupons ----

Routine UIShopPanelController::KeepCouponUpToDate() {
    for (;;) {
        UpdateCoupon();
        co_await RealSeconds(1);
    }
}

void UIShopPanelController::UpdateCoupon() {
    const auto& shop = PurchaseSubSystem::Instance();
    CommonUtils::SetVisible(GetItem("Root/CouponGroup"), shop.HasShopCoupon());
    SetText("Root/CouponGroup/UICountBg/Text", std::to_string(shop.ShopCouponCount()));
    CommonUtils::SetVisible(GetItem("Root/CouponGroup/UIBubble"), shop.IsShopCouponNearExpired());
    SetText("Root/CouponGroup/UIBubble/TextTime", shop.GetShopCouponMinExpireTime());
}
