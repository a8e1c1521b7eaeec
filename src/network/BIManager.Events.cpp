/*
 * Wraps events in a BiEventCommon and passes them to SendEvent. SendCommonEvent finds the place
 * for a payload by its type, and the other senders build their payload and go through it. Errors
 * first have to pass MayReportError, which limits their number, and their texts go through
 * ErrorText. SendException turns an exception and the chain of its causes into one error event
 * each.
 */
#include <google/protobuf/descriptor.h>

#include <stdexcept>

#include "engine/objects/CaughtErrors.h"
#include "engine/time/Clock.h"
#include "network/BIManager.h"
#include "network/ErrorText.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"

using QuorraKit::Network::API::Protocol::BiEventCommon;

namespace {

constexpr std::int64_t errorWindow = 10'000;  // Milliseconds.
constexpr int mostErrorsInWindow = 10;
// Depth starts at 0, so an exception and four causes are told, five reports at most.
constexpr int deepestCause = 4;  // What has led to an error, and what to that.

}  // namespace

void BIManager::SendCommonEvent(const Message& payload) {
    BiEventCommon event;
    const auto* members = BiEventCommon::descriptor()->FindOneofByName("payload");
    for (int i = 0; i < members->field_count(); ++i) {
        // Types are compared by descriptor, and the first member of the payload's type wins. A
        // payload that fits no member ends in the exception below.
        if (members->field(i)->message_type() != payload.GetDescriptor()) continue;
        event.GetReflection()->MutableMessage(&event, members->field(i))->CopyFrom(payload);
        return SendEvent(event);
    }
    throw std::logic_error("no common event has a " + payload.GetDescriptor()->name());
}

void BIManager::SendCommonGameEvent(GameEventType type, const std::vector<std::string>& params,
                                    const Texts& extras) {
    BiEventCommon::CommonGameEvent event;
    event.set_common_game_event_type(type);
    event.mutable_params()->Assign(params.begin(), params.end());
    event.mutable_extras()->insert(extras.begin(), extras.end());
    SendCommonEvent(event);
}

void BIManager::SendCommonMonetizationAdEvent(int type, const std::string& placement, int reason,
                                              const std::vector<std::string>& params) {
    BiEventCommon::CommonMonetizationAdEvent event;
    // Type and reason are cast to their enums unchecked, so the caller answers for their range.
    event.set_monetization_event_type(BiEventCommon::CommonMonetizationAdEventType(type));
    event.set_placement(placement);
    event.set_reason(BiEventCommon::CommonMonetizationAdEventFailedReason(reason));
    event.mutable_params()->Assign(params.begin(), params.end());
    SendCommonEvent(event);
}

// ---- Errors ----

bool BIManager::MayReportError() {
    // Windows are fixed stretches of the clock: 25,000 ms falls into window 2, which runs from
    // 20,000 to 29,999. Ten errors at its end and ten more from 30,000 on may therefore all pass.
    const std::int64_t window = Clock::WallTime() / errorWindow;
    // The count and the window change together under the lock, so errors reported from several
    // threads can't slip past the limit.
    const std::lock_guard lock(queue_->lock);
    if (window != errorEventSlidingWindow_) errorEventCountInWindow_ = 0;
    errorEventSlidingWindow_ = window;
    return ++errorEventCountInWindow_ <= mostErrorsInWindow;
}

void BIManager::SendErrorEvent(ErrorEvent error) {
    // Asked first, so errors beyond the limit cost no work on their texts.
    if (!MayReportError()) return;
    error.set_errmsg(ErrorText(error.errmsg()));
    error.set_stack(ErrorText(error.stack()));
    for (std::string& line : *error.mutable_stacks()) line = ErrorText(line);
    SendCommonEvent(error);
}

// An upload that fails must not report itself, or it would never end.
void BIManager::SendException(const std::exception& error, const std::string& protocol) {
    if (protocol != "CSendEvents") SendException(error, protocol, 0);
}

// The limit holds only for the error event; the log and Firebase still get the errors that it
// drops.
void BIManager::SendException(const std::exception& error, const std::string& protocol, int depth) {
    ErrorEvent event;
    event.set_errno_(ErrorKind(error));
    event.set_log_type("Exception");
    event.set_errmsg(error.what());
    event.set_protocol(protocol);
    DebugUtil::LogWarning("Error Type: {0} , Msg : {1}", event.errno_(), event.errmsg());
    SendErrorEvent(std::move(event));
    if (FirebasePlugin* firebase = SDK::Instance().firebasePlugin)
        firebase->RecordError(ErrorKind(error), error.what());

    // std::throw_with_nested makes exceptions that carry their cause this way. The check for a
    // null pointer is needed because rethrow_nested ends the program when there is no cause.
    const auto* outer = dynamic_cast<const std::nested_exception*>(&error);
    if (!outer || !outer->nested_ptr() || depth == deepestCause) return;
    try {
        outer->rethrow_nested();
    } catch (const std::exception& cause) {
        SendException(cause, protocol, depth + 1);
    } catch (...) {  // Nothing that could be told.
    }
}
