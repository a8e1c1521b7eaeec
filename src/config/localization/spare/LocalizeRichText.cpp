/*
 * Fades a label by changing the alpha of its colour once a frame, and runs the callback after the
 * last step.
 */
#include "config/localization/LocalizeRichText.h"

#include "engine/draw/Label.h"

Colour LocalizeRichText::GetColor() const {
    const Label* label = GetRichText();
    return label ? label->colour : Colour{1, 1, 1, 1};
}

void LocalizeRichText::SetAlpha(float alpha) {
    Colour colour = GetColor();
    colour.a = alpha;
    SetColor(colour);
}

void LocalizeRichText::DoFade(float alpha, float seconds, Callback<> callback) {
    Start(Fade(alpha, seconds, std::move(callback)));
}

Routine LocalizeRichText::Fade(float alpha, float seconds, Callback<> callback) {
    constexpr float stepsASecond = 30;
    // Half a second gives 15 steps. The loop makes one pass more, and the last one sets alpha
    // itself, free of rounding. With 0 steps that is also the first pass.
    const int steps = int(seconds * stepsASecond);
    const float step = steps > 0 ? (alpha - GetColor().a) / float(steps) : 0, begin = alpha > 0 ? 0 : 1;
    for (int i = 0; i <= steps; ++i) {
        SetAlpha(i == steps ? alpha : begin + float(i) * step);
        co_await EndOfFrame();
    }
    callback();
}
