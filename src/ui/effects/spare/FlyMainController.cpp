#include "engine/ui/Canvas.h"
#include "ui/UIWindow.h"

namespace {

constexpr int order = 8;  // Of its canvases: above the game, below the waiting windows.

// An empty window, for whatever flies over all others. Taps and the back key go through it.
class FlyMainController : public UIWindowController {
    void PrivateAwake() override {
        isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
        for (Canvas* canvas : Owner().GetAll<Canvas>()) canvas->order = order;
    }
    bool OnBack() override { return false; }
};
REGISTER_WINDOW(FlyMainController);

}  // namespace
