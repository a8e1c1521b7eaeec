#include "config/localization/LocaleConfigManager.h"

#include "engine/data/Json.h"
#include "engine/data/Resources.h"

namespace {

REGISTER_COMPONENT(LocaleConfigManager);

}  // namespace

void LocaleConfigManager::LoadBakLocale() {
    if (!tips_.empty()) return;
    if (const auto text = Resources::Read("Loading/loading_tips", ResourceKind::Table))
        tips_ = Json::Read<std::vector<std::string>>(*text);
}
