/*
 * Copies what the device, the program and the attribution service tell into the common part of the
 * save. RefreshDevice adds up real frame time and runs UpdateStorageCommon whenever its interval
 * has passed, so a fact that is missing in one pass is picked up in a later one. Most fields are
 * written only while they are empty; the platform and a known version code follow the device each
 * time. The tree must exist before the first pass.
 */
#include <algorithm>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/time/Clock.h"
#include "network/BIManager.h"
#include "network/DeviceHelper.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/QuorraNativeBridge.h"
#include "plugins/SDK.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/StorageTree.h"

namespace {

constexpr double longestRefreshInterval = 64;  // Seconds.

// What is known once stays, whatever the device says later.
void Fill(Saved<std::string, Compared>& field, const std::string& text) {
    if (field->empty() && !text.empty()) field = text;
}

void TakeAttribution(StorageCommon& common, AdjustPlugin& service) {
    if (common.AdjustId->empty()) common.AdjustId = service.GetTrackeeID();
    Fill(common.InviteCode, service.inviteCode);
    // Fill checks for empty too, but only after its argument is made; this check spares the call
    // once the value is known.
    if (common.Idfa->empty()) Fill(common.Idfa, service.GetIdfa());
    // Handed over again in each pass, so an id that comes after the start still gets there; 0
    // counts as none.
    if (common.PlayerId != 0) service.SetSessionParameter("playerId", std::to_string(common.PlayerId));
    if (!common.FirebaseInstanceId->empty()) service.SetPushToken(common.FirebaseInstanceId);
    if (!service.attributionData) return;
    const AdjustPlugin::Attribution& data = *service.attributionData;
    Fill(common.Marketing.Tracker, data.trackerName);
    Fill(common.Marketing.Network, data.network);
    Fill(common.Marketing.Campaign, data.campaign);
    Fill(common.Marketing.AdGroup, data.adgroup);
    Fill(common.Marketing.Creative, data.creative);
    Fill(common.Marketing.ClickLabel, data.clickLabel);
}

// The servers want to know when the player has got another version of the program.
void NoteVersion(StorageCommon& common) {
    const int code = QuorraNativeBridge::AndroidVersionCode();
    if (code == 0) return;
    const std::string before = common.NaviveVersion, now = std::to_string(code);
    // A first start has nothing to compare with and only stores its code. Later, "12" followed by
    // 13 is reported as a change from 12 to 13.
    if (!before.empty() && before != now) {
        EventManager::Instance().Trigger<NativeVersionChanged>().Data(before, now).Trigger();
        BIManager::Instance().SendCommonGameEvent(
            QuorraKit::Network::API::Protocol::BiEventCommon::COMMON_GAME_EVENT_TYPE_NATIVE_VERSION_CHANGED,
            {before, now});
    }
    // From here on both are equal, so the next pass doesn't report the same change again.
    common.NaviveVersion = now;
}

}  // namespace

// Some facts come late, so the first minutes ask often, and later ones seldom.
void StorageManager::RefreshDevice() {
    sinceRefresh_ += Clock::RealFrameTime();
    if (sinceRefresh_ <= refreshInterval_) return;
    sinceRefresh_ = 0;
    // Doubles up to the limit: after 40 seconds come 64, not 80, and it stays at that.
    refreshInterval_ = std::min(2 * refreshInterval_, longestRefreshInterval);
    UpdateStorageCommon();
}

void StorageManager::UpdateStorageCommon() {
    StorageCommon& common = tree_->Common;
    common.Platform = DeviceHelper::GetPlatform();
    if (AdjustPlugin* service = SDK::Instance().adjustPlugin) TakeAttribution(common, *service);
    if (common.DeviceType->empty()) common.DeviceType = DeviceHelper::GetDeviceType();
    if (common.DeviceModel->empty()) common.DeviceModel = DeviceHelper::GetDeviceModel();
    if (common.DeviceMemory->empty()) common.DeviceMemory = std::to_string(DeviceHelper::GetTotalMemory());
    NoteVersion(common);
}
