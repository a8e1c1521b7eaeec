// Which balloons a level can have, and how they come to be seen.

#include <algorithm>
#include <iterator>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/records/StorageM3Game.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/DebugUtil.h"

// In a balloon's row it stands for all groups.
static constexpr int EveryGroup = -1;

// Turns the table round, from the groups of each balloon to the balloons of each level, so that
// GenBalloon needs a single lookup. The lists point into the rows of M3ConfigManager, so they must
// be built again whenever those rows are replaced.
void InGameLevelSubSystem::GroupBalloonData() {
    // Without this, a second call would add every balloon again.
    m_Level2Balloon_.clear();
    for (const BalloonDataJson& balloon : M3ConfigManager::Instance().RawBalloonData()) {
        if (balloon.levelGroups.empty()) DebugUtil::LogError("Balloon {0} has no levelgroup", balloon.id);
        // EveryGroup outweighs whatever other groups stand beside it in the row.
        const bool isEverywhere =
            std::ranges::find(balloon.levelGroups, EveryGroup) != balloon.levelGroups.end();
        const auto add = [&](const LevelGroupData& group) {
            for (const int level : group.levels) m_Level2Balloon_[level].push_back(&balloon);
        };
        if (isEverywhere)
            for (const auto& [id, group] : groups_) add(group);
        else
            for (const int id : balloon.levelGroups)
                if (const LevelGroupData* group = GetLevelGroup(id)) add(*group);
    }
    DebugUtil::Log("GroupBalloonData ret total {0}", m_Level2Balloon_.size());
}

// Whoever pays for the first time has others from his next level on.
static bool IsForPlayer(const BalloonDataJson* balloon) {
    // A balloon must be in the player's current use, and a paid one also needs its way of paying:
    // a store for IAP, ads for Ad.
    const std::vector<int>& used = AdDataConfigManager::Instance().GetBalloonCurrentUse();
    const auto payment = BalloonBuyType(balloon->buyType);
    return std::ranges::count(used, balloon->id) &&
           (payment != BalloonBuyType::IAP || PurchaseSubSystem::Instance().HasStore()) &&
           (payment != BalloonBuyType::Ad || AdSubSystem::Instance().HasAds());
}

void InGameLevelSubSystem::GenBalloon(int levelId) {
    const AdCommonDataJson& player = AdDataConfigManager::Instance().GetPlayerData();
    std::vector<const BalloonDataJson*> balloons;
    // A level that no balloon names gets an empty list here, and Begin is still called with it.
    std::ranges::copy_if(m_Level2Balloon_[levelId], std::back_inserter(balloons), IsForPlayer);
    balloons_.Begin(balloons, {player.balloonInterval, player.balloonMaxCount});
}

static LevelBalloons::Moment Now(StorageM3Game& saved) {
    const bool isParcelOpen = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIParcel) != nullptr;
    return {saved, LevelDataModel::Instance().Random, isParcelOpen};
}

// A vanished triple and a score paid out both go through balloons_, which answers with a balloon
// to show or with null.
void InGameLevelSubSystem::TileCrash() { ShowBalloon(balloons_.TripleGone(Now(Saved()))); }

void InGameLevelSubSystem::PlayGainBalloonScore(int score, BalloonScoreObject what) {
    ShowBalloon(balloons_.Paid(score, what, Now(Saved())));
}

void InGameLevelSubSystem::ShowBalloon(InGameBalloon* balloon) {
    // Null when there is no balloon or the level's window isn't there; nothing is shown then.
    UIGameMainController* display = balloon ? UIGameMainController::Instance() : nullptr;
    if (display) display->GenBalloon(*balloon);
}
