#pragma once

#include "engine/objects/Component.h"
#include "engine/time/Tween.h"

struct M3Layer;

// A layer of the board as the player sees it; its tiles hang below it. A new board comes in layer by layer,
// from below and from above in turn.
class M3LayerView : public Component {
public:
    Ease ease = Ease::Linear;  // How it comes to rest, and how far it goes beyond its place first.
    float overshoot = 0;
    FIELDS(M3LayerView, ease, overshoot)

    // Waits out of sight.
    void Init(const M3Layer& layer);
    // Glides into its place. The lowest layer begins.
    void Appear();
    // How long a board of so many layers takes.
    static float AppearTime(int layers);

    void Hidden() override;

private:
    int order_ = 1;  // 1 is the lowest.
};
