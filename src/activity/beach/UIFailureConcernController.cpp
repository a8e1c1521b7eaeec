#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "activity/beach/UISummerBeachGetBigRewardController.h"
#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "ui/HomeWindow.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

constexpr const char* video = ConstDefine::SummerBeachWarmYourHeart;
constexpr const char* watch = "Root/UI/MiddleGroup2/ButtonPlayOn";

// Comforts a player who has lost too often: a video brings him the next tile.
class UIFailureConcernController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/UI/ButtonClose", Bound(this, &UIFailureConcernController::Close));
        BindEvent(watch, Bound(this, &UIFailureConcernController::OnClickRV));
        AdRewardedVideoPlacementMonitor::Bind(GetItem(watch), video);
    }

    void OnOpenWindow(const Args&) override {
        event_ = ActivitySubSystem::Instance().GetActivity<ActivitySummerBeach>();
        if (event_)
            UIUtils::SetImage(GetItem("Root/UI/MiddleGroup2/UIResurgenceDialogBox/Icon"),
                              InventorySubSystem::Instance().GetTileGroupNextTile(event_->TileID()));
        RefreshAd();
    }

    void RefreshAd() {
        const bool isReady = AdSubSystem::Instance().CanPlayRV(video);
        CommonUtils::SetVisible(GetItem(watch), isReady);
        CommonUtils::SetVisible(GetItem("Root/UI/MiddleGroup2/ButtonLoadADS"), !isReady);
        if (!isReady) Start(CommonUtils::DelayWork(1, Bound(this, &UIFailureConcernController::RefreshAd)));
    }

    void OnClickRV() {
        if (!event_ || std::exchange(isWaiting_, true)) return;
        const auto give = [event = event_] { event->GiveWarmPass(); };
        const auto answer = [this](bool isWatched) {
            isWaiting_ = false;
            if (isWatched)
                ShowTile();
            else
                RefreshAd();
        };
        AdSubSystem::Instance().PlayRV(video, Bound(this, answer), give);
    }

    void ShowTile() {
        const auto close = Bound(this, &UIFailureConcernController::Close);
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
