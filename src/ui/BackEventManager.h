#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/SubSystem.h"

// Lets features take turns at the back key: each handler, by rising priority, is asked whether the press was
// for it.
class BackEventManager : public GlobalSystem<BackEventManager>, public IInitable {
public:
    void Init() override;
    void Release() override;

    // A second handler of the same name and priority is overlooked.
    static void Subscribe(std::function<bool()> handler, int priority, const std::string& name);
    static void UnSubscribe(const std::string& name);

    void Back();
    // The last handler: asks whether the player wants to leave the game.
    bool HandleBackAction();
    bool ForbidenExit = false;  // While set, the player isn't asked.

private:
    struct ActionItem {
        std::string name;
        int priority = 0;
        std::function<bool()> action;
    };
    std::vector<ActionItem> actionHandlers_;
};
