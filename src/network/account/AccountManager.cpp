#include "network/account/AccountManager.h"

#include <exception>
#include <limits>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/NumberIn.h"
#include "engine/data/Preferences.h"
#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "network/DeviceHelper.h"
#include "network/account/FacebookManager.h"
#include "protocol/account.pb.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

REGISTER_COMPONENT(AccountManager);

constexpr const char* tokenKey = "token";
constexpr const char* refreshTokenKey = "refreshToken";
constexpr const char* expiryKey = "tokenExpire";

constexpr float secondsBetweenLogins = 30;
constexpr float secondsBetweenDays = 20;  // From one look at the calendar to the next.

// What is damaged, or was written with another key, counts as none: the player logs in anew.
std::string ReadToken(const char* key) {
    try {
        return Utils::ReadFromLocal(key, "");
    } catch (const std::exception&) {
        DebugUtil::LogWarning("{0}: can't be read", key);
        return {};
    }
}

void KeepToken(const char* key, const std::string& token) {
    if (token.empty())
        Preferences::Delete(key);
    else
        Utils::SaveToLocal(key, token);
}

// Without one, the token is good until the server says otherwise.
std::uint64_t ReadExpiry() {
    return NumberIn<std::uint64_t>(Preferences::GetText(expiryKey))
        .value_or(std::numeric_limits<std::uint64_t>::max());
}

}  // namespace

AccountManager::AccountManager() = default;
AccountManager::~AccountManager() = default;

Ref<StorageCommon> AccountManager::Common() { return StorageManager::Instance().GetStorage<StorageCommon>(); }

// ---- Tokens ----

void AccountManager::InitImmediately() {
    token = ReadToken(tokenKey);
    refreshToken_ = ReadToken(refreshTokenKey);
    if (!token.empty() && DeviceHelper::CurrentTimeMillis() < ReadExpiry())
        loginStatus = LoginStatus::LOGIN;
    else if (!refreshToken_.empty())
        loginStatus = LoginStatus::TOKEN_EXPIRED;
}

void AccountManager::TakeTokens(const SLogin& answer) {
    KeepToken(tokenKey, token = answer.token());
    KeepToken(refreshTokenKey, refreshToken_ = answer.refresh_token());
    Preferences::SetText(expiryKey, std::to_string(DeviceHelper::CurrentTimeMillis() + answer.expire()));
}

void AccountManager::DropToken() {
    token.clear();
    Preferences::Delete(tokenKey);
    Preferences::Delete(expiryKey);
}

std::uint64_t AccountManager::Player() {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    return saved ? saved->PlayerId.Get() : 0;
}

void AccountManager::Clear() {
    DropToken();
    refreshToken_.clear();
    Preferences::Delete(refreshTokenKey);
    loginStatus = LoginStatus::LOGOUT;
    ++attempt_;
}

void AccountManager::OnTokenExpire() {
    DropToken();
    if (HasLogin()) loginStatus = refreshToken_.empty() ? LoginStatus::LOGOUT : LoginStatus::TOKEN_EXPIRED;
}

// Two devices that log themselves in again would take the account from each other for ever. So the next login
// is the player's tap.
void AccountManager::OnRefreshTokenExpire() {
    Clear();
    loginCalled_ = false;
    EventManager::Instance().Trigger<AccountLoginOtherDeviceEvent>().Trigger();
    BIManager::Instance().SendCommonGameEvent(
        BiEventCommon::COMMON_GAME_EVENT_TYPE_ACCOUNT_LOGIN_OTHER_DEVICE, {});
}

// ---- While the game runs ----

// Another device may have taken the account over. That should show while the game loads.
void AccountManager::Started() {
    if (!HasLogin()) return;
    isGreeting_ = true;
    APIManager::Instance().HeartBeat(Bound(this, [this] { isGreeting_ = false; }));
}

void AccountManager::Frame() {
    LoginAgain();
    if (loginStatus == LoginStatus::TOKEN_EXPIRED)
        Relogin([](bool isDone) { DebugUtil::Log("relogin result = {0}", isDone); });
    refreshActiveTimer_ += Clock::FrameTime();
    if (refreshActiveTimer_ <= secondsBetweenDays) return;
    refreshActiveTimer_ = 0;
    RefreshActiveDays();
}

// The player may be in the middle of a level: nobody asks him to sign in here.
void AccountManager::LoginAgain() {
    if (!loginCalled_ || loginStatus != LoginStatus::LOGOUT) return;
    autoLoginTimer_ += Clock::FrameTime();
    if (autoLoginTimer_ <= secondsBetweenLogins || !APIManager::Instance().CanReachServer()) return;
    autoLoginTimer_ = 0;
    const bool mustSignIn =
        refreshToken_.empty() && HasBindFacebook() && !FacebookManager::Instance().IsLoggedIn();
    if (!mustSignIn) Login([](bool isDone) { DebugUtil::Log("AutoLogin result = {0}", isDone); });
}

void AccountManager::RefreshActiveDays() {
    const auto common = Common();
    if (!common) return;
    constexpr std::uint64_t day = 24 * 60 * 60;
    StorageActiveData& active = common->ActiveData;
    const std::uint64_t now = DeviceHelper::CurrentTimeMillis() / 1000;
    const std::uint64_t today = now / day, last = active.LastActiveTime / day;
    if (today == last) return;  // A later one was written by a clock that was wrong.
    active.TotalActiveDays += 1;
    active.ContinuousActiveDays = today == last + 1 ? active.ContinuousActiveDays + 1 : 1;
    active.LastActiveTime = now;
}
