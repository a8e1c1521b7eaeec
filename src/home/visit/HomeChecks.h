#pragma once

#include <functional>
#include <string>
#include <vector>

// Something that the home may have for the player when he comes in: a gift, an offer, news of an event.
struct HomeCheck {
    enum When { Always, AfterLevel };

    std::string tag;  // What the log calls it.
    When when = Always;
    // Shows it, and answers whether there was anything. Where a window is named, it only answers.
    std::function<bool()> show;
    std::string window = {};
    float pause = 0;  // For so many seconds the player sees the home alone first.
    // Whether it wants money, a video or a good word. There is a rest between two of these.
    std::function<bool()> sells = [] { return false; };
    bool canWait = false;    // For the next visit, when two things have come up in this one.
    bool comesOnce = false;  // In a visit: it would only say the same again.
};

// All there is, in the order in which the home looks for it.
std::vector<HomeCheck> HomeChecks();
