#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "framework/Manager.h"

// Carries out only the latest of several equal requests, once nobody has repeated it for a while: work that
// is asked for in bursts, or from another thread. The actions run on the main thread, in real time.
class DelayActionManager : public Manager<DelayActionManager> {
public:
    // Any thread may ask. A new request takes the place of one that still waits under its key. Without a
    // delay the action runs now, inside the call.
    void DebounceInMainThread(const std::string& key, int milliseconds, std::function<void()> action);
    void Frame() override;

private:
    struct Request {
        std::string key;
        double due;  // By the real time since start: the player may set the wall clock back.
        std::function<void()> action;
    };
    std::function<void()> TakeDue();

    std::mutex lock_;
    std::vector<Request> requests_;
};
