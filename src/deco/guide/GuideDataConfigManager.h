#pragma once

#include "deco/guide/formats/GuideTable.h"
#include "framework/Singleton.h"

// The steps of the guide's lessons. Players who still have the old rooms have lessons of their own, and share
// single steps with the others.
class GuideDataConfigManager : public Singleton<GuideDataConfigManager> {
public:
    void InitConfigs();

    // Those among which this player's lessons begin.
    const std::vector<GuideStepJson>& AllGuideSteps() const;
    // None, with an error line, for an unknown one.
    const GuideStepJson* GetGuideStep(int id) const;

private:
    friend class Singleton<GuideDataConfigManager>;

    GuideTable table_, oldTable_;
};
