#pragma once

#include <string>
#include <vector>

#include "config/tables/formats/PackName.h"
#include "engine/data/Fields.h"

// What "Configs/Toveling/CommonConfig/conflict" says of a window: its rank, and which windows may stay open
// under it.
struct OrderConfig {
    int OrderId = 0;
    WindowName DialogName;
    std::vector<WindowName> Friends;
    FIELDS(OrderConfig, OrderId, DialogName, Friends)
};

struct OrderTable {
    std::vector<OrderConfig> order;
    FIELDS(OrderTable, order)
};
