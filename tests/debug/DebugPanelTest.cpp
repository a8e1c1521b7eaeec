#include <gmock/gmock.h>
#include <imgui/imgui_internal.h>
#include <unistd.h>

#include <deque>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <tuple>
#include <vector>

#include "debug/inspector/Inspector.h"
#include "debug/options/DebugOptions.h"
#include "debug/panel/network/Questions.h"
#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "plugins/local/LocalStore.h"
#include "storage/resources/UserData.h"
#include "util/CameraManager.h"

using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

int presses = 0, number = 0;
bool isOn = false, isBroken = false;
StoreMood mood = StoreMood::Sells;
std::string text;

// Leaves half a page behind.
std::string Break() {
    if (!isBroken) return {};
    ImGui::PushID("half");
    ImGui::BeginGroup();
    ImGui::Indent();
    ImGui::PushStyleColor(ImGuiCol_Text, 0);
    ImGui::PushStyleVar(ImGuiStyleVar_Alpha, 1);
    ImGui::BeginTable("table", 2);
    ImGui::TableNextColumn();
    ImGui::BeginTabBar("tabs");
    ImGui::BeginTabItem("tab");
    ImGui::BeginChild("window");
    ImGui::BeginDisabled();
    throw std::runtime_error("half done");
}

const DebugOption options[] = {
    {"TrialBreak", "坏", DebugOption::Text(Break)},
    {"TrialPress", "点击", [] { ++presses; }},
    {"TrialNumber", "数字", DebugOption::Number(number)},
    {"TrialSwitch", "开关", DebugOption::Toggle(isOn)},
    {"TrialChoice", "选择", DebugOption::Choice(mood)},
    {"TrialText", "文字", DebugOption::Text(text)},
    {"TrialInLevel", "关卡", [] { ++presses; }, DebugOption::InLevel},
    {"TrialRead", "状态", DebugOption::Number([] { return number; })},
};
const DebugOptions trial("试验 Trial", options);
const InspectorRoot root("Breakable", [] {
    return InspectorRow{.name = "Breakable", .parts = [] { return std::vector{InspectorRow{Break()}}; }};
});

Routine Nothing() { co_return; }

// All that the pages of the open panel show, with everything open that can be opened there. ImGui gives it as
// the text that it would copy.
Routine ReadPages(std::string* shown) {
    ImGuiContext& imgui = *ImGui::GetCurrentContext();
    imgui.IO.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;  // It is more than fits on a screen.
    ImGuiContextHook copy;
    copy.Type = ImGuiContextHookType_NewFramePost;
    copy.Callback = [](ImGuiContext*, ImGuiContextHook*) { ImGui::LogToClipboard(1000); };
    const ImGuiID hook = ImGui::AddContextHook(&imgui, &copy);
    ImGuiTabBar& pages = *imgui.TabBars.GetByIndex(0);
    const auto open = [&](std::string_view header) {
        for (ImGuiWindow* window : imgui.Windows)
            window->StateStorage.SetInt(window->GetID(std::string(header).c_str()), true);
    };
    for (int i = 0; i < pages.Tabs.Size; ++i) {
        pages.NextSelectedTabId = pages.Tabs[i].ID;
        co_await NextFrame();
        for (const DebugOptions* group : DebugOptions::All()) open(group->group);
        for (const Questions* theme : Questions::All()) open(theme->theme);
        co_await NextFrame();
        *shown += ImGui::GetClipboardText();
    }
    ImGui::RemoveContextHook(&imgui, hook);
}

// The whole game on its title, with the panel, played by a steps file.
class DebugPanelTest : public testing::Test {
protected:
    DebugPanelTest() : folder_(testing::TempDir() + "panel" + std::to_string(getpid())) {
        std::filesystem::create_directories(folder_);
        presses = number = 0;
        text.clear();
        Steps::Register("read", [this](const std::string&) {
            return [this] { return ReadPages(&pages.emplace_back()); };
        });
    }
    ~DebugPanelTest() override { std::filesystem::remove_all(folder_); }

    // The exit code; what was written to standard error stays in `said`.
    int Run(const std::string& steps) {
        std::ofstream(folder_ / "steps") << "tap UI/AgreeButton\n" << steps;
        testing::internal::CaptureStderr();
        const int code = Program::Run({"--debug", "--headless", "--content", "build/pack", "--data", folder_,
                                       "--steps", folder_ / "steps"},
                                      "panel", [] { Scenes::Load("Start"); });
        said = testing::internal::GetCapturedStderr();
        return code;
    }

    std::string said;
    std::deque<std::string> pages;  // Of each reading.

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

TEST_F(DebugPanelTest, AnUnknownOptionEndsTheProgram) {
    EXPECT_EQ(Run("option Trial"), 2);
    EXPECT_THAT(said, HasSubstr("line 2: there is no option \"Trial\""));
}

TEST(DebugOptions, SayWhatTheyCannotTake) {
    number = 7;
    for (const auto& [name, value, reason] : {std::tuple{"TrialNumber", "many", "not a number"},
                                              {"TrialNumber", "3000000000", "not a number"},
                                              {"TrialNumber", "", "not a number"},
                                              {"TrialRead", "3", "it can only be read"},
                                              {"TrialSwitch", "1", "neither"},
                                              {"TrialChoice", "none", "no such choice"}}) {
        try {
            DebugOptions::Find(name)->Use(value);
            ADD_FAILURE() << name << " " << value;
        } catch (const UsageError& error) {
            EXPECT_THAT(error.what(), HasSubstr(std::string(name) + ": " + reason));
        }
    }
    EXPECT_EQ(number, 7);
}

TEST_F(DebugPanelTest, SomeSetWhatThePlayerHasAndSomeAdd) {
    std::pair<int, int> owned;
    Steps::Register("look", [&](const std::string&) {
        return [&] {
            const auto& purse = UserData::Instance();
            owned = {purse.GetRes(ResourceId::Coin), purse.GetRes(ResourceId::EasterEgg)};
            return Nothing();
        };
    });
    EXPECT_EQ(
        Run("option _100000_Coin\noption _100000_Coin\noption _Add_100_Pumpkin\noption _Add_100_Pumpkin\n"
            "look\n"),
        0);
    EXPECT_EQ(owned, std::pair(100000, 200));
}

TEST_F(DebugPanelTest, TheCameraGoesAsLongAsAButtonIsHeldAndComesBack) {
    std::vector<Vec3> places;
    Steps::Register("look", [&](const std::string&) {
        return [&] {
            places.push_back(CameraManager::MainCamera()->Owner().Position());
            return Nothing();
        };
    });
    EXPECT_EQ(
        Run("wait 100\nlook\ntap DebugPanel/Handle\nwait 3\ntap 155 20\nwait 3\npress 50 47\nwait 60\nlook\n"
            "release\nwait 3\ntap 221 74\nwait 5\nlook\n"),
        0);
    ASSERT_EQ(places.size(), 3);
    EXPECT_NEAR(places[1].x, places[0].x - 1, 0.1);
    EXPECT_EQ(places[2], places[0]);
}

TEST_F(DebugPanelTest, AnOptionForLevelsWaitsForOneInVain) {
    EXPECT_EQ(Run("option TrialInLevel"), 1);
    EXPECT_THAT(said, HasSubstr("TrialInLevel does nothing here"));
    EXPECT_EQ(presses, 0);
}

// The first row of a group lies below the search and the group's name.
TEST_F(DebugPanelTest, TheHandleOpensItAndFingersAndLettersReachIt) {
    EXPECT_EQ(
        Run("wait 100\ntap DebugPanel/Handle\nwait 3\ntap 200 47\nwait 3\ntype TrialPress\nwait 3\ntap 200 "
            "100\nwait 5\n"
            "tap DebugPanel/Handle\nwait 3\ntap 200 100\nwait 5\n"),
        0);
    EXPECT_EQ(presses, 1) << "only while it is open";
    EXPECT_EQ(said, "");
}

TEST_F(DebugPanelTest, EachPageCanBeReadWhereverThePlayerIs) {
    EXPECT_EQ(Run("wait 100\ntap DebugPanel/Handle\nwait 3\nread\n"
                  "tap ButtonGroup/PlayButton\nwait 200\nread\n"
                  "option LevelIndex 10010\noption PlayLevel\nwait 300\nread\n"),
              0);
    EXPECT_EQ(said, "");
    ASSERT_EQ(pages.size(), 3);
    for (const char* shown : {"TrialPress", "GetProfile", "Home/UISet", "Put back", "currentRoom"})
        EXPECT_THAT(pages, Each(HasSubstr(shown)));
}

TEST_F(DebugPanelTest, WhatFailsIsLoggedAndLeavesTheRestAsItIs) {
    isBroken = true;
    EXPECT_EQ(Run("wait 100\ntap DebugPanel/Handle\nwait 3\nread\n"), 0);
    EXPECT_THAT(said, HasSubstr("TrialBreak failed: half done"));
    EXPECT_THAT(said, HasSubstr("Breakable failed: half done"));
    EXPECT_THAT(pages, ElementsAre(AllOf(HasSubstr("TrialPress"), HasSubstr("currentRoom"))));
}

}  // namespace
