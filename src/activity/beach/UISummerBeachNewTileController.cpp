/*
 * Shows how far the player has come with the event's tiles and lets him start its next level.
 * OnOpenWindow fills everything in once from the event and the inventory, and only the time left
 * is renewed after that. The ways to the preview and to the level first close this window and go
 * on from its callback.
 */
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/ui/Slider.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

// What there is to win at the beach, and the way to its next level.
class UISummerBeachNewTileController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/BtnDisplayReturn/BtnDisplayReturn");
        for (const char* button : {"Root/UIPreviewBubble/UIBox2/ButtonPreview", "Root/ButtonNewTile"})
            BindEvent(
                button, Bound(this, [this] {
                    // The inner callback captures nothing, because it has to work without this
                    // window.
                    CloseWindowWithinUIMgr(true, [] {
                        UIManager::Instance().OpenActivityWindow("SummerBeach/UISummerBeachNewTilePreview");
                    });
                }));
        BindEvent("Root/ButtonPlayNow", Bound(this, [this] {
                      CloseWindowWithinUIMgr(true, [] {
                          // The main screen may not be there, and then nothing is started.
                          if (auto* screen = UIMainGroupController::Instance()) screen->PlayActivityGame();
                      });
                  }));
        BindEvent("Root/TopGroup/BtnHelp", Bound(this, [this] { ShowHelp(true); }));
        BindEvent("Root/HelpGroup/Anywhere", Bound(this, [this] { ShowHelp(false); }));
    }

    void OnOpenWindow(const Args&) override {
        event_ = ActivitySubSystem::Instance().GetActivity<ActivitySummerBeach>();
        if (!event_) return;
        const auto& bag = InventorySubSystem::Instance();
        const int set = event_->TileID();
        GetItem<Slider>("Root/ButtonNewTile/Slider")->Set(bag.GetTileProgress(set));
        SetText("Root/ButtonNewTile/Slider/Text", bag.GetTileProgressText(set));
        UIUtils::SetImage(GetItem("Root/ButtonNewTile/Icon"), bag.GetTileGroupNextTile(set));
        // Steps are numbered from 1. With two wins in a row the marks of 1 and 2 appear; with no
        // open group WinsInRow is 0 and none do.
        for (int step = 1; step <= event_->WinsInRow(); ++step)
            CommonUtils::SetVisible(GetItem("Root/Steps/" + std::to_string(step) + "/Won"), true);
        const std::string first = event_->WayToOpen();
        SetText("Root/Closed", first);
        // The text on what to win first and the play button exclude each other: an empty text
        // means the level can be played.
        CommonUtils::SetVisible(GetItem("Root/ButtonPlayNow"), first.empty());
        Start(CountDown());
    }

    void ShowHelp(bool isShown) { CommonUtils::SetVisible(GetItem("Root/HelpGroup"), isShown); }

    Routine CountDown() {
        // Runs without an end and uses event_ unchecked, so it may be started only after the event
        // has been found.
        for (;;) {
            SetText("Root/TopGroup/TimeGroup/Text", event_->GetLeftTimeText());
            co_await RealSeconds(1);
        }
    }

    Ref<ActivitySummerBeach> event_;
};
REGISTER_WINDOW(UISummerBeachNewTileController);

}  // namespace
