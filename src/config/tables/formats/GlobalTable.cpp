#include "config/tables/formats/GlobalTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"

namespace {

REGISTER_TABLE(PathManager::GlobalDataConfigPath, GlobalTable);

}  // namespace

void GlobalTable::Check(TableCheck& check) {
    check.NeedsFirstRow(global, "global");
    check.Needs(resource, "resource");
    check.Needs(boosts, "boosts");
    if (resource) {
        check.OneOfEach(*resource, &ResourceDataJson::id, TableCheck::Stays::Last);
        check.Rows(*resource, [&](const ResourceDataJson& row) -> std::string {
            std::string sprite = row.image;
            std::ranges::replace(sprite, '#', '/');
            return check.ThereIs("sprite", sprite) ? "" : "image: there is no sprite \"" + row.image + "\"";
        });
    }
    if (boosts) check.OneOfEach(*boosts, &BoostDataJson::id, TableCheck::Stays::Last);
    check.OneOfEach(pushnotification, &NotificationConfig::id);
}
