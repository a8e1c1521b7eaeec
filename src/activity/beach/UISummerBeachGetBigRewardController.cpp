/*
 * Shows the whole set of tiles once it is complete, and its one button makes that set the current
 * one before closing and running the caller's callback.
 */
#include "activity/beach/UISummerBeachGetBigRewardController.h"

#include "deco/inventory/InventorySubSystem.h"
#include "deco/inventory/UINewTilePreviewController.h"
#include "ui/UIManager.h"

namespace {

REGISTER_WINDOW(UISummerBeachGetBigRewardController);

}  // namespace

void UISummerBeachGetBigRewardController::Show(int set, Callback<> closed) {
    auto* window = UIManager::Instance().OpenActivityWindow<UISummerBeachGetBigRewardController>(
        "SummerBeach/UISummerBeachGetBigReward");
    // The caller's way on hangs on this callback, so it runs even without a window.
    if (!window) return closed();
    window->TileGroupID = set;
    window->CloseHandler = std::move(closed);
    UINewTilePreviewController::ShowFaces(window->GetItem("Root/RewardJackpotGroup/Tile"), set);
}

void UISummerBeachGetBigRewardController::PrivateAwake() {
    BindWayOut("Root/ButtonPreview", Bound(this, [this] {
                   // TileGroupID is read at the tap, since Show fills it in only after opening.
                   InventorySubSystem::Instance().SetCurTile(TileGroupID);
                   CloseWindowWithinUIMgr(true, CloseHandler);
               }));
}
