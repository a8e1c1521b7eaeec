#include "network/BIManager.h"

#include <google/protobuf/message.h>

#include "config/ConfigurationController.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"

void BIManager::SendEvent(const Message& message) {
    if (ConfigurationController::Instance().APIServerURL().empty()) return;  // Nobody wants to know.
    const auto event = std::make_shared<BiEvent>();
    event->set_payload_type(message.GetDescriptor()->name());
    event->set_payload(message.SerializeAsString());

    bool isFull = false;
    {
        const std::lock_guard lock(queueLock_);
        eventQueue_.push_back(event);
        for (; eventQueue_.size() > MAX_QUEUE_SIZE; isFull = true) eventQueue_.pop_front();
    }
    if (isFull) DebugUtil::LogWarning("local bi queue full, removing old events");
}

BIManager::Events BIManager::WaitingEvents() const {
    const std::lock_guard lock(queueLock_);
    return eventQueue_;
}
