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

private:
    friend class Singleton<ChangeableConfig>;
};
