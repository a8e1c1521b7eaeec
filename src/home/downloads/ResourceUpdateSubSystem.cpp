/*
 * Compares the server's version lists with what is on the device and downloads the difference.
 * UpdatesOf finds the changed files, and OptimizeUpdateFiles drops those already here. From there
 * three roads part: the basic files have one task of their own, the waiting rooms are fetched
 * strictly one by one from the front of rooms_, and single requests run side by side in
 * runningTasks_. The basic check must come before the basic download, and CheckAllRoomRes before
 * DownloadRoomRes, because each first step builds the list that the second one fetches.
 */
#include "home/downloads/ResourceUpdateSubSystem.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "assets/DownloadManager.h"
#include "assets/DownloadTask.h"
#include "assets/ResourcesManager.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetConfigController.h"
#include "assets/formats/AtlasConfigController.h"
#include "assets/formats/BundleKey.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "home/downloads/UIDownLoadFinishController.h"
#include "home/rooms/RoomEvents.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "home/view/RoomGraphic.h"
#include "network/DeviceHelper.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

using Files = OrderedMap<std::string>;

// The unlock_Type of rooms that are never put on the download list.
constexpr int comingSoon = -1;
// Rooms that are further away than this aren't fetched yet.
constexpr int roomsAhead = 2;

const VersionInfo* Remote() { return VersionManager::Instance().GetRemoteVersion(); }

// What of a group has to be fetched, or of one of its bundles. Not each group has bundles, and not each room
// has all of its kinds.
Files UpdatesOf(GroupEnum group, const std::string& bundleKey = {}) {
    const std::string& name = AssetBundleEnum::GroupNames.at(group);
    const VersionItemInfo* remote = Remote() ? Remote()->GetVersionItemInfo(name) : nullptr;
    // Without a remote version, or without the group in it, nothing counts as changed, and the
    // game goes on with what it has. An empty key asks for the whole group.
    if (!remote || (!bundleKey.empty() && !remote->Find(bundleKey))) return {};
    return VersionManager::Instance().GetUpdateFilesDict(name, bundleKey);
}

Files UpdatesOfLocalAtlases() {
    Files files;
    for (const auto& [name, md5] : UpdatesOf(GroupEnum::LocalSpriteAtlas))
        if (ResourcesManager::Instance().IsForThisDevice(name)) files[name] = md5;
    return files;
}

}  // namespace

ResourceUpdateSubSystem::ResourceUpdateSubSystem() = default;
ResourceUpdateSubSystem::~ResourceUpdateSubSystem() = default;

void ResourceUpdateSubSystem::Update(float) {
    // A finished task stays in the list until this runs, which is why Check4RoomRes asks for
    // Finished() as well.
    std::erase_if(runningTasks_, [](const auto& task) { return task->Finished(); });
}

DownloadTask& ResourceUpdateSubSystem::Run(std::unique_ptr<DownloadTask> task) {
    // The reference is to the task itself, not to its place in the vector, so it stays good when
    // the list grows, until Update drops the finished task.
    return *runningTasks_.emplace_back(std::move(task));
}

// Leaves out what is here already: the game may have ended between the last byte and the record.
Files ResourceUpdateSubSystem::OptimizeUpdateFiles(const Files& files) {
    // Of the files a, b and c with b already here, a and c are returned, and b is recorded as up
    // to date so that it isn't asked for again.
    Files missing = DownloadManager::Instance().FiterUpdateFiles(files);
    std::vector<std::string> here;
    for (const auto& [name, md5] : files)
        if (!missing.contains(name)) here.push_back(name);
    if (!here.empty()) VersionManager::Instance().RefreshRemoteToLocal(here);
    return missing;
}

// ---- What must be here before the game can go on ----

bool ResourceUpdateSubSystem::IsBasicResourceNeedUpdate() {
    Files files = UpdatesOfLocalAtlases();
    for (const GroupEnum group : {GroupEnum::HomeUI, GroupEnum::Config, GroupEnum::RoomResBasic})
        CommonUtils::Merge(files, UpdatesOf(group));
    // Kept for DownLoadBasicUpdateFiles, which fetches exactly this list. Dropping the old task
    // sets the progress back to 0.
    basicUpdateFiles_ = OptimizeUpdateFiles(files);
    basic_.reset();
    return !basicUpdateFiles_.empty();
}

void ResourceUpdateSubSystem::DownLoadBasicUpdateFiles(Callback<> succeeded, Callback<> failed) {
    const auto finished = [succeeded, failed](bool success) {
        if (success)
            succeeded();
        else
            failed();
    };
    // The member keeps the task alive while it runs and lets the progress be read; a second call
    // replaces the first task.
    basic_ = std::make_unique<DownloadTask>(basicUpdateFiles_, finished);
    basic_->Start();
}

float ResourceUpdateSubSystem::BasicDownloadProgress() const { return basic_ ? basic_->Progress() : 0; }

// ---- One room ----

Files ResourceUpdateSubSystem::GetNeededUpdateFiles4RoomRes(int resId) {
    AtlasConfigController::AddRoom(resId);
    const std::string id = std::to_string(resId);
    const auto& resources = ResourcesManager::Instance();
    // For resource 12 these are the folders ending in Room12, the atlases "12", "Icon12" and
    // "UI12", and the texts in Locale/12. A kind that the server doesn't list for this room adds
    // nothing.
    const std::pair<GroupEnum, std::string> bundles[] = {
        {GroupEnum::HomeRoom, BundleKey::OfFolder("RoomRes/Prefabs/Room/Room" + id)},
        {GroupEnum::HomeData, BundleKey::OfFolder("RoomRes/Configs/Room/Room" + id)},
        {GroupEnum::RemoteSpriteAtlas, resources.GetNormalSpriteAtlasPath(id)},
        {GroupEnum::RemoteSpriteAtlas, resources.GetNormalSpriteAtlasPath("Icon" + id)},
        {GroupEnum::RemoteSpriteAtlas, resources.GetNormalSpriteAtlasPath("UI" + id)},
        {GroupEnum::RoomMaterial, BundleKey::OfFolder("RoomRes/Materials/Room" + id)},
        {GroupEnum::RoomLocale, BundleKey::OfFolder("RoomRes/Locale/" + id)},
    };
    Files files;
    for (const auto& [group, bundle] : bundles) CommonUtils::Merge(files, UpdatesOf(group, bundle));
    return OptimizeUpdateFiles(files);
}

// No value means that the room has no resource; an empty list means that nothing is left to fetch.
// Callers must keep the two apart: IsNewest4Room is false for the first and true for the second.
std::optional<Files> ResourceUpdateSubSystem::GetNeededUpdateFiles4Room(int roomId) const {
    const int resId = RoomManager::Instance().GetRoomResID(roomId);
    if (resId != 0) return GetNeededUpdateFiles4RoomRes(resId);
    DebugUtil::LogError("Can't find room {0}'s res", roomId);
    return {};
}

bool ResourceUpdateSubSystem::IsResReady4Room(int roomId) {
    const int resId = RoomManager::Instance().GetRoomResID(roomId);
    return resId != 0 && RoomGraphic::IsHere(resId) && HomeDataConfigManager::HasRawRoomData(resId);
}

bool ResourceUpdateSubSystem::IsNewest4Room(int roomId) const {
    const auto files = GetNeededUpdateFiles4Room(roomId);
    return files && files->empty();
}

void ResourceUpdateSubSystem::Check4RoomRes(int resId, Callback<bool> finished) {
    // A resource that is already on its way isn't fetched twice: the running task only gets the
    // new callback, which replaces the former one. The callback is wrapped before that, so the
    // room event is sent on either road.
    const auto running = std::ranges::find_if(
        runningTasks_, [&](const auto& task) { return task->RoomResID() == resId && !task->Finished(); });
    finished = WhenArrived(resId, std::move(finished));
    if (running != runningTasks_.end()) return (*running)->RefreshCB(std::move(finished));
    Run(std::make_unique<DownloadTask>(GetNeededUpdateFiles4RoomRes(resId), std::move(finished), resId))
        .Start();
}

// Those who show the room hear of it as well.
Callback<bool> ResourceUpdateSubSystem::WhenArrived(int resId, Callback<bool> finished) {
    // The request knows only the resource, but listeners want the room, so it is looked up when
    // the reply comes. If rooms share a resource, the first one is announced. The event goes out
    // before the caller hears of the result.
    return [resId, finished = std::move(finished)](bool success) {
        const auto rooms = HomeDataConfigManager::Instance().GetAllRoomData();
        const auto room = std::ranges::find(rooms, resId, &RoomDataJson::prefabPath_ID);
        if (success && room != rooms.end())
            EventDispatcher::Instance().DispatchEvent(RoomResDownloadFinishEvent((*room)->roomID));
        finished(success);
    };
}

float ResourceUpdateSubSystem::GetRoomResProgress(int resId) const {
    const auto task = std::ranges::find(runningTasks_, resId, &DownloadTask::RoomResID);
    // Falls back to 0 once the finished task has been dropped, so the end shows in the callback
    // and not here.
    return task == runningTasks_.end() ? 0 : (*task)->Progress();
}

// ---- All rooms ----

int ResourceUpdateSubSystem::DownloadingRoom::Downloaded() const {
    return task ? task->DownloadedCount() : 0;
}

void ResourceUpdateSubSystem::CheckAllRoomRes(int firstRoom) {
    // Building the list anew would destroy the task that is running.
    if (isDownloadingRoom_) return;
    rooms_.clear();
    const int furthest = RoomManager::Instance().GetCurrentUnlockedRoomId();
    for (const RoomDataJson* room : HomeDataConfigManager::Instance().GetAllRoomData()) {
        const int id = room->roomID;
        // With room 5 as the furthest open one, rooms up to 7 are listed; room 8 only if it is the
        // one asked for.
        const bool isFar = id != firstRoom && id > furthest + roomsAhead;
        if (room->unlock_Type == comingSoon || isFar || FindRoom(id)) continue;
        const auto files = GetNeededUpdateFiles4Room(id);
        if (!files || files->empty()) continue;
        rooms_.insert(id == firstRoom ? rooms_.begin() : rooms_.end(), DownloadingRoom{id, *files, nullptr});
    }
}

void ResourceUpdateSubSystem::DownloadRoomRes() {
    if (rooms_.empty() || isDownloadingRoom_) return;
    // After a pause, too, counting starts at 0, so rooms completed earlier drop out of both sides
    // of the progress.
    downloadedRoomResCount_ = 0;
    isDownloadingRoom_ = true;
    DownloadFirstRoom();
}

// Some of its files may have come since it was put on the list.
void ResourceUpdateSubSystem::DownloadFirstRoom() {
    DownloadingRoom& room = rooms_.front();
    // If the room's resource can't be found any more, the earlier list stays.
    if (const auto files = GetNeededUpdateFiles4Room(room.room_id)) room.downloadRes = *files;
    room.task = std::make_unique<DownloadTask>(room.downloadRes, Bound(this, [this](bool success) {
                                                   if (success) return OnRoomDownloadFinished();
                                                   // The room keeps its place at the front, so the next
                                                   // DownloadRoomRes begins with it.
                                                   isDownloadingRoom_ = false;  // Until it is asked to go on.
                                               }));
    room.task->Start();
}

void ResourceUpdateSubSystem::OnRoomDownloadFinished() {
    // Moved out so that the task outlives the erase and its count can still be read below.
    const DownloadingRoom room = std::move(rooms_.front());
    rooms_.erase(rooms_.begin());
    downloadedRoomResCount_ += room.Downloaded();
    EventDispatcher::Instance().DispatchEvent(RoomResDownloadFinishEvent(room.room_id));
    CheckFinishRoom(room.room_id);
    // Changed only after the listeners have been told: if one of them calls CheckAllRoomRes or
    // DownloadRoomRes meanwhile, the call returns at once and the list stays as it is.
    isDownloadingRoom_ = !rooms_.empty();
    if (isDownloadingRoom_) DownloadFirstRoom();
}

// The player waits for this one: it is the next that he can go to.
void ResourceUpdateSubSystem::CheckFinishRoom(int roomId) {
    if (roomId != RoomManager::Instance().GetCurrentUnlockedRoomId()) return;
    auto& windows = UIManager::Instance();
    if (windows.GetOpenedWindowByPath(UINameConst::UIDownLoading))
        windows.CloseWindow(UINameConst::UIDownLoading);
    UIDownLoadFinishController::Show(roomId);
}

bool ResourceUpdateSubSystem::CanAutoDownload() const {
    // Both must hold; a level count equal to Download_Room_Level is enough.
    return DeviceHelper::GetNetworkStatus() == DeviceHelper::NetworkStatus::Wifi &&
           InGameLevelSubSystem::Instance().GetPassedLevelCount() >=
               MainDataConfigManager::Instance().GlobalConfig().Download_Room_Level;
}

// ---- How far it is ----

const ResourceUpdateSubSystem::DownloadingRoom* ResourceUpdateSubSystem::FindRoom(int roomId) const {
    const auto room = std::ranges::find(rooms_, roomId, &DownloadingRoom::room_id);
    return room == rooms_.end() ? nullptr : &*room;
}

int ResourceUpdateSubSystem::DownloadedOfRooms() const {
    // Only the front room can have files under way; the completed ones are in the counter.
    return downloadedRoomResCount_ + (rooms_.empty() ? 0 : rooms_.front().Downloaded());
}

int ResourceUpdateSubSystem::FilesOfRooms() const {
    // The sum starts with the completed files, because their rooms have left the list; otherwise
    // the total would shrink with each finished room.
    return std::accumulate(
        rooms_.begin(), rooms_.end(), downloadedRoomResCount_,
        [](int sum, const DownloadingRoom& room) { return sum + int(room.downloadRes.size()); });
}

// With 4 files from completed rooms, 1 of 6 from the front room and 10 still waiting, this is (4 +
// 1) / (4 + 6 + 10) = 0.25, shown as "(5/20) 25%". The percentage is cut off, not rounded. An
// empty total gives 0 instead of a division by zero.
float ResourceUpdateSubSystem::GetDownloadProcess() const {
    const int files = FilesOfRooms();
    return files == 0 ? 0 : float(DownloadedOfRooms()) / float(files);
}

std::string ResourceUpdateSubSystem::GetDownloadProcessString() const {
    return fmt::format("({}/{}) {}%", DownloadedOfRooms(), FilesOfRooms(), int(GetDownloadProcess() * 100));
}

float ResourceUpdateSubSystem::GetRoomDownloadProgress(int roomId) const {
    const DownloadingRoom* room = FindRoom(roomId);
    // A room that isn't on the list counts as complete, while one that waits without a task is at
    // 0.
    if (!room) return 1;
    return room->task ? room->task->Progress() : 0;
}

std::string ResourceUpdateSubSystem::GetRoomDownloadProgressString(int roomId) const {
    const DownloadingRoom* room = FindRoom(roomId);
    return room ? fmt::format("{}/{}", room->Downloaded(), room->downloadRes.size()) : "0/0";
}

// ---- Events ----

void ResourceUpdateSubSystem::UpdateActivityRes(const std::vector<std::string>& openRes,
                                                Callback<bool> finished) {
    // Without a network the caller is told at once, and no task is made.
    if (DeviceHelper::GetNetworkStatus() == DeviceHelper::NetworkStatus::NoNetwork) return finished(false);
    Files files;
    for (const std::string& name : openRes)
        CommonUtils::Merge(files, UpdatesOf(GroupEnum::Activity, BundleKey::OfFolder(name)));
    DownloadTask& task = Run(std::make_unique<DownloadTask>(std::move(files), std::move(finished)));
    // Set before Start, so that it holds from the task's first step.
    task.WaitsForAll = true;
    task.Start();
}
