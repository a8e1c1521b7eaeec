#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// What the game tells its server, and the makers' support, about the device. The servers know this game from
// phones with one kind of store, so questions about the platform have that answer on every device.
class DeviceHelper {
public:
    enum class NetworkStatus { Unknown = 0, NoNetwork = 1, Cellular = 2, Wifi = 3 };

    // The name by which the server knows this device. It goes into the save and never changes after that.
    static std::string GetDeviceId();
    static std::string GetUserAgent();  // "rovanti/Google/1.0.0"
    // What every call tells the server of the game that makes it, by the names of ServerHeader.
    static std::vector<std::pair<std::string_view, std::string>> Introduction();
    static NetworkStatus GetNetworkStatus();
    static std::string GetNetworkName();       // "Wifi"
    static std::uint64_t CurrentTimeMillis();  // Unix time.

    static std::string GetOSName();  // With its version.
    static std::string GetOSVersion() { return GetOSName(); }
    static std::string GetResolution();  // "1365 x 768"
    static std::string GetLanguage();    // "German"; "Unknown" for a language that few players speak.
    static std::string GetAppVersion();
    static std::int64_t GetTotalMemory();  // In megabytes.
    static std::string GetDeviceModel();
    static std::string GetDeviceType();
    static std::string GetLocalIp() { return "0.0.0.0"; }

    static int GetPlatform() { return 3; }
    static std::string GetPlatformString() { return "Google"; }

    // ---- Spare: the game does without these ----

    static std::string GetRegion() { return GetLanguage(); }
    static std::string GetCountry() { return GetLanguage(); }
    static std::string GetCPU();
    static std::string GetTimezone();
    // The two leading numbers of a system's version: 33 and 0 in "Android OS 13 / API-33 (TQ3A)", 6 and 1 in
    // "Linux 6.1.0". 0 where there are none.
    struct Version {
        int main = 0, secondary = 0;
    };
    static Version VersionOf(const std::string& osName);
    static bool IsNative() { return true; }
    static bool IsIOSOrAndroid() { return true; }
    static bool IsFullScreenIOS() { return false; }
    static bool IsFullScreenIOS_Portrait() { return false; }
    static bool IsWideScreenDevice() { return GetScreenWHRate() <= 1.5f; }
    static float GetScreenWHRate();
    static std::string GetSchemeParams() { return {}; }
};
