#pragma once

#include <map>
#include <string>

#include "plugins/PluginStructs.h"

// An advertisement on its way, for a service that keeps several at once.
class AdUnit {
public:
    enum class AdUnitProgress { Inited, Loading, Loaded, Watching, Watched };

    virtual ~AdUnit() = default;
    virtual void Cache() {}
    virtual void Play() {}
    virtual bool IsReady() const { return false; }
    virtual std::string GetPlacement() const { return ""; }

    AdUnitProgress m_Progress = AdUnitProgress::Inited;
    AdsUnitDefine m_AdsUnitDefine;
};

// A place of the game with its advertisement, and what that pays at least.
struct AdPlacement {
    std::string m_PlacementId;
    float m_EcpmFloor = 0;
    AdUnit* m_AdUnit = nullptr;
};

// What the places pay at least.
class AdsPlacementEcpmMap {
public:
    // "0" stands for no place at all.
    void Put(const std::string& placement, float ecpm) {
        if (placement != "0") m_PlacementEcpmMap_[placement] = ecpm;
    }
    float GetEcpmFloor(const std::string& placement) const {
        const auto known = m_PlacementEcpmMap_.find(placement);
        return known == m_PlacementEcpmMap_.end() ? 0 : known->second;
    }

private:
    std::map<std::string, float> m_PlacementEcpmMap_;
};
