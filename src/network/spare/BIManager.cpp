/*
 * Packs what the game reports into protobuf events and passes them to SendCommonEvent. It also
 * keeps the rules for third-party tracking and decides what a payment is worth to those trackers.
 * The waiting reports are shared behind a lock.
 */
#include "network/BIManager.h"

#include <utility>

#include "protocol/ProtocolText.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

BIManager::Events BIManager::WaitingEvents() const {
    // Held for the whole walk, so the result is a snapshot; reports queued afterwards aren't in
    // it.
    const std::lock_guard lock(queue_->lock);
    Events events;
    for (const auto& report : queue_->reports) events.push_back(report->event);
    return events;
}

void BIManager::SendCommonOpsEvent(const std::string& type, const std::string& id, int action,
                                   const std::vector<std::string>& params) {
    BiEventCommon::CommonOpsEvent event;
    event.set_event_type(type);
    event.set_event_id(id);
    event.set_event_action(BiEventCommon::CommonOpsEventAction(action));
    event.mutable_params()->Assign(params.begin(), params.end());
    SendCommonEvent(event);
}

void BIManager::SendCommonMonetizationAdEvent(int type, int placement, int reason,
                                              const std::vector<std::string>& params) {
    const auto place = BiEventCommon::CommonMonetizationAdEventPlacement(placement);
    // The overload called here takes the placement as text, so the enum value is turned into its
    // text first.
    SendCommonMonetizationAdEvent(type, ValueText(place), reason, params);
}

void BIManager::SendCommonMonetizationIAPEvent(int type, const std::string& placement, int reason,
                                               const std::string& productId, const std::string& transactionId,
                                               const std::vector<std::string>& params) {
    BiEventCommon::CommonMonetizationIAPEvent event;
    event.set_monetization_event_type(BiEventCommon::CommonMonetizationIAPEventType(type));
    event.set_placement(placement);
    event.set_reason(BiEventCommon::CommonMonetizationIAPEventFailedReason(reason));
    event.set_product_id(productId);
    // The setter is spelled as the protocol's field is; correcting it here alone wouldn't compile.
    event.set_transction_id(transactionId);
    event.mutable_params()->Assign(params.begin(), params.end());
    SendCommonEvent(event);
}

void BIManager::SendDebugEvent(const Texts& infos) {
    BiEventCommon::DebugEvent event;
    event.mutable_infos()->insert(infos.begin(), infos.end());
    SendCommonEvent(event);
}

bool BIManager::AddThirdPartyTrackingConfig(const std::string& gameEvent, ThirdPartyTrackingConfig config) {
    // The first rule for a key stays. A second one for the same key changes nothing and returns
    // false.
    return Rules().try_emplace(KeyOf(gameEvent), std::move(config)).second;
}

void BIManager::TrackIAPLTV(const std::string& eventName, std::uint64_t revenue, std::uint64_t threshold,
                            int day) {
    constexpr std::uint64_t dayLength = 24 * 60 * 60 * 1000;  // Milliseconds.
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    if (!saved) return;
    const std::uint64_t installed = saved->InstalledAt, now = saved->UpdatedAt,
                        total = saved->RevenueUSDCents;
    // With day 7 the event goes out only while less than 604800000 ms lie between the two times.
    // The first test keeps the unsigned subtraction from wrapping when the install time is the
    // later one; such a player counts as within the window.
    if (installed < now && now - installed >= std::uint64_t(day) * dayLength) return;
    // The saved total must already contain this revenue. The second test keeps the subtraction
    // below from wrapping.
    if (total < threshold || total < revenue) return;
    // The payment that crosses the threshold reports the whole total, later ones only themselves.
    // With threshold 500, a payment of 200 that brings the total to 600 reports 6.00, since 400
    // was below; the next one of 100 reports 1.00.
    const bool isCrossed = total - revenue < threshold;
    ThirdPartyTrack(eventName, {{"value", double(isCrossed ? total : revenue) / 100}, {"currency", "USD"}});
}
