#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/TemplateReader.h"

// Something wrong in a template, with its place: the template's path, the node, and what is wrong there.
struct TemplateFault {
    std::string path, node, message;
    std::string Text() const { return path + ": " + JsonFault{node, message}.Text(); }
};

using IsThere = std::function<bool(std::string_view kind, const std::string& name)>;

// Looks through templates and the parts that they use, for a program that doesn't have their components: what
// these are is known from the list that the tool `components` writes. Each fault is told once, in the order
// of the paths. `isThere` is asked for each "sprite", "style" and "sound" that a template names.
std::vector<TemplateFault> CheckTemplates(const std::vector<std::string>& paths,
                                          const TemplateReader::Source& source, std::string_view components,
                                          const IsThere& isThere);
