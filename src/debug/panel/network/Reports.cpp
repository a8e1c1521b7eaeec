// What is reported, and to whom.

#include <fmt/format.h>

#include <exception>
#include <stdexcept>

#include "config/segmentation/spare/PlayerPropertiesManager.h"
#include "debug/panel/network/Questions.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"

namespace {

using QuorraKit::Network::API::Protocol::BiEventCommon;

BIManager& Reports() { return BIManager::Instance(); }

// Sends it and says so: what becomes of it stands in the server's log.
std::function<void()> Sending(void (*send)()) {
    // Wraps a sender so that the click also tells how long the queue is, counted after sending. It
    // takes a plain function pointer, so the lambdas in the table can't capture anything. Building
    // the table sends nothing; that waits for the click.
    return [send] {
        send();
        Questions::Say(fmt::format("{} events wait for the server", Reports().WaitingEvents().size()));
    };
}

void SendError() {
    // An exception with a cause can only be made by throwing twice: throw_with_nested picks up the
    // one being handled, so it must stand in the inner catch. The outer catch takes a reference,
    // because a copy as std::exception would lose the nested cause.
    try {
        try {
            throw std::out_of_range("the cause");
        } catch (...) {
            std::throw_with_nested(std::runtime_error("an error"));
        }
    } catch (const std::exception& error) {
        Reports().SendException(error, "panel");
    }
}

// As if the player had just paid all that he ever has, on one of his first days.
void PassMilestone() {
    const std::uint64_t cents = StorageManager::Instance().GetStorage<StorageCommon>()->RevenueUSDCents;
    // The same amount goes in twice: with 499 cents stored, both are 499.
    Reports().TrackIAPLTV("purchase", cents, cents, 36500);
    Questions::Say(fmt::format("others hear of {} cents", cents));
}

// Whatever the field names, for the services that count.
void Track() {
    // Asked only for the line below. The event is tracked in either case, with a rule or without.
    const bool hasRule = Reports().GetThirdPartyTrackingConfig(Questions::text);
    Reports().ThirdPartyTrack(Questions::text, {{"panel", "hello"}});
    Questions::Say(fmt::format("\"{}\" {}", Questions::text, hasRule ? "is told to others" : "has no rule"));
}
void AddRule() {
    // The text serves twice, as the key of the rule and as the name of the event in it.
    const bool isNew = Reports().AddThirdPartyTrackingConfig(Questions::text, {.eventName = Questions::text});
    Questions::Say(isNew ? "it has a rule now" : "it has a rule already");
}

void SyncProperties() {
    // The outcome is told from the callback, whichever way it ends.
    PlayerPropertiesManager::Instance().Sync([](bool isSynced) {
        Questions::Say(isSynced ? "player properties: synced" : "player properties: no answer");
    });
}

const Question questions[] = {
    {"DebugEvent", Sending([] {
         Reports().SendDebugEvent({{"panel", "hello"}});
     })},
    {"OpsEvent", Sending([] { Reports().SendCommonOpsEvent("easter", "1", 1, {"hello"}); })},
    {"PurchaseEvent",
     Sending([] { Reports().SendCommonMonetizationIAPEvent(1, "panel", 0, "diamonds_1", "", {}); })},
    {"AdEvent", Sending([] {
         // The placement is an enum value of the protocol, held here as a plain int.
         constexpr int place = BiEventCommon::MONETIZATION_AD_EVENT_PLACEMENT_R_MAIN_SCENE;
         Reports().SendCommonMonetizationAdEvent(1, place, 0, {});
     })},
    {"ErrorWithCause", Sending(SendError)},
    {"RevenueMilestone", PassMilestone},
    {"ThirdPartyTrack", Track},
    {"AddThirdPartyTrackingConfig", AddRule},
    {"PlayerProperties", SyncProperties},
};
const Questions reports("Reports", questions);

}  // namespace
