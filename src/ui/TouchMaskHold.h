#pragma once

// Keeps taps from the game for as long as it is kept: while windows come and go, while rewards fly. It is a
// member of the window, or a variable of the routine, that needs the quiet, so it ends with its owner at the
// latest.
//
//     Routine UIRetryController::FlyHearts() {
//         const TouchMaskHold hold = TouchMaskHold::Take();
//         co_await Seconds(1);
//     }
class TouchMaskHold {
public:
    TouchMaskHold() = default;  // Holds nothing.
    // Should it ever be forgotten, so many taps release it: nobody has to restart the game for that.
    static TouchMaskHold Take(int taps = 10);

    TouchMaskHold(TouchMaskHold&& other) noexcept;
    TouchMaskHold& operator=(TouchMaskHold&& other) noexcept;
    ~TouchMaskHold() { Release(); }

    void Release();

private:
    int number_ = 0;
};
