#include "shop/PurchaseSubSystem.h"

#include <algorithm>

#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "framework/RoutineManager.h"
#include "plugins/SDK.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UIInterface.h"

// Nothing is sold unless the game's own server can say that it was paid.
bool PurchaseSubSystem::HasStore() {
    return SDK::Instance().iapManager && !ConfigurationController::Instance().APIServerURL().empty();
}

// Where there is no shop, a few words say where diamonds come from.
void PurchaseSubSystem::OpenShopPanel(Callback<bool> closed) {
    const auto& texts = LocalizationManager::Instance();
    UIInterface::PopupInfo info;
    info.content = texts.GetLocalizedString("&key.UI_HOME_LACKDIAMONDS_Content");
    info.txtOk = texts.GetLocalizedString("&key.UI_button_ok");
    info.onButtonOk = info.onButtonCancel = [closed = std::move(closed)] { closed(false); };
    UIInterface::Instance().ShowMsgBox(info);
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
