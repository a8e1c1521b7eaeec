// How a level is made, begins, and is taken away.

#include <memory>
#include <string>
#include <utility>

#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/system/Program.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "scenes/Attention.h"
#include "scenes/ClientMgr.h"
#include "scenes/SceneStates.h"
#include "tilegame/GameApp.h"
#include "tilegame/board/FirstLevelsFunnel.h"
#include "tilegame/board/M3Const.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/board/M3LayerView.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelPauseHold.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "tilegame/progression/PlayEnd.h"
#include "tilegame/progression/formats/M3LevelLayout.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/DebugSwitches.h"
#include "util/DebugUtil.h"
#include "util/formats/RandomSource.h"

// The first hint of a level may come later by so many seconds.
static constexpr float HintDelay = 3;

// The new board is seen for a moment before a window covers it.
static constexpr float IntroDelay = 0.3f;

// The scene may open before the display, which has the place for the seats. When the level is to start, it is
// there.
Routine M3GameManager::AwaitDisplay() {
    while (!UIGameMainController::Instance() && !isStartAsked_) co_await NextFrame();
    CreateLevel(false);
}

void M3GameManager::ResetConfig() {
    isFirstOfTwo_ = LevelDataModel::Instance().Phase1Layout() != nullptr;
    board_.ResetCounts();
    m_HintTime_ = -HintDelay;
}

void M3GameManager::PlayLevel() {
    CleanLevel();
    CreateLevel(false);
    StartLevel(false);
}

void M3GameManager::CreateLevel(bool retry) {
    if (Program::IsEnding()) return;  // The player would pay for a level that he never sees.
    auto& level = LevelDataModel::Instance();
    const auto* display = UIGameMainController::Instance();
    if (!level.CurrLevelLayout() || !display || !display->SeatsMarker()) return GoHome();

    ResetConfig();
    InitFastCrashConfig();
    m_Input_ = {};
    level.GamePause(true);
    board_.Build(GetCurLayout());
    InitModel();
    FitScene();
    InitView();
    CreateLevelItems();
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
    ClientMgr::Instance().BeforeEnterWorld();
}

std::shared_ptr<const M3LevelLayout> M3GameManager::GetCurLayout() const {
    const auto& level = LevelDataModel::Instance();
    return isFirstOfTwo_ ? level.Phase1Layout() : level.CurrLevelLayout();
}

// Deals what has been laid out.
void M3GameManager::InitModel() {
    auto& level = LevelDataModel::Instance();
    level.MaxLayoutXYZ = {board_.ExtentX(), board_.ExtentY(), int(board_.Layers().size())};

    ReadRandomState(isFirstOfTwo_ ? *level.Phase1Level() : *level.CurrLevel());
    level.CurLevelFinalDiff = Difficulty();
    board_.Deal(level.CurLevelFinalDiff, level.Random);
}

// Only the level itself gets easier for those who keep losing it; its first board is an easy one anyway.
int M3GameManager::Difficulty() const {
    const auto& level = LevelDataModel::Instance();
    if (isFirstOfTwo_) return level.Phase1Level()->difficulty;
    if (DebugSwitches::DEBUG_DIFFCULTY > 0) return DebugSwitches::DEBUG_DIFFCULTY;
    const int difficulty = InGameLevelSubSystem::Instance().AdjustLevelDiffculty(level.CurrLevelID());
    const int lowest = M3ConfigManager::Instance().GlobalData().LevelDiff_Lowest;
    if (difficulty >= lowest) return difficulty;
    DebugUtil::LogError("level {0} get lower than lowest diff {1}", level.CurrLevelID(), difficulty);
    return lowest;
}

// A level with a state of its own always looks the same; the others are dealt anew each time.
void M3GameManager::ReadRandomState(const HomeTileLevelConfig& row) {
    RandomSource& random = LevelDataModel::Instance().Random;
    random = RandomSource(std::uint64_t(CommonUtils::GetRandomer().Draw(1 << 30)));
    std::string state = std::exchange(DebugSwitches::NextDeal, {});
    if (state.empty() && !DebugSwitches::DEBUG_FORCE_RANDOM) state = row.randomState;
    if (!state.empty()) {
        try {
            random.SetState(state);
        } catch (const std::exception& error) {
            DebugUtil::LogError("{0}", error.what());
        }
    }
    DebugSwitches::LastDeal = random.State();
    DebugUtil::Log("Level {0} random state {1}", row.id, DebugSwitches::LastDeal);
}

SceneObject& M3GameManager::Spawn(const char* path, SceneObject& parent) {
    SceneObject* object = GameApp::Current->ObjectPoolMgr().SpawnSceneObject(path);
    if (!object) throw std::runtime_error(std::string("there is no template ") + path);
    object->SetParent(&parent, false);
    return *object;
}

void M3GameManager::InitView() {
    if (auto* mask = m_CollectionBannerTr->GetAt<RectMask>("Mask"))
        mask->SetEnabled(LevelDataModel::Instance().CurrLevel()->Is2DCard());
    for (M3Layer& layer : board_.Layers()) {
        SceneObject& object = Spawn(M3Const::M3_LAYER_TEMPLATE_PATH, *m_LayerRootTr);
        layers_.emplace_back(object.Get<M3LayerView>())->Init(layer);
        for (M3Item& item : layer.items) {
            SceneObject& tile = Spawn(M3Const::M3_ITEM_TEMPLATE_PATH, object);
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

// Before the player begins he is shown what he plays for: against which time, or for which chest.
Routine M3GameManager::PlayIntro(bool retry) {
    co_await Seconds(M3LayerView::AppearTime(int(layers_.size())));
    const auto& level = LevelDataModel::Instance();
    const bool isTimed = level.CurLevelType() == LevelType::FastCrash;
    if (!isTimed && !level.CurLevelChest) {
        BeginPlay(retry);
        co_return;
    }
    co_await RealSeconds(IntroDelay);
    // The player may be asking himself whether to stay at all.
    co_await While([] { return LevelPauseHold::IsAnyHeld() || Attention::IsCovered(); });
    if (level.IsOver()) co_return;
    LevelWindow::OpenThen(isTimed ? UINameConst::UIFastCrashTimeGoal : UINameConst::UIGameChestGoal,
                          Bound(this, [this, retry, board = board_.Number()] {
                              if (board == board_.Number()) BeginPlay(retry);
                          }));
}

void M3GameManager::BeginPlay(bool retry) {
    auto& level = LevelDataModel::Instance();
    if (level.IsOver()) return;
    level.GameStart(retry);
    RefreshTailEffect();  // Not before: the layers that glide in would draw them over the whole board.
    isPlaying_ = true;
    InGameLevelSubSystem::Instance().GenBalloon(level.CurrLevelID());
    constexpr int firstEffect = 990201;
    auto& guide = GuideSubSystem::Instance();
    if (InventorySubSystem::Instance().HasOwnedAnyTileEffect() && !guide.IsRunning() &&
        !SceneFsmTileGame::Instance().Pause())
        guide.TriggerGuide(GuideTriggerType::ComplexWriteInCode, {firstEffect});
}

void M3GameManager::HideBar() {
    if (m_CollectionBannerTr) m_CollectionBannerTr->SetActive(false);
}

void M3GameManager::CleanLevel() {
    PlayEnd::Instance().Clear();
    CleanTiles();
    auto& pools = GameApp::Current->ObjectPoolMgr();
    for (const auto& object : std::exchange(m_LevelItemList_, {})) pools.RecycleSceneObject(&object->Owner());
    m_AccBannerTreasure_.clear();
    board_.Clear();
}

void M3GameManager::CleanTiles() {
    StopRoutines();
    isCreated_ = isStartAsked_ = isPlaying_ = false;
    auto& pools = GameApp::Current->ObjectPoolMgr();
    for (const auto& tile : std::exchange(items_, {})) pools.RecycleSceneObject(&tile->Owner());
    for (const auto& layer : std::exchange(layers_, {})) pools.RecycleSceneObject(&layer->Owner());
}
