#pragma once

#include <array>
#include <map>
#include <string>

#include "engine/objects/Component.h"
#include "engine/objects/Geometry.h"

class Painter;

// A special way to draw the image beside it, steered by values of a name. There are two, both for the dark
// sheet that a guide lays over everything but the one thing to tap. In the units of the image, from its
// middle:
//     "RoundHole"   _Center, _Silder (its radius), _Gradient (how wide its soft edge is)
//     "SquareHole"  _Center, _SliderX, _SliderY (half its size), _GradientX, _GradientY
// Without a hole the sheet is whole. Images with any other look are drawn plainly.
class Material : public Component {
public:
    using Value = std::array<float, 4>;

    std::string look;
    FIELDS(Material, look)

    void Set(const std::string& name, Value value) { values_[name] = value; }
    void Set(const std::string& name, float value) { Set(name, {value, 0, 0, 0}); }
    // What was last set; zeros before that.
    Value Get(const std::string& name) const;

    void Created() override;
    // Draws the image in its way; false when it has none.
    bool Paint(Painter& painter, const Rect& where, const Colour& colour) const;

private:
    std::map<std::string, Value> values_;
};
