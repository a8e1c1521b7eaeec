#pragma once

#include <algorithm>
#include <functional>

#include "activity/ActivitySubSystem.h"
#include "ads/AdDataConfigManager.h"
#include "ads/formats/ActivityControlRow.h"
#include "home/visit/StateInHome.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "support/Day.h"
#include "support/Levels.h"
#include "ui/UIManager.h"

// Opens this event for everybody, and closes the others. It is there some frames later.
inline void OpenEvent(ActivityType event) {
    auto& schedule = AdDataConfigManager::Instance().table.activitycontrol;
    static const auto all = schedule;
    ActivityControlDataJson row = *std::ranges::find(all, int(event), &ActivityControlDataJson::activity);
    row.open_time = "1-1";
    row.end_time = "12-31";
    row.open_level = 0;
    schedule = {row};
    ActivitySubSystem::Instance().Init();
}
inline bool IsOpen(ActivityType event) { return ActivitySubSystem::Instance().GetActivity(event); }

// A player with thirty wins, who comes home on a day on which an event is open.
class EventTest : public LevelTest {
protected:
    explicit EventTest(const DateTime& now) {
        SetDate(now);
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 30;
        ComeHome();
    }

    static bool IsQuiet() { return StateInHome::Instance().MayPopUp(); }
    // Taps away whatever comes up until it holds.
    static bool TapsOnUntil(const std::function<bool()>& moment) {
        for (int looks = 0; looks < 200 && !moment(); ++looks) {
            if (!IsQuiet()) UIManager::Instance().Back();
            Play(0.5f);
        }
        return moment();
    }
    // He is at home, and nothing more comes up.
    static bool ComesToRest() {
        int quiet = 0;
        return TapsOnUntil([&quiet] { return (quiet = IsQuiet() ? quiet + 1 : 0) > 4; });
    }
};
