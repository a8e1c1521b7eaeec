#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <optional>
#include <thread>

#include "assets/ResourcesManager.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"
#include "engine/ui/Touch.h"
#include "framework/Manager.h"
#include "home/rooms/RoomManager.h"
#include "levels/LevelSources.h"
#include "scenes/SceneFsm.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/LevelOption.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"
#include "ui/popups/UIMsgBoxController.h"

namespace {

// Plays the game, most often without a picture: these steps first, then what is to be measured, as a step of
// its own. A player's folder is copied, and goes on from there.
void Play(const std::string& steps, const std::string& word, const Steps::Step& measure, bool draws = false,
          const std::vector<std::string>& more = {}, const std::filesystem::path& player = {}) {
    Steps::Register(word, [&](const std::string&) { return measure; });
    const auto folder = std::filesystem::temp_directory_path() / "game-benchmark";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    if (!player.empty()) std::filesystem::copy(player, folder, std::filesystem::copy_options::recursive);
    std::ofstream(folder / "steps") << steps << word;
    std::vector<std::string> options = {"--headless", "--content", "build/pack",    "--data",
                                        folder,       "--steps",   folder / "steps"};
    if (draws) options.insert(options.end(), {"--screenshot", folder / "last.png"});
    options.insert(options.end(), more.begin(), more.end());
    Program::Run(options, "benchmark", [] { Scenes::Load("Start"); });
    std::filesystem::remove_all(folder);
    // The game has ended for good, but other benchmarks follow.
    ManagerGate::Open();
    LevelOption::Ask({});
}

Routine CountFrames(benchmark::State* state) {
    for (auto _ : *state) co_await NextFrame();
}

void TitleFrameThatIsNotDrawn(benchmark::State& state) {
    Play("tap UI/AgreeButton\nwait 300\n", "frames", [&] { return CountFrames(&state); });
}
BENCHMARK(TitleFrameThatIsNotDrawn)->Iterations(10000)->Unit(benchmark::kMillisecond);

Routine OpenAndClose(benchmark::State* state) {
    for (auto _ : *state) {
        const auto start = std::chrono::steady_clock::now();
        UIMsgBoxController::Popup({.content = "Is it quick?", .txtOk = "Yes", .txtCancel = "No"});
        UIManager::Instance().CloseWindow(UINameConst::UIMsgBox, true);
        const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
        state->SetIterationTime(taken.count());
        co_await NextFrame();
    }
}

// What a tap costs at home that closes one message box and opens the next. With more than four milliseconds
// it would cost a frame.
void OpenAndCloseMessageBox(benchmark::State& state) {
    Play("tap UI/AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 300\n", "boxes",
         [&] { return OpenAndClose(&state); });
}
BENCHMARK(OpenAndCloseMessageBox)->UseManualTime()->Iterations(200)->Unit(benchmark::kMillisecond);

// The windows of a level.
constexpr const char* levelWindows[] = {
    UINameConst::UIGamePause,         UINameConst::UIExitTile,        UINameConst::UILoseChest,
    UINameConst::UIFREEPROPS,         UINameConst::UIParcel,          UINameConst::UIGameChestGoal,
    UINameConst::UIFastCrashTimeGoal, UINameConst::UIBubbleNew,       UINameConst::UIResurrect,
    UINameConst::UIBuyReviveItem,     UINameConst::UITimeUp,          UINameConst::UIRetry,
    UINameConst::UIGameSuccess,       UINameConst::UIGameNormalReward};

Routine OpenAndCloseWindow(benchmark::State* state, const char* path) {
    for (auto _ : *state) {
        const auto start = std::chrono::steady_clock::now();
        UIManager::Instance().OpenWindow(path);
        UIManager::Instance().CloseWindow(path, true);
        const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
        state->SetIterationTime(taken.count());
        co_await NextFrame();
    }
}

// What each of them costs over the largest board. With more than eight milliseconds it would be felt.
void OpenAndCloseInLevel(benchmark::State& state) {
    const char* path = levelWindows[state.range()];
    state.SetLabel(path);
    Play("wait 300\n", "window" + std::to_string(state.range()),
         [&] { return OpenAndCloseWindow(&state, path); }, false, {"--level", "10300"});
}
BENCHMARK(OpenAndCloseInLevel)
    ->DenseRange(0, std::size(levelWindows) - 1)
    ->UseManualTime()
    ->Iterations(30)
    ->Unit(benchmark::kMillisecond);

// What is under the player's feet when the curtain opens: the room's pictures are decoded, placed and drawn.
Routine EnterFurnishedRoom(benchmark::State* state) {
    auto& rooms = RoomManager::Instance();
    const int last = int(state->range());
    for (int room = 1; room <= last; ++room) {
        rooms.PrepareRoom(room, [] {});
        rooms.CurrentInRoom()->DebugFinish();  // Opens the next one.
    }
    for (auto _ : *state) {
        rooms.ExitRoom();
        for (const char* atlas : {"", "Icon"})
            ResourcesManager::Instance().UnloadSpriteAtlasImmediateVariant(
                atlas + std::to_string(rooms.GetRoomResID(last)));
        co_await NextFrame();
        const auto start = std::chrono::steady_clock::now();
        rooms.PrepareRoom(last, [] {});
        Renderer::Draw();
        Renderer::Picture();  // Without a display only reading waits until it is drawn.
        const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
        state->SetIterationTime(taken.count());
    }
}

void EnterRoom(benchmark::State& state) {
    Play(
        "tap UI/AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 300\n",
        "room" + std::to_string(state.range()), [&] { return EnterFurnishedRoom(&state); }, true);
}
BENCHMARK(EnterRoom)->DenseRange(1, 3)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

// ---- The waits between the screens ----

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Where a finger reaches something, as soon as it does.
using Place = std::function<std::optional<Vec2>()>;

Place Button(std::string path) {
    return [=]() -> std::optional<Vec2> {
        for (const Touch::Target& target : Touch::Targets())
            if (target.object->Path().ends_with("/" + path)) return target.at;
        return {};
    };
}

Place Tile(int id) {
    return [=] {
        return M3GameManager::Instance() ? M3GameManager::Instance()->PlaceToTouch(id) : std::nullopt;
    };
}

std::optional<Vec2> AnyTile() {
    if (M3GameManager::Instance())
        for (const M3Item* tile : M3GameManager::Instance()->Board().TopItems())
            if (const auto place = Tile(tile->id)()) return place;
    return {};
}

// The home, or what it has to show first.
std::optional<Vec2> AnythingAtHome() {
    if (SceneFsm::Instance().GetCurrSceneType() != SceneType::Home) return {};
    for (const Touch::Target& target : Touch::Targets())
        if (!target.object->Get<UIWindow>()) return target.at;
    return {};
}

// As soon as it can be tapped. The game ends when that doesn't come.
Routine Tap(Place place) {
    const double end = Clock::RealTime() + 20;
    do {
        co_await NextFrame();
        if (Clock::RealTime() > end) Steps::Fail("the next screen can't be tapped");
    } while (!place());
    Touch::Press(0, *place());
    co_await NextFrame();
    Touch::Release(0);
}

// Sees and answers all that comes before it can be tapped.
Routine GoOnTo(Place place, bool closes) {
    const double end = Clock::RealTime() + 120;
    for (bool isClosing = closes; !place(); isClosing = closes && !isClosing) {
        if (Clock::RealTime() > end) Steps::Fail("the way leads elsewhere");
        if (isClosing) {
            Program::PressBack();
        } else if (const auto targets = Touch::Targets(); !targets.empty()) {
            Touch::Press(0, targets.back().at);
            co_await NextFrame();
            Touch::Release(0);
        }
        co_await Seconds(1);
    }
}

// The next frame with its picture, and how long both took. The one after it comes when a display would ask
// for it: other threads have that time, too.
Routine SeeFrame(double* seconds) {
    const double start = Now();
    co_await EndOfFrame();
    Renderer::Draw();
    Renderer::Picture();
    co_await NextFrame();
    *seconds = Now() - start;
    std::this_thread::sleep_for(std::chrono::duration<double>(1.0 / 60 - *seconds));
}

// From the tap on one screen until the next can be tapped, and then its longest frame in two seconds.
Routine Change(benchmark::State* state, std::string way, Place from, Place to) {
    co_await Tap(from);
    double frame = 0, wait = 0, longest = 0;
    do {
        co_await SeeFrame(&frame);
        wait += std::max(frame, 1.0 / 60);
    } while (!to() && wait < 20);
    for (int i = 0; i < 120; ++i) {
        co_await SeeFrame(&frame);
        longest = std::max(longest, frame);
    }
    state->counters[way + ", s"] = wait;
    state->counters[way + ", longest frame, ms"] = 1000 * longest;
}

Routine GoThroughScreens(benchmark::State* state) {
    StorageManager::Instance().GetStorage<StorageMain>()->CommonData.PlayCG = true;  // No film on the way.
    for (auto _ : *state) {
        double first = 0;
        co_await SeeFrame(&first);  // The title has its pictures when it is tapped.
        co_await Change(state, "1 title to home", Button("ButtonGroup/PlayButton"), AnythingAtHome);
        co_await GoOnTo(Button("BtnNextGoToLevel"), true);
        RoomManager::Instance().CurrentInRoom()->DebugFinish();  // Else a new player's first win leads home.
        co_await Change(state, "2 play to board", Button("BtnNextGoToLevel"), AnyTile);
        LevelDataModel::Instance().GameVictory();
        co_await GoOnTo(Button("ButtonPlay"), false);
        co_await Change(state, "3 next to board", Button("ButtonPlay"), AnyTile);
        co_await Tap(Button("EditButton"));
        co_await Change(state, "4 board to home", Button("ButtonExit"), AnythingAtHome);
    }
}

// Nobody should wait for a screen for more than two seconds, for the next board for more than one, nor see it
// stutter: 33 milliseconds a frame. SAVE=FOLDER is the player who goes this way, such as those that BotTest
// keeps.
void WaitsBetweenScreens(benchmark::State& state) {
    const char* save = std::getenv("SAVE");
    Play(
        save ? "wait 300\n" : "tap UI/AgreeButton\nwins 60\nwait 300\n", "screens",
        [&] { return GoThroughScreens(&state); }, true, {}, save ? save : "");
}
BENCHMARK(WaitsBetweenScreens)->Iterations(1)->Unit(benchmark::kSecond);

// Somebody quick taps four tiles a second, and has another tail behind each three of them. Gives the time
// that all processors need for a frame, so that others who use them don't count.
Routine PlayWithTails(benchmark::State* state) {
    constexpr int tails = 4, framesATile = 15;
    const std::vector<int> taps = LevelSources::Read("content").Taps(10012);
    auto& inUse = StorageManager::Instance().GetStorage<StorageMain>()->InventoryData.CurTileTailEffect;
    std::array<std::clock_t, tails> taken{};
    std::array<int, tails> frames{};
    for (auto _ : *state)
        for (std::size_t i = 0; i < taps.size() / 12 * 12; ++i) {
            const int tail = int(i / 3) % tails;
            inUse = tail;
            M3GameManager::Instance()->RefreshTailEffect();
            co_await Tap(Tile(taps[i]));
            const std::clock_t start = std::clock();
            double seconds = 0;
            for (int frame = 0; frame < framesATile; ++frame) co_await SeeFrame(&seconds);
            taken[tail] += std::clock() - start;
            frames[tail] += framesATile;
        }
    for (int tail = 0; tail < tails; ++tail)
        state->counters["tail " + std::to_string(tail) + ", ms"] =
            1000.0 * double(taken[tail]) / CLOCKS_PER_SEC / frames[tail];
}

// None may cost more than a millisecond a frame above tail 0, which is none.
void LevelWithTails(benchmark::State& state) {
    Play("wins 14\nwait 320\n", "tails", [&] { return PlayWithTails(&state); }, true, {"--level", "10012"});
}
BENCHMARK(LevelWithTails)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
