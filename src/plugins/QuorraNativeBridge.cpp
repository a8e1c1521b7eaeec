#include "plugins/QuorraNativeBridge.h"

#include "assets/VersionManager.h"
#include "engine/system/Machine.h"
#include "network/DeviceHelper.h"
#include "util/StringUtils.h"

int QuorraNativeBridge::AndroidVersionCode() { return VersionManager::GetVersionCode(); }
std::string QuorraNativeBridge::AndroidVersionName() { return DeviceHelper::GetAppVersion(); }
std::string QuorraNativeBridge::getDeivceId() { return DeviceHelper::GetDeviceId(); }

void QuorraNativeBridge::OpenFacebookAndroid(const std::string& facebookUrl, const std::string&) {
    Machine::OpenAddress(facebookUrl);
}

void QuorraNativeBridge::OpenTwitterAndroid(const std::string& name, const std::string&) {
    Machine::OpenAddress("https://twitter.com/" + StringUtils::EscapeForAddress(name));
}
void QuorraNativeBridge::OpenInstagramAndroid(const std::string& name, const std::string&) {
    Machine::OpenAddress("https://instagram.com/" + StringUtils::EscapeForAddress(name));
}

void QuorraNativeBridge::Copy(const std::string& text) { Machine::Copy(text); }
std::string QuorraNativeBridge::Paste() { return Machine::Paste(); }
