#include "core/SceneFsm.h"
#include "engine/ui/Touch.h"
#include "util/CommonUtils.h"

namespace {

// The way from the home into the next level: a tap on what it stands on. The home's play button will do the
// same.
class WayToLevel : public PointerListener {
public:
    void PointerTapped(const PointerEvent&) override {
        SetEnabled(false);  // The home still stands for a moment after the first tap.
        CommonUtils::FillNextGameLevel(false);
        SceneFsm::Instance().ChangeScene(SceneType::TileGame, {});
    }
};
REGISTER_COMPONENT(WayToLevel);

}  // namespace
