#pragma once

#include <string>
#include <vector>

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
    // What advertisements have to earn with a player in a day, in dollars: the most first.
    struct TaichiAC25Config {
        std::vector<float> thresholds{0.97f, 0.64f, 0.46f, 0.35f, 0.26f};
    };
    TaichiAC25Config GetTaichiAC25Config() const { return {}; }
    void SetGroupId(const std::string& group) { Pending("ChangeableConfig::SetGroupId"); }

private:
    friend class Singleton<ChangeableConfig>;
};
