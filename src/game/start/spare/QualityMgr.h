#pragma once

#include "engine/objects/Component.h"

// For scenes that fit themselves to the device, without a QualitySubSystem. A weak one gets the small atlases
// and a coarser picture on its whole screen.
class QualityMgr : public Component {
public:
    inline static bool IsSDTexture = false;

    void Started() override { MatchQuality(); }
    void MatchQuality();
    // Draws no more pixels than this, in the shape of the screen; smaller screens stay as they are.
    void SetDesignContentScale(int designWidth, int designHeight);
    int ScaleWidth() const { return scaleWidth_; }
    int ScaleHeight() const { return scaleHeight_; }

private:
    int scaleWidth_ = 0, scaleHeight_ = 0;
};

// The same decision, with fewer frames a second in place of the coarser picture.
class QualityManager : public Component {
public:
    static bool IsLowPowerDevice() { return IsSDTexture_; }

    void Created() override { MatchQuality(); }
    static void MatchQuality();

private:
    inline static bool IsSDTexture_ = false;
};
