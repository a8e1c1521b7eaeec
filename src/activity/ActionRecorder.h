#pragma once

#include <string>

// What a player did in a window, one thing after the other, for the report about it: "open|buy|close".
class ActionRecorder {
public:
    void DoAction(const std::string& action) { actions_ += (actions_.empty() ? "" : "|") + action; }
    const std::string& ToString() const { return actions_; }

private:
    std::string actions_;
};
