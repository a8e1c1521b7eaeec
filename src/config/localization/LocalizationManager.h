#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// Finds the game's words in the player's language.
class LocalizationManager : public Manager<LocalizationManager> {
public:
    // The text of a key; "&key." may stand before it.
    std::string GetLocalizedString(const std::string& key) const {
        return Pending("LocalizationManager::GetLocalizedString", key);
    }
};
