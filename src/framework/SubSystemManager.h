#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/SubSystem.h"

// Makes the subsystems in their order, drives them, and gives them back in reverse. They stand in named
// groups.
class SubSystemManager {
public:
    ~SubSystemManager();

    // Begins a group; false, with an error line, when there is one of that name.
    bool AddGroup(const std::string& name);
    // Makes a subsystem in the group begun last, or in the one named, which is begun when missing.
    template <class T>
    bool AddSubSystem(const std::string& groupName = {}) {
        return Add(groupName, [] { return std::unique_ptr<SubSystem>(new T); });
    }

    void Start();
    void Update(float deltaTime);
    void OnApplicationPause(bool pause);
    // Ends them all; nobody hears of frames or pauses any more. A second call does nothing.
    void Release();

private:
    struct Group {
        std::string name;
        std::vector<std::unique_ptr<SubSystem>> subSystems;
    };
    bool Add(const std::string& groupName, std::unique_ptr<SubSystem> (*make)());
    Group* FindGroup(const std::string& name);

    std::vector<std::unique_ptr<Group>> groups_;
    Group* currentGroup_ = nullptr;
    std::vector<IUpdatable*> updateList_;
    std::vector<IOnApplicationPause*> appPauseList_;
};
