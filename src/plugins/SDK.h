#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/Singleton.h"
#include "plugins/AdsEventDispatcher.h"
#include "plugins/IUserLogin.h"
#include "util/DebugUtil.h"

class AdjustPlugin;
class AdsManager;
class AnalyticsService;
class AttributionService;
class FirebasePlugin;
class GroupLogProvider;
class IAPManager;
class MaxSdk;
class SocialNetwork;
struct CaughtError;
struct PluginConfigInfo;

// The one door to the services of other makers: it starts them in their fixed order, and whoever needs one
// asks here. Any of them may be missing, and all are in the game that anybody can build.
class SDK : public Singleton<SDK> {
public:
    IUserLogin* loginService = nullptr;       // With which the player can sign in.
    IUserLogin* AppleLoginService = nullptr;  // The same with the maker of his device. None is known here.
    std::unique_ptr<SocialNetwork> socialNetwork;
    FirebasePlugin* firebasePlugin = nullptr;  // Counts what players do.
    AdjustPlugin* adjustPlugin = nullptr;      // Knows through which advertisement they came.
    AdsManager* m_AdsManager = nullptr;        // Shows them advertisements.
    std::unique_ptr<IAPManager> iapManager;    // Sells them something.

    // What the services report, for whoever waits for it.
    UserLoginDispatcher loginDispatcher, AppleLoginDispatcher;
    AdsEventDispatcher m_AdsDispather;

    // Starts them all, once. Neither saves nor tables can be read yet.
    void Initialize(bool isLowPowerDevice);

    struct Service {
        std::string_view name;        // In the PluginConfigInfo. Without one it always starts.
        std::string_view failure;     // Begins the line about an error at its start.
        std::function<void()> start;  // None: this program comes without it.
    };
    // One after the other, as far as the game uses them. One that fails costs nobody but itself.
    static void Start(const std::vector<Service>& services, const PluginConfigInfo& used);

    // Calls back when the player has agreed to how his data is handled: in the next frame, or once he does.
    static void AfterConsent(Callback<> then);

    // ---- Spare: the game does without these ----

    // Those who take the game's log when something has gone wrong: nobody yet.
    const std::unique_ptr<GroupLogProvider> logService;

    // The service with this name isn't heard any more. Whoever takes the log goes with any of them.
    void DisposePlugin(const std::string& pluginId);

    // Lines that nobody overlooks in a long log, with "{0}" for their arguments.
    template <class... A>
    static void FormatDebug(std::string_view format, const A&... arguments) {
        DebugUtil::Log(Banner("log", format), arguments...);
    }
    template <class... A>
    static void FormatWarning(std::string_view format, const A&... arguments) {
        DebugUtil::LogWarning(Banner("warning", format), arguments...);
    }
    template <class... A>
    static void FormatError(std::string_view format, const A&... arguments) {
        DebugUtil::LogError(Banner("error", format), arguments...);
    }

private:
    friend class Singleton<SDK>;
    SDK();
    ~SDK();

    std::vector<Service> Services();
    // Tells whoever gathers errors of one that the game has survived. Any thread may have caught it.
    void LogMessageReceived(const CaughtError& error);

    bool m_Initialized_ = false;
    std::unique_ptr<IUserLogin> facebook_;
    std::unique_ptr<AnalyticsService> analytics_;
    std::unique_ptr<FirebasePlugin> firebase_;
    std::unique_ptr<AttributionService> attribution_;
    std::unique_ptr<AdjustPlugin> adjust_;
    std::unique_ptr<MaxSdk> max_;
    std::unique_ptr<AdsManager> ads_;

    // ---- Spare: the game does without these ----

    static std::string Banner(const char* kind, std::string_view format);
};
