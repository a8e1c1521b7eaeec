#pragma once

#include <string>

#include "ui/UIWindow.h"

class Canvas;

// The curtain that covers a change of scene or of room. Whoever shows it does his work once nothing can be
// seen of the game any more, and then asks it to open again. Taps are off while it is up, unless a notice
// lies above it.
//
// Whatever was given to Show and TryClose runs exactly once, in this order, whatever becomes of the curtain:
// a change of scene or the start of a level hangs on it.
class UITransitionController : public UIWindowController {
public:
    // Closes the curtain; `covered` runs when it has closed, or at once when it can't. Events have curtains
    // of their own.
    static void Show(Callback<> covered, const std::string& path = {});
    // The curtain that is up, or none.
    static UITransitionController* CurInstance() { return curInstance_.Get(); }
    // Opens the curtain again, as soon as it has closed; `opened` runs when it has gone.
    void TryClose(Callback<> opened);

    // A notice lies above the curtain, and can be answered; and no longer.
    void DownGradeCanvas();
    void UpGradeCanvas();

    // Told by the template's states: "Appear" has covered the screen, has ended; "Disappear" has ended.
    void StartTransition();
    void OnAppearEnd();
    void EndTransition();
    METHODS(UITransitionController, StartTransition, OnAppearEnd, EndTransition)

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;

    void Play();
    void PlayEnd();
    Routine After(std::string state, void (UITransitionController::*step)());
    static void UpdateTouch();

    inline static Ref<UITransitionController> curInstance_;
    Ref<Animator> m_Ani_;
    Ref<Canvas> m_Canvas_;
    int m_OldLayer_ = 0;
    Signal<> m_StartCB_, m_EndCB_;
    bool m_AniEnd_ = false;
    bool m_Closed_ = false;  // Somebody has asked for it.
    bool isBelowNotice_ = false;
};
