#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// Values that the makers can change for groups of players.
class ChangeableConfig : public Singleton<ChangeableConfig> {
public:
    void FetchDataAsync(bool fetchImmediately) { Pending("ChangeableConfig::FetchDataAsync"); }

private:
    friend class Singleton<ChangeableConfig>;
};
