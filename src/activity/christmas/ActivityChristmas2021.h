#pragma once

#include <string>
#include <vector>

#include "activity/ActionRecorder.h"
#include "activity/christmas/ChristmasPlaces.h"
#include "activity/events/RoomActivity.h"

struct Christmas2021Config;

// Christmas: a cabin in the snow. Whatever stands there is won in levels of its own, and each try costs a
// bell.
class ActivityChristmas2021 : public RoomActivity {
public:
    ActivityChristmas2021() : RoomActivity(ActivityType::Christmas2021) {}

    static const Christmas2021Config& Rules();
    static ChristmasPlaces Places();

    // ---- What its windows do ----

    // The place that the player has played for last.
    int CurPlayNode() const { return m_CurPlayNode_; }
    // Leads into the next level of a place, which costs a bell. Without a bell one sees where to get some.
    void PlayNode(int place);
    // Whether the player can play on there, right after a won level.
    bool CanPlayOn() const;
    // Puts up what the player has won, and lets him choose how it looks.
    void InstallNode(int place);

    // What the player does in the cabin stands in the report about his visit.
    void Note(const std::string& action) { actions_.DoAction(action); }

    void OpenGiftShop(Callback<> closed = {}) override;

    // ---- What the game asks ----

    void BindMainEntrance(SceneObject& button) override;
    bool ActivityRoomEnter(int room) override;
    void Change2ActivityMain() override;
    bool ExitActivityRoom() override;
    bool PopAtReturnHome() override { return CurrentRoom() && ShowHelp(); }
    bool UseLeftCornerExitHome() const override { return CurrentRoom() != nullptr; }
    bool ChangeCurrencyShow(TopCurrencyType& currencies) const override;
    bool UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const override;

    bool Change2ActivityLevel() const override { return GetCurActivityLevelID() > 0; }
    int GetCurActivityLevelID() const override { return Places().NextLevel(m_CurPlayNode_); }
    std::string GetInGameTitle() const override;
    void ActivityLevelBegins() override;
    void ActivityLevelPassed(bool isWon) override;
    bool PopActivityGameSuc() override;
    std::string ChangeReviveADPlacement() const override;
    std::optional<PriceOfLosing> GetPriceOfLosing() const override;

private:
    int FirstPresent() const override;
    int DailyShare(bool hasCard) const override;
    void OnFirstVisit() override;
    void OnRoomReady() override;
    void SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight) override;
    bool HasNews() const override;

    void ReportVisit() const;
    void OpenPlace(int place);
    void OnOutDoorClicked();
    void ChangeLayer();
    void UpdateDoor() const;
    static bool ShowHelp();

    ActionRecorder actions_;
    Ref<SceneObject> door_;
    int m_CurPlayNode_ = 0;
};
