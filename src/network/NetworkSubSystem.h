#pragma once

#include "engine/system/Program.h"
#include "framework/SubSystem.h"

// Whether the game talks to its servers.
class NetworkSubSystem : public GlobalSystem<NetworkSubSystem>, public IInitable {
public:
    void Init() override;
    void Release() override {}
    bool UseNetwork() const { return Program::Network() != Program::Reachability::None; }
};
