/*
 * Tasks pass through two queues under one lock: AddTask fills the first, a worker thread started
 * by the first task executes them and moves each to the second, and Frame hands one back through
 * OnFinish. Destroyed sets the flag that ends the worker, then joins it.
 */
#include "core/timers/AsyncTaskManager.h"

#include "engine/system/Program.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(AsyncTaskManager);

}  // namespace

void AsyncTaskManager::AddTask(std::unique_ptr<Task> task) {
    const std::lock_guard lock(lock_);
    tasks_.push_back(std::move(task));
    if (!thread_.joinable()) {
        DebugUtil::Log("StartThread");
        thread_ = std::thread([this] { Work(); });
    }
    changed_.notify_one();
}

void AsyncTaskManager::Work() {
    std::unique_lock lock(lock_);
    while (true) {
        changed_.wait(lock, [this] { return hasEnded_ || !tasks_.empty(); });
        if (hasEnded_) return;
        auto task = std::move(tasks_.front());
        tasks_.pop_front();
        // Marks a task that is in neither queue, so that Frame doesn't take empty queues for
        // idleness.
        isWorking_ = true;
        lock.unlock();
        try {
            task->Execute();
        } catch (...) {
            // An exception that left the thread's function would end the program.
            task->exception = std::current_exception();
        }
        lock.lock();
        finished_.push_back(std::move(task));
        isWorking_ = false;
        changed_.notify_all();
    }
}

void AsyncTaskManager::Frame() {
    std::unique_ptr<Task> task;
    {
        std::unique_lock lock(lock_);
        const auto isDone = [this] { return !finished_.empty() || (tasks_.empty() && !isWorking_); };
        if (!Program::IsLive()) changed_.wait(lock, isDone);
        if (finished_.empty()) return;
        task = std::move(finished_.front());
        finished_.pop_front();
    }
    // Outside the lock, so that OnFinish can call AddTask.
    task->OnFinish();
}

void AsyncTaskManager::Destroyed() {
    {
        const std::lock_guard lock(lock_);
        hasEnded_ = true;
        changed_.notify_one();
    }
    if (thread_.joinable()) thread_.join();
}
