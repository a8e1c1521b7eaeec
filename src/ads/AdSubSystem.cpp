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

void AdSubSystem::RefreshUseOldHomeData() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    if (saved && saved->UseOldHomeData == 0) saved->UseOldHomeData = 2;
}
