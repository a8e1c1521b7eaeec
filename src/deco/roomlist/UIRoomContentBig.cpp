/*
 * Fills one large card from a list entry and keeps its download display up to date. SetData sets
 * what depends on the room and its state, including the number that the button and
 * UpdateDownloadState use later. UpdateDownloadState can then be called again and again. One card
 * holds many rooms in turn, so SetData has to set or clear whatever the last room left.
 */
#include "deco/roomlist/UIRoomContentBig.h"

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/draw/Figure.h"
#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/StringUtils.h"

// The number is read at the tap, not here, so one handler serves whichever room the card holds by
// then.
UIRoomContentBig::UIRoomContentBig(SceneObject* object, Callback<int> goToRoom, Callback<> goBack)
    : UISceneObjectWrapper(object) {
    BindButton("Content/ButtonGo", [this, goToRoom] { goToRoom(room_); });
    BindButton("Content/ButtonReturn", std::move(goBack));
}

void UIRoomContentBig::SetData(const UIRoomContentSmall& room) {
    const RoomDataJson& data = room.RoomData();
    const bool isOpen = room.RoomState() == UIRoomContentSmall::State::Unlock;
    const bool isLocked = room.RoomState() == UIRoomContentSmall::State::Locked;
    const Room* current = RoomManager::Instance().CurrentInRoom();
    const bool isHere = current && current->Id() == data.roomID;
    // Has to be set before UpdateDownloadState below, which asks for the progress of room_.
    room_ = data.roomID;

    const auto [atlas, picture] = MainDataConfigManager::GetImageData(data.pic);
    for (const char* image : {"Content/Room", "Content/RoomRock"})
        UIUtils::SetAtlasImage(GetItem<Image>(image), atlas, picture);
    Write("Content/UIInformation/TextTitle", data.picDescTitle);
    Write("Content/UIInformation/Text", data.picDesc);

    CommonUtils::SetVisible(GetItem("Content/RoomRock"), !isOpen);
    // An open room shows one of three things: ButtonReturn when the player is in it, the slider
    // while it loads, or ButtonGo. A locked one shows ButtonLocked, and one that is coming soon
    // shows none of these.
    CommonUtils::SetVisible(GetItem("Content/ButtonReturn"), isOpen && isHere);
    CommonUtils::SetVisible(GetItem("Content/ButtonLocked"), isLocked);
    const bool isComing =
        isOpen && !isHere && ResourceUpdateSubSystem::Instance().IsRoomInDownloading(data.roomID);
    CommonUtils::SetVisible(GetItem("Content/SliderLoad"), isComing);
    CommonUtils::SetVisible(GetItem("Content/ButtonGo"), isOpen && !isHere && !isComing);
    UpdateDownloadState();
    // An open room gives white light, a locked one a fixed shade, and only a room that is coming
    // soon takes peopleColor from its row.
    const std::string light = isOpen ? "FFFFFF" : isLocked ? "707E84" : data.peopleColor;
    ShowPerson("Content/PersonGroup/Person1", data.people1, data.people1Emotion, light);
    ShowPerson("Content/PersonGroup/Person2", data.people2, data.people2Emotion, light);
    const auto& newRooms = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.NewRoomList;
    CommonUtils::SetVisible(GetItem("Content/TextNew"), newRooms.Contains(data.roomID));
}

// Whoever belongs to a room that is still closed stands in its shade.
void UIRoomContentBig::ShowPerson(std::string_view place, int person, const std::string& pose,
                                  const std::string& light) const {
    SceneObject* root = GetItem(place);
    if (!root) return;
    // The figure of the room shown before is removed first. A number below 1 means nobody, and the
    // empty place is hidden.
    root->DestroyChildren();
    root->SetActive(person >= 1);
    Figure* figure = person >= 1 ? CommonUtils::CreateSpineNpcAt(*root, person, pose, false) : nullptr;
    if (figure) figure->SetColour(StringUtils::StringToColor(light));
}

void UIRoomContentBig::Write(std::string_view label, const std::string& key) const {
    if (auto* words = GetItem<LocalizeRichText>(label))
        words->SetText(LocalizationManager::Instance().GetLocalizedString(key));
}

void UIRoomContentBig::UpdateDownloadState() {
    auto* slider = GetItem<Slider>("Content/SliderLoad");
    // Without this stop a card whose slider is hidden, such as that of a locked room, would get
    // ButtonGo from the lines below.
    if (!slider || !slider->Owner().IsActive()) return;
    auto& downloads = ResourceUpdateSubSystem::Instance();
    const bool isComing = downloads.IsRoomInDownloading(room_);
    CommonUtils::SetVisible(GetItem("Content/SliderLoad"), isComing);
    CommonUtils::SetVisible(GetItem("Content/ButtonGo"), !isComing);
    slider->Set(downloads.GetRoomDownloadProgress(room_));
    if (auto* words = GetItem<LocalizeRichText>("Content/SliderLoad/ProgressText"))
        words->SetText(LocalizationManager::Instance().GetLocalizedString("&key.UI_Download_Txt1") +
                       downloads.GetRoomDownloadProgressString(room_));
}
