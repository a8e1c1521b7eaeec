/*
 * Keeps a choice apart from its effect: a tap on a toggle only moves the mark and chosen_, and
 * Confirm passes chosen_ on to the localization. The toggles are clones of one pattern, kept in
 * items_ by locale so that Choose can set them all. The game goes back to the login only when
 * SetCurrentLocale returns true; otherwise the window just closes.
 */
#include <map>

#include "config/localization/LanguageModel.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "config/localization/formats/LocaleTable.h"
#include "engine/ui/Toggle.h"
#include "scenes/TovelingDataUtils.h"
#include "ui/UIWindow.h"

namespace {

// Lets the player look through the languages and then say yes to one. One of them is always chosen.
class UIChooseLanguageController : public UIWindowController {
    void PrivateAwake() override {
        BindWayOut("Root/UI/ButtonClose");
        BindEvent("Root/UI/ButtonOK", Bound(this, &UIChooseLanguageController::Confirm));
        SceneObject* pattern = GetItem("Root/UI/Middle/Scroll View/Viewport/Content/Toggle");
        if (!pattern) return;
        for (const std::string locale : supportedLocales)
            AddLanguage(pattern->Clone(pattern->Parent()), locale);
        pattern->SetActive(false);
        // Comes after the loop, since Choose can only mark toggles that are already in items_.
        Choose(LocalizationManager::Instance().GetCurrentLocale());
    }

    void AddLanguage(SceneObject& item, const std::string& locale) {
        // The new state is ignored. A tap on the chosen en switches it off, and Choose("en")
        // switches it on again.
        items_[locale] = BindValueChange("", Bound(this, [this, locale](bool) { Choose(locale); }), &item);
        if (SceneObject* label = GetItem("Label", &item))
            label->GetOrAdd<LocalizeRichText>().SetTextIn(locale, LanguageModel::NameOf(locale));
    }

    void Choose(const std::string& chosen) {
        chosen_ = chosen;
        // SetSilently keeps these changes from calling Choose again.
        for (const auto& [locale, item] : items_)
            if (item) item->SetSilently(locale == chosen);
    }

    void Confirm() {
        if (!LocalizationManager::Instance().SetCurrentLocale(chosen_)) return CloseWindowWithinUIMgr(true);
        CloseWindowWithinUIMgr(true, [] { TovelingDataUtils::Instance().BackToLogin(); });
    }

    std::map<std::string, Ref<Toggle>> items_;
    std::string chosen_;
};
REGISTER_WINDOW(UIChooseLanguageController);

}  // namespace
