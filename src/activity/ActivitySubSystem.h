#pragma once

#include <string>
#include <vector>

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

enum class ActivityType {
    ActivityNone = 0,
    SummerBeach = 1,
    ThanksGiving2021 = 2,
    Christmas2021 = 3,
    Valentine2022 = 4,
    Easter2022 = 5
};

// A timed event with a room, levels and rewards of its own.
class Activity {
public:
    virtual ~Activity() = default;

    ActivityType Type = ActivityType::ActivityNone;
    virtual int GetActivityRoomID() const { return 0; }          // 0: it has none.
    virtual void Change2ActivityMain() {}                        // Shows its own view of the home.
    virtual bool Change2ActivityLevel() const { return false; }  // Whether its own level comes next.
    virtual int GetCurActivityLevelID() const { return 0; }
    virtual void ActivityLevelPassed(bool isWon) {}  // Its own level has ended.
};

// Opens and closes the timed events.
class ActivitySubSystem : public GlobalSystem<ActivitySubSystem>, public IUpdatable {
public:
    bool m_Inited = false;

    void Init() {
        m_Inited = true;
        Pending("ActivitySubSystem::Init");
    }
    void Update(float deltaTime) override {}
    // An ordinary level has ended.
    void LevelPassed(bool isWon) { Pending("ActivitySubSystem::LevelPassed"); }
    bool HasActivity() const { return false; }
    bool UseMainLevel() const { return false; }
    std::vector<Activity*> GetOpeningActivities() const { return {}; }
    Activity* GetActivity(ActivityType type) const { return nullptr; }
    // The music that an event plays in levels in place of the usual one.
    std::string ChangeTileGameMusic(const std::string& usual) const { return usual; }
};
