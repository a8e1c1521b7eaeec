#include "util/CommonUtils.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>

#include "engine/objects/SceneObject.h"
#include "engine/system/Pending.h"
#include "ui/popups/NoticeController.h"
#include "util/DebugUtil.h"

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

void CommonUtils::DestroyAllChildren(SceneObject& object) {
    while (object.ChildCount() > 0) object.Child(0).Destroy();
}

std::string CommonUtils::FirstCharToUpper(const std::string& text) {
    std::string upper = text;
    if (!upper.empty()) upper[0] = char(std::toupper(static_cast<unsigned char>(upper[0])));
    return upper;
}

namespace {

bool IsLetterOrDigit(char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0; }
bool IsWordOrHyphen(char c) { return IsLetterOrDigit(c) || c == '_' || c == '-'; }

// Begins with a letter or digit, and goes on with those, "_" and "-".
bool IsHostPart(std::string_view part) {
    return !part.empty() && IsLetterOrDigit(part[0]) && std::ranges::all_of(part, IsWordOrHyphen);
}

bool IsMailbox(std::string_view name) {
    const auto fits = [](char c) { return IsWordOrHyphen(c) || c == '.'; };
    return !name.empty() && IsLetterOrDigit(name.front()) && IsLetterOrDigit(name.back()) &&
           std::ranges::all_of(name, fits);
}

std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\f\v";
    const std::size_t begin = text.find_first_not_of(blanks);
    if (begin == text.npos) return {};
    return text.substr(begin, text.find_last_not_of(blanks) - begin + 1);
}

}  // namespace

// By hand: a regular expression on a text from outside can overflow the stack.
bool CommonUtils::IsEmail(std::string_view text) {
    text = Trimmed(text);
    const std::size_t at = text.find('@');
    if (at == text.npos || !IsMailbox(text.substr(0, at))) return false;
    std::string_view host = text.substr(at + 1);
    const std::size_t lastDot = host.rfind('.');
    if (lastDot == host.npos) return false;

    const std::string_view top = host.substr(lastDot + 1);
    const auto isLetter = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) != 0; };
    if (top.size() < 2 || top.size() > 9 || !std::ranges::all_of(top, isLetter)) return false;

    for (host = host.substr(0, lastDot);;) {
        const std::size_t dot = host.find('.');
        const std::string_view part = host.substr(0, dot);
        if (!IsHostPart(part) || !IsLetterOrDigit(part.back())) return false;
        if (dot == host.npos) return true;
        host.remove_prefix(dot + 1);
    }
}

void CommonUtils::SendFireBaseEvent(const std::string&, const std::string&) {
    Pending("CommonUtils::SendFireBaseEvent");
}

// As long as no window can open, the player's answer is "no", in the next frame.
void CommonUtils::OpenCommonConfirmWindow(const NoticeUIData& notice) {
    Pending("CommonUtils::OpenCommonConfirmWindow");
    Tween::DelayedCall(0, [answer = notice.CancelCallback] { answer(); });
}

bool CommonUtils::IsLocalConfigValid(const std::string& fetchedSecond) {
    std::int64_t fetched = 0;
    const char* end = fetchedSecond.data() + fetchedSecond.size();
    const auto [rest, error] = std::from_chars(fetchedSecond.data(), end, fetched);
    if (error != std::errc() || rest != end || fetchedSecond.empty()) return false;
    return GetUTCTime() / 1000 - fetched < Pending("GlobalDataJson::SeverActivityDataFetchCD", 0);
}
