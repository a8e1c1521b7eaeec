/*
 * Makes objects on stage from template files. Find gets a tree from the one TemplateReader, which
 * keeps what it has read, and Create and CreateNodes copy that tree, so the kept one stays as it
 * was read. While a file is read, the reader hands its components to Fill, which adds them to
 * their nodes and sets their fields from JSON.
 */
#include "engine/objects/Template.h"

#include <fmt/format.h>

#include "engine/data/Resources.h"
#include "engine/objects/Blueprint.h"
#include "engine/objects/TemplateReader.h"
#include "engine/system/Log.h"

namespace Templates {

namespace {

void Fill(const ComponentText& text, std::vector<JsonFault>& faults) {
    const ComponentType* type = ComponentType::Find(text.className);
    if (!type) return faults.push_back({"", "there is no such component"});
    Component& component = Blueprint::GetOrAdd(text.node, *type);
    if (text.enabled) Blueprint::SetEnabled(component, *text.enabled);
    // Nothing to set is no fault, even for a component without fields.
    if (text.fields == "{}") return;
    if (!type->fields || type->fields->FieldsOf().empty()) return faults.push_back({"", "it has no fields"});

    const JsonRules rules{
        .faults = &faults, .unknownIsFault = true, .findNode = [&text](std::string_view path) {
            return static_cast<void*>(text.root.Find(path));
        }};
    // A bare value goes to the first field: if that is "text", then "Hi" becomes {"text":"Hi"}.
    const std::string named =
        text.fields.starts_with('{')
            ? text.fields
            : fmt::format("{{\"{}\":{}}}", type->fields->FieldsOf().front().name, text.fields);
    Json::Read(named, dynamic_cast<void*>(&component), *type->fields, rules);
}

TemplateReader& Reader() {
    // Never deleted, so that its trees don't go down with the other statics at exit.
    static TemplateReader* reader = new TemplateReader(
        [](const std::string& path) { return Resources::Read(path, ResourceKind::Template); }, Fill,
        [](const std::string& path, const JsonFault& fault) { Log::Error(path + ": " + fault.Text()); });
    return *reader;
}

}  // namespace

std::shared_ptr<const SceneObject> Find(std::string_view path) {
    auto tree = Reader().Read(std::string(path));
    // A file that is there but broken was reported by the reader.
    if (!tree && !Exists(path)) Log::Error(fmt::format("there is no template {}", path));
    return tree;
}

SceneObject* Create(std::string_view path, SceneObject* parent) {
    const auto tree = Find(path);
    return tree ? &tree->Clone(parent) : nullptr;
}

bool CreateNodes(std::string_view path) {
    const auto tree = Find(path);
    if (!tree) return false;
    CopiedObjects copies;
    // The copy gives up its children, and its root is dropped.
    Blueprint::Enter(Blueprint::TakeChildren(*Blueprint::Copy(*tree, copies)), nullptr);
    return true;
}

bool Exists(std::string_view path) { return Resources::Exists(path, ResourceKind::Template); }

bool Prepare(std::string_view path) { return Find(path) != nullptr; }

void ClearCache() { Reader().Clear(); }

}  // namespace Templates
