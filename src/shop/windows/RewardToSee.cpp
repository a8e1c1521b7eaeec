/*
 * Taps do nothing until seconds_ of real time have passed; LetHimLeave then sets CanExit_ and
 * shows the button, and the next tap closes.
 */
#include "shop/windows/RewardToSee.h"

#include "util/CommonUtils.h"

void RewardToSee::PrivateAwake() {
    BindWayOut("",
               Bound(this,
                     [this] {
                         if (CanExit_) CloseWindowWithinUIMgr(true, CloseCB);
                     }),
               false);
    Start(LetHimLeave());
}

Routine RewardToSee::LetHimLeave() {
    co_await RealSeconds(seconds_);
    CanExit_ = true;
    CommonUtils::SetVisible(GetItem("Root/TapButton"), true);
}
