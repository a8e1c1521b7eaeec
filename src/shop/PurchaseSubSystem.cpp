#include "shop/PurchaseSubSystem.h"

#include "config/localization/LocalizationManager.h"
#include "framework/RoutineManager.h"
#include "ui/UIInterface.h"

// Until there is a shop, a few words say where diamonds come from.
void PurchaseSubSystem::OpenShopPanel(Callback<> closed) {
    Pending("PurchaseSubSystem::OpenShopPanel");
    const auto& texts = LocalizationManager::Instance();
    UIInterface::PopupInfo info;
    info.content = texts.GetLocalizedString("&key.UI_HOME_LACKDIAMONDS_Content");
    info.txtOk = texts.GetLocalizedString("&key.UI_button_ok");
    info.onButtonOk = info.onButtonCancel = std::move(closed);
    UIInterface::Instance().ShowMsgBox(info);
}

static Routine AnswerNo(std::string product, Callback<bool, const std::string&> callback) {
    co_await NextFrame();
    callback(false, product);
}

void PurchaseSubSystem::PurchaseItem(const std::string& product, Callback<bool, const std::string&> callback,
                                     bool) {
    Pending("PurchaseSubSystem::PurchaseItem");
    RoutineManager::Instance().StartRoutine(AnswerNo(product, std::move(callback)));
}
