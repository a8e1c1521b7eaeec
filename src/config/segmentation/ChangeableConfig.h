#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// Values that the makers can change for groups of players.
class ChangeableConfig : public Singleton<ChangeableConfig> {
public:
    void FetchDataAsync(bool fetchImmediately) { Pending("ChangeableConfig::FetchDataAsync"); }
    // What the makers have put in the place of this value, or the value itself.
    std::string AddChangeableConfig(const std::string& key, const std::string& value) {
        return Pending("ChangeableConfig::AddChangeableConfig", value);
    }
    // The groups that the player belongs to, and the one that the server has chosen for him: empty for none.
    std::string GetGroups() { return Pending("ChangeableConfig::GetGroups", ""); }
    void SetGroupId(const std::string& group) { Pending("ChangeableConfig::SetGroupId"); }

private:
    friend class Singleton<ChangeableConfig>;
};
