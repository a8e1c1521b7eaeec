/*
 * Shows the price of a node and leads a tap on the buy button to the callback given to Open.
 * OnBuyClicked checks what the player has, coins fly, OnPaid may put an interstitial in between,
 * and Buy calls back; a price in another resource skips the flight and the interstitial. Each step
 * carries the value of offer_ it began with, and Close raises that number, so a stale step ends
 * without effect.
 */
#include "deco/decorating/UINodePurcharsePanel.h"

#include "config/localization/LocalizeRichText.h"
#include "engine/draw/Label.h"
#include "engine/ui/Image.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/PlaceName.h"
#include "home/rooms/RoomNode.h"
#include "home/visit/StateInHome.h"
#include "storage/resources/ItemData.h"
#include "storage/resources/UserData.h"
#include "ui/UIInterface.h"
#include "ui/currency/CurrencyUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

constexpr const char* priceText = "BuyGroup/BuyButton/PriceGroup/NumberText";

}  // namespace

UINodePurcharsePanel::UINodePurcharsePanel(SceneObject* root) : UISceneObjectWrapper(root) {
    BindButton("BuyGroup/BuyButton", Bound(this, &UINodePurcharsePanel::OnBuyClicked));
    SetActive(false);
}

void UINodePurcharsePanel::Open(const RoomNode& node, Callback<> buy) {
    // Closing first ends a payment still under way. If the first Open made offer_ 1, this one
    // makes it 2, and coins sent under 1 arrive without buying.
    Close();
    resource_ = node.Price().id;
    cost_ = node.Price().count;
    _buyCB_ = std::move(buy);

    const bool canPay = CanPay();
    if (auto* text = GetItem<LocalizeRichText>("BuyGroup/NameGroup/NameText"))
        text->SetText(PlaceName(int(node.Id())));
    if (auto* text = GetItem<LocalizeRichText>(priceText)) {
        text->SetText(std::to_string(cost_));
        text->GetRichText()->style = canPay ? "Button green" : "Button grey";
        text->SetColor(canPay ? Colour() : Colour::Hex(0xFF7A5C));
    }
    if (auto* icon = GetItem<Image>("BuyGroup/BuyButton/PriceGroup/CoinImage"))
        icon->SetSprite(UserData::GetResourceIcon(resource_));
    CommonUtils::SetVisible(GetItem("BuyGroup/BuyButton/UIBgNormal"), canPay);
    CommonUtils::SetVisible(GetItem("BuyGroup/BuyButton/UIBgNoMoney"), !canPay);
    CommonUtils::SetVisible(GetItem("BuyGroup/NameGroup/Special"), node.Config().UseSpecialPanel());
    SetActive(true);
}

void UINodePurcharsePanel::Close() {
    ++offer_;
    isPaying_ = false;
    quiet_.Release();
    SetActive(false);
}

bool UINodePurcharsePanel::CanPay() const { return UserData::Instance().CanAford(resource_, cost_); }

SceneObject* UINodePurcharsePanel::WhereCoinsGo() const { return GetItem(priceText); }

void UINodePurcharsePanel::OnBuyClicked() {
    if (isPaying_) return;
    if (!CanPay()) return UIInterface::Instance().ShowLackResMsgBox(resource_, {});
    // Stays set through flight and interstitial until Buy or Close, so a second tap can't start a
    // second payment.
    isPaying_ = true;
    const SceneObject* purse = CurrencyUtils::GetTransform(TopCurrencyType::Coin);
    if (resource_ != ResourceId::Coin || !purse) return Buy(offer_);
    quiet_ = TouchMaskHold::Take();
    CurrencyUtils::flyRewardItem(resource_, *purse, {.targetTF = WhereCoinsGo()},
                                 Bound(this, [this, offer = offer_] { OnPaid(offer); }));
}

void UINodePurcharsePanel::OnPaid(int offer) {
    if (offer != offer_) return;
    quiet_.Release();
    const Callback<> buy = Bound(this, [this, offer] { Buy(offer); });
    // A true answer leaves the call of buy to the interstitial; on false it is made here.
    if (!StateInHome::Instance().OfferInterstitial(ConstDefine::InstallNodeFinished, buy)) buy();
}

void UINodePurcharsePanel::Buy(int offer) {
    if (offer != offer_) return;
    isPaying_ = false;
    _buyCB_();
}
