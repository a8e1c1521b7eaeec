#pragma once

#include "engine/objects/SceneObject.h"

class Animator;
class BaseEvent;

// A small strip with the player's coins and diamonds, for templates that have no room for the bar. It flashes
// when there are more of them.
class TopUIController : public Component {
public:
    // The last one that was made, while it exists.
    inline static Ref<TopUIController> InsUi;

    void SetCoinUIActive(bool active);

    void Created() override;

private:
    void OnCoins(const BaseEvent& event);
    void OnDiamonds(const BaseEvent& event);
    void Show(const char* slot, const char* text, const char* flash, int now, int change);
};
