#pragma once

#include <string>

#include "plugins/PluginStructs.h"

// A service of another maker, of whatever kind.
class IServiceProvider {
public:
    virtual ~IServiceProvider() = default;

    // Nobody asks it any more: it forgets who it is.
    virtual void DisposePlugin(const std::string& pluginName) { m_PluginDefine = {}; }

    PluginDefine m_PluginDefine;
};
