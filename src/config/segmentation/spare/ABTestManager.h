#pragma once

#include <string>

#include "framework/Singleton.h"

// What the server tries out on this player beside his groups: a text for each test that he is in.
class ABTestManager : public Singleton<ABTestManager> {
public:
    // Asks the server. ABTestRequestFinishEvent tells how that went.
    void Request();
    // The text of a test; empty for all that the player isn't in.
    std::string GetConfig(const std::string& key) const;

private:
    friend class Singleton<ABTestManager>;
};
