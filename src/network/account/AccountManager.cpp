#include "network/account/AccountManager.h"

#include "engine/system/Pending.h"

namespace {

REGISTER_COMPONENT(AccountManager);

Routine AnswerNo(Callback<bool> callback) {
    co_await NextFrame();
    callback(false);
}

}  // namespace

void AccountManager::InitImmediately() {}
void AccountManager::Frame() {}

void AccountManager::Login(Callback<bool> callback, Callback<>) {
    Pending("AccountManager::Login");
    Start(AnswerNo(std::move(callback)));
}

void AccountManager::Clear() { Pending("AccountManager::Clear"); }
void AccountManager::OnTokenExpire() { Pending("AccountManager::OnTokenExpire"); }
void AccountManager::OnRefreshTokenExpire() { Pending("AccountManager::OnRefreshTokenExpire"); }
