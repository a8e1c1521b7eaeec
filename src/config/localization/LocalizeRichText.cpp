#include "config/localization/LocalizeRichText.h"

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

// A new language reaches each label when it is next shown.
void LocalizeRichText::Shown() {
    if (CurrLocalize != LocalizationManager::Instance().GetCurrentLocale()) Localize();
}

void LocalizeRichText::SetTerm(const std::string& key) {
    Term = key;
    Localize();
}

void LocalizeRichText::Localize() {
    std::string text = GetText();
    if (!Term.empty()) LocalizationManager::Instance().TryGetLocalizedString(Term, text);
    SetText(text, false);
}

void LocalizeRichText::SetText(const std::string& text, bool clearTerm) {
    if (Label* label = GetRichText()) {
        label->text = text;
        Dress(*label);
        CurrLocalize = LocalizationManager::Instance().GetCurrentLocale();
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

void LocalizeRichText::Dress(Label& label) {
    if (!m_Matrial.empty()) label.style = m_Matrial;
}

void LocalizeRichText::SetColor(const Colour& colour) {
    if (Label* label = GetRichText())
        label->colour = colour;
    else
        TellMissing(Owner().name);
}

Colour LocalizeRichText::GetColor() const {
    const Label* label = GetRichText();
    return label ? label->colour : Colour{1, 1, 1, 1};
}

void LocalizeRichText::SetAlpha(float alpha) {
    Colour colour = GetColor();
    colour.a = alpha;
    SetColor(colour);
}

void LocalizeRichText::DoFade(float alpha, float seconds, Callback<> callback) {
    Start(Fade(alpha, seconds, std::move(callback)));
}

Routine LocalizeRichText::Fade(float alpha, float seconds, Callback<> callback) {
    constexpr float stepsASecond = 30;
    const int steps = int(seconds * stepsASecond);
    const float step = steps > 0 ? (alpha - GetColor().a) / float(steps) : 0, begin = alpha > 0 ? 0 : 1;
    for (int i = 0; i <= steps; ++i) {
        SetAlpha(i == steps ? alpha : begin + float(i) * step);
        co_await EndOfFrame();
    }
    callback();
}
