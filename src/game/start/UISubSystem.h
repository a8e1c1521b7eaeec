#pragma once

#include "framework/SubSystem.h"

// Starts the windows, and says who hears the back key.
class UISubSystem : public GlobalSystem<UISubSystem>, public IInitable {
public:
    void Init() override;
    void Release() override {}
};
