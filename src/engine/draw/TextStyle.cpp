#include <map>
#include <set>

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/draw/Label.h"
#include "engine/system/Log.h"

namespace {

std::map<std::string, TextStyle> ReadStyles() {
    const auto text = Resources::Read("Styles", ResourceKind::Styles);
    if (!text) return {};
    try {
        return Json::Read<std::map<std::string, TextStyle>>(*text);
    } catch (const std::exception& error) {
        Log::Error(std::string("text styles: ") + error.what());
        return {};
    }
}

}  // namespace

const TextStyle& TextStyle::Find(std::string_view name) {
    static std::map<std::string, TextStyle> styles = ReadStyles();
    const auto [style, isMissing] = styles.try_emplace(std::string(name));
    if (isMissing && name != "Plain") Log::Error("there is no text style \"" + std::string(name) + "\"");
    return style->second;
}
