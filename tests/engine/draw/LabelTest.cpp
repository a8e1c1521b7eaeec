/*
 * Checks how a label measures, breaks, places and draws its text. Write puts a label on the
 * canvas, and a test then reads PreferredSize or Characters, which need no drawing, or calls Draw
 * and has Inked search the picture. Texts to be searched for are written in pure red, green or
 * blue, so that one colour channel tells one letter or layer from another. Characters gives places
 * from the middle of the label, with y growing upwards, whereas Inked counts from the lower left
 * corner of the picture.
 */
#include "engine/draw/DrawnStage.h"
#include "engine/draw/Label.h"
#include "engine/draw/Lettering.h"

namespace {

class LabelTest : public DrawnStage {
protected:
    LabelTest() {
        files["Settings/Styles"] = R"({"Counter": {"evenDigits": true},
            "Raised": {"colour": "#FF0000", "outline": "#00FF00", "outlineWidth": 4,
                       "shadow": "#0000FF", "shadowOffset": [12, -8]}})";
        // Styles cached earlier would otherwise hide the ones just put into files.
        TextStyle::ClearCache();
    }
    // The styles written above must not outlive the test in the cache.
    ~LabelTest() override { TextStyle::ClearCache(); }

    // Every call adds a further label and leaves earlier ones on the canvas, so a test may measure
    // with one and check with the next.
    Label& Write(const std::string& text, Rect where = {0, 0, 200, 100}) {
        auto& label = Place("label", where).Add<Label>();
        label.text = text;
        return label;
    }
    // What the last picture has of one of the three colours, from 0 to 2.
    Rect Inked(int channel) const {
        // The edges start inside out, so the first inked pixel sets all four. If nothing is inked,
        // the rectangle comes out with a width of -200 and a height of -100.
        int left = width, right = 0, bottom = height, top = 0;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                // Channel 1 reads the third and fourth digit of "rrggbb". Values below 100 of 255
                // are passed over, so faint edge pixels don't widen the result.
                if (std::stoi(At(x, y).substr(std::size_t(channel) * 2, 2), nullptr, 16) < 100) continue;
                left = std::min(left, x);
                // Right and top lie one past the last pixel: a lone pixel at x = 7 gives 7 to 8, a
                // width of 1.
                right = std::max(right, x + 1);
                bottom = std::min(bottom, y);
                top = std::max(top, y + 1);
            }
        return {float(left), float(bottom), float(right - left), float(top - bottom)};
    }
};

TEST_F(LabelTest, SizesAreKnownWithoutDrawing) {
    // Measuring has to work with the renderer closed. The fixture closes it once more at the end.
    Renderer::Close();
    Label& label = Write("Nine warm rooms");
    const Vec2 line = label.PreferredSize(), wrapped = label.PreferredSize(line.x * 0.7f);
    EXPECT_GT(line.x, line.y * 4);
    EXPECT_LT(wrapped.x, line.x * 0.7f + 0.1f);
    EXPECT_FLOAT_EQ(wrapped.y, line.y * 2);
    // Given exactly the width it asked for, a text must not wrap through rounding.
    EXPECT_EQ(label.PreferredSize(line.x), line);

    // Tags take no room, so the size is that of the bare words.
    label.text = "Nine <color=#FF0000>warm</color> rooms";
    EXPECT_EQ(label.PreferredSize(), line);
    label.text = "1 < 2 <b>";  // No tags of ours.
    EXPECT_EQ(label.Characters().size(), 9u);
    label.size = 64;
    EXPECT_GT(label.PreferredSize().y, line.y * 1.9f);
}

TEST_F(LabelTest, TextsShrinkUntilTheyFitWithoutBreakingWords) {
    Label& label = Write("Extraordinary furniture", {0, 0, 120, 60});
    label.size = 60;
    label.smallest = 10;
    const auto characters = label.Characters();
    // Two lines have to fit into the height of 60, with half a unit to spare for rounding.
    EXPECT_LE(characters.front().height * 2, 60.5f);
    EXPECT_FLOAT_EQ(characters[12].y, characters[0].y);  // "Extraordinary" stays on one line.
    EXPECT_LT(characters[14].y, characters[0].y);
    EXPECT_GT(characters[0].height, 15);  // No smaller than it must be.

    // The lower limit wins over fitting: two lines higher than 40 can't fit into 60, yet the
    // letters shrink no further.
    label.smallest = 40;
    EXPECT_GT(label.Characters().front().height, 40);
}

TEST_F(LabelTest, NoWordStandsAloneBelowEvenLines) {
    const std::string text = "one two three four";
    const float width = Write(text, {0, 0, 600, 200}).PreferredSize().x;
    for (const bool isEven : {false, true}) {
        // One unit less than the whole line needs, so that exactly one break is due.
        Label& label = Write(text, {0, 0, width - 1, 200});
        label.align = TextAlign::Left;  // Centred lines are even anyway.
        label.evenLines = isEven;
        const auto characters = label.Characters();
        // Plain breaking sends just "four" down. With even lines "three" goes along, which gives
        // "one two" above "three four".
        EXPECT_EQ(characters[8].y < characters[0].y, isEven);  // "three"
        EXPECT_LT(characters[14].y, characters[0].y);          // "four"
    }
}

TEST_F(LabelTest, ALineEndsWithItsSentenceUnlessThatMakesAnotherMuchLonger) {
    struct Case {
        const char* text;
        std::size_t next;  // Where the second sentence begins,
        bool isParted;     // and whether a line does.
    };
    // In the first two cases 19 of 34 characters follow the sentence and fit into 70 percent of
    // the width. After "One!" there would be 29 of 34, too many for one line, so the second
    // sentence begins on the first. The zero width space counts as a character, hence 15 in both.
    for (const Case& example : {Case{"One two three. Four five six seven", 15, true},
                                {"One two three.\u200BFour five six seven", 15, true},
                                {"One! Two three four five six seven", 5, false}}) {
        const float width = Write(example.text, {0, 0, 900, 200}).PreferredSize().x;
        const auto characters = Write(example.text, {0, 0, width * 0.7f, 200}).Characters();
        EXPECT_EQ(characters[example.next].y < characters[0].y, example.isParted) << example.text;
    }
}

TEST_F(LabelTest, CharactersLieWhereTheyAreDrawn) {
    // The inner closing tag returns to the outer colour, so the letters are red, green and red
    // although the outer tag is never closed.
    Label& label = Write("<color=#FF0000>I<color=#00FF00>I</color>I", {20, 10, 100, 60});
    label.align = TextAlign::Right;
    label.place = TextPlace::Bottom;
    Draw();
    const auto characters = label.Characters();
    ASSERT_EQ(characters.size(), 3u);
    const Vec2 corner{70, 40};  // From the middle of the label to that of the picture.
    const Rect red = Inked(0), green = Inked(1);
    EXPECT_NEAR(green.Center().x, characters[1].Center().x + corner.x, 1);
    // A character's box is as high as its line, so the ink lies strictly inside it.
    EXPECT_GT(green.y, characters[1].y + corner.y);
    EXPECT_LT(green.Top(), characters[1].Top() + corner.y);
    EXPECT_GT(green.height, 15);
    EXPECT_NEAR(red.x, characters[0].x + corner.x, 4);
    // The label spans 20 to 120 across, and right alignment puts the last letter at 120.
    EXPECT_NEAR(red.Right(), 120, 4);
    EXPECT_NEAR(characters[0].y + corner.y, 10, 0.1f);
}

TEST_F(LabelTest, LettersCanBeMoved) {
    Label& label = Write("<color=#FF0000>I</color>");
    Draw();
    const Vec2 before = Inked(0).Center();
    // The function gets a letter's corner and returns the one to draw it at.
    label.SetLetterPlace([](std::size_t, Vec2 corner) { return corner + Vec2{30, 10}; });
    Draw();
    const Vec2 moved = Inked(0).Center() - before;
    EXPECT_NEAR(moved.x, 30, 1);
    EXPECT_NEAR(moved.y, 10, 1);
}

TEST_F(LabelTest, NothingIsCutOffAroundTheLetters) {
    Write("I").style = "Raised";
    Draw();
    const Rect letter = Inked(0), outline = Inked(1), shadow = Inked(2);
    // The outline of 4 adds to both sides, 8 in all.
    EXPECT_NEAR(outline.width, letter.width + 8, 2);
    EXPECT_NEAR(outline.height, letter.height + 8, 2);
    // The shadow is that of the outlined letter: it ends 12 further right and 8 lower than the
    // outline, not than the letter.
    EXPECT_NEAR(shadow.Right(), outline.Right() + 12, 1);
    EXPECT_NEAR(shadow.y, outline.y - 8, 1);
}

TEST_F(LabelTest, CountersKeepTheirWidth) {
    Label& label = Write("1");
    label.style = "Counter";
    // The width of "1" is the measure: "4171" has to be four times as wide, whatever its digits.
    const float digit = label.PreferredSize().x;
    for (const char* text : {"4", "0", "1111", "4171", "8"}) {
        label.text = text;
        EXPECT_NEAR(label.PreferredSize().x, digit * label.text.size(), 0.02f) << text;
    }
}

TEST_F(LabelTest, CharactersAreWhatAPlayerCounts) {
    // Neither bytes nor code points are counted: the e with its combining accent is two code
    // points but one character. A line break counts as one.
    const std::pair<const char*, std::size_t> cases[] = {{"Aあ가🍓", 4}, {"e\u0301", 1}, {"", 0}, {"a\nb", 3}};
    for (const auto& [text, count] : cases) EXPECT_EQ(Write(text).Characters().size(), count) << text;
}

TEST_F(LabelTest, AnEndlessLetterEndsWhereNobodyReadsOn) {
    const std::size_t whole = Lettering::Of({std::string(20'000, 'a'), "Plain", 20, 400})->characters.size();
    EXPECT_EQ(whole, 20'000u);
    // Five times as many letters give the same count, so what lies beyond 20,000 is not laid out.
    EXPECT_EQ(Lettering::Of({std::string(100'000, 'a'), "Plain", 20, 400})->characters.size(), whole);
}

TEST_F(LabelTest, LinksAreFoundOnEveryLine) {
    Label& label = Write("Read <a href=https://example.org>our longest page</a> now", {0, 0, 120, 100});
    label.size = 20;
    label.align = TextAlign::Left;
    const auto characters = label.Characters();
    ASSERT_EQ(characters.size(), 25u);
    // The link runs from character 5 to 20 and must break before "page" at 17, or the test would
    // cover a single line.
    ASSERT_LT(characters[17].y, characters[5].y);
    for (const std::size_t linked : {5, 17, 20})
        EXPECT_EQ(label.LinkAt(characters[linked].Center()), "https://example.org");
    for (const std::size_t plain : {0, 22}) EXPECT_EQ(label.LinkAt(characters[plain].Center()), "");

    // An empty address, one with a space and a tag that is never closed all stay in the text as
    // plain letters, so the characters are as many as the bytes.
    label.text = "<a href=>a</a> <a href=b c>d</a> <a href=e>f";  // No links.
    EXPECT_EQ(label.Characters().size(), label.text.size());
}

TEST_F(LabelTest, PicturesStandBetweenTheWords) {
    MakeAtlas(
        "Icons", 8,
        [](int, int) {
            return Colour{0, 1, 0, 1};
        },
        R"("coin": {"page": 0, "rect": [0, 0, 8, 8], "size": [8, 8]})");
    Label& label =
        Write("<color=#FF0000>I</color><quad name=Icons/coin size=20 width=2 />", {0, 0, 200, 100});
    // The whole tag counts as one character, 40 wide: size 20 times width 2.
    const auto characters = label.Characters();
    ASSERT_EQ(characters.size(), 2u);
    EXPECT_NEAR(characters[1].width, 40, 0.5f);
    Draw();
    const Rect red = Inked(0), green = Inked(1);
    EXPECT_NEAR(green.width, 40, 2);
    EXPECT_NEAR(green.height, 20, 2);
    EXPECT_LE(red.Right(), green.x + 1);

    // With neither a width nor a space before the slash the tag is no picture, and its letters are
    // shown.
    label.text = "<quad name=Icons/coin size=20/>";
    EXPECT_EQ(label.Characters().size(), label.text.size());
}

}  // namespace
