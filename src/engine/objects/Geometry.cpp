/*
 * Builds, chains and undoes placements, in which turn and scale become the images of the two local
 * axes while depth is scaled apart, and turns colours into texts and back.
 */
#include "engine/objects/Geometry.h"
#include "engine/data/NumberIn.h"

#include <fmt/format.h>

#include <algorithm>
#include <numbers>

Placement Placement::Of(Vec3 at, float degrees, Vec3 scale) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    const float cosine = degrees == 0 ? 1 : std::cos(angle);
    const float sine = degrees == 0 ? 0 : std::sin(angle);
    // Scaled first, then turned: at 90 degrees and scale (2, 3) the x axis becomes (0, 2) and the
    // y axis (-3, 0).
    return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, at, scale.z};
}

// The inner placement acts first: (a * b).Apply(p) is a.Apply(b.Apply(p)), up to rounding.
Placement Placement::operator*(const Placement& inner) const {
    return {xx * inner.xx + yx * inner.xy,
            xy * inner.xx + yy * inner.xy,
            xx * inner.yx + yx * inner.yy,
            xy * inner.yx + yy * inner.yy,
            Apply(inner.at),
            depthScale * inner.depthScale};
}

// What was shrunk to nothing has no way back: all its points count as its middle.
Vec3 Placement::ApplyInverse(Vec3 p) const {
    const Vec3 from = p - at;
    const float area = xx * yy - xy * yx;
    const float depth = depthScale == 0 ? 0 : from.z / depthScale;
    if (area == 0) return {0, 0, depth};
    return {(yy * from.x - yx * from.y) / area, (xx * from.y - xy * from.x) / area, depth};
}

bool ReadColour(std::string_view text, Colour& colour) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
    const auto bits = NumberIn<std::uint32_t>(text.substr(1), 16);
    if (!bits) return false;
    // In "#FFF9EA80" the shift drops the 80 and leaves FFF9EA; the low byte then gives alpha 128 /
    // 255. Both returns above leave colour untouched.
    colour = Colour::Hex(text.size() == 7 ? *bits : *bits >> 8);
    if (text.size() == 9) colour.a = float(*bits & 255) / 255;
    return true;
}

std::string WriteColour(const Colour& colour) {
    const auto byte = [](float share) { return int(std::lround(std::clamp(share, 0.0f, 1.0f) * 255)); };
    std::string text = fmt::format("#{:02X}{:02X}{:02X}", byte(colour.r), byte(colour.g), byte(colour.b));
    // Alpha is left out once it rounds to 255, so 0.999 reads back as 1, while 0.5 is written as
    // 80.
    if (byte(colour.a) < 255) text += fmt::format("{:02X}", byte(colour.a));
    return text;
}
