#pragma once

#include <string>

// How much of something: an exact amount, or a range to draw from.
struct ResNum {
    int min = 0, max = 0;

    // Reads "5" or "3,8"; throws std::invalid_argument for anything else.
    void Init(const std::string& text);
};

// Some amount of a resource, as rewards and prices name it.
struct ResData {
    int id = 0;
    ResNum num;
};
