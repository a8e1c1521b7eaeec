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

// Each request shows the game's server who the player is, and from the resource server come tables and words.
// On their way nobody else may read the one or change the other.
void ConfigurationController::CheckAPIServer() const {
    const std::string ending = version == VersionStatus::RELEASE ? "_Release" : "_Beta";
    const auto check = [&](const std::string& name, const std::string& address) {
        const bool isNear = address.starts_with("http://") && Program::IsOnThisMachine(address);
        if (!address.empty() && !address.starts_with("https://") && !isNear)
            throw UsageError(name + ending + ": https is needed, except for a server on this machine");
    };
    check("API_Server_URL", APIServerURL());
    check("Res_Server_URL", ResServerURL());
    if (HasAPIServer() && APIServerSecret().empty())
        throw UsageError("API_Server_Secret" + ending + ": the server needs one");
}

std::string ConfigurationController::ResServerURL() const {
    const std::string& address = Chosen(Res_Server_URL_Release, Res_Server_URL_Beta);
    return address.empty() || address.ends_with('/') ? address : address + '/';
}
