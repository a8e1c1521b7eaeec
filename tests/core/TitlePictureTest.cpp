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
    }
    ~TitlePictureTest() override { std::filesystem::remove_all(folder_); }

    // Which tiles are in the air a fifth of a second after these were touched, one by one.
    std::vector<std::string> HopAfter(const std::vector<std::string>& touched) {
        std::ofstream steps(folder_ / "steps");
        for (const std::string& tile : touched) steps << "tap Heap/" << tile << "\n";
        steps << "wait 12\n";
        steps.close();

        Options options;
        options.headless = true;
        options.content = "build/pack";
        options.data = folder_;
        options.steps = folder_ / "steps";
        std::vector<std::string> hopping;
        EXPECT_EQ(Program::Run(options, [] { Scenes::Load("LoginScene"); }), 0);
        return hopping;
    }

private:
    std::filesystem::path folder_;
};

}  // namespace
