#include "network/BIManager.h"

#include <google/protobuf/message.h>

#include <stdexcept>

#include "config/ConfigurationController.h"
#include "config/segmentation/ConfigHubManager.h"
#include "engine/data/Preferences.h"
#include "network/EventUpload.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"
#include "util/formats/Base64.h"

using QuorraKit::Network::API::Protocol::CSendEvents;

namespace {

constexpr const char* savedAs = "local_bi";

bool HasServer() { return !ConfigurationController::Instance().APIServerURL().empty(); }

// For the thread that writes to the disk: a long queue takes longer than a frame may.
std::string BackupOf(const BIManager::Events& events) {
    CSendEvents backup;
    for (const auto& event : events) *backup.add_bi_events() = *event;
    return Base64::Encode(backup.SerializeAsString());
}

}  // namespace

// ---- The queue ----

void BIManager::SendEvent(const Message& message) {
    if (!HasServer()) return;
    const auto event = std::make_shared<BiEvent>();
    event->set_payload_type(message.GetDescriptor()->name());
    event->set_payload(message.SerializeAsString());

    bool isFull = false;
    {
        const std::lock_guard lock(queueLock_);
        eventQueue_.push_back(event);
        for (; eventQueue_.size() > MAX_QUEUE_SIZE; isFull = true) eventQueue_.pop_front();
    }
    isChanged_ = true;
    if (isFull) DebugUtil::LogWarning("local bi queue full, removing old events");
    if (leaving_ == std::this_thread::get_id()) LocalBackupImmediately();
}

BIManager::Events BIManager::WaitingEvents() const {
    const std::lock_guard lock(queueLock_);
    return eventQueue_;
}

bool BIManager::IsEmpty() const {
    const std::lock_guard lock(queueLock_);
    return eventQueue_.empty();
}

BIManager::Events BIManager::Sign(std::size_t count, Facts facts) {
    const Texts groups = userGroupDic_ ? *userGroupDic_ : ConfigHubManager::Instance().GetStatusInfo();
    facts.mutable_user_groups()->insert(groups.begin(), groups.end());
    Texts extras;
    if (extraCommonFiller_) extraCommonFiller_(extras);
    facts.mutable_common_extras()->insert(extras.begin(), extras.end());

    const std::lock_guard lock(queueLock_);
    Events first;
    for (auto& event : eventQueue_) {
        if (first.size() == count) break;
        if (!event->has_common()) {
            const auto complete = std::make_shared<BiEvent>(*event);
            *complete->mutable_common() = facts;
            complete->mutable_common()->set_sequence(sequence_++);
            event = complete;
        }
        first.push_back(event);
    }
    return first;
}

// A full queue may have dropped some of them.
void BIManager::Remove(const Events& events) {
    const std::lock_guard lock(queueLock_);
    for (const auto& event : events)
        if (!eventQueue_.empty() && eventQueue_.front() == event) eventQueue_.pop_front();
}

// ---- On the disk ----

void BIManager::Start() {
    if (!HasServer()) return;
    if (!std::exchange(isStarted_, true)) LoadFromLocal();
    BackUpEachEvent(false);
    EventUpload::Instance();
}

// The backup stays until the next one takes its place.
void BIManager::LoadFromLocal() {
    if (!Preferences::Has(savedAs)) return;
    CSendEvents backup;
    try {
        if (!backup.ParseFromString(Base64::Decode(Preferences::GetText(savedAs)))) return;
    } catch (const std::invalid_argument&) {
        return;
    }
    Events restored;
    for (BiEvent& event : *backup.mutable_bi_events())
        restored.push_back(std::make_shared<BiEvent>(std::move(event)));
    const std::lock_guard lock(queueLock_);
    eventQueue_.insert(eventQueue_.begin(), restored.begin(), restored.end());
}

void BIManager::LocalBackupImmediately() {
    if (!isStarted_) return;  // What the last start has left isn't in the queue yet.
    isChanged_ = false;
    const Events events = WaitingEvents();
    if (events.empty()) return Preferences::Delete(savedAs);
    Preferences::SetText(savedAs, "", [events](const std::string&) { return BackupOf(events); });
}

void BIManager::BackUpEachEvent(bool each) {
    leaving_ = each ? std::this_thread::get_id() : std::thread::id();
    if (each) LocalBackupImmediately();
}
