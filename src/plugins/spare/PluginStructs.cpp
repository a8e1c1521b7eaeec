/*
 * Spells plugin data as text, builds the key of an ad unit, and reads a user from a list of texts.
 * The reading is lenient: missing or malformed fields cost only themselves, not the user.
 */
#include "plugins/PluginStructs.h"

#include <fmt/format.h>

#include <exception>

#include "util/DebugUtil.h"
#include "util/StringUtils.h"

std::string PluginDefine::ToString() const {
    return fmt::format("[PluginDefine pluginId({}), pluginType({}), pluginVersion({}))]", m_PluginParam,
                       m_PluginName, m_PluginVersion);
}

const std::string& AdsUnitDefine::GetKey() {
    // Built at the first request and then kept, so both parts must be set before anyone asks.
    if (m_Key.empty()) m_Key = m_PluginParam + "@" + m_PluginName;
    return m_Key;
}

// None, and an error line, for what is no number: the rest of what the service says still counts.
static std::optional<int> ReadNumber(const std::string& text, const char* what) {
    try {
        return StringUtils::Parse<int>(text);
    } catch (const std::exception& error) {
        DebugUtil::LogError("UserInfo.Create ----> {0} is not a valid {1} number:{2}", text, what,
                            error.what());
        return {};
    }
}

std::optional<UserInfo> UserInfo::Decode(const std::vector<std::string>& texts, std::size_t startIndex) {
    if (texts.empty()) return {};
    // A place past the end reads as empty text, so a short list still gives a user.
    const auto at = [&](std::size_t place) {
        return startIndex + place < texts.size() ? texts[startIndex + place] : std::string();
    };
    UserInfo user{.userId = at(0), .userName = at(1), .userToken = at(2), .email = at(3)};
    if (!at(4).empty()) user.status = ReadNumber(at(4), "status").value_or(Constants::kLoginStatusUnknown);
    if (at(5).empty()) return user;
    // "1,x,3" gives the permissions 1 and 3, and an error line for x.
    for (const std::string& each : StringUtils::Split(at(5), ','))
        if (const auto permission = ReadNumber(each, "permission"))
            user.userPermissions.push_back(*permission);
    return user;
}
