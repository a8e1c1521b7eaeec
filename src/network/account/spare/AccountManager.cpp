/*
 * Passes an email sign-in on to Login, and separates the account from Facebook or Apple. Unbind
 * works in three steps, each begun by the success of the one before: the server drops the binding,
 * the service signs out, and the stored id is cleared. The callback hears true only after the last
 * of them.
 */
#include "network/account/AccountManager.h"

#include <utility>

#include "network/APIManager.h"
#include "network/DeviceHelper.h"
#include "network/account/AppleLoginManager.h"
#include "network/account/FacebookManager.h"
#include "protocol/ProtocolText.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

// Unbind reads these names from its Kind, so another service needs a struct with the same five
// members.
struct Facebook {
    using Service = FacebookManager;
    using UnbindRequest = CUnbindFacebook;
    using UnbindAnswer = SUnbindFacebook;
    static constexpr const char* name = "facebook";
    static auto& Id(StorageCommon& common) { return common.FacebookId; }
};

struct Apple {
    using Service = AppleLoginManager;
    using UnbindRequest = CUnbindApple;
    using UnbindAnswer = SUnbindApple;
    static constexpr const char* name = "apple";
    static auto& Id(StorageCommon& common) { return common.AppleAccountId; }
};

}  // namespace

void AccountManager::LoginWithEmailAndPassword(const std::string& email, const std::string& password,
                                               Callback<bool> callback) {
    CLogin request;
    request.set_email(email);
    request.set_password(password);
    Login(std::move(request), std::move(callback));
}

template <class Kind>
void AccountManager::Unbind(Callback<bool> callback) {
    // A failed sign-out keeps the stored id and answers false, though the server has already
    // dropped the binding by then.
    const auto signedOut = [=](const std::string&, const std::optional<UserInfo>&, const SDKError& error) {
        if (!error.err) Kind::Id(*Common()) = "";
        callback(!error.err);
    };
    // The service signs out only once the server has agreed, so a refused request leaves the
    // player signed in there.
    const auto unbound = [=, this](const typename Kind::UnbindAnswer&) {
        Kind::Service::Instance().LogOut(Bound(this, signedOut));
    };
    const auto failed = [=](ErrorCode code, const std::string& reason, const typename Kind::UnbindAnswer*) {
        DebugUtil::LogWarning("unbind {0} failure errno {1} errmsg {2}", Kind::name, ValueText(code), reason);
        callback(false);
    };
    typename Kind::UnbindRequest request;
    request.set_device_id(DeviceHelper::GetDeviceId());
    APIManager::Instance().Send<typename Kind::UnbindRequest, typename Kind::UnbindAnswer>(
        request, Bound(this, unbound), Bound(this, failed));
}

void AccountManager::LogoutWithFacebook(Callback<bool> callback) { Unbind<Facebook>(callback); }

void AccountManager::LogoutWithApple(Callback<bool> callback) {
    // Elsewhere the answer is false at once, and no request is sent.
    if (AppleLoginManager::Instance().IsCurrentPlatformSupported())
        Unbind<Apple>(callback);
    else
        callback(false);
}
