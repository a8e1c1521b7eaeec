#pragma once

#include <vector>

#include "ui/UIWindow.h"

// The clear window that swallows taps. It is there as long as anybody has a TouchMaskHold.
class UITouchMaskController : public UIWindow {
public:
    // Takes the mask away whoever holds it, since everything else has gone.
    static void ReleaseAll();

    // ---- Spare: the game does without these ----

    // A hold for callers that pair these by hand.
    static void ShowMask(int taps = 10);
    static void HideMask();

private:
    friend class TouchMaskHold;
    static int Take(int taps);
    static void PutOnTop(int taps);
    static bool Release(int hold);
    static void Close();

    void PrivateAwake() override;
    void OnCloseClick();

    int m_ClickCount_ = 0;
    int m_MaxClick_ = 0;
    inline static Ref<UITouchMaskController> sUI_;
    inline static std::vector<int> sStack_;  // All holds by their numbers, the oldest first.
    inline static int lastHold_ = 0;

    // ---- Spare: the game does without these ----

    inline static std::vector<int> byHand_;  // Holds that ShowMask has taken.
};
