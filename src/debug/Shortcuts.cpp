/*
 * Brings the player's saved state to a chosen point and gets the running game to follow. Order
 * matters where records are edited: they change first, and the subsystem that goes with them is
 * initialised again afterwards. What can't be done is thrown as UsageError, for the caller to
 * report.
 */
#include "debug/Shortcuts.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/guide/GuideDataConfigManager.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/system/Program.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "scenes/SceneFsm.h"
#include "scenes/TovelingDataUtils.h"
#include "shop/IapDataConfigManager.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "util/formats/TableDate.h"

namespace Shortcuts {

// Years before 1970 and text that TableDate rejects both end at the throw below: the first falls
// out of the try block, the second passes through the empty handler.
std::int64_t ReadMoment(const std::string& text) {
    try {
        const TableDate date = TableDate::Read(text);
        if (date.year >= 1970) return date.Moment().ToUtc().Milliseconds();
    } catch (const std::invalid_argument&) {
    }
    throw UsageError("\"" + text + "\" is no date like 2027-7-1");
}

void BeginAnew() {
    EventManager::Instance().Trigger<ProfileReplacedEvent>().Data(true).Trigger();
    // A player at home is led there by the event.
    if (SceneFsm::IsInLevel()) TovelingDataUtils::Instance().BackToLogin();
}

void SetWins(int wins) {
    const auto saved = StorageManager::Instance().GetStorage<StorageM3Game>();
    saved->PlayedLevelCount = saved->MainLevelCount = std::max(wins, 0);
    saved->LastLevelRet = 1;
    auto& learned = StorageManager::Instance().GetStorage<StorageMain>()->Guide.FinishedGuideStep;
    // Steps are recorded before Init runs, and those already there are skipped, so a second call
    // adds no duplicates.
    for (const GuideStepJson& step : GuideDataConfigManager::Instance().AllGuideSteps())
        if (!learned.Contains(step.id)) learned.Add(step.id);
    GuideSubSystem::Instance().Init();
}

void FurnishRoom() {
    auto& rooms = RoomManager::Instance();
    Room* room = rooms.CurrentInRoom();
    if (!room) throw UsageError("the player is in no room");
    room->DebugFinish();
    // Read before ExitRoom, so that nothing after it relies on the room pointer.
    const int id = room->Id();
    auto& told = StorageManager::Instance().GetStorage<StorageMain>()->StoryData.FinishedStoryTrigger;
    // Marks just this room's scenes that have a trigger as told, and leaves those of other rooms
    // alone.
    for (const StoryDataConfig& scene : StoryDataConfigManager::Instance().GetAllStoryData())
        if (scene.triggerType != StoryTriggerType::None && scene.storyRoom == id && !told.Contains(scene.id))
            told.Add(scene.id);
    StorySubSystem::Instance().InitStoryTrigger();
    rooms.ExitRoom();
    rooms.PrepareRoom(id, UIDecorationMainController::UpdateBubbles);
}

const PackGroup& FindOffer(int id) {
    const PackGroup* offer = IapDataConfigManager::Instance().GetPackGroup(id);
    if (!offer) throw UsageError(fmt::format("there is no offer {}", id));
    return *offer;
}

void OpenOffer(int id) {
    auto& offers = PackGroupSubSystem::Instance();
    const PackGroup& offer = FindOffer(id);
    // An offer that is open already is not opened again, only shown.
    if (!offers.IsPackGroupIsOpening(id)) offers.OpenPackGroup(offer);
    if (!offers.OpenPackUI(offer, PackGroupSubSystem::Reason::Click))
        throw UsageError(fmt::format("offer {}: there is no store, or he has no use for it", id));
}

}  // namespace Shortcuts
