/*
 * Shows the player a hint for an error code of the server, and claims a server's letter by its id
 * through MailModel.
 */
#include "social/mail/spare/ServerCMD.h"

#include "config/localization/LocalizationManager.h"
#include "social/mail/MailModel.h"
#include "social/mail/ServerMail.h"
#include "ui/popups/spare/UIPublicTextFlyController.h"

// Most codes mean nothing to a player.
void ServerCMD::ShowServerError(int code) {
    std::string text;
    // Code 7, for instance, asks for UI_POPUP_SERVERERROR_7.
    const std::string key = "UI_POPUP_SERVERERROR_" + std::to_string(code);
    const bool isKnown = LocalizationManager::Instance().TryGetLocalizedString(key, text);
    UIPublicTextFlyController::Show(isKnown ? key : "&key.UI_friends_failed");
}

void ServerCMD::ClaimEmailAward(const std::string& mailId, Callback<bool> callback) {
    for (const MailModel::Letter& letter : MailModel::Instance().MailList()) {
        const auto* fromServer = dynamic_cast<const ServerMail*>(letter.get());
        if (fromServer && fromServer->MailID() == mailId)
            return MailModel::Instance().ClaimMail(
                letter, [callback] { callback(true); }, [callback] { callback(false); });
    }
    // No letter of the server in the list has this id: the caller hears false before the function
    // returns.
    callback(false);
}
