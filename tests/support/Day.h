#pragma once

#include "util/DateTime.h"

// Sets the player's clock, by the local time. Until then it is noon on the first of April 2030 in all tests.
void SetDate(const DateTime& local);
