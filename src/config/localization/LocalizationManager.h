#pragma once

#include <string>
#include <string_view>

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// Finds the game's words in the player's language.
class LocalizationManager : public Manager<LocalizationManager> {
public:
    // The text of a key; "&key." may stand before it.
    std::string GetLocalizedString(const std::string& key) const {
        return Pending("LocalizationManager::GetLocalizedString", key);
    }
    // The same without an error line; false for a missing key.
    bool TryGetLocalizedString(std::string_view key, std::string& text) const {
        return Pending("LocalizationManager::TryGetLocalizedString", false);
    }
};
