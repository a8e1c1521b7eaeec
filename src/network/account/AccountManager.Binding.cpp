#include "network/account/AccountManager.h"
#include "engine/system/Pending.h"
#include "network/account/AppleLoginManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"

Ref<StorageCommon> AccountManager::Common() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

bool AccountManager::HasBindFacebook() const { return !GetFacebookId().empty(); }
bool AccountManager::HasBindEmail() const { return Common() && !Common()->Email->empty(); }
std::string AccountManager::GetFacebookId() const { return Common() ? Common()->FacebookId.Get() : ""; }

bool AccountManager::HasBindApple() const {
    return AppleLoginManager::Instance().IsCurrentPlatformSupported() && Common() &&
           !Common()->AppleAccountId->empty();
}

void AccountManager::BindFacebook(Callback<bool> callback, Callback<> cancelled) {
    Pending("AccountManager::BindFacebook");
    Login(std::move(callback), std::move(cancelled));
}

void AccountManager::BindApple(Callback<bool> callback, Callback<> cancelled) {
    Pending("AccountManager::BindApple");
    Login(std::move(callback), std::move(cancelled));
}

void AccountManager::LogoutWithFacebook(Callback<bool> callback) { BindFacebook(std::move(callback)); }
void AccountManager::LogoutWithApple(Callback<bool> callback) { BindApple(std::move(callback)); }
