#include "ads/AdSubSystem.h"

#include "framework/RoutineManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"

static Routine AnswerNo(Callback<bool> callback) {
    co_await NextFrame();
    callback(false);
}

void AdSubSystem::PlayInterstital(const std::string&, Callback<bool> callback) {
    Pending("AdSubSystem::PlayInterstital");
    RoutineManager::Instance().StartRoutine(AnswerNo(std::move(callback)));
}

void AdSubSystem::PlayRV(const std::string&, Callback<bool> callback, bool) {
    Pending("AdSubSystem::PlayRV");
    RoutineManager::Instance().StartRoutine(AnswerNo(std::move(callback)));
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

void AdSubSystem::InitUserGroup() {
    constexpr int justCome = 101;
    auto& saved = StorageManager::Instance().GetStorage<StorageMain>()->AdData;
    if (saved.UserGroup < 1) saved.UserGroup = justCome;
}
