#include "engine/draw/Renderer.h"

#include <SDL.h>

#include <cstdlib>
#include <fstream>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "engine/draw/AtlasQuestions.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Lettering.h"
#include "engine/draw/RendererState.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "engine/system/WindowPlace.h"
#include "engine/time/Clock.h"

RendererState& RendererState::Instance() {
    static RendererState state;
    return state;
}

namespace Renderer {

namespace {

Target target = Target::Nothing;
bool isSizeAskedFor = false;
SDL_Window* window = nullptr;
SDL_Surface* memory = nullptr;
RendererState& state = RendererState::Instance();

Drawing shown, next;          // What was drawn last, and the one that is being made.
SDL_Texture* kept = nullptr;  // The last picture's pixels: the window's own are gone once they are shown,
bool keepsWindow = false;     // but not where the processor draws them.
Vec2 keptSize;                // A window may change while nobody looks at what has happened to it.
bool isLost = true;           // Whoever held the last picture no longer has it.
bool isDrawn = false;         // The last picture waits to be shown.

// A window that changes its size gets new pixels, which are black. They may come some frames later.
constexpr double restlessTime = 0.5;
double restlessUntil = 0;  // By the real time since start.

template <class Error = std::runtime_error>
[[noreturn]] void Refuse(const char* what) {
    const std::string reason = SDL_GetError();
    Close();
    throw Error(what + (": " + reason));
}

void OpenWindow(const std::string& title) {
    Lettering::EndWarmUp();  // SDL sets the language of the whole program, which it reads.
    // Where there is none, no window could tell that either.
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Refuse<UsageError>("no display");
    const bool isPicture = target == Target::Picture;
    window = isPicture ? SDL_CreateWindow("", 0, 0, int(state.size.x), int(state.size.y), SDL_WINDOW_HIDDEN)
                       : WindowPlace::Open(title, state.size, isSizeAskedFor);
    if (!window) Refuse("no window");
    SDL_StopTextInput();      // SDL begins with the keyboard open.
    SDL_EnableScreenSaver();  // A player who has walked away wants his screen dark.
    state.sdl = SDL_CreateRenderer(window, -1, isPicture ? 0 : SDL_RENDERER_PRESENTVSYNC);
    if (!state.sdl) state.sdl = SDL_CreateRenderer(window, -1, 0);  // Some can't wait for their display.
    if (!state.sdl) Refuse("no way to draw");
    if (!isPicture) WindowPlace::LimitSize();
    state.hasDriver = true;
}

// Without a graphics card the processor draws, by a driver that under X11 leaves the window's pixels where
// they are. There a picture of which little has changed costs little, while nothing takes as long as to copy
// a whole one.
bool IsDrawnByProcessor() {
    const char* desktop = SDL_GetCurrentVideoDriver();
    if (!desktop || std::string_view(desktop) != "x11") return false;
    constexpr unsigned nameOfRenderer = 0x1F01;
    using GetString = const char* (*)(unsigned);
    const auto get = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
    const char* name = get ? get(nameOfRenderer) : nullptr;
    return name && std::string_view(name).find("llvmpipe") != std::string_view::npos;
}

void OpenMemory() {
    memory =
        SDL_CreateRGBSurfaceWithFormat(0, int(state.size.x), int(state.size.y), 32, SDL_PIXELFORMAT_RGBA32);
    state.sdl = memory ? SDL_CreateSoftwareRenderer(memory) : nullptr;
    if (!state.sdl) Refuse("no way to draw");
}

// Whether something has happened to the window since this frame began, up to the last stroke of its picture.
bool HasWindowNews() {
    SDL_RenderFlush(state.sdl);
    SDL_PumpEvents();
    return SDL_HasEvent(SDL_WINDOWEVENT);
}

void Paint(const Areas& areas) {
    SDL_SetRenderTarget(state.sdl, kept);
    for (const SDL_Rect& area : areas) {
        SDL_RenderSetClipRect(state.sdl, &area);
        SDL_SetRenderDrawColor(state.sdl, 0, 0, 0, 255);
        SDL_RenderFillRect(state.sdl, &area);
        shown.Draw(state.sdl, area);
    }
    SDL_RenderSetClipRect(state.sdl, nullptr);
    if (kept) {
        SDL_SetRenderTarget(state.sdl, nullptr);
        SDL_RenderCopy(state.sdl, kept, nullptr, nullptr);
    }
    isDrawn = true;
}

void PaintAll() {
    const Vec2 size = Screen::Size();
    if (keptSize != size) restlessUntil = Clock::RealTime() + restlessTime;
    keptSize = size;
    const SDL_Rect all{0, 0, int(size.x), int(size.y)};
    if (kept) SDL_DestroyTexture(kept);
    // SDL's own drawing would move pictures a little where only a part of them is asked for.
    kept = !state.isSoftware && !keepsWindow
               ? SDL_CreateTexture(state.sdl, SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_TARGET, all.w, all.h)
               : nullptr;
    if (kept) SDL_SetTextureBlendMode(kept, SDL_BLENDMODE_NONE);
    Areas areas;
    areas.Add(all);
    Paint(areas);
}

}  // namespace

void Choose(Target newTarget, int width, int height) {
    target = newTarget;
    state.willDraw = target != Target::Nothing;
    isSizeAskedFor = width > 0;
    if (isSizeAskedFor) state.size = {float(width), float(height)};
    if (state.willDraw) Lettering::WarmUp();
    if (target == Target::Picture)
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    // Left to itself, SDL ends in a picture that nobody sees. Wayland complains aloud where it can't be.
    if (target == Target::Window) {
        const char* folder = std::getenv("XDG_RUNTIME_DIR");
        SDL_SetHint(SDL_HINT_VIDEODRIVER, folder && *folder == '/' ? "x11,wayland" : "x11");
    }
}

void Open(const std::string& title) {
    if (state.sdl || target == Target::Nothing) return;
    if (target == Target::Memory)
        OpenMemory();
    else
        OpenWindow(title);
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(state.sdl, &info);
    state.isSoftware = info.flags & SDL_RENDERER_SOFTWARE;
    keepsWindow = target == Target::Window && !state.isSoftware && IsDrawnByProcessor();
    ++state.number;
    isLost = true;
}

bool IsOpen() { return state.sdl; }

void Close() {
    Lettering::EndWarmUp();
    Lettering::ClearCache();
    Atlases::UnloadAll();
    shown.Clear();
    if (state.sdl) SDL_DestroyRenderer(state.sdl);
    state.sdl = nullptr;
    kept = nullptr;
    SDL_FreeSurface(memory);
    memory = nullptr;
    if (!window) return;
    SDL_DestroyWindow(window);
    window = nullptr;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Draw() {
    if (!state.sdl) return;
    const DrawList list;
    for (const Camera* camera : Camera::All()) list.Draw(*camera, Screen::Size(), next);
    const Areas changes = next.Changes(shown);
    std::swap(next, shown);
    const bool isRestless = keepsWindow && Clock::RealTime() < restlessUntil;
    const bool isWhole = !std::exchange(isLost, false) && !isRestless && keptSize == Screen::Size();
    if (!isWhole || (!kept && !keepsWindow && !changes.IsEmpty())) {
        PaintAll();
    } else if (!changes.IsEmpty()) {
        Paint(changes);
        // Nobody should see new pixels with nothing but these changes on them.
        isLost = keepsWindow && HasWindowNews();
        isDrawn = !isLost;
    }
    next.Clear();
}

void DrawAnew() { isLost = true; }

void HideWindow() {
    if (window) SDL_HideWindow(window);
}

void RaiseWindow() {
    if (!window) return;
    SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

void Show() {
    if (std::exchange(isDrawn, false)) SDL_RenderPresent(state.sdl);
}

Pixels Picture() {
    if (!state.sdl) return {};
    if (!isDrawn) PaintAll();
    const Vec2 size = Screen::Size();
    Pixels pixels{int(size.x), int(size.y), {}};
    pixels.rgba.resize(std::size_t(pixels.width) * pixels.height * 4);
    SDL_RenderReadPixels(state.sdl, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.rgba.data(), pixels.width * 4);
    return pixels;
}

bool SavePicture(const std::filesystem::path& file) {
    const std::string png = Picture().ToPng(false);
    std::ofstream out(file, std::ios::binary);
    out.write(png.data(), std::streamsize(png.size()));
    out.close();
    if (!png.empty() && out) return true;
    Log::Error("the picture can't be written to " + file.string());
    return false;
}

}  // namespace Renderer

namespace Screen {

Vec2 Size() {
    auto& state = RendererState::Instance();
    int width, height;
    // While a snapshot is drawn, the renderer answers for that.
    if (state.sdl && !SDL_GetRenderTarget(state.sdl) &&
        SDL_GetRendererOutputSize(state.sdl, &width, &height) == 0)
        state.size = {float(width), float(height)};
    return state.size;
}

}  // namespace Screen
