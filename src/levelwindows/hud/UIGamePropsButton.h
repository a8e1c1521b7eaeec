#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class BaseEvent;

// The button of a prop beside the board: from which level on there is one, and how many the player has. A tap
// uses it, or leads to more. What he has just got is counted with a little feast, once his own eyes are on
// the button: see ShowAdd.
class UIGamePropsButton : public Component {
public:
    // Becomes the button of this prop; the callback runs after every use.
    void SetData(int propId, Callback<> onUsed);
    // Shows what the player has got since he last saw the number.
    void ShowAdd();
    // Reminds the player that he could use it.
    void Sway();
    // For the guide, which doesn't ask whether it is time for that.
    void GuideUse();

    void Created() override;
    void Shown() override;
    void Hidden() override { m_OnClickAction = {}; }

private:
    void OnClick();
    void OnBagChanged(const BaseEvent& event);
    void OnLevelEnter(const BaseEvent&) { ShowState(); }
    void OnLevelStart(const BaseEvent&);

    void ShowState();
    void ShowCount();
    void GiveToLatecomer();
    void OnUsed();
    void Flash(const char* effect);
    void SetText(const char* label, const std::string& text);

    int m_PropId = 0;
    Callback<> m_OnClickAction;
    int m_LastCount = 0;  // How many he had when he last looked.
    bool m_IsLocked = true;
    int m_FreeCount = 0;  // So many more cost nothing. The label counts these first.
};
