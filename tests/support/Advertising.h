#pragma once

#include "engine/system/Program.h"
#include "plugins/SDK.h"
#include "plugins/ads/AdsManager.h"
#include "plugins/ads/MaxPlugin.h"

// Advertising on the way of the real one, as long as it lives. Service is the MaxSdk at its end.
template <class Service>
class Advertising {
public:
    Advertising() {
        Program::SetNetwork(Program::Reachability::LocalNetwork);
        const MAXConfigInfo config{
            "key", {{"interstitial", "0"}}, {{"video", "0"}}, {{"banner", "0"}}, {{"rectangle", "0"}}};
        auto& reports = SDK::Instance().m_AdsDispather;
        manager_.Register(MaxPlugin::Name, std::make_unique<MaxPlugin>(service, reports, config));
        SDK::Instance().m_AdsManager = &manager_;
    }
    ~Advertising() {
        SDK::Instance().m_AdsManager = nullptr;
        Program::SetNetwork(Program::Reachability::None);
    }

    Service service;

private:
    AdsManager manager_{SDK::Instance().m_AdsDispather};
};
