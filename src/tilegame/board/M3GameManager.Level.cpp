// How a level is made, begins, and is taken away.

#include <memory>

#include "core/ClientMgr.h"
#include "core/GameMain.h"
#include "core/events/EventDispatcher.h"
#include "engine/ui/Canvas.h"
#include "tilegame/board/FirstLevelsFunnel.h"
#include "tilegame/board/M3Const.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/board/M3LayerView.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "tilegame/progression/formats/M3LevelLayout.h"
#include "tilegame/progression/formats/RandomSource.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

// The first level of a scene waits for the place that the interface gives to the seats.
Routine M3GameManager::InitCollectionBanner() {
    while (!m_CollectBannerMarker || !Canvas::TopOf(*m_CollectBannerMarker)->ShownBy()) co_await NextFrame();
    CreateLevel(false);
}

void M3GameManager::PlayLevel() {
    CleanLevel();
    CreateLevel(false);
    StartLevel(false);
}

void M3GameManager::CreateLevel(bool retry) {
    auto& level = LevelDataModel::Instance();
    const auto layout = level.CurrLevelLayout();
    if (!layout) return GoHome();

    StartCountDown = false;
    m_Input_ = {};
    level.GamePause(true);
    InitModel(layout);
    FitScene();
    InitView();
    Pending("M3GameManager: seat objects, first boards");
    level.BeginPlay();
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_LEVEL_ENTER);
    InGameLevelSubSystem::Instance().BeginPlayLevel(level.CurrLevelID());
    FirstLevelsFunnel::Entered(InGameLevelSubSystem::Instance().GetCurLevelCount());
    isCreated_ = true;
    if (retry || isStartAsked_) StartLevel(retry);
}

// A level that can't be played is no reason to leave the player in front of an empty board.
void M3GameManager::GoHome() {
    DebugUtil::LogError("Level {0} can't be played", LevelDataModel::Instance().CurrLevelID());
    LevelDataModel::Instance().GamePause(true);
    ClientMgr::Instance().BeforeEnterWorld(std::make_shared<EnterWorldParm>());
}

void M3GameManager::InitModel(std::shared_ptr<const M3LevelLayout> layout) {
    board_.Build(std::move(layout));
    auto& level = LevelDataModel::Instance();
    level.MaxLayoutXYZ = {board_.ExtentX(), board_.ExtentY(), int(board_.Layers().size())};

    ReadRandomState();
    int difficulty = InGameLevelSubSystem::Instance().AdjustLevelDiffculty(level.CurrLevelID());
    const int lowest = M3ConfigManager::Instance().GlobalData().LevelDiff_Lowest;
    if (difficulty < lowest) {
        DebugUtil::LogError("level {0} get lower than lowest diff {1}", level.CurrLevelID(), difficulty);
        difficulty = lowest;
    }
    board_.Deal(difficulty, level.Random);
    level.CurLevelFinalDiff = difficulty;
}

// A level with a state of its own always looks the same; the others are dealt anew each time.
void M3GameManager::ReadRandomState() {
    const auto& level = *LevelDataModel::Instance().CurrLevel();
    RandomSource& random = LevelDataModel::Instance().Random;
    random = RandomSource(std::uint64_t(CommonUtils::GetRandomer().Draw(1 << 30)));
    if (!level.randomState.empty()) {
        try {
            random.SetState(level.randomState);
        } catch (const std::exception& error) {
            DebugUtil::LogError("{0}", error.what());
        }
    }
    DebugUtil::Log("Level {0} random state {1}", level.id, random.State());
}

void M3GameManager::InitView() {
    auto& pools = GameMain::App()->ObjectPoolMgr();
    const auto spawn = [&](const char* path, SceneObject& parent) -> SceneObject& {
        SceneObject* object = pools.SpawnSceneObject(path);
        if (!object) throw std::runtime_error(std::string("there is no template ") + path);
        object->SetParent(&parent, false);
        return *object;
    };
    for (M3Layer& layer : board_.Layers()) {
        SceneObject& object = spawn(M3Const::M3_LAYER_TEMPLATE_PATH, *m_LayerRootTr);
        layers_.emplace_back(object.Get<M3LayerView>())->Init(layer);
        for (M3Item& item : layer.items) {
            SceneObject& tile = spawn(M3Const::M3_ITEM_TEMPLATE_PATH, object);
            items_.emplace_back(tile.Get<M3ItemView>())->Init(item);
        }
    }
}

void M3GameManager::StartLevel(bool retry) {
    isStartAsked_ = true;
    if (!isCreated_) return;
    isCreated_ = isStartAsked_ = false;
    for (const auto& layer : layers_) layer->Appear();
    Start(PlayIntro(retry));
}

Routine M3GameManager::PlayIntro(bool retry) {
    co_await Seconds(M3LayerView::AppearTime(int(layers_.size())));
    LevelDataModel::Instance().GameStart(retry);
    isPlaying_ = true;
}

void M3GameManager::CleanLevel() {
    StopRoutines();
    isCreated_ = isStartAsked_ = isPlaying_ = false;
    auto& pools = GameMain::App()->ObjectPoolMgr();
    for (const auto& tile : std::exchange(items_, {})) pools.RecycleSceneObject(&tile->Owner());
    for (const auto& layer : std::exchange(layers_, {})) pools.RecycleSceneObject(&layer->Owner());
    board_.Clear();
}
