/*
 * Changes permissions, refreshes the player's name and mail, and signs him out. Requests return at
 * once; their results arrive in OnPermissionChange and OnRefresh, which check for a cancel first,
 * then for an error, and tell the outcome through an event of the loginDispatcher. They share
 * m_UserInfo_, which is empty while no user is known.
 */
#include "plugins/FacebookSDKPlugin.h"

#include <exception>

#include "engine/data/Json.h"
#include "plugins/SDK.h"

namespace {

// What the network knows of whoever has signed in.
struct Person {
    std::string name, email;
    FIELDS(Person, name, email)
};

}  // namespace

std::string FacebookSDKPlugin::GetAccessToken() const {
    const auto token = network_.CurrentToken();
    return token ? token->text : "";
}

int FacebookSDKPlugin::GetUserLoginStatus() {
    return m_UserInfo_ ? m_UserInfo_->status : Constants::kLoginStatusUnknown;
}

void FacebookSDKPlugin::ChangePermission(const std::vector<int>& allPermission) {
    network_.LogIn(NamesOf(allPermission), Bound(this, &FacebookSDKPlugin::OnPermissionChange));
}

void FacebookSDKPlugin::OnPermissionChange(const Result& result) {
    auto& event = SDK::Instance().loginDispatcher.onChangePermissionOver;
    if (result.isCancelled) return Tell(event, Cancelled("user canceled"));
    if (!result.error.empty()) return Tell(event, Failed(result.error));
    // The user is taken over before the event goes out, so that its listeners find the new one.
    if (const auto token = network_.CurrentToken()) TakeUser(*token);
    Tell(event);
}

void FacebookSDKPlugin::RefreshUserInfo() {
    network_.Graph("/me?fields=name,id,email,picture", Bound(this, &FacebookSDKPlugin::OnRefresh));
}

void FacebookSDKPlugin::OnRefresh(const Result& result) {
    auto& event = SDK::Instance().loginDispatcher.onRefreshUserInfoOver;
    if (result.isCancelled) return Tell(event, Cancelled("canceled"));
    if (!result.error.empty()) return Tell(event, Failed(result.error));
    // There is nothing to write into without a user. This also happens when Logout comes while the
    // request is still under way.
    if (!m_UserInfo_) return Tell(event, {.err = Constants::kErrorNotLogin, .errmsg = "should login first"});
    try {
        // Everything is read before anything is assigned, so an unreadable answer leaves the old
        // name and mail in place.
        const auto person = Json::Read<Person>(result.text);
        m_UserInfo_->userName = person.name;
        m_UserInfo_->email = person.email;
    } catch (const std::exception& error) {
        return Tell(event, Failed(error.what()));
    }
    Tell(event);
}

void FacebookSDKPlugin::Logout() {
    network_.LogOut();
    // Emptied before the event, so that a listener who asks for the login status gets
    // kLoginStatusUnknown.
    m_UserInfo_.reset();
    Tell(SDK::Instance().loginDispatcher.onLogoutOver);
}

void FacebookSDKPlugin::LogPurchaseEvent(double price, const std::string& currency,
                                         const std::string& productId) {
    // A purchase before the network is ready is dropped, not kept for later.
    if (network_.IsInitialized()) network_.LogPurchase(price, currency, {{"product_id", productId}});
}
