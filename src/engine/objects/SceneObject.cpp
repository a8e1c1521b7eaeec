/*
 * Manages the tree of nodes: who owns them, how they are found, shown, hidden and destroyed, and
 * how components join and leave. A node on stage is owned by its parent's children or by the
 * world's top list, and Siblings picks between them by parent_. Hooks may change the tree while it
 * is being worked on, so the methods finish their own changes first or walk over copies and
 * indexes. Destroyed nodes and removed components are only ended here; ObjectWorld::Free releases
 * their memory later.
 */
#include "engine/objects/SceneObject.h"

#include <algorithm>

#include "engine/objects/Blueprint.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Log.h"

namespace {

// The first name of a path, and what stands behind it.
std::pair<std::string_view, std::string_view> SplitPath(std::string_view path) {
    // "A/B/C" splits into "A" and "B/C", and "A" into "A" and an empty rest. Without the second
    // min, a path with no slash would start its rest beyond the end, and substr would throw.
    const std::size_t end = std::min(path.find('/'), path.size());
    return {path.substr(0, end), path.substr(std::min(end + 1, path.size()))};
}

// Searches depth first and skips hidden branches whole. When a name fits but the rest of the path
// leads to nothing active, the search goes on below that same object.
SceneObject* FindActiveAmong(const std::vector<std::unique_ptr<SceneObject>>& objects, std::string_view name,
                             std::string_view rest) {
    for (const auto& object : objects) {
        if (!object->IsActive()) continue;
        if (object->name == name)
            if (SceneObject* found = object->Find(rest); found && found->IsActive()) return found;
        if (SceneObject* found = FindActiveAmong(object->Children(), name, rest)) return found;
    }
    return nullptr;
}

}  // namespace

SceneObject& SceneObject::Make(std::string name, SceneObject* parent) {
    std::unique_ptr<SceneObject> made(new SceneObject);
    SceneObject& object = *made;
    object.name = std::move(name);
    object.parent_ = parent;
    if (parent) object.layer = parent->layer;
    object.Siblings().push_back(std::move(made));
    // active_ starts as false, so this is what makes the new object active, provided its parent
    // is.
    object.UpdateActive();
    return object;
}

SceneObject& SceneObject::Clone(SceneObject* parent, bool keepWorldPlace) const {
    CopiedObjects copies;
    std::vector<std::unique_ptr<SceneObject>> trees;
    trees.push_back(Blueprint::Copy(*this, copies));
    SceneObject& copy = *trees.front();
    if (keepWorldPlace) {
        // The copy is still owned by trees and in no list of children. It learns its parent early
        // because KeepWorldPlace measures against parent_.
        copy.parent_ = parent;
        copy.KeepWorldPlace(ToWorld(), parent_ ? parent_->ToWorld() : Placement());
    }
    Blueprint::Enter(std::move(trees), parent);
    return copy;
}

void SceneObject::Destroy() {
    if (isLeaving_) return;
    isLeaving_ = true;
    // The object leaves its parent first, so that a hook that empties the parent doesn't meet it again. It
    // still knows its parent, for hooks and for code that runs to its end.
    if (auto self = TakeOut()) ObjectWorld::Instance().destroyed_.push_back(std::move(self));
    // With isLeaving_ set the branch counts as inactive, so it is hidden, its routines stopped,
    // before its components end.
    UpdateActive();
    End();
}

// Ends all components below, those included that hooks add meanwhile.
void SceneObject::End() {
    std::vector<SceneObject*> tree;
    const auto collect = [&tree](auto& collect, SceneObject& object) -> void {
        object.isLeaving_ = true;
        tree.push_back(&object);
        for (const auto& child : object.children_) collect(collect, *child);
    };
    // Repeats until a whole pass meets no living component, so one component takes at least two
    // passes. What a hook adds behind the walk, on a node already visited or on a new child, is
    // caught by the next pass.
    for (bool isNew = true; isNew;) {
        isNew = false;
        tree.clear();
        collect(collect, *this);
        for (SceneObject* object : tree) {
            // By index, since a hook may add to this very list and so invalidate iterators.
            for (std::size_t i = 0; i < object->components_.size(); ++i) {
                Component& component = *object->components_[i];
                isNew = isNew || !component.IsGone();
                component.End();
            }
        }
    }
    // The nodes are marked only after the last pass, so a Ref to them still works in the hooks
    // above.
    for (SceneObject* object : tree) object->MarkGone();
}

void SceneObject::DestroyChildren() {
    // Destroy takes each child out of children_, so the loop needs its own list. A child that a
    // sibling's hook has destroyed meanwhile is still in memory, and its second Destroy returns at
    // once.
    std::vector<SceneObject*> now;
    for (const auto& child : children_) now.push_back(child.get());
    for (SceneObject* child : now) child->Destroy();
}

void SceneObject::KeepAcrossScenes() {
    if (parent_) return Log::Error(Path() + " can't survive scene changes: it has a parent");
    keepsAcrossScenes_ = true;
}

// ---- The tree ----

std::vector<std::unique_ptr<SceneObject>>& SceneObject::Siblings() const {
    return parent_ ? parent_->children_ : ObjectWorld::Instance().onStage_;
}

std::unique_ptr<SceneObject> SceneObject::TakeOut() {
    auto& siblings = Siblings();
    const auto place = std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get);
    if (place == siblings.end()) return nullptr;
    auto self = std::move(*place);
    siblings.erase(place);
    return self;
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPlace) {
    if (isLeaving_ || parent == parent_) return;
    if (parent && parent->IsBelow(*this)) return Log::Error(Path() + " can't move below itself");

    // Both placements must be read before the move, as ToWorld goes by parent_.
    const Placement before = ToWorld();
    const Placement parentBefore = parent_ ? parent_->ToWorld() : Placement();
    // The order matters: TakeOut looks in the old parent's list, and Siblings leads to the new one
    // only after parent_ has changed.
    auto self = TakeOut();
    parent_ = parent;
    Siblings().push_back(std::move(self));
    if (keepWorldPlace) KeepWorldPlace(before, parentBefore);
    // Needed even when no setter ran or found a change: the same local place below another parent
    // is another place in the world.
    PlaceChanged();
    UpdateActive();
}

std::size_t SceneObject::SiblingIndex() const {
    const auto& siblings = Siblings();
    // An object that has been taken out of its list gets the list's size, one past the last index.
    return std::size_t(std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get) -
                       siblings.begin());
}

void SceneObject::SetSiblingIndex(std::size_t index) {
    auto self = TakeOut();
    if (!self) return;
    auto& siblings = Siblings();
    // The index counts without the object itself: in A, B, C, moving A to 1 gives B, A, C, and
    // moving it to 9 is cut to 2, the end.
    siblings.insert(siblings.begin() + std::ptrdiff_t(std::min(index, siblings.size())), std::move(self));
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
    for (auto object = this; object; object = object->parent_)
        if (object == &ancestor) return true;
    return false;
}

std::string SceneObject::Path() const { return parent_ ? parent_->Path() + "/" + name : name; }

SceneObject* SceneObject::Find(std::string_view path) const {
    // An empty path ends the recursion, so Find("") gives the object itself.
    if (path.empty()) return const_cast<SceneObject*>(this);
    const auto [first, rest] = SplitPath(path);
    for (const auto& child : children_)
        if (child->name == first)
            if (SceneObject* found = child->Find(rest)) return found;
    return nullptr;
}

SceneObject* SceneObject::FindDeep(std::string_view name) const {
    for (const auto& child : children_) {
        if (child->name == name) return child.get();
        if (SceneObject* found = child->FindDeep(name)) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindActive(std::string_view nameOrPath) {
    const auto [first, rest] = SplitPath(nameOrPath);
    return FindActiveAmong(ObjectWorld::Instance().onStage_, first, rest);
}

std::vector<SceneObject*> SceneObject::OnStage() {
    std::vector<SceneObject*> all;
    for (const auto& object : ObjectWorld::Instance().onStage_) all.push_back(object.get());
    return all;
}

// ---- Shown and hidden ----

void SceneObject::SetActive(bool active) {
    activeSelf_ = active;
    UpdateActive();
}

// The whole branch has changed before the first hook runs, so hooks may change it again: each component is
// told where it stands when its turn comes.
void SceneObject::UpdateActive() {
    const bool active = activeSelf_ && !isLeaving_ && (!parent_ || parent_->active_);
    if (active == active_) return;
    std::vector<Component*> changed;
    SpreadActive(active, changed);
    if (!active) {
        // Every component's state is noted before any routine stops, and all routines stop before
        // the first Follow. What hooks remove or destroy meanwhile keeps its memory until
        // ObjectWorld::Free, so these pointers hold.
        for (Component* component : changed) component->isInterrupted_ = component->shown_;
        for (Component* component : changed) component->routines_.StopAll();
    }
    for (Component* component : changed) component->Follow();
}

void SceneObject::SpreadActive(bool active, std::vector<Component*>& changed) {
    active_ = active;
    for (const auto& component : components_) changed.push_back(component.get());
    for (const auto& child : children_)
        if (child->activeSelf_ && child->active_ != active) child->SpreadActive(active, changed);
}

// ---- Components ----

Component* SceneObject::Add(std::string_view className) {
    const ComponentType* type = ComponentType::Find(className);
    return type ? &Add(*type) : nullptr;
}

Component& SceneObject::Add(const ComponentType& type) {
    Component& component = Blueprint::Add(*this, type);
    component.Begin();
    component.Follow();
    return component;
}

Component* SceneObject::Get(std::string_view className) const {
    for (const auto& component : components_)
        if (!component->IsGone() && component->ClassName() == className) return component.get();
    return nullptr;
}

void SceneObject::Remove(Component& component) {
    // Ignores components of other objects and those already gone.
    if (component.owner_ != this || component.IsGone()) return;
    component.End();
    // The component stays in components_ until ObjectWorld::Free drops it, which is why Get and
    // Call skip those that are gone.
    ObjectWorld::Instance().bereft_.push_back(this);
}

bool SceneObject::Call(std::string_view method, const std::string& text) {
    bool isKnown = false;
    // By index, so that an operation may add components; those are called in the same round.
    for (std::size_t i = 0; i < components_.size(); ++i) {
        if (components_[i]->IsGone()) continue;
        try {
            // The call stands left of the "or": the other way round, the first success would keep
            // the later components from being called.
            isKnown = components_[i]->Call(method, text) || isKnown;
        } catch (...) {
            // An operation that throws still counts as known, and the remaining components get
            // their turn.
            isKnown = true;
            LogCaught((std::string(method) + " on " + Path()).c_str());
        }
    }
    return isKnown;
}
