#include <cmath>
#include <numbers>

#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"

namespace {

constexpr float degree = std::numbers::pi_v<float> / 180;

// Bends a text around a circle.
class CircleText : public Component {
public:
    float radius = 50;
    float srcAngle = 90;      // Of the first letter, from the top and against the clock.
    float totalDegree = 180;  // The text's share of the circle.
    FIELDS(CircleText, radius, srcAngle, totalDegree)

    void Frame() override {
        Label* text = Owner().Get<Label>();
        if (!text || text->text == bent_) return;
        bent_ = text->text;
        const auto letters = text->Characters();
        const float step = letters.empty() ? 0 : totalDegree / float(letters.size());
        text->SetLetterPlace([=, radius = radius, first = srcAngle](std::size_t letter, Vec2 corner) {
            if (letter >= letters.size()) return corner;
            const float angle = (first - step * float(letter)) * degree;
            const Vec2 at = corner - letters[letter].Center() + Vec2{0, radius};
            return Vec2{at.x * std::cos(angle) - at.y * std::sin(angle),
                        at.x * std::sin(angle) + at.y * std::cos(angle)};
        });
    }

private:
    std::string bent_;
};
REGISTER_COMPONENT(CircleText);

}  // namespace
