#include "deco/inventory/InventorySubSystem.h"
#include "deco/inventory/UINewTilePreviewController.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

namespace {

constexpr int host = 3;

// A set of tiles is complete: its twenty faces, and the way to where the player can choose it. It comes once
// for each set, at the next visit home.
class UINewTileController : public HomeWindow {
    void PrivateAwake() override {
        if (SceneObject* person = GetItem("Root/MiddleGroup/Person"))
            CommonUtils::CreateSpineNpcAt(*person, host, "happy", false);
        BindWayOut("Root/BtnDisplayReturn/BtnDisplayReturn");
        BindEvent("Root/ButtonPreview", Bound(this, &UINewTileController::LeadToInventory));
    }

    void OnOpenWindow(const Args&) override {
        UINewTilePreviewController::ShowFaces(GetItem("Root/MiddleGroup/Tiles/Tile"), TakeNews());
    }

    // The set that the player has completed, or the one in use when there is no news. From now on it is only
    // marked as new.
    static int TakeNews() {
        auto& saved = StorageManager::Instance().GetStorage<StorageMain>()->InventoryData;
        if (saved.FullTileList.Count() == 0) return InventorySubSystem::Instance().CurTileID();
        const int tiles = saved.FullTileList[0];
        saved.FullTileList.Remove(tiles);
        if (!saved.NewTileList.Contains(tiles)) saved.NewTileList.Add(tiles);
        return tiles;
    }

    void LeadToInventory() {
        CloseWindowWithinUIMgr(true, [] { UIManager::Instance().OpenWindow(UINameConst::UIInventory); });
    }
};
REGISTER_WINDOW(UINewTileController);

}  // namespace
