// Where the coins went: what the player has won, bought and spent since the start, the last first, and why.

#include <fmt/format.h>
#include <imgui/imgui.h>

#include <ranges>

#include "debug/panel/DebugPanel.h"
#include "network/MirelBI.h"
#include "util/DateTime.h"

namespace {

const DebugPage page{
    "Purse", [] {
        for (const MirelBI::ItemChange& change : std::views::reverse(MirelBI::LastItemChanges())) {
            const std::string time = DateTime::FromMilliseconds(change.at).ToLocal().Text("HH:mm:ss");
            const std::string line = fmt::format("{} {} {:+} = {}, {} {}", time, change.item, change.change,
                                                 change.left, change.reason, change.data);
            ImGui::TextUnformatted(line.c_str());
        }
    }};

}  // namespace
