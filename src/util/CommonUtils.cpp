#include "util/CommonUtils.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <stdexcept>

#include "config/tables/MainDataConfigManager.h"
#include "engine/objects/SceneObject.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"
#include "util/Utils.h"

void CommonUtils::Log(std::string_view text, ColorOfLog) { DebugUtil::Log(text); }
void CommonUtils::LogError(std::string_view text) { DebugUtil::LogError(text); }

std::string CommonUtils::ToHexColor(ColorOfLog color) {
    constexpr std::array colors = {"00ffffff", "000000ff", "0000ffff", "a52a2aff", "0000a0ff",
                                   "008000ff", "808080ff", "add8e6ff", "00ff00ff", "ff00ffff",
                                   "800000ff", "000080ff", "808000ff", "ffa500ff", "800080ff",
                                   "ff0000ff", "c0c0c0ff", "008080ff", "ffffffff", "ffff00ff"};
    const auto index = std::size_t(color);
    return index < colors.size() ? colors[index] : "000000ff";
}

SceneObject* CommonUtils::Find(const SceneObject* object, std::string_view path) {
    return object ? object->Find(path) : nullptr;
}

void CommonUtils::AddChild(SceneObject* parent, SceneObject* child) {
    if (!parent || !child) return;
    child->SetParent(parent);
    child->SetLocalPosition({});
    child->SetTurn(0);
    child->SetScale(1);
}

void CommonUtils::SetVisible(SceneObject* object, bool visible) {
    if (object) object->SetActive(visible);
}

void CommonUtils::DestroyAllChildren(SceneObject& object) { object.DestroyChildren(); }

std::string CommonUtils::FirstCharToUpper(const std::string& text) {
    std::string upper = text;
    if (!upper.empty()) upper[0] = char(std::toupper(static_cast<unsigned char>(upper[0])));
    return upper;
}

namespace {

bool IsLetterOrDigit(char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0; }

// Letters, digits, "-", "_" and `also` between two letters or digits.
bool IsWord(std::string_view text, char also = '-') {
    const auto fits = [also](char c) { return IsLetterOrDigit(c) || c == '-' || c == '_' || c == also; };
    return !text.empty() && IsLetterOrDigit(text.front()) && IsLetterOrDigit(text.back()) &&
           std::ranges::all_of(text, fits);
}

}  // namespace

// By hand: a regular expression on a text from outside can overflow the stack.
bool CommonUtils::IsEmail(std::string_view text) {
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
    const std::size_t at = text.find('@');
    if (at == text.npos || !IsWord(text.substr(0, at), '.')) return false;

    auto host = StringUtils::Split(text.substr(at + 1), '.');
    const std::string top = host.back();
    host.pop_back();
    const auto isLetter = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; };
    const auto isPart = [](const std::string& part) { return part.size() > 1 && IsWord(part); };
    return !host.empty() && std::ranges::all_of(host, isPart) && top.size() >= 2 && top.size() <= 9 &&
           std::ranges::all_of(top, isLetter);
}

void CommonUtils::SendFireBaseEvent(const std::string& name, const std::string& info) {
    if (FirebasePlugin* firebase = SDK::Instance().firebasePlugin) firebase->TrackEvent(name, 0, info);
}

bool CommonUtils::IsLocalConfigValid(const std::string& fetchedSecond) {
    try {
        const auto fetched = StringUtils::Parse<std::int64_t>(fetchedSecond);
        return Utils::TotalSeconds() <
               fetched + MainDataConfigManager::Instance().GlobalConfig().SeverActivityDataFetchCD;
    } catch (const std::invalid_argument&) {
        return false;
    }
}
