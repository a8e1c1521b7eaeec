#pragma once

#include <string>

#include "engine/system/Pending.h"

// Short texts that float up and fade.
class UIPublicTextFlyController {
public:
    static void Popup(const std::string& msg) { Pending("UIPublicTextFlyController::Popup"); }
};
