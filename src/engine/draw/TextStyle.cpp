/*
 * Finds text styles by name in a map that is filled from the settings at the first question. A
 * name with a slash that isn't in it is read as a resource of its own and kept there too.
 */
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

template <class T>
std::optional<T> Read(std::string_view path) {
    try {
        if (const auto text = Resources::Read(path, ResourceKind::Styles)) return Json::Read<T>(*text);
    } catch (const std::exception& error) {
        Log::Error("text styles: " + std::string(path) + ": " + error.what());
    }
    return {};
}

Styles ReadStyles() {
    const auto read = Read<std::map<std::string, TextStyle>>("Settings/Styles");
    return read ? Styles(read->begin(), read->end()) : Styles();
}

}  // namespace

// The reference outlasts later additions, as a map doesn't move its entries, but not `ClearCache`.
const TextStyle& TextStyle::Find(std::string_view name) {
    if (!styles) styles = ReadStyles();
    const auto known = styles->find(name);
    if (known != styles->end()) return known->second;
    if (name.find('/') != name.npos)
        if (const auto style = Read<TextStyle>(name)) return (*styles)[std::string(name)] = *style;
    if (name != "Plain") Log::Error("there is no text style \"" + std::string(name) + "\"");
    // Stores a default style under the unknown name, so the error is written once for it, until
    // the cache is cleared.
    return (*styles)[std::string(name)];
}

void TextStyle::ClearCache() {
    styles.reset();
    Lettering::ClearCache();
}
