/*
 * Runs the title, where a guest can sign in and a tap on play leads home. The tap starts the login
 * and, beside it, WaitForLogin, which limits the wait. The server's answer, the end of that time
 * and an impatient second tap all arrive at OnLoginResult, where isEntering_ lets only the first
 * one through. That one prepares configs, story, guide and rooms in DoSomeInit before ClientMgr
 * takes over.
 */
#include "game/title/LoginController.h"

#include "ads/AdSubSystem.h"
#include "config/segmentation/ConfigHubManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "engine/time/Clock.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/PreloadSubSystem.h"
#include "network/MirelBI.h"
#include "network/account/AccountManager.h"
#include "network/account/AppleAccountSubSystem.h"
#include "plugins/SDK.h"
#include "scenes/ClientMgr.h"
#include "social/account/SaveProgressController.h"
#include "social/news/NewEventModel.h"
#include "storage/StorageManager.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/GameApp.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_WINDOW(LoginController);

constexpr float longestLogin = 20;  // Seconds for the server. Then the way leads home without it.
constexpr double secondsBetweenTaps = 3;

}  // namespace

void LoginController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    BindEvent("ButtonGroup/PlayButton", Bound(this, &LoginController::OnClickPlayButton));
    const std::string signIn = "ButtonGroup/LoginButtonGroup/";
    // Both sign-in objects are kept, because UpdateButtons shows or hides them later. They hand
    // DoSomeInit on, so that the game's data can be set up anew after a sign-in.
    facebookLoginSceneObject_ =
        BindEvent(signIn + "FacebookButton",
                  Bound(this, [this] { SaveProgressController::SignInWithFacebook(*this, DoSomeInit); }));
    otherLoginSceneObject_ =
        BindEvent(signIn + "AppleButton",
                  Bound(this, [this] { SaveProgressController::SignInWithApple(*this, DoSomeInit); }));
    for (const auto& [place, person, pose] : {std::tuple("Person1", ConstDefine::NeighbourNpcID, "idle"),
                                              {"Person2", ConstDefine::HostNpcID, "idle2"}})
        if (SceneObject* root = GetItem("UIPersons/" + std::string(place)))
            CommonUtils::CreateSpineNpcAt(*root, person, pose, false);
}

void LoginController::OnOpenWindow(const Args&) {
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_ENTER_LOGIN);
    PreloadSubSystem::Instance().PreloadAsset();
    UpdateButtons();
}

void LoginController::OnAppearAnimFinished() {
    // The news stays away once the player is on his way home, even if the title finishes appearing
    // only then.
    if (!isEntering_ && NewEventModel::Instance().HasNews())
        UIManager::Instance().OpenWindow(UINameConst::UIAnnouncement);
}

// A guest can sign in. Whoever has done so just plays.
void LoginController::UpdateButtons() {
    const auto& account = AccountManager::Instance();
    // One bound account, Facebook or Apple, is enough to hide both buttons. For a guest each
    // button still depends on its own service.
    const bool isGuest = !account.HasBindFacebook() && !account.HasBindApple();
    CommonUtils::SetVisible(facebookLoginSceneObject_.Get(), isGuest && SDK::Instance().loginService);
    CommonUtils::SetVisible(otherLoginSceneObject_.Get(),
                            isGuest && AppleAccountSubSystem::Instance().SupportAppleLogin());
}

// The grant and its mark are saved together, so a kill in between takes neither.
void LoginController::RunOnce() {
    StorageManager::Instance().RunOnce(StorageManager::Beginning, [] {
        const GlobalDataJson& first = MainDataConfigManager::Instance().GlobalConfig();
        std::vector<ResData> goods{RewardOf(ResourceId::Diamond, first.InitDiamond),
                                   RewardOf(ResourceId::Coin, first.InitCoin),
                                   RewardOf(ResourceId::Energy, first.MaxUserEnergy)};
        // Amounts below 1 are dropped before the grant: with InitCoin at 0 the player gets
        // diamonds and energy, and no entry for coins.
        std::erase_if(goods, [](const ResData& each) { return each.num.Num() < 1; });
        UserData::Instance().Give(
            goods, {.reason = UserData::Reason::ITEM_CHANGE_REASON_GAMEINIT, .isPlayed = false});
        GameApp::Current->InitStorage();
        AdSubSystem::Instance().InitUserGroup();
    });
}

// Whoever taps again while he is asked who he is would rather play than tell.
void LoginController::OnClickPlayButton() {
    const double now = Clock::RealTime();
    // Measured from the last tap that counted, as a dropped one doesn't move the time. After a tap
    // at 10.0 seconds, one at 12.9 does nothing and one at 13.0 counts.
    if (isEntering_ || now - loginDataTime_ < secondsBetweenTaps) return;
    loginDataTime_ = now;
    auto& account = AccountManager::Instance();
    // Goes home without the server's answer; should that still come, isEntering_ turns it away.
    if (login_.IsRunning() && account.IsAskingPlayer()) return OnLoginResult(false);
    // The wait of an earlier tap ends here, so that only one routine shows and hides the cover.
    login_.Stop();
    login_ = Start(WaitForLogin());
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_LOGIN_TAP_PLAY);
    if (AdSubSystem::NeedRefreshUseOldHomeData()) account.Clear();
    account.LoginForPlay(Bound(this, &LoginController::OnLoginResult));
    UIRoot::Instance().LoginClosed();
}

// Nothing covers the title while a service asks him who he is, and the server's time begins when he has told.
Routine LoginController::WaitForLogin() {
    const auto isAsked = [] { return AccountManager::Instance().IsAskingPlayer(); };
    while (!isEntering_) {
        // Each round begins with the full time. A player who is asked after 15 seconds and takes a
        // minute to answer has 20 seconds again from then on.
        Global::ShowUIWaiting(longestLogin, Bound(this, [this] { OnLoginResult(false); }));
        co_await Until(isAsked);
        Global::HideUIWaiting();
        co_await While(isAsked);
    }
}

// An answer that comes after the next tap finds the player on his way already.
void LoginController::OnLoginResult(bool result) {
    if (std::exchange(isEntering_, true)) return;
    // Only a login that succeeded is reported. Everything after this is the same without one, so a
    // player can get home offline.
    if (result) SaveProgressController::SendLoginEvent();
    DoSomeInit();
    Global::HideUIWaiting();
    ClientMgr::Instance().BeforeEnterWorld();
}

// Needs no open title: the sign-ins use it, and so does the home when the rooms are not set up
// yet. It can run more than once in a session, and its steps have to bear that.
void LoginController::DoSomeInit() {
    ConfigHubManager::Instance().LoadConfigs();
    AdSubSystem::RefreshUseOldHomeData();
    DebugUtil::Log("Cur Use UseOldHome {0}", AdSubSystem::UseOldHomeData());
    StorySubSystem::Instance().InitStoryTrigger();
    GuideSubSystem::Instance().Init();
    initRoomFirstTime();
}

// A room that was finished before there was a next one opens that now.
void LoginController::initRoomFirstTime() {
    auto& rooms = RoomManager::Instance();
    // Runs with each DoSomeInit, despite the name. What an earlier run built is released first, so
    // that the rooms are set up from the storage as it is now, for instance after a sign-in.
    rooms.Release();
    rooms.InitStorage();
    // Null means that no room is unlocked, and then there is none to go on from.
    if (const Room* furthest = rooms.MaxUnlockedRoom()) rooms.UnlockRoomAfter(*furthest);
}
