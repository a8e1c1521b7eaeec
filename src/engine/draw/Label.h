#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Graphic.h"

enum class TextAlign { Left, Center, Right };
NAMES(TextAlign, Left, Center, Right)
enum class TextPlace { Top, Middle, Bottom };
NAMES(TextPlace, Top, Middle, Bottom)

// How letters look, by a name that all labels share: "Button green". Declared in content/styles.json.
struct TextStyle {
    std::string family = "Quicksand";
    int weight = 700;
    float size = 32;  // In canvas units, where a label doesn't say.
    Colour colour{0.357f, 0.216f, 0.086f, 1};
    Colour outline{0, 0, 0, 0};
    float outlineWidth = 0;  // In canvas units, all around.
    Colour shadow{0, 0, 0, 0};
    Vec2 shadowOffset{0, -2};
    float shadowBlur = 0;
    FIELDS(TextStyle, family, weight, size, colour, outline, outlineWidth, shadow, shadowOffset, shadowBlur)

    // The style of this name; the plain one, with an error line, when there is none.
    static const TextStyle& Find(std::string_view name);
};

// A text in the label's rectangle. It may hold colour tags: <color=#FF8800>twice</color>.
class Label : public Graphic {
public:
    std::string text;
    std::string style = "Plain";
    float size = 0;      // 0: the style's.
    float smallest = 0;  // A text that doesn't fit shrinks down to this; 0: it never shrinks.
    float lineSpacing = 1, letterSpacing = 0;
    bool wraps = true;
    TextAlign align = TextAlign::Center;
    TextPlace place = TextPlace::Middle;
    FIELDS(Label, text, style, size, smallest, lineSpacing, letterSpacing, wraps, align, place, colour, order,
           catchesTouch)

    // How much room the text takes within this width, or on one line for 0.
    Vec2 PreferredSize(float width = 0) const;
    // Where each character lies, in the object's own units; for those who bend or animate letters.
    std::vector<Rect> Characters() const;

    void Paint(Painter& painter) override;
    Rect Bounds() const override;

private:
    struct Drawn;
    std::shared_ptr<Drawn> drawn_;
};
