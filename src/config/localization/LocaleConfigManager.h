#pragma once

#include <string>
#include <vector>

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// Keeps the tables of words. Those that the loading screen needs come with the program and are read first.
class LocaleConfigManager : public Manager<LocaleConfigManager> {
public:
    void InitConfigs() { Pending("LocaleConfigManager::InitConfigs"); }
    // Reads the words of the loading screen, once.
    void LoadBakLocale();
    const std::vector<std::string>& LoadingTips() const { return tips_; }

private:
    std::vector<std::string> tips_;
};
