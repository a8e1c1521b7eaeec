/*
 * Shows one item through a picture and two labels that the constructor looks up once. SetData may
 * be called again and again: it sets the texts anew and picks the amount's colour each time, so
 * nothing of the item before stays in them.
 */
#include "ui/popups/spare/UIItemData.h"

#include "config/localization/LocalizeRichText.h"
#include "engine/draw/Label.h"
#include "engine/ui/Image.h"
#include "storage/resources/UserData.h"
#include "ui/popups/UIUtils.h"
#include "util/EColor.h"

namespace {

void SetText(const Ref<Label>& label, const std::string& text) {
    // The text goes through a LocalizeRichText on the label's own object, added at the first use.
    if (label) label->Owner().GetOrAdd<LocalizeRichText>().SetText(text, true);
}

}  // namespace

UIItemData::UIItemData(SceneObject* go, std::string_view imgKey, std::string_view nameTxtKey,
                       std::string_view valueTxtKey)
    : UISceneObjectWrapper(go), imgIcon_(TryGetItem<Image>(imgKey)) {
    if (!nameTxtKey.empty()) txtName_ = GetItem<Label>(nameTxtKey);
    if (!valueTxtKey.empty()) txtValue_ = GetItem<Label>(valueTxtKey);
    // Kept before anything turns red, because SetData needs the template's colour to go back to.
    if (txtValue_) defaultTextColor_ = txtValue_->colour;
}

void UIItemData::SetData(const ItemData& itemData, ValueTextFormat format, bool setPic, bool redIfLack) {
    const std::string sign = format == Plain ? "" : format == Added ? "+ " : "x ";
    if (setPic) UIUtils::SetImage(imgIcon_.Get(), UserData::GetResourceIcon(itemData.id));
    SetText(txtValue_, sign + ItemData::GetValueTextFormat(itemData));
    if (txtName_) SetText(txtName_, UserData::GetResourceName(itemData.id));
    // Without redIfLack nobody asks what the player has, and the default colour also clears a red
    // left by an earlier call.
    const bool isLacking = redIfLack && !UserData::Instance().CanAford(itemData);
    if (txtValue_) txtValue_->colour = isLacking ? EColor::NOT_HAS_COINS : defaultTextColor_;
}

SceneObject* UIItemData::GetImage() const { return imgIcon_ ? &imgIcon_->Owner() : nullptr; }
