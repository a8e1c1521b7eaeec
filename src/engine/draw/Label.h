#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/Graphic.h"

struct Sprite;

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
    bool evenDigits = false;  // For counters: numbers of the same length are equally wide.
    FIELDS(TextStyle, family, weight, size, colour, outline, outlineWidth, shadow, shadowOffset, shadowBlur,
           evenDigits)

    // The style of this name; the plain one, with an error line, when there is none. A name with "/" is the
    // path of a resource that holds this one style.
    static const TextStyle& Find(std::string_view name);
    // Forgets the read styles, so that changed ones are read anew.
    static void ClearCache();
};

// The letters that a language is written in. A family that lacks a letter leaves it to the next one.
// Japanese, Korean and Chinese share characters, but not their shapes, nor where a line may end: the language
// decides that.
struct TextFont {
    std::string family;    // "Quicksand, Noto Sans"; empty: the style's.
    std::string language;  // "ja", "zh-tw"
    FIELDS(TextFont, family, language)
    bool operator==(const TextFont&) const = default;
};

// A text in the label's rectangle. It may hold tags: colours, <color=#FF8800>twice</color>, links,
// <a href=https://example.org>our page</a>, which RichText lets the player tap, and pictures between the
// words, <quad name=UICommonAtlas/icon_coin size=30 width=1 />, so high and so many times as wide. The
// label's own colour tints all of it, so letters of a white style take it as it is.
class Label : public Graphic {
public:
    std::string text;
    std::string style = "Plain";
    float size = 0;       // 0: the style's.
    float smallest = 20;  // A text that doesn't fit shrinks down to this; 0: it never shrinks.
    float lineSpacing = 1, letterSpacing = 0;
    float wordSpacing = 0, paragraphSpacing = 0;  // More room than usual, in units.
    TextFont font;
    bool wraps = true;
    // Wraps into lines about equally long: no word stands alone below the others. Centred texts always do.
    bool evenLines = false;
    bool isPlain = false;  // Tags in the text are letters, too: for what players write.
    TextAlign align = TextAlign::Center;
    TextPlace place = TextPlace::Middle;
    FIELDS(Label, text, style, size, smallest, lineSpacing, letterSpacing, wraps, evenLines, align, place,
           colour, order, catchesTouch)

    // How much room the text takes within this width, or on one line for 0.
    Vec2 PreferredSize(float width = 0) const;
    // Whether all of the text has room in its rectangle, shrunk if it may shrink, with no word broken.
    bool Fits() const;
    // Where each character lies, in the object's own units.
    std::vector<Rect> Characters() const;
    // The left edge of a character, or of the next one that would come.
    Rect EdgeOf(std::size_t character) const;
    // The address of the link at a point of its own space; empty when there is none.
    std::string LinkAt(Vec2 point) const;
    // Draws each character where `place` moves the corners of its rectangle, for those who bend or animate
    // letters; an empty one draws the text as it is.
    using LetterPlace = std::function<Vec2(std::size_t character, Vec2 corner)>;
    void SetLetterPlace(LetterPlace place) { letterPlace_ = std::move(place); }

    void Paint(Painter& painter) override;
    Rect Bounds() const override;

private:
    struct Setting;
    struct LetteringPlan Plan(float width) const;
    const Setting& Set() const;
    float Resolution(const Painter& painter);
    void PaintLetters(Painter& painter, const Sprite& picture, const Rect& where);

    mutable std::shared_ptr<Setting> setting_;  // The text as it was last set in lines.
    LetterPlace letterPlace_;
    float resolution_ = 0, wantedResolution_ = 0;  // Pixels a unit.
    int steadyFrames_ = 0;
    std::optional<Vec3> lastSeenAt_;
};
