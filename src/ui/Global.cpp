/*
 * Passes simple wishes on to the windows, the configuration and the texts, so callers need to know
 * none of them. Waiting is not remembered here: whether it goes on is read from the waiting window
 * itself. A page address from ConfigurationController goes before the one in the global table.
 */
#include "ui/Global.h"

#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Machine.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIWaitingController.h"

void Global::ShowUIWaiting(float timeout, Callback<> onTimeout) {
    UIWaitingController::Popup(timeout, std::move(onTimeout));
}

void Global::HideUIWaiting() { UIManager::Instance().CloseWindow(UINameConst::UIWaiting, true); }
// A waiting window that is hidden or already leaving doesn't count.
bool Global::IsUIWaiting() { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIWaiting); }

const std::string& Global::StorePage() {
    const std::string& chosen = ConfigurationController::Instance().gpstore_url;
    return chosen.empty() ? MainDataConfigManager::Instance().GlobalConfig().gpstore_url : chosen;
}
const std::string& Global::OwnPage() {
    const std::string& chosen = ConfigurationController::Instance().facebook_url;
    return chosen.empty() ? MainDataConfigManager::Instance().GlobalConfig().facebook_url : chosen;
}
void Global::OpenAppStore() { Machine::OpenAddress(StorePage()); }
void Global::OpenAppStoreFromUpdate() {
    Machine::OpenAddress(ConfigurationController::Instance().UPDATE_URL);
}

void Global::SetLocal(const SceneObject& obj) {
    const auto& texts = LocalizationManager::Instance();
    for (Label* label : obj.GetAll<Label>()) {
        std::string words;
        // The lookup only tests whether the text is a key; the words found are dropped, and the
        // added component is left to deal with the text. Labels with other text stay as they are,
        // and a second call adds no second component.
        if (!label->text.empty() && texts.TryGetLocalizedString(label->text, words))
            label->Owner().GetOrAdd<LocalizeRichText>();
    }
}
