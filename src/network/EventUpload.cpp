/*
 * Carries the events that wait in BIManager to the server, one batch at a time. Frame backs up the
 * queue and starts a batch when MaySend allows; an unknown server time is asked for first. A batch
 * is signed, written to the disk, sent, and removed once it is accepted or refused too often.
 * isUnderWay_ spans this whole road, so no second batch starts meanwhile, and batch_ stays filled
 * until EndBatch, so a retry sends the same reports.
 */
#include "network/EventUpload.h"

#include <algorithm>

#include "engine/data/Preferences.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "network/APIManager.h"
#include "network/EventFacts.h"
#include "network/PrivacyModel.h"
#include "network/account/AccountManager.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

constexpr std::size_t batchSize = 128;
constexpr double betweenTicks = 30, betweenBackups = 2, betweenBatches = 16;  // Seconds.
constexpr double longestPause = 32;
constexpr int mostRefusals = 6;

}  // namespace

void EventUpload::InitImmediately() {
    lastTick_ = lastBackup_ = lastBatch_ = Clock::RealTime();
    // What waits is signed when the player is about to change, so that it isn't signed later with
    // another's facts.
    AccountManager::Instance().PlayerChanging.Add(Bound(this, &EventUpload::SignAll));
    session_.Init();
    Program::AddFarewell([self = Ref<EventUpload>(this)] { return !self || self->SayFarewell(); });
}

void EventUpload::Frame() {
    const double now = Clock::RealTime();
    if (now - lastTick_ >= betweenTicks) {
        lastTick_ = now;
        session_.Tick();
    }
    auto& queue = BIManager::Instance();
    if (now - lastBackup_ > betweenBackups && queue.IsChanged()) {
        lastBackup_ = now;
        queue.LocalBackupImmediately();
    }
    if (MaySend()) SendNext();
}

static void Tell(BIManager::GameEventType type, const char* what, bool is) {
    BIManager::Instance().SendCommonGameEvent(type, {}, {{what, is ? "True" : "False"}});
}

void EventUpload::FocusChanged(bool focused) {
    Tell(BiEventCommon::COMMON_GAME_EVENT_TYPE_APPLICATION_FOCUS, "focus", focused);
}

void EventUpload::PauseChanged(bool paused) {
    // Comes before the event below, so that the note of a pause is itself backed up at once: the
    // next frame may never come.
    BIManager::Instance().BackUpEachEvent(paused);
    Tell(BiEventCommon::COMMON_GAME_EVENT_TYPE_APPLICATION_PAUSE, "pause", paused);
}

// A player who stops here for good has no next start that would tell it.
bool EventUpload::SayFarewell() {
    // Lifts the wait between batches in MaySend, so it must be set before that is asked below.
    isLeaving_ = true;
    // True when waiting longer would bring nothing: the queue is empty, the last try failed,
    // nothing is under way or may start, or there is no network.
    return BIManager::Instance().IsEmpty() || pause_ > 0 || (!isUnderWay_ && !MaySend()) ||
           !APIManager::Instance().HasNetwork();
}

// The next start may find the player in other groups than those in which he has played.
void EventUpload::Quitting() {
    BIManager::Instance().BackUpEachEvent(true);
    // The facts hold the server's time. While it is unknown, events stay unsigned on the disk and
    // the next start signs them.
    if (APIManager::Instance().KnowsServerTime()) SignAll();
}

// ---- The road of a batch ----

bool EventUpload::MaySend() const {
    const double now = Clock::RealTime();
    // A batch left from a failed try needn't wait the 16 seconds again; nextTry_ alone holds it
    // back.
    const bool isDue = !batch_.empty() || isLeaving_ || now - lastBatch_ > betweenBatches;
    return isDue && !isUnderWay_ && now >= nextTry_ && APIManager::Instance().CanReachServer() &&
           StorageManager::Instance().Inited() && PrivacyModel::Instance().HasAgreed();
}

void EventUpload::SendNext() {
    if (!batch_.empty()) return SendBatch();
    if (BIManager::Instance().IsEmpty()) return;
    if (APIManager::Instance().KnowsServerTime())
        MakeBatch();
    else
        AskTime();
}

// A device's clock can be years off. An empty batch brings the server's, also before the player has logged
// in.
void EventUpload::AskTime() {
    isUnderWay_ = true;
    const auto failed = [this](ErrorCode, const std::string&, const SSendEvents* refusal) {
        // Even a refusal is an answer from the server, so the batch is made; only silence leads to
        // another try.
        if (refusal)
            MakeBatch();
        else
            TryLater(false);
    };
    APIManager::Instance().Send<CSendEvents, SSendEvents>(
        {}, Bound(this, [this](const SSendEvents&) { MakeBatch(); }), Bound(this, failed));
}

void EventUpload::MakeBatch() {
    isUnderWay_ = true;
    lastBatch_ = Clock::RealTime();
    auto& queue = BIManager::Instance();
    batch_ = queue.Sign(batchSize, EventFacts());
    queue.LocalBackupImmediately();
    // Sending waits for the disk. If the game is killed after that, the next start finds these
    // events with the same facts and numbers instead of signing them anew.
    Preferences::AfterWritten(Bound(this, &EventUpload::SendBatch));
}

void EventUpload::SendBatch() {
    isUnderWay_ = true;
    // The encoder has its own copy of the list, so clearing batch_ can't reach it.
    const auto encode = [batch = batch_, now = std::uint64_t(Clock::WallTime())] {
        CSendEvents request = BIManager::MessageOf(batch);
        request.set_sent_at(now);
        return request.SerializeAsString();
    };
    const auto failed = [this](ErrorCode, const std::string&, const SSendEvents* refusal) {
        TryLater(refusal != nullptr);
    };
    APIManager::Instance().SendLong<CSendEvents, SSendEvents>(
        encode, Bound(this, [this](const SSendEvents&) { EndBatch(); }), Bound(this, failed));
}

// A server that refuses a batch six times will never take it. One that says nothing may have a bad day.
void EventUpload::TryLater(bool isRefused) {
    // Only refusals count towards the six; silence never costs a batch.
    if (isRefused && ++refusals_ == mostRefusals) return EndBatch();
    isUnderWay_ = false;
    // From 0 the pauses run 2, 4, 8, 16, 32 and then stay at 32 seconds.
    pause_ = std::clamp(2 * pause_, 2.0, longestPause);
    nextTry_ = Clock::RealTime() + pause_;
}

void EventUpload::EndBatch() {
    BIManager::Instance().Remove(batch_);
    // Follows the removal, or the next start would load these events and send them again.
    BIManager::Instance().LocalBackupImmediately();
    batch_.clear();
    isUnderWay_ = false;
    refusals_ = 0;
    pause_ = 0;
}

void EventUpload::SignAll() {
    // Reports that are signed already, such as those of a batch under way, keep their facts.
    BIManager::Instance().Sign(BIManager::MAX_QUEUE_SIZE, EventFacts());
    BIManager::Instance().LocalBackupImmediately();
}
