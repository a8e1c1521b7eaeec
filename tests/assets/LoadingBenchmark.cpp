/*
 * Runs the program as a child process and takes its loading time from the figures that the child
 * prints, not from a clock of its own, which is why the benchmarks below are registered with
 * manual time. They differ in the data folder that a start finds: an empty one for a first start,
 * and for a second one the folder that an earlier start has filled.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace {

// A player's folder, and the game that starts on it: the program itself, at its own 60 frames a second,
// without a display. The time is that from the start of the process to the moment in which the title can be
// touched.
class Player {
public:
    Player() { fs::create_directories(folder_); }
    ~Player() { fs::remove_all(folder_); }

    // The steps must end with a newline, because the tap on the title is appended to them
    // directly.
    void Start(benchmark::State& state, const std::string& steps) const {
        std::ofstream(folder_ / "steps") << steps << "tap ButtonGroup/PlayButton\nquit\n";
        const fs::path program = fs::read_symlink("/proc/self/exe").parent_path() / "rovanti";
        const std::string command = fmt::format(
            "SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy '{}' --content build/pack --data '{}' --steps "
            "'{}'",
            program.string(), (folder_ / "data").string(), (folder_ / "steps").string());
        FILE* output = popen(command.c_str(), "r");
        double frame = 0, picture = 0, title = 0, memory = 0;
        // The number of frames is skipped by %*d and doesn't count as read, so a full match gives
        // 4.
        const int read =
            std::fscanf(output, "%*d frames of %lf ms, first picture after %lf s, ended after %lf s, %lf MB",
                        &frame, &picture, &title, &memory);
        // pclose waits for the child to end. Its exit status and the four figures are both needed,
        // as a game that stopped halfway may fail in either.
        if (pclose(output) != 0 || read != 4) return state.SkipWithError("the game didn't reach its title");
        state.SetIterationTime(title);
        state.counters["first_picture_s"] = picture;
        state.counters["memory_MB"] = memory;
        CountBundles(state);
    }

private:
    void CountBundles(benchmark::State& state) const {
        double count = 0, size = 0;
        for (const auto& entry : fs::recursive_directory_iterator(folder_ / "data/DownLoad")) {
            if (entry.path().extension() != ".ab") continue;
            ++count;
            size += double(entry.file_size());
        }
        state.counters["bundles"] = count;
        state.counters["bundles_MB"] = size / (1 << 20);
    }

    // The process id keeps two runs of the benchmark apart. Players in one process share the
    // folder, so one must be gone before the next is made.
    const fs::path folder_ = fs::temp_directory_path() / ("loading" + std::to_string(getpid()));
};

void FirstStart(benchmark::State& state) {
    // The temporary player dies at the end of this statement and takes the folder along, so the
    // next round starts from nothing.
    for (auto _ : state) Player().Start(state, "tap AgreeButton\n");
}
BENCHMARK(FirstStart)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

void SecondStart(benchmark::State& state) {
    const Player player;
    player.Start(state, "tap AgreeButton\n");
    for (auto _ : state) player.Start(state, "");
}
BENCHMARK(SecondStart)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
