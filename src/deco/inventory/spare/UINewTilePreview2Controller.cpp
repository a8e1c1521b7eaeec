#include "deco/inventory/UINewTilePreviewController.h"

namespace {

// Another page for the same, which the wheel can name in its table.
class UINewTilePreview2Controller : public UINewTilePreviewController {};
REGISTER_WINDOW(UINewTilePreview2Controller);

}  // namespace
