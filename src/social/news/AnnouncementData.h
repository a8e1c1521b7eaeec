#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/data/Fields.h"

class Texture;

// Something that the makers tell all players, as the device keeps it.
struct AnnouncementData {
    std::string id;
    std::string img_url;                         // Where its picture comes from; names that file, too.
    std::map<std::string, std::string> title;    // By language,
    std::map<std::string, std::string> content;  // as well.
    std::string jump_url;                        // Where a tap on the picture leads; empty: nowhere.
    FIELDS(AnnouncementData, id, img_url, title, content, jump_url)

    std::shared_ptr<Texture> img_tex;

    // In the player's language, else in English.
    std::string GetTitle() const;
    std::string GetContent() const;
};
