/*
 * Lets the player buy a place by dragging its furniture into a circle. The constructor ties the
 * drag to the panel: the arrow goes when it begins, the light follows whether the furniture is
 * inside, and OnEndDrag buys or puts the furniture back. Open shows furniture and arrow anew and
 * picks the picture by the node's item type, while SetOffset lays out the parts around the circle.
 */
#include "deco/decorating/spare/UIDragPurchasePanel.h"

#include "deco/decorating/spare/BubbleLabelInfo.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomNode.h"
#include "home/tables/HomeDataConfigManager.h"
#include "ui/widgets/spare/MBDrag.h"
#include "util/CommonUtils.h"

namespace {

constexpr const char *circle = "TargetPos", *light = "TargetPos/Particle System", *arrow = "Arrow",
                     *furniture = "DragButton/DragObject";
constexpr float TargetCircleSize = 250;

}  // namespace

UIDragPurchasePanel::UIDragPurchasePanel(SceneObject* root) : UINodePurcharsePanel(root) {
    auto* drag = GetItem<MBDrag>(furniture);
    if (!drag) return;
    drag->onDragBegin.Add(Bound(this, [this] { CommonUtils::SetVisible(GetItem(arrow), false); }));
    drag->onEnterExitTarget.Add(
        Bound(this, [this](bool isInCircle) { CommonUtils::SetVisible(GetItem(light), isInCircle); }));
    drag->onDragEnd.Add(Bound(this, &UIDragPurchasePanel::OnEndDrag));
}

void UIDragPurchasePanel::Open(const RoomNode& node, Callback<> buy) {
    UINodePurcharsePanel::Open(node, std::move(buy));
    ShowFurniture(true);
    const auto* kind = HomeDataConfigManager::Instance().GetTableItemType(node.Config().nod_Type_ItemType);
    auto* icon = GetItem<Image>("DragButton/DragObject/Icon");
    if (kind && icon) icon->sprite = "UICommonAtlas/" + kind->item_RoomRes;
}

// The arrow lies halfway between the furniture and the edge of the circle, and the price on the other side.
void UIDragPurchasePanel::SetOffset() {
    constexpr float aroundFurniture = 80, toPrice = 190;
    const Vec2 place = GetPosition(Space::Self).XY(), screen = GetParent()->Rectangle()->Size();
    const BubbleLabelInfo info(place, screen);
    // Positions count from the middle of the circle, so the way back to it is the reverse of the
    // furniture's own direction, with length one. The furniture must not lie at the middle itself,
    // as its distance is the divisor.
    const Vec2 from = info.DragOrgPos, way = from * (-1 / from.Length());
    // What is free between the furniture's surroundings and the circle's edge. At a distance of
    // 220 that is 220 - 80 - 125 = 15, so the arrow sits 80 + 7.5 = 87.5 from the furniture.
    const float length = from.Length() - aroundFurniture - TargetCircleSize / 2;
    GetItem("DragButton")->SetLocalPosition(from);
    GetItem("BuyGroup")->SetLocalPosition(from + Vec2{from.x > 0 ? toPrice : -toPrice, 0});
    GetItem(arrow)->SetLocalPosition(from + way * (aroundFurniture + length / 2));
    GetItem(arrow)->SetTurn(-info.Angle45);
    // The panel's place counts from the middle of the screen; the half moves it to 0 to 1, so a
    // quarter of the width to the left gives 0.25.
    const Vec2 share{place.x / screen.x + 0.5f, place.y / screen.y + 0.5f};
    GetItem("SelectUIFlag")->SetLocalPosition(GetSelectUIFlagPos(share));
}

SceneObject* UIDragPurchasePanel::WhereCoinsGo() const { return GetItem(circle); }

void UIDragPurchasePanel::OnEndDrag(bool isInCircle) {
    CommonUtils::SetVisible(GetItem(light), false);
    // The furniture stays away only when it lies in the circle and can be paid for. OnBuyClicked
    // runs even if the money is short, with the furniture already back.
    ShowFurniture(!isInCircle || !CanPay());
    if (isInCircle) OnBuyClicked();
}

void UIDragPurchasePanel::ShowFurniture(bool isShown) {
    for (const char* part : {furniture, arrow}) CommonUtils::SetVisible(GetItem(part), isShown);
}
