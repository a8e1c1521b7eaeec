#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "framework/Manager.h"

class ISubject;

// Brings notices of other threads to the main thread, which raises them in its next frame.
class EventSpawner : public Manager<EventSpawner> {
public:
    void TriggerInMainThread(std::shared_ptr<ISubject> subject);
    void Frame() override;

    // ---- Spare: the game does without these ----

    // Raises a notice at once; none is nothing to raise.
    static void Trigger(ISubject* subject);

private:
    std::mutex eventLock_;
    std::vector<std::shared_ptr<ISubject>> eventQueue_;
};
