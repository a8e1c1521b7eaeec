/*
 * Offers the paid side of the running pass and closes or leaves as soon as there is nothing to
 * sell. Opening settles pass_ and product_ first, since the price, the reward list, the purchase
 * and the routine all rely on them. From then on two paths lead back to the track: the answer to a
 * purchase, and a check made every second.
 */
#include <map>
#include <string>

#include "activity/pass/BattlePassConfigManager.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "activity/pass/PassWindow.h"
#include "engine/ui/Image.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseItem.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/records/StorageBattlePass.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIUtils.h"
#include "util/DebugUtil.h"

namespace {

BattlePassSubSystem& Rules() { return BattlePassSubSystem::Instance(); }

// Sells the golden side of the running season, and shows all that lies on it.
class UIBattlePassBuyController : public PassWindow {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose", Bound(this, [this] { LeaveFor(UINameConst::UIBattlePass); }));
        BindEvent("Root/ButtonBuy", Bound(this, [this] { Buy(); }));
    }

    void OnOpenWindow(const Args& objs) override {
        PassWindow::OnOpenWindow(objs);
        pass_ = Rules().CurBattlePassID();
        // Each refusal returns before the routine starts, so nothing polls for a window that had
        // nothing to sell.
        if (pass_ == 0) return Refuse("Open UIBattlePassBuy without RunningBattlePass");
        if (Rules().GetBattlePassStorage(pass_)->IsPaid)
            return Refuse("Open UIBattlePassBuy with Current Paid");
        const auto& tables = BattlePassConfigManager::Instance();
        const auto* season = tables.GetBattlePassControl(pass_);
        const auto* item =
            season ? IapDataConfigManager::Instance().GetPurchaseItem(season->purchase_item) : nullptr;
        // Without a season row or a shop item there is no product to price, so the window closes
        // before it draws anything.
        if (!item) return CloseWindowWithinUIMgr(true);
        product_ = item->product_id;
        Dress(pass_);
        SetText("Root/ButtonBuy/Text", PurchaseSubSystem::Instance().GetLocalizePrice(product_));
        if (const auto* track = tables.GetBattlePass(pass_)) ShowRewards(*track);
        UIRoot::Instance().TriggerWindowEvent(product_, true);
        Start(KeepUpToDate());
    }
    void Refuse(const char* reason) {
        DebugUtil::LogError(reason);
        CloseWindowWithinUIMgr(true);
    }

    // All golden rewards together, each kind once.
    void ShowRewards(const BattlePassData& track) {
        std::map<int, BattlePassBonusDataJson> sums;
        for (const auto& level : track.Levels)
            for (const auto& bonus : level.paid_rewards) {
                // The first bonus of a kind is copied whole, and later ones add just their number:
                // 5 and then 10 of the same rewardid become one cell with 15.
                const auto [sum, isFirst] = sums.try_emplace(bonus.rewardid, bonus);
                if (!isFirst) sum->second.num += bonus.num;
            }
        SceneObject* pattern = GetItem("Root/RewardGroup/Item");
        // The map is sorted, so the cells stand by rising rewardid, not by level.
        for (const auto& [id, sum] : sums) {
            SceneObject& cell = pattern->Clone(pattern->Parent());
            const ResData reward = BattlePassConfigManager::ToResData(sum);
            UIUtils::ShowPicture(GetItem<Image>("Icon", &cell), reward);
            SetText("Text", reward.NumString("×"), &cell);
        }
        // Hidden only after the cloning, so that the copies are made from an active pattern.
        pattern->SetActive(false);
    }

    // When the season ends, or an earlier payment has arrived, there is nothing left to buy.
    Routine KeepUpToDate() {
        // Tested before the first wait, so the countdown is there at once, and again right after
        // each update, so it judges fresh state.
        while (pass_ == Rules().CurBattlePassID() && !Rules().GetBattlePassStorage(pass_)->IsPaid) {
            SetText("Root/TimeGroup/Text", Rules().GetCurBattlePassCountTimeText());
            co_await RealSeconds(1);
            Rules().UpdateBattlePass();
        }
        LeaveFor(UINameConst::UIBattlePass);
    }

    void Buy() {
        // An unpaid answer changes nothing: the window stays and the player can try again.
        const auto bought = Bound(this, [this](bool isPaid, const std::string&) {
            if (isPaid) LeaveFor(UINameConst::UIBattlePass);
        });
        PurchaseSubSystem::Instance().PurchaseItem(product_, bought, Rules().GoldenSideOf(pass_));
    }

    int pass_ = 0;
    std::string product_;
};
REGISTER_WINDOW(UIBattlePassBuyController);

}  // namespace
