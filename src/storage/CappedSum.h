#pragma once

#include <limits>

// Sums of whole numbers that stop at the ends of their type instead of turning over. For everything that the
// player collects or counts.
template <class T>
T CappedSum(T a, T b) {
    T sum;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return b < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

template <class T>
T CappedDifference(T a, T b) {
    T difference;
    if (!__builtin_sub_overflow(a, b, &difference)) return difference;
    return b < 0 ? std::numeric_limits<T>::max() : std::numeric_limits<T>::min();
}
