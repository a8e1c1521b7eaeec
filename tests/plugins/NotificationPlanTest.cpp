/*
 * Checks which notices PlanNotices lays down for a player who leaves the game. It works with UTC
 * milliseconds, whereas the rules are about the player's own day, so Plan() converts both ways and
 * gives the result as one line of local times. The first test goes through times, days and faulty
 * settings, the second looks at how the texts are dealt out.
 */
#include "plugins/NotificationPlan.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <set>

#include "config/tables/formats/GlobalTable.h"
#include "support/World.h"
#include "util/DateTime.h"
#include "util/formats/RandomSource.h"

namespace {

class NotificationPlanTest : public WorldTest {
protected:
    NotificationPlanTest() {
        // The expected texts are local times and include a change to summer time, so the zone must
        // not depend on the machine. The C library takes over the new value with tzset().
        setenv("TZ", "Europe/Berlin", 1);
        tzset();
    }

    // When each notice comes by the player's clock, in the order of its time.
    static std::string Plan(const DateTime& now, std::int64_t untilEnergyIsFull, const std::string& days,
                            const std::string& time = "19:00:00",
                            const std::vector<NotificationConfig>& rows = {{100, 2, "Energy", 0}}) {
        GlobalDataJson config;
        config.notification_days = days;
        config.notification_time = time;
        RandomSource chance;
        auto notices = PlanNotices(now.ToUtc().Milliseconds(), untilEnergyIsFull, rows, config, chance);
        // The times are put in order here, so the tests don't depend on the order in which the
        // plan lists them.
        std::ranges::sort(notices, {}, &PlannedNotice::when);
        std::vector<std::string> lines;
        for (const auto& [when, title, text] : notices)
            lines.push_back(DateTime::FromMilliseconds(when).ToLocal().Text("MM-dd HH:mm") +
                            (text == "Energy" ? " energy" : ""));
        return fmt::format("{}", fmt::join(lines, ", "));
    }
};

TEST_F(NotificationPlanTest, HoldsWhatLiesAhead) {
    const DateTime evening(2027, 3, 26, 18, 30);
    constexpr std::int64_t hour = 3600 * 1000;
    EXPECT_EQ(Plan(evening, 0, ""), "") << "energy is full";
    EXPECT_EQ(Plan(evening, hour, ""), "03-26 19:30 energy");
    // Days are counted by the calendar. Adding 48 hours to 03-27 19:00 would lead to 20:00 on the
    // 29th, because an hour is skipped in between.
    EXPECT_EQ(Plan(evening, hour, "1,3,7"), "03-26 19:30 energy, 03-27 19:00, 03-29 19:00, 04-02 19:00")
        << "always at the same time of day, though summer time begins on the 28th";
    EXPECT_EQ(Plan(evening, 0, "0,1"), "03-26 19:00, 03-27 19:00");
    // The chosen time equals the present one to the second, and that already counts as passed.
    EXPECT_EQ(Plan(evening, 0, "0,1", "18:30:00"), "03-27 18:30") << "today's has passed";
    // In UTC it is still 23:30 on the 25th. Day 0 counted from there would be the wrong date.
    EXPECT_EQ(Plan({2027, 3, 26, 0, 30}, 0, "0"), "03-26 19:00") << "his day has begun, though not by UTC";
    // Type 1 counts seconds from now. Forty days are 3456000000 milliseconds, more than 32 bits
    // with a sign can hold, and 18:30 turns into 19:30 through summer time. The row of type 7 and
    // the one with a negative time give no notice.
    EXPECT_EQ(Plan(evening, 0, "", "",
                   {{1, 1, "a", 60}, {2, 1, "b", 40 * 86400}, {3, 7, "c", 60}, {4, 1, "d", -5}}),
              "03-26 18:31, 05-05 19:30")
        << "also after more than a month";
    // One unreadable part drops all reminders, even the valid 1 in "1,x". The energy notice
    // doesn't depend on these settings and stays.
    for (const auto& [days, time] : {std::pair{"1,x", "19:00:00"}, {"1", "19"}, {"1", "25:00:00"}}) {
        EXPECT_EQ(Plan(evening, hour, days, time), "03-26 19:30 energy");
        Forgive(testing::StartsWith("the reminders after some days: "));
    }
}

TEST_F(NotificationPlanTest, EachReminderSaysSomethingElse) {
    GlobalDataJson config;
    config.notification_days = "1,3,7";
    config.notification_time = "19:00:00";
    // Lives outside the loop, so each round draws on from the last instead of starting afresh.
    RandomSource chance;
    std::set<std::string> firsts;
    for (int leaving = 0; leaving < 50; ++leaving) {
        const auto notices = PlanNotices(0, 0, {}, config, chance);
        std::set<std::string> texts;
        for (const PlannedNotice& notice : notices) texts.insert(notice.text);
        EXPECT_EQ(texts, (std::set<std::string>{"Noti_Text_1", "Noti_Text_2", "Noti_Text_3"}));
        firsts.insert(notices.front().text);
    }
    // With a fixed order of texts, all fifty rounds would begin with the same one and the set
    // would hold one entry.
    EXPECT_GT(firsts.size(), 1u);
}

}  // namespace
