#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "activity/Activity.h"
#include "framework/SubSystem.h"

// Opens the events of the seasons, and asks them on behalf of everybody else. What is open stays so: an event
// that ends meanwhile goes on until the game is closed or the next one begins, so nothing that is under way
// loses it. Only other progress has other openings; the next way home decides anew.
class ActivitySubSystem : public GlobalSystem<ActivitySubSystem>, public IUpdatable {
public:
    ActivitySubSystem();

    // Whether it is decided.
    bool m_Inited = false;
    // Decides, and opens those events whose files are here. Newer files are fetched before.
    void Init();
    // On each way home: decides, if that is due. While no event is open, each day may bring one; many never
    // close the game.
    void ComeHome();
    void Update(float deltaTime) override;

    // ---- Which ones ----

    bool HasActivity() const { return !working_.empty(); }
    // Those that the player hasn't finished, in the order of the schedule.
    std::vector<Activity*> GetOpeningActivities() const;
    virtual Activity* GetActivity(ActivityType type) const;
    template <class Event>
    Event* GetActivity() const {
        for (const auto& event : working_)
            if (auto* found = dynamic_cast<Event*>(event.get())) return found;
        return nullptr;
    }

    // ---- Levels ----

    void LevelPassed(bool isWon);  // An ordinary one has ended.
    void LevelWon();               // Any level.
    bool UseMainLevel() const;
    // The level button of an event: whether it leads to a level, and what it says otherwise.
    bool ShouldPlayActivityLevel() const;
    void TipPlayActivityLevel(SceneObject& button) const;
    std::string ChangeTileGameMusic(const std::string& usual) const;
    // The picture over the seats in an event's level; empty for none.
    std::string ChangeInGameBoardAppearence() const;

    // ---- The rooms of events ----

    bool ChangeCurrencyShow(TopCurrencyType& currencies) const;
    void ActivityRoomEnter(int roomId) const;
    void ExitActivityRoom() const;
    bool IsRoomInActivity(int roomId) const { return EventOfRoom(roomId) != ActivityType::ActivityNone; }
    ActivityType EventOfRoom(int roomId) const;
    void UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const;
    std::string ChangeDecoBubbleIcon(int nodeId, const std::string& usual) const;
    bool TryActivityBubbleClick(const TableRoom_Node& node) const;
    bool UseLeftCornerExitHome() const;
    std::function<void(const FurnitureSale&)> GetCurRoomFurnitureShopBuyFunc() const;

    // ---- At home. Where one of these says true, an event has shown something ----

    bool ActivityDoGuide() const;
    bool PopAtReturnHome() const;
    bool PopUpActivity() const;
    // What the day's gift brings besides, shown below this root if there is one.
    std::vector<ResData> AddDailyBonus(SceneObject* root = nullptr) const;
    void DecoDailyBonus(SceneObject& root) const;

    // ---- After a level. Where one of these says true, an event shows something of its own first and then
    // runs the callback; otherwise nothing happens, and the caller goes on ----

    virtual bool PopAfterGameSuc(Callback<> after);
    virtual bool PopBeforeRetry(Callback<> after);
    // The reward stands there; the callback lets the player leave it.
    virtual bool GameRewardExtra(Callback<> enable);
    bool HasGameRewardExtra() const;  // Whether that will be so; shows nothing.
    // Whether an event shows the end of its own level itself.
    virtual bool PopActivityGameSuc();

    // Where the video for a revive is booked in an event's level; empty for the usual place.
    virtual std::string ChangeReviveADPlacement() const;
    // The event that speaks for itself when the row is full, or none.
    virtual Activity* IsActivityChangeInGameReviveDialog() const;

protected:
    virtual std::unique_ptr<Activity> CreateActivity(ActivityType type) const;

private:
    void AnswerLacks();
    void Open();
    template <class Ask>
    Activity* First(const Ask& saysYes) const;

    std::unique_ptr<Object> decision_;  // The last Init. What an earlier one has asked for opens nothing.
    std::int64_t decidedAt_ = 0;        // By the player's clock.
    std::vector<std::unique_ptr<Activity>> working_;
    std::vector<std::unique_ptr<Activity>> over_;  // Windows may still ask these.
};
