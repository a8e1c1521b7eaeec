#include "core/timers/AsyncTaskManager.h"

namespace {

REGISTER_COMPONENT(AsyncTaskManager);

}  // namespace

void AsyncTaskManager::AddTask(std::unique_ptr<Task> task) {
    const std::lock_guard lock(lock_);
    tasks_.push_back(std::move(task));
    if (!thread_.joinable()) thread_ = std::thread([this] { Work(); });
    changed_.notify_one();
}

void AsyncTaskManager::Work() {
    std::unique_lock lock(lock_);
    while (true) {
        changed_.wait(lock, [this] { return hasEnded_ || !tasks_.empty(); });
        if (hasEnded_) return;
        auto task = std::move(tasks_.front());
        tasks_.pop_front();
        lock.unlock();
        try {
            task->Execute();
        } catch (...) {
            task->exception = std::current_exception();
        }
        lock.lock();
        finished_.push_back(std::move(task));
    }
}

void AsyncTaskManager::Frame() {
    std::unique_ptr<Task> task;
    {
        const std::lock_guard lock(lock_);
        if (finished_.empty()) return;
        task = std::move(finished_.front());
        finished_.pop_front();
    }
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
