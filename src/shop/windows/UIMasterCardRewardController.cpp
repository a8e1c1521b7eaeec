/*
 * Opens the reward window on the Tips layer, fills in days and coupons, and leaves the callback
 * with it for the closing.
 */
#include "shop/windows/UIMasterCardRewardController.h"

#include "config/localization/LocalizationManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

REGISTER_WINDOW(UIMasterCardRewardController);

}  // namespace

void UIMasterCardRewardController::Show(int days, int coupon_count, Callback<> cb) {
    auto* window = UIManager::Instance().OpenTovelingWindow<UIMasterCardRewardController>(
        UINameConst::UIMasterCardReward, UIWindowLayer::Tips);
    // Without a window the caller must still go on, so cb runs here, before anything has moved it.
    if (!window) return cb();
    window->CloseCB = std::move(cb);
    const auto& texts = LocalizationManager::Instance();
    // A single day has a text of its own; 7 days put "7" into the general one.
    window->SetText("Root/MasterGroup/Text",
                    days == 1
                        ? texts.GetLocalizedString("&key.UI_mastercard_one_day")
                        : texts.GetLocalizedStringWithFormat("&key.UI_mastercard_day", std::to_string(days)));
    window->SetText("Root/RewardGroup/item1/Root/BG/PropsCount", "×" + std::to_string(coupon_count));
}
