#pragma once

#include <array>
#include <string>

#include "engine/objects/Component.h"

// A special way to draw the image beside it, such as a dark sheet with a soft hole, steered by values of a
// name. Images are drawn plainly until such ways exist.
class Material : public Component {
public:
    using Value = std::array<float, 4>;

    std::string look;  // Which way.
    FIELDS(Material, look)

    void Set(const std::string& name, Value value);
    void Set(const std::string& name, float value) { Set(name, {value, 0, 0, 0}); }
    // What was last set; zeros before that.
    Value Get(const std::string& name) const;
};
