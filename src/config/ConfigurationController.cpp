#include "config/ConfigurationController.h"

#include "engine/data/Settings.h"

const ConfigurationController& ConfigurationController::Instance() {
    static const auto settings = Settings::Read<ConfigurationController>("Settings/ConfigurationController");
    return settings;
}

std::string ConfigurationController::ResServerURL() const {
    const std::string& address = Chosen(Res_Server_URL_Release, Res_Server_URL_Beta);
    return address.empty() || address.ends_with('/') ? address : address + '/';
}
