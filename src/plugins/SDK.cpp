#include "plugins/SDK.h"

#include <exception>
#include <utility>

#include "config/ConfigurationController.h"
#include "engine/system/Http.h"
#include "network/DeviceHelper.h"
#include "plugins/DeepLinkPlugin.h"
#include "plugins/FacebookSDKPlugin.h"
#include "plugins/PluginsInfoManager.h"
#include "plugins/local/LocalSocialNetwork.h"
#include "util/DebugUtil.h"

SDK::SDK() = default;
SDK::~SDK() = default;

void SDK::Initialize(bool) {
    if (std::exchange(m_Initialized_, true)) return;
    Start(Services(), PluginsInfoManager::Instance().GetPluginConfig());
    Http::SetUserAgent(DeviceHelper::GetUserAgent());
}

// Their order: who counts errors comes first, and who sells or advertises needs those before him.
std::vector<SDK::Service> SDK::Services() {
    const auto facebook = [this] {
        socialNetwork = std::make_unique<LocalSocialNetwork>();
        auto plugin = std::make_unique<FacebookSDKPlugin>(*socialNetwork);
        plugin->Initialize();
        facebook_ = std::move(plugin);
        loginService = facebook_.get();
    };
    // Stands behind a service on this machine.
    const auto local = [](std::function<void()> start) {
        return ConfigurationController::Instance().LocalServices ? start : nullptr;
    };
    return {{"", "", [] { DeepLinkPlugin::Instance().Init(); }},
            {"FireBase", "Firebase初始化失败 原因：", {}},
            {"FaceBook", "Facebook初始化失败 原因：", local(facebook)},
            {"Adjust", "Adjust初始化失败 原因：", {}},
            {"MAX", "广告系统初始化失败 原因：", {}},
            {"AndroidPerformanceTuner", "Android Performance Tuner初始化失败 原因：", {}}};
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
