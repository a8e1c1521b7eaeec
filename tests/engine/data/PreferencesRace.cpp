// A program of its own, built with the thread sanitizer: it ends with an error when the frames of the game
// and the thread that writes the preferences get into each other's way.

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/data/Preferences.h"
#include "engine/system/Log.h"

int main() {
    Log::SetHandler([](LogLevel, const std::string&) {});
    const auto folder = std::filesystem::temp_directory_path() / ("race-" + std::to_string(getpid()));
    int answers = 0;
    for (int start = 0; start < 3; ++start) {
        Preferences::Open(folder);
        Preferences::KeepCopy();
        for (int frame = 0; frame < 300; ++frame) {
            Preferences::BeginFrame(frame % 50 == 0);
            Preferences::SetInt("frame", frame);
            Preferences::SetText("progress", std::string(std::size_t(frame * 10), 'a'),
                                 [](const std::string& text) { return text + text; });
            if (frame % 7 == 0) Preferences::AfterWritten([&] { ++answers; });
            if (frame % 30 == 0) Preferences::GetText("progress");
            if (frame % 100 == 0) Preferences::Flush();
            if (frame == 200) Preferences::DeleteAll();
            Preferences::EndFrame();
            if (frame % 3 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        if (start == 1) Preferences::FallBack("a trial");
    }
    Preferences::Close();
    std::filesystem::remove_all(folder);
    return answers > 0 ? 0 : 1;
}
