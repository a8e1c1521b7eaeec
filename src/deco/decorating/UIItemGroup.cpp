/*
 * Runs one choice of furniture from the offered node to the reported end. SetData stores the node,
 * fills the slots and previews a piece through SelectItem; each tap on a slot goes the same way,
 * and the choice itself is saved in onSelectionConfirmClick. A node still for sale has a pay
 * button in place of the confirm button, and KeepBought leads a finished payment into that same
 * confirmation. Confirming keeps node_ set while the piece moves, then EndConfirm closes the
 * choice. Close reports the end through _onEvent_, while Dismiss ends it silently.
 */
#include "deco/decorating/UIItemGroup.h"

#include <fmt/format.h>

#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/audio/AudioManager.h"
#include "core/audio/SfxNameConst.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "engine/time/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UIRect.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "network/MirelBI.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/popups/UITipBoxController.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

namespace {

#define GROUP "SelectFurnituresGroup/"
constexpr const char* confirmButton = GROUP "SureSelectButton/SureSelectButton";
constexpr const char* GreenIcon = "UICommonAtlas/ui_home_main_btnbg_yes";
constexpr const char* GrayIcon = "UICommonAtlas/ui_home_main_btnbg_yes2";
constexpr int slotCount = 4;

StorageMain& Progress() { return *StorageManager::Instance().GetStorage<StorageMain>(); }

// One video towards a place; the last one gives it, wherever the player is by then.
void CountVideo(int roomId, int node, int needed) {
    // Counted before the room is looked at, so a video counts even when the room can't be had.
    // With 3 needed and 2 counted, this one makes 3 and the node is bought below, if CanBuyNode
    // agrees.
    auto& counts = Progress().HomeData.NodeADCounts;
    counts.Set(node, counts.Get(node) + 1);
    auto& rooms = RoomManager::Instance();
    Room* room = rooms.IsRoomUnlocked(roomId) ? rooms.GetRoom(roomId) : nullptr;
    if (room && counts.Get(node) >= needed && room->CanBuyNode(node)) room->BuyNode(node, {});
}

// The player has left the place before its video ended. What that has bought stands there all the same, and a
// window that has hidden the bubbles brings them back itself.
void PutUpBought(int nodeId) {
    // The node is looked up anew by its id, since the strip may hold another one or none by now.
    // Without a current room, or with the node not in it or not owned yet, nothing is done.
    const Room* room = RoomManager::Instance().CurrentInRoom();
    RoomNode* node = room ? room->FindNode(nodeId) : nullptr;
    if (!node || !room->Data().IsNodeOwned(nodeId)) return;
    node->SetItem(room->Data().GetNodeSelectedItemId(nodeId), true);
    if (!UIManager::Instance().IsAnyOpen<HomeWindow>()) UIDecorationMainController::UpdateBubbles();
}

// The pieces lie at the foot of the screen, unless the place lies there itself: then they are above it.
void KeepClearOf(const RoomNode& node, SceneObject& panel) {
    constexpr float foot = 225;
    // The limit grows with the canvas: at a scale of 2 it is 450, so a place at height 300 counts
    // as low and the strip is anchored to the upper edge, 1, instead of the lower, 0.
    const bool isLow =
        node.GetRoom().ToScreen(node.PieceOffset()).y < foot * UIRoot::Instance().GetScreenCanvasScale().y;
    const float edge = isLow ? 1 : 0;
    if (auto* strip = panel.GetAt<UIRect>("SelectFurnituresGroup"))
        strip->SetAnchors({0.5f, edge}, {0.5f, edge});
    if (auto* animator = panel.Get<Animator>()) animator->Play(isLow ? "AppearAbove" : "Appear");
}

}  // namespace

UIItemGroup::UIItemGroup(SceneObject* root, Callback<Event, int> onEvent)
    : UISceneObjectWrapper(root), _onEvent_(std::move(onEvent)) {
    BindButton(confirmButton, Bound(this, &UIItemGroup::onSelectionConfirmClick));
    BindButton(GROUP "CloseSelectButton/CloseSelectButton",
               Bound(this, &UIItemGroup::OnSelectionCancelClick));
    BindButton(GROUP "WatchButton", Bound(this, &UIItemGroup::OnWatchAdClicked));
    VideoButton::Bind(GetItem("SelectFurnituresGroup"), "WatchButton", "LoadingAdsButton",
                      ConstDefine::RoomFurnitureRV);
    BindButton(GROUP "BuyButton", Bound(this, &UIItemGroup::OnDiamondBuyClicked));
    SetActive(false);
}

void UIItemGroup::Show(const char* child, bool shown) { CommonUtils::SetVisible(GetItem(child), shown); }

// ---- What there is to choose ----

void UIItemGroup::SetData(RoomNode& node, bool isJustBought) {
    node_ = &node;
    // Both flags start alike but part later: paying here sets m_AlwaysFirst_ alone, so
    // m_IsNodeBuy_ still tells that the node was bought before the strip opened.
    m_IsNodeBuy_ = m_AlwaysFirst_ = isJustBought;
    isWatching_ = false;
    quiet_.Release();
    SetActive(true);
    KeepClearOf(node, *GetSceneObject());
    ShowSlots();
    ShowOtherNodes(false);
    Show(GROUP "CloseSelectButton", !isJustBought);
    Show(GROUP "DebugId", GlobalData::g_ShowId);
    if (auto* id = GetItem<LocalizeRichText>(GROUP "DebugId")) id->SetText(std::to_string(node.Id()));

    if (_itemList_.empty())
        DebugUtil::LogError("挂点内无家具:{0}, there is no furniture for this place", node.Id());
    // Has to come before SelectItem, as it clears the mark. SelectItem ignores an id the node
    // doesn't have, so a still empty _selectItem_ afterwards shows that the saved piece couldn't
    // be used.
    updateConfirmButton();
    SelectItem(node.GetRoom().Data().GetNodeSelectedItemId(node.Id()));
    // There is no choice yet, or that piece is no longer made; then the room shows the first.
    if (!_selectItem_ && !_itemList_.empty()) SelectItem(_itemList_.front()->Id());
}

void UIItemGroup::ShowSlots() {
    _uiItems_.clear();
    _itemList_.clear();
    for (RoomItem* item : node_->ItemListWithOutOld()) _itemList_.push_back(item);
    if (_itemList_.size() > slotCount) _itemList_.resize(slotCount);
    for (std::size_t i = 0; i < slotCount; ++i) {
        SceneObject* slot = GetItem(fmt::format(GROUP "FurnituresLayout/FurnitureItem{}", i));
        CommonUtils::SetVisible(slot, false);
        if (!slot || i >= _itemList_.size()) continue;
        const RoomItem& item = *_itemList_[i];
        RoomData& data = node_->GetRoom().Data();
        // Read first, so that marking the piece as checked on the next line can't take away its
        // hop.
        const bool isNew = data.GetItemStorage(node_->Id(), item.Id())->NewStatus;
        if (isNew) data.NewStateCheckedForItem(node_->Id(), item.Id());
        _uiItems_.push_back(std::make_unique<UISelectableItem>(
            *slot, item.Icon(), isNew, Bound(this, [this, id = item.Id()] { SelectItem(id); })));
    }
    Layout::Refresh(*GetSceneObject());  // A finger may be quicker than the next picture.
    UpdateNewState();
}

// What would stand in front of the pieces is away while the player chooses.
void UIItemGroup::ShowOtherNodes(bool shown) {
    if (!node_) return;
    const Room& room = node_->GetRoom();
    // Nodes that are neither clean nodes nor owned are left alone both ways, so that bringing the
    // others back doesn't show a place the player hasn't got.
    for (const std::int64_t id : node_->Config().HideNodesWhenChoose)
        if (RoomNode* other = room.FindNode(id))
            if (other->IsCleanNode() || room.Data().IsNodeOwned(id)) other->Show(shown);
}

void UIItemGroup::UpdateNewState() {
    for (std::size_t i = 0; i < _uiItems_.size(); ++i)
        _uiItems_[i]->SetNew(node_->Config().IsLockItemNode() &&
                             Progress().HomeData.NewItems.Contains(_itemList_[i]->Id()));
}

// Without a piece there is nothing to confirm.
void UIItemGroup::Mark(RoomItem* item) {
    _selectItem_ = item;
    for (std::size_t i = 0; i < _uiItems_.size(); ++i)
        _uiItems_[i]->SetSelected(item && _itemList_[i] == item);
    if (auto* face = GetItem<Image>(confirmButton)) face->sprite = item ? GreenIcon : GrayIcon;
    if (auto* confirm = GetItem<Button>(confirmButton)) confirm->interactable = item;
}

// Previews the piece: the room shows it at once, but the selection is stored only on confirming,
// and resetDefault takes it back on cancelling. Choosing also counts as looking, so the piece
// leaves NewItems, even when SetData makes the choice.
void UIItemGroup::SelectItem(const std::string& itemId) {
    RoomItem* item = node_ ? node_->GetItem(itemId) : nullptr;
    if (!item) return;
    Mark(item);
    PlaySound(SfxNameConst::Room_item_select);
    Room& room = node_->GetRoom();
    room.SetItem(node_->Id(), itemId, true);
    if (m_IsNodeBuy_) node_->HideOnSelect();
    if (node_->Config().IsLockItemNode() && Progress().HomeData.NewItems.Contains(itemId)) {
        Progress().HomeData.NewItems.Remove(itemId);
        UpdateNewState();
    }
    room.CheckTriggeredSubPart();
}

// ---- The buttons ----

void UIItemGroup::updateConfirmButton() {
    if (!node_) return;
    Show(GROUP "BuyButton", false);
    VideoButton::Offer(GetItem("SelectFurnituresGroup"), false);
    const bool isForSale =
        node_->Config().IsMultiPriceNode() && !node_->GetRoom().Data().IsNodeOwned(node_->Id());
    Show(GROUP "SureSelectButton", !isForSale);
    Mark(nullptr);  // Until the player has chosen.
    if (isForSale) ShowPayment();
}

void UIItemGroup::ShowPayment() {
    const ItemPrice price = node_->Config().GetCost();
    if (price.type == ItemPriceType::Ad) {
        UpdateAdButton();
        return UIRoot::Instance().TriggerWindowEvent(ConstDefine::RoomFurnitureRV, true);
    }
    if (price.ToResource() != ResourceId::Diamond)
        return DebugUtil::LogError("UnHandled Item Price Type {0}", int(price.type));
    Show(GROUP "BuyButton", true);
    if (auto* text = GetItem<LocalizeRichText>(GROUP "BuyButton/DiamondCount/Text"))
        text->SetText(std::to_string(price.cost));
}

void UIItemGroup::UpdateAdButton() {
    VideoButton::Offer(GetItem("SelectFurnituresGroup"), true);
    // Shows videos counted against videos needed, such as 1/3.
    if (auto* text = GetItem<LocalizeRichText>(GROUP "WatchButton/Text2"))
        text->SetText(fmt::format("{}/{}", Progress().HomeData.NodeADCounts.Get(int(node_->Id())),
                                  node_->Config().GetCost().cost));
}

// ---- Paying here ----

void UIItemGroup::OnWatchAdClicked() {
    if (!node_ || isWatching_ || RefuseLocked()) return;
    isWatching_ = true;
    const int node = int(node_->Id());
    // Holds plain values and not the strip or node_: when the reward comes, the strip may be
    // closed or offer another node.
    const auto reward = [room = node_->GetRoom().Id(), node, needed = node_->Config().GetCost().cost] {
        CountVideo(room, node, needed);
    };
    AdSubSystem::Instance().PlayRV(ConstDefine::RoomFurnitureRV,
                                   Bound(this, [this, node](bool) { OnVideoEnded(node); }), reward);
}

void UIItemGroup::OnVideoEnded(int nodeId) {
    if (!node_ || node_->Id() != nodeId) return PutUpBought(nodeId);
    isWatching_ = false;
    // Whether the video was watched to its end isn't asked here; the ownership and the count tell
    // what it has brought.
    if (node_->GetRoom().Data().IsNodeOwned(nodeId))
        KeepBought();
    else
        UpdateAdButton();
}

void UIItemGroup::OnDiamondBuyClicked() {
    if (!node_ || RefuseLocked()) return;
    if (DiamondModel::Instance().DiamondNumber() < node_->Config().GetCost().cost) {
        // Cancelling comes first, so that the unpaid piece is out of the room and the strip closed
        // before the shop opens.
        OnSelectionCancelClick();
        return PurchaseSubSystem::Instance().OpenShopPanel();
    }
    if (node_->GetRoom().PayAndBuyNode(node_->Id(), BiEventRovanti::ITEM_CHANGE_REASON_BUYROOMNODE, {}))
        KeepBought();
}

void UIItemGroup::KeepBought() {
    node_->GetRoom().UpdateCurrentSuggestNode();
    // Makes the confirmation take the path of a changed piece, even if the saved id is the same as
    // the chosen one.
    m_AlwaysFirst_ = true;
    onSelectionConfirmClick();
}

// Whether the player can't have the piece; then a bubble says so. Asked before he pays.
bool UIItemGroup::RefuseLocked() const {
    if (!_selectItem_ ||
        node_->GetRoom().Data().GetItemStatus(node_->Id(), _selectItem_->Id()) != RoomItem::Status::Lock)
        return false;
    UITipBoxController::Show(
        LocalizationManager::Instance().GetLocalizedString("&key.UI_home_tap_lock_item"));
    return true;
}

// ---- The end of it ----

void UIItemGroup::onSelectionConfirmClick() {
    if (!node_ || !_selectItem_) {
        DebugUtil::Log("_selectItem is null");
        return Close(Event::SelectionCancel);
    }
    if (RefuseLocked()) return;
    Room& room = node_->GetRoom();
    const int nodeId = int(node_->Id());
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_GUIDE_CHOOSE_ITEM_GET);
    MirelBI::SendDecorBI(room.Id(), Progress().Bi.RoomEnterCounts.Get(room.Id()), nodeId, _selectItem_->Id(),
                         m_AlwaysFirst_);
    PlaySound(SfxNameConst::Room_item_confirm);

    // Saved before it moves: a game that ends meanwhile has lost nothing.
    const bool isAnother = room.Data().GetNodeSelectedItemId(nodeId) != _selectItem_->Id();
    // The comparison above has to precede this, because afterwards the saved id is the chosen one
    // and no piece would seem to be another.
    _selectItem_->SaveSelection();
    node_->ShowOnSelect();
    // Taps are held off until Dismiss lets go, at the end of the movement. node_ stays set for
    // that time, as EndConfirm needs it.
    quiet_ = TouchMaskHold::Take();
    SetActive(false);
    const Callback<> end = Bound(this, &UIItemGroup::EndConfirm);
    // Keeping the piece that was saved already ends with OnConfirm; a first choice or a changed
    // piece goes the longer way below.
    if (!isAnother && !m_AlwaysFirst_) return _selectItem_->OnConfirm(end);
    node_->TryAlongFirstConfirm();
    _selectItem_->OnChangeDifferentItem(end);
}

void UIItemGroup::EndConfirm() {
    // Dismiss may have cleared the node while the piece was moving; then nobody is told.
    if (!node_) return;
    RoomData& data = node_->GetRoom().Data();
    // Set before Close, so that whoever hears of the confirmation finds the flag up to date.
    if (!data.IsAllInstalled() && data.AllNodeInstalledTest()) data.SetAllNodeInstalled(true);
    Close(Event::SelectionConfirm);
}

void UIItemGroup::OnSelectionCancelClick() {
    // An inactive strip may still hold a node whose confirmed piece is moving, and resetting that
    // one would disturb a choice already saved.
    if (!IsActive() || m_IsNodeBuy_) return;
    if (node_) {
        node_->resetDefault();
        node_->ShowOnSelect();
    }
    Close(Event::SelectionCancel);
}

void UIItemGroup::Close(Event event) {
    // Needs node_, so it comes before Dismiss; the id is read first for the same reason. The event
    // goes out last, so that a listener may call SetData for a next node without Dismiss wiping
    // it.
    ShowOtherNodes(true);
    const int nodeId = node_ ? int(node_->Id()) : 0;
    Dismiss();
    _onEvent_(event, nodeId);
}

void UIItemGroup::Dismiss() {
    quiet_.Release();
    SetActive(false);
    _selectItem_ = nullptr;
    node_ = nullptr;
}
