#pragma once

#include <map>

#include "framework/Singleton.h"
#include "storage/resources/ResourceId.h"
#include "ui/popups/UIMsgBoxController.h"

// The questions that any feature may have for the player. Boxes open in the frame after the call, so whoever
// closes his own window first lies below them.
class UIInterface : public Singleton<UIInterface> {
public:
    using PopupInfo = UIMsgBoxController::PopupInfo;
    using LackHandler = Callback<Callback<>>;

    void ShowMsgBox(const PopupInfo& popupInfo);
    void ShowMsgBoxWithTexture(const PopupInfo& popupInfo);

    // The player can't afford something: tells him how to get more of it. OK calls back or, without a
    // callback, leads into the next level. Resources with a handler of their own leave all that to it.
    void ShowLackResMsgBox(ResourceId resId, Callback<> cb);
    void RegResLack(ResourceId rid, LackHandler response);

    // ---- Spare: the game does without these ----

    void ShowRateUsUI();
    void _OpenFacebookFanpage();  // The makers' own page, in the browser.

private:
    friend class Singleton<UIInterface>;

    std::map<ResourceId, LackHandler> m_ResLackReg_;
};
