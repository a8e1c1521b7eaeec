#include "storage/StorageManager.h"
#include "engine/system/Pending.h"

namespace {

Routine AnswerSoon(Callback<bool> callback) {
    co_await NextFrame();
    callback(false);
}

}  // namespace

void StorageManager::UploadProfile() { Pending("StorageManager::UploadProfile"); }

void StorageManager::GetOrCreateProfile(Callback<bool> callback) {
    Pending("StorageManager::GetOrCreateProfile");
    Start(AnswerSoon(std::move(callback)));
}

void StorageManager::CreateProfile(Callback<bool> callback) {
    Pending("StorageManager::CreateProfile");
    Start(AnswerSoon(std::move(callback)));
}

void StorageManager::OnServerProfileConfict(const Profile&, Callback<bool> callback) {
    Pending("StorageManager::OnServerProfileConfict");
    Start(AnswerSoon(std::move(callback)));
}

void StorageManager::ResolveProfileConfict(const Profile&, bool) {
    Pending("StorageManager::ResolveProfileConfict");
}

void StorageManager::ResolveProfileConfictWithServer() {
    Pending("StorageManager::ResolveProfileConfictWithServer");
}
