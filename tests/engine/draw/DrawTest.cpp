#include "engine/draw/DrawnStage.h"

#include "engine/draw/Label.h"
#include "engine/ui/Image.h"

namespace {

TEST_F(DrawnStage, Try) {
    auto& image = Place("A", {20, 20, 50, 30}).Add<Image>();
    image.colour = Colour::Hex(0xff0000);
    auto& label = Place("B", {0, 0, 200, 100}).Add<Label>();
    label.text = "Hi <color=#00FF00>you</color> there!";
    Draw();
    Renderer::SavePicture("/tmp/draw.png");
    EXPECT_EQ(At(25, 25), "ff0000");
}

}  // namespace
