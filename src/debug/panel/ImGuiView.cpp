/*
 * Runs ImGui as one graphic of the scene. Frame hands over size, time and input, has `draw_` build
 * the windows under a guard, and renders; Paint later turns the finished draw lists into triangles
 * in local units. ImGuiInput stands between the game's touches and keys and ImGuiIO: Tell must
 * come before NewFrame, and Follow after the windows are built, when ImGui knows whether it wants
 * text. ImGui counts y downwards and the screen upwards, so points are flipped on the way in and
 * out.
 */
#include "debug/panel/ImGuiView.h"

#include <fontconfig/fontconfig.h>
#include <imgui/imgui.h>
#include <imgui/imgui_internal.h>

#include <algorithm>
#include <deque>
#include <optional>
#include <stdexcept>
#include <utility>
#include <variant>

#include "engine/draw/Camera.h"
#include "engine/draw/ClippedPainter.h"
#include "engine/draw/Texture.h"
#include "engine/system/WindowEvents.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UIRect.h"

namespace {

// Brings ImGui what happens to its object. It is a field that is open whenever ImGui has one of its own open.
class ImGuiInput : public InputField {
public:
    // Taps reach ImGui through Tell, and Follow alone decides when this field opens.
    void PointerTapped(const PointerEvent&) override {}
    bool WantsDrag() const override { return true; }
    void Wheeled(const PointerEvent& event) override {
        // Added up, since several turns of the wheel may arrive before the next frame.
        ImGui::GetIO().MouseWheel += event.movedBy.y;
        wheeledAt_ = event.at;
    }

    // Keys and letters share one queue, which keeps the order in which they were typed.
    void Press(Key key) override { typed_.push_back(key); }
    void Write(const std::string& letters) override { typed_.push_back(letters); }

    // Tells ImGui of the finger, also of one beside its windows, and of what is typed next.
    void Tell(ImGuiIO& io) {
        const auto& fingers = Touch::Fingers();
        // ImGui's sign for a mouse that is nowhere: without a finger nothing is hovered.
        io.MousePos = {-FLT_MAX, -FLT_MAX};
        io.MouseDown[0] = false;
        // The wheel rolls what lies below the mouse, also while that isn't pressed.
        if (const auto at = std::exchange(wheeledAt_, {})) io.MousePos = Place(*at);
        if (!fingers.empty()) {
            // Only the first finger counts, and it overrides the place of the wheel. In the frame
            // in which it is lifted it still gives its position, so that ImGui sees the release
            // where it happened.
            const Finger& finger = fingers.front();
            io.MousePos = Place(finger.at);
            io.MouseDown[0] = finger.phase != Finger::Phase::Up && finger.phase != Finger::Phase::Cancelled;
        }

        // A key is down for one frame and up for the next, so that the same one can follow. What is typed
        // behind it waits for it: within a frame ImGui would mix them up.
        const bool wasDown = std::ranges::find(io.KeysDown, true) != std::end(io.KeysDown);
        std::ranges::fill(io.KeysDown, false);
        // At most one entry is taken per frame. "a", Left, Left, "b" takes six: "a" is written,
        // Left goes down, up, down, up, and "b" is written.
        if (wasDown || typed_.empty()) return;
        if (const auto* letters = std::get_if<std::string>(&typed_.front()))
            io.AddInputCharactersUTF8(letters->c_str());
        else
            io.KeysDown[int(std::get<Key>(typed_.front()))] = true;
        typed_.pop_front();
    }

    void Follow(const ImGuiIO& io) {
        const bool isOpen = Current() == this;
        // Nothing to do while both agree. Otherwise the field follows ImGui: it closes if ImGui
        // has no text field left, and opens if ImGui has just got one.
        if (io.WantTextInput == isOpen) return;
        if (isOpen) return Close();
        WindowEvents::BeginTyping(Screen::Size() / 2);
        Open();
    }

private:
    // In a window 768 high, a screen y of 700 becomes 68.
    static ImVec2 Place(Vec2 screen) { return {screen.x, Screen::Size().y - screen.y}; }

    std::deque<std::variant<Key, std::string>> typed_;
    std::optional<Vec2> wheeledAt_;
};

// KeyMap says which place in KeysDown stands for each of ImGui's keys. Tell sets the same places
// by the value of Key, so a key missing here wouldn't move or delete anything.
void NameKeys(ImGuiIO& io) {
    using Key = InputField::Key;
    constexpr std::pair<ImGuiKey_, Key> keys[] = {
        {ImGuiKey_LeftArrow, Key::Left},      {ImGuiKey_RightArrow, Key::Right},
        {ImGuiKey_UpArrow, Key::Up},          {ImGuiKey_DownArrow, Key::Down},
        {ImGuiKey_Home, Key::Home},           {ImGuiKey_End, Key::End},
        {ImGuiKey_Backspace, Key::Backspace}, {ImGuiKey_Delete, Key::Delete},
        {ImGuiKey_Enter, Key::Enter}};
    for (const auto& [name, key] : keys) io.KeyMap[name] = int(key);
}

// The file of the letters that the game uses for Chinese, and which of the fonts in it.
std::pair<std::string, int> FindFont() {
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>("Noto Sans CJK SC"));
    // Fontconfig wants both substitutions before a match. It then returns the nearest font it has,
    // which needn't be the one named.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcPatternDestroy(wanted);
    if (!found) throw std::runtime_error("the panel has no letters");
    FcChar8* file = nullptr;
    int index = 0;
    FcPatternGetString(found, FC_FILE, 0, &file);
    FcPatternGetInteger(found, FC_INDEX, 0, &index);
    // The upper 16 bits of the index can name an instance of a variable font, and ImGui wants only
    // the face: 0x10002 gives 2. The path is copied here because `file` belongs to the pattern
    // destroyed next.
    std::pair font{std::string(reinterpret_cast<const char*>(file)), index & 0xFFFF};
    FcPatternDestroy(found);
    return font;
}

// What has been begun in ImGui and isn't ended yet. Over anything that stays so it ends the program.
class Begun {
public:
    Begun() { sizes_.SetToCurrentState(); }

    // Ends whatever has been begun since.
    void EndTheRest() const {
        imgui_.CurrentTabBar = nullptr;  // ImGui would end it in each of the windows.
        // Works from the inside outwards until the window and the table of the snapshot are
        // current again. The smaller stacks come after that, as they are compared with the sizes
        // they had in that window.
        while (imgui_.CurrentWindow != window_ || imgui_.CurrentTable != table_) {
            const ImGuiTable* table = imgui_.CurrentTable;
            // A table is ended once its own inner window is current; before that, a child window
            // begun in one of its cells has to go.
            if (table != table_ && table->InnerWindow == imgui_.CurrentWindow)
                End(*table);
            else
                EndWindow();
        }
        imgui_.CurrentTabBar = tabs_;
        imgui_.CurrentTabBarStack.shrink(tabBars_);
        while (window_->DC.TreeDepth > trees_) ImGui::TreePop();
        while (imgui_.GroupStack.Size > sizes_.SizeOfGroupStack) ImGui::EndGroup();
        while (window_->IDStack.Size > sizes_.SizeOfIDStack) ImGui::PopID();
        while (imgui_.DisabledStackSize > sizes_.SizeOfDisabledStack) ImGui::EndDisabled();
        while (imgui_.ItemFlagsStack.Size > sizes_.SizeOfItemFlagsStack) ImGui::PopItemFlag();
        while (imgui_.FontStack.Size > sizes_.SizeOfFontStack) ImGui::PopFont();
        ImGui::PopStyleColor(imgui_.ColorStack.Size - sizes_.SizeOfColorStack);
        ImGui::PopStyleVar(imgui_.StyleVarStack.Size - sizes_.SizeOfStyleVarStack);
        // Unindent takes 0 for its default step, so it may only be called for a real difference.
        if (const float further = window_->DC.Indent.x - indent_; further != 0) ImGui::Unindent(further);
    }

private:
    // EndTable expects the table's own ID on top of the stack, so IDs pushed within a cell go
    // first.
    static void End(const ImGuiTable& table) {
        while (table.InnerWindow->IDStack.back() != table.ID + table.InstanceCurrent) ImGui::PopID();
        ImGui::EndTable();
    }
    void EndWindow() const {
        // Clears what is still open inside this window, or ending it would trip ImGui's checks.
        ImGui::ErrorCheckEndWindowRecover(nullptr);
        if (imgui_.CurrentWindow->Flags & ImGuiWindowFlags_ChildWindow)
            ImGui::EndChild();
        else
            ImGui::End();
    }

    // Must stay the first member: those below read from it, and members are initialised in the
    // order of their declaration.
    ImGuiContext& imgui_ = *ImGui::GetCurrentContext();
    ImGuiWindow* const window_ = imgui_.CurrentWindow;
    ImGuiTabBar* const tabs_ = imgui_.CurrentTabBar;
    const int tabBars_ = imgui_.CurrentTabBarStack.Size;
    ImGuiTable* const table_ = imgui_.CurrentTable;
    const int trees_ = window_->DC.TreeDepth;
    const float indent_ = window_->DC.Indent.x;
    ImGuiStackSizes sizes_;
};

}  // namespace

ImGuiView& ImGuiView::Make(SceneObject& canvas, const std::string& letters, std::function<void()> draw) {
    SceneObject& object = SceneObject::Make("ImGui", &canvas);
    object.layer = canvas.layer;
    auto& rectangle = object.Add<UIRect>();
    rectangle.SetAnchors({0, 0}, {1, 1});
    rectangle.SetSizeDelta({});
    auto& view = object.Add<ImGuiView>();
    view.draw_ = std::move(draw);
    // ImGui makes a new context current if there is none yet. The calls here and in Frame go to
    // the current one, so they count on this being the only context.
    view.context_ = ImGui::CreateContext();
    ImGui::GetIO().IniFilename = nullptr;  // Or it leaves a file wherever the program was started.
    NameKeys(ImGui::GetIO());
    view.LoadLetters(letters);
    object.Add<ImGuiInput>();
    return view;
}

void ImGuiView::Guard(const std::string& name, const std::function<void()>& draw) {
    // Taken before `draw` begins anything. Guards nest, from the whole panel to a page to an
    // option: the innermost one catches, and the outer ones go on as if nothing had happened.
    const Begun before;
    try {
        draw();
    } catch (...) {
        LogCaught(name.c_str());
        before.EndTheRest();
    }
}

void ImGuiView::LoadLetters(const std::string& letters) {
    ImFontAtlas& fonts = *ImGui::GetIO().Fonts;
    ImFontGlyphRangesBuilder builder;
    // These ranges include the Latin letters as well as the Cyrillic ones.
    builder.AddRanges(fonts.GetGlyphRangesCyrillic());
    builder.AddText(letters.c_str());
    // ImGui keeps only a pointer to the ranges until the atlas is built, which GetTexDataAsRGBA32
    // does below, so they must live until then.
    ImVector<ImWchar> ranges;
    builder.BuildRanges(&ranges);

    const auto [file, index] = FindFont();
    ImFontConfig config;
    config.FontNo = index;
    // A height of 1536 gives 2 and letters of 34 pixels; at 768 or less it stays at 1 and 17.
    const float scale = std::max(Screen::Size().y / 768, 1.0f);
    fonts.AddFontFromFileTTF(file.c_str(), std::round(17 * scale), &config, ranges.Data);
    ImGui::GetStyle().ScaleAllSizes(scale);

    unsigned char* pixels = nullptr;
    int width = 0, height = 0;
    fonts.GetTexDataAsRGBA32(&pixels, &width, &height);
    letters_ = Texture::Make({width, height, {pixels, pixels + 4 * width * height}});
    // Frees ImGui's pixels only; the measures of the glyphs stay for laying out text.
    fonts.ClearTexData();
}

void ImGuiView::Destroyed() { ImGui::DestroyContext(context_); }

void ImGuiView::Frame() {
    ImGuiIO& io = ImGui::GetIO();
    const Vec2 size = Screen::Size();
    io.DisplaySize = {size.x, size.y};
    // ImGui insists on time that moves forward, so a frame time of 0 counts as a millisecond.
    io.DeltaTime = std::max(Clock::RealFrameTime(), 0.001f);
    auto& input = *Owner().Get<ImGuiInput>();
    input.Tell(io);
    ImGui::NewFrame();
    Guard("the panel", draw_);
    ImGui::Render();
    input.Follow(io);
}

float ImGuiView::UnitsPerPixel() const {
    return ScreenToLocal(Owner(), {1, 0}).x - ScreenToLocal(Owner(), {0, 0}).x;
}

void ImGuiView::Paint(Painter& painter) {
    const ImDrawData* picture = ImGui::GetDrawData();
    // There is no picture before the first Render.
    if (!picture || !letters_) return;
    const Vec2 corner = ScreenToLocal(Owner(), {0, Screen::Size().y});
    const float unit = UnitsPerPixel();
    // ImGui's pixels count from the upper left corner. With a unit of 0.5, the pixel (10, 20) lies
    // 5 to the right of the corner and 10 below it.
    const auto place = [&](float x, float y) { return corner + Vec2{x, -y} * unit; };
    const Vec2 texture{float(letters_->Width()), float(letters_->Height())};

    std::vector<PaintVertex> vertices;
    std::vector<int> indices;
    for (const ImDrawList* list : std::span(picture->CmdLists, std::size_t(picture->CmdListsCount))) {
        for (const ImDrawCmd& command : list->CmdBuffer) {
            // An empty command has no smallest or largest index to look for.
            if (!command.ElemCount) continue;
            const std::span all(list->IdxBuffer.Data + command.IdxOffset, command.ElemCount);
            // A command uses only a part of its list's vertices. Those from the first to the last
            // are copied and the indices shifted to match: 40, 41, 42 become 0, 1, 2.
            const auto [first, last] = std::ranges::minmax(all);
            vertices.clear();
            for (int i = first; i <= last; ++i) {
                const ImDrawVert& vertex = list->VtxBuffer[i];
                const ImVec4 colour = ImGui::ColorConvertU32ToFloat4(vertex.col);
                // ImGui's texture coordinates run from 0 to 1, and here they are scaled to pixels
                // of the texture.
                vertices.push_back({place(vertex.pos.x, vertex.pos.y),
                                    {vertex.uv.x * texture.x, vertex.uv.y * texture.y},
                                    {colour.x, colour.y, colour.z, colour.w}});
            }
            indices.clear();
            for (const ImDrawIdx index : all) indices.push_back(index - first);
            const auto& [left, top, right, bottom] = command.ClipRect;
            ClippedPainter clipped(
                painter, ClippedPainter::Within({place(left, top), place(right, top), place(right, bottom),
                                                 place(left, bottom)}));
            clipped.DrawTriangles(letters_, vertices, indices);
        }
    }
}

Rect ImGuiView::Bounds() const { return Owner().Rectangle()->Area(); }

// The game around ImGui's windows can be played.
bool ImGuiView::Covers(Vec2 point) const {
    const Vec2 at = LocalToScreen(Owner(), point);
    const ImVec2 pixel{at.x, Screen::Size().y - at.y};
    return std::ranges::any_of(context_->Windows, [&](const ImGuiWindow* window) {
        // ImGui keeps windows in its list after they are no longer drawn, so only those in use may
        // catch a touch.
        return window->WasActive && !window->Hidden && window->Rect().Contains(pixel);
    });
}
