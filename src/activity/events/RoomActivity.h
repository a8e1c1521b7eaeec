#pragma once

#include <string>
#include <vector>

#include "activity/Activity.h"
#include "activity/events/EventGifts.h"
#include "activity/events/MainEntrance.h"
#include "activity/events/RoomEvent.h"

class Room;
class UIWindow;

// An event with a room of its own, which stays the player's when the event is over. This is what all of them
// have: the room and the way there and back, a present at the first visit, a share of the day's gift, a gift
// shop, and the end, when everything stands. How its places are won is the event's own affair.
//
// A late payment can open one of them once more beside the next one, so each window finds its own:
// RoomActivity::Of(*this).
class RoomActivity : public Activity {
public:
    explicit RoomActivity(ActivityType type) : Activity(type), event(RoomEvent::Of(type)), gifts(type) {}

    // The event that this window belongs to, or none while it isn't open.
    static RoomActivity* Of(const UIWindow& window);

    const RoomEvent& event;
    const EventGifts gifts;

    // ---- Its room ----

    bool IsRoomReady() const;  // Its files are here, and it is open to the player.
    bool HasEntered() const { return event.Progress().hasEntered; }
    // The room while the player is in it, or none.
    Room* CurrentRoom() const;
    // Whether everything that belongs there is the player's. A room that isn't there yet isn't finished.
    virtual bool IsRoomFinished() const;

    // The way in, behind the event's curtain. Whoever begins a level there comes back there.
    void EnterRoom();
    // Brings its buttons on the main screen up to date.
    void RefreshButtons();

    // The player lacks an event's currency: it offers him more; or hears that it comes back when the event
    // does.
    static void OfferMore(ResourceId currency);
    // Opens its gift shop. `closed` runs when the player has closed it, not when it leads him elsewhere.
    virtual void OpenGiftShop(Callback<> closed = {});

    // ---- What the game asks ----

    bool Init(const ActivityControlDataJson& row) override;
    void Update(float deltaTime) override;
    std::string GetEntranceOnMain() const override;
    void BindMainEntrance(SceneObject& button) override;
    void UnBindMainEntrance() override { entrance_.UnBind(); }
    int GetPopUpIntervalInSecond() const override;
    bool PopUp() override;
    bool ActivityDoGuide() override;
    std::vector<ResData> AddDailyBonus(SceneObject* root) override;

    int GetActivityRoomID() const override;
    bool IsRoomInActivity(int room) const override { return room == GetActivityRoomID(); }
    void Change2ActivityMain() override;

protected:
    // ---- What each event says ----

    // How much of its currency the first visit brings, and the day's gift now; 0 for none.
    virtual int FirstPresent() const { return 0; }
    virtual int DailyShare(bool hasCard) const = 0;
    // What else the first visit begins, in the call that gives the present.
    virtual void OnFirstVisit() {}
    // The room is there; once in a run.
    virtual void OnRoomReady() {}
    // Its buttons on the main screen while the player is in the room. Those who have more call this as well.
    virtual void SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight);
    // What stands on the main screen and comes with the event: it is loaded at the first visit, and stays.
    SceneObject* GetOrLoad(SceneObject* place, const std::string& name) const;
    // Whether the entrance shows that something waits in the room.
    virtual bool HasNews() const;

    // For rooms whose places are won: gives bubbles to the next ones of this list, so many at most.
    void AddPlacesToWin(std::vector<const TableRoom_Node*>& nodes, const std::vector<int>& order,
                        int count) const;
    // Whether a place of the room that the player is in hasn't been won yet.
    bool IsToWin(int node) const;
    // The player has won a place, and can furnish it. `from` tells the makers where.
    void GivePlace(int node, const std::string& from) const;

private:
    void OnFilesChecked(bool hasCome);
    void OpenRoom();
    void NoteVisit();
    bool IsInvited() const;
    void ShowEntrance();
    void ShowGiftSign() const;
    void ShowEnd();

    DateTime begin_;
    bool hasFiles_ = false, isReady_ = false;
    bool isShown_ = false;     // A lesson has led the player to the entrance.
    bool wasFinished_ = true;  // The room, when the player was last seen there.
    MainEntrance entrance_{*this, "TimeGroup/Text"};
    Ref<SceneObject> giftButton_;  // In the room.
};
