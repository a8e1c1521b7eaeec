/*
 * Shows what the eggs can hold as a list of cells, together with the offers that the base window
 * runs. Opening fills the list from the event. When the window has appeared, and again after
 * something was taken from the offers, the event is asked to let the player smash his eggs. The
 * list is built anew when he is through, since the counts have changed by then, and the guide's
 * lesson follows.
 */
#include <string>
#include <utility>
#include <vector>

#include "activity/easter/ActivityEaster2022.h"
#include "activity/easter/EggPrize.h"
#include "activity/events/EventGiftWindow.h"
#include "config/localization/LocalizationManager.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "ui/UIManager.h"
#include "util/CommonUtils.h"

namespace {

// What is in the eggs, and what of it the player has found; below that the offers.
class UIEasterController : public EventGiftWindow {
public:
    UIEasterController() : EventGiftWindow("×") {}

private:
    void PrivateAwake() override {
        EventGiftWindow::PrivateAwake();
        BindEvent("Root/TopGroup/ButtonHelp",
                  [] { UIManager::Instance().OpenActivityWindow("Easter/UIEasterPool"); });
        // The order must be that of RewardType, because ShowRewards takes a pattern by the number
        // of the type: a Node has 2 and gets ItemLevel3.
        for (const char* kind : {"ItemLevel1", "ItemLevel2", "ItemLevel3"}) {
            patterns_.push_back(GetItem(std::string("Root/Scroll View/Viewport/Content/") + kind));
            CommonUtils::SetVisible(patterns_.back().Get(), false);
        }
    }

    void OnOpenWindow(const Args& objs) override {
        EventGiftWindow::OnOpenWindow(objs);
        easter_ = dynamic_cast<ActivityEaster2022*>(event_.Get());
        if (!easter_) return;
        ShowRewards();
        if (!easter_->gifts.IsOpen()) HideOffers();
    }

    // Without them the window is as high as the list.
    void HideOffers() {
        SceneObject* offers = GetItem("Root/MiddleGroup");
        UIRect* panel = GetItem("Root")->Rectangle();
        // Only the height shrinks, by that of the offers, which is measured before they are
        // switched off.
        panel->SetSizeDelta(panel->SizeDelta() - Vec2{0, offers->Rectangle()->Size().y});
        offers->SetActive(false);
    }

    void ShowRewards() {
        // The member is emptied before the cells are destroyed, so it holds none of the old ones
        // when the new list is built.
        for (const auto& cell : std::exchange(cells_, {}))
            if (cell) cell->Destroy();
        for (const auto& [reward, left] : easter_->GetRewardList()) {
            const SceneObject* pattern = patterns_[std::size_t(reward.rtype)].Get();
            if (!pattern) continue;
            SceneObject& cell = pattern->Clone(pattern->Parent());
            cells_.push_back(&cell);
            cell.SetActive(true);
            EggPrize::ShowPicture(GetItem<Image>("Mask/Icon", &cell), reward);
            for (const char* part : {"UIMask", "UINoStock"})
                CommonUtils::SetVisible(GetItem(part, &cell), left == 0);
            SetText("TextCount", left > 0 ? EggPrize::Name(reward) + EggPrize::Amount(reward) : Obtained(),
                    &cell);
        }
    }
    static std::string Obtained() {
        return LocalizationManager::Instance().GetLocalizedString("&key.UI_Obtained");
    }

    // Smashing has a lesson of its own. What hides in the eggs comes after that.
    void OnAppearAnimFinished() override {
        // Only one of two ways leads to the lesson: the callback when there are eggs to smash,
        // this line when there are none.
        if (!Smash()) TellWhatIsInside();
    }
    void OnTaken() override { Smash(); }
    bool Smash() {
        return easter_ && easter_->CheckSmashEgg(Bound(this, [this] {
            ShowRewards();
            TellWhatIsInside();
        }));
    }
    static void TellWhatIsInside() {
        constexpr int lesson = 49904403;
        GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {lesson});
    }

    Ref<ActivityEaster2022> easter_;
    std::vector<Ref<SceneObject>> patterns_;  // By RewardType.
    std::vector<Ref<SceneObject>> cells_;
};
REGISTER_WINDOW(UIEasterController);

}  // namespace
