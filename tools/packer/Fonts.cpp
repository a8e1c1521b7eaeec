/*
 * Builds the font files of all supported languages in memory, as a map from path to JSON text.
 * Each language gets its font, a copy of each text style, and a settings file that lists these
 * styles by file name with the language's spacings.
 */
#include "Fonts.h"

#include <fmt/format.h>

#include <algorithm>

#include "Sources.h"
#include "config/localization/formats/LocaleTable.h"
#include "config/localization/formats/RichTextSettings.h"
#include "engine/data/Json.h"
#include "engine/draw/Label.h"

namespace packer {

namespace {

struct Language {
    std::string language, family;
    float characterSpacing = 0, wordSpacing = 0, lineSpacing = 0, paragraphSpacing = 0;
    FIELDS(Language, language, family, characterSpacing, wordSpacing, lineSpacing, paragraphSpacing)
};

}  // namespace

std::map<std::string, std::string> MakeFontFiles(const std::filesystem::path& fonts,
                                                 const std::map<std::string, TextStyle>& styles) {
    std::map<std::string, std::string> files;
    const auto languages = ReadRecord<std::map<std::string, Language>>(fonts);
    // Checked for all languages first, so that the lookup below always finds its entry.
    for (const std::string locale : supportedLocales)
        if (!languages.contains(locale)) throw Refused(fonts, locale, "this language has no font");

    for (std::string suffix : supportedLocales) {
        const Language& letters = languages.at(suffix);
        // The lookup needs the locale as it is, so its first letter is raised only afterwards:
        // "en" gives "LocaleFont_En SDF" in "Export/Fonts/En/".
        suffix[0] = char(std::toupper(suffix[0]));
        const std::string font = fmt::format("LocaleFont_{} SDF", suffix),
                          folder = "Export/Fonts/" + suffix + "/";
        files[folder + font] = Json::Write(TextFont{letters.family, letters.language});
        RichTextSettings settings;
        for (const auto& [name, style] : styles) {
            files[folder + font + " " + name] = Json::Write(style);
            // The name here must match the file written above, without its folder.
            settings.m_list.push_back({false, font + " " + name, name, letters.characterSpacing,
                                       letters.wordSpacing, letters.lineSpacing, letters.paragraphSpacing});
        }
        files["Export/Fonts/RichText Settings " + suffix] = Json::Write(settings);
    }
    return files;
}

}  // namespace packer
