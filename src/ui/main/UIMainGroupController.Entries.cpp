/*
 * Ties the home screen's feature buttons to their windows through one table. BindEntries walks it
 * once from PrivateAwake and binds each button to OpenEntry, which opens the window by name; a
 * button whose window has no class is hidden.
 */
#include "ui/main/UIMainGroupController.h"
#include "core/audio/AudioManager.h"
#include "network/MirelBI.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

namespace {

// Where a button is, and the window that it opens. Those that a feature shows when it has something start
// hidden.
struct Entry {
    const char* button;
    const char* window;
};
// A further button needs just a line here; OpenEntry picks out by window name those whose opening
// is reported.
constexpr Entry entries[] = {
    {"Root/RightButton/IntegrationUI/Set", UINameConst::Settings},
    {"Root/RightButton/IntegrationUI/LetterButton", UINameConst::Mail},
    {"Root/Bottom/MsgUI/BtnRoomList", UINameConst::UIChoseRoom},
    {"Root/Bottom/MsgUI/BtnTheme", UINameConst::UIInventory},
    {"Root/Bottom/MsgUI/ButtonDownLoad", UINameConst::UIDownLoading},
    {"Root/Bottom/MsgUI/RightGroup/ButtonClockOfCake", UINameConst::UILevelRush},
    {"Root/Bottom/MsgUI/RightGroup/ButtonTrain", UINameConst::UILevelTrain},
    {"Root/LeftUI/DailyTaskButton", UINameConst::UIDailyTask},
};

}  // namespace

void UIMainGroupController::BindEntries() {
    for (const Entry& entry : entries) {
        // The lambda copies the pointer to the window's name, so it doesn't depend on the loop's
        // entry.
        SceneObject* button = BindEvent(
            entry.button, Bound(this, [this, window = entry.window] { OpenEntry(window); }), nullptr, false);
        if (!UIManager::HasClass(entry.window)) CommonUtils::SetVisible(button, false);
    }
}

void UIMainGroupController::OpenEntry(const std::string& window) {
    // Stops before the click sound, so a disabled button stays silent.
    if (!ButtonClickEnable) return;
    Velmora::AudioManager::Instance().PlaySound("btn_click1");
    UIManager::Instance().OpenWindow(window);
    if (window == UINameConst::Settings)
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SETTINGS_OPEN, "lobby");
    if (window == UINameConst::UIChoseRoom)
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_CHOOSEROOM_OPEN, "lobby");
}

void UIMainGroupController::UpdateNewState() {}
