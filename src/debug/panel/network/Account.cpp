// Accounts and progress. Whoever plays stays who he is, but for the e-mail and what is unbound.

#include <fmt/format.h>

#include <algorithm>
#include <any>
#include <functional>

#include "config/ConfigurationController.h"
#include "debug/panel/network/Questions.h"
#include "engine/data/Json.h"
#include "framework/RoutineManager.h"
#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "network/account/AppleLoginManager.h"
#include "protocol/ProtocolText.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/profile.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "util/Utils.h"
#include "util/formats/Sha1.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;

// Empty until a login is answered, replaced by each later answer, and kept in memory only:
// RefreshLogin needs a login in the same run.
std::string refreshToken;  // Of the last login here. It lets its owner in, so nothing shows it.

// Builds the handler for a failed request. It keeps the pointer and not the letters, so what must
// outlive the request, as a string literal does.
template <class Answer>
Callback<ErrorCode, const std::string&, const Answer*> Refused(const char* what) {
    return [=](ErrorCode code, const std::string& reason, const Answer*) {
        Questions::Say(fmt::format("{}: {} {}", what, ErrorCode_Name(code), reason));
    };
}

// Asked as the game does: the server only sends progress that this device doesn't know.
void GetProfile() {
    const auto answered = [](const SGetProfile& answer) {
        const std::size_t letters = answer.profile().json().size();
        // An answer without any JSON isn't an error: zero letters mean that there is nothing to
        // fetch.
        Questions::Say(letters ? fmt::format("GetProfile: {} letters", letters)
                               : "GetProfile: the server has nothing new");
    };
    // Besides telling the refusal, it mends one case: where the server has no profile yet, the
    // local progress is uploaded, so that a later question can find one.
    const auto failed = [](ErrorCode code, const std::string& reason, const SGetProfile* answer) {
        Refused<SGetProfile>("GetProfile")(code, reason, answer);
        if (code == PROFILE_NOT_EXISTS_ERROR) StorageManager::Instance().UploadProfile();
    };
    CGetProfile request;
    request.set_old_version(StorageManager::Instance().RemoteVersionACK());
    APIManager::Instance().Send<CGetProfile, SGetProfile>(request, answered, failed);
}

// Both kinds of login end here. The profile is asked for in the answer and not right after
// sending, because the player is signed in only by then.
void Send(const CLogin& login) {
    const auto answered = [](const SLogin& answer) {
        refreshToken = answer.refresh_token();
        Questions::Say(fmt::format("Login: player {}", answer.player_id()));
        GetProfile();
    };
    APIManager::Instance().Send<CLogin, SLogin>(login, answered, Refused<SLogin>("Login"));
}

void Login() {
    CLogin login;
    login.set_device_id("hello");
    // The checksum covers the device's id followed by the secret, so the id must be set before
    // this line; it is read back from the request so that both agree.
    login.set_checksum(
        Sha1::HashEx(login.device_id() + ConfigurationController::Instance().APIServerSecret()));
    login.set_platform(PLATFORM_FACEBOOK);
    Send(login);
}

void RefreshLogin() {
    CLogin login;
    login.set_refresh_token(refreshToken);
    login.set_platform(PLATFORM_FACEBOOK);
    Send(login);
}

// A routine, because the upload ends some frames later. It goes on when syncLock is down and reads
// the versions only then; equal numbers mean that the server has all local progress.
Routine TellUpload() {
    const auto& storage = StorageManager::Instance();
    co_await While([&storage] { return storage.syncLock; });
    Questions::Say(fmt::format("UpdateProfile: the server has version {} of {}", storage.RemoteVersionACK(),
                               storage.LocalVersion));
}
void UpdateProfile() {
    // The upload goes first: a routine started before it could find the lock still down and tell
    // the old versions.
    StorageManager::Instance().UploadProfile();
    RoutineManager::Instance().StartRoutine(TellUpload());
}

// The server refuses it: nobody has this token.
void BindFacebook() {
    CBindFacebook request;
    request.set_facebook_token(std::string(216, 'A'));
    // The answer's content isn't looked at; that it came through this handler is the whole result.
    const auto answered = [](const SBindFacebook&) { Questions::Say("BindFacebook: bound"); };
    APIManager::Instance().Send<CBindFacebook, SBindFacebook>(request, answered,
                                                              Refused<SBindFacebook>("BindFacebook"));
}

// ---- The player himself ----

Callback<bool> Done(const char* what) {
    return [=](bool isDone) { Questions::Say(fmt::format("{}: {}", what, isDone ? "done" : "refused")); };
}

// In the field: the address, a blank, and the password. Who is refused signs in again as who he was.
void LoginWithEmail() {
    const std::string& text = Questions::text;
    // The first blank splits the text: "mia my pw" has it at 3, which gives "mia" and, from 4 on,
    // "my pw", so a password may hold blanks. Without a blank, find returns npos; min turns that
    // into the size, and the second min keeps the start of the password within the text, where
    // substr would otherwise throw. The password is then empty.
    const std::size_t blank = std::min(text.find(' '), text.size());
    const auto answered = [](bool isDone) {
        Done("LoginWithEmail")(isDone);
        if (!isDone) AccountManager::Instance().Login(Done("Login as before"));
    };
    AccountManager::Instance().LoginWithEmailAndPassword(
        text.substr(0, blank), text.substr(std::min(blank + 1, text.size())), answered);
}

void ShowApple() {
    const auto& login = AppleLoginManager::Instance();
    Questions::Say(fmt::format("CanShowAppleLogin: {}", login.CanShowAppleLogin()));
}

// ---- What needs no server ----

void ShowStorage() {
    // Each kind of coin gets a line of its own, with the value taken out of its wrapper.
    for (const auto& [island, coins] : StorageManager::Instance().GetStorage<StorageTovel>()->Coin)
        Questions::Say(fmt::format("coin {}: {}", island, coins->GetValue()));
    // Show and not Say, so that the whole storage stays out of the log.
    Questions::Show(StorageManager::Instance().ToJson());
}

void ShowPlayerId() {
    // There and back again: the last number said should be the first one, 123456.
    const std::string text = Utils::PlayerIdToString(123456);
    Questions::Say(fmt::format("{} {} {}", 123456, text, Utils::StringToPlayerId(text)));
}

// A store's receipt: texts within texts.
struct Purchase {
    std::string purchaseToken, productId;
    FIELDS(Purchase, purchaseToken, productId)
};
struct Signed {
    std::string json;
    FIELDS(Signed, json)
};
struct Receipt {
    std::string Payload;
    FIELDS(Receipt, Payload)
};

void ShowReceipt() {
    // Written from the inside out: the purchase becomes a text in Signed, and that becomes a text
    // in Receipt. The quotes of the innermost text are thus escaped twice.
    const std::string receipt =
        Json::Write(Receipt{Json::Write(Signed{Json::Write(Purchase{"token", "diamonds_1"})})});
    // Read from the outside in, one Read for each layer. A single Read would stop at Payload,
    // which is a string and not an object.
    const auto read = Json::Read<Purchase>(Json::Read<Signed>(Json::Read<Receipt>(receipt).Payload).json);
    Questions::Say(fmt::format("{}: {} {}", receipt, read.purchaseToken, read.productId));
}

// Whoever calls doesn't know what the callback takes.
void CallUnknown(const std::any& callback) {
    CLogin login;
    login.set_device_id("hello");
    // Given a pointer, any_cast returns null for another type instead of throwing, so an unknown
    // callback is passed over. The type must match exactly: a bare lambda in the any wouldn't be
    // found.
    if (const auto* known = std::any_cast<std::function<void(const CLogin&)>>(&callback)) (*known)(login);
}
void TestDelegate() {
    // The lambda is wrapped in std::function first, since the any remembers precisely the type
    // that it was given.
    CallUnknown(
        std::function([](const CLogin& login) { Questions::Say(fmt::format("TestDelegate: {}", login)); }));
}

const Question questions[] = {
    {"Login", Login},
    {"RefreshLogin", RefreshLogin},
    {"GetProfile", GetProfile},
    {"UpdateProfile", UpdateProfile},
    {"FacebookTest", BindFacebook},
    {"LoginWithEmail", LoginWithEmail},
    {"UnbindFacebook", [] { AccountManager::Instance().LogoutWithFacebook(Done("UnbindFacebook")); }},
    {"UnbindApple", [] { AccountManager::Instance().LogoutWithApple(Done("UnbindApple")); }},
    {"CanShowAppleLogin", ShowApple},
    {"StorageTest", ShowStorage},
    {"PlayerIdTest", ShowPlayerId},
    {"Receipt", ShowReceipt},
    {"TestDelegate", TestDelegate},
};
// Its constructor enters the theme in the list that the page and the steps files read. It keeps a
// span and no copy, so the table has to live as long as the program.
const Questions account("Account", questions);

}  // namespace
