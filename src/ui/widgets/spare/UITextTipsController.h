#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/time/Tween.h"

// A text that fades in, can be read for two seconds, and fades out. It comes from a pool and goes back there.
class UITextTipsController : public Component {
public:
    void TipMsg(const std::string& content);

private:
    Tween fading_;
};
