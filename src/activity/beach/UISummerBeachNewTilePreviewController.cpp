/*
 * Shows the faces of the event's tile set, and any way out leads back to the event's main window.
 */
#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "deco/inventory/UINewTilePreviewController.h"
#include "ui/UIManager.h"

namespace {

// The set of tiles that is to be won at the beach.
class UISummerBeachNewTilePreviewController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("", Bound(this, [this] {
                       // The main window closed itself to come here, so it has to be opened again.
                       CloseWindowWithinUIMgr(true, [] {
                           UIManager::Instance().OpenActivityWindow(ActivitySummerBeach::Window);
                       });
                   }));
    }
    void OnOpenWindow(const Args&) override {
        const auto* event = ActivitySubSystem::Instance().GetActivity<ActivitySummerBeach>();
        // Without the event there is no set to ask for, and the window stays unfilled.
        if (event) UINewTilePreviewController::ShowFaces(GetItem("Root/Tiles/Tile"), event->TileID());
    }
};
REGISTER_WINDOW(UISummerBeachNewTilePreviewController);

}  // namespace
