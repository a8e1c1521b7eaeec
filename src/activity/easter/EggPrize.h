#pragma once

#include <string>

struct Easter2022EggReward;
class Image;

// How windows show what is in the eggs.
struct EggPrize {
    static void ShowPicture(Image* image, const Easter2022EggReward& reward);
    // "×5", or a time such as "10m"; empty for what comes once.
    static std::string Amount(const Easter2022EggReward& reward);
    // What comes once has a name; otherwise this is empty.
    static std::string Name(const Easter2022EggReward& reward);
    // Whether both are the same thing, perhaps more of it.
    static bool AreAlike(const Easter2022EggReward& one, const Easter2022EggReward& other);
};
