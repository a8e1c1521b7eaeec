#include "ads/AdSubSystem.h"

#include <algorithm>
#include <utility>

#include "ads/AdLogicManager.h"
#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "engine/time/Clock.h"
#include "engine/ui/Touch.h"
#include "plugins/SDK.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/settings/SetModel.h"
#include "util/CommonUtils.h"

bool AdSubSystem::HasAds() { return SDK::Instance().m_AdsManager; }

void AdSubSystem::Init() {
    if (std::exchange(isInited_, true)) return;
    EventDispatcher::Instance().AddEventListener("IAP_ITEM_GET_PAID",
                                                 Bound(this, &AdSubSystem::OnIAPItemPaid));
    RefreshLoginTime();
    InitUserGroup();
    if (HasAds()) RegisterChecks();
}

// For advertising a day begins with the first start on it, however long the program then runs.
void AdSubSystem::RefreshLoginTime() {
    auto& began = StorageManager::Instance().GetStorage<StorageMain>()->AdData.LoginTime;
    if (CommonUtils::IsToday(began)) return;
    began = CommonUtils::GetCurTime();
    dayBegan_ = Clock::RealTime();
}

// ---- The one that plays ----

void AdSubSystem::BeginAd(int kind) {
    playingAd_ = kind;
    adBegan_ = Clock::RealTime();
    Velmora::AudioManager::Instance().SetMusicClose(true);
}

void AdSubSystem::EndAd() {
    playingAd_ = 0;
    Velmora::AudioManager::Instance().SetMusicClose(SetModel::Instance().MusicClose());
}

// A finger reaches the game, so nothing covers it. An advertisement may need a moment to appear; after that,
// one that hasn't told its end is over.
void AdSubSystem::Update(float) {
    if (playingAd_ == 0) return;
    const double patience = playingAd_ == 1 ? 3 : 1;
    const auto& fingers = Touch::Fingers();
    if (Clock::RealTime() - adBegan_ >= patience &&
        std::ranges::find(fingers, Finger::Phase::Down, &Finger::phase) != fingers.end())
        AdLogicManager::Instance().EndUnseen();
}

bool AdSubSystem::UseOldHomeData() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    return saved && saved->UseOldHomeData == 1;
}

bool AdSubSystem::NeedRefreshUseOldHomeData() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    return saved && saved->UseOldHomeData == 0;
}

void AdSubSystem::RefreshUseOldHomeData() {
    if (NeedRefreshUseOldHomeData()) StorageManager::Instance().GetStorage<StorageMain>()->UseOldHomeData = 2;
}

// ---- For reports ----

std::string AdSubSystem::ReportedLevel() {
    return std::to_string(SceneFsm::IsInLevel() ? LevelDataModel::Instance().CurrLevelID() : 0);
}
