#pragma once

#include <utility>

// A hold that anybody may take, and that ends with its owner: a member of the window, or a variable of the
// routine, that needs it. As long as one is kept, IsAnyHeld says so. Each kind is a class of its own,
// `class LevelPauseHold : public CountedHold<LevelPauseHold>`.
template <class Kind>
class CountedHold {
public:
    CountedHold() = default;  // Holds nothing.
    static Kind Take() {
        Kind hold;
        hold.isHolding_ = true;
        ++held_;
        return hold;
    }
    static bool IsAnyHeld() { return held_ > 0; }

    CountedHold(CountedHold&& other) noexcept : isHolding_(std::exchange(other.isHolding_, false)) {}
    CountedHold& operator=(CountedHold&& other) noexcept {
        if (this == &other) return *this;
        Release();
        isHolding_ = std::exchange(other.isHolding_, false);
        return *this;
    }
    ~CountedHold() { Release(); }

    bool IsHeld() const { return isHolding_; }
    void Release() {
        if (std::exchange(isHolding_, false)) --held_;
    }

private:
    bool isHolding_ = false;
    inline static int held_ = 0;
};
