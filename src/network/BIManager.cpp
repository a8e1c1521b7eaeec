/*
 * Keeps analytics events in a queue guarded by a lock, and a copy of them in the preferences.
 * SendEvent appends, Sign gives the oldest reports their facts and numbers, MessageOf turns
 * reports into the message for server or disk, and Remove takes out those that are done with.
 * Start must load the old backup before a new one may be written, which isStarted_ guards. Reports
 * are never altered in place: signing puts a new one in the queue around the same event.
 */
#include "network/BIManager.h"

#include <stdexcept>

#include "config/ConfigurationController.h"
#include "config/segmentation/ConfigHubManager.h"
#include "engine/data/Preferences.h"
#include "network/EventUpload.h"
#include "protocol/bi.pb.h"
#include "util/DebugUtil.h"
#include "util/formats/Base64.h"

namespace {

constexpr const char* savedAs = "local_bi";

}  // namespace

// ---- The queue ----

void BIManager::SendEvent(const Message& message) {
    if (!ConfigurationController::Instance().HasAPIServer()) return;
    SendEvent(message.GetDescriptor()->name(), message.SerializeAsString());
    onSendEvent(message);
}

void BIManager::SendEvent(const std::string& payloadType, const std::string& payload) {
    if (!ConfigurationController::Instance().HasAPIServer()) return;
    const auto event = std::make_shared<BiEvent>();
    event->set_payload_type(payloadType);
    event->set_payload(payload);
    const auto report = std::make_shared<const Report>(Report{.event = event});

    bool isFull = false;
    {
        // The lock ends with this block, since the backup below takes the same mutex and would
        // otherwise wait for itself.
        const std::lock_guard lock(queue_->lock);
        queue_->reports.push_back(report);
        // A loop, because a restored backup is not trimmed: 4096 restored and 10 waiting make 4107
        // with the next event, and 11 go.
        for (; queue_->reports.size() > MAX_QUEUE_SIZE; isFull = true) queue_->reports.pop_front();
    }
    isChanged_ = true;
    if (isFull) DebugUtil::LogWarning("local bi queue full, removing old events");
    // An empty thread id equals no running thread, so this holds only on the thread that asked for
    // BackUpEachEvent.
    if (leaving_ == std::this_thread::get_id()) LocalBackupImmediately();
}

bool BIManager::IsEmpty() const {
    const std::lock_guard lock(queue_->lock);
    return queue_->reports.empty();
}

BIManager::Reports BIManager::Sign(std::size_t count, Facts facts) {
    const Texts groups = userGroupDic_ ? *userGroupDic_ : ConfigHubManager::Instance().GetStatusInfo();
    facts.mutable_user_groups()->insert(groups.begin(), groups.end());
    Texts extras;
    // The filler runs before the lock is taken, so it may report an event itself.
    if (extraCommonFiller_) extraCommonFiller_(extras);
    facts.mutable_common_extras()->insert(extras.begin(), extras.end());
    const auto shared = std::make_shared<const Facts>(std::move(facts));

    const std::lock_guard lock(queue_->lock);
    Reports first;
    for (auto& report : queue_->reports) {
        if (first.size() == count) break;
        // Reports signed earlier keep their facts and number, as do those that came signed from
        // the disk. The reference puts the new report into the queue too, and Remove relies on
        // finding the same pointers there.
        if (!report->facts && !report->event->has_common())
            report = std::make_shared<const Report>(Report{report->event, shared, sequence_++});
        first.push_back(report);
    }
    return first;
}

BIManager::CSendEvents BIManager::MessageOf(const Reports& reports) {
    CSendEvents message;
    for (const auto& report : reports) {
        BiEvent& event = *message.add_bi_events();
        event = *report->event;
        // Without facts the event goes out as it is, with whatever common part it brought from the
        // disk.
        if (!report->facts) continue;
        *event.mutable_common() = *report->facts;
        event.mutable_common()->set_sequence(report->sequence);
    }
    return message;
}

// A full queue may have dropped some of them.
void BIManager::Remove(const Reports& reports) {
    const std::lock_guard lock(queue_->lock);
    // Of a batch A, B, C whose A was dropped, A doesn't match the front and is passed over; B and
    // C then go.
    for (const auto& report : reports)
        if (!queue_->reports.empty() && queue_->reports.front() == report) queue_->reports.pop_front();
}

// ---- On the disk ----

void BIManager::Start() {
    if (!ConfigurationController::Instance().HasAPIServer()) return;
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
    Reports restored;
    for (BiEvent& event : *backup.mutable_bi_events())
        restored.push_back(
            std::make_shared<const Report>(Report{.event = std::make_shared<BiEvent>(std::move(event))}));
    // Decoding is done before the lock is taken. The restored events are older than those waiting,
    // so they go in front.
    const std::lock_guard lock(queue_->lock);
    queue_->reports.insert(queue_->reports.begin(), restored.begin(), restored.end());
}

void BIManager::LocalBackupImmediately() {
    if (!isStarted_) return;  // What the last start has left isn't in the queue yet.
    // Cleared before the queue is read: an event that comes in between sets it again and gets the
    // next backup.
    isChanged_ = false;
    std::shared_ptr<const BiEvent> last;
    {
        const std::lock_guard lock(queue_->lock);
        if (!queue_->reports.empty()) last = queue_->reports.back()->event;
    }
    if (!last) return Preferences::Delete(savedAs);
    // The thread that writes copies the queue: a long one takes too long for a frame. It leaves out what has
    // come since: the end of a session, say, would be on the disk before the note that it was reported, and a
    // game that is killed then would report it again.
    Preferences::SetText(savedAs, "", [queue = queue_, last](const std::string&) {
        std::unique_lock lock(queue->lock);
        // Events are compared, not reports, because signing may have replaced the report
        // meanwhile. If the last event has left the queue, so have those before it, and the copy
        // ends up empty.
        Reports reports = queue->reports;
        lock.unlock();
        while (!reports.empty() && reports.back()->event != last) reports.pop_back();
        return Base64::Encode(MessageOf(reports).SerializeAsString());
    });
}

void BIManager::BackUpEachEvent(bool each) {
    // Set before the backup, so that later events from this thread are saved one by one. A default
    // id ends that.
    leaving_ = each ? std::this_thread::get_id() : std::thread::id();
    if (each) LocalBackupImmediately();
}
