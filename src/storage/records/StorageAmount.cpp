/*
 * Splits an amount into a drawn part, kept in a float, and an integer rest, and adds them up
 * again.
 */
#include "storage/records/StorageAmount.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "storage/StorageManager.h"
#include "util/CommonUtils.h"
#include "util/formats/RandomSource.h"

namespace {

// Up to here a float knows every whole number.
constexpr int largestPart = 1 << 24;

}  // namespace

int StorageAmount::Sum(float eighth, int rest) {
    const double sum = std::nearbyint(double(eighth) * 8) + rest;
    // Summed as a double, so that two large parts reach the clamp without overflowing an int.
    return int(std::clamp<double>(sum, 0, std::numeric_limits<int>::max()));
}

void StorageAmount::SetValue(int value) { SetValue(value, CommonUtils::GetRandomer()); }

void StorageAmount::SetValue(int value, RandomSource& chance) {
    value = std::max(value, 0);
    if (value == GetValue()) return;
    const int part = chance.Draw(std::min(value, largestPart) + 1);
    // Eighths are exact in a float: 100 with a draw of 37 becomes 4.625 and 63.
    eighth_ = float(part) / 8;
    rest_ = value - part;
    StorageManager::CountChange(true);
}
