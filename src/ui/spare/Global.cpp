/*
 * Small services for windows: passing on a hint, choosing between two children by the screen's
 * shape, and naming the picture behind a sign. Sign types other than "prize" and "new" get an
 * empty name.
 */
#include "ui/Global.h"

#include "engine/objects/SceneObject.h"
#include "ui/popups/spare/UIPublicTextFlyController.h"
#include "util/CommonUtils.h"

void Global::ShowHint(const std::string& text) { UIPublicTextFlyController::Popup(text); }

SceneObject* Global::GetParObjByPlatform(const SceneObject& uiObj, const std::string& objNamePad,
                                         const std::string& objName) {
    SceneObject* fitting = uiObj.Find(objNamePad);
    SceneObject* other = uiObj.Find(objName);
    // The pad's object counts as fitting until a screen outside IsLE_16_10 swaps the two. Both are
    // looked up, since the other one has to be hidden.
    if (!CommonUtils::IsLE_16_10()) std::swap(fitting, other);
    CommonUtils::SetVisible(fitting, true);
    CommonUtils::SetVisible(other, false);
    return fitting;
}

std::string Global::GetSignResName(const std::string& typeStr) {
    if (typeStr == "prize") return "ui_public_pic_prize_bg";
    return typeStr == "new" ? "ui_public_pic_new_bg" : "";
}
