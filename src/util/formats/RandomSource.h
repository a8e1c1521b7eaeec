#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Chance, as the levels use it. The same state gives the same draws on every machine and with every library,
// so a level can name its state and always look the same.
class RandomSource {
public:
    explicit RandomSource(std::uint64_t seed = 0);
    virtual ~RandomSource() = default;

    // A whole number from 0 up to, but not including, `end`.
    virtual int Draw(int end);

    // Two numbers as JSON, such as "[17,4]".
    std::string State() const;
    // Goes on from such a text. Throws, and changes nothing, when it isn't one.
    void SetState(std::string_view state);

private:
    std::uint32_t a_, b_;
};
