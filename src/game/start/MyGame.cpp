/*
 * Puts the game together. MyMain, the registered root component, makes a MyGame, and its
 * InitSubSystems fills the inherited subSystemManager_ with two groups, Framework and then
 * Gameplay. What a subsystem needs at its start has to stand above it, so a line can't be moved
 * without looking at what it uses and what uses it. The way to the title begins near the end, with
 * GameStartWarmer, after the subsystems for storage, network, shop and interface have been added.
 */
#include "activity/ActivitySubSystem.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "activity/tasks/DailyTaskSubSystem.h"
#include "ads/AdSubSystem.h"
#include "core/GamePauseManager.h"
#include "core/audio/SoundSubSystem.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "game/start/GameSettingSubSystem.h"
#include "game/start/GameStartWarmer.h"
#include "game/start/ProfilerSystem.h"
#include "game/start/QualitySubSystem.h"
#include "game/start/SDKManagerPack.h"
#include "game/start/UISubSystem.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/PreloadSubSystem.h"
#include "network/NetworkSubSystem.h"
#include "network/account/AccountSubSystem.h"
#include "network/account/AppleAccountSubSystem.h"
#include "plugins/NotificationSubsystem.h"
#include "scenes/Main.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "social/SocialSubSystem.h"
#include "storage/StorageSubSystem.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/BackEventManager.h"
#include "util/spare/GameplayInfoManager.h"
#include "util/spare/RenderTextureFactory.h"

namespace {

// Stands in the order of the subsystems and does nothing of its own.
class RecycleSystem : public GlobalSystem<RecycleSystem> {};

// This game, with its subsystems. Their order is that of their start, their updates and their pauses.
class MyGame : public Game {
    void InitSubSystems() override;
};

// The root component of this game.
class MyMain : public Main {
    std::unique_ptr<class Game> CreateGame() override { return std::make_unique<MyGame>(); }
};
REGISTER_COMPONENT(MyMain);

void MyGame::InitSubSystems() {
    auto& all = subSystemManager_;
    // A group that is refused loses its subsystems; without Framework the next group is still
    // tried, without Gameplay nothing follows.
    if (all.AddGroup("Framework")) {
        all.AddSubSystem<ProfilerSystem>();
        all.AddSubSystem<RoutineManager>();
        all.AddSubSystem<RecycleSystem>();
        all.AddSubSystem<SDKManagerPack>();
        all.AddSubSystem<RenderTextureFactory>();
    }
    if (!all.AddGroup("Gameplay")) return;
    // First in its group, so that the frame rate and the kind of atlas are settled before the
    // others start.
    all.AddSubSystem<QualitySubSystem>();
    all.AddSubSystem<GameSettingSubSystem>();
    all.AddSubSystem<GamePauseManager>();
    // Stands before the subsystems that read saves: GameStartWarmer uses its StorageMain record
    // without testing for null.
    all.AddSubSystem<StorageSubSystem>();
    all.AddSubSystem<AccountSubSystem>();
    all.AddSubSystem<NetworkSubSystem>();
    all.AddSubSystem<NotificationSubsystem>();
    all.AddSubSystem<AppleAccountSubSystem>();
    all.AddSubSystem<AdSubSystem>();
    all.AddSubSystem<ResourceUpdateSubSystem>();
    all.AddSubSystem<UserData>();
    all.AddSubSystem<GameplayInfoManager>();
    all.AddSubSystem<RoomManager>();
    all.AddSubSystem<StorySubSystem>();
    all.AddSubSystem<DailyTaskSubSystem>();
    all.AddSubSystem<InGameLevelSubSystem>();
    all.AddSubSystem<InventorySubSystem>();
    all.AddSubSystem<PurchaseSubSystem>();
    all.AddSubSystem<PackGroupSubSystem>();
    all.AddSubSystem<SocialSubSystem>();
    all.AddSubSystem<ActivitySubSystem>();
    all.AddSubSystem<SoundSubSystem>();
    all.AddSubSystem<BattlePassSubSystem>();
    all.AddSubSystem<BackEventManager>();
    all.AddSubSystem<UISubSystem>();
    all.AddSubSystem<GuideSubSystem>();
    // Its Start sets the scene machine going, so whatever the first scene relies on belongs above.
    // PreloadSubSystem below has an empty Init and no Start.
    all.AddSubSystem<GameStartWarmer>();
    all.AddSubSystem<PreloadSubSystem>();
}

}  // namespace
