#include "engine/draw/Renderer.h"

#include <SDL.h>

#include <fstream>
#include <stdexcept>

#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Lettering.h"
#include "engine/draw/RendererState.h"
#include "engine/system/Log.h"

RendererState& RendererState::Instance() {
    static RendererState state;
    return state;
}

namespace Renderer {

namespace {

Target target = Target::Nothing;
SDL_Window* window = nullptr;
SDL_Surface* memory = nullptr;
RendererState& state = RendererState::Instance();

[[noreturn]] void Refuse(const char* what) {
    const std::string reason = SDL_GetError();
    Close();
    throw std::runtime_error(what + (": " + reason));
}

void OpenWindow(const std::string& title) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Refuse("no display");
    const bool isPicture = target == Target::Picture;
    const Uint32 flags = isPicture ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE;
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                              int(state.size.x), int(state.size.y), flags);
    if (!window) Refuse("no window");
    SDL_StopTextInput();  // It begins with it.
    state.sdl = SDL_CreateRenderer(window, -1, isPicture ? 0 : SDL_RENDERER_PRESENTVSYNC);
    if (!state.sdl) state.sdl = SDL_CreateRenderer(window, -1, 0);  // Some can't wait for their display.
    if (!state.sdl) Refuse("no way to draw");
    state.hasDriver = true;
}

void OpenMemory() {
    memory =
        SDL_CreateRGBSurfaceWithFormat(0, int(state.size.x), int(state.size.y), 32, SDL_PIXELFORMAT_RGBA32);
    state.sdl = memory ? SDL_CreateSoftwareRenderer(memory) : nullptr;
    if (!state.sdl) Refuse("no way to draw");
}

}  // namespace

void Choose(Target newTarget, int width, int height) {
    target = newTarget;
    state.willDraw = target != Target::Nothing;
    state.size = {float(width), float(height)};
    if (state.willDraw) Lettering::WarmUp();
    if (target == Target::Picture)
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    // Left to itself, SDL ends in a picture that nobody sees. Wayland complains aloud where it can't be.
    if (target == Target::Window)
        SDL_SetHint(SDL_HINT_VIDEODRIVER, SDL_getenv("XDG_RUNTIME_DIR") ? "x11,wayland" : "x11");
}

void Open(const std::string& title) {
    if (state.sdl || target == Target::Nothing) return;
    if (target == Target::Memory)
        OpenMemory();
    else
        OpenWindow(title);
    ++state.number;
}

bool IsOpen() { return state.sdl; }

void Close() {
    Lettering::EndWarmUp();
    if (state.sdl) SDL_DestroyRenderer(state.sdl);
    state.sdl = nullptr;
    SDL_FreeSurface(memory);
    memory = nullptr;
    if (!window) return;
    SDL_DestroyWindow(window);
    window = nullptr;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Draw() {
    if (!state.sdl) return;
    SDL_SetRenderDrawColor(state.sdl, 0, 0, 0, 255);
    SDL_RenderClear(state.sdl);
    const DrawList list;
    for (const Camera* camera : Camera::All()) list.Draw(*camera, Screen::Size());
}

void HideWindow() {
    if (window) SDL_HideWindow(window);
}

void RaiseWindow() {
    if (!window) return;
    SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

void Show() {
    if (state.sdl) SDL_RenderPresent(state.sdl);
}

Pixels Picture() {
    if (!state.sdl) return {};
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
