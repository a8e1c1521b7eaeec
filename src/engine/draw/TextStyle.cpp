#include <map>
#include <optional>

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/draw/Label.h"
#include "engine/draw/Lettering.h"
#include "engine/system/Log.h"

namespace {

using Styles = std::map<std::string, TextStyle, std::less<>>;
std::optional<Styles> styles;  // None until the first label asks.

Styles ReadStyles() {
    const auto text = Resources::Read("Settings/Styles", ResourceKind::Styles);
    if (!text) return {};
    try {
        const auto read = Json::Read<std::map<std::string, TextStyle>>(*text);
        return {read.begin(), read.end()};
    } catch (const std::exception& error) {
        Log::Error(std::string("text styles: ") + error.what());
        return {};
    }
}

}  // namespace

const TextStyle& TextStyle::Find(std::string_view name) {
    if (!styles) styles = ReadStyles();
    const auto known = styles->find(name);
    if (known != styles->end()) return known->second;
    if (name != "Plain") Log::Error("there is no text style \"" + std::string(name) + "\"");
    return (*styles)[std::string(name)];
}

void TextStyle::ClearCache() {
    styles.reset();
    Lettering::ClearCache();
}
