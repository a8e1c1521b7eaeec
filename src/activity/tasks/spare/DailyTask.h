#pragma once

#include <string>

#include "core/events/BaseEvent.h"
#include "engine/objects/Ref.h"

// Something that a player can do each day: it hears of an event, and reports how far each one brings him.
class DailyTask : public Object {
public:
    // What it counts: "CoinDailyTask". An unknown one counts nothing.
    DailyTask(int taskId, const std::string& kind);
    ~DailyTask() override { RemoveEventListener(); }

    void AddEventListener();
    void RemoveEventListener();

    const int TaskId;

private:
    struct Kind;
    static const Kind* Find(const std::string& kind);
    void OnValueChange(const BaseEvent& event);

    const Kind* const kind_;
    bool isOnEvent_ = false;
};
