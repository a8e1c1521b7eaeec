/*
 * Draws small scenes and compares single pixels, whole pictures or the list of visible graphics
 * with what is expected. Most tests place fields on the canvas of the stage, draw, and read
 * colours back as six hex digits. Places are pixels of a picture 200 wide and 100 high, with y
 * growing upwards. The effects are driven by hand instead: the clock is advanced, then the emitter
 * gets its late frame. Errors are compared too, since a fault in an atlas should be told once and
 * not in each frame.
 */
#include <SDL_render.h>
#include <gmock/gmock.h>

#include <random>

#include "engine/draw/DrawnStage.h"
#include "engine/draw/Emitter.h"
#include "engine/draw/Material.h"
#include "engine/draw/RendererState.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/time/Clock.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"

namespace {

const Colour red = Colour::Hex(0xff0000), green = Colour::Hex(0x00ff00), blue = Colour::Hex(0x0000ff);

class DrawTest : public DrawnStage {
protected:
    // Without a parent the field goes under the canvas of the stage. The image is returned so that
    // a test can go on to give it a sprite, a texture or a kind.
    Image& Field(const std::string& name, Rect where, const Colour& colour, SceneObject* parent = nullptr) {
        auto& image = Place(name, where, parent).Add<Image>();
        image.colour = colour;
        return image;
    }

    // Everything that can be seen, from the back to the front.
    std::string Seen() const {
        std::string names;
        // Goes by the names of the owners, so tests that use this give each field one letter.
        // Objects without a graphic, such as a bare canvas, don't appear.
        for (const auto& [camera, graphic] : Camera::Visible()) names += graphic->Owner().name;
        return names;
    }
};

TEST_F(DrawTest, OrderComesFirstThenDepthThenThePlaceInTheTree) {
    Field("a", {0, 0, 50, 50}, red);
    SceneObject& far = Field("b", {0, 0, 50, 50}, red).Owner();
    SceneObject& above = Place("canvas", {0, 0, 50, 50});
    // With an order of its own, the canvas lifts everything below it out of the order of the tree:
    // c comes after d although it was placed before it.
    above.Add<Canvas>().ownOrder = true;
    above.Get<Canvas>()->order = 2;
    Field("c", {0, 0, 50, 50}, blue, &above);
    Field("d", {0, 0, 50, 50}, green);
    EXPECT_EQ(Seen(), "abdc");

    // A greater depth is farther away, so b moves behind a. It can't pass c, whose order of 2
    // counts before any depth.
    far.SetPosition({far.Position().XY(), 1});
    EXPECT_EQ(Seen(), "badc");
    above.Get<Canvas>()->order = -1;
    EXPECT_EQ(Seen(), "cbad");
    Draw();
    EXPECT_EQ(At(25, 25), "00ff00");

    // Switching off the parent is enough to take c out of the list.
    above.SetActive(false);
    EXPECT_EQ(Seen(), "bad");
}

TEST_F(DrawTest, CamerasDrawTheirLayersInTheirOrder) {
    SceneObject& stage = Field("a", {0, 0, 50, 50}, red).Owner();
    // Each of the two fields is seen by just one camera, so the colour on top tells which camera
    // drew last.
    stage.layer = Layers::Number("Stage");
    Field("b", {0, 0, 50, 50}, blue);
    auto& over = SceneObject::Make("Over").Add<Camera>();
    over.size = camera->size;
    over.sees = {"Stage"};
    over.depth = 1;
    camera->sees = {"Default"};
    Draw();
    EXPECT_EQ(At(25, 25), "ff0000");
    // With the lower depth this camera draws first, and the blue field of the other one covers its
    // red.
    over.depth = -1;
    Draw();
    EXPECT_EQ(At(25, 25), "0000ff");
    EXPECT_EQ(Camera::For(stage.layer), &over);
}

TEST_F(DrawTest, NineSlicesKeepTheirCorners) {
    // Red corners of 4 pixels, green edges, a blue middle.
    const auto colourAt = [](int x, int y) {
        // The sprite starts at 2 in the atlas and is 16 wide with borders of 4, so its middle runs
        // from 6 to 14.
        const bool isSide = x < 6 || x >= 14, isEnd = y < 6 || y >= 14;
        return isSide && isEnd ? red : isSide || isEnd ? green : blue;
    };
    MakeAtlas("Parts", 20, colourAt,
              R"("panel": {"page": 0, "rect": [2, 2, 16, 16], "size": [16, 16], "border": [4, 4, 4, 4]})");
    // The panel covers 20 to 120 and 10 to 70. Its corners must stay 4 wide: 22 is still red, 26
    // already green, where plain stretching would make the corner 25 wide.
    Field("panel", {20, 10, 100, 60}, {}).sprite = "Parts/panel";
    canvas->Find("panel")->Get<Image>()->kind = ImageKind::Sliced;
    Draw();
    const std::tuple<int, int, const char*> points[] = {
        {22, 12, "ff0000"}, {117, 67, "ff0000"}, {26, 12, "00ff00"}, {70, 67, "00ff00"},
        {22, 40, "00ff00"}, {26, 16, "0000ff"},  {70, 40, "0000ff"}, {130, 40, "000000"}};
    for (const auto& [x, y, colour] : points) EXPECT_EQ(At(x, y), colour) << x << ", " << y;
}

// What is painted over the last picture from outside stays there as long as that isn't drawn anew.
TEST_F(DrawTest, APictureIsDrawnOnlyWhenItShowsSomethingNew) {
    Image& image = Field("field", {0, 0, 200, 100}, blue);
    Draw();
    // Paints the whole target red behind the back of the renderer and draws again. If the pixel is
    // still red, the old picture was kept. No field here is red, so the answer doesn't depend on
    // what the new picture looks like.
    const auto isDrawn = [&] {
        SDL_Renderer* renderer = RendererState::Instance().sdl;
        SDL_SetRenderDrawColor(renderer, 255, 0, 0, 255);
        SDL_RenderFillRect(renderer, nullptr);
        Draw();
        return At(100, 50) != "ff0000";
    };
    EXPECT_FALSE(isDrawn());
    image.colour = green;
    EXPECT_TRUE(isDrawn());
    image.SetTexture(Texture::Make({1, 1, {255, 255, 255, 255}}));
    EXPECT_TRUE(isDrawn());
    image.SetTexture(Texture::Make({1, 1, {0, 255, 0, 255}}));
    EXPECT_TRUE(isDrawn()) << "of the same size";
    EXPECT_FALSE(isDrawn());
    // Nothing in the scene has changed since the line before, so only this request can cause the
    // drawing.
    Renderer::DrawAnew();
    EXPECT_TRUE(isDrawn());
    Renderer::Show();
    EXPECT_TRUE(isDrawn()) << "whoever wants to see a picture that was shown gets it once more";
}

class MovingPictureTest : public DrawnStage {
protected:
    MovingPictureTest() : DrawnStage(Renderer::Target::Picture) {}
};

// Fields that move, turn, come and go, some before the others and some half transparent.
TEST_F(MovingPictureTest, WhereOnlyAPartIsDrawnAnewNothingIsLeftOfTheOldPicture) {
    // A fixed seed gives the same moves in each run, so a failure comes back in the same frame.
    std::mt19937 random(7);
    // The upper end is included: upTo(2) gives 0, 1 or 2.
    const auto upTo = [&random](int most) { return float(random() % unsigned(most + 1)); };
    std::vector<SceneObject*> fields;
    for (int i = 0; i < 12; ++i) {
        // Values in braces are worked out from left to right, which keeps the random sequence the
        // same with each compiler. As arguments in parentheses they could be taken in another
        // order.
        fields.push_back(&Place("field", {upTo(180), upTo(80), 4 + upTo(30), 4 + upTo(30)}));
        fields.back()->Add<Image>().colour = {upTo(9) / 9, upTo(9) / 9, upTo(9) / 9, 0.3f + upTo(1)};
    }
    for (int frame = 0; frame < 60; ++frame) {
        // Counts down to 0 inclusive, so one to three changes are made in each frame.
        for (int changes = int(upTo(2)); changes >= 0; --changes) {
            SceneObject& field = *fields[random() % fields.size()];
            // Two of three changes move the field. The added fractions put its edges between
            // pixels, where a redrawn area rounded too tightly would leave a rim of the old
            // picture.
            if (upTo(2) > 0) field.SetPosition(camera->ToWorld({upTo(200) + 0.3f, upTo(100) + 0.6f}, 0));
            if (upTo(1) > 0) field.SetTurn(upTo(90));
            // Only a 3 out of 0 to 3 counts, so one change in four shows or hides the field.
            if (upTo(3) > 2) field.SetActive(!field.IsActive());
        }
        Draw();
        // Copied because the next drawing overwrites it. The same scene drawn whole is then the
        // measure, so no colours have to be worked out for overlapping fields.
        const Pixels inPart = picture;
        Renderer::DrawAnew();
        Draw();
        // Stops at the first difference, whose frame number is the useful one.
        ASSERT_EQ(inPart.rgba, picture.rgba) << "in frame " << frame;
    }
}

// No message has told of it yet, and a stretched picture would be seen for a moment.
TEST_F(MovingPictureTest, AWindowOfAnotherSizeIsDrawnWhole) {
    SceneObject& field = Place("field", {60, 20, 40, 40});
    field.Add<Image>().colour = green;
    field.SetTurn(30);
    Draw();
    // No events are handled between this and the next drawing, so the new size has to be noticed
    // by the drawing itself.
    SDL_SetWindowSize(SDL_RenderGetWindow(RendererState::Instance().sdl), 2 * width, 2 * height);
    Draw();
    const Pixels first = picture;
    EXPECT_EQ(first.width, 2 * width);
    // Again the picture drawn whole is the measure: the one before must match it in each byte, not
    // just in size.
    Renderer::DrawAnew();
    Draw();
    EXPECT_EQ(first.rgba, picture.rgba);
}

// SDL multiplies the area of a triangle by the place in the texture.
TEST_F(DrawTest, LargePicturesShowTheirOwnPixels) {
    Pixels pixels{2048, 2048, std::vector<std::uint8_t>(2048 * 2048 * 4, 255)};
    // i / 4 is the number of the pixel and the rest by 2048 its column. The left half loses its
    // red and becomes cyan, the right half stays white.
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4) pixels.rgba[i] = i / 4 % 2048 < 1024 ? 0 : 255;
    // The middle of the field lies at -1900 + 2000 = 100 and -1950 + 2000 = 50, the middle of the
    // picture. The border between the colours therefore runs through it, and a turn by one degree
    // hardly moves it there.
    Image& image = Field("field", {-1900, -1950, 4000, 4000}, {});
    image.SetTexture(Texture::Make(std::move(pixels)));
    for (const float turn : {0.0f, 1.0f}) {
        image.Owner().SetTurn(turn);
        Draw();
        EXPECT_EQ(At(10, 50), "00ffff") << turn;
        EXPECT_EQ(At(190, 50), "ffffff") << turn;
    }
}

TEST_F(DrawTest, FramesRepeatTheirSidesInWholeNumbers) {
    // Each side is half green and half blue. Its 8 pixels fit ten and a half times between the corners: the
    // last one must not be cut.
    const auto colourAt = [](int x, int y) {
        const bool isSide = x < 6 || x >= 14, isEnd = y < 6 || y >= 14;
        // Along a side the first 4 pixels are green and the next 4 blue, so a repeat that is cut
        // short shows by its missing blue.
        return isSide && isEnd ? red : (isSide ? y : x) < 10 ? green : blue;
    };
    MakeAtlas("Parts", 20, colourAt,
              R"("frame": {"page": 0, "rect": [2, 2, 16, 16], "size": [16, 16], "border": [4, 4, 4, 4]})");
    // Between the corners lie 92 - 8 = 84 pixels, from 24 to 108. Repeats of exactly 8 would start
    // the last one at 104 and end in green at 106, where blue is expected. The point at (60, 20)
    // checks that the middle is left empty.
    Field("frame", {20, 10, 92, 24}, {}).sprite = "Parts/frame";
    canvas->Find("frame")->Get<Image>()->kind = ImageKind::Framed;
    Draw();
    const std::tuple<int, int, const char*> points[] = {
        {22, 12, "ff0000"},  {110, 12, "ff0000"}, {26, 12, "00ff00"}, {30, 12, "0000ff"},
        {101, 12, "00ff00"}, {106, 12, "0000ff"}, {60, 20, "000000"}};
    for (const auto& [x, y, colour] : points) EXPECT_EQ(At(x, y), colour) << x << ", " << y;
}

TEST_F(DrawTest, TrimmedSpritesStayInTheirPlace) {
    // Of 40 x 20 units, only 10 x 10 were kept: 20 from the left, 5 from the top, with two pixels a unit.
    MakeAtlas(
        "Parts", 24, [](int, int) { return red; },
        R"("dot": {"page": 0, "rect": [2, 2, 20, 20], "size": [40, 20], "trim": [20, 5], "scale": 2})");
    // The kept part belongs at 100 + 20 = 120 to 130 and 55 to 65. The points lie just inside and
    // just outside these edges.
    Field("dot", {100, 50, 40, 20}, {}).sprite = "Parts/dot";
    SceneObject& mirrored = SceneObject::Make("mirrored");
    // The sprite is centred on its object, so it spans 10 to 50. The dot would cover 30 to 40, and
    // mirrored it covers 20 to 30.
    mirrored.SetPosition(camera->ToWorld({30, 20}));
    mirrored.Add<SpriteRenderer>().sprite = "Parts/dot";
    mirrored.Get<SpriteRenderer>()->flipX = true;
    Draw();
    EXPECT_EQ(At(122, 57), "ff0000");
    EXPECT_EQ(At(128, 63), "ff0000");
    EXPECT_EQ(At(117, 60), "000000");
    EXPECT_EQ(At(133, 60), "000000");
    EXPECT_EQ(At(122, 68), "000000");
    EXPECT_EQ(At(25, 20), "ff0000");  // Mirrored: the dot lies left of the middle.
    EXPECT_EQ(At(35, 20), "000000");
}

TEST_F(DrawTest, PicturesCanBeFilledInPart) {
    MakeAtlas(
        "Parts", 14, [](int, int) { return red; },
        R"("bar": {"page": 0, "rect": [2, 2, 10, 10], "size": [10, 10]})");
    Image& bar = Field("bar", {50, 0, 100, 100}, {});
    bar.sprite = "Parts/bar";
    bar.kind = ImageKind::Filled;
    const struct {
        FillFrom from;
        float share;
        const char* filled;  // Left, top, right and bottom, a little beside the middle of each side.
    } cases[] = {{FillFrom::Left, 0.3f, "x..."},      {FillFrom::Right, 0.3f, "..x."},
                 {FillFrom::Top, 0.3f, ".x.."},       {FillFrom::Bottom, 0.3f, "...x"},
                 {FillFrom::Clockwise, 0.3f, ".xx."}, {FillFrom::Clockwise, 0.8f, "xxxx"},
                 {FillFrom::Clockwise, 0.6f, ".xxx"}, {FillFrom::AgainstClock, 0.3f, "x..."},
                 {FillFrom::Left, 0, "...."},         {FillFrom::Top, 1, "xxxx"}};
    for (const auto& each : cases) {
        // For the two round ways the share is a part of the full circle, starting at the top: 0.3
        // is 108 degrees. Clockwise that takes in the points near 3 and 93 degrees, but not the
        // one near 183. Against the clock it reaches the left point near 87 degrees, while the top
        // point, a little to the right, would be the last to be filled.
        bar.from = each.from;
        bar.filled = each.share;
        Draw();
        std::string filled;
        // The points lie 2 pixels beside the axes, so none of them falls on the edge where a round
        // filling begins.
        for (auto [x, y] : {std::pair{60, 52}, {102, 90}, {140, 48}, {98, 10}})
            filled += At(x, y) == "ff0000" ? 'x' : '.';
        EXPECT_EQ(filled, each.filled) << int(each.from) << " " << each.share;
    }
}

TEST_F(DrawTest, MasksCutWhatLiesBelowThem) {
    SceneObject& mask = Field("mask", {50, 0, 100, 100}, blue).Owner();
    mask.Add<RectMask>();
    // Masks inside each other cut to what they share, here 50 to 150 by 40 to 60. The red field is
    // larger than both, so black at 40 comes from the outer mask and blue at 30 from the inner
    // one.
    SceneObject& inner = Place("inner", {0, 40, 200, 20}, &mask);
    inner.Add<RectMask>();
    Image& field = Field("field", {0, 0, 200, 100}, red, &inner);
    Draw();
    EXPECT_EQ(At(100, 50), "ff0000");
    EXPECT_EQ(At(100, 30), "0000ff");
    EXPECT_EQ(At(40, 50), "000000");

    // What is turned is cut as well: a diagonal in the frame of the masks.
    field.Owner().SetTurn(45);
    // The band of the inner mask now rises to the upper right through the middle. (130, 80) lies
    // on it and (130, 50) beside it. (155, 99) is still in line with the band, but past the right
    // edge of the outer mask at 150.
    inner.SetTurn(45);
    Draw();
    EXPECT_EQ(At(130, 80), "ff0000");
    EXPECT_EQ(At(130, 50), "0000ff");
    EXPECT_EQ(At(155, 100 - 1), "000000");
}

TEST_F(DrawTest, GroupsFadeWhatLiesBelowThem) {
    SceneObject& group = Place("group", {0, 0, 100, 100});
    group.Add<CanvasGroup>().alpha = 0.5f;
    Field("field", {0, 0, 100, 100}, red, &group);
    Draw();
    EXPECT_EQ(At(50, 50).substr(2), "0000");
    // Half of 255 over black is about 128. The tolerance leaves room for rounding.
    EXPECT_NEAR(std::stoi(At(50, 50).substr(0, 2), nullptr, 16), 128, 2);
}

TEST_F(DrawTest, SpritesAreFoundAgainAfterTheirAtlasWasUnloaded) {
    MakeAtlas(
        "Parts", 14, [](int, int) { return red; },
        R"("dot": {"page": 0, "rect": [2, 2, 10, 10], "size": [10, 10]})");
    Field("dot", {0, 0, 100, 100}, {}).sprite = "Parts/dot";
    Field("missing", {100, 0, 100, 100}, {}).sprite = "Parts/nothing";
    // Three frames, yet the missing sprite may be reported only once.
    for (int frame = 0; frame < 3; ++frame) Draw();
    EXPECT_EQ(At(50, 50), "ff0000");
    EXPECT_EQ(At(150, 50), "000000");
    EXPECT_EQ(Errors(), "there is no sprite \"Parts/nothing\"");

    Atlases::Unload("Parts");
    std::vector<std::string> asked;
    Atlases::SetMissingHandler([&](const std::string& atlas) {
        asked.push_back(atlas);
        // The first two requests are turned down without trying to load, and the third one loads.
        // Two sprites want this atlas, so the first drawing stays black and the second shows the
        // dot again.
        return asked.size() > 2 && Atlases::Load(atlas);
    });
    Draw();
    EXPECT_EQ(At(50, 50), "000000");
    Draw();
    EXPECT_EQ(At(50, 50), "ff0000");
    // The missing atlas is told once for all requests. The missing sprite is told anew, because
    // the atlas was loaded afresh.
    EXPECT_EQ(Errors(), "atlas \"Parts\" is missing\nthere is no sprite \"Parts/nothing\"");
}

// The four faults are a page number beyond the only page, a rect with two numbers instead of four,
// a picture that can't be decoded, and an atlas that doesn't exist.
TEST_F(DrawTest, FaultyAtlasesAreRefusedWithOneLine) {
    MakeAtlas(
        "Page", 4, [](int, int) { return red; },
        R"("dot": {"page": 1, "rect": [0, 0, 4, 4], "size": [4, 4]})");
    MakeAtlas(
        "Rect", 4, [](int, int) { return red; }, R"("dot": {"page": 0, "rect": [0, 0], "size": [4, 4]})");
    MakeAtlas(
        "Picture", 4, [](int, int) { return red; }, "");
    // Replaces the good picture after the atlas was made, so that only its bytes are at fault.
    files["Atlases/Picture.png"] = "no picture";
    for (const char* name : {"Page", "Rect", "Picture", "Nowhere"}) {
        EXPECT_EQ(Atlases::Find(std::string(name) + "/dot"), nullptr);
        // A second sprite of the same atlas must not cause a second message, which is why the
        // errors are read only after both lookups and may hold no line break.
        EXPECT_EQ(Atlases::Find(std::string(name) + "/other"), nullptr);
        EXPECT_THAT(Errors(),
                    testing::AllOf(testing::HasSubstr(name), testing::Not(testing::HasSubstr("\n"))));
        EXPECT_FALSE(Atlases::IsLoaded(name));
    }
}

TEST_F(DrawTest, SnapshotsKeepWhatIsTransparent) {
    Field("field", {0, 0, 100, 100}, red.WithAlpha(0.5f));
    // Half the size of the picture, so the field that fills the left 100 pixels takes up the
    // columns 0 to 49 here.
    const auto snapshot = camera->Snapshot(100, 50);
    const Pixels pixels = snapshot->Read();
    ASSERT_EQ(pixels.rgba.size(), 100u * 50 * 4);
    // Four bytes a pixel, row by row: column 25 in row 25 starts at byte 10100.
    const auto* left = &pixels.rgba[(25 * 100 + 25) * 4];
    EXPECT_NEAR(left[0], 255, 2);  // Half transparent, but no darker.
    EXPECT_NEAR(left[3], 128, 2);
    EXPECT_EQ(pixels.rgba[(25 * 100 + 75) * 4 + 3], 0);

    // It can be shown like any picture, and read again after that.
    Image& shown = Field("shown", {100, 0, 100, 100}, {});
    shown.SetTexture(snapshot);
    Draw();
    // Shown at 100 to 200, the snapshot's left half lies under 125. Its half transparent red over
    // black gives about 128 again, and would give about 64 if the colour had been darkened in the
    // snapshot already.
    EXPECT_NEAR(std::stoi(At(125, 50).substr(0, 2), nullptr, 16), 128, 2);
    EXPECT_EQ(At(175, 50), "000000");
    EXPECT_EQ(snapshot->Read().rgba, pixels.rgba);
}

TEST_F(DrawTest, OutlinesTellWhatASpriteCovers) {
    auto& sprite = SceneObject::Make("tile").Add<SpriteRenderer>();
    // The sprite reaches from -1 to 1 in both directions, and without an outline this whole square
    // counts.
    sprite.size = {2, 2};
    EXPECT_TRUE(sprite.Covers({0.9f, 0.9f}));
    // A triangle that keeps the half of the square where x + y is below 0. (-0.5, -0.5) adds up to
    // -1 and lies inside, (0.5, 0.6) adds up to 1.1 and lies outside.
    sprite.outline = {{-1, -1}, {1, -1}, {-1, 1}};
    EXPECT_TRUE(sprite.Covers({-0.5f, -0.5f}));
    EXPECT_FALSE(sprite.Covers({0.5f, 0.6f}));
    sprite.flipX = true;
    EXPECT_FALSE(sprite.Covers({-0.5f, 0.6f}));
}

TEST_F(DrawTest, EffectsBurstAndEnd) {
    auto& emitter = Place("effect", {50, 50, 10, 10}).Add<Emitter>();
    emitter.burst = 5;
    emitter.life = 0.5f;
    // Without a spread all particles have the same life, so the end of the effect can be foretold.
    emitter.lifeSpread = 0;
    emitter.duration = 0.1f;
    emitter.fall = 100;
    const auto step = [&](double seconds) {
        // The clock must move before the emitter is called.
        Clock::Advance(seconds);
        emitter.LateFrame();
    };
    step(0.05);
    step(0.05);
    EXPECT_GT(emitter.Bounds().width, 0);
    // Brings the time to 0.5 seconds, when the effect must still be alive. The step after it, at
    // 0.6, is past both the duration and the life of the last particle.
    for (int i = 0; i < 4; ++i) step(0.1);
    EXPECT_TRUE(emitter.IsAlive());
    step(0.1);
    EXPECT_FALSE(emitter.IsAlive());
    emitter.Play();
    EXPECT_TRUE(emitter.IsAlive());
}

TEST_F(DrawTest, ASlowEffectGoesOnInItsNextRound) {
    auto& emitter = Place("effect", {50, 50, 10, 10}).Add<Emitter>();
    // At 0.6 a second the first whole particle is due after about 1.7 seconds, and the loop below
    // runs for 2. The fraction gathered in one round has to be carried into the next, or a short
    // round would never bring one forth.
    emitter.rate = 0.6f;
    emitter.life = 10;
    emitter.loop = true;
    for (int i = 0; i < 20; ++i) {
        Clock::Advance(0.1);
        emitter.LateFrame();
    }
    EXPECT_GT(emitter.Bounds().width, 0);
}

TEST_F(DrawTest, ACalmEffectLeavesThePictureAloneInBetween) {
    auto& emitter = Place("effect", {50, 50, 10, 10}).Add<Emitter>();
    emitter.burst = 2;
    emitter.loop = true;
    emitter.life = 10;
    // Sixty frames make one second, in which the particles may move only ten times. A change in
    // the width of the bounds counts as a move. The long life keeps particles from dying meanwhile
    // and changing the width as well.
    emitter.movesPerSecond = 10;
    int moves = 0;
    for (int i = 0; i < 60; ++i) {
        const Rect before = emitter.Bounds();
        Clock::Advance(1.0 / 60);
        emitter.LateFrame();
        moves += emitter.Bounds().width != before.width;
    }
    EXPECT_NEAR(moves, 10, 1);
}

TEST_F(DrawTest, AMovingEffectLeavesATrail) {
    SceneObject& object = Place("effect", {50, 50, 10, 10});
    auto& emitter = object.Add<Emitter>();
    emitter.rateOverDistance = 1;
    emitter.life = 10;
    // Without speed and size the particles stay where they were born as mere points, so the width
    // of the bounds is the length of the trail.
    emitter.speed = emitter.speedSpread = 0;
    emitter.sizes = {0};
    const auto move = [&](float x) {
        object.SetLocalPosition(object.LocalPosition() + Vec3{x, 0, 0});
        Clock::Advance(0.02);
        emitter.LateFrame();
    };
    for (const ParticleSpace space : {ParticleSpace::Local, ParticleSpace::World}) {
        emitter.simulationSpace = space;
        // Hiding and showing the object starts the effect anew, so the second space doesn't
        // inherit the particles of the first.
        object.SetActive(false);
        object.SetActive(true);
        move(70);  // It comes from nowhere.
        move(0);
        EXPECT_EQ(emitter.Bounds().width, 0) << "it hasn't moved since it was shown";
        // Together 80 units, with about one particle for each. In world space they stay behind and
        // span those 80. In local space they travel along with the object and remain on one spot.
        move(40);
        move(40);
        EXPECT_EQ(emitter.IsAlive(), true);
        const Rect trail = emitter.Bounds();
        EXPECT_NEAR(trail.width, space == ParticleSpace::World ? 80 : 0, 8);
        // The bounds count from the object, so a trail that ends there has its right edge near 0.
        if (space == ParticleSpace::World) EXPECT_NEAR(trail.Right(), 0, 4) << "it ends at the object";
    }
}

TEST_F(DrawTest, DarkSheetsLeaveAHole) {
    SceneObject& sheet = Place("sheet", {0, 0, width, height});
    sheet.Add<Image>();
    auto& material = sheet.Add<Material>();
    material.look = "RoundHole";
    Draw();
    EXPECT_EQ(At(100, 50), "ffffff");  // No hole yet.

    // Counted from the middle of the sheet, which puts the hole at (150, 50).
    material.Set("_Center", {50, 0, 0, 0});
    // The hole is fully open up to 20 from its centre and closes over the next 10. So 18 away is
    // black, 25 lies in between and 35 is the plain sheet.
    material.Set("_Silder", 20);
    material.Set("_Gradient", 10);
    Draw();
    EXPECT_EQ(At(150, 50), "000000");
    EXPECT_EQ(At(150, 68), "000000");
    EXPECT_EQ(At(150, 85), "ffffff");
    EXPECT_EQ(At(2, 2), "ffffff");
    EXPECT_NE(At(150, 75), "ffffff");
    EXPECT_NE(At(150, 75), "000000");

    material.look = "SquareHole";
    // These are half the width and half the height: the hole covers 120 to 180 by 40 to 60. Its
    // edge is hard although _Gradient is still 10, as the point 14 above the centre is already
    // fully white.
    material.Set("_SliderX", 30);
    material.Set("_SliderY", 10);
    Draw();
    EXPECT_EQ(At(122, 58), "000000");
    EXPECT_EQ(At(150, 64), "ffffff");
    EXPECT_EQ(At(115, 50), "ffffff");
}

}  // namespace
