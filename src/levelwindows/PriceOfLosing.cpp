#include "levelwindows/PriceOfLosing.h"

#include "config/localization/LocalizationManager.h"
#include "storage/resources/EnergyModel.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/LevelDataModel.h"

Loss WorstLoss() {
    const auto& level = LevelDataModel::Instance();
    if (level.LevelActivityType == ActivityType::SummerBeach) return Loss::Shells;
    if (level.LevelActivityType == ActivityType::Christmas2021) return Loss::Bell;
    if (level.CurLevelChest) return Loss::Chest;
    const M3GameManager* board = M3GameManager::Instance();
    if (board && !board->GetAllTreasures().empty()) return Loss::Treasure;
    return level.HasPaidEnergy() ? Loss::Energy : Loss::Nothing;
}

// The sentence that fits: no energy is lost, or some, or the last that he has.
static const char* WithEnergy(const char* none, const char* some, const char* last) {
    if (!LevelDataModel::Instance().HasPaidEnergy()) return none;
    return EnergyModel::Instance().IsEnergyEmpty() ? last : some;
}

static const char* Words() {
    switch (WorstLoss()) {
        case Loss::Shells:
            return "&key.UI_beach_lose_text";
        case Loss::Bell:
            return "&key.UI_christmas_lose_text";
        case Loss::Chest:
            return WithEnergy("&key.UI_game_lose_chest_text", "&key.UI_game_lose_chest_energy_text",
                              "&key.UI_game_lose_chest_last_energy_text");
        case Loss::Treasure:
            return WithEnergy("&key.UI_game_lose_treasure_text", "&key.UI_game_lose_treasure_energy_text",
                              "&key.UI_game_lose_treasure_last_energy_text");
        default:
            return WithEnergy("&key.Train_tile_exit_txt", "&key.UI_game_leave_energy_text",
                              "&key.UI_game_leave_last_energy_text");
    }
}

std::string PriceOfLosing() { return LocalizationManager::Instance().GetLocalizedString(Words()); }
