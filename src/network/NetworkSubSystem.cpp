#include "network/NetworkSubSystem.h"

#include "config/ConfigurationController.h"

void NetworkSubSystem::Init() {
    const auto& settings = ConfigurationController::Instance();
    Program::SetServers({settings.APIServerURL(), settings.ResServerURL()});
}
