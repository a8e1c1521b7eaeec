// What sits in the seats besides tiles, and the second board of a level.

#include "tilegame/board/M3GameManager.h"
#include "core/audio/AudioManager.h"
#include "core/timers/TimeScheduler.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "storage/resources/Reward.h"
#include "tilegame/board/M3Const.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/board/M3LayerView.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelPauseHold.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/DebugSwitches.h"

// ---- Planks and treasure ----

// Planks and treasure hang beside the layers, whose size differs from board to board.
void M3GameManager::CreateLevelItems() {
    const HomeTileLevelConfig& level = *LevelDataModel::Instance().CurrLevel();
    const auto& tables = M3ConfigManager::Instance();
    // ViewOf looks these views up in m_LevelItemList_ by the object's index, and here they are
    // only appended. So they must be shown in the order in which the board numbers them: the
    // object with index 1 has to be the second one shown, and it stands at seats_[1]. The seats
    // must have been worked out before.
    const auto show = [this](auto& object) {
        SceneObject& view = Spawn(M3Const::M3_ITEM_TEMPLATE_PATH, Owner());
        m_LevelItemList_.emplace_back(view.Get<M3ItemView>())->Init(object, seats_[object.index]);
    };
    std::vector<int> planks = level.BannerBlocks();
    planks.insert(planks.end(), DebugSwitches::BannerBlocks.begin(), DebugSwitches::BannerBlocks.end());
    // A number without a row in the tables gives null, and that plank is left out.
    for (const int hits : planks)
        if (const auto* blocker = tables.GetLevelItemData<LevelBannerBlockData>(hits))
            show(board_.AddBannerBlock(*blocker));

    const auto* treasure = level.bannerTreasure > 0
                               ? tables.GetLevelItemData<LevelBannerTreasureData>(level.bannerTreasure)
                               : nullptr;
    if (treasure) show(board_.AddBannerTreasure(*treasure));
    // The display is reset even without a treasure, then with an empty list.
    if (auto* display = UIGameMainController::Instance())
        display->ResetAllTreasures(treasure ? treasure->GetAllTreasure2Get() : std::vector<int>());
}

void M3GameManager::BlockerHit(M3BannerBlocker& blocker) {
    ViewOf(blocker).ShowHit(blocker);
    PlaySound("sfx_plank_break");
}

// The map starts a new resource at 0 and keeps the sum. The box is given this sum, not the single
// share: after 0.5 and another 0.5 it gets 1.
void M3GameManager::TreasureHit(M3BannerTreasure& treasure, const TreasureGiveOnce& reward) {
    const float total = m_AccBannerTreasure_[reward.id] += reward.count;
    M3TreasureBox& box = *ViewOf(treasure).m_Box;
    box.RefreshView(treasure);
    box.Give(reward.id, total);
}

std::vector<ResData> M3GameManager::GetAllTreasures() const {
    std::vector<ResData> all;
    for (const auto& [resource, amount] : m_AccBannerTreasure_) {
        // The fraction is cut off only in this copy: 2.75 is reported as 2, while the map keeps
        // 2.75 for the next share.
        all.push_back(RewardOf(resource, int(amount)));
    }
    return all;
}

void M3GameManager::TreasureGotFly(const SceneObject& from, int resource, float total,
                                   std::function<void()> arrived) {
    auto* display = UIGameMainController::Instance();
    // Without a display nothing can fly, but the caller may be waiting for `arrived`. It runs a
    // frame later, never inside this call.
    if (!display) return void(TimeScheduler::NextFrame(std::move(arrived)));
    display->TreasureGot(resource, total, m_GameCamera->ToScreen(from.Position()), std::move(arrived));
}

// ---- The second board ----

// The second board takes the place of the first one, which has been cleared. Clock, counts and seats go on.
void M3GameManager::ReLayout() {
    // OnItemCrash reads this flag when the board is cleared. If it stayed true, clearing the
    // second board would lay out yet another one instead of winning the level.
    isFirstOfTwo_ = false;
    if (auto* display = UIGameMainController::Instance()) display->Phase2();
    CleanTiles();
    board_.BuildSecond(GetCurLayout());
    InitModel();
    // FitBoard measures the tiles of the board's layers, so the second board must have been built
    // by now.
    FitScene();
    InitView();
    Start(PlaySecondBoard());
}

// The pause is held until the routine ends. The wait follows from the number of layers, and
// isPlaying_ is set last, when that time is over.
Routine M3GameManager::PlaySecondBoard() {
    const LevelPauseHold still = LevelPauseHold::Take();
    for (const auto& layer : layers_) layer->Appear();
    co_await Seconds(M3LayerView::AppearTime(int(layers_.size())));
    if (auto* display = UIGameMainController::Instance()) display->RefreshMatchTarget();
    RefreshTailEffect();
    isPlaying_ = true;
}
