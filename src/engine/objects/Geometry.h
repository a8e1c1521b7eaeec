#pragma once

#include <cmath>
#include <cstdint>

#include "engine/data/Fields.h"

struct Vec2 {
    float x = 0, y = 0;

    Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    Vec2 operator*(float s) const { return {x * s, y * s}; }
    Vec2 operator/(float s) const { return {x / s, y / s}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    bool operator==(const Vec2&) const = default;
    float Length() const { return std::hypot(x, y); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    Vec2 XY() const { return {x, y}; }
    Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    Vec3 operator/(float s) const { return {x / s, y / s, z / s}; }
    Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    bool operator==(const Vec3&) const = default;
    float Length() const { return std::hypot(x, y, z); }
};

// A rectangle by its lower left corner; y points up.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    float Right() const { return x + width; }
    float Top() const { return y + height; }
    Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    Vec2 Size() const { return {width, height}; }
    bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    bool Overlaps(const Rect& o) const {
        return x < o.Right() && o.x < Right() && y < o.Top() && o.y < Top();
    }
    bool operator==(const Rect&) const = default;
};

// Red, green, blue and alpha from 0 to 1; in files "#FFF9EA" or "#FFF9EA80".
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    Colour operator*(const Colour& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    bool operator==(const Colour&) const = default;
    static Colour Hex(std::uint32_t rgb) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
    }
};

// Where an object's points lie in the world: turned, scaled and moved in the plane, and moved in depth.
struct Placement {
    float xx = 1, xy = 0, yx = 0, yy = 1;  // The world's share of the local x axis and y axis.
    Vec3 at;
    float depthScale = 1;

    Vec3 Apply(Vec3 p) const {
        return {xx * p.x + yx * p.y + at.x, xy * p.x + yy * p.y + at.y, depthScale * p.z + at.z};
    }
    Vec3 ApplyInverse(Vec3 p) const;
    Placement operator*(const Placement& inner) const;
    // The placement of something at this place, turned against the clock by these degrees.
    static Placement Of(Vec3 at, float degrees, Vec3 scale);
};

template <class T>
T Mix(const T& from, const T& to, float share) {
    return from + (to - from) * share;
}
inline Colour Mix(const Colour& from, const Colour& to, float share) {
    return {Mix(from.r, to.r, share), Mix(from.g, to.g, share), Mix(from.b, to.b, share),
            Mix(from.a, to.a, share)};
}

// In files, points are [x, y] and [x, y, z], and colours texts like "#FFF9EA".
template <>
struct Describe<Vec2> {
    static ValueType Make() { return {.kind = ValueType::Kind::Numbers, .count = 2}; }
};
template <>
struct Describe<Vec3> {
    static ValueType Make() { return {.kind = ValueType::Kind::Numbers, .count = 3}; }
};
bool ReadColour(std::string_view text, Colour& colour);
std::string WriteColour(const Colour& colour);
template <>
struct Describe<Colour> {
    static ValueType Make() {
        return {
            .kind = ValueType::Kind::Named,
            .fromText = [](void* value,
                           std::string_view text) { return ReadColour(text, *static_cast<Colour*>(value)); },
            .toText = [](const void* value) { return WriteColour(*static_cast<const Colour*>(value)); },
            .form = "colour"};
    }
};
