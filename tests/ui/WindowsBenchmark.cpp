/*
 * Measures how long a message box takes to open and close while the real program runs without a
 * display. The benchmark registers a coroutine as the step "boxes", writes a list of steps that
 * leads to it, and runs the program until the steps are done.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <fstream>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIMsgBoxController.h"

namespace {

// Only the opening and closing are timed. Each round then waits for a frame, and that wait stays
// out of the result because the time is set by hand.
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
    Steps::Register("boxes", [&](const std::string&) { return [&] { return OpenAndClose(&state); }; });
    const auto folder = std::filesystem::temp_directory_path() / "windows-benchmark";
    std::filesystem::create_directories(folder);
    // The stream is a temporary, so the file is closed and complete before Program::Run reads it.
    std::ofstream(folder / "steps") << "tap UI/AgreeButton\ntap Canvas/Play\nwait 300\nboxes\n";
    Program::Run({"--headless", "--content", "build/pack", "--data", folder, "--steps", folder / "steps"},
                 "benchmark", [] { Scenes::Load("Start"); });
    std::filesystem::remove_all(folder);
}
BENCHMARK(OpenAndCloseMessageBox)->UseManualTime()->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace
