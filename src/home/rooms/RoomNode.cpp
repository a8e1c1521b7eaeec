/*
 * Shows one of a node's pieces at a time and passes touches, places and moving parts on to it. The
 * constructor makes the pieces once and items_ owns them; current_ only points into that list and
 * is null until SetItem finds a piece. ShowOldItem and resetDefault change the piece through
 * SetItem too, which ends by telling the room. Saved choices and ownership are read from the
 * room's data and not written here.
 */
#include "home/rooms/RoomNode.h"

#include <algorithm>

#include "core/timers/TimeScheduler.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/HomeViewConfig.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/Room.h"
#include "storage/resources/ItemData.h"
#include "util/DebugUtil.h"

static constexpr int queueOfItems = 10;  // Above the background's.

RoomNode::RoomNode(const RoomNodeCfg& graphicConfig, const TableRoom_Node& gameConfig, Room& room,
                   SceneObject* parent)
    : graphicConfig_(graphicConfig), config_(gameConfig), room_(room) {
    // Comes before the pieces, so that transform() already answers while they are made with this
    // node.
    if (parent) transform_ = &SceneObject::Make("Node_" + std::to_string(Id()), parent);
    for (const RoomItemCfg& item : graphicConfig.ItemCfgs)
        items_.push_back(std::make_unique<RoomItem>(item, *this));
    // A node without pieces counts as clean as well, since all_of is true for an empty list.
    isClean_ = std::ranges::all_of(items_, [](const auto& item) { return item->IsOld(); });
}

RoomNode::~RoomNode() = default;

std::int64_t RoomNode::Id() const { return graphicConfig_.id; }
int RoomNode::RenderQueue() const { return graphicConfig_.renderQueue + queueOfItems; }
SceneObject* RoomNode::transform() const { return transform_.Get(); }

std::vector<RoomItem*> RoomNode::ItemListWithOutOld() const {
    std::vector<RoomItem*> choices;
    for (const std::string& id : room_.Data().Choices(config_)) choices.push_back(GetItem(id));
    return choices;
}

RoomItem* RoomNode::GetItem(const std::string& itemId) const {
    const auto found = std::ranges::find_if(items_, [&](const auto& item) { return item->Id() == itemId; });
    return found == items_.end() ? nullptr : found->get();
}

ItemData RoomNode::Price() const {
    const ItemPrice cost = config_.GetCost();
    return {cost.ToResource(), cost.cost};
}

// ---- What it shows ----

void RoomNode::SetItem(const std::string& itemId, bool change) {
    if (itemId.empty()) return ShowOldItem();
    if (RoomItem* next = GetItem(itemId)) {
        // Copied before the last piece is cleared: with changeType 1 the next piece gets these
        // sprites, unless there were none.
        const auto last = current_ ? current_->GetSprites() : std::vector<SpriteName>();
        if (current_) current_->ClearGraphic();
        current_ = next;
        current_->UpdateSpriteAndOffset();
        if (config_.changeType == 1 && !last.empty()) current_->SetLastRender(last);
        if (change) current_->OnSelected();
    }
    // An unknown id gets here too: the piece stays, but its dependent parts are checked and the
    // room is told.
    CheckPartAlongWith();
    room_.NodeItemChanged(*this);
}

void RoomNode::ShowOldItem() {
    for (const auto& item : items_)
        if (item->IsOld()) return SetItem(item->Id(), false);
    if (current_) current_->ClearGraphic();
}

void RoomNode::resetDefault() {
    SetItem(room_.Data().GetNodeSelectedItemId(Id()), false);
    if (current_) current_->OnDeSelect();
}

void RoomNode::ClearGraphic() {
    for (const auto& item : items_) item->ClearGraphic();
}

void RoomNode::Show(bool visible) {
    if (transform_) transform_->SetActive(visible);
}

bool RoomNode::IsShown() const { return transform_ && transform_->IsActiveSelf(); }

void RoomNode::CleanNode(Callback<> cb, float time) {
    // Ask IsCleanNode() first: for other nodes there is only the error line, and cb isn't called.
    if (!isClean_) return DebugUtil::LogError("Trying Clean a not clean node {0}", Id());
    // Holds the full number before the first Clean starts, so a piece that is done at once can't
    // end it early. With three pieces it goes 3, 2, 1, 0, and only the last one calls finish.
    const auto left = std::make_shared<std::size_t>(items_.size());
    // The node may be gone when the pieces are done or after cb, so it is held by a Ref and tested
    // before it is cleared.
    const auto finish = [node = Ref<RoomNode>(this), cb] {
        cb();
        if (node) node->ClearGraphic();
    };
    // Without pieces nobody would count down.
    if (items_.empty()) TimeScheduler::NextFrame(finish);
    for (const auto& item : items_)
        item->Clean(
            [left, finish] {
                if (--*left == 0) finish();
            },
            time);
}

void RoomNode::TryAppear(Callback<> cb) {
    if (current_) return current_->TryAppear(std::move(cb));
    cb();
}

bool RoomNode::TouchTest(Vec2 screenPos) const { return current_ && current_->TouchTest(screenPos); }

// ---- Where it is ----

Vec2 RoomNode::Offset() const {
    if (current_) return current_->Offset();
    // With nothing shown, the first piece in the config that has a place lends its first one; if
    // none has, it is (0, 0).
    for (const RoomItemCfg& item : graphicConfig_.ItemCfgs)
        if (const auto& places = item.offsetItemCfg.pos; !places.empty())
            return {places.front().value.x, places.front().value.y};
    return {};
}

Vec2 RoomNode::ScreenPos() const {
    const auto& own = config_.overrideOffset;
    // The override needs both numbers: {120, -40} is taken as it is, while {120} falls back to
    // Offset().
    return room_.ToScreen(own.size() >= 2 ? Vec2{float(own[0]), float(own[1])} : Offset());
}

Vec2 RoomNode::PieceOffset() const {
    const auto pieces = ItemListWithOutOld();
    return current_ && current_->IsOld() && !pieces.empty() ? pieces.front()->Offset() : Offset();
}

// ---- Parts that depend on others ----

void RoomNode::HideOnSelect() {
    if (current_) current_->HidePart(config_.HideOnSelectParts);
}

void RoomNode::ShowOnSelect() {
    if (current_) current_->ShowPart(config_.HideOnSelectParts);
}

void RoomNode::CheckPartAlongWith() {
    if (!current_) return;
    // The other piece must be the one shown and its node owned; one that is merely being tried on
    // a node not yet owned doesn't count.
    for (const PartAlongWithItem& part : config_.PartShowAlongWithItems) {
        const RoomNode* other = room_.FindNode(part.along_node);
        if (!other || !other->CurrentItem() || other->CurrentItem()->Id() != part.node_item) continue;
        if (room_.Data().IsNodeOwned(part.along_node)) current_->OnlyShowPart(part.part_relative_path);
    }
}

void RoomNode::CheckTriggeredSubPart() {
    if (current_) current_->CheckTriggeredSubPart();
}

void RoomNode::TryAlongFirstConfirm() {
    for (const int id : config_.FirstConfirmAlongNodes) {
        const RoomNode* node = room_.FindNode(id);
        if (node && node->CurrentItem() && room_.Data().IsNodeOwned(id))
            node->CurrentItem()->OnChangeDifferentItem({});
    }
}
