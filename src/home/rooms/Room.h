#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/time/Routine.h"
#include "engine/time/Tween.h"
#include "home/rooms/RoomData.h"
#include "protocol/BiEventNames.h"

class RoomGraphic;
struct FurnitureShopItem;

// One room of the home as the player furnishes it. Its state is always there; its nodes, and all that shows
// something, only while it is the room on screen. Some rooms have sub-rooms inside, called layers: 0 is the
// room itself.
//
// `Room.Buying.cpp` has what a purchase gives, `Room.View.cpp` what moves the camera and what fingers touch.
class Room : public Object {
public:
    enum class Status { Out = 0, Waiting = 1, SelectUIShowing = 2 };

    explicit Room(int roomId);
    ~Room() override;

    int Id() const { return data_.RoomId(); }
    int ResId() const { return data_.GetRoomResID(); }
    RoomData& Data() { return data_; }
    const RoomData& Data() const { return data_; }

    // What the decoration window does in the room on screen, or in the furthest one.
    void SetStatus(Status status) { status_ = status; }
    static void OutStatus();
    static void WaitingStatus();

    // ---- Its nodes, while it is on screen ----

    void InitGraphic();
    void ClearGraphic();
    SceneObject* transform() const;

    const std::vector<std::unique_ptr<RoomNode>>& AllNodes() const { return nodes_; }
    RoomNode* GetNode(std::int64_t nodeId) const;   // None, with an error line, when it isn't there.
    RoomNode* FindNode(std::int64_t nodeId) const;  // None, without a line.

    // Shows a piece without saving it.
    void SetItem(std::int64_t nodeId, const std::string& itemId, bool change);
    // Saves the choice.
    void SetSelectedItem(std::int64_t nodeId, const std::string& itemId) {
        data_.SetSelectedItem(nodeId, itemId);
    }

    // ---- Buying ----

    // Whether the node can be bought now. Ask before a payment: a node that is owned is never paid for again.
    bool CanBuyNode(std::int64_t nodeId) const { return data_.IsNodeUnlocked(nodeId); }
    // Takes the price and gives the node, in one call, so that no save has one without the other. False, and
    // nothing has changed, when it can't be bought now or the player can't pay.
    bool PayAndBuyNode(std::int64_t nodeId, BiEventRovanti::ItemChangeReason reason, Callback<> cleaned);
    // Gives a node with its pieces, its letters, and the next room if it was the last one. It has been paid
    // for. `cleaned` is called when a clean node has been cleared away; other nodes never call it.
    void BuyNode(std::int64_t nodeId, Callback<> cleaned);
    // Gives one piece, and makes it the choice. Pieces that the player has stay as they are.
    void BuyItem(std::int64_t nodeId, const std::string& itemId);

    // ---- What can be done next ----

    // Opens what may open now, and finds the nodes that get a bubble, in the order of the table.
    void UpdateCurrentSuggestNode();
    const std::vector<const TableRoom_Node*>& SuggestNodes() const { return suggested_; }

    // ---- Sub-rooms ----

    int CurHostLayer() const { return layer_; }
    // From one sub-room to another only when forced.
    void SetHostLayer(int layer, bool force_jump);
    void ResetHostLayer();
    void UpdateShow4HostLayer();
    bool HasUnlockedNodesAtLayer(int layer) const;

    // ---- Parts that depend on other nodes ----

    void CheckNodePartAlong();
    void CheckTriggeredSubPart();

    // ---- Progress ----

    bool IsAllMainNodesFinished() const;
    int GetMainNodesCount() const;
    float GetMainNodesFinishPercent() const;  // 0 to 1; a room without main nodes is finished.
    struct RoomChestState {
        const RoomRewardJson* data;
        bool is_got;
    };
    // The room's letters, from the first that is earned to the last.
    std::vector<RoomChestState> GetCurRoomChests() const;

    // The places that its furniture shop sells, each with whether the player has it already or can buy it
    // with coins. What he lacks comes first.
    std::vector<std::pair<const FurnitureShopItem*, bool>> GetFurnitureShopItems() const;

    // ---- Camera and fingers ----

    // Pixels of the window for a point of the room, in pixels from its middle. Where the camera is on its
    // way, they are those at its goal.
    Vec2 ToScreen(Vec2 offset) const;
    // Moves towards a node, or back until all of the room is seen, in half a second. The last move counts.
    void FocusOn(RoomNode& node, Callback<> cb = {});
    void FocusOff();
    // Shows the same part of the room in a window of another size.
    void FitCamera();
    // How much bigger than usual the camera sees the room.
    float GetVerticalRatio() const;
    // The node that a finger at this point would choose, or none.
    RoomNode* NodeAt(Vec2 screenPos) const;
    // Finds that node, which answers with a small movement, and the camera goes there.
    RoomNode* TapTest(Vec2 screenPos);
    // Where the node's bubble belongs, in pixels of the window; 0, 0 for an unknown one.
    Vec2 GetRoomNodeScreenPos(std::int64_t nodeId) const;

    // Lets the player see the first piece of a node that he doesn't own, and takes it away again.
    void PreviewNode(std::int64_t nodeId);
    void QuitPreview(std::int64_t nodeId);

    // The room as it was at first, and then furnished anew in the order of the player's purchases.
    void Return2Init();
    void ReviewInstall(Callback<> cb = {});
    // A player who has seen enough sees the rest at once.
    void HurryReview() { isHurried_ = true; }

    // ---- Spare: the game does without these ----

    static constexpr int COMING_SOON_ROOM = 99;
    Status RoomStatus() const { return status_; }
    // The first piece that can be chosen there; empty, with an error line, when there is none.
    std::string GetNodeFirstItem(std::int64_t nodeId) const;
    // For developers: buys all main nodes.
    void DebugFinish();

private:
    friend class RoomNode;

    void initNodes();
    void initItemFromStorage();
    void initCamera();
    float CalculateOrthographicSize(Vec2 seen) const;
    void ShowSaved(RoomNode& node);
    const TableRoom_Node* Row(std::int64_t nodeId) const;
    void NodeItemChanged(const RoomNode& changed);
    void ReceiveItems(const TableRoom_Node& node);
    void GiveAlong(const TableRoom_Node& bought);
    void GiveMissing();
    void PlayOthers(const TableRoom_Node& bought);
    bool IsSuggested(const TableRoom_Node& node);
    void Aim();
    Vec2 CentreFor(const RoomNode& node) const;
    void MoveCamera();
    void ReviewStep(int nodeId, Callback<> done);
    static Routine Review(Ref<Room> room, Callback<> cb);

    RoomData data_;
    Status status_ = Status::Out;
    int layer_ = 0;
    bool isHurried_ = false;
    std::vector<const TableRoom_Node*> suggested_;
    std::vector<std::unique_ptr<RoomNode>> nodes_;
    std::unique_ptr<RoomGraphic> graphic_;

    Ref<RoomNode> focus_;  // Where the player furnishes.
    // What of the room the camera shows, or will when it has arrived: in pixels, and from the room's middle.
    const Vec2 design_;
    Vec2 seen_ = design_, centre_;
    Tween move_, zoom_;
};
