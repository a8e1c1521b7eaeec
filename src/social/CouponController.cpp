/*
 * Takes the first entry of DeepLinkModel's CouponList on opening, shows its title, words and
 * goods, and removes it. It gives nothing itself, since the model has given the goods before it
 * lists them.
 */
#include <algorithm>
#include <utility>

#include "assets/ResourcesManager.h"
#include "config/localization/LocaleConfigManager.h"
#include "engine/ui/Image.h"
#include "social/DeepLinkModel.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "ui/HomeWindow.h"
#include "ui/popups/UIUtils.h"
#include "util/StringExtension.h"

namespace {

// A gift that a link has led to, with what its givers say. It is the player's already.
class CouponController : public HomeWindow {
    void PrivateAwake() override { BindWayOut("Coupon/Button"); }

    void OnOpenWindow(const Args&) override {
        auto& given = DeepLinkModel::Instance().CouponList;
        if (given.empty()) return;
        SetData(given.front());
        // Only after SetData, which reads the entry by reference. One window shows one coupon, and
        // the others stay for later ones.
        given.erase(given.begin());
    }

    // A coupon that says nothing leaves the usual words there.
    void SetData(const CouponData& coupon) {
        for (const auto& [label, words] :
             {std::pair("Coupon/Title", coupon.title), {"Coupon/Text", coupon.desc}})
            if (!StringExtension::IsEmptyString(words)) SetText(label, LocaleConfigManager::Harmless(words));
        SceneObject* goods = GetItem("Coupon/goods/Content");
        if (!goods) return;
        constexpr float room = 4;
        // Up to 4 goods keep their full size; 5 shrink to 0.8 and 8 to 0.5. The division is in
        // floats, so an empty list gives 1 and no error.
        goods->SetScale(std::min(1.0f, room / float(coupon.Items.size())));
        for (const auto& [resource, amount] : coupon.Items) {
            const SceneObject* cell =
                ResourcesManager::Instance().LoadTemplate("Prefabs/UI/Common/CouponGiftbagReward", goods);
            UIUtils::ShowPicture(GetItem<Image>("Image", cell), RewardOf(resource, amount));
            SetText("Text", UserData::ParseRewardNumText(resource, amount), cell);
        }
    }
};
REGISTER_WINDOW(CouponController);

}  // namespace
