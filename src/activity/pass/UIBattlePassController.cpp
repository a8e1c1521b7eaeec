/*
 * Shows one pass as a horizontal list of levels, with its progress, its paid side and its
 * countdown, and lets the player take rewards. Opening picks the running pass, or else the
 * finished one, and hands it to SetData, which fills the fields about the pass and redraws
 * everything from them. The season buttons and the routine that looks every second go through
 * SetData too. The table view asks this class for its cells, whose callbacks lead to Take or to
 * the final reward; a locked reward leads on to the purchase window.
 */
#include <fmt/format.h>

#include <algorithm>
#include <string>
#include <vector>

#include "activity/pass/BattlePassConfigManager.h"
#include "activity/pass/BattlePassFinalRewardItem.h"
#include "activity/pass/BattlePassRewardItem.h"
#include "activity/pass/PassWindow.h"
#include "assets/ResourcesManager.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/UIRect.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseItem.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/records/StorageBattlePass.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

constexpr int lesson = 990102;
constexpr float softEnd = 50;       // The track runs out under it.
constexpr float lightOfLine = 240;  // The length of the line's end that shines.

BattlePassSubSystem& Rules() { return BattlePassSubSystem::Instance(); }

// The season's track: what the player has reached of it, what he can take there, and how far it is to the
// next reward. While a season runs, he can also fetch what the one before it has left him.
class UIBattlePassController : public PassWindow,
                               IUITableViewDataSource,
                               IUITableViewDelegate,
                               IUITableViewMargin {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose");
        for (const char* button : {"Root/ButtonHelp", "Root/TopGroup/SliderButton"})
            BindEvent(button, Bound(this, [this] { LeaveFor(UINameConst::UIBattleHelp); }));
        BindEvent("Root/FindGroup/Button", Bound(this, [this] { Preview(); }));
        BindEvent("Root/TopGroup/ButtonCurrentSeason",
                  Bound(this, [this] { SetData(Rules().CurBattlePassID()); }));
        BindEvent("Root/TopGroup/ButtonLastSeason",
                  Bound(this, [this] { SetData(Rules().FinishedBattlePassID()); }));
        BindEvent("Root/Scroll View/BondGroup/ButtonGoldBond", Bound(this, [this] { OnActivatedClicked(); }));

        // The two patterns must exist before the list first loads, because the cell width and the
        // cells themselves come from them.
        levelItem_ = Pattern<BattlePassRewardItem>("AwardItem");
        finalItem_ = Pattern<BattlePassFinalRewardItem>("LastAwardItem");
        list_ = &GetItem("Root/Scroll View")->GetOrAdd<UITableView>();
        list_->direction = UITableViewDirection::LeftToRight;
        list_->dataSource = this;
        list_->delegate = this;
        list_->marginDataSource = this;
        // Measured once, before ShowGoldenSide changes the panel, so that later calls start from
        // the full height and the panel doesn't shrink a little more each time.
        height_ = GetItem("Root")->Rectangle()->Size().y;
    }
    template <class Item>
    Item* Pattern(const std::string& name) {
        SceneObject* pattern = GetItem("Root/Scroll View/Viewport/Content/" + name);
        // The pattern itself stays hidden; the list makes its visible cells from it, and its
        // rectangle still gives their width.
        pattern->SetActive(false);
        return &pattern->GetOrAdd<Item>();
    }

    void OnOpenWindow(const Args& objs) override {
        PassWindow::OnOpenWindow(objs);
        const int running = Rules().CurBattlePassID();
        // The running pass goes first; the finished one is shown only when none runs.
        const int pass = running ? running : Rules().FinishedBattlePassID();
        if (pass == 0) {
            DebugUtil::LogError("Why can you open battle pass without any battle pass data!!??");
            return CloseWindowWithinUIMgr(true);
        }
        SetData(pass);
        // Started once per opening and not in SetData, which runs many times and would otherwise
        // add another loop each time.
        Start(KeepUpToDate());
    }
    void OnAppearAnimFinished() override {
        GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {lesson});
    }

    // A season may end while the player looks at it; then it goes on here as the last one. Its golden side
    // may come late, too.
    Routine KeepUpToDate() {
        for (;;) {
            co_await RealSeconds(1);
            Rules().UpdateBattlePass();
            // Asks about the pass on show, which may be the finished one, not about the running
            // one.
            const bool isPaid = Rules().GetBattlePassStorage(pass_)->IsPaid;
            // A full redraw reloads the list and moves it, so it happens only when the season or
            // the payment has changed; otherwise just the countdown is renewed. pass_ is kept, so
            // a season that has ended stays on show.
            if (running_ != Rules().CurBattlePassID() || isPaid_ != isPaid)
                SetData(pass_);
            else
                SetText("Root/TimeGroup/Text", Rules().GetCurBattlePassCountTimeText());
        }
    }

    // ---- What it shows ----

    void SetData(int pass) {
        // The fields are set before anything is drawn, because the methods below read them instead
        // of taking parameters. track_ and season_ must both be there, since those methods use
        // them without asking again.
        pass_ = pass;
        running_ = Rules().CurBattlePassID();
        track_ = BattlePassConfigManager::Instance().GetBattlePass(pass);
        season_ = BattlePassConfigManager::Instance().GetBattlePassControl(pass);
        if (!track_ || !season_) return CloseWindowWithinUIMgr(true);
        isPaid_ = Rules().GetBattlePassStorage(pass)->IsPaid;
        const int points = Rules().GetBattlePassStorage(pass)->Exp;
        // Ends as the index of the last level whose points are covered. With levels at 0, 100 and
        // 250 and 130 points it is 1. It starts at 0, so the index fits even before any level is
        // reached.
        reached_ = 0;
        for (int i = 0; i < int(track_->Levels.size()); ++i)
            if (track_->Levels[i].exp <= points) reached_ = i;

        Dress(pass);
        ShowSeason();
        ShowGoldenSide();
        ShowProgress(points);
        ShowLine();
        // Scrolls to the first reward that can be taken, or to the player's level if there is
        // none, and one cell earlier so that the one before it is seen too: 5 gives 4, and 0 stays
        // 0.
        const int first = Rules().FirstToTake(pass);
        list_->ReloadData(std::max((first < 0 ? reached_ : first) - 1, 0));
    }

    void Show(const std::string& part, bool isShown) {
        CommonUtils::SetVisible(GetItem("Root/" + part), isShown);
    }

    void ShowSeason() {
        const bool isRunning = pass_ == running_;
        // The two buttons exclude each other: this one needs a running pass that is not on show,
        // the other one needs the running pass on show and a finished one to go to.
        Show("TopGroup/ButtonCurrentSeason", running_ && !isRunning);
        Show("TopGroup/ButtonLastSeason", isRunning && Rules().HasFinishedBattlePass());
        Show("TopGroup/ButtonCurrentSeason/New", Rules().FirstToTake(running_) >= 0);
        Show("TopGroup/ButtonLastSeason/New", Rules().FirstToTake(Rules().FinishedBattlePassID()) >= 0);
        Show("ButtonHelp", isRunning);
        Show("TopGroup/SliderButton", isRunning);
        Show("TimeGroup/UIBg", isRunning);
        Show("TimeGroup/Icon", isRunning);
        Show("TimeGroup/Text", isRunning);
        Show("TimeGroup/TextFinish", !isRunning);
        SetText("Root/TimeGroup/Text", Rules().GetCurBattlePassCountTimeText());

        // The graphic lies under a node named after the pass, so the button's sinks have to be set
        // anew whenever another pass is shown.
        SceneObject* graphic = TryGetItem(fmt::format("Root/FindGroup/Button/{}/FindGraphic", pass_));
        GetItem<Button>("Root/FindGroup/Button")->sinks = {graphic};
    }

    // Where there is none, the panel is as much lower, and nothing seems to be missing.
    void ShowGoldenSide() {
        const bool hasGolden = Rules().HasGoldenSide(pass_);
        SceneObject* band = GetItem("Root/Scroll View/BondGroup");
        UIRect& panel = *GetItem("Root")->Rectangle();
        // Always reckoned from height_, never from the present size. With a full height of 900 and
        // a band of 200 the panel gets 700, and 900 again for a pass that has the paid side.
        panel.SetSize({panel.Size().x, height_ - (hasGolden ? 0 : band->Rectangle()->Size().y)});
        band->SetActive(hasGolden);
        Show("Scroll View/Viewport/Start/Golden", hasGolden);

        // The button has three faces: "Yours" once paid, "Closed" when unpaid but no longer for
        // sale, and the price while it can be bought. A finished pass can't be bought any more,
        // even if its rewards can still be taken.
        const bool canBuy = hasGolden && !isPaid_ && pass_ == running_;
        GetItem<Button>("Root/Scroll View/BondGroup/ButtonGoldBond")->interactable = canBuy;
        Show("Scroll View/BondGroup/ButtonGoldBond/Yours", isPaid_);
        Show("Scroll View/BondGroup/ButtonGoldBond/Closed", !isPaid_ && !canBuy);
        Show("Scroll View/BondGroup/ButtonGoldBond/UIBg", canBuy);
        if (canBuy) SetText("Root/Scroll View/BondGroup/ButtonGoldBond/UIBg/Text", Price());
    }
    std::string Price() const {
        const auto* product = IapDataConfigManager::Instance().GetPurchaseItem(season_->purchase_item);
        // Without a shop item the button shows no price, but the window stays usable.
        return product ? PurchaseSubSystem::Instance().GetLocalizePrice(product->product_id) : "";
    }

    // How far it is to the next level, or to the next of the rewards that come after the last one.
    void ShowProgress(int points) {
        const auto& levels = track_->Levels;
        // Four cases follow from these two: before the last level, the next level counts; after
        // it, either the repeated reward counts or the track is simply full. The box stands for
        // the repeated reward, the number for a level.
        const bool isLast = reached_ + 1 == int(levels.size()), isEndless = season_->HasFinalRecycleReward();
        const std::string slider = "TopGroup/SliderButton/Slider/";
        Show(slider + "BoxMaster", isLast && isEndless && isPaid_);
        Show(slider + "BoxNormal", isLast && isEndless && !isPaid_);
        Show(slider + "CountGroup", !isLast || !isEndless);
        Show(slider + "Text", !isLast || isEndless);
        // Shows the level being worked towards, or the last one itself when no other follows,
        // which also keeps the index inside the list.
        SetText("Root/" + slider + "CountGroup/Text",
                std::to_string(levels[reached_ + (isLast ? 0 : 1)].level));

        // Progress counts from the start of the present stretch. With levels at 0, 100 and 250 and
        // 130 points, start is 100 and length 150, so the text reads "30/150" and the slider
        // stands at 0.2.
        const int start = isLast ? track_->FullExp : levels[reached_].exp;
        const int length = isLast ? season_->last_reward_exp : levels[reached_ + 1].exp - start;
        SetText("Root/" + slider + "Text", fmt::format("{}/{}", points - start, length));
        // A full track without a repeated reward may have a length of 0, so the slider is set to 1
        // and the division is left out.
        const bool isOver = isLast && !isEndless;
        GetItem<Slider>("Root/TopGroup/SliderButton/Slider")
            ->Set(isOver ? 1 : float(points - start) / float(length));
    }

    void ShowLine() {
        const int cells = reached_ + (season_->HasFinalRecycleReward() ? 1 : 0);
        // Level cells share one width, so index 0 can stand for them.
        const float length = float(cells) * ScalarForCellInTableView(*list_, 0);
        SceneObject* line = GetItem("Root/Scroll View/Viewport/Content/UILine");
        line->Rectangle()->SetSize({length, line->Rectangle()->Size().y});
        // The shining end is moved back by its own length so that it ends where the line does: a
        // line of 1500 puts it at 1260.
        GetItem("EffectGroup", line)->Rectangle()->SetAnchored({length - lightOfLine, 0});
    }

    // ---- The list: all levels, and what comes after them ----

    int NumberOfCellsInTableView(UITableView&) override {
        // The repeated reward takes one more row behind the levels, so an index equal to the
        // number of levels means that row. The methods below depend on this.
        return int(track_->Levels.size()) + (season_->HasFinalRecycleReward() ? 1 : 0);
    }
    float ScalarForCellInTableView(UITableView&, int) override {
        return levelItem_->Owner().Rectangle()->Size().x;
    }
    // Lets the last one be seen without the soft end over it.
    float ScalarForLowerMarginInTableView(UITableView& list, int row) override {
        return row + 1 == NumberOfCellsInTableView(list) ? softEnd : 0;
    }
    UITableViewCell* CellAtIndexInTableView(UITableView& list, int index) override {
        // Each kind of cell is asked for by its own pattern, which is what lets the type of a
        // loaded cell tell the kinds apart later.
        if (index < int(track_->Levels.size())) return list.ReuseOrCreateCell(*levelItem_);
        return list.ReuseOrCreateCell(*finalItem_);
    }
    void CellAtIndexInTableViewWillAppear(UITableView& list, int index) override {
        auto* cell = list.GetLoadedCell<UITableViewCell>(index);
        // The type decides here instead of the index. Returning at once matters, because the index
        // of the final row lies past the end of Levels.
        if (auto* last = dynamic_cast<BattlePassFinalRewardItem*>(cell))
            return last->Init(pass_, Bound(this, [this] { ShowTaken(Rules().TakeFinalReward(pass_)); }));
        const BattlePassLevelData& level = track_->Levels[index];
        // The callback keeps the level's number, not the row index, since the rules are asked by
        // number and numbers may have gaps. The cast to a reference throws if the cell is of
        // another kind.
        dynamic_cast<BattlePassRewardItem&>(*cell).Init(
            pass_, level, Bound(this, [this, number = level.level](PassSide side) { Take(number, side); }));
    }

    // ---- What the player does ----

    void Take(int level, PassSide side) {
        // A locked reward takes nothing and leads to the purchase instead, provided the pass can
        // still be bought.
        if (Rules().StateOf(pass_, level, side) == PassReward::Locked) return OnActivatedClicked();
        ShowTaken(Rules().TakeReward(pass_, level, side));
    }
    void ShowTaken(const std::vector<ResData>& rewards) {
        // Nothing taken means nothing to redraw or to show. Otherwise the loaded cells are
        // refreshed in place, so the list keeps its position, unlike after SetData.
        if (rewards.empty()) return;
        list_->RefreshAllLoadedCells();
        UIGetRewardController::ShowGiven(rewards, {});
    }

    void OnActivatedClicked() {
        // Asks for the running pass afresh instead of using running_, which can be up to a second
        // old. The check is needed although the button is disabled, because locked rewards come
        // here as well.
        if (pass_ == Rules().CurBattlePassID() && !isPaid_) LeaveFor(UINameConst::UIBattleBuy);
    }

    void Preview() {
        // Requested before the preview window is opened; a season that names no atlas skips it.
        if (!season_->preload_atlas.empty())
            ResourcesManager::Instance().LoadSpriteAtlasVariant(season_->preload_atlas);
        // Read before leaving, and passed on only if there is a set to show, so the preview never
        // gets 0 as an argument.
        const int tiles = TilesToWin();
        LeaveFor(season_->preview_ui, tiles ? Args{tiles} : Args{});
    }
    int TilesToWin() const {
        // Goes through the free rewards in level order and takes the first id from FirstTiles
        // upwards; later sets and the paid side don't count. 0 means none.
        for (const auto& level : track_->Levels)
            for (const auto& reward : level.free_rewards)
                if (reward.rewardid >= ResData::FirstTiles) return reward.rewardid;
        return 0;
    }

    int pass_ = 0;         // The pass that the window shows,
    // Compared every second with the present one to notice that a season has ended or begun.
    int running_ = 0;      // and the one that ran when it was shown.
    bool isPaid_ = false;  // The player has its golden side.
    // An index into track_->Levels, not the level's number.
    int reached_ = 0;      // The player stands at this one of its levels.
    const BattlePassData* track_ = nullptr;
    const BattlePassControlDataJson* season_ = nullptr;
    float height_ = 0;  // Of the panel with both rows.
    Ref<UITableView> list_;
    Ref<BattlePassRewardItem> levelItem_;
    Ref<BattlePassFinalRewardItem> finalItem_;
};
REGISTER_WINDOW(UIBattlePassController);

}  // namespace
