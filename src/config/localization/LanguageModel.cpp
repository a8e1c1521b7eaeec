#include "config/localization/LanguageModel.h"

#include <map>

std::string LanguageModel::NameOf(const std::string& locale) {
    static const std::map<std::string, std::string> names = {
        {"en", "English"},  {"de", "Deutsch"}, {"fr", "Français"}, {"pt", "Português"}, {"es", "Español"},
        {"it", "Italiano"}, {"ru", "Русский"}, {"kr", "한국어"},   {"jp", "日本語"},    {"zht", "繁體中文"}};
    const auto name = names.find(locale);
    return name == names.end() ? std::string() : name->second;
}
