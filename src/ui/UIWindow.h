#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "framework/Args.h"
#include "ui/TouchMaskHold.h"

class Animator;
class Button;
class Toggle;

// What lies over what, whenever it was opened.
enum class UIWindowLayer {
    None,
    BackGround,
    Normal,
    ForeGround,
    Tips,
    Notice,
    Currency,
    Guide,
    Effect,
    Waiting,
    Max
};

// What a window does to the one that is open: take its place, cover it, or leave it alone.
enum class UIWindowType { Normal, PopupTip, Fixed };

// Every screen and popup of the game. A window is a template, and a controller of this kind on its root that
// finds its children and binds its buttons in PrivateAwake. It opens through UIManager, and closes itself
// with CloseWindowWithinUIMgr. Its template may have the states "UIAppear", the first one, and "UIDisappear".
//
// A close belongs to one window: from its start that one takes no taps, counts as closed, and overlooks
// whoever wants to close it once more, callback included. So a second tap has no second result.
class UIWindow : public Component {
public:
    const std::string& WindowName() const { return mWindowName_; }  // Its path.
    UIWindowType WindowType() const { return m_WindowType_; }
    UIWindowLayer WindowLayer() const { return uiWindowLayer_; }
    // Whether the player can use it: shown, and not on its way out.
    bool IsWindowOpened() const { return mIsOpen_ && !leaving_; }

    // Lets the window leave; without `destroy` it is only hidden, and the next open shows it again. The
    // callback runs once, when it has gone: it copies what it needs. `fast` leaves out "UIDisappear"; then
    // all is over when this returns.
    void CloseWindowWithinUIMgr(bool destroy = false, Callback<> callback = {}, bool fast = false);

    // Taps the button at this path, as the player would. The guide and animations call it by name.
    void SimulateButtonClick(const std::string& path);
    METHODS(UIWindow, SimulateButtonClick)

    void Created() override;

protected:
    // ---- What each window does in its own way ----

    // Made, and nothing else: it has no name yet, and no arguments.
    virtual void PrivateAwake() = 0;
    // Shown, each time. Whoever opens it sets data and handlers only after this.
    virtual void OnOpenWindow(const Args& objs) {}
    // "UIAppear" has ended; without one, at the end of the frame in which it opened.
    virtual void OnAppearAnimFinished() {}
    // The window above it has gone.
    virtual void OnReloadWindow() {}
    virtual void OnCloseWindow(bool destroy) {}
    // What a whole kind of windows has in common. They come after the two above, so no window has to call
    // them; the first one only for those that stay open.
    virtual void AfterOpen() {}
    virtual void AfterClose() {}
    // The back key; true when it was for this window, and nobody behind it hears of it. It does what the way
    // out of the window does. Without one it does nothing: then the player has to choose, or to wait.
    virtual bool OnBack();
    virtual void OpenWindowAudio();

    // A window that wants silence, or another sound, switches these off in PrivateAwake.
    bool isPlayDefaultOpenAudio = true;
    bool isPlayDefaultCloseAudio = true;

    // Lets the button at this path, below the window or another object, do this with a click. None, with an
    // error line, when there is no such child.
    SceneObject* BindEvent(std::string_view target, Callback<> action = {}, const SceneObject* par = nullptr,
                           bool playAudio = true);

    // Binds a way out of the window, which closes it for good unless something else is asked for. The back
    // key takes the first of them that the player could tap.
    SceneObject* BindWayOut(std::string_view target);
    SceneObject* BindWayOut(std::string_view target, Callback<> action, bool playAudio = true);
    // Takes the first of them; false when there is none now.
    bool TakeWayOut();

    // Does something that must not hold up the others, nor the taps, when it fails.
    static void Guarded(const std::function<void()>& step);

private:
    friend class UIManager;

    // A close from its start to its end.
    struct Leaving {
        bool destroys = false;
        Callback<> callback;
        TouchMaskHold quiet;  // While "UIDisappear" plays.
        bool isOver = false;
    };

    void OpenWindow(const Args& objs);
    void ReloadWindow();
    void TellClosed(bool destroy);
    void CloseWindowAudio();
    void ShowUI();
    void HideUI();

    bool PlayDisappear();
    static Routine EndLater(Ref<UIWindow> window, std::shared_ptr<Leaving> leaving);
    Routine TellAppeared(float seconds);

    std::string mWindowName_;
    UIWindowType m_WindowType_ = UIWindowType::PopupTip;
    UIWindowLayer uiWindowLayer_ = UIWindowLayer::None;
    bool mIsOpen_ = false;
    std::shared_ptr<Leaving> leaving_;
    RoutineHandle appearing_;
    Ref<Animator> m_Animator_, m_DiamondAni_;
    std::vector<Ref<Button>> waysOut_;
};

// A window that misses nothing in silence: the children that it can't do without are named in the log.
class UIWindowController : public UIWindow {
protected:
    // The child at this path, below the window or another object, for those that must exist.
    SceneObject* GetItem(std::string_view key, const SceneObject* parObj = nullptr) const;
    template <class T>
    T* GetItem(std::string_view key, const SceneObject* parObj = nullptr) const {
        return GetItem<T>(GetItem(key, parObj));
    }
    template <class T>
    T* GetItem(const SceneObject* go) const {
        T* item = go ? go->Get<T>() : nullptr;
        if (go && !item) LogMissing(*go, ComponentType::Of<T>().name);
        return item;
    }
    // Finds what a template may leave out.
    SceneObject* TryGetItem(std::string_view key, const SceneObject* parObj = nullptr) const;
    template <class T>
    T* TryGetItem(std::string_view key, const SceneObject* parObj = nullptr) const {
        const SceneObject* item = TryGetItem(key, parObj);
        return item ? item->Get<T>() : nullptr;
    }
    // Shows words as they stand on the label at this path.
    void SetText(std::string_view key, const std::string& text, const SceneObject* parObj = nullptr) const;
    // Lets the toggle at this path do this and nothing else; none when there is no such toggle.
    Toggle* BindValueChange(std::string_view key, Callback<bool> onValueChanged,
                            const SceneObject* parObj = nullptr);

private:
    void LogMissing(const SceneObject& object, std::string_view component) const;
};

// Keeps the class of a window by its name.
class WindowRegistration : public ComponentRegistration {
public:
    WindowRegistration(ComponentType& type, std::string_view name);

    // The name of the class that serves a path, and the class itself, or none.
    static std::string ClassName(std::string_view path);
    static const ComponentType* ClassOf(std::string_view path);
};

// In the .cpp of a window: lets it open by its path.
#define REGISTER_WINDOW(Class) \
    const WindowRegistration register##Class { ComponentType::Of<Class>(), #Class }
