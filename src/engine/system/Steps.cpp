/*
 * Turns a text file into a list of steps and plays them as one routine that spans many frames.
 * Start passes the lines through a table of words, whose readers check the rest of a line at once
 * and hand back a function. Nothing is touched until Play calls these functions in file order,
 * waiting for each to finish. Fail marks the run as failed under the place that Play noted last,
 * and Play then leaves the remaining lines alone. Words must be registered before Start reads a
 * file that uses them.
 */
#include "engine/system/Steps.h"

#include <fmt/format.h>

#include <fstream>
#include <map>
#include <optional>
#include <sstream>
#include <vector>

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Touch.h"

namespace Steps {

namespace {

struct Line {
    std::string place;  // "steps.txt, line 3"
    Step step;
};

using Reader = std::function<Step(const std::string& rest)>;

RoutineHandle running;
std::string currentPlace;
bool hasFailed = false;
bool takesPictures = false;

Routine WaitFrames(int frames) {
    for (int i = 0; i < frames; ++i) co_await NextFrame();
}

// The finger goes down, up, and has been heard when the next step begins.
Routine Tap(Vec2 at) {
    Touch::Press(0, at);
    co_await NextFrame();
    Touch::Release(0);
    co_await NextFrame();
}

// The action is taken by value, so it lives in the routine and not in the step that made it.
Routine Do(std::function<void()> action) {
    action();
    co_await NextFrame();
}

Routine PressBack() {
    if (!Touch::HasLooked()) co_await Until(Touch::HasLooked);
    co_await Do(Program::PressBack);
}

// Files count from the picture's upper left corner, in pixels.
Vec2 OnScreen(Vec2 pixel) { return {pixel.x + 0.5f, Screen::Size().y - pixel.y - 0.5f}; }

// Where the first object whose path ends so, from this one down, can be touched.
std::optional<Vec2> PlaceToTouch(const SceneObject& object, const std::string& path) {
    // An inactive object hides everything below it from the search.
    if (!object.IsActive()) return {};
    // The slashes in front make whole names count: "Root/ButtonOk" finds "Menu/Root/ButtonOk" but
    // not "BigRoot/ButtonOk". A match that can't be touched doesn't end the search, which goes on
    // among its children and the objects after it.
    if (path.ends_with(object.name) && ("/" + object.Path()).ends_with("/" + path))
        if (const auto at = Touch::PlaceOn(object)) return at;
    for (std::size_t i = 0; i < object.ChildCount(); ++i)
        if (const auto at = PlaceToTouch(object.Child(i), path)) return at;
    return {};
}

std::optional<Vec2> PlaceToTouch(const std::string& path) {
    for (const SceneObject* object : SceneObject::OnStage())
        if (const auto at = PlaceToTouch(*object, path)) return at;
    return {};
}

Routine TapObject(std::string path) {
    std::optional<Vec2> at;
    // Each check stores its result in `at`, so the tap goes to the place found in that very frame.
    const auto isThere = [&] { return (at = PlaceToTouch(path)).has_value(); };
    co_await Await(isThere, fmt::format("\"{}\" can't be tapped", path));
    // Await returns after a failure too, and then `at` is empty.
    if (at) co_await Tap(*at);
}

Routine Type(std::string letters) {
    co_await Await([] { return InputField::Current() != nullptr; }, "nothing can be typed");
    if (!InputField::Current()) co_return;
    InputField::Current()->Write(letters);
    co_await NextFrame();
}

Routine TakePicture(std::filesystem::path file) {
    co_await EndOfFrame();
    Renderer::Draw();  // Nobody looks at most frames, so they are left out.
    if (!Renderer::SavePicture(file)) Fail("the picture can't be written");
}

// Exactly so many numbers, and nothing else.
std::optional<std::vector<float>> Numbers(const std::string& text, std::size_t count) {
    std::istringstream stream(text);
    std::vector<float> numbers;
    for (float number; stream >> number;) numbers.push_back(number);
    // The stream is at its end only if nothing stopped the reading earlier: "682 400 ok" gives two
    // numbers as well, but stops before the "o" and is refused.
    if (!stream.eof() || numbers.size() != count) return {};
    return numbers;
}

Vec2 Point(const std::string& rest) {
    const auto numbers = Numbers(rest, 2);
    if (!numbers) throw UsageError(fmt::format("\"{}\" is no point like 682 400", rest));
    return {(*numbers)[0], (*numbers)[1]};
}

void ExpectNothing(const std::string& rest) {
    if (!rest.empty()) throw UsageError(fmt::format("\"{}\" is too much", rest));
}

Step ReadWait(const std::string& rest) {
    const auto frames = Numbers(rest, 1);
    // The upper limit keeps the number within an int. Fractions are cut off: 2.9 waits for 2
    // frames, while 0.5 is refused.
    if (!frames || frames->front() < 1 || frames->front() > 1e9f)
        throw UsageError(fmt::format("\"{}\" is no number of frames", rest));
    return [count = int(frames->front())] { return WaitFrames(count); };
}

Step ReadTap(const std::string& rest) {
    if (rest.empty()) throw UsageError("a point or the path of an object is missing");
    // Two numbers are a point, and whatever else stands here is a path. OnScreen runs with the
    // step and not while reading, so it uses the screen's size at that time.
    if (Numbers(rest, 2)) return [at = Point(rest)] { return Tap(OnScreen(at)); };
    return [rest] { return TapObject(rest); };
}

Step ReadType(const std::string& rest) {
    if (rest.empty()) throw UsageError("the letters are missing");
    return [rest] { return Type(rest); };
}

// This is finger 0, the one that Tap uses too. It stays down over the following lines until a
// release.
Step ReadPress(const std::string& rest) {
    return [at = Point(rest)] { return Do([at] { Touch::Press(0, OnScreen(at)); }); };
}

Step ReadMove(const std::string& rest) {
    return [at = Point(rest)] { return Do([at] { Touch::Move(0, OnScreen(at)); }); };
}

Step ReadRelease(const std::string& rest) {
    ExpectNothing(rest);
    return [] { return Do([] { Touch::Release(0); }); };
}

Step ReadBack(const std::string& rest) {
    ExpectNothing(rest);
    return [] { return PressBack(); };
}

Step ReadQuit(const std::string& rest) {
    ExpectNothing(rest);
    return [] { return Do([] { Program::Quit(); }); };
}

Step ReadPicture(const std::string& rest) {
    if (rest.empty()) throw UsageError("the picture's file is missing");
    // Noted while reading, so TakePictures has its answer as soon as Start returns, before a step
    // has run.
    takesPictures = true;
    return [rest] { return TakePicture(rest); };
}

struct Word {
    Reader read;
    std::string example, help;
};

// Built at the first call, so Register works however early it is called. The map's order is also
// the order of the lines in Help.
std::map<std::string, Word>& Words() {
    static std::map<std::string, Word> words = {
        {"wait", {ReadWait, "wait 30", "waits for so many frames"}},
        {"tap",
         {ReadTap, "tap Root/ButtonOk", "taps an object whose path ends so, as soon as it can be hit"}},
        {"type", {ReadType, "type Zoë", "words for the field that is open"}},
        {"press",
         {ReadPress, "press 682 400", "a finger, in pixels from the upper left corner; so does tap"}},
        {"move", {ReadMove, "move 700 400", "moves it"}},
        {"release", {ReadRelease, "release", "lifts it"}},
        {"picture", {ReadPicture, "picture FILE", "saves what can be seen at that moment"}},
        {"back", {ReadBack, "back", "the back key, as soon as it counts"}},
        {"quit", {ReadQuit, "quit", "the end"}}};
    return words;
}

Step ReadLine(const std::string& line) {
    // "tap Root/ButtonOk" is split at 3 into "tap" and "Root/ButtonOk". Without a space the whole
    // line is the word and the rest is empty. A line that begins with a space has an empty word
    // and is refused.
    const auto end = line.find(' ');
    const std::string word = line.substr(0, end);
    const auto reader = Words().find(word);
    if (reader == Words().end()) throw UsageError(fmt::format("unknown step \"{}\"", word));
    return reader->second.read(end == line.npos ? "" : line.substr(end + 1));
}

std::vector<Line> ReadFile(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream || std::filesystem::is_directory(file))
        throw UsageError(fmt::format("{}: can't be read", file.string()));
    std::vector<Line> lines;
    int number = 0;
    for (std::string line; std::getline(stream, line);) {
        // Skipped lines count as well, so the number is the one an editor shows.
        const std::string place = fmt::format("{}, line {}", file.string(), ++number);
        // Also takes off the \r of Windows line ends. In a blank line nothing is found, and npos +
        // 1 is 0, so all of it is erased.
        line.erase(line.find_last_not_of(" \t\r") + 1);
        if (line.empty() || line.starts_with('#')) continue;
        try {
            lines.push_back({place, ReadLine(line)});
        } catch (const UsageError& error) {
            throw UsageError(fmt::format("{}: {}", place, error.what()));
        }
    }
    return lines;
}

Routine Play(std::vector<Line> lines) {
    co_await NextFrame();
    for (const Line& line : lines) {
        // Has to be set before the step runs, since Fail takes the place from here.
        currentPlace = line.place;
        co_await line.step();
        // A failed step returns like any other, so only this check keeps the next line from
        // running.
        if (hasFailed) co_return;
    }
}

}  // namespace

void Register(const std::string& example, Reader read, std::string help) {
    const std::string word = example.substr(0, example.find(' '));
    // With a word that is taken, emplace would quietly keep the first reader.
    if (!Words().emplace(word, Word{std::move(read), example, std::move(help)}).second)
        throw std::logic_error(fmt::format("the step \"{}\" is registered twice", word));
}

std::string Help() {
    std::string text;
    for (const auto& [word, step] : Words()) text += fmt::format("  {:<20}{}\n", step.example, step.help);
    return text;
}

void Start(const std::filesystem::path& file) {
    static RoutineList routines;
    routines.StopAll();
    // Must come before ReadFile, which sets takesPictures again when it meets a picture line.
    hasFailed = takesPictures = false;
    running = routines.Start(Play(ReadFile(file)));
}

Routine Await(std::function<bool()> isThere, std::string fault) {
    constexpr double patience = 10;
    const double end = Clock::RealTime() + patience;
    // The condition is asked before the clock: if it holds already, no frame passes, and if it
    // comes true in the last moment, it still counts. After Fail the caller goes on, so it must
    // look again at what it waited for.
    while (!isThere()) {
        if (Clock::RealTime() >= end) co_return Fail(fault);
        co_await NextFrame();
    }
}

bool IsRunning() { return running.IsRunning(); }
bool TakePictures() { return takesPictures; }

void Fail(const std::string& line) {
    hasFailed = true;
    Log::Error(fmt::format("{}: {}", currentPlace, line));
    Program::Quit(1);
}

}  // namespace Steps
