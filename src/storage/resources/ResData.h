#pragma once

#include <string>

struct Sprite;

// How much of something: an exact amount, or a range from which it is drawn once. So a reward shows and
// grants the same, however often it is asked.
struct ResNum {
    int min = 0, max = 0;

    // Reads "5" or "3,8"; throws std::invalid_argument for anything else.
    void Init(const std::string& text);
    int Num();
    // Draws anew.
    int GenNum();

private:
    int _num = -1;  // Below 0 until it is drawn.
};

// Some amount of a resource, as tables name rewards and prices.
struct ResData {
    int id = 0;
    std::string sid;  // Of a piece of furniture, where the entry names one instead of a resource.
    ResNum num;
    const Sprite* sprite = nullptr;  // Filled by the window that shows the entry.
    std::string sprite_name;

    // Whether the entry has an amount to show.
    bool ShouldShowNum() const;
    // "x250", or a time such as "1h 30m" or "7d".
    std::string NumString(const std::string& prefix);
};
