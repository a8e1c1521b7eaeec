/*
 * Fills a bubble with rewards and places it beside a node, inside the screen. Opening puts it at
 * the player's finger at first; ShowTipMsg then moves it to the node, fills its slots and fits it
 * in.
 */
#include "activity/spare/TipRewardController.h"

#include "engine/ui/Layout.h"
#include "engine/ui/Touch.h"
#include "storage/resources/UserData.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIUtils.h"

namespace {

REGISTER_WINDOW(TipRewardController);

constexpr float fromTheEdge = 16;  // How far the bubble stays inside the screen.

}  // namespace

// The rewards catch their own taps.
void TipRewardController::PrivateAwake() {
    BindWayOut("", Bound(this, [this] { CloseWindowWithinUIMgr(true); }), false);
}

void TipRewardController::OnOpenWindow(const Args&) {
    SceneObject* bubble = GetItem("Root");
    // Without a finger on the screen the bubble stays where it is until ShowTipMsg places it.
    if (bubble && !Touch::Fingers().empty())
        bubble->SetLocalPosition(CommonUtils::ScreenToCanvasPos(Owner(), Touch::Fingers().front().at));
}

void TipRewardController::ShowTipMsg(const CommonUtils::Amounts& rewards, const SceneObject& node,
                                     float offsetX, float offsetY) {
    if (rewards.empty()) return CloseWindowWithinUIMgr(true);
    GetItem("Root")->SetPosition(node.ToWorld().Apply({offsetX, offsetY}));
    SceneObject& bubble = *GetItem("Root/RewardGroup");
    auto reward = rewards.begin();
    for (const auto& slot : bubble.Children()) {
        // Slots and rewards advance together: two rewards in three slots leave the third hidden.
        // The iterator moves only for a slot in use, so it never passes the end.
        slot->SetActive(reward != rewards.end());
        if (!slot->IsActiveSelf()) continue;
        const auto& [resource, amount] = *reward++;
        UIUtils::SetImage(GetItem("Icon", slot.get()), UserData::GetResourceIcon(resource));
        SetText("QuantityText", "×" + UserData::ParseRewardNumText(resource, amount), slot.get());
    }
    // Hidden slots change the bubble's size, so the layout must be renewed before it is fitted to
    // the screen.
    Layout::Refresh(bubble);
    bubble.SetScale(1);  // The bubble is measured while it still grows.
    UIRoot::Instance().FitUIPos(bubble, fromTheEdge, fromTheEdge, fromTheEdge, fromTheEdge);
}

void TipRewardController::ShowTipMsg(const std::string& rewardConfig, const SceneObject& node) {
    ShowTipMsg(CommonUtils::RewardStringToData(rewardConfig), node, 0, 0);
}
