#include "deco/decorating/UIDecorationMainController.h"
#include "core/timers/TimeScheduler.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "engine/time/Tween.h"
#include "engine/ui/UIRect.h"
#include "home/formats/RoomRows.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/StateInHome.h"
#include "network/MirelBI.h"
#include "social/DeepLinkModel.h"
#include "social/mail/MailModel.h"
#include "storage/resources/ItemData.h"
#include "storage/resources/UserData.h"
#include "ui/BackEventManager.h"
#include "ui/UIInterface.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/currency/CurrencyUtils.h"

namespace {

// The sofa and the place after it are steps of the player's first days.
void TellFirstSteps(int nodeId, std::initializer_list<BiEventRovanti::GameEventType> atFirstPlace,
                    BiEventRovanti::GameEventType atSecondPlace) {
    if (nodeId == 400102) MirelBI::SendFunnelGameEvent(atSecondPlace);
    if (nodeId != 400101) return;
    for (const auto step : atFirstPlace) MirelBI::SendFunnelGameEvent(step);
}

}  // namespace

// ---- Buying a place ----

void UIDecorationMainController::OfferNode(const UIBubble& bubble) {
    const TableRoom_Node& config = bubble.NodeConfig();
    RoomNode& node = *RoomManager::Instance().CurrentInRoom()->GetNode(config.id);
    if (config.IsMultiPriceNode() && config.GetCost().type != ItemPriceType::Coin) {
        node.GetRoom().FocusOn(node);
        return ChooseItem(node, false);
    }
    TellFirstSteps(config.id, {BiEventRovanti::GAME_EVENT_GUIDE_MAIN_TAP_NODE01},
                   BiEventRovanti::GAME_EVENT_GUIDE_MAIN_TAP_NODE02);
    _status_ = DecoStatus::Decorating;
    HideBubbles();
    UIMainGroupController::AnimHide(true);
    if (config.CoinPrice() <= 0)
        onNodeBuy(config.id);
    else
        AskPrice(node, bubble);
}

// Meanwhile the player sees what he has, and how far the room has come.
void UIDecorationMainController::AskPrice(const RoomNode& node, const UIBubble& bubble) {
    CurrencyUtils::Show(CurrencyUtils::SlotOfPrice(node.Price().id), true, true, false);
    AniShowBackBtn(true);
    _uiBubbleOperation_->Open(node, Bound(this, [this, id = int(node.Id())] { onNodeBuy(id); }));
    SceneObject& panel = *_uiBubbleOperation_->GetSceneObject();
    panel.SetPosition(
        GetItem("ScreenOrigin")
            ->ToWorld()
            .Apply(InSafeArea(bubble.GetPosition(Space::Self).XY(), panel.Rectangle()->Size())));
    _uiBubbleOperation_->SetOffset();
}

// The price is taken and the place given within one call, so no save holds one without the other.
void UIDecorationMainController::onNodeBuy(int nodeId) {
    Room* room = RoomManager::Instance().CurrentInRoom();
    const Ref<RoomNode> node = room ? room->GetNode(nodeId) : nullptr;
    if (!node) return BackToRoom();
    if (const ItemData price = node->Price(); !UserData::Instance().CanAford(price)) {
        if (!_uiBubbleOperation_->IsActive()) BackToRoom();
        return UIInterface::Instance().ShowLackResMsgBox(price.id, {});
    }
    _uiBubbleOperation_->Close();
    AniShowBackBtn(false);
    if (node->IsCleanNode()) quiet_ = TouchMaskHold::Take();
    // The player sees how much room there is now before a scene or a letter comes.
    const auto goOn = Bound(this, [this, nodeId] {
        BackToRoom();
        TellStory(nodeId);
    });
    const auto cleared = [goOn] { TimeScheduler::Schedule(0.7f, goOn); };
    if (!room->PayAndBuyNode(nodeId, BiEventRovanti::ITEM_CHANGE_REASON_BUILD, cleared)) return BackToRoom();

    TellFirstSteps(
        nodeId,
        {BiEventRovanti::GAME_EVENT_GUIDE_DRAG_NODE01, BiEventRovanti::GAME_EVENT_GUIDE_MAIN_TAP_NODE01_GET},
        BiEventRovanti::GAME_EVENT_GUIDE_MAIN_DRAG_NODE02);
    if (!node->IsCleanNode()) OnNodeBought(*node);
    GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::BuyRoomNode, {nodeId});
}

void UIDecorationMainController::OnNodeBought(RoomNode& node) {
    Room& room = node.GetRoom();
    const std::string& automatic = node.Config().autoInstallItem;
    if (automatic.empty()) {
        room.FocusOn(node);
        return ChooseItem(node, true);
    }
    room.SetItem(node.Id(), automatic, true);
    BackToRoom();
    room.CheckTriggeredSubPart();
    const auto undisturbed = std::make_shared<AttentionHold>(AttentionHold::Take());
    node.TryAppear([id = int(node.Id()), undisturbed] {
        undisturbed->Release();
        TellStory(id);
    });
}

// ---- Choosing what stands there ----

void UIDecorationMainController::ChooseItem(RoomNode& node, bool isJustBought) {
    _status_ = DecoStatus::Decorating;
    HideBubbles();
    UIMainGroupController::AnimHide(true);
    node.GetRoom().SetStatus(Room::Status::SelectUIShowing);
    _selectPanel_->SetData(node, isJustBought);
}

void UIDecorationMainController::OnChosen(UIItemGroup::Event event, int nodeId) {
    BackToRoom();
    if (event == UIItemGroup::Event::SelectionConfirm) TellStory(nodeId);
}

// The last place of a room can be the occasion for two scenes. Letters that the room has sent come after
// them. A gift that the player awaits comes before: the home shows it, and then tells the scenes itself.
void UIDecorationMainController::TellStory(int nodeId) {
    if (DeepLinkModel::HasInstance() && DeepLinkModel::Instance().HasNews())
        return StateInHome::Instance().ExternalCheck();
    const auto showLetters = [] {
        if (MailModel::Instance().HasUnReadMail()) UIManager::Instance().OpenWindow(UINameConst::Mail);
    };
    auto& story = StorySubSystem::Instance();
    if (!story.TriggerStory(StoryTriggerType::RoomNode, nodeId)) return showLetters();
    story.SetEndHandler([nodeId] { TellStory(nodeId); });
}

// ---- The rest of the room ----

void UIDecorationMainController::EnterSubRoom(RoomNode& node) {
    quiet_ = TouchMaskHold::Take();
    node.GetRoom().FocusOn(node, Bound(this, [this, entrance = Ref<RoomNode>(&node)] {
                               const Room* room = RoomManager::Instance().CurrentInRoom();
                               if (entrance && &entrance->GetRoom() == room)
                                   entrance->GetRoom().SetHostLayer(entrance->Config().hostID, false);
                               BackToRoom();
                           }));
}

void UIDecorationMainController::AniShowBackBtn(bool show) {
    constexpr float movingTime = 0.5f;
    if (SceneObject* button = GetItem("BtnDisplayReturn"))
        Tween::AnchoredY(*button, show ? 80 : -76, movingTime);
    if (SceneObject* bar = GetItem("DecorationProgressSlider/Root/ExpBar"))
        Tween::AnchoredY(*bar, show ? -64 : 60, movingTime);
    const Room* room = RoomManager::Instance().CurrentInRoom();
    if (show && room) m_RoomProgress_->SetData(*room);
}

// The room as it was, and then piece by piece what the player has made of it. He leaves a sub-room first.
void UIDecorationMainController::OnReview(const BaseEvent&) {
    Room* room = RoomManager::Instance().CurrentInRoom();
    if (!room) return;
    if (room->Id() == 1) MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_GUIDE_ROOM1_DISPLAY);
    _status_ = DecoStatus::Decorating;
    HideBubbles();
    UIMainGroupController::AnimHide();
    room->ResetHostLayer();
    room->Return2Init();
    quiet_ = TouchMaskHold::Take();
    lookBack_ = AttentionHold::Take();
    // The back key shows the rest at once. The mask would keep it from this window.
    const auto hurry = [window = Ref<UIDecorationMainController>(this)] {
        if (!window) return false;
        window->Cancel();
        return true;
    };
    BackEventManager::Subscribe(hurry, -1, lookBackKey);
    const auto reviewed = Bound(this, [this, room = Ref<Room>(room)] {
        if (!lookBack_.IsHeld()) return;  // The player has left meanwhile.
        BackToRoom();
        if (room)
            StorySubSystem::Instance().TriggerStory(StoryTriggerType::CloseCompareNewNOld, room->ResId());
    });
    TimeScheduler::Schedule(0.5f, [room = Ref<Room>(room), reviewed] {
        if (!room) return reviewed();
        room->ReviewInstall(reviewed);
    });
}
