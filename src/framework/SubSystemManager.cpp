/*
 * Builds the subsystems one at a time, drives them and takes them down in reverse. Add puts each
 * into a group, which owns it, and finds its interfaces by dynamic_cast; those for frames and
 * pauses also go into lists of plain pointers that Update and OnApplicationPause walk. Init,
 * Start, Update, pauses and Release run through Guarded, so a throw is logged and the next one has
 * its turn.
 */
#include "framework/SubSystemManager.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "engine/objects/Callback.h"
#include "util/DebugUtil.h"

namespace {

// One subsystem that fails must not keep the others from their turn.
void Guarded(const std::function<void()>& step) {
    try {
        step();
    } catch (...) {
        LogCaught("a subsystem");
    }
}

}  // namespace

SubSystemManager::~SubSystemManager() { Release(); }

SubSystemManager::Group* SubSystemManager::FindGroup(const std::string& name) {
    const auto found = std::ranges::find(groups_, name, [](const auto& group) { return group->name; });
    return found == groups_.end() ? nullptr : found->get();
}

bool SubSystemManager::AddGroup(const std::string& name) {
    if (FindGroup(name)) {
        DebugUtil::LogError(
            "SubSystemManager AddGroup failed, manager has already contains group of name: {0}", name);
        return false;
    }
    // Groups are held by pointer, so currentGroup_ stays valid when the vector grows.
    currentGroup_ = groups_.emplace_back(std::make_unique<Group>(Group{name, {}})).get();
    return true;
}

bool SubSystemManager::Add(const std::string& groupName, std::unique_ptr<SubSystem> (*make)()) {
    // Without a name the current group is taken; before the first group there is none, and Add
    // returns false.
    Group* group = groupName.empty() ? currentGroup_ : FindGroup(groupName);
    if (!group && !groupName.empty() && AddGroup(groupName)) group = currentGroup_;
    if (!group) return false;

    SubSystem* subSystem = group->subSystems.emplace_back(make()).get();
    // One whose Init throws stays in its group and is still updated and released.
    if (auto* initable = dynamic_cast<IInitable*>(subSystem)) Guarded([&] { initable->Init(); });
    // Comes after Init, so a subsystem can't reach itself through Instance during its own Init.
    if (auto* global = dynamic_cast<IGlobal*>(subSystem)) global->ToGlobal();
    if (auto* updatable = dynamic_cast<IUpdatable*>(subSystem)) updateList_.push_back(updatable);
    if (auto* pausable = dynamic_cast<IOnApplicationPause*>(subSystem)) appPauseList_.push_back(pausable);
    // A named group becomes the current one, so later calls without a name go there too.
    currentGroup_ = group;
    return true;
}

void SubSystemManager::Start() {
    // Goes group by group, while updates follow the order of adding; the two differ when an
    // earlier group is added to again.
    for (const auto& group : groups_)
        for (const auto& subSystem : group->subSystems)
            if (auto* starting = dynamic_cast<IStart*>(subSystem.get())) Guarded([&] { starting->Start(); });
}

void SubSystemManager::Update(float deltaTime) {
    for (IUpdatable* updatable : updateList_) Guarded([&] { updatable->Update(deltaTime); });
}

void SubSystemManager::OnApplicationPause(bool pause) {
    for (IOnApplicationPause* pausable : appPauseList_) Guarded([&] { pausable->OnApplicationPause(pause); });
}

void SubSystemManager::Release() {
    // These pointers don't own anything, so they go before the subsystems they point to.
    updateList_.clear();
    appPauseList_.clear();
    currentGroup_ = nullptr;
    // The later ones lean on the earlier ones, so each leaves before those that were there before it.
    for (const auto& group : std::views::reverse(groups_)) {
        // Each one is destroyed before the next is asked to release, and can be reached through
        // Instance until its own Release is over.
        while (!group->subSystems.empty()) {
            SubSystem* last = group->subSystems.back().get();
            if (auto* initable = dynamic_cast<IInitable*>(last)) Guarded([&] { initable->Release(); });
            if (auto* global = dynamic_cast<IGlobal*>(last)) global->LeaveGlobal();
            group->subSystems.pop_back();
        }
    }
    groups_.clear();
}
