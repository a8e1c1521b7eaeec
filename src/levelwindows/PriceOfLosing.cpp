#include "levelwindows/PriceOfLosing.h"

#include "config/localization/LocalizationManager.h"
#include "storage/resources/EnergyModel.h"
#include "tilegame/progression/LevelDataModel.h"

std::string PriceOfLosing() {
    const auto text = [](const char* key) {
        return LocalizationManager::Instance().GetLocalizedString(std::string("&key.") + key);
    };
    const auto& level = LevelDataModel::Instance();
    if (level.LevelActivityType == ActivityType::SummerBeach) return text("UI_beach_lose_text");
    if (level.LevelActivityType == ActivityType::Christmas2021) return text("UI_christmas_lose_text");
    const std::string energy = !level.HasPaidEnergy() ? ""
                               : EnergyModel::Instance().IsEnergyEmpty()
                                   ? text("UI_game_leave_last_energy_text")
                                   : text("UI_game_leave_energy_text");
    if (!level.CurLevelChest) return energy.empty() ? text("Train_tile_exit_txt") : energy;
    return text("UI_game_lose_chest_text") + (energy.empty() ? "" : " " + energy);
}
