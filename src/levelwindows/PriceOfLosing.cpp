/*
 * Picks a group name and a translated sentence for what the player loses by leaving the level. The
 * first case that fits wins: the event's own price, the level's chest, treasures on the board,
 * then energy alone.
 */
#include "levelwindows/PriceOfLosing.h"

#include "activity/ActivitySubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "storage/resources/EnergyModel.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/LevelDataModel.h"

// The sentence that fits: no energy is lost, or some, or the last that he has.
static std::string WithEnergy(const char* none, const char* some, const char* last) {
    const char* words = EnergyModel::Instance().IsEnergyEmpty() ? last : some;
    // Comes second to overrule the line above: with energy empty but none paid for this level,
    // `last` gives way to `none`.
    if (!LevelDataModel::Instance().HasPaidEnergy()) words = none;
    return LocalizationManager::Instance().GetLocalizedString(words);
}

PriceOfLosing PriceOfLosing::Now() {
    const auto& level = LevelDataModel::Instance();
    const Activity* event = ActivitySubSystem::Instance().GetActivity(level.LevelActivityType);
    // An event that names no price falls through to the cases below, as does having no event.
    if (const auto price = event ? event->GetPriceOfLosing() : std::nullopt) return *price;
    const char* energy = level.HasPaidEnergy() ? "LoseEnergyGroup" : "UnLimitEnergyGroup";
    if (level.CurLevelChest)
        return {energy, WithEnergy("&key.UI_game_lose_chest_text", "&key.UI_game_lose_chest_energy_text",
                                   "&key.UI_game_lose_chest_last_energy_text")};
    const M3GameManager* board = M3GameManager::Instance();
    // Treasures have one group whether energy was paid or not; only the sentence differs.
    if (board && !board->GetAllTreasures().empty())
        return {"LoseTreasureGroup",
                WithEnergy("&key.UI_game_lose_treasure_text", "&key.UI_game_lose_treasure_energy_text",
                           "&key.UI_game_lose_treasure_last_energy_text")};
    return {energy, WithEnergy("&key.Train_tile_exit_txt", "&key.UI_game_leave_energy_text",
                               "&key.UI_game_leave_last_energy_text")};
}
