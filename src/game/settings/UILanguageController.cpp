/*
 * Makes a button for each supported locale out of one pattern in the window and sets off the
 * button of the current one. Another choice closes the window, and only then is the locale changed
 * and the login shown again. A tap on the current language changes nothing and leaves the window
 * open.
 */
#include "config/localization/LanguageModel.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "config/localization/formats/LocaleTable.h"
#include "engine/ui/Image.h"
#include "scenes/TovelingDataUtils.h"
#include "ui/HomeWindow.h"
#include "ui/UIWindow.h"

namespace {

// Lets the player choose his language. The game then begins again at its title, so that all of it speaks the
// new one.
class UILanguageController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/UI/ButtonClose");
        SceneObject* pattern = GetItem("Root/UI/Middle/Scroll View/Viewport/Content/Button");
        if (!pattern) return;
        for (const std::string locale : supportedLocales)
            AddLanguage(pattern->Clone(pattern->Parent()), locale);
        // Hidden after the cloning, or it would stand in the list as one button too many.
        pattern->SetActive(false);
    }

    void AddLanguage(SceneObject& button, const std::string& locale) {
        button.name = locale;
        // The locale is captured by value: the reference ends with its turn of the loop, long
        // before a tap.
        BindEvent("", Bound(this, [this, locale] { Choose(locale); }), &button);
        SceneObject* name = GetItem("Text", &button);
        if (!name) return;
        auto& words = name->GetOrAdd<LocalizeRichText>();
        words.SetTextIn(locale, LanguageModel::NameOf(locale));
        if (locale != LocalizationManager::Instance().GetCurrentLocale()) return;
        if (auto* face = GetItem<Image>("Face", &button))
            face->sprite = "UICommonAtlas/ui_common_button_orange";
        if (auto* edge = TryGetItem<Image>("Edge", &button)) edge->sprite = "UICommonAtlas/ui_edge_yellow";
        words.SetLook("Button yellow");
    }

    void Choose(const std::string& locale) {
        if (locale == LocalizationManager::Instance().GetCurrentLocale()) return;
        // The locale is set before BackToLogin, so that what is built there finds the new one.
        CloseWindowWithinUIMgr(true, [locale] {
            LocalizationManager::Instance().SetCurrentLocale(locale);
            TovelingDataUtils::Instance().BackToLogin();
        });
    }
};
REGISTER_WINDOW(UILanguageController);

}  // namespace
