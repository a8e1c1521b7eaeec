/*
 * Starts the services one after the other, and passes on errors that the game has survived.
 * Initialize sets the listener for these before it calls Start, so that one caught during a start
 * already finds it. AfterConsent stands apart from both and holds a callback back until the player
 * has agreed.
 */
#include "plugins/SDK.h"

#include <exception>
#include <utility>

#include "engine/objects/CaughtErrors.h"
#include "engine/system/Http.h"
#include "framework/RoutineManager.h"
#include "network/BIManager.h"
#include "network/DeviceHelper.h"
#include "network/PrivacyModel.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/PluginsInfoManager.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"

namespace {

// Takes the callback by value, since the routine lives on after AfterConsent has returned.
Routine Agreed(Callback<> then) {
    co_await Until([] { return PrivacyModel::Instance().HasAgreed(); });
    then();
}

}  // namespace

void SDK::Initialize(bool) {
    // The flag is set before anything starts, so a second call does nothing, even one from inside
    // a start.
    if (std::exchange(m_Initialized_, true)) return;
    SetCaughtListener([this](const CaughtError& error) { LogMessageReceived(error); });
    Start(Services(), PluginsInfoManager::Instance().GetPluginConfig());
    Http::SetUserAgent(DeviceHelper::GetUserAgent());
}

void SDK::Start(const std::vector<Service>& services, const PluginConfigInfo& used) {
    for (const auto& [name, failure, start] : services) {
        if (!name.empty() && !used.Has(name)) continue;
        if (!start) {
            DebugUtil::LogWarning("{0} is named, but this program comes without it", name);
            continue;
        }
        try {
            start();
        } catch (const std::exception& error) {
            DebugUtil::LogError("{0}{1}", failure, error.what());
        }
    }
}

void SDK::AfterConsent(Callback<> then) { RoutineManager::Instance().StartRoutine(Agreed(std::move(then))); }

void SDK::LogMessageReceived(const CaughtError& error) {
    BIManager::ErrorEvent event;
    event.set_errno_(error.kind);
    event.set_errmsg(error.message);
    event.set_log_type("Exception");
    event.add_stacks(error.where);
    BIManager::Instance().SendErrorEvent(event);
    // May be null, as any service may be missing; BIManager has the error by then.
    if (firebasePlugin) firebasePlugin->RecordError(error.kind, error.message);
}
