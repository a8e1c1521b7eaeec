/*
 * Leads the player back to the title and asks before the program ends. Both work through others:
 * the change of scene goes by way of Loading, and the question is a common confirm window whose
 * two buttons carry the callbacks.
 */
#include "scenes/TovelingDataUtils.h"

#include "config/localization/LocalizationManager.h"
#include "engine/system/Program.h"
#include "home/rooms/RoomManager.h"
#include "scenes/SceneFsm.h"
#include "ui/UIManager.h"
#include "ui/popups/NoticeController.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_COMPONENT(TovelingDataUtils);

}  // namespace

void TovelingDataUtils::BackToLogin() {
    const SceneType scene = SceneFsm::Instance().GetCurrSceneType();
    // On the way between scenes or at the title there is nothing to go back from, so a call there
    // changes nothing.
    if (scene != SceneType::Home && scene != SceneType::TileGame) return;
    RoomManager::Instance().CheckExistRoomRes();
    UIManager::Instance().SaveExistWindows();
    UIManager::Instance().RemoveSavedWindows();
    SceneFsm::Instance().ChangeScene(SceneType::Loading, {SceneType::Login});
}

void TovelingDataUtils::OpenQuitGame(Callback<> cancelAction) {
    const auto& texts = LocalizationManager::Instance();
    NoticeUIData notice;
    notice.DescString = texts.GetLocalizedString("&key.UI_quit_game_tips_text");
    notice.OKButtonText = texts.GetLocalizedString("&key.UI_button_yes");
    notice.CancelButtonText = texts.GetLocalizedString("&key.UI_button_no");
    notice.HasCancelButton = true;
    notice.OKCallback = [] { Program::Quit(); };
    notice.CancelCallback = std::move(cancelAction);
    CommonUtils::OpenCommonConfirmWindow(notice);
}
