// Asks the server that the settings name, one request after the other, and what no button of the game leads
// to.

#include <fmt/format.h>
#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

#include <string>
#include <utility>
#include <vector>

#include "config/ConfigurationController.h"
#include "config/segmentation/ChangeableConfig.h"
#include "config/segmentation/ConfigHubManager.h"
#include "config/segmentation/PlayerPropertiesManager.h"
#include "config/segmentation/spare/ABTestManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "debug/panel/DebugPanel.h"
#include "engine/data/Json.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/profile.pb.h"
#include "social/friends/ShareModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "util/Utils.h"
#include "util/formats/Sha1.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;

std::vector<std::string> answers;
std::string refreshToken;  // Of the last login here. It lets its owner in, so nothing shows it.

void Say(std::string line) { answers.push_back(std::move(line)); }

template <class Answer>
Callback<ErrorCode, const std::string&, const Answer*> Refused(const char* what) {
    return [=](ErrorCode code, const std::string& reason, const Answer*) {
        Say(fmt::format("{}: {} {}", what, ErrorCode_Name(code), reason));
    };
}

// ---- An account of its own: whoever plays stays who he is ----

void GetProfile() {
    const auto answered = [](const SGetProfile& answer) {
        Say(fmt::format("GetProfile: {} letters", answer.profile().json().size()));
    };
    const auto failed = [](ErrorCode code, const std::string& reason, const SGetProfile* answer) {
        Refused<SGetProfile>("GetProfile")(code, reason, answer);
        if (code == PROFILE_NOT_EXISTS_ERROR) StorageManager::Instance().UploadProfile();
    };
    CGetProfile request;
    request.set_old_version(StorageManager::Instance().RemoteVersionACK());
    APIManager::Instance().Send<CGetProfile, SGetProfile>(request, answered, failed);
}

void Send(const CLogin& login) {
    const auto answered = [](const SLogin& answer) {
        refreshToken = answer.refresh_token();
        Say(fmt::format("Login: player {}", answer.player_id()));
        GetProfile();
    };
    APIManager::Instance().Send<CLogin, SLogin>(login, answered, Refused<SLogin>("Login"));
}

void Login() {
    CLogin login;
    login.set_device_id("hello");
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

// The server refuses it: nobody has this token.
void BindFacebook() {
    CBindFacebook request;
    request.set_facebook_token(std::string(216, 'A'));
    const auto answered = [](const SBindFacebook& answer) { Say("BindFacebook: " + answer.facebook_name()); };
    APIManager::Instance().Send<CBindFacebook, SBindFacebook>(request, answered,
                                                              Refused<SBindFacebook>("BindFacebook"));
}

// ---- What needs no server ----

void ShowStorage() {
    for (const auto& [island, coins] : StorageManager::Instance().GetStorage<StorageTovel>()->Coin)
        Say(fmt::format("coin {}: {}", island, coins->GetValue()));
    Say(StorageManager::Instance().ToJson());
}

void ShowPlayerId() {
    const std::string text = Utils::PlayerIdToString(123456);
    Say(fmt::format("{} {} {}", 123456, text, Utils::StringToPlayerId(text)));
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
    const std::string receipt =
        Json::Write(Receipt{Json::Write(Signed{Json::Write(Purchase{"token", "diamonds_1"})})});
    const auto read = Json::Read<Purchase>(Json::Read<Signed>(Json::Read<Receipt>(receipt).Payload).json);
    Say(fmt::format("{}: {} {}", receipt, read.purchaseToken, read.productId));
}

// ---- What only the makers ask for ----

void SyncProperties() {
    PlayerPropertiesManager::Instance().Sync(
        [](bool isSynced) { Say(isSynced ? "player properties: synced" : "player properties: no answer"); });
}

// Which of the hub's modules the questions below are about. One that it doesn't have stands for all.
int module = -1;
ConfigHubManager& Hub() { return ConfigHubManager::Instance(); }

std::string test = "first_evening";
void OnTests(const ABTestRequestFinishEvent& event) {
    if (event.success)
        Say(fmt::format("tests: {} is \"{}\"", test, ABTestManager::Instance().GetConfig(test)));
    else
        Say("tests: no answer");
}
void AskForTests() {
    static const bool listens = EventManager::Instance().Subscribe<ABTestRequestFinishEvent>(OnTests);
    if (listens) ABTestManager::Instance().Request();
}

void ReportEvent() {
    BIManager::Instance().SendDebugEvent({{"panel", "hello"}});
    Say("an event is on its way");
}

const std::pair<const char*, void (*)()> questions[] = {
    {"Login", Login},
    {"RefreshLogin", RefreshLogin},
    {"GetProfile", GetProfile},
    {"UpdateProfile", [] { StorageManager::Instance().UploadProfile(); }},
    {"FacebookTest", BindFacebook},
    {"StorageTest", ShowStorage},
    {"PlayerIdTest", ShowPlayerId},
    {"Receipt", ShowReceipt},
    {"Player properties", SyncProperties},
    {"Groups of trials", [] { Say(Hub().DebugGroupList()); }},
    {"Groups: ask the server", [] { Say(Hub().DebugCacheGetRemote()); }},
    {"Groups: what is stored", [] { Say(Hub().DebugCacheL1Get(module)); }},
    {"Groups: forget what is stored", [] { Say(Hub().DebugCacheL1Clear(module)); }},
    {"Groups: the pins", [] { Say(Hub().DebugCacheL2Get(module)); }},
    {"Groups: forget the pins", [] { Say(Hub().DebugCacheL2Clear(module)); }},
    {"Groups: all ever", [] { Say("groups: " + ChangeableConfig::Instance().GetGroupsAll()); }},
    {"Tests", AskForTests},
    {"Event", ReportEvent},
    {"Invitation", [] { ShareModel::Instance().SystemInvite(); }},
    {"Invitation by messenger", [] { ShareModel::Instance().MessagerInvite(); }},
    {"Share an achievement", [] { ShareModel::Instance().ShareAchievement("first_room"); }},
    {"Share a card", [] { ShareModel::Instance().ShareGalleryCard(1); }},
    {"Share a room", [] { ShareModel::Instance().ShareRestaurant(1); }},
};

const DebugPage page{"Network", [] {
                         ImGui::InputInt("Module", &module);
                         ImGui::InputText("Test", &test);
                         for (const auto& [name, ask] : questions)
                             if (ImGui::Button(name, {-1, 0})) DebugPanel::Do(ask);
                         for (const std::string& answer : answers) ImGui::TextWrapped("%s", answer.c_str());
                     }};

}  // namespace
