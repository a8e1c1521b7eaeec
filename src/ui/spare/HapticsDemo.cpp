#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "ui/spare/HapticsManager.h"

namespace {

// Two buttons that can be felt. Only as long as they are there the device trembles.
class HapticsDemo : public Component {
public:
    void Started() override {
        HapticsManager::Init();
        Owner().GetAt<Button>("ButtonVibrate")->tapped.Add([] { HapticsManager::Vibrate(500); });
        Owner().GetAt<Button>("ButtonHaptics")->tapped.Add([] {
            HapticsManager::Haptics(HapticTypes::Warning);
        });
    }
    void Destroyed() override { HapticsManager::Release(); }
};
REGISTER_COMPONENT(HapticsDemo);

}  // namespace
