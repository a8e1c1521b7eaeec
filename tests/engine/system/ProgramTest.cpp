/*
 * Checks the order of things within a frame, and then the whole program from its options to its
 * exit code. For the latter a test puts its scene into begin and calls Play, which runs the
 * program in a forked child and returns its exit code and all that it printed. Nothing else comes
 * back, so the scenes print what happens to them or write it to files in the test's folder. With a
 * window, input is pushed into SDL's own queue; without one, a file of steps gives it.
 */
#include "engine/system/Program.h"

#include <SDL.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <functional>
#include <regex>

#include "engine/data/Preferences.h"
#include "engine/data/Settings.h"
#include "engine/system/Machine.h"
#include "engine/system/WindowEvents.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "support/Interface.h"
#include "support/World.h"

using testing::HasSubstr;

namespace {

using FrameTest = WorldTest;

// Shows two places in a frame: after the components' Frame, and at its very end after LateFrame.
Routine SayTwice() {
    co_await NextFrame();
    Recorder::Say("Routine");
    co_await EndOfFrame();
    Recorder::Say("End");
}

TEST_F(FrameTest, EverythingHasItsTurn) {
    SceneObject& lamp = Record("Lamp");
    Animator& animator = lamp.Add<Animator>();
    // The event lies at 0.01 seconds, so a single frame of 0.02 passes it.
    animator.states = {{"Ring", {.length = 1, .events = {{0.01f, "Asked", ""}}}}};
    // Gets the lamp's own start over with, so that only the new object starts in the frame that is
    // checked.
    Frame(0.02);
    Recorder::Said();

    Record("New");
    // Drops what was said when it was made; its Started comes with the next frame.
    Recorder::Said();
    animator.Play("Ring");
    lamp.Get<Recorder>()->Start(SayTwice());
    Tween::DelayedCall(0, [] { Recorder::Say("Tween"); });
    Program::BackPressed().Add([] { Recorder::Say("Back"); });
    Program::PressBack();
    Frame(0.02);
    EXPECT_EQ(Recorder::Said(),
              "Back New.Started Lamp.FixedStep New.FixedStep Lamp.Frame New.Frame Routine Tween Lamp.Asked "
              "Lamp.LateFrame New.LateFrame End");
    // This list outlives the test and would call the listener in later ones.
    Program::BackPressed().Clear();
}

// Frames since the program was started; the test's process may have had some before.
std::int64_t firstFrame = 0;
// The child of a fork inherits the count of the test's process, so the count at its start is taken
// off.
std::int64_t Frames() { return Clock::FrameCount() - firstFrame; }

// Runs the program as a process of its own, since it takes hold of signals, clocks and folders.
class ProgramTest : public testing::Test {
protected:
    struct Outcome {
        int code;
        std::string out, errors;
    };

    const std::string folder = testing::TempDir() + "program-" + std::to_string(getpid());
    // Runs in the child. It sees the test's variables as they were at the fork, and what it
    // changes in them isn't seen by the test.
    std::function<void()> begin = [] {};
    bool hasDisplay = true;

    // The values that come with the game; the files given with --settings are laid over them.
    void SetUp() override {
        std::filesystem::create_directories(folder + "/pack/Settings");
        File("pack/Settings/Server.json", R"({"address": "packed", "timeOut": 5})");
    }
    void TearDown() override { std::filesystem::remove_all(folder); }

    // Returns the whole path, so that a file can be written right where an argument names it.
    std::string File(const std::string& name, const std::string& text) const {
        std::ofstream(folder + "/" + name) << text;
        return folder + "/" + name;
    }
    std::string Contents(const std::string& name) const {
        std::ifstream stream(folder + "/" + name);
        return {std::istreambuf_iterator<char>(stream), {}};
    }

    // A window that nobody sees, and the player's own programs. Once the game runs, its threads read these.
    void Surround() const {
        // The test's folder comes first, so a script in it is started instead of the installed
        // program of that name.
        setenv("PATH", (folder + ":" + std::getenv("PATH")).c_str(), 1);
        for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "XDG_RUNTIME_DIR", "SDL_VIDEODRIVER"})
            unsetenv(name);
        // SDL's dummy driver opens windows without a screen. If it isn't named either, SDL finds
        // no display.
        if (hasDisplay) setenv("SDL_VIDEODRIVER", "dummy", 1);
        setenv("SDL_AUDIODRIVER", "dummy", 1);
    }

    Outcome Play(std::vector<std::string> arguments) const {
        const std::vector<std::string> folders = {"--content", folder + "/pack", "--data", folder + "/data"};
        // Put in front, so a test that names one of these folders again has the last word.
        arguments.insert(arguments.begin(), folders.begin(), folders.end());
        const pid_t child = fork();
        if (child == 0) {
            (void)!freopen((folder + "/out").c_str(), "w", stdout);
            (void)!freopen((folder + "/errors").c_str(), "w", stderr);
            firstFrame = Clock::FrameCount();
            // Done in the child, so the test's own environment stays as it was.
            Surround();
            // An ordinary exit, since the output goes to a file and is still partly in a buffer
            // that has to be written.
            std::exit(Program::Run(arguments, "program-test", begin));
        }
        int status = 0;
        waitpid(child, &status, 0);
        // The leak check comes last, and may have a note of its own.
        const std::string errors =
            std::regex_replace(Contents("errors"), std::regex("==\\d+==WARNING: .*\n"), "");
        // A program that was ended by a signal has no exit code and gives -1.
        return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, Contents("out"), errors};
    }
};

struct Server {
    std::string address;
    int timeOut = 0;
    FIELDS(Server, address, timeOut)
};

TEST_F(ProgramTest, NamesInOneLineWhatKeepsItFromStarting) {
    // That "long" is no whole number only shows when the file is read into a field that is one.
    begin = [] { Settings::Read<Server>("Settings/Server"); };
    const struct {
        std::vector<std::string> arguments;
        std::string line;
    } cases[] = {
        {{"--no-such-option"}, "unknown option \"--no-such-option\": --help names all"},
        {{"tap.txt"}, "unknown option \"tap.txt\""},
        {{"--frames"}, "--frames: a value is missing"},
        {{"--data", "--headless"}, "--data: a value is missing"},
        {{"--frames", "0"}, "--frames: \"0\" is no number from 1 to"},
        {{"--frames", "12x"}, "--frames: \"12x\" is no number from 1 to"},
        {{"--size", "1365"}, "\"1365\" is no size like 1365x768"},
        {{"--size", "1365x"}, "--size: \"\" is no number from 1 to"},
        {{"--content", folder + "/none"}, "/none: can't be read"},
        {{"--data", File("file", "x") + "/data"}, "/file/data: can't be written"},
        {{"--settings", folder + "/none.json"}, "/none.json: can't be read"},
        {{"--settings", File("cut.json", "{\n\"a\": ")}, "/cut.json: line 2, column 6: no valid JSON"},
        {{"--settings", File("word.json", R"({"timeOut": "long"})")},
         "/word.json: timeOut: a whole number is expected"},
        {{"--steps", folder + "/none.txt"}, "/none.txt: can't be read"},
        {{"--steps", File("a.txt", "wait 3\n\n# now\njump 5\n")}, "/a.txt, line 4: unknown step \"jump\""},
        {{"--steps", File("b.txt", "press 5\n")}, "/b.txt, line 1: \"5\" is no point like 682 400"},
        {{"--steps", File("c.txt", "wait long")}, "/c.txt, line 1: \"long\" is no number of frames"},
        {{"--steps", File("d.txt", "tap")}, "/d.txt, line 1: a point or the path of an object is missing"},
    };
    for (const auto& [arguments, line] : cases) {
        auto all = arguments;
        if (all.back() != "--frames") all.insert(all.begin(), "--headless");
        const Outcome outcome = Play(all);
        // A wrong start has code 2, exactly one line among the errors and nothing in the output.
        EXPECT_EQ(outcome.code, 2) << line;
        EXPECT_NE(outcome.errors.find(line), std::string::npos) << outcome.errors;
        EXPECT_EQ(std::count(outcome.errors.begin(), outcome.errors.end(), '\n'), 1) << outcome.errors;
        EXPECT_EQ(outcome.out, "");
    }
}

// Many desktops have "zenity", which SDL would start to show the fault in a window.
TEST_F(ProgramTest, NamesAMissingDisplay) {
    // If SDL started it, its line would come on top of the program's own, and the count below
    // would be two.
    std::filesystem::permissions(File("zenity", "#!/bin/sh\necho no display here either >&2\n"),
                                 std::filesystem::perms::owner_all);
    hasDisplay = false;
    const Outcome outcome = Play({"--frames", "1"});
    EXPECT_EQ(outcome.code, 2);
    EXPECT_EQ(outcome.errors.find("no display"), 0u) << outcome.errors;
    EXPECT_EQ(std::count(outcome.errors.begin(), outcome.errors.end(), '\n'), 1) << outcome.errors;
}

TEST_F(ProgramTest, HelpNamesOptionsAndSteps) {
    const Outcome outcome = Play({"--headless", "--help"});
    EXPECT_EQ(outcome.code, 0);
    EXPECT_THAT(outcome.out, HasSubstr("  --frames N          ends after N frames"));
    EXPECT_THAT(outcome.out, HasSubstr("  wait 30             waits for so many frames"));
}

TEST_F(ProgramTest, AllClocksGoByFramesWithoutAWindow) {
    // The first line printed shows the settings: the later file changes only the field that it
    // names, so "own" stays from a.json and 7 comes from b.json.
    begin = [] {
        const auto server = Settings::Read<Server>("Settings/Server");
        fmt::print("{} {}\n", server.address, server.timeOut);
        const auto wall = Clock::WallTime();
        // Runs in frame 1, and "passed" is what the wall clock has gained by then. At 60 frames a
        // second, 59.995 seconds are 3599.7 frames, so the inner call comes 3600 frames later, in
        // frame 3601. The wall clock has gained 60000 milliseconds meanwhile, rounded to 6000
        // hundredths.
        Tween::DelayedCall(0, [=] {
            const auto passed = Clock::WallTime() - wall;
            Tween::DelayedCall(59.995f, [=] {
                fmt::print("{} {}\n", Frames(), (Clock::WallTime() - wall - passed + 5) / 10);
            });
        });
    };
    // 3700 frames are more than a minute of the game. Ending within 30 seconds shows that nobody
    // waits for the real clock.
    const auto start = std::chrono::steady_clock::now();
    const Outcome outcome = Play({"--headless", "--frames", "3700", "--settings",
                                  File("a.json", R"({"address": "own", "timeOut": 5})"), "--settings",
                                  File("b.json", R"({"timeOut": 7})")});
    EXPECT_EQ(outcome.code, 0);
    EXPECT_EQ(outcome.errors, "");
    EXPECT_EQ(outcome.out.find("own 7\n3601 6000\n3700 frames of "), 0u) << outcome.out;
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(30));
}

// What the player has done last still reaches the servers, but nobody waits for one that is silent.
TEST_F(ProgramTest, TheGameMaySayFarewell) {
    for (const int wanted : {3, 1'000'000}) {
        begin = [wanted] {
            // Asked again and again until it returns true. With 3 it is done at the fourth call;
            // with a million it would take far too long, and the program has to end without it.
            // Both print at the third call, so the word shows that it was asked repeatedly.
            Program::AddFarewell([wanted, count = 0]() mutable {
                if (++count == 3) fmt::print("farewell\n");
                return count > wanted;
            });
            Tween::DelayedCall(0.1f, [] { Program::Quit(3); });
        };
        const auto start = std::chrono::steady_clock::now();
        const Outcome outcome = Play({"--headless", "--frames", "50"});
        // The code given to Quit outlasts the farewell.
        EXPECT_EQ(outcome.code, 3) << outcome.errors;
        EXPECT_TRUE(outcome.out.starts_with("farewell\n")) << outcome.out;
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));
    }
}

TEST_F(ProgramTest, ASignalEndsItInOrder) {
    begin = [] {
        // Half a second is 30 frames, the number that the output has to begin with.
        Tween::DelayedCall(0.5f, [] {
            Preferences::SetInt("coins", 5);
            raise(SIGTERM);
            // The second signal comes while the first is still waiting to be dealt with, and
            // mustn't cut the ending short.
            raise(SIGTERM);  // As the command timeout does.
        });
    };
    const Outcome outcome = Play({"--headless", "--frames", "1000000"});
    EXPECT_EQ(outcome.code, 0) << outcome.errors;
    EXPECT_EQ(outcome.out.find("30 frames of "), 0u) << outcome.out;
    // The coins were set just before the signal, so finding them shows that an orderly end saves
    // them.
    Preferences::Open(folder + "/data");
    EXPECT_EQ(Preferences::GetInt("coins"), 5);
    Preferences::Close();
}

SceneObject& MakeRoot() {
    SceneObject::Make("Camera").Add<Camera>();
    SceneObject& root = SceneObject::Make("Root");
    root.Add<Canvas>().Fit();
    return root;
}

SceneObject& MakeBox(const char* name, float x, SceneObject& root) {
    SceneObject& box = SceneObject::Make(name, &root);
    box.Add<UIRect>().SetAnchored({x, 0});
    box.Add<Image>();
    return box;
}

// Two buttons; the right one appears after a second.
void MakeButtons() {
    SceneObject& root = MakeRoot();
    float x = -200;
    for (const char* name : {"Left", "Right"}) {
        MakeBox(name, x, root).Add<Button>().tapped.Add([=] { fmt::print("{} {}\n", name, Frames()); });
        x += 400;
    }
    root.Find("Right")->SetActive(false);
    // FindActive doesn't find what is hidden, so the button is reached through its parent.
    Tween::DelayedCall(1, [] { SceneObject::FindActive("Root")->Find("Right")->SetActive(true); });
    Program::BackPressed().Add([] { fmt::print("back {}\n", Frames()); });
}

TEST_F(ProgramTest, StepsTouchPointsAndWaitForObjects) {
    begin = MakeButtons;
    // The second press begins on the left button but is let go elsewhere, so it is no tap. The tap
    // on "Root/Right" waits until the button appears after a second, or 60 frames. After "quit"
    // the last step isn't reached, and the program ends in frame 63.
    Outcome outcome = Play({"--headless", "--steps",
                            File("steps.txt",
                                 "tap 482 384\n"
                                 "press 482 384\n"
                                 "move 1200 700\n"
                                 "release\n"
                                 "back\n"
                                 "tap Root/Right\n"
                                 "quit\n"
                                 "wait 100\n")});
    EXPECT_EQ(outcome.code, 0) << outcome.errors;
    EXPECT_EQ(outcome.out.find("Left 3\nback 7\nRight 63\n63 frames of "), 0u) << outcome.out;

    // An object that doesn't come is waited for, but not forever: after the five frames of the
    // first step, some 600 more pass, ten seconds, before the program gives up with code 1.
    outcome = Play({"--headless", "--steps", File("steps.txt", "wait 5\ntap Root/Middle\nwait 100")});
    EXPECT_EQ(outcome.code, 1);
    EXPECT_EQ(outcome.errors, folder + "/steps.txt, line 2: \"Root/Middle\" can't be tapped\n");
    EXPECT_EQ(outcome.out.find("606 frames of "), 0u) << outcome.out;
}

// SDL copies the event into its queue, so a local one will do. The fields that fill doesn't set
// are zero.
void Push(
    Uint32 type, const std::function<void(SDL_Event&)>& fill = [](SDL_Event&) {}) {
    SDL_Event event{};
    event.type = type;
    fill(event);
    SDL_PushEvent(&event);
}

// For presses and releases only, since it fills the button part of the event. SDL numbers its
// windows from 1, and the program has just one.
void PushMouse(Uint32 type, int x, int y, Uint8 button = SDL_BUTTON_LEFT) {
    Push(type, [=](SDL_Event& event) {
        event.button.windowID = 1;
        event.button.button = button;
        event.button.x = x;
        event.button.y = y;
    });
}

void PushWindow(Uint8 what) {
    Push(SDL_WINDOWEVENT, [=](SDL_Event& event) { event.window.event = what; });
}

// SDL gives fingers as parts of the window from 0 to 1, so 0.5 is half its height.
void PushFinger(Uint32 type, SDL_FingerID finger, float x) {
    Push(type, [=](SDL_Event& event) {
        event.tfinger.fingerId = finger;
        event.tfinger.x = x;
        event.tfinger.y = 0.5f;
    });
}

// A key that is held comes again and again as the same event, marked as a repeat.
void PushKey(SDL_Keycode key, Uint16 with = 0, bool isHeld = false) {
    Push(SDL_KEYDOWN, [=](SDL_Event& event) {
        event.key.keysym.sym = key;
        event.key.keysym.mod = with;
        event.key.repeat = isHeld;
    });
}

void PushText(const char* letters) {
    // The event has room for 32 bytes, the closing zero included, so the letters have to be few.
    Push(SDL_TEXTINPUT, [=](SDL_Event& event) { std::strcpy(event.text.text, letters); });
}

// Says what it hears of the window.
class Witness : public PointerListener {
    bool WantsDrag() const override { return true; }
    // It sits on the root, and the wheel is turned over a button below it: what the button doesn't
    // want has to climb up here.
    void Wheeled(const PointerEvent& event) override { fmt::print("{} notches, ", event.movedBy.y); }
    void FocusChanged(bool focused) override { fmt::print("focus {}, ", focused); }
    void LowMemory() override { fmt::print("little memory, "); }
};

// Plays the player. What is pushed is only handled when the program next reads its queue, so each
// wait for a frame separates one group of events from the next. Within a group they keep their
// order.
Routine UseTheWindow(Ref<InputField> field) {
    constexpr float left = 482 / 1365.0f, right = 882 / 1365.0f;
    // The first number doesn't fit into 32 bits, so it would be changed if it were shortened on
    // the way.
    constexpr SDL_FingerID thumb = 7'000'000'000, finger = 3;
    co_await NextFrame();
    // Both are down at once, and each has to tap the button beneath it.
    PushFinger(SDL_FINGERDOWN, thumb, left);
    PushFinger(SDL_FINGERDOWN, finger, right);
    co_await NextFrame();
    PushFinger(SDL_FINGERUP, thumb, left);
    PushFinger(SDL_FINGERUP, finger, right);
    co_await NextFrame();
    Push(SDL_MOUSEWHEEL, [](SDL_Event& event) {
        event.wheel.windowID = 1;
        event.wheel.mouseX = 482;
        event.wheel.mouseY = 384;
        event.wheel.preciseY = 2;
    });
    co_await NextFrame();
    for (const SDL_Keycode key : {SDLK_F1, SDLK_ESCAPE, SDLK_RETURN}) {
        PushKey(key);
        PushKey(key, 0, true);  // He holds it, and means it once.
        co_await NextFrame();
    }

    // The text becomes "Zoë", then "Zo" (the last letter goes as a whole, though it has two
    // bytes), "Zo!" with the pasted mark, and after the jump to the start "🙂Zo!". Enter ends the
    // typing.
    Machine::Copy("!");
    field->Open();
    PushText("Zoë");
    PushKey(SDLK_BACKSPACE);
    PushKey(SDLK_v, KMOD_LCTRL);
    PushKey(SDLK_HOME);
    PushText("🙂");
    PushKey(SDLK_KP_ENTER);
    co_await NextFrame();
    fmt::print("{}, ", field->Text());
    field->Open();
    PushKey(SDLK_AC_BACK);  // Ends the typing, and only the next one means the game.
    co_await NextFrame();
    PushKey(SDLK_AC_BACK);
    co_await NextFrame();

    // The loss is reported twice, but the listeners hear of a change only once.
    for (const Uint8 what :
         {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED})
        PushWindow(what);
    Push(SDL_APP_LOWMEMORY);
    Push(SDL_QUIT);
}

TEST_F(ProgramTest, FingersKeysAndLettersReachWhomTheyAreMeantFor) {
    begin = [] {
        SceneObject& root = MakeRoot();
        root.Add<Witness>();
        SceneObject& ground = MakeBox("Ground", 0, root);
        // Larger than the window and made before the buttons, so it lies behind them and would say
        // so if a finger missed.
        ground.Rectangle()->SetSize({3000, 3000});
        ground.Add<Button>().tapped.Add([] { fmt::print("ground, "); });
        for (const auto& [name, x] : {std::pair{"left", -200.0f}, {"right", 200.0f}})
            MakeBox(name, x, root).Add<Button>().tapped.Add([=] { fmt::print("{}, ", name); });
        Program::BackPressed().Add([] { fmt::print("back, "); });
        WindowEvents::HelpPressed().Add([] { fmt::print("help, "); });
        // Static, since the routine goes on for many frames after begin has returned.
        static RoutineList routines;
        routines.Start(UseTheWindow(&MakeBox("Field", 0, root).Add<InputField>()));
    };
    const Outcome outcome = Play({"--frames", "1000", "--size", "1365x768"});
    EXPECT_EQ(outcome.code, 0) << outcome.errors;
    EXPECT_THAT(outcome.out, testing::StartsWith("left, right, 2 notches, help, back, ground, 🙂Zo!, back, "
                                                 "focus false, focus true, little memory, "));
    EXPECT_EQ(outcome.errors, "");
}

// What opens them is the player's own program, and an address may come from a letter or a server.
TEST_F(ProgramTest, OpensAddressesAndNothingElse) {
    // Notes the number of its arguments and the first of them. "1:" with the whole address shows
    // that no shell has split it at the space or carried out what is in the brackets.
    std::filesystem::permissions(File("xdg-open", "#!/bin/sh\necho \"$#: $1\" >>" + folder + "/opened\n"),
                                 std::filesystem::perms::owner_all);
    begin = [] {
        // Only the web address and the mail address may pass. A file, an option, an empty text and
        // a script are refused and not handed on.
        for (const char* address : {"https://example.org/?a=1&b=$(id) c", "file:///etc/passwd", "--help", "",
                                    "javascript:alert(1)", "mailto:help@example.org"})
            fmt::print("{} ", Machine::OpenAddress(address));
        fmt::print("\n");
    };
    const Outcome outcome = Play({"--frames", "1"});
    EXPECT_TRUE(outcome.out.starts_with("true false false false false true \n")) << outcome.out;
    // The opener is a process of its own and may write after the game has ended, so its file is
    // read again for up to ten seconds.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    std::string opened;
    while (std::ranges::count(opened, '\n') < 2 && std::chrono::steady_clock::now() < end)
        opened = Contents("opened");
    EXPECT_EQ(std::ranges::count(opened, '\n'), 2);
    EXPECT_THAT(opened, HasSubstr("1: https://example.org/?a=1&b=$(id) c\n"));
    EXPECT_THAT(opened, HasSubstr("1: mailto:help@example.org\n"));
}

TEST_F(ProgramTest, AWindowPassesOnTheMouseAndStandsStillWhileHidden) {
    begin = [] {
        MakeButtons();
        Tween::DelayedCall(0.1f, [] {
            // The right mouse button goes down over the other button first and mustn't tap it, so
            // "Left" has to come first in the output.
            PushMouse(SDL_MOUSEBUTTONDOWN, 882, 384, SDL_BUTTON_RIGHT);
            PushMouse(SDL_MOUSEBUTTONDOWN, 482, 384);
            PushMouse(SDL_MOUSEBUTTONUP, 482, 384);
        });
        Tween::DelayedCall(0.3f, [] {
            // Static, so that the inner call can use them after this function has returned.
            static Uint32 hidden;
            static std::int64_t frames;
            hidden = SDL_GetTicks();
            frames = Frames();
            PushWindow(SDL_WINDOWEVENT_MINIMIZED);
            // SDL's timer goes by real time on a thread of its own. One of the game's couldn't
            // wake the window, because the game stands still while it is hidden. Returning 0 keeps
            // it from firing again.
            SDL_AddTimer(
                300, [](Uint32, void*) { return PushWindow(SDL_WINDOWEVENT_RESTORED), Uint32(0); }, nullptr);
            // Due in the very next frame. That this comes at least 300 milliseconds later and yet
            // only one frame on shows that none ran meanwhile.
            Tween::DelayedCall(0, [] {
                fmt::print("{} {}\n", SDL_GetTicks() - hidden >= 300, Frames() - frames);
                Program::Quit(7);
            });
        });
    };
    const Outcome outcome = Play({"--frames", "1000", "--size", "1365x768"});
    EXPECT_EQ(outcome.code, 7) << outcome.errors;
    EXPECT_EQ(outcome.out.find("Left "), 0u) << outcome.out;
    EXPECT_NE(outcome.out.find("\ntrue 1\n"), std::string::npos) << outcome.out;
    EXPECT_EQ(outcome.errors, "");
}

// Whoever plays on a battery has longer of it.
TEST_F(ProgramTest, AWindowGetsNoMoreFramesThanAreWanted) {
    begin = [] {
        Program::SetTargetFrameRate(20);
        // Half a second at 20 frames a second is about 10, and the test allows 12; at 60 it would
        // be 30. The number of frames leaves the child as its exit code, which has room for up to
        // 255.
        Tween::DelayedCall(0.5f, [] { Program::Quit(int(Frames())); });
    };
    EXPECT_THAT(Play({}).code, testing::AllOf(testing::Ge(1), testing::Le(12)));
}

void TellSize() {
    SDL_Window* window = SDL_GetWindowFromID(1);
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    // SDL's flag for a full screen of the desktop's own size contains this bit as well, so both
    // kinds count.
    const bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
    fmt::print("{}x{}{} ", width, height, isFull ? " full" : "");
}

TEST_F(ProgramTest, TheWindowOpensAsThePlayerLeftIt) {
    // Read in the child, so each Play uses what was set before it. The first two runs push an
    // empty key.
    std::pair<SDL_Keycode, Uint16> key;
    begin = [&] {
        Tween::DelayedCall(0, [&] {
            TellSize();
            // Plays the player who pulls the window to another size; the second TellSize shows
            // what came of it a frame later.
            SDL_SetWindowSize(SDL_GetWindowFromID(1), 800, 500);
            PushKey(key.first, key.second);
            Tween::DelayedCall(0, TellSize);
        });
        // A question comes first, and whoever closes it once more means it.
        Program::AskBeforeClose([isAsked = false]() mutable { return !std::exchange(isAsked, true); });
        for (const float seconds : {1.2f, 1.3f})
            Tween::DelayedCall(seconds, [] { PushWindow(SDL_WINDOWEVENT_CLOSE); });
    };
    EXPECT_TRUE(Play({"--size", "700x400"}).out.starts_with("700x400 800x500 "));
    // The runs share one folder of data. The first was given a size, so its 800x500 isn't
    // remembered, and this one starts with another. It is resized as well, and that is what the
    // third run opens with.
    const Outcome first = Play({});
    EXPECT_EQ(first.code, 0) << first.errors;
    EXPECT_FALSE(first.out.starts_with("800x500 ")) << "a size that was asked for isn't his";
    key = {SDLK_F11, 0};
    EXPECT_THAT(Play({}).out, testing::ContainsRegex("^800x500 [0-9x]+ full "));
    // The run before ended with a full screen, so this one begins with it, and Alt with Enter
    // leads back to a window.
    key = {SDLK_RETURN, KMOD_RALT};
    EXPECT_THAT(Play({}).out, testing::ContainsRegex("^[0-9x]+ full [0-9x]+ [^f]"));
}

TEST_F(FrameTest, WithoutAServerThereIsNoNetwork) {
    using Program::Reachability;
    // An empty address is no server, and neither is an empty list. Otherwise one address on this
    // machine is enough, wherever it stands in the list: by name, as IPv4 or as IPv6 in its
    // brackets.
    const std::pair<std::vector<std::string>, Reachability> cases[] = {
        {{"", ""}, Reachability::None},
        {{"", "http://127.0.0.1:8000/"}, Reachability::LocalNetwork},
        {{"http://localhost/game", ""}, Reachability::LocalNetwork},
        {{"http://[::1]:8000", ""}, Reachability::LocalNetwork},
        {{}, Reachability::None},
    };
    for (const auto& [servers, network] : cases) {
        Program::SetServers(servers);
        EXPECT_EQ(Program::Network(), network);
    }
}

}  // namespace
