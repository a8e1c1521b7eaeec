/*
 * Brings windows to the screen and takes them away again. Opening finds the window or has it made,
 * settles its place on the stack and in its layer, and only then calls OpenWindow. A single close
 * ends in EndClose, and many together go through CloseAtOnce; both tell a window before they
 * destroy it and leave the callbacks for last. Windows run code of their own during these steps
 * and may open or close others, so they are held in Refs that are tested again afterwards.
 */
#include "ui/UIManager.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>

#include "config/localization/LocalizeRichText.h"
#include "engine/ui/Slider.h"
#include "ui/ConflictDialogManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/UITouchMaskController.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(UIManager);

// The windows of the home, with the layer that each opens on.
const std::unordered_map<std::string, UIWindowLayer> homeWindows = {
    {UINameConst::UIDecorationMain, UIWindowLayer::Normal},
    {UINameConst::UIMainGroup, UIWindowLayer::Normal},
    {UINameConst::UIInDeveloping, UIWindowLayer::Tips},
    {UINameConst::UIWaiting, UIWindowLayer::Waiting},
    {UINameConst::UIMsgBox, UIWindowLayer::Tips},
    {UINameConst::UIMsgBoxWithTexture, UIWindowLayer::Tips},
    {UINameConst::UICurrencyGroup, UIWindowLayer::Normal},
    {UINameConst::UIStory, UIWindowLayer::ForeGround},
    {UINameConst::UIContactUs, UIWindowLayer::Tips},
    {UINameConst::UIRateUs, UIWindowLayer::Tips},
    {UINameConst::UITipBox, UIWindowLayer::Effect},
    {UINameConst::UITransition, UIWindowLayer::Effect},
    {UINameConst::UIThanksGivingTransition, UIWindowLayer::Effect},
    {UINameConst::UIChristmasTransition, UIWindowLayer::Effect},
    {UINameConst::UIValentineTransition, UIWindowLayer::Effect},
    {UINameConst::UISaveProgress, UIWindowLayer::Tips},
    {UINameConst::UIDailyTask, UIWindowLayer::ForeGround},
    {UINameConst::UINotice3, UIWindowLayer::Notice},
    {UINameConst::UINotice, UIWindowLayer::Waiting},
    {UINameConst::UILogin, UIWindowLayer::Normal},
    {UINameConst::GameShopPanel, UIWindowLayer::Normal},
    {UINameConst::TipReward, UIWindowLayer::Tips},
    {UINameConst::Notice4, UIWindowLayer::Tips},
    {UINameConst::FBLoginFirst, UIWindowLayer::Tips},
    {UINameConst::Settings, UIWindowLayer::Tips},
    {UINameConst::Mail, UIWindowLayer::Notice},
    {UINameConst::InviteBackground, UIWindowLayer::Tips},
    {UINameConst::UIBuyEnergy, UIWindowLayer::Tips},
    {UINameConst::UIComingSoon, UIWindowLayer::Waiting}};

// Whether the lower window may stay open under the upper one.
bool AreFriends(const UIWindow& upper, const UIWindow& lower) {
    // Only the upper window's list is asked, so friendship can be one-sided: A may tolerate B
    // beneath it while B doesn't tolerate A.
    const auto friends = ConflictDialogManager::Instance().GetFrinends(upper.WindowName());
    return std::ranges::find(friends, lower.WindowName()) != friends.end();
}

// Collects all callbacks before the first one runs, so none of them can disturb the loop over the
// list.
void CallAll(const std::vector<Callback<>>& callbacks) {
    Signal<> all;
    for (const auto& callback : callbacks) all.Add(callback);
    all();
}

}  // namespace

// ---- Opening ----

UIWindow* UIManager::Open(const std::string& path, const std::string& folder, UIWindowLayer layer,
                          UIWindowType type, const Args& objs) {
    const Ref<UIWindow> window = FindOrCreate(path, folder, layer, type);
    // Fixed windows get a place in their layer but none on the stack, so they neither push others
    // out nor are closed by those that open.
    if (window && type != UIWindowType::Fixed) PutOnStack(window, type);
    // Windows that had to go have called back, and one of them may have closed this one again.
    if (window && layer != UIWindowLayer::None) LayerListInsertWindow(*window);
    return Show(window, objs);
}

UIWindow* UIManager::OpenAtHome(const std::string& path, const Args& objs) {
    const auto known = homeWindows.find(path);
    if (known == homeWindows.end()) {
        DebugUtil::LogError("Create ui fail: {0}, no windows info inited", path);
        return nullptr;
    }
    // The stack is never touched here, so DropPopups passes these windows by, while
    // CloseAllWindows still finds them among all windows.
    const Ref<UIWindow> window =
        FindOrCreate(path, PathManager::uiTemplatePathUnderExport, known->second, UIWindowType::PopupTip);
    if (window) LayerListInsertWindow(*window);
    return Show(window, objs);
}

UIWindow* UIManager::Show(const Ref<UIWindow>& window, const Args& objs) {
    if (window) window->OpenWindow(objs);
    // The pointer is taken only after opening, so a window that has gone in the meantime comes
    // back as null.
    return window.Get();
}

// While the window is being made it may open others, so nothing found before that still counts afterwards.
Ref<UIWindow> UIManager::FindOrCreate(const std::string& path, const std::string& folder, UIWindowLayer layer,
                                      UIWindowType type) {
    while (EndLeaving(path)) continue;
    // A window that exists keeps the layer and type it was made with; the arguments count only for
    // a new one. The loop above repeats because ending a good-bye runs callbacks, and these may
    // have opened the same path and begun to close it again.
    if (UIWindow* known = Find(path)) return known;
    if (!HasClass(path)) {
        DebugUtil::LogError("There is no window {0}", path);
        return nullptr;
    }

    const Ref<UIWindow> window = UIRoot::Instance().CreateWindow(path, folder);
    if (!window) {
        DebugUtil::Log("Create ui fail: {0}", path);
        return nullptr;
    }
    window->mWindowName_ = path;
    window->m_WindowType_ = type;
    window->uiWindowLayer_ = layer;
    // Find goes by the name, so that is set before the window joins the list. Windows opened while
    // this one was being made stand before it.
    mMemoryWindows_.push_back(window);
    return window;
}

// A window that is on the stack already comes back by the end of those above it. A new one takes the place of
// the topmost, unless that one is its friend, or covers it.
void UIManager::PutOnStack(const Ref<UIWindow>& window, UIWindowType type) {
    auto& stack = mStackWindows_;
    Windows closing;
    if (const auto known = std::ranges::find(stack, window); known != stack.end()) {
        // With A, B, C on the stack, opening A again leaves A alone there and closes C, then B.
        closing.assign(known + 1, stack.end());
        stack.erase(known + 1, stack.end());
    } else {
        // Windows that have gone leave empty entries; without this the last one could be empty
        // when it is asked for its name below.
        std::erase(stack, nullptr);
        // Only a Normal window pushes the topmost out: opening C over A, B leaves A, C unless B is
        // a friend of C. Other types just go on top.
        if (type == UIWindowType::Normal && !stack.empty() && !AreFriends(*window, *stack.back())) {
            closing = {stack.back()};
            stack.pop_back();
        }
        stack.push_back(window);
    }
    // The stack is in its final state before anything closes, because closing can change it again.
    // Those closed here are off it already, so EndClose doesn't take them for the topmost and
    // uncovers nothing.
    for (const auto& above : std::views::reverse(closing))
        if (above) above->CloseWindowWithinUIMgr(true);
}

void UIManager::LayerListInsertWindow(UIWindow& window) {
    auto& layer = _layerList_[int(window.WindowLayer())];
    // Taking out the window's old entry first means that a second call moves it to the top of its
    // layer instead of listing it twice.
    std::erase_if(layer, [&](const auto& other) { return !other || other == &window; });
    layer.push_back(&window);

    // Numbers run on through all layers, from the lowest up. If the first place is 2 and the
    // layers hold two windows and one, they get 2, 3 and 4.
    std::size_t place = UIRoot::Instance().FirstWindow();
    for (const Windows& windows : _layerList_)
        for (const auto& each : windows)
            if (each) each->Owner().SetSiblingIndex(place++);
}

// ---- Closing ----

bool UIManager::CloseWindow(const std::string& path, bool destroy) {
    // A good-bye that destroys leaves nothing for Find, yet the call has closed a window, so
    // wasLeaving makes it true. After one that only hides, the window is still found and is closed
    // again, this time with the caller's choice of destroy.
    const bool wasLeaving = EndLeaving(path);
    UIWindow* window = Find(path);
    if (window) window->CloseWindowWithinUIMgr(destroy, {}, true);
    return window || wasLeaving;
}

// Ends the good-bye of the window at this path now; false when there is none.
bool UIManager::EndLeaving(const std::string& path) {
    UIWindow* window = Find(path);
    if (!window || !window->leaving_ || window->leaving_->isOver) return false;
    EndClose(window, window->leaving_);
    return true;
}

void UIManager::EndClose(const Ref<UIWindow>& window, Leaving leaving) {
    // A good-bye can be ended from several places; only the first to come here does the work, and
    // the callback runs once.
    if (std::exchange(leaving->isOver, true)) return;
    leaving->quiet.Release();
    if (window) {
        // From here on its path is free for a new one.
        if (leaving->destroys) Forget(*window);
        // The window is told while its objects still exist. Whether it is on top is asked only
        // afterwards, as it may have opened or closed others on being told.
        window->TellClosed(leaving->destroys);
        const bool wasOnTop = !mStackWindows_.empty() && mStackWindows_.back() == window;
        if (leaving->destroys) {
            window->Owner().Destroy();
        } else {
            window->HideUI();
            window->leaving_ = nullptr;
        }
        // A window further down keeps its entry. If it was destroyed, the entry becomes empty and
        // is dropped by Uncover or PutOnStack later.
        if (wasOnTop) mStackWindows_.pop_back(), Uncover();
    }
    // This comes last, when the window below is back, and it runs even if the window itself has
    // gone.
    CallAll({leaving->callback});
}

// Shows the next window of the stack again.
void UIManager::Uncover() {
    while (!mStackWindows_.empty() && !mStackWindows_.back()) mStackWindows_.pop_back();
    // A window that is itself saying good-bye isn't shown again; its own EndClose uncovers the
    // next one.
    if (!mStackWindows_.empty() && !mStackWindows_.back()->leaving_) mStackWindows_.back()->ReloadWindow();
}

void UIManager::Forget(const UIWindow& window) {
    // Sweeps out empty entries along with the window. The stack is left to the callers, since
    // EndClose must first see whether the window was on top.
    const auto isIt = [&](const auto& other) { return !other || other == &window; };
    std::erase_if(mMemoryWindows_, isIt);
    std::erase_if(_layerList_[int(window.WindowLayer())], isIt);
}

void UIManager::CloseAllWindows() {
    // The stack comes first, from the top down, then all other windows in the order in which they
    // were made.
    Windows all(mStackWindows_.rbegin(), mStackWindows_.rend());
    for (const auto& window : mMemoryWindows_)
        if (std::ranges::find(all, window) == all.end()) all.push_back(window);
    const auto owed = CloseAtOnce(all);
    // The masks are released before the callbacks run, so a callback that takes a new one keeps
    // it.
    UITouchMaskController::ReleaseAll();
    CallAll(owed);
}

void UIManager::SaveExistWindows() {
    // Replaces what was remembered before. Windows that go during the trip leave empty Refs, which
    // CloseAtOnce skips.
    m_SavedWindows_ = mMemoryWindows_;
    // The mask goes with the last who needs it.
    std::erase_if(m_SavedWindows_, [](const auto& window) {
        return !window || window->WindowName() == UINameConst::UITouchMask;
    });
}

// The list is emptied before anything closes, so windows saved by a callback are not lost.
void UIManager::RemoveSavedWindows() { CallAll(CloseAtOnce(std::exchange(m_SavedWindows_, {}))); }

// All leave the books before the first one closes, so whatever they open meanwhile stays. Gives back the
// callbacks that they owe, to be called last for the same reason.
std::vector<Callback<>> UIManager::CloseAtOnce(const Windows& windows) {
    for (const auto& window : windows) {
        if (!window) continue;
        Forget(*window);
        std::erase(mStackWindows_, window);
    }
    std::vector<Callback<>> owed;
    for (const auto& window : windows) {
        if (!window) continue;
        // Every window gets a record of its leaving, so that a close asked for while it is being
        // told finds isOver set and does nothing. One that was already saying good-bye keeps its
        // record, and with it the callback it owes.
        if (!window->leaving_) window->leaving_ = std::make_shared<UIWindow::Leaving>();
        const Leaving leaving = window->leaving_;
        if (std::exchange(leaving->isOver, true)) continue;
        owed.push_back(leaving->callback);
        leaving->quiet.Release();
        window->TellClosed(true);
        window->Owner().Destroy();
    }
    return owed;
}

bool UIManager::Back() {
    // Works on a copy, because OnBack may open or close windows and so change the layers. A window
    // that returns false passes the key on to the next one below.
    Windows seen;
    for (const Windows& layer : _layerList_) seen.insert(seen.end(), layer.begin(), layer.end());
    for (const auto& window : std::views::reverse(seen))
        if (window && !window->leaving_ && window->Owner().IsActive() && window->OnBack()) return true;
    return false;
}

// ---- Finding ----

UIWindow* UIManager::Find(const std::string& path) const {
    // Hidden and leaving windows are found as well; GetOpenedWindowByPath sorts those out.
    for (const auto& window : mMemoryWindows_)
        if (window && window->WindowName() == path) return window.Get();
    return nullptr;
}

UIWindow* UIManager::GetOpenedWindowByPath(const std::string& path) const {
    UIWindow* window = Find(path);
    return window && !window->leaving_ && window->Owner().IsActive() ? window : nullptr;
}

// ---- The loading screen ----

void UIManager::ShowLoading() {
    if (SceneObject* screen = UIRoot::Instance().mUILoading.Get()) screen->SetActive(true);
}

void UIManager::HideLoading() {
    if (SceneObject* screen = UIRoot::Instance().mUILoading.Get()) screen->SetActive(false);
}

void UIManager::SetLoadingPercent(float percent) {
    const SceneObject& screen = *UIRoot::Instance().mUILoading;
    // The bar runs from 0 to 1 and the text shows one decimal: 42.5 sets the bar to 0.425 and
    // writes "42.5%".
    if (Slider* bar = screen.GetAt<Slider>("Slider")) bar->Set(percent * 0.01f);
    if (auto* text = screen.GetAt<LocalizeRichText>("Slider/progressinfo"))
        text->SetText(fmt::format("{:.1f}%", percent), true);
}
