/*
 * Decides which events are open, has their files fetched, makes them, and passes the game's
 * questions on to them. ComeHome calls Init when a new decision is due; Init requests the files,
 * and its callback runs Open, which fills working_. Most questions go through First, which walks
 * working_ in the order of the schedule and stops at the first yes. Events that are finished or
 * replaced move to over_ and are not destroyed, so pointers handed out earlier stay valid.
 */
#include "activity/ActivitySubSystem.h"

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <utility>

#include "activity/ActivityDataManager.h"
#include "activity/ActivityEvents.h"
#include "activity/ActivitySchedule.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "activity/christmas/ActivityChristmas2021.h"
#include "activity/easter/ActivityEaster2022.h"
#include "activity/events/RoomActivity.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "activity/valentine/ActivityValentine2022.h"
#include "ads/AdDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Resources.h"
#include "engine/objects/SceneObject.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIInterface.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

static StorageActivity& Progress() {
    return StorageManager::Instance().GetStorage<StorageMain>()->ActivityData;
}

// Worked out afresh at each call from the clock, the progress and the wins, so two calls may
// differ.
static std::vector<ActivityControlDataJson> EventsOfToday() {
    return EventsToOpen(AdDataConfigManager::Instance().table.activitycontrol, Progress().ActivityOpenStates,
                        DateTime::Now(), InGameLevelSubSystem::Instance().GetPassedLevelCount());
}

ActivitySubSystem::ActivitySubSystem() {
    // Only the flag is reset. The events of the former progress stay in working_ until the next
    // ComeHome runs Init.
    EventManager::Instance().Subscribe<ProfileReplacedEvent>(
        Bound(this, [this](const ProfileReplacedEvent&) { m_Inited = false; }));
}

// A player who lacks the currency of an event is answered by the event, also when it is over.
void ActivitySubSystem::AnswerLacks() {
    for (const RoomEvent& event : RoomEvent::All()) {
        // The handler keeps a reference to the entry, so what All() returns must live as long as
        // the handler can be called.
        const auto offerMore = [&event](const Callback<>&) { RoomActivity::OfferMore(event.currency); };
        UIInterface::Instance().RegResLack(event.currency, Bound(this, offerMore));
    }
}

// ---- Opening ----

void ActivitySubSystem::ComeHome() {
    const auto isOn = [](const auto& event) { return DateTime::Now() < event->EndTime(); };
    // Example: decided on Monday with nothing open, home again on Tuesday. The day differs and no
    // event is running, so a schedule that now has an event leads to Init. An event in working_
    // whose end is still ahead prevents that.
    if (m_Inited &&
        (CommonUtils::IsToday(decidedAt_) || std::ranges::any_of(working_, isOn) || EventsOfToday().empty()))
        return;
    Init();
}

void ActivitySubSystem::Init() {
    m_Inited = true;
    decidedAt_ = CommonUtils::GetCurTime();
    // There is no decision_ before the first Init, so the handlers are registered once. This has
    // to stay above the next line, which sets it.
    if (!decision_) AnswerLacks();
    // Replacing the object drops the callback bound to the former one. Otherwise a late answer to
    // an earlier request would run Open a second time and add the same events twice.
    decision_ = std::make_unique<Object>();
    // Moves the events over and leaves working_ empty for Open to fill.
    std::ranges::move(std::exchange(working_, {}), std::back_inserter(over_));
    std::vector<std::string> files;
    for (const ActivityControlDataJson& row : EventsOfToday()) files.push_back("Activity/" + row.res_name);
    // With nothing to open there is no request, and m_Inited stays true: ComeHome looks again on
    // another day.
    if (files.empty()) return;
    files.push_back("ActivityConfig");
    ResourceUpdateSubSystem::Instance().UpdateActivityRes(files,
                                                          Bound(decision_.get(), [this](bool) { Open(); }));
}

// Whatever the server has said: an event whose files are here needs none. The progress may be another one by
// now, so it is asked once more.
void ActivitySubSystem::Open() {
    // Loaded before any event is made, so that an event can look up its rules as early as in its
    // Init.
    ActivityDataManager::Instance().InitConfigs();
    for (const ActivityControlDataJson& row : EventsOfToday()) {
        // The atlas lies in the event's folder and stands for all its files. An event without it
        // is skipped before Init, so its progress isn't begun or exchanged.
        if (!Resources::Exists(Activity::AtlasOf(row), ResourceKind::Atlas)) {
            DebugUtil::LogWarning("Activity {0} has no files", row.res_name);
            MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_ACTIVITY_RES_UPDATE_FAILED);
            continue;
        }
        std::unique_ptr<Activity> event = CreateActivity(ActivityType(row.activity));
        // Also the usual way out for an event that the player has finished: the schedule still
        // lists it, and Init says false.
        if (!event || !event->Init(row)) {
            DebugUtil::Log("Activity {0} Init failed!!!", row.res_name);
            continue;
        }
        DebugUtil::Log("{0} open from {1} to {2}", row.res_name, row.open_time, row.end_time);
        working_.push_back(std::move(event));
    }
    // When no event could be opened, neither the entrances nor the statistics are told.
    if (working_.empty()) return;
    EventDispatcher::Instance().DispatchEvent(ActivityOpenEvent());
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_ACTIVITY_RES_UPDATE_SUC);
}

// The number comes straight from the table, so one that is not listed here gives null, and Open
// passes over it. A new event needs its line here.
std::unique_ptr<Activity> ActivitySubSystem::CreateActivity(ActivityType type) const {
    if (type == ActivityType::SummerBeach) return std::make_unique<ActivitySummerBeach>();
    if (type == ActivityType::ThanksGiving2021) return std::make_unique<ActivityThanksGiving2021>();
    if (type == ActivityType::Valentine2022) return std::make_unique<ActivityValentine2022>();
    if (type == ActivityType::Easter2022) return std::make_unique<ActivityEaster2022>();
    if (type == ActivityType::Christmas2021) return std::make_unique<ActivityChristmas2021>();
    DebugUtil::LogError("Unkown activity type {0}", int(type));
    return nullptr;
}

// Events that the player has just finished leave, once nobody is asking them.
void ActivitySubSystem::Update(float deltaTime) {
    // An event must not cause Init or Open to run from its Update: both change working_, which
    // this loop is walking through.
    for (const auto& event : working_) event->Update(deltaTime);
    for (auto& event : working_)
        if (event->IsFinished()) over_.push_back(std::move(event));
    // Moving an event out leaves a null behind. These go at once, because the other loops use each
    // entry without a check.
    std::erase(working_, nullptr);
}

// An event that finishes stays in working_ until the next Update, so it is left out here by asking
// it.
std::vector<Activity*> ActivitySubSystem::GetOpeningActivities() const {
    std::vector<Activity*> open;
    for (const auto& event : working_)
        if (!event->IsFinished()) open.push_back(event.get());
    return open;
}

// Finds a finished event too, until Update has moved it to over_.
Activity* ActivitySubSystem::GetActivity(ActivityType type) const {
    return First([=](const Activity& event) { return event.Type == type; });
}

// The first event that says yes to a question, or none.
template <class Ask>
Activity* ActivitySubSystem::First(const Ask& saysYes) const {
    // A question may also act, such as opening a window. Stopping at the first yes keeps a second
    // event from acting on the same matter.
    const auto found = std::ranges::find_if(working_, [&](const auto& event) { return saysYes(*event); });
    return found == working_.end() ? nullptr : found->get();
}

// ---- Levels ----

void ActivitySubSystem::LevelPassed(bool isWon) {
    // Unlike a question, this is news: each event in working_ hears it, whatever the others do
    // with it.
    for (const auto& event : working_) event->NormalLevelPassed(isWon);
}

void ActivitySubSystem::LevelWon() {
    for (const auto& event : working_) event->LevelWon();
}

bool ActivitySubSystem::UseMainLevel() const {
    return First([](const Activity& event) { return event.UseMainLevel(); });
}

bool ActivitySubSystem::ShouldPlayActivityLevel() const {
    return First([](const Activity& event) { return event.Change2ActivityLevel(); });
}

void ActivitySubSystem::TipPlayActivityLevel(SceneObject& button) const {
    First([&](Activity& event) { return event.ShowEnterLevelTip(button); });
}

std::string ActivitySubSystem::ChangeTileGameMusic(const std::string& usual) const {
    std::string music = usual;
    // The same string goes from event to event, so one that says false must leave it as it was.
    // The bubble icon works the same way.
    First([&](const Activity& event) { return event.ChangeTileGameMusic(music); });
    return music;
}

std::string ActivitySubSystem::ChangeInGameBoardAppearence() const {
    std::string picture;
    First([&](const Activity& event) {
        // Each answer overwrites the last, and the search ends at the first that isn't empty. If
        // there is none, the picture ends up empty.
        picture = event.ChangeInGameBoardAppearence();
        return !picture.empty();
    });
    return picture;
}

// ---- The rooms of events ----

bool ActivitySubSystem::ChangeCurrencyShow(TopCurrencyType& currencies) const {
    return First([&](const Activity& event) { return event.ChangeCurrencyShow(currencies); });
}

void ActivitySubSystem::ActivityRoomEnter(int roomId) const {
    First([=](Activity& event) { return event.ActivityRoomEnter(roomId); });
}

void ActivitySubSystem::ExitActivityRoom() const {
    First([](Activity& event) { return event.ExitActivityRoom(); });
}

ActivityType ActivitySubSystem::EventOfRoom(int roomId) const {
    const Activity* event = First([=](const Activity& event) { return event.IsRoomInActivity(roomId); });
    return event ? event->Type : ActivityType::ActivityNone;
}

void ActivitySubSystem::UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const {
    First([&](const Activity& event) { return event.UpdateRoomBubble(nodes); });
}

std::string ActivitySubSystem::ChangeDecoBubbleIcon(int nodeId, const std::string& usual) const {
    std::string icon = usual;
    First([&](const Activity& event) { return event.ChangeDecoBubbleIcon(nodeId, icon); });
    return icon;
}

bool ActivitySubSystem::TryActivityBubbleClick(const TableRoom_Node& node) const {
    return First([&](Activity& event) { return event.TryActivityBubbleClick(node); });
}

bool ActivitySubSystem::UseLeftCornerExitHome() const {
    return First([](const Activity& event) { return event.UseLeftCornerExitHome(); });
}

std::function<void(const FurnitureSale&)> ActivitySubSystem::GetCurRoomFurnitureShopBuyFunc() const {
    std::function<void(const FurnitureSale&)> get;
    // An empty function counts as no, so the search goes on until an event supplies one.
    First([&](Activity& event) { return bool(get = event.GetCurRoomFurnitureShopBuyFunc()); });
    return get;
}

// ---- At home ----

bool ActivitySubSystem::ActivityDoGuide() const {
    return First([](Activity& event) { return event.ActivityDoGuide(); });
}

bool ActivitySubSystem::PopAtReturnHome() const {
    return First([](Activity& event) { return event.PopAtReturnHome(); });
}

// A player who has joined an event before its end may go on, but nobody is invited to one that is over.
bool ActivitySubSystem::PopUpActivity() const {
    return First([](Activity& event) {
        if (event.EndTime() <= DateTime::Now()) return false;
        auto& shown = Progress().ActivityLastShowTime;
        // Seconds to milliseconds in 64 bits: 30 days are 2,592,000,000, too much for a 32-bit
        // int. The default of -1 gives -1000 and fails the check below.
        const std::int64_t pause = event.GetPopUpIntervalInSecond() * 1000LL;
        // PopUp stands last because it shows the window; the pause must have been checked by then.
        if (pause < 1 || !TimeUtils::HasPassed(shown.Get(int(event.Type)), pause) || !event.PopUp())
            return false;
        // Noted only after a window was really shown, so an event that declined is asked again
        // next time.
        shown.Set(int(event.Type), CommonUtils::GetCurTime());
        return true;
    });
}

std::vector<ResData> ActivitySubSystem::AddDailyBonus(SceneObject* root) const {
    std::vector<ResData> gifts;
    // The first event with a gift supplies the whole list; gifts of several events are not added
    // up.
    First([&](Activity& event) { return !(gifts = event.AddDailyBonus(root)).empty(); });
    if (!gifts.empty()) CommonUtils::SetVisible(root, true);
    return gifts;
}

void ActivitySubSystem::DecoDailyBonus(SceneObject& root) const {
    First([&](Activity& event) { return event.DecoDailyBonus(root); });
}

// ---- After a level ----

bool ActivitySubSystem::PopAfterGameSuc(Callback<> after) {
    // Each event asked is offered the callback, but only the one that says true may run it. After
    // a false the caller goes on by itself, and the game would go on twice.
    return First([&](Activity& event) { return event.PopAfterGameSuc(after); });
}

bool ActivitySubSystem::PopBeforeRetry(Callback<> after) {
    return First([&](Activity& event) { return event.PopBeforeRetry(after); });
}

bool ActivitySubSystem::GameRewardExtra(Callback<> enable) {
    return First([&](Activity& event) { return event.GameRewardExtra(enable); });
}

bool ActivitySubSystem::HasGameRewardExtra() const {
    // An event has to answer here as it will in GameRewardExtra, or the caller prepares for
    // something that doesn't come.
    return First([](const Activity& event) { return event.HasGameRewardExtra(); });
}

bool ActivitySubSystem::PopActivityGameSuc() {
    return First([](Activity& event) { return event.PopActivityGameSuc(); });
}

std::string ActivitySubSystem::ChangeReviveADPlacement() const {
    std::string placement;
    First([&](const Activity& event) { return !(placement = event.ChangeReviveADPlacement()).empty(); });
    return placement;
}

Activity* ActivitySubSystem::IsActivityChangeInGameReviveDialog() const {
    // Gives the event itself, not just a yes, so that the caller can ask the same one for its
    // dialog.
    return First([](const Activity& event) { return event.ChangeInGameReviveDialog(); });
}
