/*
 * Builds and copies trees of nodes without running a hook, then puts finished trees on stage.
 * CopyNode duplicates nodes, components and described fields and notes each pair in CopiedObjects;
 * after that, Redirect turns references inside the tree towards the copies. Enter links trees to a
 * parent, lets Prepare settle layers and activity from the top down, and only then runs the
 * components' hooks. Until then a node's layer may still be likeParent, and its active_ is not
 * worked out.
 */
#include "engine/objects/Blueprint.h"

#include <algorithm>
#include <unordered_map>

#include "engine/ui/UIRect.h"

namespace {

// Whether a value of this type can hold references, so that most copies needn't be searched for them.
bool CanRefer(const ValueType& type) {
    static std::unordered_map<const ValueType*, bool> known;
    const auto [entry, isNew] = known.emplace(&type, false);  // A type inside itself adds nothing.
    if (!isNew) return entry->second;
    bool can = type.kind == ValueType::Kind::Reference || (type.item && CanRefer(type.item()));
    if (type.fields)
        for (const Field& field : type.FieldsOf()) can = CanRefer(*field.type) || can;
    // Looked up again, since the calls above may have inserted other types, and a rehash makes the
    // iterator invalid.
    return known[&type] = can;
}

// Walks down through fields and items and lets each reference look up its copy; one whose target
// wasn't copied stays as it is.
void Redirect(void* value, const ValueType& type, const CopiedObjects& copies) {
    if (!CanRefer(type)) return;
    if (type.redirect) type.redirect(value, copies);
    if (type.fields)
        for (const Field& field : type.FieldsOf()) Redirect(field.at(value), *field.type, copies);
    std::string_view key;
    if (type.item)
        for (std::size_t i = 0; i < type.size(value); ++i)
            Redirect(const_cast<void*>(type.at(value, i, &key)), type.item(), copies);
}

// The whole component, whatever bases it has.
void* Record(Component& component) { return dynamic_cast<void*>(&component); }

}  // namespace

void CopiedObjects::Add(const Object& original, Object& copy) {
    pairs_.emplace_back(&original, &copy);
    areSorted_ = false;
}

// Sorted when the first one is looked for: most trees hold no references.
Object* CopiedObjects::Of(const Object* original) const {
    // Add clears the flag, so lookups and additions may alternate, at the price of another sort.
    // Null finds nothing, as no original is null.
    if (!std::exchange(areSorted_, true)) std::ranges::sort(pairs_);
    const auto found =
        std::ranges::lower_bound(pairs_, original, {}, [](const auto& pair) { return pair.first; });
    return found != pairs_.end() && found->first == original ? found->second : nullptr;
}

Object* CopyOf(const CopiedObjects& copies, const Object* original) { return copies.Of(original); }

std::unique_ptr<SceneObject> Blueprint::Node(std::string name) {
    std::unique_ptr<SceneObject> node(new SceneObject);
    node->name = std::move(name);
    node->layer = likeParent;
    return node;
}

SceneObject& Blueprint::Append(SceneObject& parent, std::unique_ptr<SceneObject> child) {
    child->parent_ = &parent;
    return *parent.children_.emplace_back(std::move(child));
}

// Compares the one descriptor of the class, so a component of a derived class doesn't count.
Component& Blueprint::GetOrAdd(SceneObject& node, const ComponentType& type) {
    for (const auto& component : node.components_)
        if (component->type_ == &type) return *component;
    return Add(node, type);
}

UIRect& Blueprint::Rectangle(SceneObject& node) {
    if (!node.rectangle_) node.rectangle_ = static_cast<UIRect*>(&Add(node, ComponentType::Of<UIRect>()));
    return *node.rectangle_;
}

Component& Blueprint::Add(SceneObject& node, const ComponentType& type) {
    Component& component = *node.components_.emplace_back(type.make());
    component.owner_ = &node;
    component.type_ = &type;
    return component;
}

// References wait until the whole tree exists, because one may lead to a node that is copied
// later: with children A and B, a field in A that refers to B would find no copy while A is being
// made.
std::unique_ptr<SceneObject> Blueprint::Copy(const SceneObject& tree, CopiedObjects& copies) {
    std::vector<Component*> referring;
    auto copy = CopyNode(tree, copies, referring);
    for (Component* component : referring) Redirect(Record(*component), *component->type_->fields, copies);
    return copy;
}

std::unique_ptr<SceneObject> Blueprint::CopyNode(const SceneObject& original, CopiedObjects& copies,
                                                 std::vector<Component*>& referring) {
    std::unique_ptr<SceneObject> copy(new SceneObject);
    copy->name = original.name;
    copy->layer = original.layer;
    copy->position_ = original.position_;
    copy->scale_ = original.scale_;
    copy->turn_ = original.turn_;
    copy->activeSelf_ = original.activeSelf_;
    copies.Add(original, *copy);

    copy->components_.reserve(original.components_.size());
    for (const auto& component : original.components_) {
        if (component->IsGone()) continue;
        Component& twin = Add(*copy, *component->type_);
        twin.enabled_ = component->enabled_;
        copies.Add(*component, twin);
        // Add leaves rectangle_ unset, so the copy is pointed at its own UIRect here.
        if (component.get() == original.rectangle_) {
            copy->rectangle_ = static_cast<UIRect*>(&twin);
            copy->rectangle_->shape_ = original.rectangle_->shape_;
        }
        const ValueType* fields = component->type_->fields;
        if (!fields) continue;
        // Only described fields travel; whatever else the class holds keeps what its constructor
        // gave it. References still lead to the original at this point.
        for (const Field& field : fields->FieldsOf())
            if (field.type->copy) field.type->copy(field.at(Record(twin)), field.at(Record(*component)));
        if (CanRefer(*fields)) referring.push_back(&twin);
    }
    copy->children_.reserve(original.children_.size());
    for (const auto& child : original.children_) Append(*copy, CopyNode(*child, copies, referring));
    return copy;
}

void Blueprint::Enter(std::vector<std::unique_ptr<SceneObject>> trees, SceneObject* parent) {
    std::vector<Component*> components;
    for (auto& tree : trees) {
        // Taken before the move below, which leaves tree empty.
        SceneObject& object = *tree;
        object.parent_ = parent;
        object.Siblings().push_back(std::move(tree));
        object.active_ = object.activeSelf_ && (!parent || parent->active_);
        Prepare(object, components);
    }
    for (Component* component : components) component->Begin();
    for (Component* component : components) component->Follow();
}

// Parents come before children, because a child takes over values that were just settled: under a
// parent on layer 5, a child and a grandchild with -1 both get 5, while a root gets 0. The list
// follows the same order, so a node's components are created before those below it.
void Blueprint::Prepare(SceneObject& node, std::vector<Component*>& components) {
    node.placeIsStale_ = true;
    if (node.layer == likeParent) node.layer = node.parent_ ? node.parent_->layer : 0;
    for (const auto& component : node.components_) components.push_back(component.get());
    for (const auto& child : node.children_) {
        child->active_ = child->activeSelf_ && node.active_;
        Prepare(*child, components);
    }
}
