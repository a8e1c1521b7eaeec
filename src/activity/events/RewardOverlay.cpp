/*
 * Opens an event's window over the reward of a won level, and closes it when that reward is gone,
 * which a routine started on opening waits for.
 */
#include "activity/events/RewardOverlay.h"

#include "levelwindows/victory/WinRewardWindow.h"
#include "ui/UIManager.h"

WinRewardWindow* RewardOverlay::Reward() {
    auto* reward = UIManager::Instance().GetOpenedWindow<WinRewardWindow>();
    // A window that is found but no longer open counts as gone.
    return reward && reward->IsWindowOpened() ? reward : nullptr;
}

bool RewardOverlay::Show(const std::string& path, Callback<> enable) {
    auto* overlay = UIManager::Instance().OpenActivityWindow<RewardOverlay>(path);
    if (!overlay) return false;
    overlay->CloseHandler = std::move(enable);
    return true;
}

void RewardOverlay::OnOpenWindow(const Args&) { Start(GoWithReward()); }

Routine RewardOverlay::GoWithReward() {
    co_await While(Reward);
    CloseWindowWithinUIMgr(true);
}
