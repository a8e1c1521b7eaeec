#include <memory>

#include "core/ClientMgr.h"
#include "core/LoginController.h"
#include "engine/ui/Button.h"

namespace {

// The way from the title to the player's home: its play button. Whoever taps beside it means the same, unless
// he touches something that answers by itself.
class WayHome : public PointerListener {
public:
    Ref<Button> play;
    FIELDS(WayHome, play)

    void Started() override {
        if (play) play->tapped.Add(Bound(this, &WayHome::GoHome));
    }
    void PointerTapped(const PointerEvent&) override {
        if (play) play->Tap();
    }

private:
    // Once only: the title still stands for a moment after the first tap.
    void GoHome() {
        play->interactable = false;
        LoginController::DoSomeInit();
        ClientMgr::Instance().BeforeEnterWorld(std::make_shared<EnterWorldParm>());
    }
};
REGISTER_COMPONENT(WayHome);

}  // namespace
