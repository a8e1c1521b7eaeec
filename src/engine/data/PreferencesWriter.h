#pragma once

#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/data/PreferencesFile.h"

// Brings the changes of the preferences to the disk, on a thread of its own. What is handed over at once is
// written at once. While the disk is busy, groups of changes add up, but none is ever split and none
// overtakes another. When the disk refuses them they stay due, and the newest state is tried again every
// second. A file that was deleted meanwhile comes back.
class PreferencesWriter {
public:
    // Copies go to the second file.
    PreferencesWriter(std::unique_ptr<PreferencesFile> file, std::filesystem::path copy);
    // Tries once more to write what is still due.
    ~PreferencesWriter();

    // The number of this group, counting from 1.
    std::uint64_t HandOver(PreferenceChanges changes);
    // The last group that is safe on the disk.
    std::uint64_t Written() const;
    // Waits until this group is written, or refused once more.
    void WaitFor(std::uint64_t group);
    // For how long the disk has refused what is due; 0 while it takes everything.
    double SecondsRefused() const;
    // Copies the whole file as it is, before anything else is written.
    void Copy();

private:
    void Run();
    bool WriteDue(std::unique_lock<std::mutex>& lock);
    bool Write(const PreferenceChanges& changes);
    void CopyDue(std::unique_lock<std::mutex>& lock);

    std::unique_ptr<PreferencesFile> file_;  // The thread's own; everything below the mutex is shared.
    const std::filesystem::path copy_;

    mutable std::mutex mutex_;
    std::condition_variable work_, result_;
    PreferenceChanges due_;
    std::uint64_t handedOver_ = 0, written_ = 0;
    std::uint64_t tried_ = 0;  // The last group that was written or refused.
    std::optional<std::chrono::steady_clock::time_point> refusedSince_;
    bool copyIsDue_ = false;
    bool isAwaited_ = false;  // Somebody waits, so a refused group is tried again at once.
    bool isEnding_ = false;

    std::thread thread_;
};
