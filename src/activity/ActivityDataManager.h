#pragma once

#include <vector>

#include "activity/formats/ActivityTable.h"
#include "framework/Singleton.h"

// The rules of the events. One that the table has lost reads as empty, and its event stays closed.
class ActivityDataManager : public Singleton<ActivityDataManager> {
public:
    void InitConfigs();

    // GetActivityData(&ActivityTable::summerbeach)
    template <class Rules>
    const Rules& GetActivityData(std::vector<Rules> ActivityTable::*section) const {
        static const Rules none;
        const std::vector<Rules>& rows = table_.*section;
        return rows.empty() ? none : rows.front();
    }
    const ActivityBonusJson* GetActivityBonus(int id) const;

private:
    friend class Singleton<ActivityDataManager>;

    ActivityTable table_;
};
