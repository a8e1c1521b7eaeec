#include "home/visit/StateInHome.h"

#include <algorithm>
#include <array>

#include "ads/AdSubSystem.h"
#include "assets/ResourcesManager.h"
#include "core/audio/AudioManager.h"
#include "core/timers/TimeScheduler.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/film/CGVideoManager.h"
#include "deco/story/StorySubSystem.h"
#include "home/mainscreen/UICurrencyGroupController.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/PreloadSubSystem.h"
#include "network/MirelBI.h"
#include "network/account/AccountManager.h"
#include "scenes/ClientMgr.h"
#include "social/friends/FBModel.h"
#include "social/mail/MailModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/UITransitionController.h"
#include "ui/widgets/UINumberText.h"
#include "util/CommonUtils.h"

namespace {

// What is told of the first levels, by how many the player has completed.
constexpr std::array firstLevelEvents = {
    BiEventRovanti::GAME_EVENT_GUIDE_LEVEL1_BACK_MAIN,  BiEventRovanti::GAME_EVENT_GUIDE_LEVEL2_BACK_MAIN,
    BiEventRovanti::GAME_EVENT_GUIDE_LEVEL3_BACK_MAIN,  BiEventRovanti::GAME_EVENT_GUIDE_LEVEL4_BACK_MAIN,
    BiEventRovanti::GAME_EVENT_GUIDE_LEVEL5_BACK_MAIN,  BiEventRovanti::GAME_EVENT_GUIDE_LEVEL6_BACK_MAIN,
    BiEventRovanti::GAME_EVENT_GUIDE_LEVEL7_BACK_MAIN,  BiEventRovanti::GAME_EVENT_GUIDE_LEVEL8_BACK_MAIN,
    BiEventRovanti::GAME_EVENT_GUIDE_LEVEL9_BACK_MAIN,  BiEventRovanti::GAME_EVENT_GUIDE_LEVEL10_BACK_MAIN,
    BiEventRovanti::GAME_EVENT_GUIDE_LEVEL11_BACK_MAIN, BiEventRovanti::GAME_EVENT_GUIDE_LEVEL12_BACK_MAIN,
    BiEventRovanti::GAME_EVENT_GUIDE_LEVEL13_BACK_MAIN, BiEventRovanti::GAME_EVENT_GUIDE_LEVEL14_BACK_MAIN,
    BiEventRovanti::GAME_EVENT_GUIDE_LEVEL15_BACK_MAIN};

}  // namespace

StateInHome& StateInHome::Instance() {
    static StateInHome instance;
    return instance;
}

void StateInHome::Enter(Game&, std::function<void()> onChangeSuccess) {
    AdSubSystem::Instance().CheckPlatformUserType();
    const auto opened = [onChangeSuccess] {
        if (onChangeSuccess) onChangeSuccess();
    };
    // After a level the home first shows itself, and what it has to say comes a second later. Behind a
    // curtain there is nothing to see, so that second would only keep the player waiting.
    if (ClientMgr::Instance().EnterScene == SceneType::TileGame && !UITransitionController::CurInstance()) {
        UIManager::Instance().HideLoading();
        arrival_ = TimeScheduler::Schedule(1, [this, opened] {
            Arrive();
            opened();
        });
        return;
    }
    if (IsNewHere()) {
        visit_ = std::make_unique<Object>();
        return CGVideoManager::Instance().TryStartCG(opened, Bound(visit_.get(), [this] { Begin(); }));
    }
    UIManager::Instance().HideLoading();
    Arrive();
    opened();
}

// The film goes over into the first scene. The home's buttons come after that.
void StateInHome::Begin() {
    Arrive();
    const Room* room = RoomManager::Instance().CurrentInRoom();
    if (room && StorySubSystem::Instance().TriggerStory(StoryTriggerType::EnterRoom, room->ResId()))
        UIMainGroupController::HideAtOnce();
}

// Whether the player still has to be shown how he came here.
bool StateInHome::IsNewHere() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    const Room* furthest = RoomManager::Instance().MaxUnlockedRoom();
    return saved && !saved->CommonData.PlayCG && furthest && furthest->Id() == 1 &&
           furthest->Data().GetFinishedNodeCount() == 0;
}

void StateInHome::Arrive() {
    UIMainGroupController::ButtonClickEnable = true;
    // The decoration screen brings the main screen along.
    if (!UIManager::Instance().OpenHomeWindow(UINameConst::UIDecorationMain, {true}))
        UIMainGroupController::Show();
    HoldBackWonCoins();
    enterRoom();
    PreloadSubSystem::Instance().SetExceptTag(0);
    SendArrivalEvents();
    AdSubSystem::Instance().CheckUserGroupByTime();
    MailModel::Instance().RequestMailList();
    if (FBModel::IsOpen() && AccountManager::Instance().HasBindFacebook()) FBModel::Instance().RequestGifts();
}

void StateInHome::SendArrivalEvents() {
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_ENTER_MAIN);
    const auto& parm = ClientMgr::Instance().WorldParm;
    const int levels = parm ? parm->CompletedLevelCount : 0;
    if (levels >= 1 && levels <= int(firstLevelEvents.size()))
        MirelBI::SendFunnelGameEvent(firstLevelEvents[levels - 1]);
}

void StateInHome::enterRoom() {
    EndVisit();
    visit_ = std::make_unique<Object>();
    shown_.clear();
    NoteVisit();
    if (!std::exchange(CGVideoPlay, false))
        Velmora::AudioManager::Instance().PlayMusic(RoomManager::Instance().CurrentRoomMusic(), true);

    const std::string interstitial = ShouldPlayInt();
    if (!interstitial.empty()) return PlayInt(interstitial);
    enterHomeRoutine_ = RoutineManager::Instance().StartRoutine(Greet());
}

// The room is no longer new, and the player's day has begun.
void StateInHome::NoteVisit() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    if (!saved) return;
    const int room = RoomManager::Instance().CurrentInOrMaxUnlockedRoomId();
    if (saved->HomeData.NewRoomList.Contains(room)) saved->HomeData.NewRoomList.Remove(room);
    UIMainGroupController::UpdateNewState();
    if (!CommonUtils::IsToday(saved->FirstLoginTimePerDay))
        saved->FirstLoginTimePerDay = CommonUtils::GetCurTime();
}

void StateInHome::EndVisit() {
    enterHomeRoutine_.Stop();
    visit_ = nullptr;
}

// ---- Coins that were won on the trip ----

int StateInHome::WonCoins() const {
    const auto& trip = ClientMgr::Instance().WorldParm;
    return trip ? std::max(trip->UnPlayedRewardCoins, 0) : 0;
}

// The won coins are in the purse long since, but the bar counts them only when the player sees them come.
void StateInHome::HoldBackWonCoins() {
    auto* bar = CurrencyUtils::InsUi();
    UINumberText* coins = bar ? bar->GetText(TopCurrencyType::Coin) : nullptr;
    if (coins && WonCoins() > 0) coins->AnimateTo(CoinModel::Instance().CoinNumber() - WonCoins(), 0);
}

void StateInHome::ShowWonCoins() {
    if (WonCoins() == 0) return;
    HoldBackWonCoins();  // A room without coins has begun to count them.
    ClientMgr::Instance().WorldParm->UnPlayedRewardCoins = 0;
    areCoinsFlying_ = true;
    CurrencyUtils::flyRewardItem(ResourceId::Coin, UIRoot::Instance().mRoot->Position(), {.objCount = 5},
                                 [this] { areCoinsFlying_ = false; });
}

void StateInHome::Exit(Game&) {
    arrival_.Stop();
    EndVisit();
    areCoinsFlying_ = false;  // Or the next visit would wait for coins that went with this one.
    if (CGVideoManager::HasInstance()) CGVideoManager::Instance().StopVideo();
    RoomManager::Instance().ExitRoom();
    Room::OutStatus();
    ResourcesManager::Instance().UnLoadAllCache();
}
