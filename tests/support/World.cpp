/*
 * Runs the engine for tests on an empty stage, with files from memory and a log that is listened
 * to. Recorder gathers words from hooks into one text, which a test reads and empties with Said.
 * Play, Comes and Settles all move the program on through Frame in steps of 1/60 s. The destructor
 * clears what outlives a single test and then fails it for error lines nobody has taken.
 */
#include "support/World.h"

#include <fmt/format.h>

#include <chrono>
#include <optional>
#include <thread>
#include <utility>

#include "engine/data/Resources.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/objects/Template.h"
#include "engine/system/Http.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "framework/Manager.h"

namespace {

REGISTER_COMPONENT(Recorder);

// Shared by all recorders, with a blank between two entries.
std::string said;

constexpr double frame = 1 / 60.0;

}  // namespace

std::map<std::string, std::function<void()>> Recorder::inside;

std::string Recorder::Said() { return std::exchange(said, {}); }

void Recorder::Say(const std::string& word) { said += (said.empty() ? "" : " ") + word; }

void Recorder::Note(const std::string& hook) { Tell(Owner().name + "." + hook); }

void Recorder::Tell(const std::string& words) {
    Say(words);
    if (const auto found = inside.find(words); found != inside.end()) {
        const auto action = found->second;  // The action may change what happens the next time.
        action();
    }
}

void WorldTest::ServeFiles() {
    // A path that isn't among the files gives nullopt, which differs from a file that is there but
    // empty.
    Resources::SetSource([](const std::string& path, ResourceKind) -> std::optional<std::string> {
        const auto file = files.find(path);
        return file == files.end() ? std::nullopt : std::optional(file->second);
    });
}

WorldTest::WorldTest() {
    ManagerGate::Open();  // An earlier test may have played the game to its end.
    Log::SetHandler([this](LogLevel level, const std::string& line) {
        const std::lock_guard lock(mutex_);
        lines_.push_back(line);
        if (level == LogLevel::Error) errors_.push_back(line);
    });
    ServeFiles();
    Templates::ClearCache();
}

WorldTest::~WorldTest() {
    // The actions go before the objects, since clearing the stage can set off hooks, and an action
    // may refer to variables of a test body that has ended.
    Recorder::inside.clear();
    ObjectWorld::Instance().Clear();
    // Throws away what the hooks wrote during the clearing, or the next test would read it.
    Recorder::Said();
    files.clear();
    takesItsTime = false;
    // The handler refers to this test, so it has to go before the test does. It stays until here
    // to catch errors from the clearing.
    Log::SetHandler({});
    EXPECT_EQ(Errors(), "");
}

SceneObject& WorldTest::Record(std::string name, SceneObject* parent) {
    SceneObject& object = SceneObject::Make(std::move(name), parent);
    object.Add<Recorder>();
    return object;
}

void WorldTest::Frame(double seconds) { Program::Frame(seconds); }

void WorldTest::Play(double seconds) {
    // Half a frame less keeps rounding from adding one: Play(0.1) runs while played is below 5.5
    // frames, which makes 6.
    Comes([] { return false; }, seconds - frame / 2);
}

bool WorldTest::Comes(const std::function<bool()>& moment, double seconds) {
    // The moment is asked before each frame and once more at the end, so it may be asked again
    // after it has held. One that holds at once costs no frame.
    for (double played = 0; played < seconds && !moment(); played += frame) {
        if (takesItsTime) std::this_thread::sleep_for(std::chrono::duration<double>(frame));
        Frame(frame);
    }
    return moment();
}

void WorldTest::Settles() {
    int quiet = 0;
    // A request under way sets the count back to 0. It takes 11 quiet checks in a row, with 10
    // frames between them, for an answer to lead to another request.
    const auto isQuiet = [&] { return (quiet = Http::IsAsking() ? 0 : quiet + 1) > 10; };
    EXPECT_TRUE(Comes(isQuiet, 30)) << "somebody still waits for an answer";
}

std::string WorldTest::Errors() {
    const std::lock_guard lock(mutex_);
    return fmt::format("{}", fmt::join(std::exchange(errors_, {}), "\n"));
}

void WorldTest::Forgive(const testing::Matcher<std::string>& line, std::source_location place) {
    const std::lock_guard lock(mutex_);
    // Takes away every match at once; with none, the failure is reported at the caller's line.
    if (std::erase_if(errors_, [&](const std::string& error) { return line.Matches(error); }) == 0)
        ADD_FAILURE_AT(place.file_name(), int(place.line())) << "no such error: " << line;
}

std::vector<std::string> WorldTest::Lines() {
    const std::lock_guard lock(mutex_);
    return std::exchange(lines_, {});
}
