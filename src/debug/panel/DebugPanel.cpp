/*
 * Draws the tabbed debug panel with its options, pages and log, and runs what the widgets ask for
 * outside the drawing. Drawing code queues closures through DebugPanel::Do, and Panel::Frame
 * empties that queue. Pages enter their list from their constructors, during static
 * initialisation; `--debug` is registered then too, and its handler starts a routine that waits
 * for the root canvas and makes the Panel below it. The ImGui view comes with the first opening
 * and is afterwards only switched on and off.
 */
#include "debug/panel/DebugPanel.h"

#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

#include <utility>

#include "debug/options/DebugOptions.h"
#include "debug/panel/ImGuiView.h"
#include "debug/panel/LogLines.h"
#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "engine/system/WindowEvents.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "ui/UIRoot.h"

namespace {

// Created at first use, because pages in other source files register during static initialisation,
// whose order between files isn't fixed.
std::vector<const DebugPage*>& Pages() {
    static std::vector<const DebugPage*> pages;
    return pages;
}

// There is no lock, so Do belongs on the thread that runs Panel::Frame.
std::vector<std::function<void()>> actions;  // Actions wait for the panel to be drawn.

// ---- The options ----

std::string Title(const DebugOption& option) {
    // A label "A" with the name "B" gives "A B"; where both are equal it stands once. ImGui also
    // takes the title as the widget's ID, so two equal titles in one window would clash.
    return std::string(option.label) + (option.label == option.name ? "" : " " + std::string(option.name));
}

void Use(const DebugOption& option, const std::string& value = {}) {
    // The option is captured by reference and has to live until the action runs; the value is
    // copied. If Use throws, Hide is skipped and the panel stays open beside the message.
    DebugPanel::Do([&option, value] {
        option.Use(value);
        if (option.traits & DebugOption::Hides) DebugPanel::Hide();
    });
}

void Draw(const DebugOption& option, const DebugOption::Action&) {
    if (ImGui::Button(Title(option).c_str(), {-1, 0})) Use(option);
}

void Draw(const DebugOption& option, const DebugOption::Toggle& value) {
    // The checkbox flips only this copy. The option itself changes when the action runs, and the
    // next drawing reads it again.
    bool isOn = value.get();
    if (ImGui::Checkbox(Title(option).c_str(), &isOn)) Use(option, isOn ? "true" : "false");
}

// What is typed counts as soon as somebody does something else, such as a click on a button. By then another
// field may have taken ImGui's text.
void DrawText(const DebugOption& option, std::string text, float width, bool canWrite) {
    ImGui::SetNextItemWidth(width);
    const int flags = canWrite ? ImGuiInputTextFlags_AutoSelectAll : ImGuiInputTextFlags_ReadOnly;
    // `text` is filled from the option at each drawing, so when the field is left it may hold the
    // old value again; the last edit survives here. One string serves all fields, as ImGui edits
    // one at a time.
    static std::string typed;
    if (ImGui::InputText(Title(option).c_str(), &text, flags)) typed = text;
    if (ImGui::IsItemDeactivatedAfterEdit()) Use(option, typed);
}

void Draw(const DebugOption& option, const DebugOption::Number& value) {
    DrawText(option, std::to_string(value.get()), ImGui::GetFontSize() * 5, bool(value.set));
}

void Draw(const DebugOption& option, const DebugOption::Text& value) {
    DrawText(option, value.get(), ImGui::GetFontSize() * 10, bool(value.set));
}

void Draw(const DebugOption& option, const DebugOption::Choice& value) {
    ImGui::SetNextItemWidth(ImGui::GetFontSize() * 10);
    // A closed list returns false, and EndCombo may then not be called.
    if (!ImGui::BeginCombo(Title(option).c_str(), value.get().c_str())) return;
    for (const std::string_view name : value.names)
        if (ImGui::Selectable(std::string(name).c_str(), name == value.get())) Use(option, std::string(name));
    ImGui::EndCombo();
}

void DrawOptions() {
    static ImGuiTextFilter filter;
    filter.Draw("##filter", -1);
    for (const DebugOptions* group : DebugOptions::All()) {
        // Options are filtered before the header is drawn, so that a group without a hit leaves no
        // empty header.
        std::vector<const DebugOption*> shown;
        for (const DebugOption& option : group->options)
            if (filter.PassFilter(Title(option).c_str())) shown.push_back(&option);
        if (shown.empty()) continue;
        // While somebody filters, the headers are forced open, or the hits would stay hidden in
        // closed groups.
        if (filter.IsActive()) ImGui::SetNextItemOpen(true);
        if (!ImGui::CollapsingHeader(std::string(group->group).c_str())) continue;
        for (const DebugOption* option : shown) {
            // Each option has a guard of its own: if a getter throws, that row is cut short and
            // the next is drawn. The EndDisabled that is then skipped is made up for by the guard.
            ImGuiView::Guard(std::string(option->name), [option] {
                ImGui::BeginDisabled(!option->IsUsable());
                std::visit([&](const auto& kind) { Draw(*option, kind); }, option->what);
                ImGui::EndDisabled();
            });
        }
    }
}

// ---- The panel ----

float Width() { return ImGui::GetIO().Fonts->Fonts[0]->FontSize * 26; }

// The rest of the height is for the log.
float LogHeight() { return ImGui::GetFontSize() * 9; }

void DrawPage(const std::string& name, const std::function<void()>& draw) {
    if (!ImGui::BeginTabItem(name.c_str())) return;
    // A negative height means all the room but that much, which leaves the strip for the log
    // below. The guard stands inside the begin and end calls, so these stay paired even if the
    // page throws.
    ImGui::BeginChild(name.c_str(), {0, -LogHeight()});
    ImGuiView::Guard(name, draw);
    ImGui::EndChild();
    ImGui::EndTabItem();
}

void DrawPanel() {
    // Position and size are set at every drawing, so the panel follows a change of the window's
    // height.
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize({Width(), Screen::Size().y});
    ImGui::SetNextWindowBgAlpha(1);
    ImGui::Begin("Panel", nullptr, ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove);
    if (ImGui::BeginTabBar("Pages")) {
        DrawPage("Options", DrawOptions);
        for (const DebugPage* page : Pages()) DrawPage(page->name, page->draw);
        ImGui::EndTabBar();
    }
    // The bar takes its room from the beginning, or long lines would break anew below the newest.
    ImGui::BeginChild("Log", {}, true, ImGuiWindowFlags_AlwaysVerticalScrollbar);
    LogLines::Draw();
    ImGui::EndChild();
    ImGui::End();
}

// The Chinese letters that stand in it.
std::string Letters() {
    // The font gets its Chinese glyphs from this text alone: such a letter written by a page has
    // none unless it also occurs in a group's title or a label.
    std::string letters;
    for (const DebugOptions* group : DebugOptions::All()) {
        letters += group->group;
        for (const DebugOption& option : group->options) letters += option.label;
    }
    return letters;
}

class Panel : public Component {
public:
    void Created() override {
        Owner().layer = Owner().Parent()->layer;
        auto& canvas = Owner().Add<Canvas>();
        canvas.ownOrder = true;
        canvas.order = 2000;  // Above all windows.
        Stretch(Owner());
        MakeHandle();
        WindowEvents::HelpPressed().Add(Bound(this, &Panel::Toggle));
    }

    void Frame() override {
        // The queue is emptied before the first action runs. An action that calls Do itself thus
        // adds to a fresh vector, for the next frame, and doesn't disturb this loop. One that
        // throws doesn't keep the others from running.
        for (const auto& action : std::exchange(actions, {})) {
            try {
                action();
            } catch (const UsageError& error) {
                Log::Warning(error.what());
            } catch (...) {
                LogCaught("the panel");
            }
        }
    }

    // The panel's letters take a tenth of a second, so they wait for somebody who wants to read them.
    void SetOpen(bool isOpen) {
        if (isOpen && !view_) view_ = &ImGuiView::Make(Owner(), Letters(), DrawPanel);
        // Closing what was never opened has nothing to do: the handle is still at the edge.
        if (!view_) return;
        view_->Owner().SetActive(isOpen);
        // The handle moves to the panel's right side. Width() is in pixels, the handle's position
        // in local units; the difference of two converted points gives the distance wherever the
        // local origin lies.
        const float right =
            isOpen ? ScreenToLocal(Owner(), {Width(), 0}).x - ScreenToLocal(Owner(), {}).x : 0;
        handle_->SetAnchored({right, 0});
    }
    void Toggle() { SetOpen(!view_ || !view_->Owner().IsActive()); }

private:
    static void Stretch(SceneObject& object) {
        auto& rectangle = object.GetOrAdd<UIRect>();
        rectangle.SetAnchors({0, 0}, {1, 1});
        rectangle.SetSizeDelta({});
    }

    void MakeHandle() {
        SceneObject& object = SceneObject::Make("Handle", &Owner());
        object.layer = Owner().layer;
        handle_ = &object.Add<UIRect>();
        // Anchor and pivot are both at the middle of the left side, so an anchored x of 0 puts the
        // handle flush with the edge.
        handle_->SetAnchors({0, 0.5f}, {0, 0.5f});
        handle_->SetPivot({0, 0.5f});
        handle_->SetSizeDelta({12, 90});
        object.Add<Image>().colour = Colour::Hex(0x2A4A7A).WithAlpha(0.7f);
        object.Add<Button>().tapped.Add(Bound(this, &Panel::Toggle));
    }

    Ref<ImGuiView> view_;
    Ref<UIRect> handle_;
};

Ref<Panel> panel;

Routine OpenWithTheGame() {
    co_await Until([] { return UIRoot::HasInstance() && UIRoot::Instance().mRootCanvas; });
    panel = &SceneObject::Make("DebugPanel", &UIRoot::Instance().mRootCanvas->Owner()).Add<Panel>();
}

// The constant exists for its initialiser, which registers the option before main begins.
const bool isOption = [] {
    Options::Register("--debug",
                      "a handle at the left edge, or F1, opens the panel of those who work on the game", [] {
                          LogLines::Keep();
                          // Static, so that the routine outlives this handler. An earlier wait is
                          // stopped first, or two of them could each make a panel.
                          static RoutineList routines;
                          routines.StopAll();
                          routines.Start(OpenWithTheGame());
                      });
    return true;
}();

}  // namespace

DebugPage::DebugPage(std::string name, std::function<void()> draw)
    : name(std::move(name)), draw(std::move(draw)) {
    // The list keeps the address and nothing takes it out again, so a page must live as long as
    // the program, as a namespace-level constant does.
    Pages().push_back(this);
}

void DebugPanel::Hide() {
    if (panel) panel->SetOpen(false);
}

void DebugPanel::Do(std::function<void()> action) { actions.push_back(std::move(action)); }
