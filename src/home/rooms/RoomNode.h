#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "home/rooms/RoomItem.h"

class SceneObject;
struct ItemData;
struct RoomNodeCfg;
struct TableRoom_Node;

// One place of the room on screen that can be furnished. It shows one of its pieces, or what stood there
// before; a clean node has nothing but old things, which vanish when it is bought.
class RoomNode : public Object {
public:
    enum class Status { Lock = 0, Unlock = 1, Own = 2 };  // Unlock: can be bought.

    RoomNode(const RoomNodeCfg& graphicConfig, const TableRoom_Node& gameConfig, Room& room,
             SceneObject* parent);
    ~RoomNode() override;

    std::int64_t Id() const;
    Room& GetRoom() const { return room_; }
    const TableRoom_Node& Config() const { return config_; }
    bool IsCleanNode() const { return isClean_; }
    // Of several nodes below a finger the one with the highest is meant.
    int RenderQueue() const;
    // Where its pieces stand in the scene; none without a scene.
    SceneObject* transform() const;

    // What can be chosen here, in order. Where pieces are won one by one, only those that the player has.
    std::vector<RoomItem*> ItemListWithOutOld() const;
    // What is shown, or none.
    RoomItem* CurrentItem() const { return current_; }
    RoomItem* GetItem(const std::string& itemId) const;
    ItemData Price() const;

    // Shows a piece without saving it; with `change` it moves as if just tried. An id that isn't there
    // changes nothing, an empty one brings the old things back.
    void SetItem(const std::string& itemId, bool change);
    void ShowOldItem();
    // Shows the saved choice again.
    void resetDefault();
    void ClearGraphic();
    void Show(bool visible);
    bool IsShown() const;  // Not so in a sub-room that the player looks at from outside.
    // Clears the old things of a clean node away, and calls back once.
    void CleanNode(Callback<> cb, float time = -1);
    void TryAppear(Callback<> cb);

    bool TouchTest(Vec2 screenPos) const;

    // Where its bubble belongs: in pixels from the middle of the room, and in pixels of the window.
    Vec2 Offset() const;
    Vec2 ScreenPos() const;
    // Where the player chooses: while the old things still lie there, the place of the first piece.
    Vec2 PieceOffset() const;

    // Parts that are away while the player chooses here.
    void HideOnSelect();
    void ShowOnSelect();
    // Parts that depend on pieces of other nodes.
    void CheckPartAlongWith();
    void CheckTriggeredSubPart();
    // Nodes that move along with a first choice here.
    void TryAlongFirstConfirm();

    // ---- Spare: the game does without these ----

    const RoomNodeCfg& ViewConfig() const { return graphicConfig_; }
    // Where its bubble belongs in the world.
    Vec2 WorldPos() const { return Offset() / 100; }

private:
    const RoomNodeCfg& graphicConfig_;
    const TableRoom_Node& config_;
    Room& room_;
    std::vector<std::unique_ptr<RoomItem>> items_;
    RoomItem* current_ = nullptr;
    bool isClean_ = false;
    Ref<SceneObject> transform_;
};
