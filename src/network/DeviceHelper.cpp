/*
 * Collects what the game says about the device it runs on: identifier, platform, versions,
 * network, language and hardware. Most answers come straight from Machine, Screen,
 * QuorraNativeBridge or APIManager and are only reworded here. Introduction gathers some of them
 * into the headers for the server. Asking for the device's identifier can write: it is made on
 * first use and copied into the save once there is one.
 */
#include "network/DeviceHelper.h"

#include <fmt/format.h>

#include <map>
#include <random>

#include "engine/data/Preferences.h"
#include "engine/draw/Camera.h"
#include "engine/system/Machine.h"
#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "network/formats/ServerMessage.h"
#include "plugins/QuorraNativeBridge.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"

namespace {

constexpr const char* productName = "rovanti";
constexpr const char* appVersion = "1.0.0";

// Made by chance at the first question: nobody can tell from it whose computer this is.
std::string UniqueIdentifier() {
    // Four random 32-bit numbers, each padded to eight hex digits, make 32 characters. They are
    // stored at once, so later calls return the same text.
    constexpr const char* key = "DeviceIdentifier";
    if (!Preferences::Has(key)) {
        std::random_device chance;
        Preferences::SetText(key,
                             fmt::format("{:08x}{:08x}{:08x}{:08x}", chance(), chance(), chance(), chance()));
    }
    return Preferences::GetText(key);
}

}  // namespace

std::string DeviceHelper::GetDeviceId() {
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    // Before there is a save, the identifier from the preferences serves. An empty DeviceId in the
    // save is then filled with that same one, so the answer stays the same across that step; a
    // save that brings its own identifier wins.
    if (!saved) return UniqueIdentifier();
    if (saved->DeviceId->empty()) saved->DeviceId = UniqueIdentifier();
    return saved->DeviceId;
}

std::string DeviceHelper::GetUserAgent() {
    return fmt::format("{}/{}/{}", productName, GetPlatformString(), GetAppVersion());
}

std::vector<std::pair<std::string_view, std::string>> DeviceHelper::Introduction() {
    std::vector<std::pair<std::string_view, std::string>> facts{
        {ServerHeader::type, "protobuf"},
        {ServerHeader::acceptsGzip, "1"},
        {ServerHeader::platform, GetPlatformString()},
        {ServerHeader::versionName, GetAppVersion()},
        {ServerHeader::versionCode, std::to_string(QuorraNativeBridge::AndroidVersionCode())},
        {ServerHeader::device, GetDeviceId()}};
    // The user group is known only from the save, so without one this header is left out rather
    // than sent as 0.
    if (const auto saved = StorageManager::Instance().GetStorage<StorageCommon>())
        facts.emplace_back(ServerHeader::userGroup, std::to_string(saved->AdsPredictUserGroup));
    return facts;
}

DeviceHelper::NetworkStatus DeviceHelper::GetNetworkStatus() {
    // There is no default, so a compiler can warn when a new Reachability has no case; such a
    // value gives Unknown.
    switch (APIManager::Instance().NetworkStatus()) {
        case Program::Reachability::None:
            return NetworkStatus::NoNetwork;
        case Program::Reachability::MobileData:
            return NetworkStatus::Cellular;
        case Program::Reachability::LocalNetwork:
            return NetworkStatus::Wifi;
    }
    return NetworkStatus::Unknown;
}

std::string DeviceHelper::GetNetworkName() {
    // The order must follow the values of NetworkStatus, which serve as index: Cellular is 2 and
    // picks the third name.
    constexpr const char* names[] = {"Unknown", "NoNetwork", "Cellular", "Wifi"};
    return names[int(GetNetworkStatus())];
}

// Nothing is scaled here, so WallTime has to count in milliseconds already.
std::uint64_t DeviceHelper::CurrentTimeMillis() { return std::uint64_t(Clock::WallTime()); }

std::string DeviceHelper::GetOSName() { return Machine::SystemName(); }

std::string DeviceHelper::GetResolution() {
    return fmt::format("{} x {}", int(Screen::Size().x), int(Screen::Size().y));
}

std::string DeviceHelper::GetLanguage() {
    static const std::map<std::string, const char*> names = {
        {"af", "Afrikaans"},  {"ar", "Arabic"},     {"be", "Belarusian"}, {"bg", "Bulgarian"},
        {"ca", "Catalan"},    {"cs", "Czech"},      {"da", "Danish"},     {"de", "German"},
        {"el", "Greek"},      {"en", "English"},    {"es", "Spanish"},    {"et", "Estonian"},
        {"eu", "Basque"},     {"fi", "Finnish"},    {"fr", "French"},     {"he", "Hebrew"},
        {"hu", "Hungarian"},  {"id", "Indonesian"}, {"is", "Icelandic"},  {"it", "Italian"},
        {"ja", "Japanese"},   {"ko", "Korean"},     {"lt", "Lithuanian"}, {"lv", "Latvian"},
        {"nb", "Norwegian"},  {"nl", "Dutch"},      {"pl", "Polish"},     {"pt", "Portuguese"},
        {"ro", "Romanian"},   {"ru", "Russian"},    {"sk", "Slovak"},     {"sl", "Slovenian"},
        {"sv", "Swedish"},    {"th", "Thai"},       {"tr", "Turkish"},    {"uk", "Ukrainian"},
        {"vi", "Vietnamese"}, {"zh", "Chinese"}};
    const std::string language = Machine::Language();
    // Only the part before the first separator counts: "de_DE.UTF-8" becomes "de" and gives
    // "German", "pt-BR" becomes "pt". Without a separator the whole text is looked up. "C.UTF-8"
    // leaves "C", which is not in the table and gives "Unknown", as an empty text does.
    const auto name = names.find(language.substr(0, language.find_first_of("_-.@")));
    return name == names.end() ? "Unknown" : name->second;
}

std::string DeviceHelper::GetAppVersion() { return appVersion; }
std::int64_t DeviceHelper::GetTotalMemory() { return Machine::MemoryMegabytes(); }
std::string DeviceHelper::GetDeviceModel() { return Machine::Model(); }
std::string DeviceHelper::GetDeviceType() { return QuorraNativeBridge::AndroidDeviceType(); }
