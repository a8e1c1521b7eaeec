// Windows by their path, and the questions that any feature may have for the player.

#include <algorithm>
#include <stdexcept>

#include "activity/spare/TipRewardController.h"
#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "core/events/EventDispatcher.h"
#include "core/timers/TimeScheduler.h"
#include "debug/SnapShot.h"
#include "debug/options/DebugOptions.h"
#include "engine/data/Json.h"
#include "engine/system/Program.h"
#include "framework/RoutineManager.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "scenes/SceneFsm.h"
#include "scenes/TovelingDataUtils.h"
#include "shop/spare/PromotionManager.h"
#include "social/news/PopAnnouncementEvent.h"
#include "storage/resources/ItemData.h"
#include "ui/Global.h"
#include "ui/UIInterface.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/NoticeController.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

// Opens, closes and photographs windows, and tries out messages, rewards and promotions. The path
// typed into DlgName is kept here and shared by several actions: opening, closing, both kinds of
// pictures and the announcement, so it has to be entered before them. The rewards and the
// promotions are likewise texts that one entry edits and another one uses.
std::string window;

std::string Words(const char* key) { return LocalizationManager::Instance().GetLocalizedString(key); }

void SayComingSoon() {
    // Both buttons get the same callback, so the main screen's group is brought back whichever one
    // the player presses.
    const auto back = [] { UIMainGroupController::TryAnimShow(); };
    UIInterface::Instance().ShowMsgBox({.content = Words("&key.UI_in_developing_text"),
                                        .txtOk = Words("&key.UI_button_ok"),
                                        .onButtonOk = back,
                                        .onButtonCancel = back});
}

void GiveAndFly() {
    // Gives 20 of each resource, booked under the debug reason, so this button changes the
    // balances and not only the picture.
    for (const ResourceId resource : {ResourceId::Diamond, ResourceId::Energy, ResourceId::Coin})
        CurrencyUtils::AddItemData({resource, 20}, {}, BiEventRovanti::ITEM_CHANGE_REASON_DEBUG);
}

void Wait() {
    Global::ShowUIWaiting(5, {});
    // Hiding is scheduled and not called here, so that the function returns and the waiting screen
    // can be seen.
    TimeScheduler::Schedule(3, Global::HideUIWaiting);
}

void ForceServersProgress() {
    // The notice has no close button and locks the system's back key, which leaves OK as the way
    // out. That way the callback is not passed by.
    NoticeUIData notice;
    notice.DescString = Words("&key.UI_profile_force_use_server_profile_desc");
    notice.HasCloseButton = false;
    notice.IsLockSystemBack = notice.IsHighSortingOrder = true;
    notice.OKCallback = [] {
        // The flag falls before the way back to the login, so that the login finds the client not
        // yet initialised.
        SceneFsm::Instance().ClientInited = false;
        TovelingDataUtils::Instance().BackToLogin();
        LocalizationManager::Instance().MatchLanguage();
    };
    CommonUtils::OpenCommonConfirmWindow(notice);
}

// "Home/UISet" becomes "Home UISet.jpg" among the player's files.
std::filesystem::path PictureFile() {
    // Works on a copy, since window is still needed with its slashes to open or load the window.
    // Left in the file name, a slash would name a folder.
    std::string name = window;
    std::ranges::replace(name, '/', ' ');
    return Program::Started().data / "SnapShots" / (name + ".jpg");
}

// The file name is made at the press, so typing another DlgName while the routine runs does not
// change where this picture goes.
void TakePicture() { RoutineManager::Instance().StartRoutine(TakeSnapShot(window, PictureFile())); }

// As it is in its template, without the window's own code.
void TakePictureOfTemplate() {
    // Without a name only the folder "Prefabs/UI/" would be left to load. "Home/UISet" gives
    // "Prefabs/UI/Home/UISet".
    if (window.empty()) throw UsageError("DlgName says which one");
    RoutineManager::Instance().StartRoutine(TakeSnapShotOf("Prefabs/UI/" + window, PictureFile()));
}

// A bubble with these rewards, beside the middle of the screen.
std::string rewards = "201,100#302,1800";
void ShowRewards() {
    auto* tip = UIManager::Instance().OpenWindow<TipRewardController>(UINameConst::TipReward);
    // If no such window comes back, there is nothing to fill and the press ends here.
    if (tip) tip->ShowTipMsg(rewards, *UIRoot::Instance().mRoot);
}

// ---- Other games of the makers ----

// The server for trial has the picture.
std::string promotions =
    R"({"maxPopTimes": 3, "apps": [{"appName": "Sunny day", "platforms": [3], "iconURL": "share/sunny_day.png", )"
    R"("url": "https://example.org"}]})";

// Puts the resource server's address before the first picture path that begins with "share/". The
// search includes the opening quote and the insertion goes one character behind it, so with an
// address BASE/ the text "share/sunny_day.png" becomes "BASE/share/sunny_day.png". It changes a
// copy, so the panel goes on showing the short form, and a text without such a path is returned
// unchanged.
std::string Promotions() {
    std::string text = promotions;
    const std::string own = R"("share/)";
    if (const auto at = text.find(own); at != text.npos)
        text.insert(at + 1, ConfigurationController::Instance().ResServerURL());
    return text;
}

void SetPromotions(const std::string& text) {
    try {
        // Loading comes before the text is kept. If it fails to parse, the exception leaves
        // promotions as it was, and the panel still shows the last text that loaded.
        PromotionManager::Instance().LoadConfig(text);
    } catch (const JsonError& error) {
        throw std::invalid_argument(error.what());
    }
    promotions = text;
}

void ShowPromotion() {
    auto& games = PromotionManager::Instance();
    // The texts are loaded only when no game is ready to be shown, so a second press does not
    // start over.
    if (!games.IsHavePromotionCanPop(true)) games.LoadConfig(Promotions());
    // The lambda captures nothing and asks for Instance() again. It is a temporary that is gone
    // after this statement, while the coroutine runs on, and captures would be gone with it.
    RoutineManager::Instance().StartRoutine([]() -> Routine {
        // Looks up to 50 times with a tenth of a second between, so it waits about five seconds
        // for a picture and stops as soon as one is there.
        for (int i = 0; i < 50 && !PromotionManager::Instance().IsHavePromotionCanPop(true); ++i)
            co_await RealSeconds(0.1f);
        // Tried even when the wait ran out. A failure is only logged, since no one is left to
        // catch an error by then.
        if (!PromotionManager::Instance().TryPopPromotion(true)) DebugUtil::Log("no game has a picture yet");
    }());
}

constexpr int hides = DebugOption::Hides;

// SwitchCanvasScaler keeps no flag: it is on when the root canvas has a reference width of 1365,
// so it also follows changes made elsewhere. BuyShopId closes the window named in DlgName, as its
// label says.
const DebugOption options[] = {
    {"DlgName", "界面名", DebugOption::Text(window)},
    {"OpenComingSoon", "comming soon", SayComingSoon, hides},
    {"OpenRateUsWindow", "rate us", [] { UIInterface::Instance().ShowRateUsUI(); }, hides},
    {"flyAnim", "飞道具动画", GiveAndFly, hides},
    {"showwaiting", "waiting hide", Wait, hides},
    {"OpenForceServerWindow", "强制服务器档界面", ForceServersProgress, hides},
    {"BuyShopId", "隐藏界面(界面名)", [] { UIManager::Instance().CloseWindow(window); }, hides},
    {"OpenUI", "打开界面", [] { UIManager::Instance().OpenWindow(window); }, hides},
    {"SnapShot", "界面截图", TakePicture},
    {"SnapShotTemplate", "模板截图", TakePictureOfTemplate},
    {"Rewards", "奖励", DebugOption::Text(rewards)},
    {"ShowRewards", "奖励气泡", ShowRewards, hides},
    {"Promotions", "交叉推广", DebugOption::Text([] { return promotions; }, SetPromotions)},
    {"ShowPromotion", "显示交叉推广", ShowPromotion, hides},
    {"SwitchCanvasScaler", "画布1365x768",
     DebugOption::Toggle([] { return UIRoot::Instance().mRootCanvas->reference.x == 1365; },
                         [](bool isLarge) { UIRoot::Instance().SwitchCanvasScaler(isLarge); })},
    {"PopAnnouncement", "公告邮件",
     [] { EventDispatcher::Instance().DispatchEvent(PopAnnouncementEvent(window)); }, hides},
    {"OpenFacebookFanpage", "FB粉丝页", [] { UIInterface::Instance()._OpenFacebookFanpage(); }},
    {"OpenQuitWindow", "退出游戏界面", [] { TovelingDataUtils::Instance().OpenQuitGame({}); }, hides},
};
const DebugOptions windows("界面 UI", options);

}  // namespace
