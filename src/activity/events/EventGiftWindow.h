#pragma once

#include "activity/events/EventGifts.h"
#include "ui/HomeWindow.h"

class RoomActivity;

// The three offers of an event, at "Root/MiddleGroup/Item1" to "Item3"; those that can't be had here aren't
// there. Most events have a window for them, and at Easter they lie in the window of the event.
//
// Each card has "ButtonBuy" or "ButtonWatch". Where there are only some a day, "LabelGroup/TextCount" says
// how many are left, and most have a ticket for each, "TicketGroup/TicketItem1" to "3". "ButtonBuyCountdown"
// and "ButtonWatchCountdown" take the buttons' places when there is none left, "ButtonLoadADS" when no video
// is ready.
class EventGiftWindow : public HomeWindow {
public:
    // Runs when the player has closed it, not when it leads him elsewhere.
    Callback<> CloseCB;

protected:
    // What stands before each amount.
    explicit EventGiftWindow(const char* prefix = "") : prefix_(prefix) {}

    // Windows that do more call these as well.
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    // The player has got something, and has seen it.
    virtual void OnTaken() {}
    // The player has tried to take something.
    virtual void OnTried(EventGifts::Place place, bool hasGot) {}

    Ref<RoomActivity> event_;  // None when it is opened without one.

private:
    using Place = EventGifts::Place;
    SceneObject* Card(Place place) const;
    void ShowGoods(Place place);
    void ShowState(Place place);
    void ShowPurse();
    Routine KeepUpToDate();
    void Take(Place place);
    void ShowTaken(Place place);
    void FindMore(ResourceId currency);

    const char* const prefix_;
    bool isTaking_ = false;
};
