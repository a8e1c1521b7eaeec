// The server's copy of the table "addata". It takes the table's place at the start, and a fresh one follows
// when the server answers.

#include <filesystem>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "config/ConfigurationController.h"
#include "engine/data/FileReader.h"
#include "engine/data/FileWriter.h"
#include "engine/system/Program.h"
#include "network/APIManager.h"
#include "protocol/others.pb.h"
#include "util/DebugUtil.h"

using QuorraKit::Network::API::Protocol::CGetConfig;
using QuorraKit::Network::API::Protocol::SGetConfig;

// Puts the ad table that was last saved on disk in force first and then asks the server for a
// newer one, so the game has a table to work with while the request is under way. The saved text
// and the server's answer both go through TakeConfig, so either is parsed and acted on in the same
// way. An answer is put to use before it is written to disk, where it waits for the next start.
static std::filesystem::path Copy() { return Program::Started().data / "refreshed_ad.txt"; }

void AdSubSystem::LoadLocalRefreshedAdConfig() {
    if (!ConfigurationController::Instance().HasAPIServer()) return;
    // When there is no saved copy to read, this step is passed over and the request still goes
    // out.
    if (const auto copy = FileReader::Read(Copy())) TakeConfig(*copy);
    RequestConfigRefresh();
}

void AdSubSystem::TakeConfig(const std::string& text) {
    // DoControl runs only when the manager has taken the text; after a refusal it isn't called.
    if (AdDataConfigManager::Instance().InitConfigsByText(text)) DoControl();
}

static void SaveRefreshedAdConfig(const std::string& text) {
    // An empty text must not replace the copy that the next start will read.
    if (text.empty()) return;
    // The answer is already in use by now, so a file error is logged here and doesn't reach the
    // network callback.
    try {
        FileWriter::Replace(Copy(), text + "\n");
        DebugUtil::Log("write freshed adconfig");
    } catch (const std::filesystem::filesystem_error& error) {
        DebugUtil::LogError("refreshed_ad.txt: {0}", error.what());
    }
}

void AdSubSystem::RequestConfigRefresh() {
    CGetConfig request;
    request.set_route("ad/data");
    const auto answered = [this](const SGetConfig& answer) {
        if (!answer.has_config()) return DebugUtil::Log("Get null dataconfig");
        DebugUtil::Log("Get ad data refresh from server");
        TakeConfig(answer.config().json());
        SaveRefreshedAdConfig(answer.config().json());
    };
    const auto failed = [](auto, const std::string& reason, const SGetConfig*) {
        DebugUtil::LogWarning("Get ad data fetch error. err = {0}", reason);
    };
    APIManager::Instance().Send<CGetConfig, SGetConfig>(request, Bound(this, answered), failed);
}
