#include "util/formats/RandomSource.h"

#include <bit>
#include <stdexcept>
#include <vector>

#include "engine/data/Json.h"

// Neighbouring seeds must not give similar boards, so the seed is well stirred (SplitMix64).
RandomSource::RandomSource(std::uint64_t seed) {
    std::uint64_t z = seed + 0x9E3779B97F4A7C15;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    z ^= z >> 31;
    a_ = std::uint32_t(z);
    b_ = std::uint32_t(z >> 32) | 1;  // Two zeros would give nothing but zeros.
}

// xoroshiro64**: two numbers of state are enough for boards, and stay readable in a table.
int RandomSource::Draw(int end) {
    const std::uint32_t number = std::rotl(a_ * 0x9E3779BB, 5) * 5;
    b_ ^= a_;
    a_ = std::rotl(a_, 26) ^ b_ ^ (b_ << 9);
    b_ = std::rotl(b_, 13);
    return int(std::uint64_t(number) * std::uint64_t(end) >> 32);
}

std::string RandomSource::State() const { return Json::Write(std::vector<std::uint32_t>{a_, b_}); }

void RandomSource::SetState(std::string_view state) {
    const auto numbers = Json::Read<std::vector<std::uint32_t>>(state);
    if (numbers.size() != 2 || (!numbers[0] && !numbers[1]))
        throw std::invalid_argument("a random state is two numbers that are not both zero");
    a_ = numbers[0];
    b_ = numbers[1];
}
