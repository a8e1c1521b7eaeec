#pragma once

#include <string>

#include "plugins/PluginStructs.h"

// A service of another maker, of whatever kind.
class IServiceProvider {
public:
    virtual ~IServiceProvider() = default;

    PluginDefine m_PluginDefine;

    // ---- Spare: the game does without these ----

    // Nobody asks it any more: it forgets who it is.
    virtual void DisposePlugin(const std::string& pluginName) { m_PluginDefine = {}; }
};
