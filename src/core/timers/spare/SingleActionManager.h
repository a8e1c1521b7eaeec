#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "framework/Singleton.h"

// Lets an action run at once, and then not again under its key until its time has passed.
class SingleActionManager : public Singleton<SingleActionManager> {
public:
    void ExecuteOnceInFreezeTime(const std::string& key, int milliseconds,
                                 const std::function<void()>& action);

private:
    friend class Singleton<SingleActionManager>;
    bool IsFrozen(const std::string& key);

    std::mutex lock_;
    std::map<std::string, double> timeRecord_;  // Until when, in real time since start.
};
