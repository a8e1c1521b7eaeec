#include "plugins/QuorraNativeBridge.h"

#include "assets/VersionManager.h"

int QuorraNativeBridge::AndroidVersionCode() { return VersionManager::GetVersionCode(); }
