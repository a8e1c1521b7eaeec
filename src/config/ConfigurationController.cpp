#include "config/ConfigurationController.h"

#include "engine/data/Settings.h"
#include "engine/system/Program.h"

const ConfigurationController& ConfigurationController::Instance() {
    static const ConfigurationController settings = Read();
    return settings;
}

ConfigurationController ConfigurationController::Read() {
    const auto settings = Settings::Read<ConfigurationController>("Settings/ConfigurationController");
    settings.CheckAPIServer();
    return settings;
}

// Each request shows the server who the player is. On its way nobody else may read that.
void ConfigurationController::CheckAPIServer() const {
    const std::string& address = APIServerURL();
    if (address.empty()) return;
    const std::string ending = version == VersionStatus::RELEASE ? "_Release" : "_Beta";
    const bool isNear = address.starts_with("http://") && Program::IsOnThisMachine(address);
    if (!address.starts_with("https://") && !isNear)
        throw UsageError("API_Server_URL" + ending +
                         ": https is needed, except for a server on this machine");
    if (APIServerSecret().empty()) throw UsageError("API_Server_Secret" + ending + ": the server needs one");
}

std::string ConfigurationController::ResServerURL() const {
    const std::string& address = Chosen(Res_Server_URL_Release, Res_Server_URL_Beta);
    return address.empty() || address.ends_with('/') ? address : address + '/';
}
