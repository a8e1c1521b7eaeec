/*
 * Passes the end of a plugin on to the services concerned, and frames log texts with rows of
 * stars.
 */
#include "plugins/SDK.h"

#include <fmt/format.h>

#include "plugins/ads/AdsManager.h"
#include "plugins/ads/MaxPlugin.h"
#include "plugins/spare/GroupProviders.h"

void SDK::DisposePlugin(const std::string& pluginId) {
    if (loginService && loginService->m_PluginDefine.m_PluginName == pluginId)
        loginService->DisposePlugin(pluginId);
    if (m_AdsManager && pluginId == MaxPlugin::Name) m_AdsManager->Clear();
    logService->DisposePlugin(pluginId);
    FormatDebug("Vantor.DisposePlugin ----> {0} is disposed!", pluginId);
}

std::string SDK::Banner(const char* kind, std::string_view format) {
    // Placeholders inside `format` survive, since fmt inserts its arguments without reading them
    // as formats.
    const std::string row = std::string(49, '*') + "\n", rows = row + row;
    return fmt::format("{}      [Vantor {}]      {}\n{}", rows, kind, format, rows);
}
