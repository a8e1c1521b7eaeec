#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/localization/formats/RichTextSettings.h"
#include "engine/draw/Label.h"

#include "framework/Singleton.h"

// Speaks the player's language: finds every text of the game by its key, fills in values, and knows the
// letters that the language is written in. Languages have short names of the game's own: "jp", "kr", "zht".
//
// Write a key in full and with its mark, "&key.UI_button_ok", so that it can be found in the code; the mark
// is not part of it.
class LocalizationManager : public Singleton<LocalizationManager> {
public:
    // ---- Languages ----

    // Chooses the language that the player has saved, else that of the device, which is saved then.
    void MatchLanguage();
    // False, and nothing changes, for a language that is current or not known. Labels notice when they are
    // next shown.
    bool SetCurrentLocale(const std::string& locale);
    const std::string& GetCurrentLocale() const { return current_locale; }
    // The language of the device; English when the game doesn't speak it.
    static std::string GetSystemLanguage();
    // The game's language for a device that says "zh_TW.UTF-8".
    static std::string GetSystemLanguage(std::string_view device);
    static bool IsSupported(std::string_view locale);

    // ---- Texts ----

    // The text of a key in the current language, or in another one. A missing key shows itself, with an error
    // line.
    std::string GetLocalizedString(std::string_view key) const;
    std::string GetLocalizedString(std::string_view key, const std::string& locale) const;
    // Finds a text without an error line; false for a missing key.
    bool TryGetLocalizedString(std::string_view key, std::string& text) const;
    // With values in the place of "%s", in their order. Numbers come as texts.
    std::string GetLocalizedStringWithFormat(std::string_view key, const std::string& value) const;
    std::string GetLocalizedStringWithFormats(std::string_view key,
                                              const std::vector<std::string>& values) const;
    static std::string Format(std::string_view text, const std::vector<std::string>& values);

    // ---- Letters, for LocalizeRichText ----

    // What a language is written in; none when that is missing.
    const TextFont* GetLocaleFont(const std::string& locale);
    // The text style for letters of this look, "Button green"; empty when there is none.
    const std::string& GetLocaleMaterial(const std::string& locale, const std::string& suffix);
    // How far apart the letters stand.
    RichTextSettingParam GetLocaleParam(const std::string& locale, const std::string& suffix);

    // ---- Spare: the game does without these ----

    // With values in the place of "{0}" and "{1}".
    static std::string FormatIndexed(const std::string& text, const std::vector<std::string>& values);
    // From now on every text is its key, to see where the words of a window come from.
    void ForceShowKey();

private:
    friend class Singleton<LocalizationManager>;
    void LoadRichTextSettings();
    bool Find(std::string_view key, const std::string& locale, std::string& text) const;

    std::string current_locale = "en";
    bool isForceShowKey = false;
    std::map<std::string, std::optional<TextFont>> m_CacheFont;
    std::map<std::string, std::string> m_CacheMaterial;
    std::map<std::string, RichTextSettingParam> RichTextSettingDic;  // Empty until the first label asks.
};
