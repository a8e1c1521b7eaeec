#include "activity/pass/PassWindow.h"
#include "ui/UINameConst.h"

namespace {

// Explains the season's track, and leads back to it.
class UIBattlePassHelpController : public PassWindow {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose", Bound(this, [this] { LeaveFor(UINameConst::UIBattlePass); }));
    }
};
REGISTER_WINDOW(UIBattlePassHelpController);

}  // namespace
