#pragma once

#include <vector>

#include "storage/resources/ResData.h"

// The day's gift. Where there is advertising, it is for whoever watches a video. Elsewhere it is his before
// its window comes up, which is told what he has got.
struct DailyGift {
    // What is in it: more for owners of a membership card, and at the end what an event adds. Empty, with an
    // error line, where the tables have none for the player.
    static std::vector<ResData> Today();
    // Answers what he has really got.
    static std::vector<ResData> Give(const std::vector<ResData>& gift);
};
