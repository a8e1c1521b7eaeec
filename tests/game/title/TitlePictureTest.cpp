#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The real title from the starter pack, played by a steps file.
class TitlePictureTest : public testing::Test {
protected:
    TitlePictureTest() : folder_(testing::TempDir() + "title" + std::to_string(getpid())) {
        std::filesystem::create_directories(folder_);
        Steps::Register("look", [this](const std::string&) { return [this] { return Look(); }; });
    }
    ~TitlePictureTest() override { std::filesystem::remove_all(folder_); }

    // Which tiles are in the air a fifth of a second after these were touched, one by one.
    std::vector<std::string> HoppingAfter(const std::vector<std::string>& touched) {
        std::ofstream steps(folder_ / "steps");
        steps << "tap UI/AgreeButton\n";
        for (const std::string& tile : touched) steps << "tap Heap/" << tile << "\n";
        steps << "wait 12\nlook\n";
        steps.close();

        const std::vector<std::string> arguments = {"--headless",
                                                    "--content",
                                                    "build/pack",
                                                    "--data",
                                                    folder_.string(),
                                                    "--steps",
                                                    (folder_ / "steps").string()};
        EXPECT_EQ(Program::Run(arguments, "title", [] { Scenes::Load("Start"); }), 0);
        return hopping_;
    }

private:
    Routine Look() {
        const SceneObject* heap = SceneObject::FindActive("Heap");
        for (std::size_t i = 0; i < heap->ChildCount(); ++i)
            if (heap->Child(i).Find("Body")->LocalPosition().y > 50) hopping_.push_back(heap->Child(i).name);
        co_return;
    }

    std::filesystem::path folder_;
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
