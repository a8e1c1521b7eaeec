/*
 * Sets up one small entry of the room list from its table row and switches it between its chosen
 * and unchosen looks. The state is worked out once, in the constructor, and decides what the entry
 * shows; unlocking the room later doesn't change an entry that already exists. Afterwards only
 * Select alters the entry, and the constructor calls it last so that each one starts unchosen.
 */
#include "deco/roomlist/UIRoomContentSmall.h"

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

static UIRoomContentSmall::State StateOf(int room) {
    // Asked first, so a room to be continued counts as ComingSoon even if it is unlocked.
    if (HomeDataConfigManager::Instance().IsToBeContinuedRoom(room))
        return UIRoomContentSmall::State::ComingSoon;
    return RoomManager::Instance().IsRoomUnlocked(room) ? UIRoomContentSmall::State::Unlock
                                                        : UIRoomContentSmall::State::Locked;
}

UIRoomContentSmall::UIRoomContentSmall(SceneObject& object, const RoomDataJson& room, bool isNew,
                                       Callback<> clickHandler)
    : UISceneObjectWrapper(&object), roomData_(room), roomState_(StateOf(room.roomID)) {
    SetName("Room " + std::to_string(room.roomID));
    BindButton(std::move(clickHandler));
    // Both looks are filled here, so that Select only has to swap them.
    for (const std::string look : {"Chose", "DisChose"}) {
        UIUtils::SetAtlasImage(GetItem<Image>(look + "/Mask/Image"), "UIRoomIconAtlas", room.icon);
        CommonUtils::SetVisible(GetItem(look + "/TextNew"), isNew);
    }
    if (auto* name = GetItem<LocalizeRichText>("UIName/Text"))
        name->SetText(LocalizationManager::Instance().GetLocalizedString(room.iconName));
    CommonUtils::SetVisible(GetItem("UIName"), roomState_ == State::Unlock);
    CommonUtils::SetVisible(GetItem("UILock"), roomState_ != State::Unlock);
    // Within UILock a locked room has the picture, and one that is coming soon has the text.
    CommonUtils::SetVisible(GetItem("UILock/Image"), roomState_ == State::Locked);
    CommonUtils::SetVisible(GetItem("UILock/Text"), roomState_ == State::ComingSoon);
    Select(false);
}

void UIRoomContentSmall::Select(bool selected) {
    CommonUtils::SetVisible(GetItem("Chose"), selected);
    CommonUtils::SetVisible(GetItem("DisChose"), !selected);
    if (auto* animator = GetItem<Animator>()) animator->Play(selected ? "Pressed" : "Normal");
}
