#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "activity/ActivityType.h"
#include "engine/objects/Callback.h"
#include "storage/resources/ResData.h"
#include "util/DateTime.h"

class SceneObject;
class StorageReplacedOpening;
struct ActivityControlDataJson;
struct FurnitureSale;
struct PriceOfLosing;
struct TableRoom_Node;
enum class TopCurrencyType;

// An event of a season. It plays by its own rules, and the rest of the game asks it at many places whether it
// wants something else there: each event says so for those that concern it. What says true has taken the
// matter on, and nobody after it is asked.
//
// It is made once in a run, and lives to its end, also when the player has finished it: windows may still ask
// it. Rooms, tables and progress may be replaced meanwhile, so it keeps numbers and looks up the rest.
class Activity : public Object {
public:
    explicit Activity(ActivityType type) : Type(type) {}

    const ActivityType Type;

    // The atlas of its pictures. With its windows it lies in the folder that comes with the event.
    static std::string AtlasOf(const ActivityControlDataJson& row);

    // ---- Its opening ----

    // Begins this opening, or goes on with it; false when the player has finished it.
    virtual bool Init(const ActivityControlDataJson& row);
    // Another opening than the last time, perhaps because the clock was wrong then. What mustn't stay changes
    // places with what was kept of this one. When there is nothing, it begins cleared.
    virtual void ExchangeActivityStorage(StorageReplacedOpening& other) {}
    virtual void ClearActivityStorage() {}
    virtual void ActivityBegin() {}  // The player has joined it.
    virtual void ActivityFinish();   // The player has won all that there is.
    bool IsFinished() const;
    DateTime EndTime() const { return end_; }
    std::string GetLeftTimeText() const;  // "02d", "01h05m"; "--:--" when it is over.
    virtual void Update(float deltaTime) {}

    // A lesson that waits for a good moment at home. The answer is whether it has begun.
    void SetGuide(int guide) { m_GuideID_ = guide; }
    bool TryGuide();

    // ---- On the main screen ----

    // Where its entrance is there; empty for none. It takes the button, may have the one that leads to its
    // own level, and lets go of both.
    virtual std::string GetEntranceOnMain() const { return {}; }
    virtual void BindMainEntrance(SceneObject& button) {}
    virtual void UpdatePlayBtn(SceneObject& button) {}
    virtual void UnBindMainEntrance() {}
    // Says why the button leads to no level now.
    virtual bool ShowEnterLevelTip(SceneObject& button) { return false; }

    // ---- At home ----

    virtual int GetPopUpIntervalInSecond() const { return -1; }  // Its window comes so often; below 1: never.
    virtual bool PopUp() { return false; }
    virtual bool ActivityDoGuide() { return TryGuide(); }  // After a level, before anything else.
    virtual bool PopAtReturnHome() { return false; }       // After a level: what that has brought.
    // The day's gift: what it adds, shown below this root if there is one, and how it decorates the window.
    virtual std::vector<ResData> AddDailyBonus(SceneObject* root) { return {}; }
    virtual bool DecoDailyBonus(SceneObject& root) { return false; }

    // ---- Its room ----

    virtual int GetActivityRoomID() const { return 0; }  // 0: it has none.
    virtual bool IsRoomInActivity(int room) const { return false; }
    virtual void Change2ActivityMain() {}  // The player is there after a level: shows its own buttons.
    virtual bool ActivityRoomEnter(int room) { return false; }
    virtual bool ExitActivityRoom() { return false; }
    virtual bool UseLeftCornerExitHome() const { return false; }  // Where the way out of its inner layer is.
    virtual bool ChangeCurrencyShow(TopCurrencyType& currencies) const { return false; }
    // Which places get a bubble, with which icon, and what a tap there does.
    virtual bool UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const { return false; }
    virtual bool ChangeDecoBubbleIcon(int node, std::string& icon) const { return false; }
    virtual bool TryActivityBubbleClick(const TableRoom_Node& node) { return false; }
    // What the furniture shop does there in place of selling.
    virtual std::function<void(const FurnitureSale&)> GetCurRoomFurnitureShopBuyFunc() { return {}; }

    // ---- Levels ----

    virtual bool Change2ActivityLevel() const { return false; }  // Whether its own level comes next.
    virtual int GetCurActivityLevelID() const { return -1; }
    virtual bool UseMainLevel() const { return false; }  // For those who have won every level.
    virtual void ActivityLevelBegins() {}                // Its own level is there, and can take its price.
    virtual void ActivityLevelPassed(bool isWon) {}      // Its own level has ended,
    virtual void NormalLevelPassed(bool isWon) {}        // or an ordinary one.
    virtual void LevelWon() {}                           // Any level, that of the train included.
    // How its own levels are called, the picture over their seats, and the music while it is open.
    virtual std::string GetInGameTitle() const { return {}; }
    virtual std::string ChangeInGameBoardAppearence() const { return {}; }
    virtual bool ChangeTileGameMusic(std::string& music) const { return false; }

    // An event that takes one of these runs the callback when the player has seen what it shows.
    virtual bool PopAfterGameSuc(Callback<> next) { return false; }  // After "Well done!".
    virtual bool PopBeforeRetry(Callback<> next) { return false; }
    virtual bool GameRewardExtra(Callback<> goOn) { return false; }  // Beside the reward of a won level.
    virtual bool HasGameRewardExtra() const { return false; }        // Whether that will show something.
    virtual bool PopActivityGameSuc() { return false; }  // The end of its own level, way home included.

    // ---- A lost level of its own ----

    virtual std::string ChangeReviveADPlacement() const { return {}; }
    // What speaks in place of the usual dialog, made below this root; what is done to it when it speaks; and
    // a decoration.
    virtual bool ChangeInGameReviveDialog() const { return false; }
    virtual SceneObject* GetReviveDialog(SceneObject& root) { return nullptr; }
    virtual std::function<void(SceneObject&)> GetReviveDialogChangeHandler() { return {}; }
    virtual void AddActivityDecor4ReviveDialog(SceneObject& root) {}
    // What the player loses with it; none: what an ordinary level would cost.
    virtual std::optional<PriceOfLosing> GetPriceOfLosing() const;

private:
    DateTime end_;
    int m_GuideID_ = 0;
};
