#pragma once

#include <functional>
#include <string>

#include "levelwindows/LevelWindow.h"
#include "protocol/BiEventNames.h"

class Figure;

// An offer to go on with a level that is as good as lost, or already lost: what is left of it, what the
// player has to pay with, and a way out. Whoever is about to leave a chest behind hears of it once, before he
// goes.
class SecondChanceWindow : public LevelWindow {
public:
    // The player has been away to pay, and hasn't. What he would lose stands beside the question at once, so
    // that one more "no" is enough, and what he can't pay isn't offered again.
    void AskAgain();

protected:
    void OnOpenWindow(const Args& objs) override;
    // ---- The chest ----

    // Says what giving up costs: in the dialog that a first try to leave brings, or else below the button.
    // With a chest the host speaks there, in this mood. Events have a dialog of their own, or none.
    void InitDialog(const std::string& mood);
    // The first try to leave; true when the dialog has something to say about it.
    bool AskToStay();

    // ---- What is left to do ----

    void ShowTriplesLeft();
    static int TriplesLeft();

    // ---- For analytics ----

    // What has happened, and in which level.
    static void Report(BiEventRovanti::GameEventType what);
    // With the number of the window that asks.
    static void ReportTilesLeft(const std::string& window);

    // ---- Ways to go on ----

    // Binds a button that does nothing while a video is on its way: one request at a time.
    bool IsAskedAgain() const { return isAskedAgain_; }
    void BindChoice(std::string_view path, Callback<> action);

private:
    void InitChestDialog(const std::string& mood);
    void InitEventDialog();
    void ShowChest(const SceneObject& dialog) const;

    Ref<SceneObject> dialog_;
    std::function<void(SceneObject&)> speak_;
    Ref<Figure> host_;
    bool hasWarned_ = false;
    bool isAskedAgain_ = false;
};
