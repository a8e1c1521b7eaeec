#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// The red dots that say where something new waits.
class RedPointCenter : public Manager<RedPointCenter> {
public:
    void Init() { Pending("RedPointCenter::Init"); }
};
