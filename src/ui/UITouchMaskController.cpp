#include "ui/UITouchMaskController.h"

#include "engine/system/Pending.h"

void UITouchMaskController::ShowMask(int taps) { Pending("UITouchMaskController::ShowMask"); }
void UITouchMaskController::HideMask() { Pending("UITouchMaskController::HideMask"); }

TouchMaskHold TouchMaskHold::Take(int taps) { return Pending("TouchMaskHold::Take", TouchMaskHold()); }

TouchMaskHold::TouchMaskHold(TouchMaskHold&& other) noexcept : number_(std::exchange(other.number_, 0)) {}

TouchMaskHold& TouchMaskHold::operator=(TouchMaskHold&& other) noexcept {
    std::swap(number_, other.number_);
    return *this;
}

void TouchMaskHold::Release() { number_ = 0; }
