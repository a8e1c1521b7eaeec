#pragma once

#include <string>
#include <utility>
#include <vector>

#include "plugins/AdjustPlugin.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "standins/LocalAnalytics.h"
#include "standins/LocalAttribution.h"
#include "support/Global.h"

// Both services that count, for a game whose progress has been read, and what they hear.
struct CountingServices {
    explicit CountingServices(AdjustConfigInfo names = {}) : adjust(attribution, std::move(names)) {
        SDK::Instance().firebasePlugin = &firebase;
        SDK::Instance().adjustPlugin = &adjust;
        firebase.Initialize();
        adjust.Initialize();
    }
    ~CountingServices() {
        SDK::Instance().firebasePlugin = nullptr;
        SDK::Instance().adjustPlugin = nullptr;
    }
    // A line for each call since the last question.
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }

    Routines routines;
    std::vector<std::string> heard;
    LocalAnalytics analytics{[this](const std::string& line) { heard.push_back(line); }};
    LocalAttribution attribution{[this](const std::string& line) { heard.push_back(line); }};
    FirebasePlugin firebase{analytics};
    AdjustPlugin adjust;
};
