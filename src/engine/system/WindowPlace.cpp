/*
 * Opens the SDL window where the player last had it, and saves its place once it has held still
 * for a while. Open takes the place from the preferences, or works out a first one, and Follow
 * then compares the window with it frame by frame. They share the window, the kept place and
 * isMaximisedBelow, which ToggleFullScreen notes on the way into full screen and needs on the way
 * out. A window with a size that was asked for is neither restored nor saved.
 */
#include "engine/system/WindowPlace.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <cstdio>

#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/draw/Texture.h"

namespace WindowPlace {

namespace {

constexpr const char* key = "window";
constexpr int leastWidth = 640, leastHeight = 360;
constexpr int trim = 48;           // What the desktop may draw around a window.
constexpr Uint32 restTime = 1000;  // In between, a window that is maximised already looks like a large one.

struct Place {
    int x = SDL_WINDOWPOS_CENTERED, y = SDL_WINDOWPOS_CENTERED, width = 0, height = 0;
    // Whole numbers instead of bools, because sscanf writes them through %d.
    int isMaximised = false, isFullScreen = false;
    bool operator==(const Place&) const = default;
};

SDL_Window* window = nullptr;
bool isKept = false;  // Whether the place is the player's own.
// kept is what was last opened or saved, seen is what Follow found when the window last changed.
Place kept, seen;
Uint32 seenSince = 0;
bool isMaximisedBelow = false;  // Where the full screen ends. SDL forgets it meanwhile.

// As large as asked for, or as the screen has room for.
Place FirstPlace(Vec2 size) {
    SDL_Rect usable{0, 0, int(size.x), int(size.y)};
    SDL_GetDisplayUsableBounds(0, &usable);
    // The smallest share wins, so the proportions stay. A size of 1600 x 900 on a usable area of
    // 1248 x 1000 gives (1248 - 48) / 1600 = 0.75, and so a window of 1200 x 675.
    const float share = std::min({1.0f, float(usable.w - trim) / size.x, float(usable.h - trim) / size.y});
    return {.width = int(size.x * share), .height = int(size.y * share)};
}

// A screen may have gone since, or become smaller. Then the window would lie where nobody finds it.
bool CanBeReached(const Place& place) {
    for (int screen = 0; screen < SDL_GetNumVideoDisplays(); ++screen) {
        SDL_Rect usable;
        if (SDL_GetDisplayUsableBounds(screen, &usable) != 0) continue;
        // The middle of the top edge has to be on the screen, as that is where a window is taken
        // hold of to move it.
        const SDL_Point top{place.x + place.width / 2, place.y};
        if (SDL_PointInRect(&top, &usable) && place.width <= usable.w && place.height <= usable.h)
            return true;
    }
    return false;
}

Place KeptPlace(Vec2 size) {
    Place place;
    // A text with fewer than six numbers may have filled some fields already, so the whole place
    // is dropped then, not just the rest.
    const bool isWhole =
        std::sscanf(Preferences::GetText(key).c_str(), "%d %d %d %d %d %d", &place.x, &place.y, &place.width,
                    &place.height, &place.isMaximised, &place.isFullScreen) == 6;
    const bool isLarge = place.width >= leastWidth && place.height >= leastHeight;
    return isWhole && isLarge && CanBeReached(place) ? place : FirstPlace(size);
}

// The picture that task bars show.
void ShowIcon() {
    const auto file = Resources::Read("Settings/Icon.png", ResourceKind::Picture);
    const auto texture = file ? Texture::Decode(*file) : nullptr;
    Pixels icon = texture ? texture->Read() : Pixels{};
    if (icon.IsEmpty()) return;
    // The surface only borrows the pixels, so icon has to outlive it. SDL makes its own copy for
    // the window, and both can go afterwards.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.rgba.data(), icon.width, icon.height, 32,
                                                              icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

}  // namespace

SDL_Window* Open(const std::string& title, Vec2 size, bool isAskedFor) {
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // The game may have a question first.
    isKept = !isAskedFor;
    kept = isKept ? KeptPlace(size) : Place{.width = int(size.x), .height = int(size.y)};
    window = SDL_CreateWindow(title.c_str(), kept.x, kept.y, kept.width, kept.height,
                              SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) return nullptr;
    ShowIcon();
    if (kept.isMaximised) SDL_MaximizeWindow(window);
    if (kept.isFullScreen) ToggleFullScreen();
    // Comes last, because ToggleFullScreen has just set it from the window's flags, which may not
    // show yet that the window is being maximised.
    isMaximisedBelow = kept.isMaximised;
    return window;
}

void LimitSize() {
    // A window may have been asked for that is smaller than the least size. At 480 x 800 the limit
    // becomes 480 x 360, so that SDL doesn't widen the window.
    SDL_SetWindowMinimumSize(window, std::min(leastWidth, kept.width), std::min(leastHeight, kept.height));
}

void ToggleFullScreen() {
    const Uint32 flags = SDL_GetWindowFlags(window);
    // SDL_WINDOW_FULLSCREEN_DESKTOP contains this bit, so both kinds of full screen end here.
    if (flags & SDL_WINDOW_FULLSCREEN) {
        SDL_SetWindowFullscreen(window, 0);
        if (isMaximisedBelow) SDL_MaximizeWindow(window);
    } else {
        isMaximisedBelow = flags & SDL_WINDOW_MAXIMIZED;
        SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
    }
}

void SetFullScreen(Vec2 size) {
    const SDL_DisplayMode wanted{.w = int(size.x), .h = int(size.y)};
    SDL_DisplayMode nearest;
    // SDL finds no mode when all of them are smaller than the wanted size. The window then stays
    // as it is.
    if (!window || !SDL_GetClosestDisplayMode(SDL_GetWindowDisplayIndex(window), &wanted, &nearest)) return;
    SDL_SetWindowDisplayMode(window, &nearest);
    SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN);
}

void Follow() {
    const Uint32 flags = SDL_GetWindowFlags(window);
    if (!isKept || flags & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return;
    // Starts from the kept place, so that a maximised or full-screen window keeps the position and
    // size it had before, to return to.
    Place now = kept;
    now.isFullScreen = (flags & SDL_WINDOW_FULLSCREEN) != 0;
    now.isMaximised = now.isFullScreen ? isMaximisedBelow : (flags & SDL_WINDOW_MAXIMIZED) != 0;
    if (!now.isMaximised && !now.isFullScreen) {
        // A window opens with its frame at the place that it is given.
        int left = 0, top = 0;
        SDL_GetWindowBordersSize(window, &top, &left, nullptr, nullptr);
        SDL_GetWindowPosition(window, &now.x, &now.y);
        SDL_GetWindowSize(window, &now.width, &now.height);
        // SDL reports the inner area. With a border of 8 and a title bar of 31, a window found at
        // (108, 131) is noted as (100, 100); otherwise it would wander a little with each start.
        now.x -= left;
        now.y -= top;
    }
    // Each change starts the rest time anew, so dragging a window writes nothing until it has
    // stood still for more than a second. After that now equals kept, and nothing more is written.
    if (now != seen) {
        seen = now;
        seenSince = SDL_GetTicks();
    } else if (now != kept && SDL_GetTicks() - seenSince > restTime) {
        kept = now;
        Preferences::SetText(key, fmt::format("{} {} {} {} {} {}", now.x, now.y, now.width, now.height,
                                              now.isMaximised, now.isFullScreen));
    }
}

}  // namespace WindowPlace
