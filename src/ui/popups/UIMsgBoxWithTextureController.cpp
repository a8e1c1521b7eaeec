/*
 * Fills a box that has a title, a text, a picture and a single confirm button. The answers are
 * kept and called by the base class: confirming runs onButtonOk, the close button onButtonCancel.
 * There is no cancel button here, so txtCancel and showCancel have no effect.
 */
#include "ui/popups/UIMsgBoxWithTextureController.h"

#include "engine/ui/Image.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

REGISTER_WINDOW(UIMsgBoxWithTextureController);

constexpr const char* closeButton = "Root/CloseButton";

}  // namespace

void UIMsgBoxWithTextureController::Popup(const PopupInfo& info) {
    auto* box =
        UIManager::Instance().OpenHomeWindow<UIMsgBoxWithTextureController>(UINameConst::UIMsgBoxWithTexture);
    if (!box) return info.onButtonCancel();  // Somebody waits for an answer.
    box->SetAnswers(info, closeButton);
    box->SetText("Root/TitleText", info.title);
    box->SetText("Root/DescriptionText", info.content);
    box->SetText("Root/ConfirmButton/Text", info.txtOk);

    Image* picture = box->GetItem<Image>("Root/Icons/Golds");
    // A whole path wins over atlas and name. With neither, or only half of the pair, the picture
    // that is there stays.
    if (!info.imgPath.empty())
        UIUtils::SetImage(picture, info.imgPath);
    else if (!info.atlasName.empty() && !info.imgName.empty())
        UIUtils::SetAtlasImage(picture, info.atlasName, info.imgName);
}

// Stands in for the base's version, whose button paths belong to the other box, so both buttons
// are bound here.
void UIMsgBoxWithTextureController::PrivateAwake() {
    BindWayOut(closeButton, Bound(this, &UIMsgBoxWithTextureController::BtnClose_Click));
    BindWayOut("Root/ConfirmButton", Bound(this, &UIMsgBoxWithTextureController::BtnSure_Click));
    if (SceneObject* place = GetItem("Root/Middle/Person/Person"))
        CommonUtils::CreateSpineNpcAt(*place, ConstDefine::NeighbourNpcID, "idle", false);
}
