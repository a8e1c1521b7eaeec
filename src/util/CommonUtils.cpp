/*
 * Thin helpers over the engine for logging, scene objects, text and the window's shape. Those that
 * take an object by pointer do nothing, or return none, when it is null.
 */
#include "util/CommonUtils.h"

#include <glib.h>

#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Program.h"
#include "util/DebugUtil.h"
#include "util/formats/RandomSource.h"
#include "util/formats/Utf8.h"

void CommonUtils::Log(std::string_view text, ColorOfLog) { DebugUtil::Log(text); }
void CommonUtils::LogError(std::string_view text) { DebugUtil::LogError(text); }

SceneObject* CommonUtils::Find(const SceneObject* object, std::string_view path) {
    return object ? object->Find(path) : nullptr;
}

void CommonUtils::AddChild(SceneObject* parent, SceneObject* child) {
    if (!parent || !child) return;
    // The parent comes first, so that the place, turn and scale set afterwards are relative to it.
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
    const std::size_t length = text.empty() ? 0 : Utf8::CharacterLength(text);
    // Returning here keeps text without a readable first character away from GLib, which expects
    // valid UTF-8.
    if (length == 0) return text;
    // GLib may write up to six bytes and adds no terminating zero, so the length it returns is
    // needed below.
    char upper[6];
    const int upperLength = g_unichar_to_utf8(g_unichar_toupper(g_utf8_get_char(text.c_str())), upper);
    // The capital may take fewer or more bytes than the letter it replaces: "ı" has two, its
    // capital "I" one.
    return std::string(upper, std::size_t(upperLength)) + text.substr(length);
}

// A run without a window draws the same each time, so that it can be repeated.
RandomSource& CommonUtils::GetRandomer() {
    static RandomSource source(Program::IsLive() ? std::uint64_t(GetCurTime() % 1000) : 0);
    return source;
}

bool CommonUtils::IsLE_16_10() {
    constexpr float squarish = 1.605f;  // With a little air for odd windows.
    const float ratio = Screen::Size().x / Screen::Size().y;
    // The larger of both ratios makes upright and lying windows equal: 1200 x 1920 gives 1.6 and
    // passes, 1080 x 1920 gives 1.78 and doesn't.
    return std::max(ratio, 1 / ratio) <= squarish;
}
