#include "core/audio/AudioManager.h"
#include "engine/ui/Button.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/settings/SetModel.h"
#include "util/CommonUtils.h"

namespace {

constexpr const char* musicButton = "Root/UI/Middle/ButtonMusic";
constexpr const char* soundButton = "Root/UI/Middle/ButtonSound";
constexpr const char* homeButton = "Root/UI/ButtonExit";

void PlayClick() { Velmora::AudioManager::Instance().PlaySound("btn_click1"); }

// A break in the middle of a level: on with it, the switches for music and sound, and the way home.
class UIGamePauseController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent("Root/UI/ButtonContinue", Bound(this, &UIGamePauseController::OnCloseClick));
        BindEvent("Root/UI/ButtonClose", Bound(this, &UIGamePauseController::OnCloseClick));
        BindEvent(homeButton, Bound(this, [this] { LeadTo(UINameConst::UIExitTile); }));
        const auto effects = Bound(this, [this] { LeadTo(UINameConst::UITileEffectInventory); });
        CommonUtils::SetVisible(BindEvent("Root/UI/Middle/ButtonEffect", effects),
                                UIManager::HasClass(UINameConst::UITileEffectInventory));
        CommonUtils::SetVisible(GetItem("Root/UI/Middle/ButtonTheme"), false);  // It leads nowhere.
        BindEvent(musicButton, Bound(this, &UIGamePauseController::SwitchMusic), nullptr, false);
        BindEvent(soundButton, Bound(this, &UIGamePauseController::SwitchSound), nullptr, false);
    }

    void OnOpenWindow(const Args& objs) override {
        LevelWindow::OnOpenWindow(objs);
        ShowSwitches();
    }
    // It will be needed again.
    void OnCloseClick() override { CloseWindowWithinUIMgr(false, CloseHandler); }

    void LeadTo(const char* window) {
        Leave([window] { UIManager::Instance().OpenWindow(window); });
    }

    void ShowSwitches() {
        Turn(musicButton, !SetModel::Instance().MusicClose());
        Turn(soundButton, !SetModel::Instance().SoundClose());
        if (auto* display = UIGameMainController::Instance()) display->ShowSwitches();
    }
    void Turn(const char* path, bool isOn) {
        const SceneObject* button = GetItem(path);
        CommonUtils::SetVisible(GetItem("Open", button), isOn);
        CommonUtils::SetVisible(GetItem("Close", button), !isOn);
    }

    void SwitchMusic() {
        PlayClick();
        SetModel::Instance().SetMusicClose(!SetModel::Instance().MusicClose());
        ShowSwitches();
    }
    // So it clicks when sounds come back, and is silent when they go.
    void SwitchSound() {
        SetModel::Instance().SetSoundClose(!SetModel::Instance().SoundClose());
        ShowSwitches();
        PlayClick();
    }
};
REGISTER_WINDOW(UIGamePauseController);

}  // namespace
