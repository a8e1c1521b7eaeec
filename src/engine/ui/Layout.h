#pragma once

#include <vector>

#include "engine/draw/Label.h"
#include "engine/objects/Component.h"

enum class LayoutKind { Row, Column, Grid };
NAMES(LayoutKind, Row, Column, Grid)

// What stays free within an edge; [left, top, right, bottom] in files.
struct Margins {
    float left = 0, top = 0, right = 0, bottom = 0;
};
template <>
struct Describe<Margins> {
    static ValueType Make() { return {.kind = ValueType::Kind::Numbers, .count = 4}; }
};

// Lines up the children of its rectangle before each picture: in a row from the left, in a column from the
// top, or in a grid that fills row after row. Hidden children take no room. Neither do those that stretch
// along it, such as a background; across it they may stretch.
class Layout : public Component {
public:
    LayoutKind kind = LayoutKind::Row;
    Margins padding;
    Vec2 spacing;                         // Between neighbours, sideways and downwards.
    TextAlign align = TextAlign::Center;  // Where the children lie when there is room to spare.
    TextPlace place = TextPlace::Middle;
    bool fitsWidth = false, fitsHeight = false;  // Its rectangle becomes as large as what it holds.
    bool fitsTexts = true;                       // A text gets the length that its letters take.
    Vec2 cell{100, 100};                         // Grid: the size of every child.
    int columns = 0;                             // Grid: so many side by side; 0: as many as fit.
    FIELDS(Layout, kind, padding, spacing, align, place, fitsWidth, fitsHeight, fitsTexts, cell, columns)

    // How many lie side by side in a grid of its present width.
    int ColumnsNow() const;

    void Shown() override;
    void Hidden() override;

    // Lines up everything at and below an object now, for callers who need its sizes at once.
    static void Refresh(const SceneObject& tree);
    // Lines up everything on stage. The frame loop calls it before drawing.
    static void UpdateAll();

private:
    struct Item;

    static void Arrange(std::vector<Layout*> layouts);
    bool Arrange();
    std::vector<Item> Items() const;
    Vec2 PlaceLine(std::vector<Item>& items) const;
    Vec2 PlaceGrid(std::vector<Item>& items) const;
};
