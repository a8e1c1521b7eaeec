#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// Reads tables by the name of their row type.
class TableManager : public Manager<TableManager> {
public:
    void InitLocation(const std::string& folder) { Pending("TableManager::InitLocation"); }
};
