#include "deco/decorating/UIDecorationMainController.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "activity/ActivitySubSystem.h"
#include "activity/events/RoomEvent.h"
#include "config/localization/LocalizationManager.h"
#include "core/audio/AudioManager.h"
#include "core/audio/SfxNameConst.h"
#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "deco/decorating/spare/UIDragPurchasePanel.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UIRect.h"
#include "home/formats/RoomRows.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/RoomManager.h"
#include "scenes/ClientMgr.h"
#include "storage/resources/UserData.h"
#include "ui/BackEventManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/UITipBoxController.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_WINDOW(UIDecorationMainController);

// The entrance whose door lies there, or none. Before the door is where its bubble belongs.
RoomNode* DoorAt(const Room& room, Vec2 screen) {
    constexpr Vec2 reach{110, 200};  // From the middle of a door to its edges, in pixels of the room.
    for (const auto& node : room.AllNodes()) {
        const TableRoom_Node& row = node->Config();
        const std::vector<int>& door = row.overrideOffset;
        if (row.hostID < 1 || room.CurHostLayer() != 0 || door.size() < 2 || !room.Data().IsNodeOwned(row.id))
            continue;
        const Vec2 middle{float(door[0]), float(door[1])};
        const Vec2 low = room.ToScreen(middle - reach), high = room.ToScreen(middle + reach);
        if (Rect{low.x, low.y, high.x - low.x, high.y - low.y}.Contains(screen)) return node.get();
    }
    return nullptr;
}

// Tells where a finger has touched the room, unless it was wiping over it.
class RoomTaps : public PointerListener {
public:
    FIELDS(RoomTaps)
    Signal<Vec2> tapped;

    bool Answers(Vec2 screen) const override {
        const Room* room = RoomManager::Instance().CurrentInRoom();
        return UIDecorationMainController::Status() == UIDecorationMainController::DecoStatus::Decorating ||
               (room && (room->NodeAt(screen) || DoorAt(*room, screen)));
    }
    void PointerTapped(const PointerEvent& event) override {
        if ((event.at - event.pressedAt).Length() < 20) tapped(event.at);
    }
};
REGISTER_COMPONENT(RoomTaps);

constexpr const char* review = "REVIEW_CUR_ROOM_DECOR";

void ShowTip(const char* textKey) {
    UITipBoxController::Show(LocalizationManager::Instance().GetLocalizedString(textKey));
}

}  // namespace

// ---- For other windows ----

UIDecorationMainController* UIDecorationMainController::Instance() {
    return UIManager::Instance().GetOpenedWindowByPath<UIDecorationMainController>(
        UINameConst::UIDecorationMain);
}

void UIDecorationMainController::UpdateBubbles() {
    if (auto* window = Instance()) window->ShowBubbles();
}

void UIDecorationMainController::showAllBubbles(bool shown) {
    auto* window = Instance();
    if (!window) return;
    if (shown)
        window->ShowBubbles();
    else
        window->HideBubbles();
}

void UIDecorationMainController::CancelSelect() {
    if (auto* window = Instance()) window->Cancel();
}

void UIDecorationMainController::SetPreview(bool on) {
    auto* window = Instance();
    if (!window || window->_status_ == DecoStatus::Decorating) return;
    window->_status_ = on ? DecoStatus::Preview : DecoStatus::Waiting;
    window->ShowBubbles();
}

void UIDecorationMainController::PutUp(int nodeId) {
    auto* window = Instance();
    if (window && window->_status_ != DecoStatus::Decorating) window->onNodeBuy(nodeId);
}

void UIDecorationMainController::UpdateInvitation() {
    auto* window = Instance();
    if (window && window->_status_ != DecoStatus::Decorating)
        window->Invite(RoomManager::Instance().CurrentInRoom());
}

UIDecorationMainController::DecoStatus UIDecorationMainController::Status() {
    const auto* window = Instance();
    return window ? window->_status_ : DecoStatus::Waiting;
}

void UIDecorationMainController::GuideClickBubble(const std::string& nodeId) {
    int id = 0;
    std::from_chars(nodeId.data(), nodeId.data() + nodeId.size(), id);
    const auto bubble = _uiBubbles_.find(id);
    if (bubble != _uiBubbles_.end()) return bubble->second->onClick();
    DebugUtil::LogError("Can't find bubble {0} for UIDecorationMain guide action", nodeId);
}

// ---- Coming and going ----

void UIDecorationMainController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    screen_ = Screen::Size();
    _selectPanel_ = std::make_unique<UIItemGroup>(GetItem("SelectUI"),
                                                  Bound(this, &UIDecorationMainController::OnChosen));
    if (UINodePurcharsePanel::m_UseDrag)
        _uiBubbleOperation_ = std::make_unique<UIDragPurchasePanel>(GetItem("NodePurcharsePanel"));
    else
        _uiBubbleOperation_ = std::make_unique<UINodePurcharsePanel>(GetItem("NodePurcharse"));
    m_RoomProgress_ = std::make_unique<RoomProgressController>(GetItem("DecorationProgressSlider"));
    BindEvent("BtnDisplayReturn/BtnDisplayReturn", Bound(this, &UIDecorationMainController::Cancel));
    if (auto* room = GetItem<RoomTaps>("Room"))
        room->tapped.Add(Bound(this, &UIDecorationMainController::OnRoomTapped));
    EventDispatcher::Instance().AddEventListener("HOME_LAYER_CHANGE",
                                                 Bound(this, [this](const BaseEvent&) { OnRoomChanged(); }));
    EventManager::Instance().Subscribe<ProfileReplacedEvent>(
        Bound(this, [this](const ProfileReplacedEvent&) { OnRoomChanged(); }));
}

// The player has come into a room.
void UIDecorationMainController::OnOpenWindow(const Args&) {
    Rest();
    UIMainGroupController::Show();
    ShowBubbles();
    if (const auto& trip = ClientMgr::Instance().WorldParm; trip && trip->UnPlayedRewardCoins <= 0)
        CurrencyUtils::StaticUpdate();
    auto& events = EventDispatcher::Instance();
    events.RemoveEventListener(review, Bound(this, &UIDecorationMainController::OnReview));
    events.AddEventListener(review, Bound(this, &UIDecorationMainController::OnReview));
}

void UIDecorationMainController::OnCloseWindow(bool) {
    Rest();
    EventDispatcher::Instance().RemoveEventListener(review,
                                                    Bound(this, &UIDecorationMainController::OnReview));
}

void UIDecorationMainController::LateFrame() {
    if (std::exchange(screen_, Screen::Size()) != Screen::Size()) Start(FollowSize());
}

// The buttons, which bubbles keep clear of, have their new places with the end of this frame. Behind a window
// and in a scene there are no bubbles: whoever shows them again finds their places then.
Routine UIDecorationMainController::FollowSize() {
    co_await NextFrame();
    const auto isShown = [](const auto& bubble) { return bubble.second->IsActive(); };
    if (_uiBubbleOperation_->IsActive())
        BackToRoom();
    else if (std::ranges::any_of(_uiBubbles_, isShown))
        ShowBubbles();
}

// ---- Bubbles ----

void UIDecorationMainController::ShowBubbles() {
    if (_status_ == DecoStatus::Decorating) return;
    std::vector<const TableRoom_Node*> nodes;
    Room* room = RoomManager::Instance().CurrentInRoom();
    if (room) {
        room->UpdateCurrentSuggestNode();
        nodes = _status_ == DecoStatus::Preview ? room->Data().GetAllNode() : room->SuggestNodes();
        // What lies in another layer can't be seen now, nor a place whose files are still to come. Nobody
        // misses a place that he may win one day, or chooses where something came along or was cleared away.
        std::erase_if(nodes, [&](const auto* node) {
            const RoomNode* place = room->FindNode(node->id);
            const RoomNode::Status status = room->Data().GetNodeStatus(node->id);
            return node->hostGroup != room->CurHostLayer() || !place || node->IsBindGiveNode() ||
                   (node->IsWon() && status == RoomNode::Status::Lock) ||
                   (place->IsCleanNode() && status == RoomNode::Status::Own);
        });
        ActivitySubSystem::Instance().UpdateRoomBubble(nodes);
    }
    for (const auto& [id, bubble] : _uiBubbles_)
        if (std::ranges::find(nodes, &bubble->NodeConfig()) == nodes.end()) bubble->SetActive(false);
    for (const TableRoom_Node* node : nodes) ShowBubble(*node, *room);
    SpreadBubbles();
    Invite(room);
}

// What the player can spend, coins and the currency of an event before diamonds. Videos and things that he
// has won invite nobody.
using Price = std::pair<bool /*in diamonds*/, int>;

// The least that the player can spend at a place or in the layer that it leads to; none when he can't.
static std::optional<Price> LeastPrice(const Room& room, const TableRoom_Node& place) {
    std::optional<Price> least;
    for (const TableRoom_Node* node : room.Data().GetAllNode()) {
        const bool isThere = node == &place || (place.hostID > 0 && node->hostGroup == place.hostID);
        if (!isThere || !room.Data().CanPutUp(*node)) continue;
        const ItemPrice cost = node->GetCost();
        const bool isInDiamonds = cost.ToResource() == ResourceId::Diamond;
        if (!isInDiamonds && cost.ToResource() != ResourceId::Coin &&
            !RoomEvent::HasCurrency(cost.ToResource()))
            continue;
        const Price price{isInDiamonds, cost.cost};
        if (UserData::Instance().CanAford(cost.ToResource(), cost.cost))
            least = std::min(least.value_or(price), price);
    }
    return least;
}

// One thing at a time: the cheapest place that the player can pay for, or else the next level.
void UIDecorationMainController::Invite(const Room* room) {
    const bool isLed = GuideSubSystem::Instance().IsRunning() || StorySubSystem::Instance().IsShowing();
    UIBubble* cheapest = nullptr;
    Price least;
    for (const auto& [id, bubble] : _uiBubbles_) {
        const auto price =
            room && bubble->IsActive() ? LeastPrice(*room, bubble->NodeConfig()) : std::nullopt;
        if (isLed || !price || (cheapest && *price >= least)) continue;
        cheapest = bubble.get();
        least = *price;
    }
    for (const auto& [id, bubble] : _uiBubbles_)
        if (bubble->IsActive()) bubble->Invite(bubble.get() == cheapest);
    UIMainGroupController::InviteToPlay(!isLed && !cheapest);
}

void UIDecorationMainController::ShowBubble(const TableRoom_Node& node, const Room& room) {
    const SceneObject* pattern = GetItem("ScreenOrigin/FurniturePointButton");
    if (!pattern) return;
    auto& bubble = _uiBubbles_[node.id];
    if (!bubble)
        bubble = std::make_unique<UIBubble>(node, pattern->Clone(pattern->Parent()),
                                            Bound(this, &UIDecorationMainController::onBubbleClick));
    const Vec2 at = room.GetRoomNodeScreenPos(node.id), scale = UIRoot::Instance().GetScreenCanvasScale();
    bubble->SetHome(BesideButtons({at.x / scale.x, at.y / scale.y}, bubble->Size()));
    bubble->SetActive(true);
    bubble->UpdateStatus(_status_ == DecoStatus::Preview);
}

// Those that would cover each other move aside.
void UIDecorationMainController::SpreadBubbles() {
    std::vector<const IFDGNode*> shown;
    for (const auto& [id, bubble] : _uiBubbles_)
        if (bubble->IsActive()) shown.push_back(bubble.get());
    _bubbleFdg_.StartSimulatePos(shown, [this](int id, Vec2 place) {
        UIBubble& bubble = *_uiBubbles_.at(id);
        bubble.MoveTo(BesideButtons(place, bubble.Size()));
    });
}

void UIDecorationMainController::HideBubbles() {
    for (const auto& [id, bubble] : _uiBubbles_) bubble->SetActive(false);
}

// The nearest place where something of this size is free of the buttons at the edges.
Vec2 UIDecorationMainController::InSafeArea(Vec2 place, Vec2 size) {
    SceneObject* marker = GetItem("ScreenOrigin/Marker");
    if (!marker) return place;
    marker->Rectangle()->SetSize(size);
    for (const char* area : {"BetweenButtons", "AboveLeftButtons", "SafeArea"}) {
        marker->SetLocalPosition(place);
        UIRoot::Instance().FitUIPos(*marker, GetItem(area));
        if (std::abs(marker->LocalPosition().x - place.x) < 1) break;
    }
    return marker->LocalPosition().XY();
}

// The nearest place for a bubble that doesn't lie behind the buttons at the sides either.
Vec2 UIDecorationMainController::BesideButtons(Vec2 place, float size) {
    place = InSafeArea(place, {size, size});
    const auto* home = UIMainGroupController::Instance();
    const SceneObject *sides = GetItem("Sides"), *origin = GetItem("ScreenOrigin");
    if (!home || !sides || !origin || _status_ == DecoStatus::Preview) return place;

    std::vector<Rect> taken;  // There the bubble's middle can't be.
    for (std::size_t i = 0; i < sides->ChildCount(); ++i) {
        const SceneObject& side = sides->Child(i);
        const SceneObject* group = home->Owner().Find("Root/" + side.name);
        const auto isShown = [](const Button* button) { return button->Owner().IsActive(); };
        if (!group || std::ranges::none_of(group->GetAll<Button>(), isShown)) continue;
        const Vec2 middle = origin->ToWorld().ApplyInverse(side.Position()).XY();
        const Vec2 room = side.Rectangle()->Size() + Vec2{size, size};
        taken.push_back({middle.x - room.x / 2, middle.y - room.y / 2, room.x, room.y});
    }
    std::vector<Vec2> places{place};
    for (const Rect& side : taken)
        for (const Vec2 beside : {Vec2{side.x - 1, place.y},
                                  {side.Right(), place.y},
                                  {place.x, side.y - 1},
                                  {place.x, side.Top()}})
            places.push_back(InSafeArea(beside, {size, size}));
    std::erase_if(places, [&taken](Vec2 at) {
        return std::ranges::any_of(taken, [at](const Rect& side) { return side.Contains(at); });
    });
    const auto distance = [place](Vec2 at) { return (at - place).Length(); };
    return places.empty() ? place : *std::ranges::min_element(places, {}, distance);
}

// ---- Taps ----

void UIDecorationMainController::onBubbleClick(UIBubble& bubble) {
    Room* room = RoomManager::Instance().CurrentInRoom();
    RoomNode* node = room ? room->GetNode(bubble.Id()) : nullptr;
    if (!node || _status_ == DecoStatus::Decorating) return DebugUtil::Log("the bubbles are closed now");
    PlaySound(SfxNameConst::ui_deco_choose_open);
    switch (room->Data().GetNodeStatus(node->Id())) {
        case RoomNode::Status::Own:
            if (node->Config().hostID > 0) return EnterSubRoom(*node);
            room->FocusOn(*node);
            return ChooseItem(*node, false);
        case RoomNode::Status::Unlock:
            return OfferNode(bubble);
        case RoomNode::Status::Lock:
            ShowTip("&key.UI_node_locked_content");
    }
}

void UIDecorationMainController::OnRoomTapped(Vec2 at) {
    if (!UIMainGroupController::ButtonClickEnable) return;
    if (_status_ == DecoStatus::Decorating) return Cancel();
    Room* room = RoomManager::Instance().CurrentInRoom();
    if (!room || _status_ != DecoStatus::Waiting) return;
    RoomNode *piece = room->TapTest(at), *door = piece ? nullptr : DoorAt(*room, at);
    if (!piece && !door) return;
    PlaySound(SfxNameConst::sfx_tap_bubble);
    if (piece) return ChooseItem(*piece, false);
    EnterSubRoom(*door);
}

// The player has come into another room or layer, or has other progress: what he was doing is over. A look
// back at his room begins in its outermost layer, and goes on.
void UIDecorationMainController::OnRoomChanged() {
    if (lookBack_.IsHeld()) return;
    if (_status_ == DecoStatus::Waiting)
        ShowBubbles();
    else
        BackToRoom();
}

// Puts back what the player chooses; the room itself is left to others.
bool UIDecorationMainController::OnBack() {
    if (_status_ != DecoStatus::Decorating) return false;
    Cancel();
    return true;
}

void UIDecorationMainController::Cancel() {
    Room* room = RoomManager::Instance().CurrentInRoom();
    if (lookBack_.IsHeld() && room) return room->HurryReview();
    if (_uiBubbleOperation_->IsActive()) return BackToRoom();
    _selectPanel_->OnSelectionCancelClick();
}

// However the player has come here, the room lies before him as it was.
void UIDecorationMainController::BackToRoom() {
    Rest();
    if (Room* room = RoomManager::Instance().CurrentInRoom()) room->FocusOff();
    Room::WaitingStatus();
    UIMainGroupController::TryAnimShow();
    CurrencyUtils::StaticUpdate();
    ShowBubbles();
}

// Whatever the player has begun ends, and nobody hears of it.
void UIDecorationMainController::Rest() {
    quiet_.Release();
    if (lookBack_.IsHeld()) BackEventManager::UnSubscribe(lookBackKey);
    lookBack_.Release();
    _selectPanel_->Dismiss();
    _uiBubbleOperation_->Close();
    AniShowBackBtn(false);
    _status_ = DecoStatus::Waiting;
}
