/*
 * Measures the longest frame while a hundred bundles come from a local server. NewBundles writes
 * the files, points the settings at the server and hands over a version that lists them. The
 * benchmark then plays frames at sixty a second until the download task has finished, and reports
 * the worst one next to the total time.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <random>
#include <thread>

#include "assets/DownloadTask.h"
#include "assets/VersionManager.h"
#include "assets/formats/AssetUtils.h"
#include "engine/data/FileWriter.h"
#include "engine/data/Preferences.h"
#include "engine/data/Settings.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Program.h"
#include "gameserver/ResourceServer.h"

namespace {

using Time = std::chrono::steady_clock;
// 2 << 20 is 2097152 bytes, so about 200 MiB arrive in all.
constexpr int count = 100, size = 2 << 20;
constexpr double frameLength = 1.0 / 60;

double Since(Time::time_point start) { return std::chrono::duration<double>(Time::now() - start).count(); }

// A player, and a server with many new bundles for him.
class NewBundles {
public:
    NewBundles() {
        // The fixed seed gives the same bytes in each run, which keeps the results comparable.
        std::mt19937 random(1);
        VersionInfo version{.Version = "v1"};
        for (int i = 0; i < count; ++i) {
            std::string bytes(size, ' ');
            std::ranges::generate(bytes, [&] { return char(random()); });
            const std::string key = std::to_string(i) + ".ab";
            files[key] = AssetUtils::CreateMD5(bytes);
            version.ResGroups["New"].AssetBundles[key] = {.AssetBundleName = key, .Md5 = files[key]};
            FileWriter::Replace(folder_ / "server/android/v1" / key, bytes);
        }
        FileWriter::Replace(folder_ / "settings",
                            R"({"Res_Server_URL_Release": ")" + server_.Address() + "\"}");
        Settings::SetFiles({folder_ / "settings"});
        Program::SetFolders(folder_ / "data", "build/pack");
        Preferences::Open(folder_ / "data");
        VersionManager::Instance().TakeRemoteVersionFile("", {200, version.Text()});
    }
    ~NewBundles() {
        // Objects and preferences are closed before their folder is deleted. The server is a
        // member and ends only after this body.
        ObjectWorld::Instance().Clear();
        Preferences::Close();
        std::filesystem::remove_all(folder_);
    }

    OrderedMap<std::string> files;

private:
    // The process number keeps two runs apart. This must stand before the server, which is built
    // from it.
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("downloads" + std::to_string(getpid()));
    ResourceServer server_{folder_ / "server"};
};

// What the player feels of new rooms: the longest of the frames in which they arrive. More than 16 ms would
// be one.
void BundlesArrive(benchmark::State& state) {
    NewBundles bundles;
    double longest = 0;
    for (auto _ : state) {
        bool isHere = false;
        DownloadTask task(bundles.files, [&](bool success) { isHere = success; });
        task.Start();
        while (!task.Finished()) {
            const auto begin = Time::now();
            Program::Frame(frameLength);
            // Taken before the sleep, so only the work of the frame counts.
            longest = std::max(longest, Since(begin));
            // A frame that took 20 ms leaves 16.7 - 20, a negative time, and the sleep returns at
            // once.
            std::this_thread::sleep_for(std::chrono::duration<double>(frameLength - Since(begin)));
        }
        if (!isHere) state.SkipWithError("not all of them came");
    }
    state.counters["longest_frame_ms"] = 1000 * longest;
}
// The bundles are made once, outside the loop, so a second pass would start with a folder that
// already has them. Real time is used because sleeping and waiting for the network cost no
// processor time.
BENCHMARK(BundlesArrive)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

}  // namespace
