/*
 * Carries a window through its life, from opening to leaving, and finds the classes that serve
 * paths. UIManager drives it: OpenWindow shows the window and runs its hooks, and
 * CloseWindowWithinUIMgr starts a close that ends in UIManager::EndClose, at once or after
 * "UIDisappear". A close in progress is held in leaving_, which makes the window count as closed
 * from that moment. Hooks of single windows run inside Guarded, so that a failing one does not
 * stop the steps behind it.
 */
#include "ui/UIWindow.h"

#include <algorithm>

#include "config/localization/LocalizeRichText.h"
#include "core/audio/AudioManager.h"
#include "engine/time/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Toggle.h"
#include "ui/Global.h"
#include "ui/UIManager.h"
#include "ui/UIRoot.h"
#include "util/DebugUtil.h"

namespace {

// Used both to start the state and to recognise it in EndLater. If the two differed, the wait
// would end at once and cut the animation off.
constexpr const char* UI_ANI_DISAPPEAR = "UIDisappear";

}  // namespace

void UIWindow::Guarded(const std::function<void()>& step) {
    try {
        step();
    } catch (...) {
        LogCaught("a window");
    }
}

// ---- Coming ----

void UIWindow::Created() {
    Global::SetLocal(Owner());
    m_Animator_ = Owner().Get<Animator>();
    // The animator may sit on the window itself or one step down on "Root"; the window's own goes
    // first.
    if (!m_Animator_) m_Animator_ = Owner().GetAt<Animator>("Root");
    if (m_Animator_) m_DiamondAni_ = Owner().GetAt<Animator>("DiamondButton");
    // Windows come and go while the game's time stands still, too.
    for (const auto& animator : {m_Animator_, m_DiamondAni_})
        if (animator) animator->realTime = true;
    // Comes last, so the window's own setup already finds the animators. It is not guarded here:
    // an exception goes on to the caller.
    PrivateAwake();
}

void UIWindow::OpenWindow(const Args& objs) {
    ShowUI();
    Guarded([&] { OnOpenWindow(objs); });
    if (!IsWindowOpened()) return;  // The window had nothing to say, and has closed itself.
    Guarded([&] { AfterOpen(); });
    OpenWindowAudio();
    // A window that was hidden and opened again may still have the earlier wait running, which
    // would tell it too early that it has appeared.
    appearing_.Stop();
    // Without an animator the wait is 0 seconds and ends with the current frame.
    appearing_ = Start(TellAppeared(m_Animator_ ? m_Animator_->Length() : 0));
}

// At the end of a frame, when the animation's last events have been told.
Routine UIWindow::TellAppeared(float seconds) {
    // Real seconds, to match the animators, which run on real time as well.
    Wait wait = RealSeconds(seconds);
    wait.moment = Wait::Moment::EndOfFrame;
    co_await wait;
    OnAppearAnimFinished();
}

void UIWindow::OpenWindowAudio() {
    if (isPlayDefaultOpenAudio) PlaySound("sfx_panel_in");
}

// Shows the window again without sound, arguments or OnOpenWindow, since it was only covered.
void UIWindow::ReloadWindow() {
    ShowUI();
    Guarded([&] { OnReloadWindow(); });
}

void UIWindow::ShowUI() {
    mIsOpen_ = true;
    Owner().SetActive(true);
}

void UIWindow::HideUI() {
    mIsOpen_ = false;
    Owner().SetActive(false);
    if (auto* group = Owner().Get<CanvasGroup>()) group->interactable = true;  // For the next time.
}

// ---- Going ----

void UIWindow::CloseWindowWithinUIMgr(bool destroy, Callback<> callback, bool fast) {
    auto& manager = UIManager::Instance();
    // A fast close during a slow one ends the first close now, with the first one's destroy and
    // callback. Those of the second call are dropped.
    if (leaving_ && fast) return manager.EndClose(this, leaving_);
    if (leaving_) return;

    CloseWindowAudio();
    leaving_ = std::make_shared<Leaving>(Leaving{.destroys = destroy, .callback = std::move(callback)});
    appearing_.Stop();
    // With no animation to wait for, the close is over before this returns, just as with `fast`.
    if (fast || !PlayDisappear()) return manager.EndClose(this, leaving_);
    // Switches off the window's own buttons, while the hold below stops taps on everything else.
    Owner().GetOrAdd<CanvasGroup>().interactable = false;
    leaving_->quiet = TouchMaskHold::Take();
    // On the root, since nobody can hide that.
    UIRoot::Instance().Start(EndLater(this, leaving_));
}

bool UIWindow::PlayDisappear() {
    // A hidden window has nothing to fade out, so false makes the caller end the close
    // immediately.
    if (!mIsOpen_ || !m_Animator_ || !m_Animator_->Play(UI_ANI_DISAPPEAR)) return false;
    if (m_DiamondAni_) m_DiamondAni_->Play(UI_ANI_DISAPPEAR);
    return true;
}

Routine UIWindow::EndLater(Ref<UIWindow> window, std::shared_ptr<Leaving> leaving) {
    // Ends also when the animator is gone, has stopped, or has gone over to another state, so the
    // close cannot hang on an animation that never reaches its end. The animator is copied, so the
    // check does not need the window.
    co_await Until([animator = window->m_Animator_] {
        return !animator || !animator->IsRunning() || animator->Current() != UI_ANI_DISAPPEAR ||
               animator->Done() >= 1;
    });
    UIManager::Instance().EndClose(window, leaving);
}

void UIWindow::CloseWindowAudio() {
    if (isPlayDefaultCloseAudio && mIsOpen_) PlaySound("sfx_panel_out");
}

void UIWindow::TellClosed(bool destroy) {
    // Two separate guards: AfterClose still runs when OnCloseWindow throws.
    Guarded([&] { OnCloseWindow(destroy); });
    Guarded([&] { AfterClose(); });
}

bool UIWindow::OnBack() {
    // The result is ignored on purpose: even without a way out the key counts as used, and no
    // window behind gets it.
    TakeWayOut();
    return true;
}

// ---- Buttons ----

SceneObject* UIWindow::BindEvent(std::string_view target, Callback<> action, const SceneObject* par,
                                 bool playAudio) {
    SceneObject* child = (par ? par : &Owner())->Find(target);
    if (!child) DebugUtil::LogError("未找到　{0}/{1}: the template has no such child", Owner().name, target);
    Button* button = child ? child->Get<Button>() : nullptr;
    if (!button) return child;
    // Handlers add up, so binding the same button twice runs both actions with one tap. The click
    // sound is added before the action.
    if (playAudio) button->tapped.Add(PlayClick);
    button->sound.clear();  // Its template's, for those that no window binds.
    button->tapped.Add(std::move(action));
    return child;
}

SceneObject* UIWindow::BindWayOut(std::string_view target) {
    return BindWayOut(target, Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
}

SceneObject* UIWindow::BindWayOut(std::string_view target, Callback<> action, bool playAudio) {
    SceneObject* child = BindEvent(target, std::move(action), nullptr, playAudio);
    // The order of binding is the order in which the back key tries them.
    if (Button* button = child ? child->Get<Button>() : nullptr) waysOut_.push_back(button);
    return child;
}

bool UIWindow::TakeWayOut() {
    // Passes over buttons that are gone, hidden or switched off. If the first way out is hidden
    // and the second is usable, the second is tapped.
    const auto way = std::ranges::find_if(waysOut_, [](const auto& button) {
        return button && button->Owner().IsActive() && button->IsUsable();
    });
    if (way == waysOut_.end()) return false;
    (*way)->Tap();
    return true;
}

void UIWindow::SimulateButtonClick(const std::string& path) {
    const SceneObject* child = Owner().Find(path);
    if (!child) return DebugUtil::LogError("Can't find " + path);
    Button* button = child->Get<Button>();
    if (!button) return DebugUtil::LogError("No button on " + path);
    button->Tap();
}

// ---- Children ----

SceneObject* UIWindowController::TryGetItem(std::string_view key, const SceneObject* parObj) const {
    return (parObj ? parObj : &Owner())->Find(key);
}

SceneObject* UIWindowController::GetItem(std::string_view key, const SceneObject* parObj) const {
    SceneObject* item = TryGetItem(key, parObj);
    // Only logs: the caller still gets null and has to check it.
    if (!item)
        DebugUtil::LogError("GetItem failed, window controller name : {0},  key = {1}", ClassName(), key);
    return item;
}

void UIWindowController::LogMissing(const SceneObject& object, std::string_view component) const {
    DebugUtil::LogError(
        "GetItem failed, window controller name : {0},  game object name = {1}, Component type:{2}",
        ClassName(), object.name, component);
}

void UIWindowController::SetText(std::string_view key, const std::string& text,
                                 const SceneObject* parObj) const {
    // A label without a LocalizeRichText gets one here; a missing child is logged by GetItem and
    // skipped.
    if (SceneObject* label = GetItem(key, parObj)) label->GetOrAdd<LocalizeRichText>().SetText(text, true);
}

Toggle* UIWindowController::BindValueChange(std::string_view key, Callback<bool> onValueChanged,
                                            const SceneObject* parObj) {
    Toggle* toggle = TryGetItem<Toggle>(key, parObj);
    if (!toggle) return nullptr;
    // Drops earlier handlers, so a window may bind again at each opening without running them
    // twice. BindEvent does not do this.
    toggle->changed.Clear();
    toggle->changed.Add(std::move(onValueChanged));
    return toggle;
}

// ---- Classes by their names ----

namespace {

std::vector<const ComponentType*>& WindowClasses() {
    // Registrations in different .cpp files run before main in no fixed order. A static inside the
    // function exists from the first call on, whichever file comes first.
    static std::vector<const ComponentType*> classes;
    return classes;
}

}  // namespace

WindowRegistration::WindowRegistration(ComponentType& type, std::string_view name)
    : ComponentRegistration(type, name) {
    WindowClasses().push_back(&type);
}

std::string WindowRegistration::ClassName(std::string_view path) {
    // "Story/UIYourName" becomes "UIYourNameController".
    return std::string(path.substr(path.rfind('/') + 1)) + "Controller";
}

const ComponentType* WindowRegistration::ClassOf(std::string_view path) {
    const std::string name = ClassName(path);
    // The name has to match letter for letter what REGISTER_WINDOW was given.
    for (const ComponentType* type : WindowClasses())
        if (type->name == name) return type;
    return nullptr;
}
