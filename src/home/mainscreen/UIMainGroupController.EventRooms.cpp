/*
 * Moves the main screen between the player's own rooms and the rooms of events, and keeps the
 * buttons that depend on the room in step. A change of room runs behind a curtain: ComeInto
 * prepares the room, dresses the screen for it, then lets the curtain open and reports the
 * arrival. One set of button groups is shown at home and another in an event's room, with
 * sCurCurrencyType_ telling TryAnimShow which currencies belong to them. The rest deals with
 * entrances of running events, the exit from a room's upper layer and the preview of the room
 * without buttons.
 */
#include "home/mainscreen/UIMainGroupController.h"
#include "activity/ActivitySubSystem.h"
#include "core/audio/AudioManager.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "framework/RoutineManager.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/StateInHome.h"
#include "ui/TouchMaskHold.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/UITransitionController.h"
#include "util/CommonUtils.h"

namespace {

// Root/EnterGroup is in neither list, because ShowExit2Room decides about it by the layer of the
// room.
constexpr const char* ownGroups[] = {"Root/Bottom", "Root/RightButton", "Root/LeftGroup", "Root/RightGroup",
                                     "Root/ActivityUI"};
// The order counts: ShowEventGroups takes bottom, left and right from here by index.
constexpr const char* eventGroups[] = {"Root/BottomActivityRoom", "Root/LeftGroupActivityRoom",
                                       "Root/RightButtonActivityRoom"};

}  // namespace

// ---- Entrances ----

void UIMainGroupController::UpdateActivity() {
    // The button is hidden first, so without an event that brings it back through UpdatePlayBtn it
    // stays away.
    SceneObject* play = GetItem("Root/Bottom/MsgUI/BtnActivity");
    CommonUtils::SetVisible(play, false);
    for (Activity* event : ActivitySubSystem::Instance().GetOpeningActivities()) {
        const std::string path = event->GetEntranceOnMain();
        SceneObject* entrance = path.empty() ? nullptr : GetItem(path);
        // An event without an entrance here is passed over whole, so it has no say over the play
        // button either.
        if (!entrance) continue;
        entrance->SetActive(true);
        event->BindMainEntrance(*entrance);
        if (play) event->UpdatePlayBtn(*play);
    }
}

void UIMainGroupController::UnBindActivityEntrance() {
    // This also reaches events that UpdateActivity passed over, so UnBindMainEntrance has to bear
    // a call without a binding before it.
    for (Activity* event : ActivitySubSystem::Instance().GetOpeningActivities()) event->UnBindMainEntrance();
}

// ---- The rooms of events ----

// The event hears that the player is there, unless a scene or a lesson has begun.
static void TellArrival(int room) {
    const bool isTold = StorySubSystem::Instance().TriggerStory(StoryTriggerType::EnterRoom,
                                                                RoomManager::Instance().GetRoomResID(room));
    // The guide is asked after the story's trigger, so a lesson that is running by then holds the
    // event back too.
    if (!isTold && !GuideSubSystem::Instance().IsRunning())
        ActivitySubSystem::Instance().ActivityRoomEnter(room);
}

void UIMainGroupController::Switch2ActivityRoom(int room, ButtonUpdate update, const std::string& curtain) {
    // Kept for Back2NormalRoom, which leaves behind the same curtain.
    eventCurtain_ = curtain;
    const auto enter = [this, room, update] {
        ComeInto(room, Bound(this, [this, update] { ShowEventGroups(update); }),
                 [room] { TellArrival(room); });
    };
    UITransitionController::Show(Bound(this, enter), curtain);
}

// No curtain and no ComeInto here: the room has to be in place already, and eventCurtain_ keeps
// its earlier value.
void UIMainGroupController::Change2ActivityDirectly(ButtonUpdate update) {
    ShowEventGroups(update);
    UIDecorationMainController::UpdateBubbles();
}

void UIMainGroupController::ShowEventGroups(const ButtonUpdate& update) {
    SwitchGroups(true);
    // The default comes back before the events are asked, and both steps precede TryAnimShow,
    // which passes sCurCurrencyType_ on to the currency display.
    sCurCurrencyType_ = sDefaultCurrencyType;
    ActivitySubSystem::Instance().ChangeCurrencyShow(sCurCurrencyType_);
    TryAnimShow();

    SceneObject *bottom = GetItem(eventGroups[0]), *left = GetItem(eventGroups[1]),
                *right = GetItem(eventGroups[2]);
    // The update takes references, so it is left out when a group is missing; the groups have been
    // switched by then.
    if (!bottom || !left || !right) return;
    // Everything but the way back is switched off first. The update has to turn on whatever its
    // event needs, and nothing of an earlier event is left over.
    for (const SceneObject* group : {bottom, left, right})
        for (const auto& button : group->Children()) button->SetActive(button->name == "ButtonReturn");
    update(*bottom, *left, *right);
}

void UIMainGroupController::SwitchGroups(bool toEvent) {
    for (const char* group : ownGroups) CommonUtils::SetVisible(GetItem(group), !toEvent);
    for (const char* group : eventGroups) CommonUtils::SetVisible(GetItem(group), toEvent);
}

void UIMainGroupController::ShowOwnGroups() {
    SwitchGroups(false);
    sCurCurrencyType_ = sDefaultCurrencyType;
    UpdateActivity();
    TryAnimShow();
}

void UIMainGroupController::Back2NormalRoom() {
    const auto leave = [this] {
        ActivitySubSystem::Instance().ExitActivityRoom();
        // The way back leads to the current unlocked room, not to the one from which the player
        // entered the event's.
        ComeInto(RoomManager::Instance().GetCurrentUnlockedRoomId(),
                 Bound(this, &UIMainGroupController::ShowOwnGroups), {});
    };
    UITransitionController::Show(Bound(this, leave), eventCurtain_);
}

// The room stands behind the curtain before that opens, and nobody taps before he can see it. Where the room
// can't be shown, all stays as it is.
void UIMainGroupController::ComeInto(int room, Callback<> dress, Callback<> entered) {
    UIDecorationMainController::showAllBubbles(false);
    RoomManager::Instance().PrepareRoom(room, [room, dress, entered] {
        // The hold is shared because the arrive callback outlives this block and may be copied;
        // touches stay blocked until it calls Release.
        const auto quiet = std::make_shared<TouchMaskHold>(TouchMaskHold::Take());
        const Room* current = RoomManager::Instance().CurrentInRoom();
        // If another room is current after the preparation, dress and entered are both skipped,
        // but the bubbles return and the touches are released all the same.
        const bool isThere = current && current->Id() == room;
        if (isThere) dress();
        Velmora::AudioManager::Instance().PlayMusic(RoomManager::Instance().CurrentRoomMusic(), true);
        const auto arrive = [isThere, entered, quiet] {
            UIDecorationMainController::UpdateBubbles();
            RefreshUI();
            if (isThere) {
                entered();
                auto& home = StateInHome::Instance();
                RoutineManager::Instance().StartRoutine(home.PopUpFurnitureShop());
            }
            quiet->Release();
        };
        // An open curtain gets arrive to run with its closing. Without one arrive runs at once, or
        // the touch mask would stay.
        if (auto* curtain = UITransitionController::CurInstance()) return curtain->TryClose(arrive);
        arrive();
    });
}

// ---- The upper layer of a room ----

// The way back is there as long as the player is inside.
void UIMainGroupController::ShowExit2Room() {
    const Room* room = RoomManager::Instance().CurrentInRoom();
    const bool show = room && room->CurHostLayer() > 0;
    const bool hasWork = room && room->HasUnlockedNodesAtLayer(0);
    const bool isInCorner = ActivitySubSystem::Instance().UseLeftCornerExitHome();
    // In the corner layout two buttons share the role: on layer 1 ButtonResetLayer replaces
    // ButtonReturn, and on layer 0 it is the other way round.
    if (isInCorner) CommonUtils::SetVisible(GetItem("Root/BottomActivityRoom/ButtonReturn"), !show);
    const std::string exit = isInCorner ? "Root/BottomActivityRoom/ButtonResetLayer" : "Root/EnterGroup";
    CommonUtils::SetVisible(GetItem(exit), show);
    // The hint tells of unlocked nodes on layer 0, the one to which the exit leads. Its path is
    // Root/EnterGroup/PlaceBg/UIHint in the usual layout, but directly below the button in the
    // corner.
    CommonUtils::SetVisible(GetItem(exit + (isInCorner ? "/UIHint" : "/PlaceBg/UIHint")), hasWork);
}

void UIMainGroupController::ResetHomeLayer() {
    if (Room* room = RoomManager::Instance().CurrentInRoom()) room->ResetHostLayer();
}

// ---- A look at the room alone ----

void UIMainGroupController::SetPreview(bool on) {
    UIDecorationMainController::SetPreview(on);
    // The status is read back instead of relying on the argument, so the buttons leave only when
    // the preview has really begun.
    if (UIDecorationMainController::Status() == UIDecorationMainController::DecoStatus::Preview) {
        PlayOutAnims();
        MoveReturnButton(true);
        return CurrencyUtils::Show(TopCurrencyType::None, true, false, false);
    }
    // This also sends the return button below the screen again and restores the currencies.
    TryAnimShow();
    UIDecorationMainController::CancelSelect();
}
