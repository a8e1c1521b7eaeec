#pragma once

#include <string>

#include "config/localization/formats/TextKey.h"
#include "engine/objects/Component.h"
#include "engine/objects/Geometry.h"

class Label;

// Gives the label beside it words: those of a key in the player's language, or a text as it stands, such as a
// number. Only this one knows which letters a language needs, so every label with words has one. Windows add
// it by themselves to labels whose text is a key.
class LocalizeRichText : public Component {
public:
    TextKey Term;  // The key. Without one it is the label's text, if that is a key.
    std::string
        m_Matrial;  // How its letters look, in each language: "Button green". Without one, as the label says.
    FIELDS(LocalizeRichText, Term, m_Matrial)

    // Shows the text of a key.
    void SetTerm(const std::string& key);
    void Localize();
    // Shows a text as it stands. Unless clearTerm is false, the label keeps it when the language changes.
    void SetText(const std::string& text, bool clearTerm = true);
    // Shows a text that is written in another language, whatever the current one is.
    void SetTextIn(const std::string& locale, const std::string& text);
    std::string GetText() const;
    // Gives the letters another look.
    void SetLook(const std::string& look);
    Label* GetRichText() const;

    void SetColor(const Colour& colour);

    void Created() override;
    void Started() override { Localize(); }
    void Shown() override;

    // ---- Spare: the game does without these ----

    const std::string& GetTerm() const { return Term; }
    Colour GetColor() const;
    void HideAlpha() { SetAlpha(0); }
    void ShowAlpha() { SetAlpha(1); }
    // Comes in from nothing, or goes from full sight, in 30 steps a second.
    void DoFade(float alpha, float seconds, Callback<> callback = {});

private:
    void Dress();

    std::string CurrLocalize;  // The language in which it last set its text,
    std::string ownLocale_;    // and the one that it keeps.

    // ---- Spare: the game does without these ----

    void SetAlpha(float alpha);
    Routine Fade(float alpha, float seconds, Callback<> callback);
};
