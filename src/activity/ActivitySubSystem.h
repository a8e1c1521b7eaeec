#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

class SceneObject;
struct ResData;
struct TableRoom_Node;
enum class TopCurrencyType;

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
    // Its entrance at home: where that is on the main screen, empty for none. It takes the button there, may
    // have the one that leads to its own level, and lets go of them.
    virtual std::string GetEntranceOnMain() const { return {}; }
    virtual void BindMainEntrance(SceneObject& button) {}
    virtual void UpdatePlayBtn(SceneObject& button) {}
    virtual void UnBindMainEntrance() {}
    // What its own levels are called,
    virtual std::string GetInGameTitle() const { return {}; }
    // and what it puts in place of the dialog when one of them is lost: below this root, what is done to it
    // when it speaks, and a decoration.
    virtual SceneObject* GetReviveDialog(SceneObject& root) { return nullptr; }
    virtual std::function<void(SceneObject&)> GetReviveDialogChangeHandler() { return {}; }
    virtual void AddActivityDecor4ReviveDialog(SceneObject& root) {}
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
    virtual Activity* GetActivity(ActivityType type) const { return nullptr; }
    // The level button of an event: whether it leads to a level, and what it says otherwise.
    bool ShouldPlayActivityLevel() const { return false; }
    void TipPlayActivityLevel(SceneObject& button) const {}
    // The currencies that an event wants to see at the top while its room is open; false for the usual ones.
    bool ChangeCurrencyShow(TopCurrencyType& currencies) const { return false; }
    // The player has come into the room of an event, and has left it.
    void ActivityRoomEnter(int roomId) const {}
    void ExitActivityRoom() const {}
    // Whether a room belongs to an event that is open now.
    bool IsRoomInActivity(int roomId) const { return false; }
    // An event may change which places of its room get a bubble, and their icons; and it may take their taps.
    void UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const {}
    std::string ChangeDecoBubbleIcon(int nodeId, const std::string& usual) const { return usual; }
    bool TryActivityBubbleClick(const TableRoom_Node& node) const { return false; }
    // Whether the way down from an upper layer lies in the corner.
    bool UseLeftCornerExitHome() const { return false; }
    // The music that an event plays in levels in place of the usual one.
    std::string ChangeTileGameMusic(const std::string& usual) const { return usual; }

    // ---- At home. Where one of these says true, an event has shown something ----

    bool ActivityDoGuide() const { return false; }  // How it is played, once.
    bool PopAtReturnHome() const { return false; }  // What the level just played has brought.
    bool PopUpActivity() const { return false; }    // Itself, once in a while.

    // What an event adds to the day's gift, which it shows in this row; and it may dress the gift's window.
    std::vector<ResData> AddDailyBonus(SceneObject& row) const;
    void DecoDailyBonus(SceneObject& background) const;

    // ---- After a level. Where one of these says true, an event shows something of its own first and then
    // runs the callback; otherwise nothing happens, and the caller goes on ----

    virtual bool PopAfterGameSuc(Callback<> after) { return false; }
    virtual bool PopBeforeRetry(Callback<> after) { return false; }
    // The reward stands there; the callback lets the player leave it.
    virtual bool GameRewardExtra(Callback<> enable) { return false; }
    // Whether an event shows the end of its own level itself.
    virtual bool PopActivityGameSuc() { return false; }

    // Where the video for a revive is booked in an event's level; empty for the usual place.
    virtual std::string ChangeReviveADPlacement() const { return {}; }
    // The event that speaks for itself when the row is full, or none.
    virtual Activity* IsActivityChangeInGameReviveDialog() const { return nullptr; }
};
