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
    if (m_Key.empty()) m_Key = m_PluginParam + "@" + m_PluginName;
    return m_Key;
}

static std::vector<int> ReadPermissions(const std::string& text) {
    std::vector<int> permissions;
    for (const std::string& each : StringUtils::Split(text, ',')) try {
            permissions.push_back(StringUtils::Parse<int>(each));
        } catch (const std::exception& error) {
            DebugUtil::LogError("UserInfo.Create ----> {0} is not a valid permission number:{1}", each,
                                error.what());
        }
    return permissions;
}

std::optional<UserInfo> UserInfo::Decode(const std::vector<std::string>& texts, std::size_t startIndex) {
    if (texts.empty()) return {};
    const auto at = [&](std::size_t place) {
        return startIndex + place < texts.size() ? texts[startIndex + place] : std::string();
    };
    UserInfo user{.userId = at(0), .userName = at(1), .userToken = at(2), .email = at(3)};
    if (!at(4).empty()) user.status = StringUtils::Parse<int>(at(4));
    if (!at(5).empty()) user.userPermissions = ReadPermissions(at(5));
    return user;
}
