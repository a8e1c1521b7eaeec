#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/TemplateReader.h"

namespace packer {

// Knows what tables may name in a window, or in another template: its nodes, and what a tap there can do.
class Windows {
public:
    // `templates` gives the text of each of these paths, `components` is the list of all classes, with what
    // can be called by name.
    Windows(const std::vector<std::string>& paths, TemplateReader::Source templates,
            std::string_view components);

    // Names are "UIShop", "UIShop:Root/Card" and "UIShop:Buy"; a folder may stand before them.
    bool IsWindow(const std::string& name) const { return methods_.contains(name) && paths_.contains(name); }
    bool HasNode(const std::string& name) const;
    bool HasMethod(const std::string& name) const;

private:
    std::map<std::string, std::string> paths_;                 // Of templates, by their names.
    std::map<std::string, std::vector<std::string>> methods_;  // By window.
    TemplateReader::Source templates_;
};

}  // namespace packer
