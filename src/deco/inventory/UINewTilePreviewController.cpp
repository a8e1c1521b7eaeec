/*
 * Lays out the faces of one set of tiles on copies of a pattern object, and on a tap closes the
 * window and opens the one that WhereToWin names, if it names one.
 */
#include "deco/inventory/UINewTilePreviewController.h"

#include <string>

#include "deco/inventory/InventorySubSystem.h"
#include "engine/ui/Image.h"
#include "home/formats/HomeTable.h"
#include "home/tables/HomeDataConfigManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIUtils.h"

namespace {

REGISTER_WINDOW(UINewTilePreviewController);

}  // namespace

void UINewTilePreviewController::ShowFaces(SceneObject* pattern, int tiles) {
    // An unknown set leaves the pattern as it is, with nothing copied.
    const TileDataJson* row = HomeDataConfigManager::Instance().GetTileGroupData(tiles);
    if (!pattern || !row) return;
    for (int face = InventorySubSystem::TileIDStart; face <= InventorySubSystem::TileIDEnd; ++face)
        UIUtils::SetAtlasImage(pattern->Clone(pattern->Parent()).Get<Image>(), row->styleID,
                               std::to_string(face));
    pattern->SetActive(false);
}

void UINewTilePreviewController::PrivateAwake() {
    BindWayOut("", Bound(this, [this] {
                   // The name is asked for at the tap, before closing, so that the callback
                   // doesn't need this window any more.
                   CloseWindowWithinUIMgr(true, [place = WhereToWin()] {
                       if (place) UIManager::Instance().OpenWindow(place);
                   });
               }));
}

void UINewTilePreviewController::OnOpenWindow(const Args& objs) {
    ShowFaces(GetItem("Root/Tiles/Tile"), objs.Get(0, InventorySubSystem::Instance().CurTileID()));
}

const char* UINewTilePreviewController::WhereToWin() const { return UINameConst::UISpin; }
