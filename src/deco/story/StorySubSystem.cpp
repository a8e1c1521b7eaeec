/*
 * Plays one scene at a time and leads the player on from it. InitStoryTrigger sorts the scenes
 * that aren't yet told into lists by trigger type, and TriggerStory searches one list and begins
 * the first scene whose condition holds. The story window later gives the last line to StoryEnd,
 * and LeadOn acts on its finish action. The scene moves from telling_ to heard_ on the way, and
 * NoteTold writes it to the save: at once for plain endings, or when the matching close trigger
 * arrives for those in the epilogues table.
 */
#include "deco/story/StorySubSystem.h"

#include <algorithm>
#include <utility>

#include "core/events/EventDispatcher.h"
#include "core/timers/TimeScheduler.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StoryDataConfigManager.h"
#include "deco/story/UIBlueprintController.h"
#include "deco/story/UIStoryController.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/DebugUtil.h"

namespace {

// The first scenes are steps of the player's first days.
struct FirstScene {
    int id;
    BiEventRovanti::GameEventType begin, end;
};
constexpr FirstScene firstScenes[] = {{1010101, BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010101_START,
                                       BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010101_END},
                                      {1010201, BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010201_START,
                                       BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010201_END},
                                      {1010301, BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010301_START,
                                       BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010301_END},
                                      {1010401, BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010401_START,
                                       BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010401_END},
                                      {1010501, BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010501_START,
                                       BiEventRovanti::GAME_EVENT_GUIDE_STORY_1010501_END},
                                      {1011801, BiEventRovanti::GAME_EVENT_GUIDE_STORY_1011801_START,
                                       BiEventRovanti::GAME_EVENT_GUIDE_STORY_1011801_END},
                                      {1011901, BiEventRovanti::GAME_EVENT_GUIDE_STORY_1011901_START,
                                       BiEventRovanti::GAME_EVENT_GUIDE_STORY_1011901_END},
                                      {1012101, BiEventRovanti::GAME_EVENT_GUIDE_STORY_1012101_START,
                                       BiEventRovanti::GAME_EVENT_GUIDE_STORY_1012101_END}};

// What belongs to a scene and comes after its last line, and what is told when the player has seen it.
struct Epilogue {
    StoryFinishActionType begin;
    StoryTriggerType end;
};
// A scene that ends with one of the first values stays in heard_ until TriggerStory is called with
// the second. One that ends with PopUpBluePrint, for instance, is saved only on CloseBluePrintUI,
// while one that ends with UnlockNewRoom isn't listed here and is saved as soon as it ends.
constexpr Epilogue epilogues[] = {
    {StoryFinishActionType::PopUpNameUI, StoryTriggerType::CloseNameUI},
    {StoryFinishActionType::PopUpBluePrint, StoryTriggerType::CloseBluePrintUI},
    {StoryFinishActionType::CompareOldNNew, StoryTriggerType::CloseCompareNewNOld}};

// The member pointer picks which of the two events is sent, so begin and end share one search. An
// id that isn't in the table sends nothing.
void TellFirstScene(int id, BiEventRovanti::GameEventType FirstScene::*what) {
    for (const FirstScene& scene : firstScenes)
        if (scene.id == id) MirelBI::SendFunnelGameEvent(scene.*what);
}

// Gives a reference, so that whatever is added through it lands in the stored record itself.
StorageStory& Told() { return StorageManager::Instance().GetStorage<StorageMain>()->StoryData; }

void AddOnce(StorageList<int>& list, int number) {
    if (!list.Contains(number)) list.Add(number);
}

}  // namespace

// ---- Which scene ----

void StorySubSystem::InitStoryTrigger() {
    // The lists are rebuilt from nothing, so a second call doesn't queue a scene twice.
    m_StoryTriggers_.clear();
    const StorageStory& told = Told();
    for (const StoryDataConfig& line : StoryDataConfigManager::Instance().GetAllStoryData()) {
        if (line.triggerType == StoryTriggerType::None) continue;
        if (told.FinishedStoryTrigger.Contains(line.id)) continue;
        // Groups count from 1; a scene with group 0 is held back only by its own id. Once group 3
        // is saved as told, no scene of group 3 is queued here.
        if (line.storyGroup >= 1 && told.FinishedStoryGroup.Contains(line.storyGroup)) continue;
        // Table order is kept, and TriggerStory takes the first match, so of two scenes that are
        // due the earlier row wins.
        m_StoryTriggers_[line.triggerType].push_back(line);
    }
}

bool StorySubSystem::TriggerStory(StoryTriggerType type, int parameter) {
    // This comes before the search for two reasons. The scene just told leaves its list and can't
    // be found again, and IsGreetingDue reads the saved ids: when the name window closes, the
    // scene that opened it is saved here, and the greeting can begin in this same call.
    if (std::ranges::count(epilogues, type, &Epilogue::end)) NoteTold();
    const auto& waiting = m_StoryTriggers_[type];
    const auto found = std::ranges::find_if(
        waiting, [&](const StoryDataConfig& scene) { return IsStoryTriggered(scene, parameter); });
    // While another scene is showing nothing begins, but the one found keeps its place in the list
    // for a later trigger.
    if (found == waiting.end() || IsShowing()) return false;
    // A copy, because the list it comes from can be rebuilt or shortened while the scene is told.
    const StoryDataConfig scene = *found;
    Begin(scene);
    // Set after Begin, which empties it. The end handler is dropped too, so that one left from an
    // earlier scene can't run after this one; a caller hands in his own once this has returned
    // true.
    telling_ = scene;
    m_StoryEndHandler_ = {};
    return true;
}

// A player who gives his name in the settings, before anybody has asked, isn't greeted by a stranger.
bool StorySubSystem::IsGreetingDue() const {
    const auto greetings = m_StoryTriggers_.find(StoryTriggerType::CloseNameUI);
    // With no greeting waiting, the answer is no without a walk through the table.
    if (greetings == m_StoryTriggers_.end() || greetings->second.empty()) return false;
    const auto& scenes = StoryDataConfigManager::Instance();
    // Scenes are saved by the id of their first line, but the finish action stands in the last, so
    // each told scene is followed to its end to see whether it asked for the name.
    return std::ranges::any_of(scenes.GetAllStoryData(), [&](const StoryDataConfig& line) {
        return Told().FinishedStoryTrigger.Contains(line.id) &&
               scenes.GetLastOf(line).finishActionType == StoryFinishActionType::PopUpNameUI;
    });
}

void StorySubSystem::NoteTold() {
    // Emptied as it is read, so a second call does nothing. A scene that was begun without filling
    // telling_ leaves this empty as well, and isn't saved.
    const auto scene = std::exchange(heard_, {});
    if (!scene) return;
    std::erase_if(m_StoryTriggers_[scene->triggerType],
                  [&](const StoryDataConfig& other) { return other.id == scene->id; });
    AddOnce(Told().FinishedStoryTrigger, scene->id);
    if (scene->storyGroup >= 1) AddOnce(Told().FinishedStoryGroup, scene->storyGroup);
}

// Whether everything stands there that the scene is about.
static bool HasPlaces(const Room& room, const StoryDataConfig& scene) {
    // An empty list of places counts as fulfilled.
    return std::ranges::all_of(scene.triggerData.RoomNodeID,
                               [&](int node) { return room.Data().IsNodeOwned(node); });
}

// Says whether a waiting scene fits this trigger. The meaning of the parameter changes with the
// type, and it is compared with the field that ReadTrigger has filled for that type.
bool StorySubSystem::IsStoryTriggered(const StoryDataConfig& scene, int parameter) const {
    switch (scene.triggerType) {
        case StoryTriggerType::DefaultOpen:
            return true;
        case StoryTriggerType::CloseNameUI:
            return IsGreetingDue();
        // The place just furnished must be one of the scene's, and all the others must be owned
        // too. For places 4 and 7, a call with 7 begins the scene if 4 is already there; a call
        // with 9 doesn't, even if both are.
        case StoryTriggerType::RoomNode: {
            const Room* room = RoomManager::Instance().CurrentInOrMaxUnLockedRoom();
            return room && std::ranges::count(scene.triggerData.RoomNodeID, parameter) &&
                   HasPlaces(*room, scene);
        }
        case StoryTriggerType::CompleteTileLevel:
            return parameter == scene.triggerData.LevelID;
        case StoryTriggerType::CloseCompareNewNOld:
        case StoryTriggerType::EnterRoom:
            return parameter == scene.triggerData.RoomResID;
        // These two name the scene itself, so the parameter is compared with its id and not with
        // trigger data.
        case StoryTriggerType::CloseBluePrintUI:
        case StoryTriggerType::Manual:
            return parameter == scene.id;
        default:
            return false;
    }
}

// Starts from the furthest room and goes back only if an EnterRoom scene still waits there. If
// that is room 5 and scenes are ready in 4 and 3, `first` falls from 5 to 4 to 3, and the player
// comes to 3.
int StorySubSystem::RoomToComeTo() {
    auto& rooms = RoomManager::Instance();
    const int furthest = rooms.GetCurrentUnlockedRoomId();
    const auto& arrivals = m_StoryTriggers_[StoryTriggerType::EnterRoom];
    if (!std::ranges::count(arrivals, furthest, &StoryDataConfig::storyRoom)) return furthest;
    int first = furthest;
    for (const auto type : {StoryTriggerType::RoomNode, StoryTriggerType::CloseCompareNewNOld})
        for (const StoryDataConfig& scene : m_StoryTriggers_[type]) {
            // Only rooms before the best one so far are of interest, which makes the result the
            // lowest, whatever the order of the lists. Scenes with room 0 belong to none.
            if (scene.storyRoom < 1 || scene.storyRoom >= first || !rooms.IsRoomUnlocked(scene.storyRoom))
                continue;
            const Room* room = rooms.GetRoom(scene.storyRoom);
            // For CloseCompareNewNOld the list of places is empty, so there only the finished main
            // nodes decide.
            if (room && room->IsAllMainNodesFinished() && HasPlaces(*room, scene)) first = scene.storyRoom;
        }
    return first;
}

// ---- From its beginning to its end ----

// A scene that can't be shown ends as if the player had skipped it: what follows may matter to him.
void StorySubSystem::Begin(const StoryDataConfig& scene) {
    DebugUtil::Log("Begin trigger story {0}", scene.id);
    // Kept apart from telling_, because StoryEnd and the guide need the id of the first line,
    // while StoryEnd is given only the last one.
    m_TriggerStory_ = scene.id;
    telling_.reset();
    // The end waits for the next frame because TriggerStory sets telling_ and clears the handler
    // only after Begin returns. Ended at once, the scene wouldn't be saved, and the caller would
    // have had no chance to set his handler.
    if (!UIStoryController::StartStory(scene))
        unshown_ =
            TimeScheduler::NextFrame([this, last = StoryDataConfigManager::Instance().GetLastOf(scene)] {
                // Cleared first, so that IsShowing no longer counts this scene when StoryEnd leads
                // on to another.
                unshown_ = {};
                StoryEnd(last);
            });
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_STORY, std::to_string(scene.id));
    TellFirstScene(scene.id, &FirstScene::begin);
}

bool StorySubSystem::IsShowing() const {
    // The first part covers the frame in which a scene that couldn't be shown still waits for its
    // end.
    return unshown_.IsRunning() || UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIStory);
}

void StorySubSystem::SetEndHandler(Callback<> handler) {
    // An empty handler leaves the present one in place.
    if (handler) m_StoryEndHandler_ = std::move(handler);
}

void StorySubSystem::StoryEnd(const StoryDataConfig& last) {
    DebugUtil::Log("story {0} end", last.id);
    TellFirstScene(m_TriggerStory_, &FirstScene::end);
    // The order matters: the scene becomes heard_, is saved unless an epilogue follows, and only
    // then does LeadOn run. A guide or handler that triggers the next scene thus finds this one
    // already told.
    heard_ = std::exchange(telling_, {});
    if (!std::ranges::count(epilogues, last.finishActionType, &Epilogue::begin)) NoteTold();
    LeadOn(last);
}

void StorySubSystem::LeadOn(const StoryDataConfig& last) {
    auto& windows = UIManager::Instance();
    switch (last.finishActionType) {
        case StoryFinishActionType::None:
            // The guide comes first. If it takes over, the end handler isn't called.
            if (GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Story, {m_TriggerStory_})) return;
            // Taken out before it is called, so it runs once, and a handler set during the call
            // isn't lost.
            return std::exchange(m_StoryEndHandler_, {})();
        case StoryFinishActionType::PopUpNameUI:
            windows.OpenWindow(UINameConst::UINameEdit);
            return;
        case StoryFinishActionType::PopUpBluePrint:
            // The id is read only when the blueprint closes, so it is early enough to set it after
            // opening.
            if (auto* blueprint = windows.OpenWindow<UIBlueprintController>(UINameConst::UIBluePrint))
                blueprint->NextStoryID = last.finishActionParam.next_story;
            return;
        case StoryFinishActionType::CompareOldNNew:
            EventDispatcher::Instance().DispatchEvent("REVIEW_CUR_ROOM_DECOR");
            return;
        case StoryFinishActionType::UnlockNewRoom: {
            const int room = RoomManager::Instance().CurrentInOrMaxUnlockedRoomId();
            const auto& tables = HomeDataConfigManager::Instance();
            const int next = tables.GetNextRoomID(room);  // Behind the last one stands what is still to come.
            // -1 means that no room follows; the list then opens at the last entry of the room
            // table, which therefore mustn't be empty.
            windows.OpenWindow(UINameConst::UIChoseRoom,
                               Args{next == -1 ? tables.GetAllRoomData().back()->roomID : next});
            return;
        }
        case StoryFinishActionType::OpenActivityWindow:
            if (last.finishActionParam.window_name.empty())
                return DebugUtil::LogError("story {0} open null activity window", last.id);
            windows.OpenActivityWindow(last.finishActionParam.window_name);
            return;
    }
    // Each case above returns, so only a number from the table without a case gets here, such as
    // 6, where the known ones run from 0 to 5.
    DebugUtil::LogError("Unhandled story end cond {0}", int(last.finishActionType));
}
