#include "game/start/MyGame.h"

#include "activity/ActivitySubSystem.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "activity/tasks/DailyTaskSubSystem.h"
#include "ads/AdSubSystem.h"
#include "core/GamePauseManager.h"
#include "core/audio/SoundSubSystem.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "game/loading/ResourceUpdateSubSystem.h"
#include "game/start/GameSettingSubSystem.h"
#include "game/start/GameStartWarmer.h"
#include "game/start/PreloadSubSystem.h"
#include "game/start/ProfilerSystem.h"
#include "game/start/SDKManagerPack.h"
#include "game/start/UISubSystem.h"
#include "home/rooms/RoomManager.h"
#include "network/NetworkSubSystem.h"
#include "network/account/AccountSubSystem.h"
#include "network/account/AppleAccountSubSystem.h"
#include "plugins/NotificationSubsystem.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "social/SocialSubSystem.h"
#include "storage/StorageSubSystem.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/BackEventManager.h"
#include "util/QualitySubSystem.h"
#include "util/spare/GameplayInfoManager.h"
#include "util/spare/RenderTextureFactory.h"

void MyGame::InitSubSystems() {
    auto& all = subSystemManager_;
    if (all.AddGroup("Framework")) {
        all.AddSubSystem<ProfilerSystem>();
        all.AddSubSystem<RoutineManager>();
        all.AddSubSystem<RecycleSystem>();
        all.AddSubSystem<SDKManagerPack>();
        all.AddSubSystem<RenderTextureFactory>();
    }
    if (!all.AddGroup("Gameplay")) return;
    all.AddSubSystem<QualitySubSystem>();
    all.AddSubSystem<GameSettingSubSystem>();
    all.AddSubSystem<GamePauseManager>();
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
    all.AddSubSystem<GameStartWarmer>();
    all.AddSubSystem<PreloadSubSystem>();
}
