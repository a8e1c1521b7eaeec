#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "debug/options/DebugOptions.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"

using testing::HasSubstr;

namespace {

int presses = 0, number = 0;
std::string text;

const DebugOption options[] = {
    {"TrialPress", "点击", [] { ++presses; }},
    {"TrialNumber", "数字", DebugOption::Number(number)},
    {"TrialText", "文字", DebugOption::Text(text)},
    {"TrialInLevel", "关卡", [] { ++presses; }, DebugOption::InLevel},
    {"TrialRead", "状态", DebugOption::Number([] { return number; })},
};
const DebugOptions trial("试验 Trial", options);

// The whole game on its title, with the panel, played by a steps file.
class DebugPanelTest : public testing::Test {
protected:
    DebugPanelTest() : folder_(testing::TempDir() + "panel" + std::to_string(getpid())) {
        std::filesystem::create_directories(folder_);
        presses = number = 0;
        text.clear();
    }
    ~DebugPanelTest() override { std::filesystem::remove_all(folder_); }

    // The exit code; what was written to standard error stays in `said`.
    int Run(const std::string& steps) {
        std::ofstream(folder_ / "steps") << steps;
        testing::internal::CaptureStderr();
        const int code = Program::Run({"--debug", "--headless", "--content", "build/pack", "--data", folder_,
                                       "--steps", folder_ / "steps"},
                                      "panel", [] { Scenes::Load("Start"); });
        said = testing::internal::GetCapturedStderr();
        return code;
    }

    std::string said;

private:
    std::filesystem::path folder_;
};

TEST_F(DebugPanelTest, StepsUseOptionsByTheirName) {
    EXPECT_EQ(Run("option TrialPress\noption TrialNumber -14\noption TrialText Zoë, 🙂\n"), 0);
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(number, -14);
    EXPECT_EQ(text, "Zoë, 🙂");
    EXPECT_EQ(said, "");
}

TEST_F(DebugPanelTest, StepsSayWhatAnOptionCannotDo) {
    struct Case {
        const char *step, *said;
        int code;
    };
    for (const auto& [step, line, code] : {Case{"option Trial", "there is no option \"Trial\"", 2},
                                           {"option TrialNumber many", "not a number: \"many\"", 1},
                                           {"option TrialRead 3", "it can only be read", 1},
                                           {"option TrialPress twice", "\"twice\" is too much", 1}}) {
        EXPECT_EQ(Run(step), code) << step;
        EXPECT_THAT(said, HasSubstr(line));
    }
    EXPECT_EQ(presses, 0);
    EXPECT_EQ(number, 0);
}

TEST_F(DebugPanelTest, AnOptionForLevelsWaitsForOneInVain) {
    EXPECT_EQ(Run("option TrialInLevel"), 1);
    EXPECT_THAT(said, HasSubstr("TrialInLevel does nothing here"));
    EXPECT_EQ(presses, 0);
}

// The first row of a group lies below the search and the group's name.
TEST_F(DebugPanelTest, TheHandleOpensItAndFingersAndLettersReachIt) {
    EXPECT_EQ(Run("tap DebugPanel/Handle\nwait 3\ntap 200 47\nwait 3\ntype TrialPress\nwait 3\ntap 200 "
                  "100\nwait 5\n"
                  "tap DebugPanel/Handle\nwait 3\ntap 200 100\nwait 5\n"),
              0);
    EXPECT_EQ(presses, 1) << "only while it is open";
    EXPECT_EQ(said, "");
}

}  // namespace
