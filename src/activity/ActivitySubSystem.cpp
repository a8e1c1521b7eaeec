#include "activity/ActivitySubSystem.h"

#include "storage/resources/ResData.h"

std::vector<ResData> ActivitySubSystem::AddDailyBonus(SceneObject&) const {
    return Pending("ActivitySubSystem::AddDailyBonus", std::vector<ResData>());
}

void ActivitySubSystem::DecoDailyBonus(SceneObject&) const { Pending("ActivitySubSystem::DecoDailyBonus"); }
