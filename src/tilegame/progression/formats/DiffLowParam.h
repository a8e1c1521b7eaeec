#pragma once

#include <optional>
#include <string_view>

// How a level gets easier for those who keep losing it: after so many losses it is dealt with so many kinds
// less, a few times over.
struct DiffLowParam {
    int lower_fail_num = 0;
    int lower_per_time = 0;
    int max_lower_times = 0;

    // Reads "2;1;3"; an empty text is none, and the level stays as hard as it is. Throws
    // std::invalid_argument for anything else.
    static std::optional<DiffLowParam> Read(std::string_view text);

    // How often it has got easier after so many losses in a row.
    int Times(int losses) const;
    // With how many kinds it is dealt then. It may be fewer than any level should have.
    int Lower(int difficulty, int times) const { return difficulty - lower_per_time * times; }
};
