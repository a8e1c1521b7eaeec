#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/TemplateReader.h"

struct GuideStepJson;

namespace packer {

// Knows where in a window the guide's hand can point, and what a tap there can do.
class Lessons {
public:
    // `templates` gives the text of each of these paths, `components` is the list of all classes, with what
    // can be called by name.
    Lessons(const std::vector<std::string>& paths, TemplateReader::Source templates,
            std::string_view components);

    // What a step names in vain; empty when all is there.
    std::string FaultOf(const GuideStepJson& step) const;

private:
    bool HasNode(const std::string& window, const std::string& node) const;

    std::map<std::string, std::string> windows_;               // Their paths, by name.
    std::map<std::string, std::vector<std::string>> methods_;  // By class.
    TemplateReader::Source templates_;
};

}  // namespace packer
