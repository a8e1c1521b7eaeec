/*
 * Keeps one flag that says whether a rating question is ready: Prepare takes it from the
 * LocalServices setting, and OpenReview spends it on a message box.
 */
#include "social/spare/GooglePlayReviewManager.h"

#include <utility>

#include "config/ConfigurationController.h"
#include "config/localization/LocalizationManager.h"
#include "ui/UIInterface.h"
#include "util/DebugUtil.h"

void GooglePlayReviewManager::Prepare() { isPrepared_ = ConfigurationController::Instance().LocalServices; }

void GooglePlayReviewManager::OpenReview() {
    // The flag is cleared as it is read, so a second call without another Prepare only logs.
    if (!std::exchange(isPrepared_, false)) return DebugUtil::LogError("the store has no question prepared");
    const auto& texts = LocalizationManager::Instance();
    UIInterface::Instance().ShowMsgBox({.content = texts.GetLocalizedString("&key.UI_store_rating"),
                                        .txtOk = texts.GetLocalizedString("&key.UI_button_ok")});
}
