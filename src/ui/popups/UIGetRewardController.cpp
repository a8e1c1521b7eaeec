/*
 * Lines up a cell for each reward and lets them appear one by one; a tap closes the window only
 * when the line is empty. Show gives the rewards first and passes what came of it to ShowGiven,
 * which opens the window, fills coming_ and starts ShowReward unless it runs already. Taps are off
 * from then until ShowReward has emptied coming_, and the callbacks collected in finished_ run on
 * closing.
 */
#include "ui/popups/UIGetRewardController.h"

#include <algorithm>

#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIGetRewardController);

// Says thank you for an interstitial.
class UIGetRewardIntController : public UIGetRewardController {};
REGISTER_WINDOW(UIGetRewardIntController);

constexpr float secondsBetweenRewards = 0.5f;
constexpr float cellsInARow = 6;  // More of them become smaller.

}  // namespace

UIGetRewardController* UIGetRewardController::Show(const std::vector<ResData>& reward, Callback<> cb,
                                                   const UserData::Cause& cause) {
    return ShowGiven(UserData::Instance().Give(reward, cause), std::move(cb));
}

UIGetRewardController* UIGetRewardController::ShowGiven(const std::vector<ResData>& rewards, Callback<> cb,
                                                        const std::string& path) {
    auto* window = UIManager::Instance().OpenWindow<UIGetRewardController>(
        path.empty() ? UINameConst::UIGetReward : path);
    if (!window) {
        cb();
        return nullptr;
    }
    // Added, not replaced: callers that share the window are each called back when it closes.
    window->finished_.Add(std::move(cb));
    window->SetCanClick(false);
    for (const ResData& each : rewards) window->AddCell(each);
    // A running routine finds the new cells by itself. A second one would take from the same queue
    // and spoil the pace.
    if (!window->showing_.IsRunning()) window->showing_ = window->Start(window->ShowReward());
    return window;
}

void UIGetRewardController::PrivateAwake() {
    BindWayOut("", Bound(this, &UIGetRewardController::OnCloseClick), false);
    SetCanClick(false);
    appearing_ = TouchMaskHold::Take();
}

void UIGetRewardController::AddCell(const ResData& reward) {
    const SceneObject* original = GetItem("Root/RewardGroup/PropsReward");
    if (!original) return;
    SceneObject& cell = original->Clone(original->Parent());
    // An empty text also clears whatever the original cell says.
    const std::string amount = reward.ShouldShowNum() && reward.num.Num() != 0 ? reward.NumString("×") : "";
    SetText("Root/BG/PropsCount", amount, &cell);
    UIUtils::ShowPicture(GetItem<Image>("Root/BG/PropsIcon", &cell), reward);
    cell.SetActive(true);
    coming_.push_back(GetItem<Animator>("Root", &cell));

    SceneObject& row = *cell.Parent();
    // The original cell is a child of the row as well, hence the minus one. Eight rewards make
    // nine children and a scale of 6 / 8 = 0.75; up to six stay at full size.
    row.SetScale(std::min(1.0f, cellsInARow / float(row.ChildCount() - 1)));
}

Routine UIGetRewardController::ShowReward() {
    while (!coming_.empty()) {
        const Ref<Animator> next = coming_.front();
        // Taken out before the pause, so cells added meanwhile simply queue up behind. A cell
        // without an animator still costs its half second.
        coming_.erase(coming_.begin());
        if (next) next->Play("Appear");
        co_await RealSeconds(secondsBetweenRewards);
    }
    SetCanClick(true);
}

void UIGetRewardController::ShowEffect() { CommonUtils::SetVisible(GetItem("Root/vfx_BoxReward_001"), true); }

void UIGetRewardController::SetCustomeTitle(const std::string& title, const std::string& sub_title) {
    if (!title.empty()) SetText("Root/Title", title);
    if (!sub_title.empty()) SetText("Root/TextHint", sub_title);
}

// ---- Leaving ----

void UIGetRewardController::SetCanClick(bool canClick) {
    canClick_ = canClick;
    CommonUtils::SetVisible(GetItem("Root/TapButton"), canClick);
}

void UIGetRewardController::OnCloseClick() {
    // The lambda owns a copy of the signal, so it doesn't need the window any more when it runs.
    if (canClick_) CloseWindowWithinUIMgr(true, [finished = finished_]() mutable { finished(); });
}
