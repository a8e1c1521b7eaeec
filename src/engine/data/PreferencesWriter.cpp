/*
 * Callers merge their changes into due_ under the mutex and wake the thread, which takes the
 * merged lot out, writes it with the mutex released and then publishes the result. Group numbers
 * tie the two sides together: handedOver_ counts what came in, written_ what was stored, tried_
 * what was attempted. Callers can go on while the disk is busy, unless they choose to wait.
 */
#include "engine/data/PreferencesWriter.h"

#include <fmt/format.h>

#include <utility>

#include "engine/system/Log.h"

// The thread starts in the initialiser list, so thread_ has to stay the last member: Run uses the
// mutex and the state declared before it.
PreferencesWriter::PreferencesWriter(std::unique_ptr<PreferencesFile> file, std::filesystem::path copy)
    : file_(std::move(file)), copy_(std::move(copy)), thread_([this] { Run(); }) {}

PreferencesWriter::~PreferencesWriter() {
    {
        std::lock_guard lock(mutex_);
        isEnding_ = true;
    }
    work_.notify_one();
    thread_.join();
}

std::uint64_t PreferencesWriter::HandOver(PreferenceChanges changes) {
    std::uint64_t group;
    {
        std::lock_guard lock(mutex_);
        due_.Add(std::move(changes));
        group = ++handedOver_;
    }
    work_.notify_one();
    return group;
}

std::uint64_t PreferencesWriter::Written() const {
    std::lock_guard lock(mutex_);
    return written_;
}

void PreferencesWriter::WaitFor(std::uint64_t group) {
    std::unique_lock lock(mutex_);
    if (written_ >= group) return;
    // Forgets an earlier refusal, so that a new attempt has to answer. With written_ 4 and group 5
    // refused, tried_ goes from 5 back to 4, and the wait lasts until 5 is tried again.
    tried_ = written_;
    isAwaited_ = true;
    work_.notify_one();
    result_.wait(lock, [&] { return tried_ >= group; });
}

double PreferencesWriter::SecondsRefused() const {
    using std::chrono::steady_clock;
    std::lock_guard lock(mutex_);
    return refusedSince_ ? std::chrono::duration<double>(steady_clock::now() - *refusedSince_).count() : 0;
}

void PreferencesWriter::Copy() {
    {
        std::lock_guard lock(mutex_);
        copyIsDue_ = true;
    }
    work_.notify_one();
}

void PreferencesWriter::Run() {
    std::unique_lock lock(mutex_);
    while (true) {
        work_.wait(lock, [&] { return !due_.IsEmpty() || copyIsDue_ || isEnding_; });
        if (due_.IsEmpty() && !copyIsDue_) return;
        CopyDue(lock);
        // Read before WriteDue lets go of the lock: an ending that arrives during the write still
        // gets an attempt of its own.
        const bool isLastTry = isEnding_;
        if (WriteDue(lock)) continue;
        if (isLastTry) return;
        work_.wait_for(lock, std::chrono::seconds(1), [&] { return isAwaited_ || isEnding_; });
    }
}

// False when the disk has refused it; then it is due again, below whatever has come meanwhile.
bool PreferencesWriter::WriteDue(std::unique_lock<std::mutex>& lock) {
    if (due_.IsEmpty()) return true;
    PreferenceChanges changes = std::exchange(due_, {});
    const std::uint64_t group = handedOver_;
    isAwaited_ = false;
    lock.unlock();
    const bool isWritten = Write(changes);
    if (isWritten) changes = {};
    lock.lock();
    if (isWritten) {
        written_ = group;
        refusedSince_.reset();
    } else {
        if (!refusedSince_) refusedSince_ = std::chrono::steady_clock::now();
        // Newer changes go on top: if a=1 was refused and a=2 came meanwhile, a=2 is due.
        changes.Add(std::move(due_));
        due_ = std::move(changes);
    }
    tried_ = group;
    result_.notify_all();
    return isWritten;
}

bool PreferencesWriter::Write(const PreferenceChanges& changes) {
    try {
        file_->Write(changes);
        // The open file can still be read, this write included, so the new one is made from it. If
        // that throws, file_ stays and the changes are due again.
        if (file_->HasGone()) {
            Log::Warning("the preferences have gone from their folder, and are written anew");
            file_ = file_->WriteAnew();
        }
        return true;
    } catch (const std::exception& error) {
        // One line is enough for a full disk.
        if (!refusedSince_) Log::Error(fmt::format("the preferences can't be written: {}", error.what()));
        return false;
    }
}

void PreferencesWriter::CopyDue(std::unique_lock<std::mutex>& lock) {
    // Cleared before the copying, so a request made during it brings another copy. A failed copy
    // isn't repeated.
    if (!std::exchange(copyIsDue_, false)) return;
    lock.unlock();
    try {
        file_->CopyTo(copy_);
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("the preferences can't be copied: {}", error.what()));
    }
    lock.lock();
}
