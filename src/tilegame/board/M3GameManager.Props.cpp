// What helps a player: hints, and the props that work at once.

#include "tilegame/board/M3GameManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/ResourceId.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/progression/LevelDataModel.h"

// ---- Hints ----

// A player who does nothing for a while is shown what he could tap, or else which prop would help.
void M3GameManager::UpdateHint(float deltaTime) {
    m_HintTime_ += deltaTime;
    if (m_HintTime_ < MainDataConfigManager::Instance().GlobalConfig().InGameHint1Time) return;
    ResetHintTime();
    const std::vector<M3Item*> tiles = board_.TilesToHint();
    for (const M3Item* tile : tiles) ViewOf(*tile).Sway();
    if (tiles.empty()) HintProp();
}

void M3GameManager::HintProp() {
    UIGameMainController* display = UIGameMainController::Instance();
    if (!display) return;
    const int free = M3GameCollectionBanner::Seats - int(board_.Banner().Items().size());
    const auto prop = free > 3 ? ResourceId::RESOURCE_ITEM_REFRESH_ID : ResourceId::RESOURCE_ITEM_MATCH_ID;
    display->HintItem(int(prop));
}

// ---- Props ----

// One tile goes back as a prop, several of them as the beginning of a revive.
void M3GameManager::OnBackStep(const BaseEvent& event) {
    const int tiles = dynamic_cast<const EventData&>(event).Integer;
    if (tiles != 1) return BeginRevive(tiles);
    if (isPlaying_) board_.Banner().BackLast();
}

void M3GameManager::OnAutoMatch(const BaseEvent&) {
    if (!isPlaying_) return;
    StartCountDown = true;
    ResetHintTime();
    board_.AutoMatch(LevelDataModel::Instance().Random);
}

// ---- Which props the player knows ----

static StorageDictionary<int, int>& Unlocked() {
    return StorageManager::Instance().GetStorage<StorageM3Game>()->BoostUnlockState;
}

BoostUnlockState M3GameManager::GetBoostUnlockState(int id) {
    if (!Unlocked().Contains(id)) return BoostUnlockState::Locking;
    return Unlocked().Get(id) == 0 ? BoostUnlockState::NotPresented : BoostUnlockState::UnLocked;
}

void M3GameManager::UnlockBoost(int id) { Unlocked().Set(id, 0); }

void M3GameManager::PresentBoostUnlock(int id) { Unlocked().Set(id, 1); }
