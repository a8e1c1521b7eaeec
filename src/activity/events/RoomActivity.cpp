/*
 * Runs an event that has a room of its own, from the check of its files to the window at its end.
 * Init asks for the files; their arrival and each Update lead to OpenRoom, which unlocks the room
 * once and sets isReady_. The entrance's action, the invitation, the first lesson and EnterRoom
 * all wait for that flag. Both ways into the room pass through NoteVisit before SetUpButtons
 * dresses the home's buttons. When something changes, ShowEntrance sends an event, and the
 * entrance is then bound anew from the present state.
 */
#include "activity/events/RoomActivity.h"

#include <fmt/format.h>

#include "activity/ActivityEvents.h"
#include "activity/ActivitySchedule.h"
#include "activity/ActivitySubSystem.h"
#include "activity/events/EventGiftWindow.h"
#include "activity/formats/ActivityTable.h"
#include "ads/formats/ActivityControlRow.h"
#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/events/EventDispatcher.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/ui/Touch.h"
#include "home/downloads/ResourceUpdateSubSystem.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "home/visit/StateInHome.h"
#include "network/MirelBI.h"
#include "scenes/ClientMgr.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/ResourceEvents.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "ui/UIManager.h"
#include "ui/popups/NoticeController.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

static RoomManager& Rooms() { return RoomManager::Instance(); }

template <class IsIt>
static RoomActivity* Find(const IsIt& isIt) {
    // Open activities without a room fail the cast and are passed over. The first that fits is
    // taken.
    for (Activity* open : ActivitySubSystem::Instance().GetOpeningActivities())
        if (auto* event = dynamic_cast<RoomActivity*>(open); event && isIt(event->event)) return event;
    return nullptr;
}

RoomActivity* RoomActivity::Of(const UIWindow& window) {
    return Find([&](const RoomEvent& event) {
        // The slash keeps a name from fitting a longer one: "Easter" must not claim a window in
        // "EasterNight/".
        return window.WindowName().starts_with(std::string(event.name) + "/");
    });
}

// ---- The room comes ----

bool RoomActivity::Init(const ActivityControlDataJson& row) {
    const RoomDataJson* look =
        GetActivityRoomID() > 0
            ? HomeDataConfigManager::Instance().GetHighestPriorityRoom(GetActivityRoomID())
            : nullptr;
    // An event without a room, or whose room isn't in the tables, ends here, before anything is
    // asked for or listened to.
    if (!look || !Activity::Init(row)) return false;
    begin_ = ReadSavedDate(row.open_time).value_or(DateTime());
    ResourceUpdateSubSystem::Instance().Check4RoomRes(look->prefabPath_ID,
                                                      Bound(this, &RoomActivity::OnFilesChecked));
    const auto comeBack = [this](const BaseEvent&) {
        ShowGiftSign();
        ShowEnd();
    };
    EventDispatcher::Instance().AddEventListener("UIMAINGROUP_SHOW_OR_HIDE_BTN", Bound(this, comeBack));
    const auto showNews = [this](const BaseEvent& change) {
        // The cast is to a reference and throws when it fails, so whoever sends
        // COMMON_RESOURCE_CHANGE must send a ResourceChangedEvent.
        if (dynamic_cast<const ResourceChangedEvent&>(change).ID == event.currency) ShowEntrance();
    };
    EventDispatcher::Instance().AddEventListener("COMMON_RESOURCE_CHANGE", Bound(this, showNews));
    return true;
}

// Newer files may have failed to come; with those that are here the room can be entered as well. Without its
// pictures there would be nothing to see.
void RoomActivity::OnFilesChecked(bool hasCome) {
    const int room = GetActivityRoomID();
    hasFiles_ =
        hasCome || (ResourceUpdateSubSystem::IsResReady4Room(room) &&
                    ResourcesManager::Instance().IsAtlasHere(std::to_string(Rooms().GetRoomResID(room))));
    // When this fails hasFiles_ stays false, and OpenRoom returns at once in every later Update.
    if (hasFiles_) return OpenRoom();
    DebugUtil::LogError("{0} room {1} fail", event.reportName, room);
    event.Tell(event.failed);
}

// After a level that began with the game no room may be known yet; and by now the progress may be another
// one, in which there is no such event.
void RoomActivity::OpenRoom() {
    // Update calls this every frame, so it goes on trying until the rooms are known; isReady_ lets
    // the rest happen only once.
    if (!hasFiles_ || isReady_ || IsFinished() || !Rooms().Inited()) return;
    const int room = GetActivityRoomID();
    if (!Rooms().IsRoomUnlocked(room)) Rooms().UnLockRoom(room);
    auto& kept = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.ActivityRoomList;
    if (!kept.Contains(room)) kept.Add(room);
    // Has to be set before ShowEntrance: BindMainEntrance reads it, and would otherwise show the
    // download and leave the button dead.
    isReady_ = true;
    DebugUtil::Log("{0} room {1} suc!", event.reportName, room);
    if (event.ready) MirelBI::SendFunnelGameEvent(*event.ready);
    OnRoomReady();
    ShowEntrance();
}

// Other progress, which has taken the place of the player's, may not have the room.
bool RoomActivity::IsRoomReady() const { return isReady_ && Rooms().IsRoomUnlocked(GetActivityRoomID()); }

int RoomActivity::GetActivityRoomID() const { return event.Rules().roomID; }

Room* RoomActivity::CurrentRoom() const {
    Room* room = Rooms().CurrentInRoom();
    return room && room->Id() == GetActivityRoomID() ? room : nullptr;
}

// Also false while the room isn't ready, so that a room missing from the present progress is never
// looked up.
bool RoomActivity::IsRoomFinished() const {
    const Room* room = IsRoomReady() ? Rooms().GetRoom(GetActivityRoomID()) : nullptr;
    return room && room->IsAllMainNodesFinished();
}

void RoomActivity::Update(float deltaTime) {
    OpenRoom();
    entrance_.Update(deltaTime);
}

// The last place stands, and whatever it has led to is over: the home's buttons are back. Other progress has
// an event of its own.
void RoomActivity::ShowEnd() {
    // NoteVisit sets wasFinished_ on the way in. A room that was complete by then brings no
    // window; one completed during the visit does, once.
    if (wasFinished_ || !CurrentRoom() || !IsRoomFinished() || !StateInHome::Instance().MayPopUp() ||
        ActivitySubSystem::Instance().GetActivity(Type) != this)
        return;
    // Set before the steps below, so that a call coming back here because of them stops at once.
    wasFinished_ = true;
    // The gift button goes, now that the room is finished.
    RefreshButtons();
    Touch::LetLook();
    UIManager::Instance().OpenActivityWindow(event.Window("FinishRoom"));
}

// ---- Its entrance ----

static StorageDictionary<int, std::int64_t>& Invitations() {
    return StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.ActivityLastShowTime;
}

// Whether this opening has invited the player. One from the future was written by a clock that was ahead.
bool RoomActivity::IsInvited() const {
    // With an opening at 1000 and the clock at 5000, an invitation at 3000 counts. One at 800
    // belongs to an earlier opening, and one at 6000 lies in the future, so the player would be
    // invited again.
    const std::int64_t invited = Invitations().Get(int(Type));
    return invited >= begin_.Milliseconds() && invited <= CommonUtils::GetCurTime();
}

// Some are hidden until the player knows of the event, or comes home from a level, where he is told.
std::string RoomActivity::GetEntranceOnMain() const {
    // An event that doesn't hide its entrance shows it even before the room is ready;
    // BindMainEntrance then greys it. An empty name means no entrance.
    const bool isShown =
        !event.hidesEntrance || (isReady_ && (HasEntered() || isShown_ || IsInvited() ||
                                              ClientMgr::Instance().EnterScene == SceneType::TileGame));
    return isShown ? event.Rules().uiEntranceMain : "";
}

void RoomActivity::BindMainEntrance(SceneObject& button) {
    // Until the room is ready there is no action, which makes BindMainButton leave the button
    // dead.
    entrance_.Bind(button, isReady_ ? Callback<>(Bound(this, &RoomActivity::EnterRoom)) : nullptr);
    const auto show = [&](const char* part, bool isShown) {
        CommonUtils::SetVisible(button.Find(part), isShown);
    };
    for (const char* part : {"Icon", "TimeGroup"}) show(part, isReady_);
    for (const char* part : {"IconGrey", "DownLoadGroup"}) show(part, !isReady_);
    // The two signs never show together: a finished room has no hint, whatever news there is.
    show("UIFinish", isReady_ && IsRoomFinished());
    show("UIHint", isReady_ && !IsRoomFinished() && HasNews());
}

// The main screen binds it anew.
void RoomActivity::ShowEntrance() { EventDispatcher::Instance().DispatchEvent(ActivityOpenEvent()); }

bool RoomActivity::HasNews() const {
    const Room* room = IsRoomReady() ? Rooms().GetRoom(GetActivityRoomID()) : nullptr;
    return room && room->Data().HasUnlockedNodes();
}

// The event's invitation comes once in each opening.
int RoomActivity::GetPopUpIntervalInSecond() const {
    // 1 while the invitation is due, otherwise -1. It isn't due for a player who stands in the
    // room already or has finished it.
    return event.invites && isReady_ && !IsInvited() && !IsRoomFinished() && !CurrentRoom() ? 1 : -1;
}

bool RoomActivity::PopUp() {
    if (!UIManager::Instance().OpenActivityWindow(event.Window("Begin"))) return false;
    // Noted only once the window has opened, so a failed attempt doesn't use up the invitation.
    // From here on IsInvited holds, which lets a hidden entrance appear when it is bound anew.
    Invitations().Set(int(Type), CommonUtils::GetCurTime());
    ShowEntrance();
    return true;
}

bool RoomActivity::ActivityDoGuide() {
    if (event.firstLesson == 0 || !isReady_ || HasEntered() || EndTime() <= DateTime::Now())
        return Activity::ActivityDoGuide();
    // Must come before ShowEntrance, because GetEntranceOnMain asks for it: the player hasn't been
    // in the room yet, and the entrance may still be hidden.
    isShown_ = true;
    ShowEntrance();
    return GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {event.firstLesson});
}

// ---- In the room ----

void RoomActivity::EnterRoom() {
    UIMainGroupController* screen = UIMainGroupController::Instance();
    if (!isReady_ || !screen) return;
    event.Tell(event.entered);
    // Before the switch, so that wasFinished_ tells how the room stood on arrival.
    NoteVisit();
    screen->Switch2ActivityRoom(GetActivityRoomID(), Bound(this, &RoomActivity::SetUpButtons), event.curtain);
}

// For a room that is shown without EnterRoom: the same note and the same buttons, but no switch.
void RoomActivity::Change2ActivityMain() {
    NoteVisit();
    RefreshButtons();
}

void RoomActivity::RefreshButtons() {
    if (auto* screen = UIMainGroupController::Instance())
        screen->Change2ActivityDirectly(Bound(this, &RoomActivity::SetUpButtons));
}

void RoomActivity::NoteVisit() {
    // Stands above the return because every visit needs it, not just the first.
    wasFinished_ = IsRoomFinished();
    if (HasEntered()) return;
    // Set before the present is given, so that nothing the gift sets off can have it given twice.
    event.Progress().hasEntered = true;
    if (const int present = FirstPresent(); present > 0)
        UserData::Instance().Give({RewardOf(event.currency, present)}, {event.reason, "0"});
    OnFirstVisit();
}

void RoomActivity::SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight) {
    // Each of the three groups has a part named after the event.
    for (const SceneObject* group : {&bottom, &left, &upperRight})
        CommonUtils::SetVisible(group->Find(event.name), true);
    // For "ValentineDay" this is "ValentineDay/ButtonValentineDayGift1". It is kept so that
    // ShowGiftSign can reach it later.
    giftButton_ = left.Find(fmt::format("{0}/Button{0}Gift1", event.name));
    CommonUtils::SetVisible(giftButton_.Get(), gifts.IsOpen() && !IsRoomFinished());
    BindMainButton(giftButton_.Get(), Bound(this, [this] { OpenGiftShop(); }));
    ShowGiftSign();
}

// Something is there for a video.
void RoomActivity::ShowGiftSign() const {
    if (giftButton_) CommonUtils::SetVisible(giftButton_->Find("UIHint"), gifts.HasVideo());
}

// What is there already is used again; the template is loaded only when `place` has no child of
// that name. Without a place the answer is null.
SceneObject* RoomActivity::GetOrLoad(SceneObject* place, const std::string& name) const {
    SceneObject* there = place ? place->Find(name) : nullptr;
    if (there || !place) return there;
    return ResourcesManager::Instance().LoadTemplate(fmt::format("Activity/{}/{}", event.name, name), place);
}

void RoomActivity::OfferMore(ResourceId currency) {
    // The event is found by its currency, so the player needn't be in its room. When none with
    // that currency is open there is no shop to lead to, and a message takes its place.
    if (auto* running = Find([=](const RoomEvent& event) { return event.currency == currency; })) {
        UIDecorationMainController::CancelSelect();
        running->OpenGiftShop();
    } else {
        CommonUtils::OpenCommonConfirmWindow(
            {.DescString =
                 LocalizationManager::Instance().GetLocalizedString("&key.UI_event_currency_returns"),
             .HasCloseButton = false});
    }
}

void RoomActivity::OpenGiftShop(Callback<> closed) {
    auto* shop = UIManager::Instance().OpenActivityWindow<EventGiftWindow>(event.Window("Gift"));
    // A caller that waits for the shop to close must go on even when it couldn't open.
    if (!shop) return closed();
    shop->CloseCB = std::move(closed);
}

// Neither unlocked nor owned. Outside the event's room the answer is no for every place.
bool RoomActivity::IsToWin(int node) const {
    const Room* room = CurrentRoom();
    return room && !room->Data().IsNodeUnlocked(node) && !room->Data().IsNodeOwned(node);
}

// Needs the room to be ready, but not that the player is in it.
void RoomActivity::GivePlace(int node, const std::string& from) const {
    if (!IsRoomReady()) return;
    UserData::Instance().Give({PlaceIn(GetActivityRoomID(), node)}, {event.reason});
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_ACTIVITY_NODE_UNLOCK, std::to_string(node),
                           event.reportName, from);
}

void RoomActivity::AddPlacesToWin(std::vector<const TableRoom_Node*>& nodes, const std::vector<int>& order,
                                  int count) const {
    const Room* room = CurrentRoom();
    if (!room) return;
    for (const int id : order) {
        const TableRoom_Node* node =
            IsToWin(id) ? HomeDataConfigManager::Instance().GetRoomNode(id) : nullptr;
        // Places that hang on another one or belong to another layer are passed over, and don't
        // use up `count`.
        if (!node || node->hostID > 0 || node->hostGroup != room->CurHostLayer()) continue;
        // Checked only for places that fit. With the order 5, 7, 9, a count of 1 and 5 already
        // owned, 7 is added and the loop ends at 9. A count of 0 adds nothing.
        if (count-- <= 0) return;
        nodes.push_back(node);
    }
}

// ---- The day's gift ----

std::vector<ResData> RoomActivity::AddDailyBonus(SceneObject* root) {
    // The share depends on whether the player has the master card. Below 1 there is no bonus, and
    // the line isn't touched.
    const int amount = DailyShare(PurchaseSubSystem::Instance().IsMasterCardUser());
    if (amount < 1) return {};
    if (SceneObject* line = root ? root->Find(std::string(event.name) + "Group") : nullptr) {
        line->SetActive(true);
        if (SceneObject* text = line->Find("Text"))
            text->GetOrAdd<LocalizeRichText>().SetText(fmt::format("×{}", amount), true);
    }
    // The bonus is only reported, not given here, and it is the same when `root` has no line for
    // it.
    return {RewardOf(event.currency, amount)};
}
