/*
 * Reads the three numbers by which a level gets easier, and counts the steps a losing streak has
 * earned.
 */
#include "tilegame/progression/formats/DiffLowParam.h"

#include <algorithm>
#include <stdexcept>

#include "util/formats/ColumnText.h"

std::optional<DiffLowParam> DiffLowParam::Read(std::string_view text) {
    if (text.empty()) return {};
    const std::vector<int> numbers = ReadNumbers(text, ';');
    if (numbers.size() < 3) throw std::invalid_argument("three numbers are expected, as in \"2;1;3\"");
    return DiffLowParam{numbers[0], numbers[1], numbers[2]};
}

int DiffLowParam::Times(int losses) const {
    const int most = std::max(max_lower_times, 0);
    // With "2;1;3", five losses make 5 / 2 = 2 steps, and nine make 3, the most.
    return lower_fail_num > 0 ? std::min(losses / lower_fail_num, most) : most;
}
