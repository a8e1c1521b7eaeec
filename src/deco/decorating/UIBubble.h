#pragma once

#include "deco/decorating/BubbleFDG.h"
#include "util/UISceneObjectWrapper.h"

struct TableRoom_Node;

// The round sign over a place in the room. Usually it is there for what can be bought now: its icon says
// what, its rim for what kind of payment. While the player looks at the whole room there is one over every
// place, and it says how far that is done.
class UIBubble : public UISceneObjectWrapper, public IFDGNode {
public:
    UIBubble(const TableRoom_Node& nodeConfig, SceneObject& object, Callback<UIBubble&> clickOnBubble);

    const TableRoom_Node& NodeConfig() const { return _nodeConfig_; }
    // Shows how the place stands now.
    void UpdateStatus(bool preview);
    // Breathes, or rests.
    void Invite(bool invites);
    // Does what a tap on it does.
    void onClick();

    // Where its piece lies on the canvas. One that can be seen already stays until it is moved.
    void SetHome(Vec2 place);
    void MoveTo(Vec2 place);

    float Size() const override;
    int Id() const override;
    bool IsPin() const override { return false; }
    Vec3 GetPosition(Space) const override { return _home_; }

    // The sprite of the rim.
    static const char* GetIconBGName(const TableRoom_Node& node, bool isUnlocked);

private:
    const TableRoom_Node& _nodeConfig_;
    Callback<UIBubble&> _clickOnBubbleClick_;
    Vec2 _home_;
};
