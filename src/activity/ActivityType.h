#pragma once

// The seasons' events. Saves and tables know them by these numbers; the years are part of the names.
enum class ActivityType {
    ActivityNone = 0,
    SummerBeach = 1,
    ThanksGiving2021 = 2,
    Christmas2021 = 3,
    Valentine2022 = 4,
    Easter2022 = 5,
    End  // Stands behind the last one.
};
