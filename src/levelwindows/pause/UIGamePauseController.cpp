#include <memory>

#include "deco/inventory/InventorySubSystem.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "levelwindows/pause/LeaveQuestion.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/settings/SoundSwitches.h"
#include "util/CommonUtils.h"

namespace {

constexpr const char* homeButton = "Root/UI/ButtonExit";
constexpr const char* effectButton = "Root/UI/Middle/ButtonEffect";

// A break in the middle of a level: on with it, the switches for music and sound, and the way home. Whoever
// owns an effect of the tiles can choose it here.
class UIGamePauseController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent("Root/UI/ButtonContinue", Bound(this, &UIGamePauseController::OnCloseClick));
        BindEvent("Root/UI/ButtonClose", Bound(this, &UIGamePauseController::OnCloseClick));
        BindEvent(homeButton, Bound(this, [this] { LeadTo(LeaveQuestion::Path()); }));
        BindEvent(effectButton, Bound(this, [this] { LeadTo(UINameConst::UITileEffectInventory); }));
        CommonUtils::SetVisible(GetItem("Root/UI/Middle/ButtonTheme"), false);  // The button leads nowhere.
        switches_ = std::make_unique<SoundSwitches>(
            GetItem("Root/UI/Middle"), SoundSwitchNames{"ButtonMusic", "ButtonSound", "Open", "Close"});
    }

    void OnOpenWindow(const Args&) override {
        CommonUtils::SetVisible(GetItem(effectButton),
                                InventorySubSystem::Instance().HasOwnedAnyTileEffect());
    }

    // The window will be needed again.
    void OnCloseClick() override { CloseWindowWithinUIMgr(false, CloseHandler); }

    void LeadTo(const char* window) {
        Leave([window] { UIManager::Instance().OpenWindow(window); });
    }

    std::unique_ptr<SoundSwitches> switches_;
};
REGISTER_WINDOW(UIGamePauseController);

}  // namespace
