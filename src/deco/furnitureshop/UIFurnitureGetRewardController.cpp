/*
 * Shows a bought place and counts out its extras before the player may leave. Show opens the
 * window and hands it the sale; once the window has appeared, ShowExtras reveals the title, then
 * the extras one by one, and at last unlocks Leave. Leave passes on the callback that Show was
 * given, so whoever opened the window goes on from there.
 */
#include "deco/furnitureshop/UIFurnitureGetRewardController.h"

#include "config/localization/LocalizationManager.h"
#include "engine/ui/Image.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "levelwindows/victory/RewardCell.h"
#include "storage/resources/Reward.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIFurnitureGetRewardController);

constexpr float secondsBetweenExtras = 0.2f;

}  // namespace

void UIFurnitureGetRewardController::Show(const FurnitureSale& sale, Callback<> closed) {
    auto* window = UIManager::Instance().OpenWindow<UIFurnitureGetRewardController>(
        UINameConst::UIFurnitureShopBuyReward);
    // The caller waits for this call to go on, so it comes even when nothing can be shown.
    if (!window) return closed();
    window->sale_ = sale;
    window->closed_ = std::move(closed);
    UIUtils::ShowPicture(window->GetItem<Image>("Root/MiddleGroup/Mask/Icon"),
                         PlaceIn(sale.roomId, sale.nodeId));
    window->SayWhere();
}

void UIFurnitureGetRewardController::PrivateAwake() {
    BindWayOut("", Bound(this, &UIFurnitureGetRewardController::Leave), false);
}

// Where he stands now he won't find a bubble for a place of another room. Its name tells him where to look.
void UIFurnitureGetRewardController::SayWhere() const {
    const auto& rooms = RoomManager::Instance();
    const Room* here = rooms.CurrentInRoom();
    const RoomNode* place = here ? here->FindNode(sale_.nodeId) : nullptr;
    // The place is in this room and on the layer in view, so its bubble can be found and the title
    // stays as it is.
    if (place && place->Config().hostGroup == here->CurHostLayer()) return;
    const RoomDataJson* room =
        HomeDataConfigManager::Instance().GetRoomData(sale_.roomId, rooms.GetRoomResID(sale_.roomId));
    // If the room isn't in the tables, the title keeps its usual words.
    if (room)
        SetText("Root/TitleGroup/Text",
                LocalizationManager::Instance().GetLocalizedString(room->picDescTitle));
}

Routine UIFurnitureGetRewardController::ShowExtras() {
    CommonUtils::SetVisible(GetItem("Root/TitleGroup"), true);
    co_await RealSeconds(secondsBetweenExtras);
    const SceneObject* pattern = GetItem("Root/RewardGroup/PropsReward");
    // With three extras the cells come at 0.2, 0.4 and 0.6 seconds, and the way out opens at 0.8.
    for (const ResData& extra : sale_.extras) {
        // Without a pattern the extras are left out, but the steps below still run; otherwise the
        // player could never leave.
        if (!pattern) break;
        SceneObject& cell = pattern->Clone(pattern->Parent());
        RewardCell::Fill(cell, extra, extra.NumString("×"));
        co_await RealSeconds(secondsBetweenExtras);
    }
    canClick_ = true;
    CommonUtils::SetVisible(GetItem("Root/TapButton"), true);
}

void UIFurnitureGetRewardController::Leave() {
    // Taps during the count are ignored, so no extra is missed.
    if (canClick_) CloseWindowWithinUIMgr(true, closed_);
}
