/*
 * Ties one row of the room's table to a scene object and keeps its look, animation and place in
 * step with the room. UpdateStatus reads the current room on each call and switches between the
 * looks. The place is kept twice: as a home, which spreading starts from, and as the object's own
 * position, which MoveTo changes gradually.
 */
#include "deco/decorating/UIBubble.h"

#include <fmt/format.h>

#include "activity/ActivitySubSystem.h"
#include "engine/time/Animator.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"

namespace {

constexpr const char* looks[] = {"PlaceBg", "FinishedBuyPlaceBg", "UnfinishedBuyPlaceBg", "LockedPlaceBg",
                                 "NewPlaceBg"};
constexpr float movingTime = 1;

}  // namespace

// The row is kept by reference, so it must outlive the bubble.
UIBubble::UIBubble(const TableRoom_Node& nodeConfig, SceneObject& object, Callback<UIBubble&> clickOnBubble)
    : UISceneObjectWrapper(&object),
      _nodeConfig_(nodeConfig),
      _clickOnBubbleClick_(std::move(clickOnBubble)) {
    SetName(fmt::format("{0}_{1}", Name(), nodeConfig.id));
    // Every look answers taps alike, whichever is shown.
    for (const char* look : looks) BindButton(look, Bound(this, &UIBubble::onClick));
}

void UIBubble::onClick() {
    // An activity may take the tap for itself; then the window's callback isn't called.
    if (_nodeConfig_.IsActivityNode() && ActivitySubSystem::Instance().TryActivityBubbleClick(_nodeConfig_))
        return;
    _clickOnBubbleClick_(*this);
}

// ---- Its look ----

void UIBubble::UpdateStatus(bool preview) {
    Room* room = RoomManager::Instance().CurrentInRoom();
    if (!room || !room->GetNode(Id())) return;
    RoomData& data = room->Data();
    const RoomNode::Status status = data.GetNodeStatus(Id());
    const bool isClosed = status == RoomNode::Status::Lock;

    if (const auto* kind = HomeDataConfigManager::Instance().GetTableItemType(_nodeConfig_.nod_Type_ItemType))
        if (auto* icon = GetItem<Image>("PlaceBg/PlaceIcon"); icon && !kind->item_RoomRes.empty())
            icon->sprite = "UICommonAtlas/" +
                           ActivitySubSystem::Instance().ChangeDecoBubbleIcon(Id(), kind->item_RoomRes);
    if (auto* rim = GetItem<Image>("PlaceBg/Background"))
        rim->sprite =
            fmt::format("UICommonAtlas/{}", GetIconBGName(_nodeConfig_, status == RoomNode::Status::Unlock));

    // In a preview exactly one of the three looks below is on: an owned place that fails
    // NodeFullTest counts as unfinished, just like an unlocked one.
    const bool isDone = preview && status == RoomNode::Status::Own && data.NodeFullTest(Id());
    const auto show = [&](const char* look, bool shown) {
        SceneObject* object = GetItem(look);
        // A look that stays as it was is left alone, so a refresh doesn't start its animation
        // again.
        if (!object || object->IsActiveSelf() == shown) return;
        object->SetActive(shown);
        if (auto* animator = object->Get<Animator>()) animator->Play(preview ? "preview" : "normal");
    };
    // Outside a preview a locked place has no look at all, unless it belongs to an activity.
    show("PlaceBg", !preview && (!isClosed || _nodeConfig_.IsActivityNode()));
    show("FinishedBuyPlaceBg", isDone);
    show("UnfinishedBuyPlaceBg", preview && !isClosed && !isDone);
    show("LockedPlaceBg", preview && isClosed);
    show("PlaceBg/UIHint", _nodeConfig_.hostID > 0 && room->HasUnlockedNodesAtLayer(_nodeConfig_.hostID));
}

// The special panel goes before all constraints, and among these the first match in list order
// wins: {-6, -1} gives Special2. With hostID above 0 the loop ends at its first entry, whatever
// that is.
const char* UIBubble::GetIconBGName(const TableRoom_Node& node, bool isUnlocked) {
    if (node.UseSpecialPanel()) return "ui_home_main_bg_buildTouchPointValentineDay";
    for (const int condition : node.node_Constraint.value_or(std::vector<int>())) {
        if (condition == -2 || condition == -1) return "ui_home_main_bg_buildTouchPointSpecial";
        if (condition == -6) return "ui_home_main_bg_buildTouchPointSpecial2";
        if (condition == -7)
            return isUnlocked ? "ui_home_main_bg_buildTouchPointThanksGiving1"
                              : "ui_home_main_bg_buildTouchPointThanksGiving2";
        if (node.hostID > 0) return "ui_home_main_bg_buildTouchPointChristmas_enter";
    }
    return "ui_home_main_bg_buildTouchPoint";
}

// Call it after UpdateStatus, which plays "normal" when PlaceBg reappears and would end the
// invitation.
void UIBubble::Invite(bool invites) {
    auto* animator = GetItem<Animator>("PlaceBg");
    if (!animator || (animator->Current() == "invite") == invites) return;
    animator->Play(invites ? "invite" : "rest");
}

// ---- Its place ----

void UIBubble::SetHome(Vec2 place) {
    _home_ = place;
    // The window sets the home before it activates the bubble, so a hidden one appears there at
    // once instead of gliding in.
    if (!IsActive()) SetPosition(place, Space::Self);
}

void UIBubble::MoveTo(Vec2 place) {
    if (!_sceneObject_) return;
    // A move still under way must end even if the bubble is at its goal already, or it would be
    // carried off again.
    Tween::KillTarget(*_sceneObject_);
    if (_sceneObject_->LocalPosition().XY() != place) Tween::MoveLocal(*_sceneObject_, place, movingTime);
}

float UIBubble::Size() const { return _sceneObject_ ? _sceneObject_->Rectangle()->Size().y : 0; }

int UIBubble::Id() const { return _nodeConfig_.id; }
