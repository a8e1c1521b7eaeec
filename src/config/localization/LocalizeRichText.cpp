/*
 * Puts words on the label beside the component and gives them the font, style and spacing of their
 * language. Localize looks up Term and hands the result to SetText, which writes it to the label
 * and calls Dress when the language has changed since the last text. CurrLocalize records that
 * language, and Shown compares it with the current one, so a label that was hidden during a change
 * catches up later.
 */
#include "config/localization/LocalizeRichText.h"

#include <utility>

#include "config/localization/LocalizationManager.h"
#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(LocalizeRichText);

void TellMissing(const std::string& what) {
    DebugUtil::LogError("### LocalizeRichText Component error: {0} ###", what);
}

}  // namespace

void LocalizeRichText::Created() {
    const Label* label = GetRichText();
    if (!label) return;
    if (m_Matrial.empty()) m_Matrial = label->style;
    std::string words;
    // The label's text becomes Term if it is known as a key. Other text leaves Term empty, without
    // an error line.
    if (Term.empty() && LocalizationManager::Instance().TryGetLocalizedString(label->text, words))
        Term = label->text;
}

// A new language reaches each label when it is next shown.
void LocalizeRichText::Shown() {
    if (CurrLocalize != LocalizationManager::Instance().GetCurrentLocale()) Localize();
}

void LocalizeRichText::SetTerm(const std::string& key) {
    Term = key;
    Localize();
}

void LocalizeRichText::Localize() {
    // The present text is the fallback: a label without Term writes its own words again, which
    // still brings it a new language's letters through SetText.
    std::string text = GetText();
    if (!Term.empty()) LocalizationManager::Instance().TryGetLocalizedString(Term, text);
    SetText(text, false);
}

void LocalizeRichText::SetText(const std::string& text, bool clearTerm) {
    if (Label* label = GetRichText()) {
        label->text = text;
        const std::string& locale = LocalizationManager::Instance().GetCurrentLocale();
        // CurrLocalize starts empty, so the first text dresses the label; later ones in the same
        // language skip that work.
        if (std::exchange(CurrLocalize, locale) != locale) Dress();
    } else {
        TellMissing(text);
    }
    if (clearTerm) Term.clear();
}

std::string LocalizeRichText::GetText() const {
    if (const Label* label = GetRichText()) return label->text;
    TellMissing(Owner().name);
    return {};
}

Label* LocalizeRichText::GetRichText() const { return Owner().Get<Label>(); }

void LocalizeRichText::SetTextIn(const std::string& locale, const std::string& text) {
    ownLocale_ = locale;
    SetText(text);
    // SetText dresses only after a change of the current language, so a new ownLocale_ needs a
    // call of its own.
    Dress();
}

void LocalizeRichText::SetLook(const std::string& look) {
    m_Matrial = look;
    Dress();
}

void LocalizeRichText::Dress() {
    auto& texts = LocalizationManager::Instance();
    const std::string& locale = ownLocale_.empty() ? texts.GetCurrentLocale() : ownLocale_;
    Label* label = GetRichText();
    const TextFont* font = label && !m_Matrial.empty() ? texts.GetLocaleFont(locale) : nullptr;
    if (!font) return;
    label->font = *font;
    if (m_Matrial != "Material") {
        const std::string& style = texts.GetLocaleMaterial(locale, m_Matrial);
        if (style.empty())
            DebugUtil::LogError("{0}  ######  {1}", Owner().name, m_Matrial);
        else
            label->style = style;
    }
    const RichTextSettingParam spacing = texts.GetLocaleParam(locale, m_Matrial);
    label->letterSpacing = spacing.m_characterSpacing;
    label->wordSpacing = spacing.m_wordSpacing;
    // The setting is what comes on top of a usual line: a share of 0.2 gives 1.2.
    label->lineSpacing = 1 + spacing.m_lineSpacing;
    label->paragraphSpacing = spacing.m_paragraphSpacing;
}

void LocalizeRichText::SetColor(const Colour& colour) {
    if (Label* label = GetRichText())
        label->colour = colour;
    else
        TellMissing(Owner().name);
}
