/*
 * Hands the addresses of both servers to Program before it touches APIManager and starts
 * BIManager, then logs whether a network is reachable.
 */
#include "network/NetworkSubSystem.h"

#include "config/ConfigurationController.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "util/DebugUtil.h"

void NetworkSubSystem::Init() {
    const auto& settings = ConfigurationController::Instance();
    Program::SetServers({settings.APIServerURL(), settings.ResServerURL()});
    APIManager::Instance();
    BIManager::Instance().Start();
    DebugUtil::Log("use network : {0}", UseNetwork() ? "True" : "False");
}
