#pragma once

#include <deque>
#include <string>
#include <vector>

#include "core/events/BaseEvent.h"
#include "framework/Manager.h"

// One place where something new can wait: "menu.mailbox.friend".
struct RedPointConfig {
    std::string Key;
    int Index = 0;
    RedPointConfig* Parent = nullptr;
    std::vector<RedPointConfig*> Children;
    int Value = 0;  // How much waits there.
    // A parent counts all that waits below it. Otherwise it only says that something does.
    bool IsSumValue = true;
};

// The value of a red dot has changed. Which one it is says its index.
class RedPointEvent : public BaseEvent {
public:
    RedPointEvent(int index, int value) : BaseEvent("REDPOINT"), Index(index), Value(value) {}
    int Index, Value;
};

// Keeps the tree of red dots, which tell the player where something waits for him. Features set the leaves,
// and everything above follows. Badges in the windows' templates show them; see RedPointController. Nothing
// of it is saved: at each start the features say again what waits.
class RedPointCenter : public Manager<RedPointCenter> {
public:
    // Builds the tree, once.
    void Init();
    // Says how much waits at a leaf.
    void Set(const std::string& key, int value);
    int Get(const std::string& key);  // 0 for an unknown key.
    RedPointConfig* FindKey(const std::string& key);

private:
    std::deque<RedPointConfig> RedPointCfgs_;
};
