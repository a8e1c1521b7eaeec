/*
 * Reads and writes one tag straight in the preferences, with no copy in memory.
 */
#pragma once

#include "engine/data/Preferences.h"
#include "framework/SubSystem.h"

// Keeps a stored flag for the home.
class PreloadSubSystem : public GlobalSystem<PreloadSubSystem>, public IInitable {
public:
    void Init() override {}
    void Release() override {}

    int ExceptTag() const { return int(Preferences::GetInt(key_)); }
    void SetExceptTag(int tag) { Preferences::SetInt(key_, tag); }

private:
    // Under another key, tags already stored would no longer be found.
    static constexpr const char* key_ = "PlayerPrefs_TimeLimit_ExceptTag";
};
