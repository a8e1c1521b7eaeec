#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// Whether the player wants music and sounds.
class SetModel : public Manager<SetModel> {
public:
    // Applies the saved choice to what is heard.
    void Init() { Pending("SetModel::Init"); }
};
