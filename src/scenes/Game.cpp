/*
 * Passes the engine's calls on to the subsystems and a state machine, and brings the player into
 * rooms. EnterGame picks a room through ReadyRoom, has RoomManager prepare it, and goes on in
 * EnterPreparedRoom once that is done.
 */
#include "scenes/Game.h"

#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/StateInHome.h"
#include "scenes/SceneFsm.h"

Game::Game() : fsm_(*this) {}
Game::~Game() = default;

void Game::Init() { InitSubSystems(); }
void Game::Start() { subSystemManager_.Start(); }

void Game::Update(float deltaTime) {
    subSystemManager_.Update(deltaTime);
    fsm_.Update(deltaTime);
}

void Game::OnApplicationPause(bool pause) { subSystemManager_.OnApplicationPause(pause); }
void Game::Release() { subSystemManager_.Release(); }

void Game::ChangeState(FSMState<Game>* newState, bool changeWithAnim, std::function<void()> callBack) {
    fsm_.ChangeState(newState, changeWithAnim, std::move(callBack));
}

bool Game::IsInHome() const { return dynamic_cast<StateInHome*>(fsm_.CurrentState()) != nullptr; }

void Game::EnterGame(int roomId, bool enterWithAnim, std::function<void()> callBack) {
    const int room = ReadyRoom(roomId);
    // This way out drops callBack; callers can't count on it.
    if (room == 0) return SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Home});
    // Begun at visit 3, an entry does nothing if ExitGame has made it 4 meanwhile. Two entries
    // without an exit between them share a number, and both go through.
    const auto enter = [this, visit = visit_, enterWithAnim, callBack = std::move(callBack)] {
        if (visit == visit_) EnterPreparedRoom(enterWithAnim, callBack);
    };
    RoomManager::Instance().PrepareRoom(room, Bound(this, enter));
}

int Game::ReadyRoom(int roomId) const {
    if (ResourceUpdateSubSystem::IsResReady4Room(roomId)) return roomId;
    // The lowest room wins: if 7 was asked for and 1 is missing too, a ready 2 is taken.
    for (int room = 1; room <= RoomManager::Instance().GetCurrentUnlockedRoomId(); ++room) {
        if (!ResourceUpdateSubSystem::IsResReady4Room(room)) continue;
        DebugUtil::Log("Can't go to room {0} cause no res back to {1}", roomId, room);
        return room;
    }
    DebugUtil::LogError("Can't find a good room");
    return 0;
}

void Game::EnterPreparedRoom(bool enterWithAnim, std::function<void()> callBack) {
    if (Room* room = RoomManager::Instance().CurrentInRoom()) room->CheckNodePartAlong();
    // From outside, the state change takes callBack along. At home the state stays, so the room is
    // entered directly and callBack is called here.
    if (!IsInHome()) return ChangeState(&StateInHome::Instance(), enterWithAnim, std::move(callBack));
    StateInHome::Instance().enterRoom();
    if (callBack) callBack();
}

void Game::ExitGame() {
    ++visit_;
    fsm_.Clear();
}
