#pragma once

#include <cstdint>
#include <string>

#include "storage/Saved.h"

// Something that can be had so often until a certain hour of the next day. Its two numbers are saved by
// whoever offers it. A clock that was set forward and back closes nothing.
class DailyLimit {
public:
    // The hour belongs to the day after the first time, or after the last one that there was. Then whoever
    // takes only some of it today finds the rest tomorrow, and no more.
    enum class Begins { WithFirst, WithLast };

    DailyLimit(Saved<std::int64_t, Plain>& since, Saved<int, Plain>& taken, int limit, int hour,
               Begins begins = Begins::WithFirst)
        : since_(since), taken_(taken), limit_(limit), hour_(hour), begins_(begins) {}

    // How often it can still be had today.
    int Left() const;
    // The time until it is back: "23:59:59".
    std::string TimeToNext() const;
    void Count();

private:
    bool IsNextDay() const;

    Saved<std::int64_t, Plain>& since_;
    Saved<int, Plain>& taken_;
    const int limit_, hour_;
    const Begins begins_;
};
