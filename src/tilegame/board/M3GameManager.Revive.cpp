// Another try for a full row: some tiles go back to the board, and what the others wait for comes to them.

#include <algorithm>

#include "config/tables/MainDataConfigManager.h"
#include "core/audio/AudioManager.h"
#include "levelwindows/LevelWindow.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelPauseHold.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/TouchMaskHold.h"
#include "ui/UINameConst.h"

// Taps until the mask gives way: a revive takes longer than anything else.
static constexpr int MaskTaps = 20;

// Seconds: tiles shake before the first one leaves, and one follows the other.
static constexpr float ShakeTime = 0.7f, NextBack = 0.2f;

// Fetched tiles light up one by one. Then they come quickly: those of a kind at once, the next kind later.
static constexpr float NextGlow = 0.2f, NextTile = 0.1f, NextKind = 0.5f;
static constexpr float FetchSpeed = 100, FetchAlignSpeed = 90;

// The lights over the tiles that will be fetched. They go out with their board.
class M3GameManager::Glows {
public:
    Glows() = default;
    Glows(const Glows&) = delete;
    ~Glows() {
        while (!lights_.empty()) PutOutFirst();
    }
    void Add(SceneObject* light) { lights_.emplace_back(light); }
    void PutOutFirst() {
        if (lights_.front()) lights_.front()->Destroy();
        lights_.erase(lights_.begin());
    }

private:
    std::vector<Ref<SceneObject>> lights_;
};

// Only a full row is revived, and only once for each time.
void M3GameManager::BeginRevive(int tiles) {
    const bool isFull = !isPlaying_ && board_.Banner().WillOverflow();
    if (isFull && !LevelDataModel::Instance().IsOver()) Start(Revive(tiles));
}

Routine M3GameManager::Revive(int tiles) {
    const TouchMaskHold quiet = TouchMaskHold::Take(MaskTaps);
    const LevelPauseHold still = LevelPauseHold::Take();
    isPlaying_ = true;
    ShadeRow(false);

    co_await PlayWindow(UINameConst::UIBubbleNew);
    co_await SendTilesBack(tiles);
    co_await PlayWindow(UINameConst::UIBubble);
    co_await FetchTriples();

    const int cost = MainDataConfigManager::Instance().GlobalConfig().ReviveCost;
    InGameLevelSubSystem::Instance().PlayGainBalloonScore(cost, BalloonScoreObject::Revive);
    // A player who needs another revive finds a better board, too.
    if (LevelDataModel::Instance().LevelRuntime().ResurrectTimes >= 2) co_await Shuffle();
}

// A window that closes by itself.
Routine M3GameManager::PlayWindow(const char* path) {
    const Ref<UIWindow> window = LevelWindow::OpenThen(path, {});
    while (window && window->Owner().IsActive()) co_await NextFrame();
}

// The last ones first, each when the one before it lies on the board.
Routine M3GameManager::SendTilesBack(int tiles) {
    M3GameCollectionBanner& row = board_.Banner();
    const std::vector<M3Item*> seated = row.SeatedTiles();
    const int count = std::min(std::max(tiles, 1), int(seated.size()));
    for (auto tile = seated.end() - count; tile != seated.end(); ++tile) ViewOf(**tile).Sway();
    co_await Seconds(ShakeTime);
    for (int i = 0; i < count; ++i) {
        if (i > 0) co_await Seconds(NextBack);
        row.ReviveBack();
        while (row.HasFlyingTiles()) co_await NextFrame();
    }
}

Routine M3GameManager::FetchTriples() {
    auto& level = LevelDataModel::Instance();
    const int kinds = M3ConfigManager::Instance().GlobalData().Revive_Autoremove_Number;
    const std::vector<M3Item*> tiles = board_.TilesForRevive(kinds, level.Random);
    Glows glows;
    for (const M3Item* tile : tiles) {
        glows.Add(ShowOver(*tile, "Glow"));
        PlaySound("sfx_biglight_B");
        co_await Seconds(NextGlow);
    }
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        if (i > 0) co_await Seconds(tiles[i]->kind == tiles[i - 1]->kind ? NextTile : NextKind);
        while (!board_.Banner().HasPlace()) co_await NextFrame();
        glows.PutOutFirst();
        tiles[i]->canCombo = false;
        board_.Fetch(*tiles[i], TileClickType::Revive);
        ViewOf(*tiles[i]).SetSpeed(FetchSpeed, FetchAlignSpeed);
    }
}
