#include <algorithm>
#include <cmath>
#include <utility>

#include "core/timers/TimeScheduler.h"
#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "framework/RoutineManager.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/Room.h"
#include "util/CameraManager.h"

static constexpr float focusTime = 0.5f;
static constexpr float widest = 16 / 9.0f;  // Of the windows that come as close as they like.
static constexpr float replayTime = 0.3f;   // For each piece when the room is furnished anew.

namespace {

// Lies on the room while it is on screen, and tells it when the window gets another size.
class WindowFollower : public Component {
public:
    Ref<Room> room;

    void LateFrame() override {
        if (std::exchange(size_, Screen::Size()) != Screen::Size() && room) room->FitCamera();
    }

private:
    Vec2 size_ = Screen::Size();
};

}  // namespace

// ---- Camera ----

// Half the height that the camera sees, in units of the world. These pixels always fill the window: a wide
// one cuts them above and below, a narrow one left and right.
float Room::CalculateOrthographicSize(Vec2 seen) const {
    const Vec2 screen = Screen::Size();
    const float aspect = screen.x / screen.y;
    return (aspect > seen.x / seen.y ? seen.x / aspect : seen.y) / 100 / 2;
}

float Room::GetVerticalRatio() const { return CalculateOrthographicSize(design_) / 5.11f; }

Vec2 Room::ToScreen(Vec2 offset) const {
    const Vec2 screen = Screen::Size();
    const float scale = std::max(screen.x / seen_.x, screen.y / seen_.y);
    return (offset - centre_) * scale + screen / 2;
}

void Room::initCamera() {
    focus_ = nullptr;
    transform()->Add<WindowFollower>().room = this;
    FitCamera();
}

void Room::FitCamera() {
    Aim();
    Camera* camera = CameraManager::MainCamera();
    if (!camera) return;
    camera->Owner().SetPosition({centre_ / 100, camera->Owner().Position().z});
    camera->size = CalculateOrthographicSize(seen_);
}

void Room::MoveCamera() {
    Aim();
    Camera* camera = CameraManager::MainCamera();
    if (!camera) return;
    move_ = Tween::MoveWorld(camera->Owner(), {centre_ / 100, camera->Owner().Position().z}, focusTime);
    zoom_ = Tween::Number(
        camera->size, CalculateOrthographicSize(seen_), focusTime,
        [camera](float size) { camera->size = size; }, camera);
}

void Room::Aim() {
    move_.Kill();
    zoom_.Kill();
    centre_ = focus_ ? CentreFor(*focus_) : Vec2();
    // So much that nothing beyond the room's edge comes into sight.
    seen_ = design_ - Vec2{std::abs(centre_.x), std::abs(centre_.y)} * 2;
}

Vec2 Room::CentreFor(const RoomNode& node) const {
    const float own = node.Config().focusScale, aspect = Screen::Size().x / Screen::Size().y;
    const Vec2 piece = node.PieceOffset();
    Vec2 to = piece * (own > 0.01f ? own : 1 / 3.0f);
    // A very wide window shows little of the room's height, and coming closer costs more of it. It goes only
    // so far that as much is left as others show.
    if (aspect > widest) {
        const float seen = (design_.x - std::abs(to.x) * 2) * aspect / widest;
        to.x = std::copysign(std::max(design_.x - seen, 0.0f) / 2, to.x);
    }
    // An upright one shows a third of its width, and a square one half. It goes all the way to the piece, or
    // to the room's edge.
    if (aspect < 4 / 3.0f) {
        const float farthest = design_.x / 2 - (design_.y / 2 - std::abs(to.y)) * aspect;
        to.x = std::clamp(piece.x, -farthest, farthest);
    }
    return to;
}

void Room::FocusOn(RoomNode& node, Callback<> cb) {
    focus_ = &node;
    MoveCamera();
    TimeScheduler::Schedule(focusTime, std::move(cb));
}

void Room::FocusOff() {
    focus_ = nullptr;
    MoveCamera();
}

Vec2 Room::GetRoomNodeScreenPos(std::int64_t nodeId) const {
    const RoomNode* node = GetNode(nodeId);
    return node ? node->ScreenPos() : Vec2();
}

// ---- Fingers ----

RoomNode* Room::NodeAt(Vec2 screenPos) const {
    RoomNode* hit = nullptr;
    for (const auto& node : nodes_) {
        const TableRoom_Node& row = node->Config();
        const bool canChoose = row.autoInstallItem.empty() && !row.IsBindGiveNode();
        if (!canChoose || row.hostID >= 1 || row.hostGroup != layer_) continue;
        if (hit && node->RenderQueue() <= hit->RenderQueue()) continue;
        if (node->TouchTest(screenPos)) hit = node.get();
    }
    return hit;
}

RoomNode* Room::TapTest(Vec2 screenPos) {
    RoomNode* hit = NodeAt(screenPos);
    if (!hit) return nullptr;
    hit->CurrentItem()->OnTap();
    FocusOn(*hit);
    return hit;
}

void Room::PreviewNode(std::int64_t nodeId) {
    RoomNode* node = GetNode(nodeId);
    if (!node || data_.IsNodeOwned(nodeId)) return;
    if (const auto items = node->ItemListWithOutOld(); !items.empty())
        node->SetItem(items.front()->Id(), true);
}

void Room::QuitPreview(std::int64_t nodeId) {
    RoomNode* node = GetNode(nodeId);
    if (node && !data_.IsNodeOwned(nodeId)) node->resetDefault();
}

// ---- The room as it was, and how it became what it is ----

void Room::Return2Init() {
    isHurried_ = false;
    for (const auto& node : nodes_) node->ShowOldItem();
}

void Room::ReviewInstall(Callback<> cb) {
    RoutineManager::Instance().StartRoutine(Review(this, std::move(cb)));
}

Routine Room::Review(Ref<Room> room, Callback<> cb) {
    for (std::size_t i = 0; room; ++i) {
        const auto order = room->data_.NodeInstallOrder();
        if (i >= order.size()) break;
        const auto isDone = std::make_shared<bool>(false);
        room->ReviewStep(order[i], [isDone] { *isDone = true; });
        const auto canGoOn = [isDone, room] { return *isDone || !room || room->isHurried_; };
        if (!canGoOn()) co_await Until(canGoOn);
    }
    cb();
}

void Room::ReviewStep(int nodeId, Callback<> done) {
    RoomNode* node = FindNode(nodeId);
    if (!node) return done();
    if (node->IsCleanNode()) return node->CleanNode(std::move(done));
    for (const int hidden : node->Config().hideNode)
        if (RoomNode* other = FindNode(hidden)) other->ClearGraphic();
    const std::string item = data_.GetNodeSelectedItemId(nodeId);
    if (item.empty()) return done();
    node->SetItem(item, true);
    if (node->Config().IsBindGiveNode() || !node->CurrentItem() || !node->IsShown()) return done();
    node->CurrentItem()->OnChangeDifferentItem(std::move(done), replayTime);
}
