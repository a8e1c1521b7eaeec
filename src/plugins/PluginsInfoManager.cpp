#include "plugins/PluginsInfoManager.h"

#include <algorithm>
#include <exception>

#include "config/ConfigurationController.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/data/Settings.h"
#include "plugins/EncryptDecrypt.h"
#include "util/DebugUtil.h"

// It is no setting like the others, for where there is no such file there are no services.
static const bool isNameKnown = Settings::AddNames(TypeOf<PluginConfigInfo>);

bool PluginConfigInfo::Has(std::string_view plugin) const {
    const auto isNamed = [&](const Field& field) {
        return field.name == plugin && field.type->size(field.In(&m_Map)) > 0;
    };
    return std::ranges::any_of(TypeOf<Plugins>().FieldsOf(), isNamed);
}

PluginsInfoManager::PluginsInfoManager()
    : m_ConfigInfo_(LoadPluginConfig(!ConfigurationController::Instance().LocalServices)) {}

// What is wrong with an enciphered file stays in it: the reason would quote from it.
PluginConfigInfo PluginsInfoManager::LoadPluginConfig(bool autoDecrypt) {
    const auto text = autoDecrypt ? Resources::Read("Settings/PluginsConfig", ResourceKind::Text)
                                  : Resources::Read("Settings/LocalPlugins", ResourceKind::Settings);
    if (!text) return {};
    try {
        return Json::Read<PluginConfigInfo>(autoDecrypt ? EncryptDecrypt::Decrypt(*text) : *text);
    } catch (const std::exception& error) {
        if (autoDecrypt)
            DebugUtil::LogError("Settings/PluginsConfig is damaged, or PluginsConfigKey isn't its key");
        else
            DebugUtil::LogError("Settings/LocalPlugins: {0}", error.what());
        return {};
    }
}
