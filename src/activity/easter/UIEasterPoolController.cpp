/*
 * Lists what is left in the eggs, one cell for each entry of the pool that isn't used up, with its
 * amount and the number left. The title is chosen by the sum of these numbers. Without the event
 * the pool is empty, so no cells are made and the title is the last of the four.
 */
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/easter/ActivityEaster2022.h"
#include "activity/easter/EggPrize.h"
#include "config/localization/LocalizationManager.h"
#include "engine/ui/Image.h"
#include "ui/UIWindow.h"
#include "util/CommonUtils.h"

namespace {

// How much of everything is still in the eggs.
class UIEasterPoolController : public UIWindowController {
    void PrivateAwake() override { BindWayOut("Root/ButtonClose"); }

    void OnOpenWindow(const Args&) override {
        const auto* event = ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>();
        const EggPool pool = event ? event->GetRewardList() : EggPool();
        SceneObject* pattern = GetItem("Root/Scroll View/Viewport/Content/RewardItem1");
        for (const auto& [reward, left] : pool) {
            if (left == 0 || !pattern) continue;
            const SceneObject& cell = pattern->Clone(pattern->Parent());
            EggPrize::ShowPicture(GetItem<Image>("Icon", &cell), reward);
            SetText("Text", EggPrize::Amount(reward), &cell);
            SetText("LabelGroup/Text", std::to_string(left), &cell);
        }
        // Hidden only now, because the clones are made from it while it is visible and aren't
        // switched on one by one.
        CommonUtils::SetVisible(pattern, false);
        SetText("Root/BgUI/UITop/TitleText", TextFor(CountPrizes(pool)));
    }

    static std::string TextFor(int prizes) {
        // The bounds belong to the upper step: 250 prizes give the first text, 249 the second, 49
        // or none the fourth.
        const char* key = prizes >= 250   ? "&key.UI_Easter_Reward_Describe_1"
                          : prizes >= 150 ? "&key.UI_Easter_Reward_Describe_2"
                          : prizes >= 50  ? "&key.UI_Easter_Reward_Describe_3"
                                          : "&key.UI_Easter_Reward_Describe_4";
        return LocalizationManager::Instance().GetLocalizedString(key);
    }
};
REGISTER_WINDOW(UIEasterPoolController);

}  // namespace
