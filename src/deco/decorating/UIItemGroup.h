#pragma once

#include <memory>
#include <string>
#include <vector>

#include "deco/decorating/UISelectableItem.h"
#include "ui/TouchMaskHold.h"

class RoomItem;
class RoomNode;

// The strip at the foot of the screen where the player tries up to four pieces of furniture in their place
// and keeps one. Some places are paid for here, with videos or diamonds, when he keeps the first piece.
class UIItemGroup : public UISceneObjectWrapper {
public:
    enum class Event { SelectionConfirm, SelectionCancel };

    // Hears once for each node how the choice has ended: kept, saved and at rest in its place, or put back.
    UIItemGroup(SceneObject* root, Callback<Event, int> onEvent);

    // Offers the pieces of a node. In one that was just bought something has to stay: there is no way back.
    void SetData(RoomNode& node, bool isJustBought);
    // Lets the player see a piece in its place.
    void SelectItem(const std::string& itemId);

    // The player has left the room, or it is no longer his: nobody hears of the choice.
    void Dismiss();

    void onSelectionConfirmClick();
    void OnSelectionCancelClick();
    // One video, or all the diamonds, towards the node.
    void OnWatchAdClicked();
    void OnDiamondBuyClicked();

    // ---- Spare: the game does without these ----

    // Marks a piece as the chosen one and leaves the room as it is; an empty id marks none.
    void SetUISelect(const std::string& itemId);

private:
    void ShowSlots();
    void Mark(RoomItem* item);
    void ShowOtherNodes(bool shown);
    void UpdateNewState();
    void updateConfirmButton();
    void ShowPayment();
    void UpdateAdButton();
    void OnVideoEnded(int nodeId);
    void KeepBought();
    bool RefuseLocked() const;
    void EndConfirm();
    void Close(Event event);
    void Show(const char* child, bool shown);

    std::vector<std::unique_ptr<UISelectableItem>> _uiItems_;
    std::vector<Ref<RoomItem>> _itemList_;  // One for each of them.
    Ref<RoomNode> node_;
    Ref<RoomItem> _selectItem_;
    Callback<Event, int> _onEvent_;
    bool m_IsNodeBuy_ = false;    // The place was bought just now,
    bool m_AlwaysFirst_ = false;  // and what he keeps is his first choice there.
    bool isWatching_ = false;
    TouchMaskHold quiet_;
};
