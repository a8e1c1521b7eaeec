/*
 * Keeps the newest log lines in a queue and draws them in the colour of their level. The handler
 * that Keep installs fills the queue from whichever thread logs and passes each line on to the
 * handler before it; Draw reads under the same lock.
 */
#include "debug/panel/LogLines.h"

#include <imgui/imgui.h>

#include <cstdio>
#include <deque>
#include <mutex>
#include <string>
#include <utility>

#include "engine/system/Log.h"
#include "util/DebugUtil.h"

namespace LogLines {

namespace {

constexpr std::size_t most = 200;

struct Line {
    LogLevel level;
    std::string text;
};

std::mutex mutex;  // Any thread may log.
std::deque<Line> lines;
bool hasNew = false;

void Add(LogLevel level, const std::string& text) {
    std::lock_guard lock(mutex);
    lines.push_back({level, text});
    // The 201st line pushes out the oldest.
    if (lines.size() > most) lines.pop_front();
    hasNew = true;
}

ImVec4 ColourOf(LogLevel level) {
    if (level == LogLevel::Error) return {1, 0.5f, 0.45f, 1};
    return level == LogLevel::Warning ? ImVec4(1, 0.85f, 0.4f, 1) : ImVec4(0.75f, 0.8f, 0.85f, 1);
}

}  // namespace

void Keep() {
    static Log::Handler before;
    static bool isKept = false;
    // A second call would take our own handler for the one before, and each line would then call
    // itself without end.
    if (std::exchange(isKept, true)) return;
    before = Log::SetHandler({});  // Other threads log, too: it must be known when the new one first runs.
    Log::SetHandler([](LogLevel level, const std::string& text) {
        if (DebugUtil::LogEnable || level == LogLevel::Error) Add(level, text);
        if (before)
            before(level, text);
        else if (level == LogLevel::Error)
            std::fprintf(stderr, "%s\n", text.c_str());
    });
}

void Draw() {
    std::lock_guard lock(mutex);
    for (const Line& line : lines) {
        ImGui::PushStyleColor(ImGuiCol_Text, ColourOf(line.level));
        ImGui::TextWrapped("%s", line.text.c_str());
        ImGui::PopStyleColor();
    }
    // Scrolls down only after a new line, so that older ones can be read in peace.
    if (std::exchange(hasNew, false)) ImGui::SetScrollHereY(1);
}

}  // namespace LogLines
