/*
 * Joins one piece of furniture of a node to its picture. The configuration gives the id, the place
 * and the icon name, and the room's data says which parts show. The view is made when the piece is
 * first shown and kept from then on; until then calls to the picture do nothing, and movements end
 * at once through Play. A choice goes through the room into the save.
 */
#include "home/rooms/RoomItem.h"

#include <charconv>

#include "home/formats/HomeViewConfig.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomItemView.h"
#include "storage/StorageManager.h"

RoomItem::RoomItem(const RoomItemCfg& viewConfig, RoomNode& node) : config_(viewConfig), node_(node) {}
RoomItem::~RoomItem() = default;

const std::string& RoomItem::Id() const { return config_.id; }
bool RoomItem::IsOld() const { return config_.IsOld(); }

SpriteName RoomItem::Icon() const {
    return IsOld() ? SpriteName() : GetItemIcon(Id(), node_.GetRoom().ResId());
}

// The name is what follows the last '#': "400101_2#sofa_rose" in look 4001 gives atlas "Icon4001"
// and name "sofa_rose_2d_256". Without a '#', rfind gives npos, which wraps to 0 when 1 is added,
// so the whole id is used.
SpriteName RoomItem::GetItemIcon(const std::string& itemId, int roomResId) {
    SpriteName icon;
    icon.atlas = "Icon" + std::to_string(roomResId);
    icon.name = itemId.substr(itemId.rfind('#') + 1) + "_2d_256";
    return icon;
}

// Reading stops at the first character that is no digit: "400101_2#sofa_rose" gives 400101. When
// no number can be read, from_chars leaves the 0 untouched.
std::int64_t RoomItem::parseNodeID(const std::string& itemId) {
    std::int64_t node = 0;
    std::from_chars(itemId.data(), itemId.data() + itemId.size(), node);
    return node;
}

// An entry without a key holds in any case; one with a key holds only while that very piece is the
// current one of its own node. The last entry that holds wins, so the general place has to come
// before the exceptions. When none holds, the default offset remains.
Vec2 RoomItem::Offset() const {
    Vec2 offset;
    for (const OffsetInfoCfg& place : config_.offsetItemCfg.pos) {
        if (!place.key.empty()) {
            const RoomNode* parent = node_.GetRoom().FindNode(parseNodeID(place.key));
            if (!parent || !parent->CurrentItem() || parent->CurrentItem()->Id() != place.key) continue;
        }
        offset = {place.value.x, place.value.y};
    }
    return offset;
}

void RoomItem::SaveSelection() {
    StorageManager::Instance().NotePlay();
    node_.GetRoom().SetSelectedItem(node_.Id(), Id());
}

// ---- Its picture ----

void RoomItem::UpdateSpriteAndOffset() {
    // If Make gives no view, the next call tries again. Parts are set after Show, since other
    // nodes may have been bought since the last time.
    if (!graphic_) graphic_ = RoomItemView::Make(*this);
    if (graphic_) graphic_->Show();
    CheckTriggeredSubPart();
}

// The view itself is kept, so a later show doesn't make it anew.
void RoomItem::ClearGraphic() {
    if (graphic_) graphic_->Clear();
}

bool RoomItem::TouchTest(Vec2 screenPos) const {
    return !IsOld() && graphic_ && graphic_->TouchTest(screenPos);
}

void RoomItem::CheckTriggeredSubPart() {
    if (!graphic_) return;
    const RoomData& data = node_.GetRoom().Data();
    for (const auto& [part, node] : node_.Config().PartShowByOtherNode)
        if (data.IsNodeOwned(node)) graphic_->ShowSubPart(part, true);
    // Hiding comes second: a part that is in both lists, with both nodes owned, ends hidden.
    for (const auto& [part, node] : node_.Config().PartHideByOtherNode)
        if (data.IsNodeOwned(node)) graphic_->ShowSubPart(part, false);
}

void RoomItem::HidePart(const std::vector<std::string>& parts) {
    for (const std::string& part : parts)
        if (graphic_) graphic_->ShowSubPart(part, false);
}

void RoomItem::ShowPart(const std::vector<std::string>& parts) {
    for (const std::string& part : parts)
        if (graphic_) graphic_->ShowSubPart(part, true);
}

void RoomItem::OnlyShowPart(const std::string& path) {
    if (graphic_) graphic_->OnlyShowPart(path);
}

std::vector<SpriteName> RoomItem::GetSprites() const {
    return graphic_ ? graphic_->GetSprites() : std::vector<SpriteName>();
}

void RoomItem::SetLastRender(const std::vector<SpriteName>& sprites) {
    if (graphic_) graphic_->SetLastRender(sprites);
}

// ---- How it moves ----

// Whoever waits for a piece that nobody sees goes on at once.
void RoomItem::Play(std::string_view state, float limit, Callback<> callback) {
    if (graphic_) return graphic_->Play(state, limit, std::move(callback));
    callback();
}

void RoomItem::OnTap() { Play("Tap"); }
void RoomItem::OnSelected() { Play("Choice"); }
void RoomItem::OnDeSelect() { Play("Normal"); }
void RoomItem::TryPlayAni(const std::string& state) { Play(state); }
// A limit of 0 or below is no limit, so the callback waits for the end of the state. The -1 that
// the methods below have as default means the same.
void RoomItem::TryAppear(Callback<> cb) { Play("appear", 0, std::move(cb)); }
void RoomItem::OnChangeDifferentItem(Callback<> cb, float time) {
    Play("first_confirm", time, std::move(cb));
}
void RoomItem::OnConfirm(Callback<> cb, float time) { Play("confirm", time, std::move(cb)); }
void RoomItem::Clean(Callback<> cb, float time) { Play("clean", time, std::move(cb)); }
