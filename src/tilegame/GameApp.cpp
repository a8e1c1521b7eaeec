#include "tilegame/GameApp.h"

#include "config/tables/MainDataConfigManager.h"
#include "storage/StorageDictionary.h"
#include "storage/StorageManager.h"
#include "storage/resources/UserDataModel.h"
#include "tilegame/progression/LevelDataModel.h"

namespace {

constexpr float updateInterval = 1.0f / 30;

}  // namespace

std::unique_ptr<GameApp> GameApp::Current;

void GameApp::Init() { LevelDataModel::Instance().Init(); }

// In 32-bit floats, like every time that is added up here: with doubles the modules would tick in other
// frames.
void GameApp::Update(float elapsed) {
    m_Elapsed_ += elapsed;
    if (m_Elapsed_ < updateInterval) return;
    m_ModuleManager_.Update(m_Elapsed_);
    m_Elapsed_ = 0;
}

void GameApp::InitStorage() {
    auto& bag = UserDataModel::Instance().Bag();
    for (const BoostDataJson& prop : MainDataConfigManager::Instance().GetAllBoosts())
        if (!bag.Contains(prop.id)) bag.Add(prop.id, prop.initAmount);
    StorageManager::Instance().SaveToLocal();
}
