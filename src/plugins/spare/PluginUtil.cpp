/*
 * Splits and joins the texts that services exchange, with a few helpers for numbers and logs. It
 * also holds the one list in which object pools register themselves and through which ShrinkAll
 * reaches them.
 */
#include "plugins/spare/PluginUtil.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>

#include "plugins/spare/ObjectPool.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"

static constexpr char structDelimiter = 1, messageDelimiter = 2;

static std::vector<std::string> Parts(const std::string& text, char delimiter) {
    return text.empty() ? std::vector<std::string>() : StringUtils::Split(text, delimiter);
}

std::vector<std::string> PluginUtil::DecodeEngineMessage(const std::string& message) {
    return Parts(message, messageDelimiter);
}
std::vector<std::string> PluginUtil::DecodeStructString(const std::string& text) {
    return Parts(text, structDelimiter);
}
std::string PluginUtil::EncodeStructString(const std::vector<std::string>& fields) {
    // Nothing is escaped, so no field may hold U+0001 itself.
    return fmt::format("{}", fmt::join(fields, std::string(1, structDelimiter)));
}

int PluginUtil::Float01MapToInteger(float value01, int a_include, int b_include) {
    const auto [low, high] = std::minmax(a_include, b_include);
    // Rounds up, with the bounds in either order: 0.25 between 1 and 4 is 1 + ceil(0.75) = 2. Only
    // the upper end is capped.
    return std::min(high, low + int(std::ceil(float(high - low) * value01)));
}

std::string PluginUtil::ToStringEx(const std::vector<std::string>& elements, const std::string& name) {
    std::string text = name + " = {\n";
    for (const std::string& element : elements) text += "\t" + element + ",\n";
    return text + "}";
}

std::vector<ObjectPool*>& ObjectPool::Pools() {
    // Made at the first call, so it exists by the time a pool's constructor registers, however
    // early that runs.
    static std::vector<ObjectPool*> pools;
    return pools;
}

void ObjectPool::ShrinkAll() {
    DebugUtil::Log("ObjectPool.Shrink");
    for (ObjectPool* pool : Pools()) pool->Shrink();
}
