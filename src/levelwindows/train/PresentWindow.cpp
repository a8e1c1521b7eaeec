/*
 * Shows the present that the winnings hold, and ignores taps until the opening animation has
 * finished.
 */
#include "levelwindows/train/PresentWindow.h"

#include "tilegame/progression/LevelDataModel.h"
#include "util/CommonUtils.h"

void PresentWindow::PrivateAwake() {
    BindEvent("", Bound(this, [this] { OnCloseClick(); }), nullptr, false);
}

void PresentWindow::OnOpenWindow(const Args&) {
    const auto& present = LevelDataModel::Instance().Winnings().TrainPresent();
    // Without a present the group is hidden and ShowPresent isn't called.
    CommonUtils::SetVisible(GetItem("Root/RewardGroup"), present.has_value());
    if (present) ShowPresent(*present);
}

void PresentWindow::OnCloseClick() {
    if (canLeave_) Leave();
}
