/*
 * Turns game events into progress of one daily task. The kind of the task is looked up at
 * construction in a fixed table, which pairs the name of an event with a function that weighs such
 * an event. After AddEventListener, an event that arrives goes through OnValueChange to that
 * function, and a positive result is added to the task in DailyTaskSubSystem. The destructor ends
 * the listening.
 */
#include "activity/tasks/spare/DailyTask.h"

#include <algorithm>

#include "activity/spare/ActivityEvents.h"
#include "activity/tasks/DailyTaskSubSystem.h"
#include "core/events/EventDispatcher.h"
#include "storage/resources/ResourceEvents.h"

// The event that it hears of, and how far one of them brings the player.
struct DailyTask::Kind {
    const char *name, *event;
    int (*amount)(const BaseEvent&);
};

template <class Event>
static int Of(const BaseEvent& event, int (*amount)(const Event&)) {
    // An event of another type than the weighing function expects counts 0, so that its fields are
    // never read as something else.
    const auto* known = dynamic_cast<const Event*>(&event);
    return known ? amount(*known) : 0;
}

const DailyTask::Kind* DailyTask::Find(const std::string& kind) {
    constexpr auto once = [](const BaseEvent&) { return 1; };
    constexpr auto coins = [](const BaseEvent& event) {
        // A change of +50 brings 50 and one of -20 brings 0: spending coins takes no progress
        // back.
        return Of<CoinChangedEvent>(event,
                                    [](const auto& change) { return std::max(change.ChangedNumber, 0); });
    };
    constexpr auto beforeLevel = [](const BaseEvent& event) {
        return Of<UseItemEvent>(
            event, [](const auto& use) { return int(use.location == UseItemEvent::Location::BeforeLevel); });
    };
    constexpr auto produced = [](const BaseEvent& event) {
        return Of<MapProductionEvent>(event, [](const auto& production) { return production.count; });
    };
    static const Kind kinds[] = {
        {"CoinDailyTask", "COIN_CHANGED", coins},
        {"SpinDailyTask", "SPIN", once},
        {"BeforeLevelBoostDailyTask", "USE_ITEM", beforeLevel},
        {"ProduceCoinDailyTask", "MAP_PRODUCTION", produced},
        {"ProduceTimeDailyTask", "MAP_PRODUCTION", once},
        {"VideoDailyTask", "WATCH_ADS_VIDEO", once},
        {"DecorationDailyTask", "BUY_DECO_ITEM ", once},
        {"PartakeDailyTask", "", once},
        {"PassDailyTask", "PASS_CHECKPOINT", once},
        {"BoostDailyTask", "USE_ITEM", once},
        {"DoubleVideoDailyTask", "", once},
        {"CandyDailyTask", "USE_ITEM", [](const BaseEvent&) { return 0; }},
    };
    // The names are compared as text. The result points into the static table, so a task can keep
    // it for its whole life; null means an unknown kind.
    const auto found = std::ranges::find(kinds, kind, &Kind::name);
    return found == std::end(kinds) ? nullptr : found;
}

DailyTask::DailyTask(int taskId, const std::string& kind) : TaskId(std::max(taskId, 0)), kind_(Find(kind)) {}

void DailyTask::AddEventListener() {
    // Leaving first keeps a second call from registering the same task twice, which would count
    // each event double.
    RemoveEventListener();
    if (!kind_) return;
    isOnEvent_ = true;
    EventDispatcher::Instance().AddEventListener(kind_->event, Bound(this, &DailyTask::OnValueChange));
}

void DailyTask::RemoveEventListener() {
    // The flag is only set where kind_ is not null, so past this line kind_ can be read.
    if (!isOnEvent_) return;
    isOnEvent_ = false;
    EventDispatcher::Instance().RemoveEventListener(kind_->event, Bound(this, &DailyTask::OnValueChange));
}

void DailyTask::OnValueChange(const BaseEvent& event) {
    if (const int amount = kind_->amount(event); amount > 0)
        DailyTaskSubSystem::Instance().AddTaskProgress(TaskId, amount);
}
