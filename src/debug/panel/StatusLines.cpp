/*
 * Shows a block of text in the upper right corner about the device, the player, the versions and
 * the ads, written anew every half second. Show makes a StatusCorner below the root canvas, which
 * must exist by then, or destroys it; the reference `corner` is also the only record of whether
 * the lines are shown.
 */
#include "debug/panel/StatusLines.h"

#include <fmt/format.h>

#include <string>

#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"
#include "game/start/ProfilerSystem.h"
#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "plugins/QuorraNativeBridge.h"
#include "plugins/SDK.h"
#include "plugins/ads/AdsManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "ui/UIRoot.h"

namespace {

std::string AdsOf(AD_Type type) {
    const AdsManager* ads = SDK::Instance().m_AdsManager;
    // Without a manager this part of the text stays empty.
    return ads ? ads->StatusOf(type) : "";
}

std::string Describe() {
    const auto& saved = StorageManager::Instance();
    const auto common = saved.GetStorage<StorageCommon>();
    const LoginStatus& login = AccountManager::Instance().loginStatus;
    // The values stand in the order of the placeholders, so a new line needs its value at the same
    // place. A player without a saved record shows as 0.
    return fmt::format(
        "FPS:{:.1f}\nANDROID_ID:{}\nDEVICEID:{}\n"
        "PLAYERID: {}\nNETWORK: {}\nLOGIN: {}\nLOCAL_VERSION: {}\nREMOTE_VERSION_ACK: {}\n"
        "REMOTE_VERSION_LOCAL: {}\n\n奖励视频:\n{}插屏广告情况:\n{}versionName:{}\nversionCode:{}",
        ProfilerSystem::Instance().Fps(), QuorraNativeBridge::getAndroidID(),
        QuorraNativeBridge::getDeivceId(), common ? common->PlayerId.Get() : 0,
        APIManager::Instance().HasNetwork() ? "True" : "False", TypeOf<LoginStatus>().toText(&login),
        saved.LocalVersion, saved.RemoteVersionACK(), saved.RemoteVersionSYN(), AdsOf(AD_Type::RewardVideo),
        AdsOf(AD_Type::Interstitial), QuorraNativeBridge::AndroidVersionName(),
        QuorraNativeBridge::AndroidVersionCode());
}

class StatusCorner : public Component {
public:
    void Created() override {
        SceneObject& object = Owner();
        object.layer = object.Parent()->layer;
        auto& canvas = object.Add<Canvas>();
        canvas.ownOrder = true;
        canvas.order = 1999;  // Above all windows, and below the panel.
        auto& rectangle = *object.Rectangle();
        // Anchors and pivot are all at the upper right, so the offset below is a margin of 10
        // units.
        rectangle.SetAnchors({1, 1}, {1, 1});
        rectangle.SetPivot({1, 1});
        rectangle.SetAnchored({-10, -10});
        rectangle.SetSizeDelta({420, 400});
        label_ = &object.Add<Label>();
        label_->style = "On shade";
        label_->size = 16;
        label_->isPlain = true;
        // What lies beneath the text can still be tapped.
        label_->catchesTouch = false;
        label_->align = TextAlign::Right;
        label_->place = TextPlace::Top;
        Start(KeepUpToDate());
    }

private:
    Routine KeepUpToDate() {
        // The wait is the loop's step, so the first text appears without a delay.
        for (;; co_await RealSeconds(0.5f)) label_->text = Describe();
    }

    Ref<Label> label_;
};

Ref<StatusCorner> corner;

}  // namespace

bool StatusLines::AreShown() { return bool(corner); }

void StatusLines::Show(bool shown) {
    if (shown == AreShown()) return;
    // Nothing here clears `corner`: AreShown relies on the reference becoming empty once its
    // object is destroyed.
    if (corner) return corner->Owner().Destroy();
    corner = &SceneObject::Make("StatusLines", &UIRoot::Instance().mRootCanvas->Owner()).Add<StatusCorner>();
}
