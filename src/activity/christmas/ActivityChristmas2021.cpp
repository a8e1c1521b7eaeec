#include "activity/christmas/ActivityChristmas2021.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "activity/ActivityDataManager.h"
#include "activity/christmas/ChristmasItemScrollView.h"
#include "activity/formats/ActivityTable.h"
#include "config/localization/LocalizationManager.h"
#include "core/events/EventDispatcher.h"
#include "core/timers/TimeScheduler.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/time/Animator.h"
#include "home/formats/RoomRows.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "levelwindows/PriceOfLosing.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "ui/TouchMaskHold.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "ui/currency/TopCurrencyType.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

static constexpr const char* visit = "ActivityChristmas2021";  // What the report about it is called.

// Looked up each time: the whole progress may be replaced.
static StorageActivityChristmas2021& Progress() {
    return StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.Christmas2021;
}
const Christmas2021Config& ActivityChristmas2021::Rules() {
    return ActivityDataManager::Instance().GetActivityData(&ActivityTable::activity_christmas2021);
}
ChristmasPlaces ActivityChristmas2021::Places() { return {Rules(), Progress()}; }

// ---- The first visit, and the day's gift ----

int ActivityChristmas2021::FirstPresent() const { return Rules().initBellCount; }

int ActivityChristmas2021::DailyShare(bool hasCard) const {
    if (IsRoomFinished()) return 0;
    return hasCard ? Rules().dailyBonusXrimasCoinMasterCard : Rules().dailyBonusXrimasCoin;
}

// The first level is a present, so the tree can be put up at once.
void ActivityChristmas2021::OnFirstVisit() {
    if (!Places().Begin(Christmas2021Config::FirstPlace)) return;
    Places().Win(Christmas2021Config::FirstPlace);
    OpenPlace(Christmas2021Config::FirstPlace);
}

// Some have furnished the cabin before its places were counted: theirs are, once.
void ActivityChristmas2021::OnRoomReady() {
    EventDispatcher::Instance().AddEventListener("HOME_LAYER_CHANGE",
                                                 Bound(this, [this](const BaseEvent&) { UpdateDoor(); }));
    if (Progress().HasFixedBI) return;
    Progress().HasFixedBI = true;
    const Room& room = *RoomManager::Instance().GetRoom(GetActivityRoomID());
    for (const int place : Places().All())
        if (room.Data().IsNodeOwned(place))
            MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_BUY_ROOM_NODE, std::to_string(room.ResId()),
                                   std::to_string(place));
}

void ActivityChristmas2021::BindMainEntrance(SceneObject& button) {
    RoomActivity::BindMainEntrance(button);
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_XRISMAS_ICON_FIRST_SHOW);
}

void ActivityChristmas2021::OpenGiftShop(Callback<> closed) {
    Note("GiftClicked");
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_XRISMAS_PACK_ICON_CLICK);
    RoomActivity::OpenGiftShop(std::move(closed));
}

// ---- Levels ----

static bool HasBell() { return UserData::Instance().CanAford(ResourceId::ChristmastBell, 1); }

bool ActivityChristmas2021::HasNews() const { return RoomActivity::HasNews() || HasBell(); }

void ActivityChristmas2021::PlayNode(int place) {
    if (!HasBell()) return OpenGiftShop();
    UIMainGroupController* screen = UIMainGroupController::Instance();
    if (!screen || !screen->CanStart() || !Places().Begin(place) || !Places().NextLevel(place)) return;
    m_CurPlayNode_ = place;
    ReportVisit();
    screen->PlayActivityGame();
}

bool ActivityChristmas2021::CanPlayOn() const { return Change2ActivityLevel() && HasBell(); }

std::string ActivityChristmas2021::GetInGameTitle() const {
    return LocalizationManager::Instance().GetLocalizedString("&key.UI_christmas_title");
}

// Not before, so nobody pays for a level that he never gets to see.
void ActivityChristmas2021::ActivityLevelBegins() {
    UserData::Instance().CosumeRes(event.currency, 1, event.reason, "1");
}

void ActivityChristmas2021::ActivityLevelPassed(bool isWon) {
    if (!isWon) return;
    Places().Win(m_CurPlayNode_);
    OpenPlace(m_CurPlayNode_);
}

bool ActivityChristmas2021::PopActivityGameSuc() {
    return UIManager::Instance().OpenActivityWindow(event.Window("GetReward"));
}

std::string ActivityChristmas2021::ChangeReviveADPlacement() const { return ConstDefine::ActivityRevive; }

std::optional<PriceOfLosing> ActivityChristmas2021::GetPriceOfLosing() const {
    return {{"ActivityChristmasGroup",
             LocalizationManager::Instance().GetLocalizedString("&key.UI_christmas_lose_text")}};
}

// ---- Places ----

// What is won belongs to the room from then on, also when the event is over before it is put up.
void ActivityChristmas2021::OpenPlace(int place) {
    Room* room = Places().IsWon(place) ? RoomManager::Instance().GetRoom(GetActivityRoomID()) : nullptr;
    if (room) room->Data().unlockNode(place);
}

void ActivityChristmas2021::InstallNode(int place) {
    UIDecorationMainController::PutUp(place);
    if (IsRoomFinished()) MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_XRISMAS_NODE_ALLGET);
}

// The list has all of them.
bool ActivityChristmas2021::UpdateRoomBubble(std::vector<const TableRoom_Node*>& nodes) const {
    if (!CurrentRoom()) return false;
    nodes.clear();
    return true;
}

// ---- In the room ----

// Levels here cost no energy.
bool ActivityChristmas2021::ChangeCurrencyShow(TopCurrencyType& currencies) const {
    if (!CurrentRoom()) return false;
    currencies = TopCurrencyType::Coin | TopCurrencyType::Diamond | TopCurrencyType::ChristmasBell;
    return true;
}

void ActivityChristmas2021::SetUpButtons(SceneObject& bottom, SceneObject& left, SceneObject& upperRight) {
    RoomActivity::SetUpButtons(bottom, left, upperRight);
    actions_ = {};
    UIRoot::Instance().EventTimeBegin(visit);
    BindMainButton(upperRight.Find("Christmas/BtnHelp"),
                   [] { UIManager::Instance().OpenActivityWindow("Christmas/UIChristmasHelp"); });
    door_ = GetOrLoad(bottom.Find("Christmas/BtnPoint"), "BtnChristmas");
    BindMainButton(door_.Get(), Bound(this, &ActivityChristmas2021::OnOutDoorClicked));
    UpdateDoor();
    SceneObject* list = GetOrLoad(bottom.Find("Christmas"), "ChristmasScrollView");
    if (list) list->GetOrAdd<ChristmasItemScrollView>().Refresh();
}

void ActivityChristmas2021::OnOutDoorClicked() {
    constexpr float seconds = 0.3f;
    if (Animator* door = door_ ? door_->Get<Animator>() : nullptr) door->Play("Open");
    const auto quiet = std::make_shared<TouchMaskHold>(TouchMaskHold::Take());
    const auto goThrough = [quiet, go = Callback<>(Bound(this, &ActivityChristmas2021::ChangeLayer))] {
        quiet->Release();
        go();
    };
    TimeScheduler::Schedule(seconds, goThrough);
}

// From one layer of the room to the next, and from the last one back to the first.
void ActivityChristmas2021::ChangeLayer() {
    Room* room = CurrentRoom();
    const std::vector<int>& layers = Rules().homeLayers;
    if (!room || layers.empty()) return;
    const auto here = std::ranges::find(layers, room->CurHostLayer());
    const bool isLast = here == layers.end() || here + 1 == layers.end();
    room->SetHostLayer(isLast ? layers.front() : *(here + 1), true);
}

// The door says when something can be put up behind it.
void ActivityChristmas2021::UpdateDoor() const {
    const Room* room = CurrentRoom();
    const auto hasWork = [room](int layer) {
        return layer != room->CurHostLayer() && room->HasUnlockedNodesAtLayer(layer);
    };
    if (door_ && room)
        CommonUtils::SetVisible(door_->Find("UIHint"), std::ranges::any_of(Rules().homeLayers, hasWork));
}

bool ActivityChristmas2021::ActivityRoomEnter(int room) {
    if (!IsRoomInActivity(room)) return false;
    constexpr int lesson = 4990202;  // About the list, also for those whom no hand has led here.
    Note("ClickEnter");
    return GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {lesson}) || ShowHelp();
}

// The player comes back to where the place is that he has played for, inside or out in the snow.
void ActivityChristmas2021::Change2ActivityMain() {
    RoomActivity::Change2ActivityMain();
    Note("GameReturnEnter");
    Room* room = CurrentRoom();
    if (!room || m_CurPlayNode_ == 0) return;
    const TableRoom_Node* place = HomeDataConfigManager::Instance().GetRoomNode(m_CurPlayNode_);
    if (place && place->hostGroup != room->CurHostLayer()) room->SetHostLayer(place->hostGroup, true);
}

// Into a level or out of the cabin: the player's visit is over.
void ActivityChristmas2021::ReportVisit() const {
    UIRoot::Instance().EventTimeEnd(visit, actions_.ToString());
}

bool ActivityChristmas2021::ExitActivityRoom() {
    if (!CurrentRoom()) return false;
    ReportVisit();
    return true;
}

bool ActivityChristmas2021::ShowHelp() {
    if (Progress().HasShowedHelp || !UIManager::Instance().OpenActivityWindow("Christmas/UIChristmasHelp"))
        return false;
    Progress().HasShowedHelp = true;
    return true;
}
