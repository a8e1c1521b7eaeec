#include <gmock/gmock.h>

#include "engine/objects/SceneObject.h"
#include "engine/system/Steps.h"
#include "support/PlayedGame.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The real title from the starter pack, played by a steps file.
class TitlePictureTest : public testing::Test {
protected:
    TitlePictureTest() {
        Steps::Register("look", [this](const std::string&) { return [this] { return Look(); }; });
    }

    // Which tiles are in the air a fifth of a second after these were touched, one by one.
    std::vector<std::string> HoppingAfter(const std::vector<std::string>& touched) {
        std::string steps = "tap UI/AgreeButton\n";
        for (const std::string& tile : touched) steps += "tap Heap/" + tile + "\n";
        PlayedGame().Play(steps + "wait 12\nlook\n");
        return hopping_;
    }

private:
    Routine Look() {
        const SceneObject* heap = SceneObject::FindActive("Heap");
        for (std::size_t i = 0; i < heap->ChildCount(); ++i)
            if (heap->Child(i).Find("Body")->LocalPosition().y > 50) hopping_.push_back(heap->Child(i).name);
        co_return;
    }

    std::vector<std::string> hopping_;
};

TEST_F(TitlePictureTest, ThreeAlikeHopTogether) {
    EXPECT_THAT(HoppingAfter({"Strawberry 1", "Strawberry 2", "Strawberry 3"}),
                ElementsAre("Strawberry 1", "Strawberry 2", "Strawberry 3"));
}

TEST_F(TitlePictureTest, AnotherTileInBetweenBreaksTheRow) {
    EXPECT_THAT(HoppingAfter({"Strawberry 1", "Strawberry 2", "Bear 1", "Strawberry 3"}), IsEmpty());
}

TEST_F(TitlePictureTest, OneTileIsNoThree) {
    EXPECT_THAT(HoppingAfter({"Bear 1", "Bear 1", "Bear 1"}), IsEmpty());
}

}  // namespace
