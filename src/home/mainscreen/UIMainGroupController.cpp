/*
 * Opens the home's main screen, slides its groups of buttons in and out, and leads the player from
 * a tap into a level. PrivateAwake notes where each group stands, and MoveGroups later moves them
 * between that place and the one aside, on behalf of TryAnimShow, AnimHide and the preview. While
 * the screen is open it listens for new events and runs a routine for its entries. Each way into a
 * level asks CanStart first, fills in the level to play and ends in StartLevel, which changes the
 * scene behind a curtain.
 */
#include "home/mainscreen/UIMainGroupController.h"

#include "activity/ActivitySubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/time/Animator.h"
#include "engine/time/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "network/MirelBI.h"
#include "scenes/Main.h"
#include "scenes/SceneFsm.h"
#include "scenes/SceneStates.h"
#include "shop/PurchaseSubSystem.h"
#include "social/friends/ShareModel.h"
#include "social/news/PopAnnouncementEvent.h"
#include "social/support/ContactUsModel.h"
#include "storage/resources/EnergyModel.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/NoticeController.h"
#include "ui/popups/UITransitionController.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIMainGroupController);

// While one of these is open, there is no room for the screen either.
constexpr const char* PanelsHideUIMainGroup[] = {UINameConst::UIDailyTask, UINameConst::Notice4};

// The groups of buttons, each with the place to which it goes aside.
struct Group {
    const char* path;
    // Chooses the axis of the move: x when true, y when false. The other coordinate is never
    // touched.
    bool isSideways;
    // An anchored coordinate, not a distance: Root/LeftGroup goes to x = -200 wherever it stood
    // before.
    float aside;
};
// Groups of an event's room have the same values as their counterparts at home, so both sets slide
// alike. All of them are moved, whichever set is visible.
constexpr Group groups[] = {{"Root/Bottom", false, -260},
                            {"Root/EnterGroup", false, -80},
                            {"Root/RightButton", false, 114},
                            {"Root/RightGroup", true, 110},
                            {"Root/LeftGroup", true, -200},
                            {"Root/ActivityUI", true, 110},
                            {"Root/BottomActivityRoom", false, -260},
                            {"Root/RightButtonActivityRoom", false, 114},
                            {"Root/LeftGroupActivityRoom", true, -200}};
constexpr float movingTime = 0.5f;

}  // namespace

// ---- Coming and going ----

UIMainGroupController* UIMainGroupController::Instance() {
    return UIManager::Instance().GetOpenedWindowByPath<UIMainGroupController>(UINameConst::UIMainGroup);
}

UIMainGroupController* UIMainGroupController::Show() {
    return UIManager::Instance().OpenHomeWindow<UIMainGroupController>(UINameConst::UIMainGroup);
}

void UIMainGroupController::RefreshUI() {
    if (UIMainGroupController* screen = Instance()) screen->Refresh();
}

bool UIMainGroupController::TryAnimShow() {
    using Deco = UIDecorationMainController;
    // The checks come before the screen is looked up, so a refusal neither opens nor changes
    // anything.
    if (!Main::Game().IsInHome() || Deco::Status() == Deco::DecoStatus::Decorating) return false;
    const auto& windows = UIManager::Instance();
    if (windows.IsAnyOpen<HomeWindow>()) return false;
    for (const char* path : PanelsHideUIMainGroup)
        if (windows.GetOpenedWindowByPath(path)) return false;
    UIMainGroupController* screen = Instance();
    // A screen that isn't open is opened here, so callers needn't call Show first.
    if (!screen) screen = Show();
    if (!screen) return false;
    // The contents are renewed before the slide begins, so the player doesn't see old numbers come
    // in.
    screen->Refresh();
    screen->PlayInAnims();
    screen->MoveReturnButton(false);
    // The current type, not the default, so that the currencies chosen for an event's room survive
    // a window that sent the screen aside.
    CurrencyUtils::Show(sCurCurrencyType_, true, false, true);
    return true;
}

void UIMainGroupController::AnimHide(bool without_currency) {
    UIMainGroupController* screen = Instance();
    // Without an open screen nothing happens, and the currency display stays as it is too.
    if (!screen) return;
    if (!without_currency) CurrencyUtils::Show(TopCurrencyType::None, true, true, false);
    screen->PlayOutAnims();
    screen->MoveReturnButton(false);
}

void UIMainGroupController::HideAtOnce() {
    // Starts the usual slide and then kills the tweens with the flag set, so that the groups stand
    // aside without the player seeing them go. The return button isn't among the groups, so its
    // own tween is left alone.
    AnimHide();
    const UIMainGroupController* screen = Instance();
    for (const Group& group : groups)
        if (SceneObject* object = screen ? screen->GetItem(group.path) : nullptr)
            Tween::KillTarget(*object, true);
}

void UIMainGroupController::PlayInAnims() { MoveGroups(true); }
void UIMainGroupController::PlayOutAnims() { MoveGroups(false); }

void UIMainGroupController::MoveGroups(bool in) {
    // Set when the move begins, not when it ends: isBtnsShowed already answers for the goal while
    // the groups are still sliding.
    isBtnsShowed_ = in;
    for (const Group& group : groups) {
        SceneObject* object = GetItem(group.path);
        if (!object) continue;
        object->GetOrAdd<CanvasGroup>().interactable = in;  // A quick finger finds them on their way.
        // The template's place as PrivateAwake noted it. The present position wouldn't do, since
        // the group may be aside or halfway.
        const Vec2 place = places_[group.path];
        // A hide may be followed by a show within half a second. Without this, the old tween would
        // go on pulling the group the other way.
        Tween::KillTarget(*object);
        if (group.isSideways)
            Tween::AnchoredX(*object, in ? place.x : group.aside, movingTime);
        else
            Tween::AnchoredY(*object, in ? place.y : group.aside, movingTime);
    }
    // Listeners hear of the move at its start, with true for in and false for out.
    const auto data = std::make_shared<EventData>();
    data->Boolean = in;
    EventDispatcher::Instance().DispatchEvent("UIMAINGROUP_SHOW_OR_HIDE_BTN", data);
}

// This button stands below the screen until the player looks at his room alone.
void UIMainGroupController::MoveReturnButton(bool in) {
    // It isn't one of the groups because it goes against them: in the preview they leave and it
    // rises to y = 80; otherwise it rests at -74.
    if (SceneObject* button = GetItem("Root/BtnDisplayReturn"))
        Tween::AnchoredY(*button, in ? 80 : -74, movingTime);
}

void UIMainGroupController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    sCurCurrencyType_ = sDefaultCurrencyType;
    // This has to happen before the first MoveGroups; later the values might be those of a group
    // already aside, and it would never come back to its place.
    for (const Group& group : groups)
        if (const SceneObject* object = GetItem(group.path))
            places_[group.path] = object->Rectangle()->Anchored();

    // The handlers of both play buttons call PlayClick themselves, once CanStart has let the tap
    // through, so a refused tap makes no click.
    BindEvent("Root/Bottom/MsgUI/BtnNextGoToLevel", Bound(this, &UIMainGroupController::onButtonGoToTinyGame),
              nullptr, false);
    BindEvent("Root/Bottom/MsgUI/BtnActivity", Bound(this, &UIMainGroupController::onButtonGoToActivityLevel),
              nullptr, false);
    BindEntries();

    BindEvent("Root/Bottom/MsgUI/BtnDisplayAll", Bound(this, [this] { SetPreview(true); }));
    BindEvent("Root/BtnDisplayReturn/BtnDisplayReturn", Bound(this, [this] { SetPreview(false); }));
    BindEvent("Root/BtnDisplayReturn/BtnShare", [] { ShareModel::Instance().ShareRoom(); });
    BindWayOut("Root/BottomActivityRoom/ButtonResetLayer",
               Bound(this, &UIMainGroupController::ResetHomeLayer));
    BindWayOut("Root/EnterGroup/PlaceBg", Bound(this, &UIMainGroupController::ResetHomeLayer));
    BindWayOut("Root/BottomActivityRoom/ButtonReturn", Bound(this, &UIMainGroupController::Back2NormalRoom));
    const auto openLetters = [](const BaseEvent& event) {
        // A cast to a reference throws when the type doesn't fit, so POP_ANNOUNCEMENT has to be
        // sent with a PopAnnouncementEvent.
        const auto& announcement = dynamic_cast<const PopAnnouncementEvent&>(event);
        UIManager::Instance().OpenHomeWindow(UINameConst::Mail, {announcement.MailId});
    };
    EventDispatcher::Instance().AddEventListener("POP_ANNOUNCEMENT", Bound(this, openLetters));
    // A change of layer concerns the exit alone, so the full Refresh isn't needed for it.
    EventDispatcher::Instance().AddEventListener("HOME_LAYER_CHANGE",
                                                 Bound(this, [this](const BaseEvent&) { ShowExit2Room(); }));
}

void UIMainGroupController::OnOpenWindow(const Args&) {
    // Asked once for each opening; the answer is kept in the field and isn't renewed by Refresh.
    saysCouponEnds_ = PurchaseSubSystem::Instance().ShouldShowLobbyCouponNearExpired();
    CurrencyUtils::Show(sDefaultCurrencyType, true, false, false);
    UpdateActivity();
    Refresh();
    // The old routine is stopped before its handle is overwritten, or opening the screen again
    // could leave two of them running.
    entries_.Stop();
    entries_ = Start(KeepEntriesUpToDate());
    auto& events = EventDispatcher::Instance();
    // Taken off before it is added, so a second opening without a close between doesn't make
    // UpdateActivity run twice for one event.
    events.RemoveEventListener("ACTIVITY_OPEN", Bound(this, &UIMainGroupController::OnActivityOpen));
    events.AddEventListener("ACTIVITY_OPEN", Bound(this, &UIMainGroupController::OnActivityOpen));
    ContactUsModel::Instance().CheckAnswer();
}

// Undoes what belongs to the time the screen is open: the listener for new events and the
// entrances that UpdateActivity has bound. The listeners from PrivateAwake aren't touched here.
void UIMainGroupController::OnCloseWindow(bool) {
    EventDispatcher::Instance().RemoveEventListener("ACTIVITY_OPEN",
                                                    Bound(this, &UIMainGroupController::OnActivityOpen));
    UnBindActivityEntrance();
}

// The home stays. From a look at the room alone, or out of an inner one, there is a way back.
bool UIMainGroupController::OnBack() {
    if (UIDecorationMainController::Status() != UIDecorationMainController::DecoStatus::Preview)
        return TakeWayOut();
    // In the preview, going back only ends the preview; the ways out bound in PrivateAwake are not
    // tried.
    SetPreview(false);
    return true;
}

void UIMainGroupController::Refresh() {
    SetText("Root/Bottom/MsgUI/BtnNextGoToLevel/Normal/Text",
            std::to_string(InGameLevelSubSystem::Instance().GetCurLevelCount()));
    UpdateEntries();
    ShowExit2Room();
}

// ---- Into a level ----

void UIMainGroupController::InviteToPlay(bool invites) {
    // Both the usual play button and the one in the event's room get the same state, so each
    // animator needs an Invite and a Rest.
    UIMainGroupController* screen = Instance();
    if (!screen) return;
    for (const char* button : {"Root/Bottom/MsgUI/BtnNextGoToLevel",
                               "Root/BottomActivityRoom/ValentineDay/BtnPoint/BtnValentineDay"})
        screen->GetItem<Animator>(button)->Play(invites ? "Invite" : "Rest");
}

void UIMainGroupController::PlayGame() {
    if (UIMainGroupController* screen = Instance()) screen->onButtonGoToTinyGame();
}

void UIMainGroupController::GuideStartGame(const std::string&) {
    // Every tap by the guide is counted, and the first lesson's once more under its own event.
    // Both are sent before CanStart is asked, so they count the tap and not a level begun.
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_GUIDE_MAIN_TAP_PLAY);
    constexpr int firstPlay = 1061;  // The lesson that leads into the first level.
    if (GuideSubSystem::Instance().CurGuideTrigger() == firstPlay)
        MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_GUIDE_GUIDE_MAIN_TAP_PLAY_1061);
    onButtonGoToTinyGame();
}

// Not before the player has arrived, nor twice.
bool UIMainGroupController::CanStart() const {
    // StartLevel raises a curtain, so a second tap during the transition fails here. The entry
    // methods ask this before they make a sound or fill in a level.
    return ButtonClickEnable && !UITransitionController::CurInstance();
}

// A player who has won every level hears once in a run why he knows those that come now. Then he plays.
static bool TellThatLevelsReturn() {
    static bool isTold = false;
    if (isTold || !InGameLevelSubSystem::Instance().ReachMaxLimit()) return false;
    // Set before the window opens, because its callback PlayGame comes through here again and must
    // pass this time.
    isTold = true;
    // True makes the caller stop and leave the start to the window's callback. If no window opens
    // the result is false, and the level begins without the explanation.
    return UIManager::Instance().OpenTovelingWindow(UINameConst::UIComingSoon, UIWindowLayer::Waiting,
                                                    UIWindowType::PopupTip,
                                                    {Callback<>(UIMainGroupController::PlayGame)});
}

void UIMainGroupController::onButtonGoToTinyGame() {
    if (!CanStart()) return;
    PlayClick();
    if (TellThatLevelsReturn()) return;
    const Room* room = RoomManager::Instance().CurrentInRoom();
    // Room 1 with 0 finished nodes asks for furniture and starts nothing; with 1 finished node the
    // player passes on to the check of his energy.
    if (room && room->Id() == 1 && room->Data().GetFinishedNodeCount() == 0) return AskForFurniture();
    // Of the ways into a level here, this is the one that looks at the energy. An empty store ends
    // in the offer, before any level is filled in.
    if (EnergyModel::Instance().IsEnergyEmpty()) return CurrencyUtils::OfferEnergy();
    // False stands for the usual level, true for the event's. It has to come before StartLevel,
    // which takes no level of its own.
    CommonUtils::FillNextGameLevel(false);
    StartLevel();
}

// In his first room the player learns first what the coins are for.
void UIMainGroupController::AskForFurniture() {
    NoticeUIData notice;
    notice.DescString = LocalizationManager::Instance().GetLocalizedString("&key.Guide_text_1000");
    notice.OKButtonText = LocalizationManager::Instance().GetLocalizedString("&key.UI_button_ok");
    notice.HasCloseButton = false;
    CommonUtils::OpenCommonConfirmWindow(notice);
}

void UIMainGroupController::onButtonGoToActivityLevel() {
    if (!CanStart()) return;
    PlayClick();
    const auto& events = ActivitySubSystem::Instance();
    SceneObject* button = GetItem("Root/Bottom/MsgUI/BtnActivity");
    // When the event's level can't be played, it shows its tip at the button instead. Without the
    // button there is no place for one, and nothing happens.
    if (!events.ShouldPlayActivityLevel()) return button ? events.TipPlayActivityLevel(*button) : void();
    CommonUtils::FillNextGameLevel(true);
    StartLevel();
}

void UIMainGroupController::PlayLevelTrainGame(int day_index, int level_id, int play_state) {
    if (!CanStart()) return;
    PlayClick();
    // The day, level and state go in here, in place of FillNextGameLevel; from there the way is
    // the same as for the other levels.
    CommonUtils::FillLevelTrainChallenge(day_index, level_id, play_state);
    StartLevel();
}

// A player who begins a level in the room of an event comes back there.
static void RememberEventRoom() {
    const Room* room = RoomManager::Instance().CurrentInRoom();
    auto* home = dynamic_cast<SceneFsmHome*>(SceneFsm::Instance().GetState(SceneType::Home));
    // The cast gives null if the state registered for the home is of another type; then, or
    // without a room, nothing is noted.
    if (room && home) home->SetReturnActivity(ActivitySubSystem::Instance().EventOfRoom(room->Id()));
}

// The windows that are open now belong to the home; the curtain outlives them.
void UIMainGroupController::StartLevel() {
    // The room has to be read while the player still stands in it, so this comes before the
    // curtain and the change of scene.
    RememberEventRoom();
    UIManager::Instance().SaveExistWindows();
    // The callback captures nothing of this screen, so it can run even if the window is gone by
    // then. TapPlayTile comes before the scene changes.
    UITransitionController::Show([] {
        InGameLevelSubSystem::Instance().TapPlayTile();
        SceneFsm::Instance().ChangeScene(SceneType::TileGame, {});
    });
}
