#pragma once

#include <condition_variable>
#include <deque>
#include <exception>
#include <memory>
#include <mutex>
#include <thread>

#include "framework/Manager.h"

// Work too long for a frame. `Execute` runs beside the game and touches nothing of it; `OnFinish` runs on the
// main thread afterwards, and finds in `exception` what went wrong.
class Task {
public:
    virtual ~Task() = default;
    virtual void Execute() = 0;
    virtual void OnFinish() = 0;

    std::exception_ptr exception;
};

// Runs tasks on a thread of its own, one after another. They finish in that order, at most one a frame. A run
// without a window waits for them, so that it always goes the same way.
class AsyncTaskManager : public Manager<AsyncTaskManager> {
public:
    void AddTask(std::unique_ptr<Task> task);

    void Frame() override;
    void Destroyed() override;  // Waits for the task that runs now; the others never do.

private:
    void Work();

    std::mutex lock_;
    std::condition_variable changed_;
    std::deque<std::unique_ptr<Task>> tasks_, finished_;
    std::thread thread_;
    bool isWorking_ = false;
    bool hasEnded_ = false;
};
