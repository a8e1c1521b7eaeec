#include "ads/AdSubSystem.h"

#include "framework/RoutineManager.h"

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
