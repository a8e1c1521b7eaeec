/*
 * Opens message boxes one frame late and answers a lack of resources, either through a registered
 * handler or with a box about coins.
 */
#include "ui/UIInterface.h"

#include "config/localization/LocalizationManager.h"
#include "core/timers/TimeScheduler.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "ui/popups/UIMsgBoxWithTextureController.h"
#include "util/DebugUtil.h"

void UIInterface::ShowMsgBox(const PopupInfo& popupInfo) {
    // The info is captured by copy, because the caller's own may be gone by the next frame.
    TimeScheduler::NextFrame([popupInfo] { UIMsgBoxController::Popup(popupInfo); });
}

void UIInterface::ShowMsgBoxWithTexture(const PopupInfo& popupInfo) {
    TimeScheduler::NextFrame([popupInfo] { UIMsgBoxWithTextureController::Popup(popupInfo); });
}

void UIInterface::ShowLackResMsgBox(ResourceId resId, Callback<> cb) {
    // The lookup leaves an empty entry for a resource without a handler. It counts as none here
    // and in RegResLack, so a handler can still be registered later. As this comes before the test
    // for diamonds, they can have a handler too; without one, nothing opens and cb isn't called.
    if (const LackHandler& handler = m_ResLackReg_[resId]) return handler(cb);
    if (resId == ResourceId::Diamond) return;  // No level brings any.

    const auto& texts = LocalizationManager::Instance();
    PopupInfo info;
    info.title = texts.GetLocalizedString("&key.UI_HOME_LACKCOINS_Title");
    info.content = texts.GetLocalizedString("&key.UI_HOME_LACKCOINS_Content");
    info.txtOk = texts.GetLocalizedString("&key.UI_HOME_LACKCOINS_BUTTON_StartColoring");
    info.atlasName = "NormalAtlas";
    info.imgName = "ui_home_icon_coingroup";
    info.onButtonOk = cb ? cb : Callback<>(&UIMainGroupController::PlayGame);
    ShowMsgBoxWithTexture(info);
}

// The first one stays, unless whoever registered it has gone.
void UIInterface::RegResLack(ResourceId rid, LackHandler response) {
    LackHandler& known = m_ResLackReg_[rid];
    if (known) return DebugUtil::LogError("the lack of resource {0} is handled already", int(rid));
    known = std::move(response);
}
