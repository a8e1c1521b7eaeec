#pragma once

#include <map>
#include <string>

#include "ui/UIWindow.h"
#include "ui/currency/TopCurrencyType.h"

class Animator;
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
    // needs the room. The window that closes just now doesn't count.
    static bool TryAnimShow(const UIWindow* closing = nullptr);
    static void AnimHide(bool without_currency = false);

    // Does what the play button does.
    static void PlayGame();
    // The same, by the hand of the guide.
    void GuideStartGame(const std::string& text);
    METHODS(UIMainGroupController, GuideStartGame)
    // Starts a level of the train.
    void PlayLevelTrainGame(int day_index, int level_id, int play_state);
    // Shows anew which buttons lead to something that the player hasn't seen.
    static void UpdateNewState();

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;

    void Refresh();
    void PlayInAnims();
    void PlayOutAnims();
    void MoveGroups(bool in);

    void onButtonGoToTinyGame();
    void StartLevel();

    // ---- UIMainGroupController.Entries.cpp: the buttons that lead to a feature's window ----

    void BindEntries();
    void OpenEntry(const std::string& window);

    Ref<SceneObject> levelText_;
    bool isBtnsShowed_ = true;
    inline static TopCurrencyType sCurCurrencyType_ = TopCurrencyType::None;
};
