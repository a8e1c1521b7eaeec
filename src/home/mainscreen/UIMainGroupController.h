#pragma once

#include <map>
#include <string>

#include "ui/UIWindow.h"
#include "ui/currency/TopCurrencyType.h"

class BaseEvent;

// The screen that the player comes home to: the button into the next level, the way to his rooms, mails and
// settings, and at both sides what the game offers besides. It lies over the room. Windows that need the
// whole screen send it aside with AnimHide, and back with TryAnimShow when they close.
//
// A button that leads nowhere yet isn't there.
class UIMainGroupController : public UIWindowController {
public:
    // Whether its buttons react; true once the home has been entered.
    inline static bool ButtonClickEnable = false;

    // The screen while it is open, or none.
    static UIMainGroupController* Instance();
    static UIMainGroupController* Show();
    // Brings everything on it up to date; nothing when it isn't open.
    static void RefreshUI();
    // Shows what a window has sent aside; false when the player isn't at home, or sees another window that
    // needs the room.
    static bool TryAnimShow();
    static void AnimHide(bool without_currency = false);
    // For a player who hasn't seen it yet.
    static void HideAtOnce();
    // Whether its buttons are where the player can tap them.
    bool isBtnsShowed() const { return isBtnsShowed_; }

    // Whether a level can begin now. Whoever takes something for it asks first.
    bool CanStart() const;
    // Lets the play button breathe: nothing else at home waits for the player now.
    static void InviteToPlay(bool invites);
    // Does what the play button does.
    static void PlayGame();
    // Does so by the hand of the guide.
    void GuideStartGame(const std::string& text);
    METHODS(UIMainGroupController, GuideStartGame, SimulateButtonClick)
    // Starts a level of the train.
    void PlayLevelTrainGame(int day_index, int level_id, int play_state);
    // Does what the button of an event's level does.
    void PlayActivityGame() { onButtonGoToActivityLevel(); }
    // Shows anew which buttons lead to something that the player hasn't seen.
    static void UpdateNewState();

    // ---- The rooms of events ----

    // Gets the three groups of buttons in such a room, at the bottom, left and upper right, to fill them.
    using ButtonUpdate = Callback<SceneObject&, SceneObject&, SceneObject&>;
    // Takes the player to such a room, behind the event's curtain; or only shows its buttons.
    void Switch2ActivityRoom(int room, ButtonUpdate update, const std::string& curtain);
    void Change2ActivityDirectly(ButtonUpdate update);

    void Frame() override;

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
    bool OnBack() override;

    void Refresh();
    void PlayInAnims();
    void PlayOutAnims();
    void MoveGroups(bool in);

    void onButtonGoToTinyGame();
    void StartLevel();

    void onButtonGoToActivityLevel();
    void AskForFurniture();
    void MoveReturnButton(bool in);

    // ---- UIMainGroupController.Entries.cpp: the buttons that lead to a feature's window ----

    void BindEntries();
    void OpenEntry(const std::string& window);
    void OpenGift(const std::string& button);
    Routine KeepEntriesUpToDate();
    void UpdateEntries();
    void ShowDetails(const SceneObject& button);
    void UpdatePackGroupState();
    void ShowPanel(const std::string& panel);

    // ---- UIMainGroupController.EventRooms.cpp ----

    void OnActivityOpen(const BaseEvent&) { UpdateActivity(); }
    void UpdateActivity();
    void UnBindActivityEntrance();
    void ShowEventGroups(const ButtonUpdate& update);
    void ShowOwnGroups();
    void SwitchGroups(bool toEvent);
    void Back2NormalRoom();
    void ShowExit2Room();
    static void ComeInto(int room, Callback<> dress, Callback<> entered);
    void ResetHomeLayer();
    void SetPreview(bool on);

    static constexpr TopCurrencyType sDefaultCurrencyType =
        TopCurrencyType::Energy | TopCurrencyType::Coin | TopCurrencyType::Diamond;
    inline static TopCurrencyType sCurCurrencyType_ = sDefaultCurrencyType;
    std::map<std::string, Vec2> places_;  // Where the template has the groups of buttons.
    RoutineHandle entries_;
    bool isBtnsShowed_ = true;
    bool saysCouponEnds_ = false;
    std::string eventCurtain_;
};
