/*
 * Hands each question on to the part of the program that can answer it, and keeps nothing of its
 * own between the calls.
 */
#include "plugins/QuorraNativeBridge.h"

#include "assets/VersionManager.h"
#include "engine/system/Machine.h"
#include "network/DeviceHelper.h"

int QuorraNativeBridge::AndroidVersionCode() { return VersionManager::GetVersionCode(); }
std::string QuorraNativeBridge::AndroidVersionName() { return DeviceHelper::GetAppVersion(); }
std::string QuorraNativeBridge::getDeivceId() { return DeviceHelper::GetDeviceId(); }

void QuorraNativeBridge::Copy(const std::string& text) { Machine::Copy(text); }
