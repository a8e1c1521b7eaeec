#include "plugins/SDK.h"

#include <fmt/format.h>

#include "plugins/ads/AdsManager.h"
#include "plugins/spare/GroupProviders.h"

void SDK::DisposePlugin(const std::string& pluginId) {
    if (loginService) loginService->DisposePlugin(pluginId);
    if (m_AdsManager) m_AdsManager->Clear();
    logService->DisposePlugin(pluginId);
    FormatDebug("Vantor.DisposePlugin ----> {0} is disposed!", pluginId);
}

std::string SDK::Banner(const char* kind, std::string_view format) {
    const std::string row = std::string(49, '*') + "\n", rows = row + row;
    return fmt::format("{}      [Vantor {}]      {}\n{}", rows, kind, format, rows);
}
