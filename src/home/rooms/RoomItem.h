#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/objects/Callback.h"

class Room;
class RoomItemView;
class RoomNode;
struct RoomItemCfg;

// One piece of furniture that a node can show: one of those to choose from, or what stood there before. Its
// id begins with its node's: "400101_2#sofa_rose".
class RoomItem : public Object {
public:
    enum class Status { Lock = -1, UnBuy = 0, Received = 2 };

    RoomItem(const RoomItemCfg& viewConfig, RoomNode& node);
    ~RoomItem() override;

    const std::string& Id() const;
    RoomNode& Node() const { return node_; }
    const RoomItemCfg& ViewConfig() const { return config_; }
    // Stood there before the node was bought.
    bool IsOld() const;

    // Its picture in the panel; old pieces have none.
    SpriteName Icon() const;
    static SpriteName GetItemIcon(const std::string& itemId, int roomResId);
    // The node that an item's id begins with; 0 when it begins with no number.
    static std::int64_t parseNodeID(const std::string& itemId);

    // The middle of it in pixels from the middle of the room.
    Vec2 Offset() const;

    // Makes it the node's choice, for good.
    void SaveSelection();

    // ---- Its picture ----

    // Shows it, loaded at the first time.
    void UpdateSpriteAndOffset();
    void ClearGraphic();
    bool TouchTest(Vec2 screenPos) const;
    // Parts that come and go with other nodes.
    void CheckTriggeredSubPart();
    void HidePart(const std::vector<std::string>& parts);
    void ShowPart(const std::vector<std::string>& parts);
    void OnlyShowPart(const std::string& path);
    std::vector<SpriteName> GetSprites() const;
    void SetLastRender(const std::vector<SpriteName>& sprites);

    // The piece moves as it is tapped, tried, put back. Those with a callback call it exactly once: at the
    // end of the movement, after `time` seconds if that is above 0 and less, or at once when nothing moves.
    void OnTap();
    void OnSelected();
    void OnDeSelect();
    void TryPlayAni(const std::string& state);
    void TryAppear(Callback<> cb);
    // Chosen for the first time, and chosen again.
    void OnChangeDifferentItem(Callback<> cb, float time = -1);
    void OnConfirm(Callback<> cb, float time = -1);
    // Cleared away.
    void Clean(Callback<> cb, float time = -1);

    // ---- Spare: the game does without these ----

    // The middle of it in the world, and in pixels of the window: there it will be when the camera has come
    // to rest.
    Vec2 WorldPosition() const { return Offset() / 100; }
    Vec2 ScreenPos() const;
    // Shown at once, and moves as if just chosen for the first time.
    void PendingReceived();

private:
    void Play(std::string_view state, float limit = 0, Callback<> callback = {});

    const RoomItemCfg& config_;
    RoomNode& node_;
    std::unique_ptr<RoomItemView> graphic_;  // Made when it is first shown.
};
