/*
 * Builds the cabin's list of cards, one for each place on the layer that the room shows, and
 * drives the preview of a place. Refresh throws all cards away and clones new ones from a pattern,
 * so a changed place or layer is shown by a rebuild and not by editing a card. A tap on a card
 * either puts the place up or starts a preview of it. chosen_ holds the place in preview, 0 for
 * none, and the helpers find its card by a name made from that number.
 */
#include "activity/christmas/ChristmasItemScrollView.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "activity/ActivitySubSystem.h"
#include "activity/christmas/ActivityChristmas2021.h"
#include "activity/formats/ActivityTable.h"
#include "config/localization/LocalizeRichText.h"
#include "core/events/EventDispatcher.h"
#include "engine/time/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "home/rooms/PlaceName.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomEvents.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/resources/Reward.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/UISceneObjectWrapper.h"

namespace {

REGISTER_COMPONENT(ChristmasItemScrollView);

// The handlers of the cards check this for null. OnLayerChanged needn't, since a room from Cabin()
// proves that the event is there.
ActivityChristmas2021* Event() { return ActivitySubSystem::Instance().GetActivity<ActivityChristmas2021>(); }

// The room while the player is in it, or none.
Room* Cabin() {
    const ActivityChristmas2021* event = Event();
    return event ? event->CurrentRoom() : nullptr;
}

}  // namespace

// Where the bar ends after each won level.
void ChristmasItemScrollView::ShowBar(const SceneObject& bars, int levels, float won) {
    // The stops are shares of the whole bar, and won runs from 0 to levels. With three levels and
    // won = 1.5, whole is 1 and the fill ends halfway between 0.202 and 0.589, at about 0.396.
    static constexpr float two[] = {0, 0.342f, 1}, three[] = {0, 0.202f, 0.589f, 1};
    // Both bars are hidden when levels is neither 2 nor 3, as for a place with a single level.
    for (const int each : {2, 3})
        CommonUtils::SetVisible(bars.Find(fmt::format("Slider{}", each)), each == levels);
    Image* fill = bars.GetAt<Image>(fmt::format("Slider{}/Fill", levels));
    if (!fill) return;
    const float* ends = levels == 2 ? two : three;
    // The cap lets a full bar use the last segment: 3 of 3 gives whole = 2 and a lerp at 1.
    // Without it, ends[4] would be read past the end of the table.
    const int whole = std::min(int(won), levels - 1);
    fill->filled = std::lerp(ends[whole], ends[whole + 1], won - float(whole));
}

void ChristmasItemScrollView::Created() {
    UISceneObjectWrapper list(&Owner());
    list.BindButton("ButtonClose", Bound(this, [this] { Play("Close"); }));
    list.BindButton("ButtonOpen", Bound(this, [this] { Play("Open"); }));
    auto& events = EventDispatcher::Instance();
    // A preview also ends whenever the main buttons are shown or hidden, whichever of the two the
    // second event means.
    events.AddEventListener("HOME_LAYER_CHANGE", Bound(this, &ChristmasItemScrollView::OnLayerChanged));
    events.AddEventListener("UIMAINGROUP_SHOW_OR_HIDE_BTN",
                            Bound(this, [this](const BaseEvent&) { EndPreview(); }));
}

void ChristmasItemScrollView::OnLayerChanged(const BaseEvent& told) {
    const auto* change = dynamic_cast<const RoomLayerChangeEvent*>(&told);
    if (!change || !Cabin()) return;
    Event()->Note(fmt::format("HomeLayerChange_{}_{}", change->layer_from, change->layer_to));
    // The cards belong to one layer only, so a new layer needs new ones.
    Refresh();
}

void ChristmasItemScrollView::Play(const char* state) {
    if (auto* animator = Owner().Get<Animator>()) animator->Play(state);
}

void ChristmasItemScrollView::Refresh() {
    const Room* room = Cabin();
    if (!room) return;
    // This has to come before the cards are destroyed, because the preview's closing animation is
    // looked up on its card.
    EndPreview();
    for (const auto& card : cards_)
        if (card) card->Destroy();
    cards_.clear();
    const ChristmasPlaces all = ActivityChristmas2021::Places();
    std::vector<int> places = all.All();
    // Places without a row in the room's table are dropped, along with those of other layers.
    std::erase_if(places, [room](int place) {
        const TableRoom_Node* row = HomeDataConfigManager::Instance().GetRoomNode(place);
        return !row || row->hostGroup != room->CurHostLayer();
    });
    // The smaller number is shown first. Ownership is asked before the win, since a place that
    // stands can count as won too and would otherwise head the list.
    const auto turn = [&](int place) {
        return room->Data().IsNodeOwned(place) ? 2 : all.IsWon(place) ? 0 : 1;
    };
    // Three passes keep the table's order within each group, without a sort. Places 5, 6, 7 with
    // turns 1, 0, 1 come out as 6, 5, 7.
    for (const int now : {0, 1, 2})
        for (const int place : places)
            if (turn(place) == now) Add(*room, place);
}

void ChristmasItemScrollView::Add(const Room& room, int place) {
    SceneObject* pattern = Owner().Find("Viewport/Content/FurnitureItem");
    if (!pattern) return;
    SceneObject& card = pattern->Clone(pattern->Parent());
    // PutCard and PlayCard look the card up by this name, so a change here must be made in their
    // paths as well.
    card.name = fmt::format("ChristmasItem_{}", place);
    card.SetActive(true);
    cards_.push_back(&card);

    const ChristmasPlaces places = ActivityChristmas2021::Places();
    const bool isOwned = room.Data().IsNodeOwned(place), isWon = places.IsWon(place);
    UISceneObjectWrapper parts(&card);
    for (const char* icon : {"Button/Mask/Icon", "InformationGroup/UIBgIconMask/Icon"})
        UIUtils::ShowPicture(parts.GetItem<Image>(icon), PlaceIn(room.Id(), place));
    CommonUtils::SetVisible(parts.GetItem("Button/UIFinish"), isOwned);
    CommonUtils::SetVisible(parts.GetItem("Button/ButtonInstall"), isWon && !isOwned);
    if (auto* name = parts.GetItem<LocalizeRichText>("InformationGroup/Text"))
        name->SetText(PlaceName(place), true);
    ShowBar(*parts.GetItem("InformationGroup"), places.LevelsOf(place), float(places.WonLevels(place)));

    parts.BindButton("InformationGroup/ButtonPlay", [place] {
        if (auto* event = Event()) {
            event->Note(fmt::format("PlayNode_{}", place));
            event->PlayNode(place);
        }
    });
    // isWon is captured as it was when the card was made. The tap goes by that value until Refresh
    // builds the card anew.
    Button* button = parts.BindButton("Button", Bound(this, [this, place, isWon] {
                                          if (isWon)
                                              PutUp(place);
                                          else
                                              Choose(place);
                                      }));
    // A place that stands already takes no tap, so neither PutUp nor Choose is reached from its
    // card.
    if (button) button->interactable = !isOwned;
}

void ChristmasItemScrollView::PutUp(int place) {
    if (auto* event = Event()) {
        event->InstallNode(place);
        event->Note(fmt::format("InstallNode_{}", place));
    }
    // This also ends a preview of another place that is still open.
    Refresh();
}

// The player sees how the place will look, until he taps once more. What the list would hide lets it sink;
// then only this card is left of it.
void ChristmasItemScrollView::Choose(int place) {
    // Read before EndPreview, which sets chosen_ to 0. A second tap on the same card thus only
    // ends its preview, while a tap on another one switches over.
    const bool wasChosen = place == chosen_;
    EndPreview();
    if (wasChosen) return;
    chosen_ = place;
    if (auto* event = Event()) event->Note(fmt::format("PreviewNode_{}", place));
    PlayCard("Appear");
    if (Room* room = Cabin()) room->PreviewNode(place);
    const std::vector<int>& hidden = ActivityChristmas2021::Rules().shrinkNodes;
    const bool isHidden = std::ranges::find(hidden, place) != hidden.end();
    if (isHidden) Play("Close");
    PutCard(isHidden);
}

// Above its place, but not over the buttons beside the list. Without the list it lies higher and at the left,
// where it leaves the floor free.
void ChristmasItemScrollView::PutCard(bool isAlone) const {
    const SceneObject* place = Owner().Find(fmt::format("Viewport/Content/ChristmasItem_{}", chosen_));
    SceneObject* card = place ? place->Find("InformationGroup") : nullptr;
    if (!card) return;
    // The card hangs below its place, but its limits are those of the list, so the place's
    // position is first turned into the list's own coordinates.
    const float at = Owner().ToWorld().ApplyInverse(place->Position()).x;
    // How far the card may move from the middle to either side. A list 1000 wide and a card 400
    // wide give 300, so a place at 450 gets its card at 300.
    const float most = (Owner().Rectangle()->Size().x - card->Rectangle()->Size().x) / 2;
    const Vec2 to = isAlone ? Vec2{-most, 212} : Vec2{std::clamp(at, -most, most), 30};
    // The offset counts from the place and not from the list, so at is taken off again: 300 - 450
    // moves the card 150 to the left.
    card->Rectangle()->SetAnchored({to.x - at, to.y});
}

// Does nothing when no place is chosen, so it can be called at any time. chosen_ is cleared last,
// because both calls before it still need the number.
void ChristmasItemScrollView::EndPreview() {
    if (!chosen_) return;
    PlayCard("DisAppear");
    if (Room* room = Cabin()) room->QuitPreview(chosen_);
    chosen_ = 0;
}

void ChristmasItemScrollView::PlayCard(const char* state) {
    auto* animator = Owner().GetAt<Animator>(fmt::format("Viewport/Content/ChristmasItem_{}", chosen_));
    if (animator) animator->Play(state);
}
