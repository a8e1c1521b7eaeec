/*
 * Draws the inspector as a tree in the debug panel. Each frame it asks the roots for their rows
 * and goes down into those that are open, while path_ names the row being drawn. Changes don't
 * touch the drawn rows: they are handed to DebugPanel::Do with a copy of the path, and the row is
 * found again when they run. Between frames the page keeps the search texts, by path.
 */
#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

#include <algorithm>
#include <exception>
#include <map>
#include <span>

#include "debug/inspector/Inspector.h"
#include "debug/panel/DebugPanel.h"
#include "debug/panel/ImGuiView.h"

using namespace Inspector;

namespace {

// Draws the rows that are open, each frame anew, and remembers only their paths.
class Page {
public:
    void Draw() {
        for (const InspectorRoot* root : InspectorRoot::All()) {
            path_ = {root->name};
            ImGuiView::Guard(root->name, [&] { Draw(Look(*root)); });
        }
    }

private:
    static InspectorRow Look(const InspectorRoot& root) {
        try {
            return root.look();
        } catch (const std::exception&) {
            // A root that can't be read yet has no parts, so it is drawn as a leaf and tried again
            // in the next frame.
            return {.name = root.name, .value = "-"};
        }
    }

    // What is changed is looked up again by then: it may have gone.
    template <class Change>
    void Do(const Change& change) const {
        // Both are copied: drawing goes on and path_ will name another row by then. When the path
        // leads nowhere any more, nothing happens.
        DebugPanel::Do([path = path_, change] {
            if (const auto row = Find(path)) change(*row);
        });
    }

    void Draw(const InspectorRow& row) {
        // The labels below are the same in all rows, so the name has to tell their ImGui
        // identities apart.
        ImGui::PushID(path_.back().c_str());
        const int flags = ImGuiTreeNodeFlags_NoTreePushOnOpen | (row.parts ? 0 : ImGuiTreeNodeFlags_Leaf);
        // ImGui reports a leaf as open, hence the check for parts. The name is passed as an
        // argument, so a percent sign in it isn't read as a format.
        const bool isOpen = ImGui::TreeNodeEx("row", flags, "%s", Shorten(path_.back()).c_str()) && row.parts;
        ImGui::SameLine(float(options.labelWidth));
        DrawValue(row);
        if (isOpen) {
            ImGui::Indent(float(options.indentOffset));
            DrawParts(row);
            ImGui::Unindent(float(options.indentOffset));
        }
        ImGui::PopID();
    }

    void DrawValue(const InspectorRow& row) {
        std::string text = row.value;
        bool isOn = text == "true";
        // A negative width ends that far from the right edge, which leaves room for a small
        // button.
        ImGui::SetNextItemWidth(-2 * ImGui::GetFontSize());
        if (row.isSwitch && row.write) {
            if (ImGui::Checkbox("##value", &isOn)) Write(isOn ? "true" : "false");
        } else if (row.write) {
            // True after each edit and not just at Enter: typing 12 writes 1 first and then 12.
            if (ImGui::InputText("##value", &text, ImGuiInputTextFlags_AutoSelectAll)) Write(text);
        } else {
            ImGui::TextUnformatted(text.c_str());
        }
        if (row.add) DrawButton("+", &InspectorRow::add);
        if (row.remove) DrawButton("-", &InspectorRow::remove);
    }
    void Write(const std::string& text) const {
        Do([text](const InspectorRow& row) {
            if (row.write) row.write(text);
        });
    }
    void DrawButton(const char* sign, std::function<void()> InspectorRow::*action) const {
        ImGui::SameLine();
        if (!ImGui::SmallButton(sign)) return;
        Do([action](const InspectorRow& row) {
            // The row found by now may differ from the one drawn: an optional that was emptied in
            // the meantime has no remove.
            if (row.*action) (row.*action)();
        });
    }

    void DrawParts(const InspectorRow& row) {
        std::vector<InspectorRow> parts = row.Parts();
        // The size is that of the whole list, so it is taken before the search drops any rows.
        if (row.resize) DrawSize(int(parts.size()));
        std::string& search = searches_[path_];
        if (int(parts.size()) < options.showSearchAtSize)
            search.clear();
        else
            ImGui::InputTextWithHint("##search", "Search", &search);
        parts = Choose(std::move(parts), search);
        if (row.isList)
            DrawGroup(parts);
        else
            DrawAll(parts);
    }

    void DrawSize(int size) {
        if (!ImGui::InputInt("Size", &size)) return;
        Do([size](const InspectorRow& row) {
            if (row.resize) row.resize(size);
        });
    }

    void DrawAll(std::span<const InspectorRow> rows) {
        for (const InspectorRow& row : rows) {
            path_.push_back(row.name);
            // The path grows and shrinks outside the guarded call, so both steps stay paired
            // around the drawing.
            ImGuiView::Guard(row.name, [&] { Draw(row); });
            path_.pop_back();
        }
    }

    // Groups are divided again until one needs no further groups. With a size of 30, 1000 rows
    // show as 900 and 100, and the 900 open into 30 groups of 30. Groups don't enter path_,
    // because Find knows rows only.
    void DrawGroup(std::span<const InspectorRow> rows) {
        const std::size_t size = GroupSize(rows.size());
        if (size == rows.size()) return DrawAll(rows);
        for (std::size_t first = 0; first < rows.size(); first += size) {
            const auto group = rows.subspan(first, std::min(size, rows.size() - first));
            const std::string name = group.front().name + "~" + group.back().name;
            // The first and last names identify the group, while the label shows just the first.
            // Two groups whose shortened labels look alike stay apart this way.
            if (!ImGui::TreeNode(name.c_str(), "%s, ...", Shorten(group.front().name).c_str())) continue;
            DrawGroup(group);
            ImGui::TreePop();
        }
    }

    Path path_;
    std::map<Path, std::string> searches_;
};

const DebugPage page{"Inspector", [] {
                         // Made when it is first drawn and kept from then on, which is what lets
                         // the searches last from frame to frame.
                         static Page page;
                         page.Draw();
                     }};

}  // namespace
