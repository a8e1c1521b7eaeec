/*
 * Lays a picture of the room over the room itself, and when the player puts it away, tells the
 * story system which scene comes next. Opening picks the sprite and plays the appearance; only
 * then is the skip button shown, and its being active is what lets OnClose act.
 */
#include "deco/story/UIBlueprintController.h"

#include "assets/ResourcesManager.h"
#include "core/audio/AudioManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/time/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "home/rooms/RoomManager.h"
#include "network/MirelBI.h"

REGISTER_WINDOW(UIBlueprintController);

static constexpr float ImageFullHeight = 1022;  // Of a room's picture.

void UIBlueprintController::PrivateAwake() {
    m_Ani_ = GetItem<Animator>("BluePrint");
    m_SkipBtn_ = GetItem("SkipButton");
    Owner().GetOrAdd<Button>().tapped.Add(Bound(this, &UIBlueprintController::OnClose));
}

void UIBlueprintController::OnOpenWindow(const Args&) {
    GetItem<Image>("BluePrint/BG")->SetSprite(GetBlueprint());
    room_ = RoomManager::Instance().CurrentInOrMaxUnLockedRoom();
    CoverRoom();
    if (room_ && room_->Id() == 1)
        MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_GUIDE_ROOM1_BLUEPRINT_OPEN);
    Start(Appear());
    PlaySound("sfx_blueprint_open");
}

// The blueprint lies just where the room is, whatever shape the window gets.
void UIBlueprintController::CoverRoom() {
    // A window 2044 high over a room with ratio 2 gives 2044 / 2 / 1022 = 1, the picture's own
    // size. LateFrame repeats this, so a resized window stays covered.
    if (room_)
        m_Ani_->Owner().SetScale(Owner().Rectangle()->Size().y / room_->GetVerticalRatio() / ImageFullHeight);
}

const Sprite* UIBlueprintController::GetBlueprint() {
    auto& rooms = RoomManager::Instance();
    // Reset as it is read, so a chosen room counts for one opening. 0 means the player's own.
    const int chosen = std::exchange(sRoomID_, 0);
    const Room* room = chosen >= 1 ? rooms.GetRoom(chosen) : rooms.CurrentInOrMaxUnLockedRoom();
    return room ? ResourcesManager::Instance().GetSpriteVariant(room->Data().UIAtlasName(), "Blueprint")
                : nullptr;
}

Routine UIBlueprintController::Appear() {
    m_Ani_->Play("BluePrintAppear");
    co_await Seconds(m_Ani_->Length());
    m_SkipBtn_->SetActive(true);
}

void UIBlueprintController::OnClose() {
    // Refuses taps during the appearance and a second tap during the disappearance.
    if (!m_SkipBtn_->IsActive()) return;
    m_SkipBtn_->SetActive(false);
    PlaySound("sfx_blueprint_close");
    Start(Disappear());
}

Routine UIBlueprintController::Disappear() {
    m_Ani_->Play("BluePrintDisAppear");
    co_await Seconds(m_Ani_->Length());
    // The id is copied, so the callback needs nothing from the window. The trigger also lets the
    // scene before the blueprint count as told.
    CloseWindowWithinUIMgr(true, [next = NextStoryID] {
        StorySubSystem::Instance().TriggerStory(StoryTriggerType::CloseBluePrintUI, next);
    });
}

bool UIBlueprintController::OnBack() {
    OnClose();
    return true;
}
