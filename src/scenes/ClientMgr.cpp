/*
 * Begins trips home, between rooms and into the next level, and refuses one while another is under
 * way. What the trip carries is stored in WorldParm first, because the arrival comes later. Trips
 * between scenes save the open windows and pass through Loading with the real target as its
 * argument; inside the home ChangeRoom does the work behind the curtain.
 */
#include "scenes/ClientMgr.h"

#include "deco/decorating/UIDecorationMainController.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/RoomManager.h"
#include "scenes/Main.h"
#include "ui/UIManager.h"
#include "ui/popups/UITransitionController.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_COMPONENT(ClientMgr);

}  // namespace

// In the home the curtain belongs to a trip, too: to a room, or into a level.
bool ClientMgr::IsUnderWay() {
    const auto& scenes = SceneFsm::Instance();
    const SceneType scene = scenes.GetCurrSceneType();
    return scenes.IsChanging() || scene == SceneType::Loading ||
           (scene == SceneType::Home && UITransitionController::CurInstance());
}

void ClientMgr::BeforeEnterWorld(EnterWorldParm parm) {
    if (IsUnderWay()) return DebugUtil::LogWarning("a trip is under way already");
    // -1 stands for the world that he is in already.
    if (parm.WorldId == -1) parm.WorldId = CurrWorldId;
    // These fields are copied out before parm is moved into WorldParm below.
    NextWorldId = parm.WorldId;
    TryIntAd = parm.IntPos;
    WorldParm = std::make_shared<EnterWorldParm>(std::move(parm));
    EnterScene = SceneFsm::Instance().GetCurrSceneType();

    if (EnterScene == SceneType::Home)
        return UITransitionController::Show(Bound(this, &ClientMgr::ChangeRoom));
    UIManager::Instance().SaveExistWindows();
    SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home, WorldParm});
}

void ClientMgr::ChangeRoom() {
    // The curtain calls this without arguments, so the room comes from WorldParm; -1 leaves the
    // choice to RoomManager.
    const int asked = WorldParm->DestRoomID;
    Main::Game().EnterGame(asked == -1 ? RoomManager::Instance().CurrentInOrMaxUnlockedRoomId() : asked, true,
                           [] {
                               UIDecorationMainController::UpdateBubbles();
                               UIMainGroupController::RefreshUI();
                               // Looked up only now, since the room may have taken a while and the
                               // curtain may be gone.
                               if (UITransitionController* curtain = UITransitionController::CurInstance())
                                   curtain->TryClose({});
                           });
}

void ClientMgr::GoNextLevelDirectly(EnterWorldParm parm) {
    if (IsUnderWay()) return DebugUtil::LogWarning("a trip is under way already");
    WorldParm = std::make_shared<EnterWorldParm>(std::move(parm));
    CommonUtils::FillNextGameLevel(true);
    UIManager::Instance().SaveExistWindows();
    SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::TileGame, WorldParm});
}
