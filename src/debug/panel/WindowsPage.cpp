// All windows by their paths, whether or not anything leads to them now. A click opens one.

#include <imgui/imgui.h>

#include <algorithm>
#include <filesystem>
#include <string>
#include <vector>

#include "debug/Sources.h"
#include "debug/panel/DebugPanel.h"
#include "ui/UIManager.h"

namespace {

// Their templates are listed where they were written: whoever has this page has the sources, too.
std::vector<std::string> PathsBelow(const char* templates) {
    const std::filesystem::path folder = SourceFolder(templates);
    std::vector<std::string> paths;
    std::error_code missing;
    // With the error code, a folder that can't be opened gives an empty range instead of an
    // exception, so its group just shows no paths.
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder, missing)) {
        // The path counts from the folder and loses its extension: a file "Shop/Main.x" below it
        // becomes "Shop/Main", the form in which UIManager is asked for it.
        const std::string path = file.path().lexically_relative(folder).replace_extension();
        // The walk yields subfolders, too, and they are left out here.
        if (file.is_regular_file() && UIManager::HasClass(path)) paths.push_back(path);
    }
    // A directory is walked in no set order.
    std::ranges::sort(paths);
    return paths;
}

// Those of events open from their own folder.
struct Group {
    const char *name, *folder;
    UIWindow* (*open)(const std::string& path);
};
constexpr auto Open = [](const std::string& path) { return UIManager::Instance().OpenWindow(path); };
constexpr Group groups[] = {{"The game's", "content/templates/Prefabs/UI", Open},
                            {"There before anything is installed", "content/templates/Loading", Open},
                            {"Of events", "content/templates/Activity", [](const std::string& path) {
                                 return UIManager::Instance().OpenActivityWindow(path);
                             }}};

void Draw(const Group& group, const std::vector<std::string>& paths, const ImGuiTextFilter& filter) {
    if (!ImGui::CollapsingHeader(group.name, ImGuiTreeNodeFlags_DefaultOpen)) return;
    for (const std::string& path : paths) {
        if (!filter.PassFilter(path.c_str()) || !ImGui::Selectable(path.c_str())) continue;
        // The path and the function pointer are captured by value, so the action doesn't depend on
        // this loop or its references.
        DebugPanel::Do([open = group.open, path] {
            open(path);
            DebugPanel::Hide();
        });
    }
}

const DebugPage page{"Windows", [] {
                         // The folders are walked once, when the page is first drawn, and not in
                         // each frame. The order must stay that of groups, as both are read by the
                         // same index below.
                         static const std::vector all = {PathsBelow(groups[0].folder),
                                                         PathsBelow(groups[1].folder),
                                                         PathsBelow(groups[2].folder)};
                         // The page is drawn anew in each frame, so the filter must be static to
                         // keep what was typed.
                         static ImGuiTextFilter filter;
                         filter.Draw("##windows", -1);
                         for (std::size_t i = 0; i < all.size(); ++i) Draw(groups[i], all[i], filter);
                     }};

}  // namespace
