/*
 * Unpacks the rewards and the closing callback from the opening arguments.
 */
#include "levelwindows/train/LastRewardWindow.h"

#include "storage/resources/ResData.h"

void LastRewardWindow::OnOpenWindow(const Args& objs) {
    closed_ = objs.Get(1, Callback<>());
    ShowRewards(objs.Get(0, std::vector<ResData>()));
}
