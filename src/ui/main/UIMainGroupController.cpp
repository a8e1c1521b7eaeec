/*
 * Runs the home screen: it slides the groups of buttons in and out, shows the number of the level
 * and starts levels. The static functions look the open screen up through Instance at each call,
 * and TryAnimShow opens it when there is none. Both directions of sliding share MoveGroups, which
 * also announces them by an event. Play button and train pass the same gate, choose their level
 * and then meet in StartLevel, which changes the scene behind a curtain.
 */
#include "ui/main/UIMainGroupController.h"

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/SceneFsm.h"
#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "engine/time/Tween.h"
#include "framework/Main.h"
#include "home/Room.h"
#include "home/RoomManager.h"
#include "network/MirelBI.h"
#include "storage/resources/EnergyModel.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UITransitionController.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIMainGroupController);

constexpr TopCurrencyType sDefaultCurrencyType =
    TopCurrencyType::Energy | TopCurrencyType::Coin | TopCurrencyType::Diamond;

// While one of these is open, there is no room for the screen.
constexpr const char* PanelsHideUIMainGroup[] = {UINameConst::UILevelProperty, UINameConst::UIContactUs,
                                                 UINameConst::UIDailyTask,     UINameConst::FBMailBox,
                                                 UINameConst::UIPublicReward,  UINameConst::Notice4};

// The groups of buttons, each with its place when it can be seen and when it has gone aside.
struct Group {
    const char* path;
    bool isSideways;
    float in, out;
};
// Root/Bottom moves from y 0 to -260, while Root/LeftGroup, being sideways, goes from x 80 to
// -200.
constexpr Group groups[] = {{"Root/Bottom", false, 0, -260},
                            {"Root/RightButton", false, -4, 114},
                            {"Root/RightGroup", true, -80, 110},
                            {"Root/LeftGroup", true, 80, -200},
                            {"Root/BottomActivityRoom", false, 0, -260},
                            {"Root/RightButtonActivityRoom", false, -4, 114},
                            {"Root/LeftGroupActivityRoom", true, 80, -200}};
constexpr float movingTime = 0.5f;

void PlayClick() { Velmora::AudioManager::Instance().PlaySound("btn_click1"); }

}  // namespace

// ---- Coming and going ----

UIMainGroupController* UIMainGroupController::Instance() {
    return UIManager::Instance().GetOpenedWindowByPath<UIMainGroupController>(UINameConst::UIMainGroup);
}

UIMainGroupController* UIMainGroupController::Show() {
    // Gives null when nothing was opened, and also when the window is of another class.
    return dynamic_cast<UIMainGroupController*>(
        UIManager::Instance().OpenHomeWindow(UINameConst::UIMainGroup));
}

void UIMainGroupController::RefreshUI() {
    if (UIMainGroupController* screen = Instance()) screen->Refresh();
}

bool UIMainGroupController::TryAnimShow(const UIWindow* closing) {
    if (!Main::Game().IsInHome()) return false;
    for (const char* path : PanelsHideUIMainGroup) {
        const UIWindow* window = UIManager::Instance().GetOpenedWindowByPath(path);
        // A window that closes can still count as open here: UIDailyTask, passing itself as
        // closing, would otherwise keep the screen away.
        if (window && window != closing) return false;
    }
    UIMainGroupController* screen = Instance();
    if (!screen) screen = Show();
    if (!screen) return false;
    screen->Refresh();
    screen->PlayInAnims();
    // Follows the opening, as sCurCurrencyType_ is None until PrivateAwake sets it.
    CurrencyUtils::Show(sCurCurrencyType_, true, false, true);
    return true;
}

void UIMainGroupController::AnimHide(bool without_currency) {
    UIMainGroupController* screen = Instance();
    if (!screen) return;
    // Comes after the check above: without an open screen the currency bar is left alone, too.
    if (!without_currency) CurrencyUtils::Show(TopCurrencyType::None, true, true, false);
    screen->PlayOutAnims();
}

void UIMainGroupController::PlayInAnims() { MoveGroups(true); }
void UIMainGroupController::PlayOutAnims() { MoveGroups(false); }

void UIMainGroupController::MoveGroups(bool in) {
    isBtnsShowed_ = in;
    for (const Group& group : groups) {
        SceneObject* object = GetItem(group.path);
        if (!object) continue;
        const float to = in ? group.in : group.out;
        // A hide within half a second of a show would otherwise leave two tweens pulling at the
        // same group.
        Tween::KillTarget(*object);
        group.isSideways ? Tween::AnchoredX(*object, to, movingTime)
                         : Tween::AnchoredY(*object, to, movingTime);
    }
    // Sent as the movement begins, not when it ends; Boolean is true for coming in.
    const auto data = std::make_shared<EventData>();
    data->Boolean = in;
    EventDispatcher::Instance().DispatchEvent("UIMAINGROUP_SHOW_OR_HIDE_BTN", data);
}

void UIMainGroupController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    sCurCurrencyType_ = sDefaultCurrencyType;
    CommonUtils::SetVisible(GetItem("Root/DebugButton"), false);

    BindEvent("Root/Bottom/MsgUI/BtnNextGoToLevel", Bound(this, &UIMainGroupController::onButtonGoToTinyGame),
              nullptr, false);
    levelText_ = GetItem("Root/Bottom/MsgUI/BtnNextGoToLevel/Normal/Text");
    BindEntries();
}

void UIMainGroupController::OnOpenWindow(const Args&) {
    CurrencyUtils::Show(sDefaultCurrencyType, true, false, false);
    Refresh();
}

void UIMainGroupController::Refresh() {
    if (auto* text = GetItem<LocalizeRichText>(levelText_.Get()))
        text->SetText(std::to_string(InGameLevelSubSystem::Instance().GetCurLevelCount()), true);
}

// ---- Into a level ----

void UIMainGroupController::PlayGame() {
    if (UIMainGroupController* screen = Instance()) screen->onButtonGoToTinyGame();
}

void UIMainGroupController::GuideStartGame(const std::string&) {
    // Reported before the gate in onButtonGoToTinyGame, so a tap that is refused there counts as
    // well.
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_GUIDE_MAIN_TAP_PLAY);
    onButtonGoToTinyGame();
}

void UIMainGroupController::onButtonGoToTinyGame() {
    // While a curtain is up, a second tap would start the level again.
    if (!ButtonClickEnable || UITransitionController::CurInstance()) return;
    PlayClick();
    // Asked before energy, so a player who has reached the limit isn't offered any. Without a
    // class for the window the check is passed over and play goes on.
    if (InGameLevelSubSystem::Instance().ReachMaxLimit() && UIManager::HasClass(UINameConst::UIComingSoon)) {
        UIManager::Instance().OpenTovelingWindow(UINameConst::UIComingSoon, UIWindowLayer::Waiting);
        return;
    }
    if (EnergyModel::Instance().IsEnergyEmpty() && UIManager::HasClass(UINameConst::UIBuyEnergy))
        return CurrencyUtils::OfferEnergy();
    // Has to come before StartLevel, which hands ChangeScene empty arguments: the level isn't
    // named there.
    CommonUtils::FillNextGameLevel(false);
    StartLevel();
}

void UIMainGroupController::PlayLevelTrainGame(int day_index, int level_id, int play_state) {
    // The same gate as for the play button, but neither the limit nor energy is asked about.
    if (!ButtonClickEnable || UITransitionController::CurInstance()) return;
    PlayClick();
    CommonUtils::FillLevelTrainChallenge(day_index, level_id, play_state);
    StartLevel();
}

// The windows that are open now belong to the home; the curtain outlives them.
void UIMainGroupController::StartLevel() {
    // Done before the curtain is shown, as its callback leaves the home.
    UIManager::Instance().SaveExistWindows();
    UITransitionController::Show([] { SceneFsm::Instance().ChangeScene(SceneType::TileGame, {}); });
}
