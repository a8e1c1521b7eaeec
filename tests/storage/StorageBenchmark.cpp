#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "engine/data/Preferences.h"
#include "engine/objects/ObjectWorld.h"
#include "support/Saves.h"
#include "support/Year.h"

namespace {

using Clock = std::chrono::steady_clock;

double MillisecondsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

// A game with a year's progress, on the disk.
class Year {
public:
    Year() {
        ProvideKey();
        std::filesystem::remove_all(folder_);
        Start();
        PlayForAYear();
        StorageManager::Instance().SaveToLocal();
        Preferences::Flush();
    }
    ~Year() {
        End();
        std::filesystem::remove_all(folder_);
    }
    void Start() {
        Preferences::Open(folder_);
        StorageManager::Instance().Init();
    }
    void End() {
        ObjectWorld::Instance().Clear();
        Preferences::Close();
    }

private:
    const std::filesystem::path folder_ = std::filesystem::temp_directory_path() / "year";
};

// What a save costs the frame that it happens in, with a frame's time for the disk in between.
void SaveAYear(benchmark::State& state) {
    Year year;
    double longest = 0;
    for (auto _ : state) {
        const auto start = Clock::now();
        StorageManager::Instance().SaveToLocal();
        Preferences::EndFrame();
        longest = std::max(longest, MillisecondsSince(start));
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(SaveAYear)->Iterations(1000)->Unit(benchmark::kMillisecond);

// The rest of it, on the writing thread: cipher, letters and disk.
void CommitAYear(benchmark::State& state) {
    Year year;
    for (auto _ : state) {
        state.PauseTiming();
        StorageManager::Instance().SaveToLocal();
        state.ResumeTiming();
        Preferences::Flush();
    }
}
BENCHMARK(CommitAYear)->Iterations(100)->Unit(benchmark::kMillisecond)->UseRealTime();

// What the player waits for at the start.
void ReadAYear(benchmark::State& state) {
    Year year;
    for (auto _ : state) {
        state.PauseTiming();
        year.End();
        state.ResumeTiming();
        year.Start();
    }
}
BENCHMARK(ReadAYear)->Iterations(50)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
