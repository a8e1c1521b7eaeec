#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/events/Subject.h"
#include "engine/objects/Geometry.h"
#include "plugins/PluginStructs.h"

// What the service that chooses among advertisers tells of one of their advertisements.
class MaxReport : public Subject<MaxReport> {
public:
    enum class What {
        Initialized,
        Loaded,
        LoadFailed,
        Displayed,
        DisplayFailed,
        Clicked,
        ReceivedReward,  // The player has seen enough to be paid.
        Hidden,
        RevenuePaid
    };
    What what = What::Initialized;
    AD_Type kind = AD_Type::Unknown;
    std::string adUnitId;

    // Of one that has paid: dollars, and who paid them for what.
    double revenue = 0;
    std::string adFormat, networkName, placement;
};

// That service. It keeps one video and one interstitial, which can be shown once.
class MaxSdk {
public:
    virtual ~MaxSdk() = default;

    // Its reports may come on any thread.
    virtual void InitializeSdk(const std::string& key, std::function<void(const MaxReport&)> listener) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void Load(AD_Type kind, const std::string& adUnitId) = 0;
    virtual bool IsReady(AD_Type kind, const std::string& adUnitId) const = 0;
    virtual void Show(AD_Type kind, const std::string& adUnitId, const std::string& placement) = 0;

    // Where it has them, a banner at the lower edge and a rectangle in the middle. They are made out of
    // sight.
    virtual void Create(AD_Type kind, const std::string& adUnitId) {}

    // ---- Spare: the game does without these ----

    // Shows banner or rectangle, or hides it.
    virtual void SetShown(AD_Type kind, const std::string& adUnitId, bool isShown) {}
    // Its upper left corner, from the screen's.
    virtual void UpdatePosition(AD_Type kind, const std::string& adUnitId, Vec2 place) {}
    virtual void SetBannerWidth(const std::string& adUnitId, float width) {}

    virtual void SetMuted(bool muted) {}
    virtual bool IsMuted() const { return false; }
    virtual void SetTestDeviceAdvertisingIdentifiers(const std::vector<std::string>& adids) {}
};
