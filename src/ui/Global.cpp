#include "ui/Global.h"

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"
#include "util/StringUtils.h"

void Global::SetLocal(const SceneObject& obj) {
    for (Label* label : obj.GetAll<Label>())
        if (!label->Owner().Get<LocalizeRichText>())
            label->text = LocalizationManager::Instance().GetLocalizedString(
                std::string(StringUtils::Trimmed(label->text)));
}
