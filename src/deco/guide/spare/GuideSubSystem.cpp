/*
 * Runs a guide step by its number, without a trigger; an unknown number changes nothing.
 */
#include "deco/guide/GuideSubSystem.h"

#include "deco/guide/GuideDataConfigManager.h"

void GuideSubSystem::DebugStartGuide(int step) {
    const GuideStepJson* found = GuideDataConfigManager::Instance().GetGuideStep(step);
    if (!found) return;
    m_CurGuideTrigger_.reset();
    DoGuide(*found);
}
