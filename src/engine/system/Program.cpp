#include "engine/system/Program.h"

#include <SDL.h>
#include <dlfcn.h>
#include <fmt/format.h>
#include <malloc.h>
#include <signal.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <thread>

#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/data/Settings.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Http.h"
#include "engine/system/Machine.h"
#include "engine/system/Notices.h"
#include "engine/system/OneGame.h"
#include "engine/system/Sound.h"
#include "engine/system/Steps.h"
#include "engine/system/WindowEvents.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "engine/time/Routine.h"
#include "engine/time/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Touch.h"

namespace Program {

namespace {

// A run without a window computes frames of this length.
constexpr double headlessFrame = 1.0 / 60;
constexpr double longestAnswer = 10;
constexpr double longestFarewell = 2;

Options started;
bool isLive = false;
std::optional<int> exitCode;  // Set: the program ends after this frame.
std::int64_t lastFrame = 0;   // With --frames.
int targetFrameRate = 60;
int backPresses = 0, enterPresses = 0;
bool isPaused = false;
bool isAwaited = false;
std::vector<std::function<bool()>> farewells;
std::function<bool()> asksBeforeClose;
bool isFocused = true;
std::atomic<std::time_t> toldToEndAt = 0;  // By a signal.

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Since the program was loaded. The process itself can be older: ./play builds first and then becomes the
// game.
const double loadedAt = Now();
double SinceStart() { return Now() - loadedAt; }

// A signal ends the program in order, like closing its window. Whoever sends another one later has lost
// patience, and ends it at once; some tools send two in a row and mean one.
void EndOnSignals() {
    struct sigaction action {};
    action.sa_handler = [](int signal) {
        const std::time_t now = std::time(nullptr);
        if (!toldToEndAt) toldToEndAt = now;
        if (now > toldToEndAt + 1) _exit(128 + signal);
    };
    action.sa_flags = SA_RESTART;
    sigaction(SIGTERM, &action, nullptr);
    sigaction(SIGINT, &action, nullptr);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
}

// When the display goes away, as at a logout, X's library would end the program from within a frame, and what
// ends then finds half of the others gone. What the player has played is safe, and more isn't needed.
void EndWithDisplay() {
    using Handler = int (*)(void* display);
    void* library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
    void* set = library ? dlsym(library, "XSetIOErrorHandler") : nullptr;
    if (!set) return;
    reinterpret_cast<Handler (*)(Handler)>(set)([](void*) -> int {
        Preferences::Flush();
        _exit(1);
    });
}

bool IsLastFrame() {
    if (IsEnding()) return true;
    if (started.frames) return Clock::FrameCount() >= lastFrame;
    const bool mustStay = isAwaited && Clock::GameTime() < longestAnswer;
    return started.headless && !Steps::IsRunning() && !mustStay;
}

// What a run leaves to the machine, also when it ends with an error.
struct Ending {
    ~Ending() {
        farewells.clear();
        ObjectWorld::Instance().Clear();
        Http::Close();
        Notices::Close();
        Preferences::Close();
        OneGame::End();
        Sounds::Close();
        Renderer::Close();
        SDL_Quit();
    }
};

// False when another game has come to the front in place of this one.
bool OpenFolders(const std::string& game) {
    if (started.content.empty()) {
        char* base = SDL_GetBasePath();
        const std::filesystem::path folder = std::filesystem::path(base ? base : ".") / "..";
        SDL_free(base);
        // Not in the folder of the same name, where the player's own data may lie.
        const std::filesystem::path installed = folder / "share/games" / game;
        started.content = std::filesystem::is_directory(installed) ? installed : folder / "pack";
    }
    if (!std::filesystem::is_directory(started.content))
        throw std::runtime_error(fmt::format("{}: can't be read", started.content.string()));
    if (started.data.empty()) {
        // What isn't a whole path counts as not set, which SDL doesn't know.
        const char* home = std::getenv("XDG_DATA_HOME");
        if (home && *home != '/') unsetenv("XDG_DATA_HOME");
        char* folder = SDL_GetPrefPath(nullptr, game.c_str());
        started.data = folder ? folder : game;
        SDL_free(folder);
    }
    SetFolders(started.data, started.content);
    if (!OneGame::Begin(started.data, !started.headless, started.link)) return false;
    Preferences::Open(started.data);
    return true;
}

// Keeps the frames apart. The display's own rhythm leads where there is one near the target: the wait ends a
// little early, and Renderer::Show waits for the rest.
class Pace {
public:
    void Wait() {
        const double length = 1.0 / targetFrameRate;
        const double now = Now();
        next_ = std::clamp(next_ + length, now, now + 0.97 * length);
        std::this_thread::sleep_for(std::chrono::duration<double>(next_ - now));
    }

private:
    double next_ = 0;
};

// The frames of one run, and what its last line tells of them.
class Loop {
public:
    void Play() {
        double last = Now() - headlessFrame;
        Pace pace;
        while (true) {
            if (!started.headless) WindowEvents::Handle();
            OneGame::Update();
            while (isPaused && !exitCode && !toldToEndAt) {
                WindowEvents::Handle(100);
                OneGame::Update();
                Notices::Update();
            }
            const double begin = Now();
            Frame(started.headless ? headlessFrame : begin - last);
            last = begin;
            computed_ += Now() - begin;
            ++frames_;
            const bool isLast = IsLastFrame();
            ShowPicture(isLast);
            if (isLast) return;
            if (!started.headless) pace.Wait();
        }
    }

    void Report() const {
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        const std::string picture =
            firstPicture_ ? fmt::format("first picture after {:.2f} s", *firstPicture_) : "no picture";
        fmt::print("{} frames of {:.3f} ms, {}, ended after {:.2f} s, {} MB\n", frames_,
                   1000 * computed_ / double(frames_), picture, SinceStart(), usage.ru_maxrss / 1024);
        std::fflush(stdout);
    }

private:
    void ShowPicture(bool isLast) {
        if (!Renderer::IsOpen() || (started.headless && !isLast)) return;
        if (started.headless) {
            Renderer::Picture();  // Without a display only reading waits until it is drawn.
            firstPicture_ = SinceStart();
        }
        if (isLast && !started.screenshot.empty() && !Renderer::SavePicture(started.screenshot)) Quit(2);
        Renderer::Show();
        if (firstPicture_) return;
        firstPicture_ = SinceStart();
        if (!started.headless) Sounds::Open();  // A sound card takes its time, and the picture matters more.
    }

    long frames_ = 0;
    double computed_ = 0;
    std::optional<double> firstPicture_;
};

// Keys that answer a window count no sooner than a finger would.
void TellKeys() {
    for (int presses = std::exchange(backPresses, 0); presses > 0; --presses) {
        // The back key ends the typing before it means anything else.
        if (InputField* field = InputField::Current())
            field->Close();
        else if (Touch::HasLooked())
            BackPressed()();
    }
    for (int presses = std::exchange(enterPresses, 0); presses > 0; --presses)
        if (Touch::HasLooked()) Button::TapAnywhere();
}

void SayFarewell() {
    Renderer::HideWindow();
    Sounds::HoldAll(true);
    Clock::SetSpeed(0);
    const double end = Now() + longestFarewell;
    // Everybody is asked each time: what they have to tell goes out side by side.
    const auto isLeft = [](const auto& isTold) { return !isTold(); };
    while (std::ranges::count_if(farewells, isLeft) > 0 && Now() < end) {
        Frame(headlessFrame);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

int Play(const std::string& game, const std::function<void()>& begin) {
    const Ending ending;
    EndOnSignals();
    isLive = !started.headless;
    // Tests and benchmarks play one game after another, and each has ended and said farewell.
    exitCode.reset();
    Clock::SetSpeed(1);
    Sounds::HoldAll(false);
    lastFrame = Clock::FrameCount() + started.frames.value_or(0);
    if (!started.settings.empty()) Settings::SetFiles(started.settings);
    if (!OpenFolders(game)) return 0;
    if (!started.steps.empty()) Steps::Start(started.steps);
    if (isLive) Notices::Open(game);
    if (!isLive) Clock::SetWallTime(Clock::WallTime());

    using Renderer::Target;
    const bool draws = !started.headless || !started.screenshot.empty() || Steps::TakePictures();
    Renderer::Choose(!started.headless ? Target::Window
                     : draws           ? Target::Picture
                                       : Target::Nothing,
                     started.width, started.height);
    begin();
    // The first scene stands before the first frame, whose picture shows it.
    ObjectWorld::Instance().FreeDestroyed();
    if (draws) Renderer::Open(char(std::toupper(game.front())) + game.substr(1));
    if (isLive) EndWithDisplay();

    Loop loop;
    loop.Play();
    SayFarewell();
    ObjectWorld::Instance().Tell([](Component& component) { component.Quitting(); });
    Preferences::Flush();  // Whatever may go wrong from here on.
    loop.Report();
    return exitCode.value_or(0);
}

}  // namespace

int Run(const std::vector<std::string>& arguments, const std::string& game,
        const std::function<void()>& begin) {
    // Whatever is as large as a picture goes back to the system when it is freed. In the heaps it would leave
    // holes, and each level would need a little more. What a frame needs stays: the next one needs it again.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
    try {
        if (std::ranges::find(arguments, "--help") != arguments.end()) {
            fmt::print("{}\n\n{}\nA file of steps:\n\n{}", game, Options::Help(), Steps::Help());
            return 0;
        }
        started = Options::Parse(arguments);
        return Play(game, begin);
    } catch (const UsageError& error) {
        std::fprintf(stderr, "%s\n", error.what());
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        Machine::Tell(game, error.what());
    }
    return 2;
}

void Quit(int code) {
    if (!exitCode) exitCode = code;
}

bool IsEnding() { return exitCode || toldToEndAt; }

void Close() {
    if (!asksBeforeClose || !asksBeforeClose()) return Quit();
    Renderer::RaiseWindow();  // The window may have been closed from the task bar.
}

void AskBeforeClose(std::function<bool()> asks) { asksBeforeClose = std::move(asks); }

const Options& Started() { return started; }
bool IsLive() { return isLive; }

void SetFolders(const std::filesystem::path& data, const std::filesystem::path& content) {
    started.data = data;
    started.content = content;
    Resources::SetFolder(content);
}

void Frame(double seconds) {
    ObjectWorld& world = ObjectWorld::Instance();
    Clock::Advance(seconds);
    Sounds::BeginFrame();
    Preferences::BeginFrame(!isLive);
    Http::BeginFrame(!isLive);
    Notices::Update();
    Touch::Update();
    TellKeys();
    world.StartNew();
    world.FixedSteps();
    world.Frames();
    ResumeRoutines(Wait::Moment::Routines);
    Tween::UpdateAll();
    Animator::UpdateAll();
    world.LateFrames();
    Layout::UpdateAll();
    if (!started.headless || IsLastFrame()) Renderer::Draw();
    ResumeRoutines(Wait::Moment::EndOfFrame);
    world.FreeDestroyed();
    Preferences::EndFrame();
}

void Await(bool answer) { isAwaited = answer; }
void AddFarewell(std::function<bool()> isTold) { farewells.push_back(std::move(isTold)); }

int TargetFrameRate() { return targetFrameRate; }
void SetTargetFrameRate(int frames) { targetFrameRate = std::max(frames, 1); }

Signal<>& BackPressed() {
    static Signal<> signal;
    return signal;
}

Signal<std::string>& LinkOpened() {
    static Signal<std::string> signal;
    return signal;
}

void PressBack() { ++backPresses; }
void PressEnter() { ++enterPresses; }

void SetPaused(bool paused) {
    if (paused == std::exchange(isPaused, paused)) return;
    if (paused) Touch::CancelAll();
    Sounds::HoldAll(paused);
    ObjectWorld::Instance().Tell([&](Component& component) { component.PauseChanged(paused); });
    Preferences::Flush();  // A player who is away may never come back.
}

void SetFocused(bool focused) {
    if (focused == std::exchange(isFocused, focused)) return;
    ObjectWorld::Instance().Tell([&](Component& component) { component.FocusChanged(focused); });
}

void TellLowMemory() {
    Sounds::EmptyCache();
    ObjectWorld::Instance().Tell([](Component& component) { component.LowMemory(); });
}

}  // namespace Program
