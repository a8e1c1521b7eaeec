#include "shop/PurchaseSubSystem.h"

#include <algorithm>

#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "framework/RoutineManager.h"
#include "plugins/SDK.h"
#include "shop/PackGroupSubSystem.h"
#include "shop/windows/UIShopPanelController.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UIInterface.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

// Nothing is sold unless the game's own server can say that it was paid.
bool PurchaseSubSystem::HasStore() {
    return SDK::Instance().iapManager && !ConfigurationController::Instance().APIServerURL().empty();
}

static void SayWhereDiamondsAre(Callback<bool> closed) {
    const auto& texts = LocalizationManager::Instance();
    UIInterface::PopupInfo info;
    info.content = texts.GetLocalizedString("&key.UI_HOME_LACKDIAMONDS_Content");
    info.txtOk = texts.GetLocalizedString("&key.UI_button_ok");
    info.onButtonOk = info.onButtonCancel = [closed = std::move(closed)] { closed(false); };
    UIInterface::Instance().ShowMsgBox(info);
}

// Who lacks diamonds may find an offer that has them before he comes to the shop.
void PurchaseSubSystem::OpenShopPanel(Callback<bool> closed) {
    if (!HasStore()) return SayWhereDiamondsAre(std::move(closed));
    auto& offers = PackGroupSubSystem::Instance();
    offers.TryOpenPackGroup(PackGroupOpenCond::LackOfDiamondAndNeverUnlocked, 0);
    offers.CheckPopupForLack(
        PackGroupPopupType::LackOfDiamond, [closed] { closed(true); },
        [closed] {
            auto* shop = dynamic_cast<UIShopPanelController*>(
                UIManager::Instance().OpenWindow(UINameConst::GameShopPanel));
            if (!shop) return closed(false);
            shop->CloseHandler = closed;
        });
}

static Routine AnswerNo(std::string product, Callback<bool, const std::string&> callback) {
    co_await NextFrame();
    callback(false, product);
}

void PurchaseSubSystem::PurchaseItem(const std::string& product, Callback<bool, const std::string&> callback,
                                     const Delivery&) {
    Pending("PurchaseSubSystem::PurchaseItem");
    RoutineManager::Instance().StartRoutine(AnswerNo(product, std::move(callback)));
}

static StorageList<StoragePurchaseRecord>& Records() {
    return StorageManager::Instance().GetStorage<StorageMain>()->IAPData.IAPRecords;
}

bool PurchaseSubSystem::HasBoughtProduct(const std::string& product) const {
    for (const auto& record : Records())
        if (record->ProductID == product) return true;
    return false;
}

bool PurchaseSubSystem::IsPlayerPaid() const { return Records().Count() > 0; }
