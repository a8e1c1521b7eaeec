#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"

// What decides how a text looks, wherever it stands.
struct LetteringPlan {
    std::string text;  // With its tags.
    std::string style;
    float size = 0;
    float width = 0;  // Lines are wrapped to this; 0: they never are.
    float lineSpacing = 1, letterSpacing = 0;
    TextAlign align = TextAlign::Center;
    float wordSpacing = 0, paragraphSpacing = 0;
    TextFont font;
    bool isPlain = false;  // Tags in the text are letters, too.

    bool operator==(const LetteringPlan&) const = default;
};

// A text set in lines, in units: its size, where its characters lie, and its picture. Labels that show the
// same share one, and it outlives them for a while, so that a window that opens again finds its texts drawn.
class Lettering {
public:
    static std::shared_ptr<Lettering> Of(const LetteringPlan& plan);
    // Only its size, for those who still search for one that fits; words are not broken.
    static Vec2 Measure(const LetteringPlan& plan);
    // Starts the text system on another thread: its first text takes longer than a frame.
    static void WarmUp();
    // Waits for that start: a program that ends before it would take the system away from that thread.
    static void EndWarmUp();
    static void ClearCache();
    // Where the characters of a text begin, in bytes, and where the last one ends. What the eye takes for one
    // is one, however many letters it was put together from.
    static std::vector<std::size_t> Breaks(const std::string& text);

    Vec2 size;
    std::vector<Rect> characters;  // From the block's upper left corner; y points up, so they lie below 0.
    Rect end;                      // Where the next character would stand.
    struct Link {
        std::string address;
        std::vector<Rect> characters;
    };
    std::vector<Link> links;
    struct Inset {
        SpriteName sprite;
        Rect where;
    };
    std::vector<Inset> insets;  // The pictures between the words.

    // The finished picture for this many pixels a unit. It reaches beyond the block, for outlines and
    // shadows: `where` tells how far.
    struct Picture {
        float pixelsPerUnit;
        Sprite sprite;
        Rect where;  // From the block's upper left corner, as above.
    };
    const Picture& Draw(float pixelsPerUnit);

private:
    LetteringPlan plan_;
    std::vector<Picture> pictures_;
};
