/*
 * Lays out the settings window, decides at its creation which buttons are shown, and ties them to
 * what they do. Buttons that lead elsewhere go through Offer, which closes the window and hands
 * the follow-up to the closing; LeadTo is the same for opening another window. The bell and the
 * Facebook button are bound directly, because they need the window to stay: the bell redraws its
 * icons, and SignIn closes the window itself once the account is bound. The player's number and
 * the version are filled in at each opening.
 */
#include <memory>

#include "assets/VersionManager.h"
#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/system/Machine.h"
#include "engine/system/Notices.h"
#include "game/start/AppInfo.h"
#include "network/account/AccountManager.h"
#include "plugins/NotificationSubsystem.h"
#include "plugins/SDK.h"
#include "shop/PurchaseSubSystem.h"
#include "social/account/SaveProgressController.h"
#include "social/news/NewEventModel.h"
#include "social/support/ContactUsModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/settings/SoundSwitches.h"
#include "util/CommonUtils.h"
#include "util/Utils.h"

namespace {

// The player's own choices: music, sound, language, and the ways to the makers of the game. What can't be
// reached isn't there.
class UISetController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/CloseButton");
        switches_ = std::make_unique<SoundSwitches>(GetItem("Root/ButtonGroupBottom"));
        bell_ = BindEvent("Root/ButtonGroupBottom/NotificationButton", Bound(this, &UISetController::Ring));
        // The answer may come later, so bell_ has to be filled before this callback is handed
        // over.
        Notices::FindDesktop(Bound(this, [this] { CommonUtils::SetVisible(bell_.Get(), true); }));
        ShowBell();
        LeadTo("Root/ButtonGroupTop/ChooseLanguageButton", UINameConst::UILanguage);
        // Whether there is support is read once, here; the button doesn't follow a later change.
        LeadTo("Root/ButtonGroupTop/ContactButton", UINameConst::UIContactUs, ContactUsModel::HasSupport());
        LeadTo("Root/ButtonGroupBottom/EditNameButton", UINameConst::UINameEdit);
        LeadTo("Root/ButtonGroupBottom/NewEventButton", UINameConst::UIAnnouncement,
               NewEventModel::Instance().HasCurAnnouncements());
        Offer("Root/ButtonGroupTop/RestorePurchaseButton", PurchaseSubSystem::Instance().CanRestorePurchase(),
              [] { PurchaseSubSystem::Instance().RestorePurchaseItems(); });
        // Only a guest has something to bind, and loginService is set when the Facebook service
        // starts.
        const bool isGuest = !AccountManager::Instance().HasBindFacebook();
        CommonUtils::SetVisible(
            BindEvent("Root/ButtonGroupTop/FBButton", Bound(this, &UISetController::SignIn)),
            isGuest && SDK::Instance().loginService);
        const std::string& channel = MainDataConfigManager::Instance().GlobalConfig().youtube_url;
        Offer("Root/ButtonGroupTop/YouTubeButton", !channel.empty(),
              [channel] { Machine::OpenAddress(channel); });
    }

    void OnOpenWindow(const Args&) override { ShowPlayer(); }

    void Ring() {
        auto& notices = NotificationSubsystem::Instance();
        notices.SetNotification(!notices.IsNotificationOn());
        // The icons are set from what the subsystem reports after the switch, not from the value
        // asked for.
        ShowBell();
    }

    void ShowBell() {
        const bool isOn = NotificationSubsystem::Instance().IsNotificationOn();
        CommonUtils::SetVisible(CommonUtils::Find(bell_.Get(), "OpenIcon"), isOn);
        CommonUtils::SetVisible(CommonUtils::Find(bell_.Get(), "CloseIcon"), !isOn);
    }

    void SignIn() {
        SaveProgressController::BindFacebook(*this, Bound(this, [this] {
            SaveProgressController::SendLoginEvent();
            CloseWindowWithinUIMgr(true);
        }));
    }

    void LeadTo(const char* button, const char* window, bool isThere = true) {
        // Only the pointer is kept, so the name has to outlive the button, as a constant does.
        Offer(button, isThere, [window] { UIManager::Instance().OpenWindow(window); });
    }

    // The settings go before the next window comes, so that it has the screen for itself.
    void Offer(const char* button, bool isThere, Callback<> then) {
        const auto leave = Bound(this, [this, then] { CloseWindowWithinUIMgr(true, then); });
        // A button that isn't offered is bound all the same and merely hidden.
        CommonUtils::SetVisible(BindEvent(button, leave), isThere);
    }

    // What the support asks for. Before his first login a player has no number.
    void ShowPlayer() {
        const auto common = StorageManager::Instance().GetStorage<StorageCommon>();
        // Zero stands for both a missing record and a player without a number; either leaves the
        // line empty.
        const std::uint64_t player = common ? common->PlayerId : 0;
        SetText("Root/Text/UserID", player ? LocalizationManager::Instance().GetLocalizedStringWithFormat(
                                                 "&key.UI_setting_user_id", Utils::PlayerIdToString(player))
                                           : "");

        std::string version = VersionManager::Instance().GetResDesplayVersion();
        const AppInfo& build = AppInfo::Instance();
        // "-1" is the default in AppInfo and adds nothing. With version 1.4, build 57 and branch
        // main the line reads 1.4 JBN:57 GITmain.
        if (build.JenkinsBuildNumber != "-1")
            version += " JBN:" + build.JenkinsBuildNumber + " GIT" + build.GitBranchName;
        SetText("Root/Text/Version", version);
    }

    std::unique_ptr<SoundSwitches> switches_;
    Ref<SceneObject> bell_;  // Hidden where the desktop shows no notices.
};
REGISTER_WINDOW(UISetController);

}  // namespace
