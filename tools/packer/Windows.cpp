/*
 * Tells whether a window has a node or a method that a table names. The constructor indexes
 * template paths by their last part, and the methods of classes by what stands before
 * "Controller"; HasNode and HasMethod cut a name with Split and search these maps. HasNode reads
 * the template anew at each call.
 */
#include "Windows.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/objects/SceneObject.h"

namespace packer {

// "Home/UIShop:Root/Card" is the node "Root/Card" of "UIShop".
static std::pair<std::string, std::string> Split(const std::string& name) {
    // The slash is searched backwards from the colon, so those in the node's path don't count.
    // Without a colon, `end + 1` wraps to 0 and the second part is the whole name.
    const std::size_t end = name.find(':'), folder = name.rfind('/', end);
    const std::size_t begin = folder == name.npos ? 0 : folder + 1;
    return {name.substr(begin, end - begin), name.substr(end + 1)};
}

Windows::Windows(const std::vector<std::string>& paths, TemplateReader::Source templates,
                 std::string_view components)
    : templates_(std::move(templates)) {
    constexpr std::string_view controller = "Controller";
    for (const std::string& path : paths) paths_[path.substr(path.rfind('/') + 1)] = path;
    const auto classes = nlohmann::json::parse(components);
    for (const auto& [name, type] : classes.items())
        if (name.ends_with(controller))
            methods_[name.substr(0, name.size() - controller.size())] =
                type.value("methods", std::vector<std::string>());
}

// What a window makes for each place of a room is named after its model and the place: "Bubble_400101".
bool Windows::HasNode(const std::string& name) const {
    const auto [window, node] = Split(name);
    const auto path = paths_.find(window);
    if (path == paths_.end()) return false;
    TemplateReader reader(
        templates_, [](const auto&, auto&) {}, [](const auto&, const auto&) {});
    const auto tree = reader.Read(path->second);
    // Without a "_" the second search repeats the first.
    return tree && (tree->Find(node) || tree->Find(node.substr(0, node.rfind('_'))));
}

bool Windows::HasMethod(const std::string& name) const {
    const auto [window, method] = Split(name);
    const auto methods = methods_.find(window);
    return methods != methods_.end() && std::ranges::count(methods->second, method) > 0;
}

}  // namespace packer
