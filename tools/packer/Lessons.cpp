/*
 * Checks the steps of a guide against the templates of windows and the list of classes. The
 * constructor indexes both by name; FaultOf then looks up the names in a step, and HasNode reads
 * the window's template to find nodes in it.
 */
#include "Lessons.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "deco/guide/formats/GuideTable.h"
#include "engine/objects/SceneObject.h"

namespace packer {

Lessons::Lessons(const std::vector<std::string>& paths, TemplateReader::Source templates,
                 std::string_view components)
    : templates_(std::move(templates)) {
    // A path without a slash is its own name, as npos + 1 is 0. If two paths end in the same name,
    // the later one stays.
    for (const std::string& path : paths) windows_[path.substr(path.rfind('/') + 1)] = path;
    const auto classes = nlohmann::json::parse(components);
    // A class without methods still gets an entry: FaultOf needs it to accept the window.
    for (const auto& [name, type] : classes.items())
        methods_[name] = type.value("methods", std::vector<std::string>());
}

// Only the first fault is told. A window "Shop" needs both a template and a class
// "ShopController".
std::string Lessons::FaultOf(const GuideStepJson& step) const {
    const std::string &window = step.actionParam1, &target = step.actionParam2, &method = step.actionParam3,
                      &argument = step.actionParam4;
    if (window.empty()) return {};
    const auto path = windows_.find(window);
    const auto methods = methods_.find(window + "Controller");
    if (path == windows_.end() || methods == methods_.end())
        return fmt::format("actionParam1: there is no window \"{}\"", window);
    if (!step.PointsIntoScene() && !HasNode(path->second, target))
        return fmt::format("actionParam2: {} has no \"{}\"", window, target);
    if (!method.empty() && !std::ranges::count(methods->second, method))
        return fmt::format("actionParam3: {} can't \"{}\"", window, method);
    if (method == "SimulateButtonClick" && !HasNode(path->second, argument))
        return fmt::format("actionParam4: {} has no \"{}\"", window, argument);
    return {};
}

// What a window makes for each place of a room is named after its model and the place: "Bubble_400101".
bool Lessons::HasNode(const std::string& window, const std::string& node) const {
    TemplateReader reader(
        templates_, [](const auto&, auto&) {}, [](const auto&, const auto&) {});
    const auto tree = reader.Read(window);
    // Without an underscore, the second search is for the whole name again.
    return tree && (tree->Find(node) || tree->Find(node.substr(0, node.rfind('_'))));
}

}  // namespace packer
