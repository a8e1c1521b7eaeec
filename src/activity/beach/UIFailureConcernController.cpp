/*
 * Offers a video in return for the next tile and then shows what was given. The window finds the
 * event on opening, and a tap plays the video with two callbacks: one has the event give the tile,
 * the other shows it from LastWin. Closing goes through Close, which lets the event finish if this
 * was the last tile.
 */
#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "activity/beach/UISummerBeachGetBigRewardController.h"
#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "deco/inventory/InventorySubSystem.h"
#include "ui/HomeWindow.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/ConstDefine.h"

namespace {

constexpr const char* video = ConstDefine::SummerBeachWarmYourHeart;
constexpr const char* middle = "Root/UI/MiddleGroup2";

// Comforts a player who has lost too often: a video brings him the next tile.
class UIFailureConcernController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/UI/ButtonClose", Bound(this, &UIFailureConcernController::Close));
        BindEvent("ButtonPlayOn", Bound(this, &UIFailureConcernController::OnClickRV), GetItem(middle));
        VideoButton::Bind(GetItem(middle), "ButtonPlayOn", "ButtonLoadADS", video);
    }

    void OnOpenWindow(const Args&) override {
        event_ = ActivitySubSystem::Instance().GetActivity<ActivitySummerBeach>();
        if (event_)
            UIUtils::SetImage(GetItem("Root/UI/MiddleGroup2/UIResurgenceDialogBox/Icon"),
                              InventorySubSystem::Instance().GetTileGroupNextTile(event_->TileID()));
    }

    void OnClickRV() {
        // The event is tested first, so isWaiting_ is set only when a video is really asked for.
        // While it is set, further taps do nothing.
        if (!event_ || std::exchange(isWaiting_, true)) return;
        // Holds the event and not the window, so the gift doesn't depend on this window still
        // being there.
        const auto give = [event = event_] { event->GiveWarmPass(); };
        const auto answer = [this](bool isWatched) {
            isWaiting_ = false;
            if (isWatched) ShowTile();
        };
        AdSubSystem::Instance().PlayRV(video, Bound(this, answer), give);
    }

    void ShowTile() {
        const auto close = Bound(this, &UIFailureConcernController::Close);
        // GiveWarmPass must have run by now, because it fills in the prize that is read below.
        const ActivitySummerBeach::Win& win = event_->LastWin();
        if (win.isLast) return UISummerBeachGetBigRewardController::Show(event_->TileID(), close);
        UIGetRewardController::ShowGiven({*win.prize}, close);
    }

    void Close() {
        if (event_) event_->TryFinish();
        CloseWindowWithinUIMgr(true);
    }

    Ref<ActivitySummerBeach> event_;
    bool isWaiting_ = false;
};
REGISTER_WINDOW(UIFailureConcernController);

}  // namespace
