#include "deco/inventory/UINewTilePreviewController.h"
#include "ui/UINameConst.h"

namespace {

// The set of tiles that is to be won on a season's track.
class UIBattlePassPreviewController : public UINewTilePreviewController {
    const char* WhereToWin() const override { return UINameConst::UIBattlePass; }
};
REGISTER_WINDOW(UIBattlePassPreviewController);

}  // namespace
