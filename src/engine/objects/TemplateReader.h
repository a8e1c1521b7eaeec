#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/data/Json.h"

class Object;
class SceneObject;

// What a template says of one component of a node.
struct ComponentText {
    SceneObject& root;  // Of its file: references name nodes from here.
    SceneObject& node;
    std::string className;
    std::string fields;  // JSON. A single value instead of named ones means the first field.
    std::optional<bool> enabled;
};

// Turns template files into trees of nodes behind the stage, with the parts that they use. Each file is read
// once. What a component's fields mean is left to the one who reads: the game fills real components, the
// packer only checks.
class TemplateReader {
public:
    // The text of a template, by its path; none when there is no such file.
    using Source = std::function<std::optional<std::string>(const std::string& path)>;
    // Takes in one component. What is wrong with it goes into the list.
    using Take = std::function<void(const ComponentText& component, std::vector<JsonFault>& faults)>;
    // Told of each fault: the template, the node in it, what is wrong there.
    using Report = std::function<void(const std::string& path, const JsonFault& fault)>;

    TemplateReader(Source source, Take take, Report report);
    ~TemplateReader();

    // The tree; none when there is no such file, or when it is no JSON.
    std::shared_ptr<const SceneObject> Read(const std::string& path);
    void Clear();

private:
    friend class TemplateFile;
    // A short name in a part for something deeper in it.
    struct Slot {
        std::string name;
        std::vector<std::string> targets;  // "Path/To/Node:Label.text"
    };

    Source source_;
    Take take_;
    Report report_;
    std::map<std::string, std::shared_ptr<const SceneObject>, std::less<>> trees_;
    std::unordered_map<const Object*, std::vector<Slot>> slots_;  // By the node that has them.
    std::set<std::string> open_;                                  // Being read: a part can't use itself.
};
