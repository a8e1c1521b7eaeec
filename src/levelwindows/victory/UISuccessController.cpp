#include "config/localization/LocalizationManager.h"
#include "core/audio/AudioManager.h"
#include "levelwindows/LevelWindow.h"
#include "util/CommonUtils.h"

namespace {

// "Well done!" A tap takes it away, and so does time.
class UISuccessController : public LevelWindow {
    static constexpr float CloseTime = 3;
    static constexpr float SeenTime = 0.65f;  // The ribbon has unrolled.

    void PrivateAwake() override {
        isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
        BindEvent("", Bound(this, &UISuccessController::OnCloseClick), nullptr, false);
    }

    void OnOpenWindow(const Args&) override {
        PlaySound("sfx_level_success");
        // Some languages need their title smaller than English has it.
        const bool isEnglish = LocalizationManager::Instance().GetCurrentLocale() == "en";
        CommonUtils::SetVisible(GetItem("Root/Title/Text1"), !isEnglish);
        CommonUtils::SetVisible(GetItem("Root/Title/Text2"), isEnglish);
        Start(LeaveSoon());
    }

    Routine LeaveSoon() {
        co_await Seconds(SeenTime);
        canLeave_ = true;
        co_await Seconds(CloseTime - SeenTime);
        Leave();
    }

    // A player who still taps tiles in a hurry shall not tap the praise away before he has seen it.
    void OnCloseClick() override {
        if (canLeave_) Leave();
    }

    bool canLeave_ = false;
};
REGISTER_WINDOW(UISuccessController);

}  // namespace
