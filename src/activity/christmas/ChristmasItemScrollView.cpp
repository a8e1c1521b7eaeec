#include "activity/christmas/ChristmasItemScrollView.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/christmas/ActivityChristmas2021.h"
#include "activity/formats/ActivityTable.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/events/EventDispatcher.h"
#include "engine/time/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "util/CommonUtils.h"
#include "util/UISceneObjectWrapper.h"

namespace {

REGISTER_COMPONENT(ChristmasItemScrollView);

ActivityChristmas2021* Event() { return ActivitySubSystem::Instance().GetActivity<ActivityChristmas2021>(); }

std::string NameOf(int place) {
    const auto& tables = HomeDataConfigManager::Instance();
    const TableRoom_Node* row = tables.GetRoomNode(place);
    const TableRoom_ItemType* kind = row ? tables.GetTableItemType(row->nod_Type_ItemType) : nullptr;
    return LocalizationManager::Instance().GetLocalizedString(kind ? kind->item_NameKey : "");
}

}  // namespace

// Where the bar ends after each won level.
void ChristmasItemScrollView::ShowBar(const SceneObject& bars, int levels, float won) {
    static constexpr float two[] = {0, 0.342f, 1}, three[] = {0, 0.202f, 0.589f, 1};
    for (const int each : {2, 3}) CommonUtils::SetVisible(bars.Find(fmt::format("Slider{}", each)), each == levels);
    Image* fill = bars.GetAt<Image>(fmt::format("Slider{}/Fill", levels));
    if (!fill) return;
    const float* ends = levels == 2 ? two : three;
    const int whole = std::min(int(won), levels - 1);
    fill->filled = std::lerp(ends[whole], ends[whole + 1], won - float(whole));
}

void ChristmasItemScrollView::Created() {
    UISceneObjectWrapper list(&Owner());
    list.BindButton("ButtonClose", Bound(this, [this] { Play("Close"); }));
    list.BindButton("ButtonOpen", Bound(this, [this] { Play("Open"); }));
    auto& events = EventDispatcher::Instance();
    events.AddEventListener("HOME_LAYER_CHANGE", Bound(this, [this](const BaseEvent&) { Refresh(); }));
    events.AddEventListener("UIMAINGROUP_SHOW_OR_HIDE_BTN",
                            Bound(this, [this](const BaseEvent&) { EndPreview(); }));
}

void ChristmasItemScrollView::Play(const char* state) {
    if (auto* animator = Owner().Get<Animator>()) animator->Play(state);
}

// The list is there before the room is: then it shows the one inside.
void ChristmasItemScrollView::Refresh() {
    EndPreview();
    for (const auto& card : cards_)
        if (card) card->Destroy();
    cards_.clear();
    const ActivityChristmas2021* event = Event();
    if (!event || !event->IsRoomReady()) return;
    const Room* shown = event->CurrentRoom();
    const Room* room = RoomManager::Instance().GetRoom(event->GetActivityRoomID());
    const auto rankOf = [&](int place) {
        return room->Data().IsNodeOwned(place) ? 2 : event->Places().IsWon(place) ? 0 : 1;
    };
    std::vector<int> places = event->Places().All();
    std::erase_if(places, [&](int place) {
        const TableRoom_Node* row = HomeDataConfigManager::Instance().GetRoomNode(place);
        return !row || row->hostGroup != (shown ? shown->CurHostLayer() : 0);
    });
    std::ranges::stable_sort(places, {}, rankOf);
    for (const int place : places) Add(place);
}

void ChristmasItemScrollView::Add(int place) {
    SceneObject* pattern = Owner().Find("Viewport/Content/FurnitureItem");
    if (!pattern) return;
    SceneObject& card = pattern->Clone(pattern->Parent());
    card.name = fmt::format("ChristmasItem_{}", place);
    card.SetActive(true);
    cards_.push_back(&card);

    const ActivityChristmas2021& event = *Event();
    const ChristmasPlaces places = event.Places();
    const Room* room = RoomManager::Instance().GetRoom(event.GetActivityRoomID());
    const bool isOwned = room->Data().IsNodeOwned(place), isWon = places.IsWon(place);
    UISceneObjectWrapper parts(&card);
    for (const char* icon : {"Button/Mask/Icon", "InformationGroup/UIBgIconMask/Icon"})
        if (auto* image = parts.GetItem<Image>(icon))
            image->sprite = RoomManager::Instance().GetNodeIcon4Chest(room->Id(), place);
    CommonUtils::SetVisible(parts.GetItem("Button/UIFinish"), isOwned);
    CommonUtils::SetVisible(parts.GetItem("Button/ButtonInstall"), isWon && !isOwned);
    if (auto* name = parts.GetItem<LocalizeRichText>("InformationGroup/Text")) name->SetText(NameOf(place), true);
    ShowBar(*parts.GetItem("InformationGroup"), places.LevelsOf(place), float(places.WonLevels(place)));

    parts.BindButton("InformationGroup/ButtonPlay", [place] {
        if (auto* event = Event()) event->PlayNode(place);
    });
    Button* button = parts.BindButton(
        "Button", Bound(this, [this, place, isWon] { isWon ? PutUp(place) : Choose(place); }));
    if (button) button->interactable = !isOwned;
}

void ChristmasItemScrollView::PutUp(int place) {
    if (auto* event = Event()) event->InstallNode(place);
    Refresh();
}

// He sees how it will look there, until he taps once more. What the list would hide lets it sink; then only this
// card is left of it.
void ChristmasItemScrollView::Choose(int place) {
    const bool wasChosen = place == chosen_;
    EndPreview();
    if (wasChosen) return;
    chosen_ = place;
    PlayCard("Appear");
    const ActivityChristmas2021* event = Event();
    Room* room = event ? event->CurrentRoom() : nullptr;
    if (!room) return;
    room->PreviewNode(place);
    const std::vector<int>& hidden = event->Rules().shrinkNodes;
    if (std::ranges::find(hidden, place) != hidden.end()) Play("Close");
}

void ChristmasItemScrollView::EndPreview() {
    if (!chosen_) return;
    PlayCard("DisAppear");
    const ActivityChristmas2021* event = Event();
    if (Room* room = event ? event->CurrentRoom() : nullptr) room->QuitPreview(chosen_);
    chosen_ = 0;
}

void ChristmasItemScrollView::PlayCard(const char* state) {
    auto* animator = Owner().GetAt<Animator>(fmt::format("Viewport/Content/ChristmasItem_{}", chosen_));
    if (animator) animator->Play(state);
}
