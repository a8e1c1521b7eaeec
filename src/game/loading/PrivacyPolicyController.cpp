/*
 * Carries the player's yes from the consent window to the rest of the game. The window saves
 * nothing itself: Agree sends PrivacyAcceptedEvent and closes. Opening and agreeing each send a
 * funnel event.
 */
#include "config/ConfigurationController.h"
#include "config/localization/LocalizeRichText.h"
#include "core/events/EventDispatcher.h"
#include "engine/system/Machine.h"
#include "network/MirelBI.h"
#include "network/PrivacyModel.h"
#include "ui/UIWindow.h"

namespace {

// Asks a new player for his consent, over the loading screen and before any download.
class PrivacyPolicyController : public UIWindowController {
    void PrivateAwake() override {
        if (SceneObject* words = GetItem("PrivacyPolicy/Text");
            words && !PrivacyModel::Instance().HasListeners())
            words->GetOrAdd<LocalizeRichText>().SetTerm("&key.UI_privacy_desc_text");
        isPlayDefaultOpenAudio = isPlayDefaultCloseAudio = false;
        const std::string& page = ConfigurationController::Instance().PrivacyPolicyURL;
        BindEvent("PrivacyPolicy/UI/AgreeButton", [this] { Agree(); });
        // The callback keeps its own copy of the address. With no address the button is still
        // bound, but hidden.
        if (SceneObject* read =
                BindEvent("PrivacyPolicy/UI/BtnPrivacyPolicy", [page] { Machine::OpenAddress(page); }))
            read->SetActive(!page.empty());
    }

    void OnOpenWindow(const Args&) override {
        MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_PRIVACY);
    }

    void Agree() {
        MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_PRIVACY_AGREE);
        // The event goes out while the window is still open; closing comes last.
        EventDispatcher::Instance().DispatchEvent(PrivacyAcceptedEvent());
        CloseWindowWithinUIMgr(true);
    }
};
REGISTER_WINDOW(PrivacyPolicyController);

}  // namespace
