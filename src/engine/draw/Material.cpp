/*
 * Paints a sheet of one colour with a soft-edged hole, round or square, as triangles whose corners
 * differ in alpha. `Paint` reads the hole's measures from the named values, chooses the shape by
 * `look` and draws through a painter clipped to the sheet's rectangle. Either shape fills a `Net`
 * line after line, takes each corner's share of the alpha from `Shade`, and draws the net once it
 * is complete. Without a usable hole `Paint` returns false and sends no triangles.
 */
#include "engine/draw/Material.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "engine/draw/ClippedPainter.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Image.h"

namespace {

REGISTER_COMPONENT(Material);

constexpr int edgeSteps = 6;  // Stripes that make the soft edge.

// How dark the sheet is after this share of the edge: it neither begins nor ends with a visible line.
float Shade(float share) {
    // Corners far outside the soft edge come with shares above 1. Unclamped, the curve would fall
    // again: a share of 1.5 gives 2.25 * 0, a transparent sheet.
    share = std::clamp(share, 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

// Lines of corners, each joined to the next one by triangles.
class Net {
public:
    Net(int width, const Colour& colour) : width_(width), colour_(colour) {}

    // Corners must come line by line, `width_` to a line, because `Draw` finds neighbours by index
    // alone.
    void Add(Vec2 at, float shade) { corners_.push_back({at, {}, colour_.WithAlpha(colour_.a * shade)}); }
    void Draw(Painter& painter) const {
        std::vector<int> order;
        for (int i = width_; i < int(corners_.size()); ++i) {
            // The first corner of a line has no left neighbour; a cell here would join it to the
            // end of the line before. With a width of 3, corner 4 is the first to make a cell: 0,
            // 1, 4 and 4, 3, 0.
            if (i % width_ == 0) continue;
            for (const int corner : {i - width_ - 1, i - width_, i, i, i - 1, i - width_ - 1})
                order.push_back(corner);
        }
        painter.DrawTriangles(nullptr, corners_, order);
    }

private:
    const int width_;
    const Colour colour_;
    std::vector<PaintVertex> corners_;
};

void PaintRoundHole(Painter& painter, const Rect& where, const Colour& colour, Vec2 center, float radius,
                    float edge) {
    constexpr int corners = 64;
    // The farthest corner of the sheet, as seen from the hole's middle, even when that middle lies
    // outside the sheet.
    const Vec2 far{std::max(center.x - where.x, where.Right() - center.x),
                   std::max(center.y - where.y, where.Top() - center.y)};
    std::vector<std::pair<float, float>> rings;  // Radius and shade.
    for (int i = 0; i <= edgeSteps; ++i)
        rings.emplace_back(radius + edge * float(i) / edgeSteps, Shade(float(i) / edgeSteps));
    // The ring is a polygon whose sides run slightly inside its circle, so a hundredth more keeps
    // the sheet's corners covered.
    rings.emplace_back(std::max(far.Length(), radius + edge) * 1.01f, 1);
    // One more than the corners of a ring: the last repeats the angle of the first and closes it.
    Net net(corners + 1, colour);
    for (const auto& [distance, shade] : rings)
        for (int i = 0; i <= corners; ++i) {
            const float angle = 2 * std::numbers::pi_v<float> * float(i) / corners;
            net.Add(center + Vec2{std::cos(angle), std::sin(angle)} * distance, shade);
        }
    net.Draw(painter);
}

// Where the sheet's corners lie along one axis: close together at the hole's edges.
std::vector<float> Cuts(float from, float to, float center, float half, float edge) {
    // Taking the smaller value keeps the cuts in ascending order when the hole reaches past the
    // sheet. From -100 to 100 with center 0, half 20 and edge 6 they are -100, -26, -25 and so on
    // to -20, then 20 to 26, and 100.
    std::vector<float> cuts{std::min(from, center - half - edge)};
    for (int i = edgeSteps; i >= 0; --i) cuts.push_back(center - half - edge * float(i) / edgeSteps);
    for (int i = 0; i <= edgeSteps; ++i) cuts.push_back(center + half + edge * float(i) / edgeSteps);
    cuts.push_back(std::max(to, center + half + edge));
    return cuts;
}

void PaintSquareHole(Painter& painter, const Rect& where, const Colour& colour, Vec2 center, Vec2 half,
                     Vec2 edge) {
    const auto columns = Cuts(where.x, where.Right(), center.x, half.x, edge.x);
    const auto rows = Cuts(where.y, where.Top(), center.y, half.y, edge.y);
    const auto outside = [](float distance, float half, float edge) {
        return std::max(std::abs(distance) - half, 0.0f) / edge;
    };
    // Shares of both axes are joined as a distance, which rounds the soft corners: half an edge
    // out on both gives about 0.71, darker than the 0.5 on a straight side. Inside the hole both
    // are 0, so its cell is drawn fully transparent.
    Net net(int(columns.size()), colour);
    for (const float y : rows)
        for (const float x : columns)
            net.Add({x, y}, Shade(std::hypot(outside(x - center.x, half.x, edge.x),
                                             outside(y - center.y, half.y, edge.y))));
    net.Draw(painter);
}

}  // namespace

Material::Value Material::Get(const std::string& name) const {
    const auto value = values_.find(name);
    return value == values_.end() ? Value{} : value->second;
}

void Material::Created() {
    if (auto* image = Owner().Get<Image>()) image->SetMaterial(this);
}

bool Material::Paint(Painter& painter, const Rect& where, const Colour& colour) const {
    const auto number = [this](const char* name) { return Get(name)[0]; };
    const Vec2 center = Vec2{Get("_Center")[0], Get("_Center")[1]} + where.Center();
    ClippedPainter clipped(painter, ClippedPainter::Within({{where.x, where.y},
                                                            {where.Right(), where.y},
                                                            {where.Right(), where.Top()},
                                                            {where.x, where.Top()}}));
    if (look == "RoundHole" && number("_Silder") > 0) {
        PaintRoundHole(clipped, where, colour, center, number("_Silder"), number("_Gradient"));
        return true;
    }
    const Vec2 half{number("_SliderX"), number("_SliderY")};
    if (look != "SquareHole" || half.x <= 0 || half.y <= 0) return false;
    // The square's shares are divided by the edge, so it may not be 0. The round hole only
    // multiplies by it and needs no such limit.
    constexpr float sharpest = 0.1f;
    PaintSquareHole(clipped, where, colour, center, half,
                    {std::max(number("_GradientX"), sharpest), std::max(number("_GradientY"), sharpest)});
    return true;
}
