// Levels against the clock, and what quick triples are worth in them.

#include <algorithm>

#include "core/audio/SoundSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/tables/HomeDataConfigManager.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/DebugSwitches.h"

static bool IsTimed() { return LevelDataModel::Instance().CurLevelType() == LevelType::FastCrash; }

void M3GameManager::InitFastCrashConfig() {
    StartCountDown = false;
    FastCrashAddedTime_ = 0;
    m_CurCombo_ = 0;
    m_NextComboTime_ = 0;
    ReadTip1Time();
}

// The seconds that the level has of its own.
static int MatchTime() {
    if (DebugSwitches::sDebugTime > 0) return DebugSwitches::sDebugTime;
    const HomeTileLevelConfig* level = LevelDataModel::Instance().CurrLevel();
    return level ? level->matchTime : 0;
}

int M3GameManager::FastCrashLeftTime() const {
    const int total = MatchTime() + FastCrashAddedTime_;
    const int played = int(LevelDataModel::Instance().CurLevelRunTime());
    return StartCountDown ? std::max(total - played, 0) : total;
}

void M3GameManager::AddFastCrashTime(int seconds) {
    FastCrashAddedTime_ += seconds;
    ReadTip1Time();
}

void M3GameManager::ReadTip1Time() {
    FastCrashTip1Time.clear();
    if (!IsTimed()) return;
    const int time = LevelDataModel::Instance().CurrLevel()->matchTime;
    for (const int mark : M3ConfigManager::Instance().GlobalData().TimeTips())
        if (mark < time) FastCrashTip1Time.push_back(mark);
    std::ranges::sort(FastCrashTip1Time, std::greater());
}

// ---- When three begin to vanish ----

// For so long after the last one the same sound isn't heard again.
static constexpr float SoundPause = 0.5f;

static void ShowMergeEffect(Vec2 place, const std::string& effect, const std::string& sound) {
    if (auto* display = UIGameMainController::Instance()) display->ShowMergeEffect(place, effect);
    SoundSubSystem::Instance().PlaySound(sound, SoundPause);
}

void M3GameManager::OnItemBeginCrash(const BaseEvent& event) {
    const auto* triple = TilesOf<M3Triple>(event);
    if (!triple) return;
    const Vec2 place = m_GameCamera->ToScreen(ViewOf(*(*triple)[1]).Owner().Position());
    if (IsTimed() && triple->back()->canCombo) return ShowCombo(place);

    // Elsewhere the player has chosen what it looks like.
    const int chosen = InventorySubSystem::Instance().CurTileCrashEffectID();
    const auto* effect = chosen > 0 ? HomeDataConfigManager::Instance().GetTileEffectData(chosen) : nullptr;
    if (effect) ShowMergeEffect(place, TileEffectDataJson::FullEffectPath(effect->res), "sfx_combo_1");
}

// Triples that follow each other quickly are counted, and each step looks and sounds like more.
void M3GameManager::ShowCombo(Vec2 place) {
    const float now = LevelDataModel::Instance().CurLevelRunTime();
    const bool goesOn = m_CurCombo_ > 0 && now <= m_NextComboTime_;
    m_CurCombo_ = goesOn ? m_CurCombo_ + 1 : 1;
    const FastCrashComboRes* combo = M3ConfigManager::Instance().GetComboRes(m_CurCombo_);
    if (!combo) return;
    m_NextComboTime_ = now + float(combo->cd_time);

    auto* display = UIGameMainController::Instance();
    if (display && goesOn) display->ShowComboEffect(place, combo->res_path, combo->use_tile_pos);
    ShowMergeEffect(place, combo->merge_effect, combo->sound_fp);
}
