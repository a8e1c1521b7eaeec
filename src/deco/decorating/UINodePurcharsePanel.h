#pragma once

#include <string>

#include "storage/resources/ResourceId.h"
#include "ui/TouchMaskHold.h"
#include "util/UISceneObjectWrapper.h"

struct ItemData;

// Says what a place of the room is for and what it costs. Coins fly into the price before they are paid;
// whoever closes the panel meanwhile, or opens it for another place, has bought nothing.
class UINodePurcharsePanel : public UISceneObjectWrapper {
public:
    explicit UINodePurcharsePanel(SceneObject* root);

    // Shows it for another place. `buy` is called when the player's coins have arrived, and takes them.
    void Open(const ItemData& price, const std::string& name, bool isSpecial, Callback<> buy);
    void Close();
    // Does what the buy button does.
    void OnBuyClicked();

private:
    bool CanPay() const;
    void OnPaid(int offer);
    void Buy(int offer);

    ResourceId resource_{};
    int cost_ = 0;
    Callback<> _buyCB_;
    int offer_ = 0;  // Rises with each opening and closing, so that a late flight buys nothing.
    bool isPaying_ = false;
    TouchMaskHold quiet_;
};
