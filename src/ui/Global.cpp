#include "ui/Global.h"

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/data/Settings.h"
#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Machine.h"
#include "engine/system/Pending.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIPublicTextFlyController.h"
#include "ui/popups/UIWaitingController.h"
#include "util/CommonUtils.h"
#include "util/StringUtils.h"

namespace {

struct Update {
    std::string UPDATE_URL;  // Where the store has the newest version.
    FIELDS(Update, UPDATE_URL)
};

}  // namespace

void Global::ShowUIWaiting(float timeout, Callback<> onTimeout) {
    UIWaitingController::Popup(timeout, std::move(onTimeout));
}

void Global::HideUIWaiting() { UIManager::Instance().CloseWindow(UINameConst::UIWaiting, true); }
bool Global::IsUIWaiting() { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIWaiting); }
void Global::ShowHint(const std::string& text) { UIPublicTextFlyController::Popup(text); }

void Global::OpenAppStore() { Machine::OpenAddress(Pending("GlobalDataJson::gpstore_url", std::string())); }
void Global::OpenAppStoreFromUpdate() {
    Machine::OpenAddress(Settings::Read<Update>("Settings/ConfigurationController").UPDATE_URL);
}

void Global::SetLocal(const SceneObject& obj) {
    const auto& texts = LocalizationManager::Instance();
    for (Label* label : obj.GetAll<Label>()) {
        std::string text;
        const bool keepsItself = label->Owner().Get<LocalizeRichText>();
        if (!keepsItself && texts.TryGetLocalizedString(StringUtils::Trimmed(label->text), text))
            label->text = text;
    }
}

SceneObject* Global::GetParObjByPlatform(const SceneObject& uiObj, const std::string& objNamePad,
                                         const std::string& objName) {
    SceneObject* fitting = uiObj.Find(objNamePad);
    SceneObject* other = uiObj.Find(objName);
    if (!CommonUtils::IsLE_16_10()) std::swap(fitting, other);
    CommonUtils::SetVisible(fitting, true);
    CommonUtils::SetVisible(other, false);
    return fitting;
}

std::string Global::GetSignResName(const std::string& typeStr) {
    if (typeStr == "prize") return "ui_public_pic_prize_bg";
    return typeStr == "new" ? "ui_public_pic_new_bg" : "";
}
