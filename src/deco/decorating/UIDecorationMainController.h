#pragma once

#include <map>
#include <memory>
#include <string>

#include "deco/decorating/BubbleFDG.h"
#include "deco/decorating/RoomProgressController.h"
#include "deco/decorating/UIBubble.h"
#include "deco/decorating/UIItemGroup.h"
#include "deco/decorating/UINodePurcharsePanel.h"
#include "ui/AttentionHold.h"
#include "ui/UIWindow.h"

class BaseEvent;
class Room;

// Lies over the room and turns coins into furniture. A tap on a bubble leads to its price, the price to a
// choice of pieces, and that back to the room; a tap on a piece that stands there already leads to the choice
// at once. Meanwhile the home's buttons are aside, and they return whatever way the player takes.
class UIDecorationMainController : public UIWindowController {
public:
    // Preview: the player looks at the room with a bubble over every place, and may tap those, too.
    enum class DecoStatus { Waiting, Decorating, Preview };

    // ---- For other windows. While this one isn't open they do nothing ----

    // Shows a bubble over each place where something can be done now. Not while the player buys or chooses:
    // the bubbles come back after that by themselves.
    static void UpdateBubbles();
    // A window that needs the whole screen hides the bubbles, and calls UpdateBubbles when it closes.
    static void showAllBubbles(bool shown);
    // Puts back what the player was about to buy or to choose. What was just bought has to be chosen first.
    static void CancelSelect();
    static void SetPreview(bool on);
    // Puts up a place that costs nothing, as a tap on its bubble does.
    static void PutUp(int nodeId);
    // Shows anew what comes next, or nothing of that while a scene or a lesson leads the player.
    static void UpdateInvitation();
    static DecoStatus Status();

    // What the guide taps in the player's place: the bubble of a node, and the buy button.
    void GuideClickBubble(const std::string& nodeId);
    void GuideClickBuyNode(const std::string&) { _uiBubbleOperation_->OnBuyClicked(); }
    METHODS(UIDecorationMainController, GuideClickBubble, GuideClickBuyNode)

    // ---- Spare: the game does without these ----

    // Makes or renews the bubble of one place; and throws all of them away.
    static void ShowNewBubble(int nodeId);
    static void clearBubbles();
    // Opens the settings, while the home takes taps.
    static void onButtonSetting();

private:
    static UIDecorationMainController* Instance();

    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;
    void LateFrame() override;
    bool OnBack() override;

    Routine FollowSize();
    void ShowBubbles();
    void ShowBubble(const TableRoom_Node& node, const Room& room);
    void SpreadBubbles();
    void Invite(const Room* room);
    void HideBubbles();
    Vec2 InSafeArea(Vec2 place, Vec2 size);
    Vec2 BesideButtons(Vec2 place, float size);

    void onBubbleClick(UIBubble& bubble);
    void OnRoomTapped(Vec2 at);
    void OnRoomChanged();
    void Cancel();
    void BackToRoom();
    void Rest();

    // ---- UIDecorationMainController.Buying.cpp ----

    void OfferNode(const UIBubble& bubble);
    void AskPrice(const RoomNode& node, const UIBubble& bubble);
    void onNodeBuy(int nodeId);
    void OnNodeBought(RoomNode& node);
    void ChooseItem(RoomNode& node, bool isJustBought);
    void OnChosen(UIItemGroup::Event event, int nodeId);
    void EnterSubRoom(RoomNode& node);
    void AniShowBackBtn(bool show);
    static void TellStory(int nodeId);
    void OnReview(const BaseEvent&);

    DecoStatus _status_ = DecoStatus::Waiting;
    Vec2 screen_;  // For which everything has its place.
    BubbleFDG _bubbleFdg_;
    std::map<int, std::unique_ptr<UIBubble>>
        _uiBubbles_;  // By node. They stay, and are hidden when not needed.
    std::unique_ptr<UINodePurcharsePanel> _uiBubbleOperation_;
    std::unique_ptr<UIItemGroup> _selectPanel_;
    std::unique_ptr<RoomProgressController> m_RoomProgress_;
    TouchMaskHold quiet_;
    AttentionHold lookBack_;  // At the finished room.
    static constexpr const char* lookBackKey = "look back";
};
