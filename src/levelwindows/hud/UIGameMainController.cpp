// How far the player is, and the buttons beside the board.

#include "levelwindows/hud/UIGameMainController.h"

#include "activity/ActivitySubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "core/audio/AudioManager.h"
#include "core/audio/KitAudioManager.h"
#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/draw/Label.h"
#include "engine/system/Program.h"
#include "levelwindows/hud/UIGamePropsButton.h"
#include "levelwindows/pause/LeaveQuestion.h"
#include "levelwindows/revive/UIResurgenceController.h"
#include "scenes/SceneStates.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/Props.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/PlayEnd.h"
#include "ui/TouchMaskHold.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIUtils.h"
#include "ui/settings/SoundSwitches.h"
#include "util/CommonMessageReceiver.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIGameMainController);

// OnLevelEnter shows one of these two panels and hides the other. Their inner parts go by the same
// names, so code that starts from target_ works with both.
constexpr const char* plainTarget = "Root/LeftGroup/UITarget";
constexpr const char* targetWithBox = "Root/LeftGroup/UITargetWithBox";

// The chest flies to its slot, and becomes as small as that.
constexpr float boxTime = 0.3f, boxSize = 0.6f;

}  // namespace

// ---- Coming and going ----

void UIGameMainController::PrivateAwake() {
    isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
    m_CollectBannerTr = GetItem("Root/LeftGroup/UILevelInfo/CollectionBanner");
    m_BalloonAni = GetItem<Animator>("BoxWithBalloon");
    // Until a level is entered the plain panel stands in, so target_ already has something to
    // point to.
    target_ = GetItem(plainTarget);
    // Comes after m_BalloonAni is set, because the balloon's callback is hooked to that animator.
    BindButtons();
    // The function is static and looks up the board by itself, so it doesn't need this window to
    // be open.
    Program::AskBeforeClose(&UIGameMainController::AsksBeforeClose);
}

void UIGameMainController::OnOpenWindow(const Args&) {
    instance_ = this;
    auto& events = EventDispatcher::Instance();
    events.AddEvent(M3GameEvent::M3_LEVEL_ENTER, Bound(this, &UIGameMainController::OnLevelEnter));
    events.AddEvent(M3GameEvent::M3_ITEM_CRASH, Bound(this, &UIGameMainController::OnItemCrash));
    events.AddEvent(M3GameEvent::M3_LEVEL_BOX_APPEAR, Bound(this, &UIGameMainController::OnLevelBoxAppear));
    // A prop without a button is skipped. SetData also makes the button show its state.
    for (const Prop& prop : Props())
        if (UIGamePropsButton* button = PropButton(int(prop.id))) button->SetData(int(prop.id), {});
    ApplySkin();
    BalloonReset();
}

void UIGameMainController::OnCloseWindow(bool) {
    auto& events = EventDispatcher::Instance();
    // Each event added in OnOpenWindow is removed here with the same method. A new one has to be
    // entered in both places.
    events.RemoveEvent(M3GameEvent::M3_LEVEL_ENTER, Bound(this, &UIGameMainController::OnLevelEnter));
    events.RemoveEvent(M3GameEvent::M3_ITEM_CRASH, Bound(this, &UIGameMainController::OnItemCrash));
    events.RemoveEvent(M3GameEvent::M3_LEVEL_BOX_APPEAR,
                       Bound(this, &UIGameMainController::OnLevelBoxAppear));
    // Otherwise the hurrying sound could outlast the window.
    StopTip2Sound();
    if (M3GameManager* board = M3GameManager::Instance()) board->HideBar();
    // Another window of this class may have put itself here in the meantime, and its entry must
    // stay.
    if (instance_ == this) instance_ = nullptr;
}

// ---- A level begins ----

void UIGameMainController::OnLevelEnter(const BaseEvent&) {
    const auto& level = LevelDataModel::Instance();
    const auto& chest = level.CurLevelChest;
    CommonUtils::SetVisible(GetItem(plainTarget), !chest);
    CommonUtils::SetVisible(GetItem(targetWithBox), chest.has_value());
    // This must come before everything below that searches from target_, and before
    // RefreshMatchTarget, or the previous level's panel would be filled.
    target_ = GetItem(chest ? targetWithBox : plainTarget);
    if (chest) {
        UIUtils::SetAtlasImage(GetItem<Image>("UIBox/Icon", target_.Get()), "UITileAtlas", chest->pic);
        // The chest that flies and the slot where it lands get the same picture, so the change
        // from one to the other in FlyBox isn't seen.
        UIUtils::SetAtlasImage(GetItem<Image>("Box/Image"), "UITileAtlas", chest->pic);
        CommonUtils::SetVisible(GetItem("UIBox", target_.Get()), false);  // The chest has still to arrive.
    }

    SceneObject* clock = GetItem("TopGroup/TimeGroup", target_.Get());
    const bool isTimed = level.CurLevelType() == LevelType::FastCrash;
    CommonUtils::SetVisible(clock, isTimed);
    m_FastCrashTimeAni = clock ? clock->Get<Animator>() : nullptr;
    // On a level without a clock this is null, and ShowTime and FocusChanged take that as the sign
    // that no time is running.
    m_FastCrashCountDownTimeText = isTimed ? GetItem<LocalizeRichText>("Text", clock) : nullptr;
    // No time left of 0 or more equals -1, so the first frame writes the text. Without this, a
    // level that starts at 60 after one that stopped at 60 would leave the new panel's text
    // unwritten.
    shownTime_ = -1;

    SceneObject* phase = GetItem("MultiPhaseGroup", target_.Get());
    CommonUtils::SetVisible(phase, false);  // So that it begins anew.
    CommonUtils::SetVisible(phase, level.HasPhase1());

    ShowTitle();
    RefreshMatchTarget();
    BalloonReset();
}

void UIGameMainController::ShowTitle() {
    const auto& level = LevelDataModel::Instance();
    std::string title;
    if (level.IsEvent()) {
        // The activity may not be found, and then the title stays empty.
        const Activity* event = ActivitySubSystem::Instance().GetActivity(level.LevelActivityType);
        if (event) title = event->GetInGameTitle();
    } else {
        title = level.IsTrain() ? LocalizationManager::Instance().GetLocalizedString("&key.Train_Bonus")
                                : InGameLevelSubSystem::Instance().GetLevelCountText();
    }
    SetText("Root/LeftGroup/UILevelInfo/Text", title);
    // Only a main level shows the word above its number, so its text sits at the bottom. Other
    // titles have the place to themselves and stand in the middle.
    CommonUtils::SetVisible(GetItem("Root/LeftGroup/UILevelInfo/Word"), level.IsMain());
    if (Label* label = GetItem<Label>("Root/LeftGroup/UILevelInfo/Text"))
        label->place = level.IsMain() ? TextPlace::Bottom : TextPlace::Middle;
}

void UIGameMainController::RefreshMatchTarget() {
    const M3GameManager* board = M3GameManager::Instance();
    if (!board || !target_) return;
    // Tiles go in threes, so the target counts triples: 27 tiles left show "9". The division drops
    // a remainder.
    SetText("TopGroup/MatchGroup/TextTarget", std::to_string(board->Board().LeftItems().size() / 3),
            target_.Get());
}

void UIGameMainController::Phase2() {
    if (auto* phase = GetItem<Animator>("MultiPhaseGroup", target_.Get())) phase->Play("Change");
}

// The flight has to wait for its end, which an event handler can't do, so it runs as a routine.
void UIGameMainController::OnLevelBoxAppear(const BaseEvent&) { Start(FlyBox()); }

Routine UIGameMainController::FlyBox() {
    const Ref<SceneObject> box = GetItem("Box"), slot = GetItem("Root/LeftGroup/UITargetWithBox/UIBox");
    const Ref<SceneObject> icon = GetItem("Icon", slot.Get());
    if (!box || !icon) co_return;
    // Held in a local of the routine, so it lasts over the wait and is given back on leaving,
    // whichever way that happens.
    const TouchMaskHold quiet = TouchMaskHold::Take();
    // The box is a single object used for every chest. Its place is kept so that the next one
    // starts from the same spot.
    const Vec3 start = box->LocalPosition();
    box->SetActive(true);
    // The move and the shrinking run side by side for the same 0.3 seconds, so the chest reaches
    // the slot just as it reaches its size there.
    Tween::MoveWorld(*box, icon->Position(), boxTime);
    Tween::Scale(*box, {boxSize, boxSize, 1}, boxTime);
    co_await Seconds(boxTime);
    // Hidden first and only then put back to its start and full size, so the return isn't seen.
    box->SetActive(false);
    box->SetLocalPosition(start);
    box->SetScale(1);
    // The slot has been hidden since OnLevelEnter and appears only now, in place of the chest that
    // flew.
    slot->SetActive(true);
}

// ---- Every frame ----

void UIGameMainController::LateFrame() {
    ShowTime();
    FollowPause();
    ShowClickEffect();
}

// A new text takes its time to draw, so it is written only when the second has changed.
void UIGameMainController::ShowTime() {
    const M3GameManager* board = M3GameManager::Instance();
    if (!board || !m_FastCrashCountDownTimeText) return;
    const int left = board->FastCrashLeftTime();
    // Stores the new second and compares the old one in a single step, so most frames end here.
    if (std::exchange(shownTime_, left) == left) return;
    // Widened before the multiplication, because an int would overflow from 2,147,484 seconds on.
    // 75 seconds become 75,000 milliseconds.
    m_FastCrashCountDownTimeText->SetText(CommonUtils::ConvertMSDiff2Time(std::int64_t(left) * 1000));
}

// While the clock stands still, it doesn't tick.
void UIGameMainController::FollowPause() {
    // The sound is looked up by its id each frame instead of being kept, since it may be gone by
    // now.
    auto* ticks = isHurrying_ ? QuorraKit::AudioManager::Instance().GetSoundAudio(m_Tip2SoundID) : nullptr;
    if (!ticks) return;
    const bool isPaused = SceneFsmTileGame::Instance().Pause();
    // Acts only when the sound and the game disagree, so a pause is passed on once and not in
    // every frame.
    if (ticks->paused() != isPaused) {
        if (isPaused)
            ticks->Pause();
        else
            ticks->Resume();
    }
}

// ---- The game's window ----

// Behind another window the clock would run on unseen.
void UIGameMainController::FocusChanged(bool focused) {
    // Only a level with a clock takes a break by itself, and not while the guide is running.
    // OnBack presses the stop button, which ignores the press if the game is already paused or the
    // level is about to end.
    if (!focused && m_FastCrashCountDownTimeText && !GuideSubSystem::Instance().IsRunning()) OnBack();
}

// A player who closes the game while a level can still be won is asked like one who goes home. If he closes
// it once more, he means it.
bool UIGameMainController::AsksBeforeClose() {
    const M3GameManager* board = M3GameManager::Instance();
    // A board without layers has no level on it yet, so there would be nothing to lose.
    const bool hasBegun = board && !board->Board().Layers().empty();
    // An open question means that he has been asked already, so false lets the second attempt
    // through.
    if (LeaveQuestion::IsOpen() || !hasBegun || LevelDataModel::Instance().IsOver()) return false;
    // True only if the question really came up. If the window can't be opened, the player isn't
    // kept from closing the game.
    return UIManager::Instance().OpenWindow(LeaveQuestion::Path(), {true}) != nullptr;
}

// ---- Buttons ----

void UIGameMainController::BindButtons() {
    LeadTo(
        "Root/RightGroup/StopButton", [] { return UINameConst::UIGamePause; }, true);
    // Unlike the stop button, this one also works while the game is paused.
    LeadTo("Root/RightGroup/EditButton", &LeaveQuestion::Path, false);
    // The header only declares SoundSwitches. A shared_ptr can hold such a type, as it learns
    // here, where the full type is known, how to delete it.
    switches_ = std::make_shared<SoundSwitches>(GetItem("Root/RightGroup"));
    for (const char* image : {"Image", "Image2"})
        BindEvent(std::string("BoxWithBalloon/ButtonTargetGraphic/") + image,
                  Bound(this, &UIGameMainController::OnBalloonClick), nullptr, false);
    // The icon makes way when the animation reports that the balloon is down, not when it starts.
    // BalloonReset shows the icon again.
    if (m_BalloonAni)
        CommonMessageReceiver::GetReceiver(m_BalloonAni->Owner())
            .HookAniCB("BalloonDown", Bound(this, [this] {
                           CommonUtils::SetVisible(GetItem("Root/LeftGroup/Icon"), false);
                       }));
}

void UIGameMainController::LeadTo(const char* button, const char* (*window)(), bool isOnlyInPlay) {
    // Both values are copied into the handler, which lives on after LeadTo has returned. The
    // window's name is asked for at the tap, so it can depend on the state at that moment.
    const auto open = [window, isOnlyInPlay] {
        // Checked before the click sound, so a tap that does nothing makes no sound either.
        if (PlayEnd::Instance().IsNear()) return;
        if (isOnlyInPlay && SceneFsmTileGame::Instance().Pause()) return;
        PlayClick();
        UIManager::Instance().OpenWindow(window());
    };
    BindEvent(button, Bound(this, open), nullptr, false);
}

// ---- Props ----

UIGamePropsButton* UIGameMainController::PropButton(int propId) const {
    const Prop* prop = FindProp(propId);
    // Null for an unknown prop as well as for one without a button, so every caller checks before
    // use.
    return prop && prop->button ? GetItem<UIGamePropsButton>(prop->button) : nullptr;
}

void UIGameMainController::HintItem(int propId) {
    if (UIGamePropsButton* button = PropButton(propId)) button->Sway();
}

void UIGameMainController::PlayAddEffect(int propId) {
    // Static, because props can also be received where no level is shown. Then there is no
    // instance and nothing happens.
    UIGamePropsButton* button = instance_ ? instance_->PropButton(propId) : nullptr;
    if (button) button->ShowAdd();
}

// ---- The guide ----

void UIGameMainController::GuideSelectItem(const std::string& tile) {
    if (M3GameManager* board = M3GameManager::Instance())
        board->ManualClickItem(CommonUtils::StringToInt(tile));
}

void UIGameMainController::GuideUseProp(const std::string& prop) {
    // Goes straight to the use, past the checks for lock, pause and end of play that a tap has to
    // pass.
    if (UIGamePropsButton* button = PropButton(CommonUtils::StringToInt(prop))) button->GuideUse();
}

void UIGameMainController::GuidePopPause() { UIManager::Instance().OpenWindow(UINameConst::UIGamePause); }

// The window comes with the second frame.
void UIGameMainController::GuideResurrect(const std::string& how) {
    InGameLevelSubSystem::Instance().SkipLevelFailOnce();
    LevelDataModel::Instance().GameResurrect();
    // The text is copied into the delayed work, which runs after this call has returned. The
    // window is looked up only then, and if it isn't open, the parameter is dropped.
    Start(CommonUtils::DelayWorkFrame(2, [how] {
        auto& windows = UIManager::Instance();
        if (auto* revive = windows.GetOpenedWindowByPath<UIResurgenceController>(UINameConst::UIResurrect))
            revive->SetGuideParam(how);
    }));
}
