// The tiles on the board whirl around its middle, and come back with other faces.

#include "tilegame/board/M3GameManager.h"
#include "engine/time/Clock.h"
#include "tilegame/board/M3ChaseMission.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelPauseHold.h"
#include "ui/TouchMaskHold.h"

// The whirl: seconds out of their places, around and back; units, and degrees a second.
static constexpr float WayOut = 0.5f, Around = 1, WayBack = 0.5f;
static constexpr float Radius = 3, Speed = 480;

void M3GameManager::OnRefreshCurrLevel(const BaseEvent&) {
    if (isPlaying_) Start(Shuffle());
}

Routine M3GameManager::Shuffle() {
    const TouchMaskHold quiet = TouchMaskHold::Take();
    const LevelPauseHold still = LevelPauseHold::Take();
    ResetHintTime();

    // What is still on its way or vanishing may end the level, or fill the row. Then nothing is shuffled.
    const int board = board_.Number();
    while (!board_.Banner().IsAtRest()) co_await NextFrame();
    if (board != board_.Number() || board_.IsCleared() || !isPlaying_) co_return;

    const std::vector<M3Item*> tiles = board_.TilesOnBoard();
    const RoutineHandle whirl = Start(Whirl(tiles));
    co_await Seconds(WayOut + Around / 2);
    board_.Shuffle(LevelDataModel::Instance().Random);
    co_await Seconds(Around / 2);
    for (const M3Item* tile : tiles)
        if (!tile->CanSelect()) ViewOf(*tile).ShowMask(true);
    co_await whirl;
    RefreshTailEffect();
}

Routine M3GameManager::Whirl(std::vector<M3Item*> tiles) {
    M3ChaseMission mission(WayOut + Around + WayBack);
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        M3ItemView& view = ViewOf(*tiles[i]);
        view.HideTail();  // So many tails at once would cover the tiles.
        if (!tiles[i]->CanSelect()) view.ShowMask(false);
        const float angle = 360 * float(i) / float(tiles.size());
        auto circle =
            std::make_unique<M3ChasedXYCircle>(m_LayerRootTr->Position().XY(), Radius, angle, Speed);
        mission.AddChaser({view.Owner(), std::move(circle), WayOut, Around, WayBack});
    }
    while (!mission.Accomplished()) {
        co_await NextFrame();
        mission.Update(Clock::FrameTime());
    }
    // The window may have changed its shape meanwhile.
    for (const M3Item* tile : tiles) ViewOf(*tile).LieDown();
}

void M3GameManager::FaceChanged(M3Item& item) { ViewOf(item).RefreshIcon(); }
