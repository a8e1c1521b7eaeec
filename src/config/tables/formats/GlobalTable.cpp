#include "config/tables/formats/GlobalTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::GlobalDataConfigPath, GlobalTable);

}  // namespace

void GlobalTable::Check(TableCheck& check) {
    check.Readable(global, [&](const GlobalDataJson& row) {
        for (const std::string* rewards : {&row.link_fb_reward, &row.link_apple_reward})
            for (const std::string& reward : ReadParts(*rewards, ';'))
                CheckPresents(check, "link_fb_reward, link_apple_reward", reward);
    });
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
