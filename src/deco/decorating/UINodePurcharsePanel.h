#pragma once

#include "storage/resources/ResourceId.h"
#include "ui/TouchMaskHold.h"
#include "util/UISceneObjectWrapper.h"

class RoomNode;

// Says what a place of the room is for and what it costs. Coins fly into the price before they are paid;
// whoever closes the panel meanwhile, or opens it for another place, has bought nothing.
class UINodePurcharsePanel : public UISceneObjectWrapper {
public:
    // For those who work on the game: from the next way home on, furniture is dragged to its place.
    inline static bool m_UseDrag = false;

    explicit UINodePurcharsePanel(SceneObject* root);

    // Shows it for another place. `buy` is called when the player's coins have arrived, and takes them.
    virtual void Open(const RoomNode& node, Callback<> buy);
    // It lies where it belongs, beside the place.
    virtual void SetOffset() {}
    void Close();
    // Does what the buy button does.
    void OnBuyClicked();

protected:
    bool CanPay() const;
    virtual SceneObject* WhereCoinsGo() const;

private:
    void OnPaid(int offer);
    void Buy(int offer);

    ResourceId resource_{};
    int cost_ = 0;
    Callback<> _buyCB_;
    int offer_ = 0;  // Rises with each opening and closing, so that a late flight buys nothing.
    bool isPaying_ = false;
    TouchMaskHold quiet_;
};
