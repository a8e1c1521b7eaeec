/*
 * Lists the outside services with a name, a message for failure and a function that starts them.
 * Services itself starts none: plugins are made only when a function from the list is run. The
 * objects belong to the SDK as members, and an implementation on this machine is made before the
 * plugin that works through it. Pointers for the rest of the game, such as firebasePlugin and
 * loginService, are set after Initialize has returned, so they don't point to a half-started
 * plugin.
 */
#include "plugins/SDK.h"
#include "config/ConfigurationController.h"
#include "engine/objects/CaughtErrors.h"
#include "engine/system/Program.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/DeepLinkPlugin.h"
#include "plugins/FacebookSDKPlugin.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/PluginsInfoManager.h"
#include "plugins/ads/AdConfig.h"
#include "plugins/ads/AdsManager.h"
#include "plugins/ads/MaxPlugin.h"
#include "plugins/spare/GroupProviders.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/iap/IAPManager.h"
#include "standins/LocalAnalytics.h"
#include "standins/LocalAttribution.h"
#include "standins/LocalMax.h"
#include "standins/LocalSocialNetwork.h"
#include "standins/LocalStore.h"
#include "standins/ServicesFile.h"
#include "util/DebugUtil.h"

// Who starts the services knows them all.

SDK::SDK() : logService(std::make_unique<GroupLogProvider>()) {}
// Runs before the members go, so the listener is gone before anything it may use.
SDK::~SDK() { SetCaughtListener({}); }

// In their order: the one that counts errors comes first; those that sell or advertise need the ones before.
std::vector<SDK::Service> SDK::Services() {
    // The starters below capture this, so they mustn't be run after the SDK is gone.
    const auto firebase = [this] {
        analytics_ = std::make_unique<LocalAnalytics>(NoteServiceCall);
        firebase_ = std::make_unique<FirebasePlugin>(*analytics_);
        firebase_->Initialize();
        firebasePlugin = firebase_.get();
    };
    const auto facebook = [this] {
        socialNetwork = std::make_unique<LocalSocialNetwork>(NoteServiceCall);
        // Held locally until Initialize returns; an exception would leave facebook_ and
        // loginService as they were.
        auto plugin = std::make_unique<FacebookSDKPlugin>(*socialNetwork);
        plugin->Initialize();
        facebook_ = std::move(plugin);
        loginService = facebook_.get();
    };
    const auto adjust = [this] {
        attribution_ = std::make_unique<LocalAttribution>(NoteServiceCall);
        adjust_ = std::make_unique<AdjustPlugin>(
            *attribution_, *PluginsInfoManager::Instance().GetPluginConfig().m_Map.Adjust);
        adjust_->Initialize();
        adjustPlugin = adjust_.get();
    };
    const auto store = [this] {
        const auto price = [](const std::string& product) {
            // Looked up whenever the store asks, and divided by 100.0 so that the cents survive:
            // 499 becomes 4.99.
            return PurchaseSubSystem::Instance().CentsOf(product) / 100.0;
        };
        iapManager = std::make_unique<IAPManager>(
            std::make_unique<LocalStore>(Program::Started().data / "LocalStore.json", price));
    };
    const auto advertising = [this] {
        const PluginConfigInfo& used = PluginsInfoManager::Instance().GetPluginConfig();
        // Only logs the weights; MAX is the one network registered below.
        for (const auto& [network, weight] : AdConfig::Load(used).Merged())
            DebugUtil::Log("Plugin {0} weight {1}", network, weight);
        max_ = std::make_unique<LocalMax>();
        auto ads = std::make_unique<AdsManager>(m_AdsDispather);
        ads->Register(MaxPlugin::Name, std::make_unique<MaxPlugin>(*max_, m_AdsDispather, *used.m_Map.MAX));
        ads_ = std::move(ads);
        m_AdsManager = ads_.get();
    };
    // Stands behind a service on this machine.
    const auto local = [](std::function<void()> start) {
        // When local services are switched off, the entry stays in the list with an empty
        // function.
        return ConfigurationController::Instance().LocalServices ? start : nullptr;
    };
    // The deep links have their function whatever LocalServices says; the last entry has nothing
    // to start.
    return {{"", "", [] { DeepLinkPlugin::Instance().Init(); }},
            {"FireBase", "Firebase初始化失败, not started 原因：", local(firebase)},
            {"FaceBook", "Facebook初始化失败, not started 原因：", local(facebook)},
            {"Store", "商店初始化失败, the store has not started 原因：", local(store)},
            {"Adjust", "Adjust初始化失败, not started 原因：", local(adjust)},
            {"MAX", "广告系统初始化失败, advertising has not started 原因：", local(advertising)},
            {"AndroidPerformanceTuner", "Android Performance Tuner初始化失败, not started 原因：", {}}};
}
