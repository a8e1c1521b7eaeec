/*
 * Gives the pass windows their shared season look and their way from one window to the next.
 */
#include "activity/pass/PassWindow.h"

#include "activity/pass/BattlePassConfigManager.h"
#include "config/localization/LocalizeRichText.h"
#include "ui/UIManager.h"
#include "ui/popups/UIUtils.h"

void PassWindow::Dress(int pass) {
    for (const char* group : {"Root/UIBgGroup", "Root/FindGroup/Button", "Root/Scroll View/Viewport/Effect",
                              "Root/ButtonClose", "Root/ButtonHelp", "Root/TimeGroup/UIBg"})
        UIUtils::ShowLook(TryGetItem(group), pass);
    const auto* season = BattlePassConfigManager::Instance().GetBattlePassControl(pass);
    for (const char* text : {"Root/TimeGroup/Text", "Root/TimeGroup/TextFinish"})
        if (auto* letters = GetItem<LocalizeRichText>(text); letters && season)
            letters->SetColor(season->CountDownColor);
}

void PassWindow::LeaveFor(const std::string& window, const Args& objs) {
    // The name and arguments are captured by copy, because the caller's references may be gone
    // when the callback runs.
    CloseWindowWithinUIMgr(true, [window, objs] { UIManager::Instance().OpenWindow(window, objs); });
}
