/*
 * Plays the game with its debug panel from written steps, and checks what options and inspector do
 * to the values below. Trial options and inspector rows are registered as globals; Steps::Register
 * adds steps whose routines run inside the game, over several frames. There Hand finds items by
 * ImGui's own hashed IDs and works them, while ReadPages collects the text of the pages. Results
 * come back through the globals, the fixture's pages and said.
 */
#include <gmock/gmock.h>
#include <imgui/imgui_internal.h>

#include <deque>
#include <optional>
#include <stdexcept>
#include <tuple>
#include <vector>

#include "debug/DebugGame.h"
#include "debug/inspector/Inspector.h"
#include "debug/options/DebugOptions.h"
#include "debug/panel/network/Questions.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Label.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Touch.h"
#include "standins/LocalStore.h"
#include "storage/resources/UserData.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "util/CameraManager.h"

using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The trial options write here. The fixture sets presses, number and text back before each of its
// tests; the others keep what a test has left in them.
int presses = 0, number = 0;
bool isOn = false, isBroken = false;
StoreMood mood = StoreMood::Sells;
std::string text;

// Leaves half a page behind.
std::string Break() {
    if (!isBroken) return {};
    // None of these is closed before the throw, so whoever draws the page has to unwind ImGui's
    // stacks, or later rows would be drawn inside this disabled table.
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

// Given a variable, an option can write it; given a function, as TrialRead is, it can only be
// read.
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
// Break is called when the row's parts are asked for, not when the row itself is made, so the
// failure comes from inside an open row.
const InspectorRoot root("Breakable", [] {
    return InspectorRow{.name = "Breakable", .parts = [] { return std::vector{InspectorRow{Break()}}; }};
});

struct Shelf {
    int books = 7;
    bool isFull = false;
    std::vector<int> numbers{4};
    std::optional<int> lamp;
    FIELDS(Shelf, books, isFull, numbers, lamp)
} shelf;
const InspectorRoot shelves("Shelf", [] { return InspectorRow::Of("Shelf", shelf); });

Routine Nothing() { co_return; }
// ImGui answers some frames later.
Routine Rest() {
    for (int i = 0; i < 3; ++i) co_await NextFrame();
}

// All that the pages of the open panel show, with everything open that can be opened there. ImGui gives it as
// the text that it would copy.
Routine ReadPages(std::string* shown) {
    ImGuiContext& imgui = *ImGui::GetCurrentContext();
    // With 16-bit indices ImGui can address 65536 vertices in a draw list; with this flag it
    // splits longer ones by an offset.
    imgui.IO.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;  // It is more than fits on a screen.
    ImGuiContextHook copy;
    copy.Type = ImGuiContextHookType_NewFramePost;
    // The log is started anew in each frame. Its depth of 1000 also unfolds the tree nodes that
    // are drawn while it runs.
    copy.Callback = [](ImGuiContext*, ImGuiContextHook*) { ImGui::LogToClipboard(1000); };
    const ImGuiID hook = ImGui::AddContextHook(&imgui, &copy);
    ImGuiTabBar& pages = *imgui.TabBars.GetByIndex(0);
    // The log doesn't unfold collapsing headers, so their state is set by hand. An ID depends on
    // its window, so the header is marked in all of them.
    const auto open = [&](std::string_view header) {
        for (ImGuiWindow* window : imgui.Windows)
            window->StateStorage.SetInt(window->GetID(std::string(header).c_str()), true);
    };
    for (int i = 0; i < pages.Tabs.Size; ++i) {
        // The first frame brings up the page and its windows, in which the headers can then be
        // opened; the second draws them open, and its text is the one that is kept.
        pages.NextSelectedTabId = pages.Tabs[i].ID;
        co_await NextFrame();
        for (const DebugOptions* group : DebugOptions::All()) open(group->group);
        for (const Questions* theme : Questions::All()) open(theme->theme);
        co_await NextFrame();
        *shown += ImGui::GetClipboardText();
    }
    // Otherwise the hook would go on writing to the clipboard in every later frame.
    ImGui::RemoveContextHook(&imgui, hook);
}

// Reaches what stands on the open panel by its name, wherever it has been scrolled to.
class Hand {
public:
    using Path = std::vector<const char*>;

    // Must come before anything else that Hand does, as it finds page_. ImGui names a child window
    // after its parent, a slash, its own name, an underscore and its ID, so Options is found by
    // "/Options_".
    Routine Turn(std::string_view page) {
        ImGuiTabBar& pages = *imgui_.TabBars.GetByIndex(0);
        for (ImGuiTabItem& tab : pages.Tabs)
            if (page == pages.GetTabName(&tab)) pages.NextSelectedTabId = tab.ID;
        co_await NextFrame();
        co_await NextFrame();
        for (ImGuiWindow* window : imgui_.Windows)
            if (std::string_view(window->Name).find("/" + std::string(page) + "_") != std::string::npos)
                page_ = window;
    }
    void Open(const Path& path) { page_->StateStorage.SetInt(Find(path), true); }
    Routine Click(Path path, ImGuiActivateFlags flags = 0) {
        // ImGui skips items outside the visible part, but not the one with NavId, so this also
        // reaches a row that has been scrolled away.
        imgui_.NavId = Find(path);
        ImGui::ActivateItem(imgui_.NavId);
        // Has to follow ActivateItem, which clears these flags.
        imgui_.NavNextActivateFlags = flags;
        co_await Rest();
    }
    // Turns the wheel until it can be seen, and puts a finger on it.
    Routine Tap(Path path) {
        imgui_.NavWindow = page_;  // ImGui only keeps the place of what the keys would move from.
        imgui_.NavId = Find(path);
        co_await NextFrame();
        const auto place = [this] {
            return ImGui::WindowRectRelToAbs(page_, page_->NavRectRel[0]).GetCenter();
        };
        // ImGui counts y from the top, the game from the bottom: at a height of 600, y 100 becomes
        // 500.
        const auto onScreen = [](ImVec2 at) { return Vec2{at.x, Screen::Size().y - at.y}; };
        // Goes one notch at a time toward the item, negative when it lies below. The limit ends
        // the search when the page can't scroll that far.
        for (int turns = 0; turns < 200 && !page_->InnerClipRect.Contains(place()); ++turns) {
            const float notch = place().y > page_->InnerClipRect.Max.y ? -1 : 1;
            Touch::Wheel(onScreen(page_->InnerClipRect.GetCenter()), {0, notch});
            co_await Rest();
        }
        EXPECT_TRUE(page_->InnerClipRect.Contains(place())) << path.back();
        // Press and release are some frames apart, so that ImGui sees the finger down before it
        // goes up.
        Touch::Press(0, onScreen(place()));
        co_await Rest();
        Touch::Release(0);
        co_await Rest();
    }
    // Enter isn't pressed: a maker goes on with the next button.
    Routine Type(Path path, const char* letters) {
        co_await Click(std::move(path), ImGuiActivateFlags_PreferInput);
        EXPECT_TRUE(InputField::Current()) << letters;
        if (InputField::Current()) InputField::Current()->Write(letters);
        co_await Rest();
    }

private:
    ImGuiID Find(const Path& path) const {
        // Hashes each name with the ID above it as seed, as PushID and GetID do: "books" under
        // "Shelf" and "books" alone are different items.
        ImGuiID id = page_->ID;
        for (const char* name : path) id = ImHashStr(name, 0, id);
        return id;
    }

    ImGuiContext& imgui_ = *ImGui::GetCurrentContext();
    ImGuiWindow* page_ = nullptr;
};

Routine UseThePages() {
    Hand hand;
    co_await hand.Turn("Options");
    hand.Open({"试验 Trial"});
    co_await hand.Type({"数字 TrialNumber"}, "142");
    // Takes the 2 from 142, which leaves the 14 expected below.
    InputField::Current()->Press(InputField::Key::Backspace);
    co_await Rest();
    co_await hand.Click({"点击 TrialPress"});
    EXPECT_EQ(std::pair(number, presses), std::pair(14, 1));
    co_await hand.Click({"开关 TrialSwitch"});
    EXPECT_TRUE(isOn);

    co_await hand.Turn("Inspector");
    hand.Open({"Shelf", "row"});
    hand.Open({"Shelf", "numbers", "row"});
    co_await NextFrame();
    co_await hand.Type({"Shelf", "books", "##value"}, "12");
    co_await hand.Click({"Shelf", "isFull", "##value"});
    // Adds a zero at the end: {4} becomes {4, 0}. The plus of the empty lamp gives it a 0 as well.
    co_await hand.Click({"Shelf", "numbers", "Size", "+"});
    co_await hand.Click({"Shelf", "lamp", "+"});
    EXPECT_EQ(shelf.books, 12);
    EXPECT_TRUE(shelf.isFull);
    EXPECT_THAT(shelf.numbers, ElementsAre(4, 0));
    EXPECT_EQ(shelf.lamp, 0);

    co_await hand.Turn("Windows");
    co_await hand.Click({"Home/UISet"});
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath("Home/UISet"));
}

Routine LookThroughTheOptions() {
    Hand hand;
    co_await hand.Turn("Options");
    for (const DebugOptions* group : DebugOptions::All()) hand.Open({group->group.data()});
    co_await hand.Tap({"显示Debug信息 ShowDebugInfo"});
    co_await RealSeconds(1);
    Gallery::Take("panel options");
    const SceneObject* corner = SceneObject::FindActive("StatusLines");
    EXPECT_TRUE(corner);
    if (corner) EXPECT_THAT(corner->Get<Label>()->text, HasSubstr("NETWORK: False\n"));
    co_await hand.Tap({"显示Debug信息 ShowDebugInfo"});
    EXPECT_FALSE(SceneObject::FindActive("StatusLines"));
}

class DebugPanelTest : public DebugGameTest {
protected:
    DebugPanelTest() {
        presses = number = 0;
        text.clear();
        Steps::Register("read", [this](const std::string&) {
            return [this] { return ReadPages(&pages.emplace_back()); };
        });
    }

    // A deque, because ReadPages holds a pointer to its string over many frames, and adding
    // another reading must not move it.
    std::deque<std::string> pages;  // Of each reading.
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

// 3000000000 is beyond an int's 2147483647. A refused value leaves number at its 7.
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
    // The first option sets, so 100000 twice stays 100000; the second adds 100 each time and gives
    // 200, counted as EasterEgg.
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
    // Looks before the panel opens, after a button has been held for 60 frames, and after a tap on
    // another one. Holding moves the camera by about -1 in x; the last tap brings it back exactly.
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
    // Typing the name leaves TrialPress in the first row. The second tap on the handle closes the
    // panel, so the same spot no longer presses it.
    EXPECT_EQ(
        Run("wait 100\ntap DebugPanel/Handle\nwait 3\ntap 200 47\nwait 3\ntype TrialPress\nwait 3\ntap 200 "
            "100\nwait 5\n"
            "tap DebugPanel/Handle\nwait 3\ntap 200 100\nwait 5\n"),
        0);
    EXPECT_EQ(presses, 1) << "only while it is open";
    EXPECT_EQ(said, "");
}

TEST_F(DebugPanelTest, WhatIsTypedAndClickedThereReachesTheGame) {
    Steps::Register("use", [](const std::string&) { return UseThePages; });
    EXPECT_EQ(Run("wait 100\ntap DebugPanel/Handle\nwait 3\nuse\n"), 0);
    EXPECT_EQ(said, "");
}

TEST_F(DebugPanelTest, TheWheelBringsUpWhatAFingerTaps) {
    Steps::Register("look", [](const std::string&) { return LookThroughTheOptions; });
    EXPECT_EQ(Run("tap ButtonGroup/PlayButton\nwait 200\ntap DebugPanel/Handle\nwait 3\nlook\n",
                  Gallery::Options(folder)),
              0);
    EXPECT_EQ(said, "");
}

TEST_F(DebugPanelTest, EachPageCanBeReadWhereverThePlayerIs) {
    EXPECT_EQ(Run("wait 100\ntap DebugPanel/Handle\nwait 3\nread\n"
                  "tap ButtonGroup/PlayButton\nwait 200\nread\n"
                  "option LevelIndex 10010\noption PlayLevel\nwait 300\nread\n"),
              0);
    EXPECT_EQ(said, "");
    // Three readings: at the start, after PlayButton and after PlayLevel. Each text has to be in
    // all of them.
    ASSERT_EQ(pages.size(), 3);
    for (const char* shown : {"TrialPress", "GetProfile", "Home/UISet", "Put back", "currentRoom"})
        EXPECT_THAT(pages, Each(HasSubstr(shown)));
}

TEST_F(DebugPanelTest, ItsLogSaysWhatAnOptionHasFound) {
    Steps::Register("lift", [](const std::string&) {
        return [] {
            SceneObject::FindActive("dust")->SetLocalPosition({0, 2.5f, 0});
            return Nothing();
        };
    });
    EXPECT_EQ(Run("tap ButtonGroup/PlayButton\nwait 300\noption FinishCurRoom\nwait 60\nlift\n"
                  "option DownloadFileInfo\noption PrintCanvas\noption LogRoomEffects\n"
                  "tap DebugPanel/Handle\nwait 3\nread\n"),
              0);
    EXPECT_EQ(said, "");
    EXPECT_THAT(pages, ElementsAre(AllOf(
                           HasSubstr("file Version.txt: last modifytime:20"), HasSubstr("UIEffect is True"),
                           HasSubstr(R"("path":"dust","active":true,"pos":{"x":0,"y":2.5,"z":0})"))));
}

TEST_F(DebugPanelTest, WhatFailsIsLoggedAndLeavesTheRestAsItIs) {
    // TrialBreak stands before TrialPress in the same group, so TrialPress can only be read if
    // drawing goes on after the failure.
    isBroken = true;
    EXPECT_EQ(Run("wait 100\ntap DebugPanel/Handle\nwait 3\nread\n"), 0);
    EXPECT_THAT(said, HasSubstr("TrialBreak failed: half done"));
    EXPECT_THAT(said, HasSubstr("Breakable failed: half done"));
    EXPECT_THAT(pages, ElementsAre(AllOf(HasSubstr("TrialPress"), HasSubstr("currentRoom"))));
}

}  // namespace
