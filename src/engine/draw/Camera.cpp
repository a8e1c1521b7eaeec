/*
 * Keeps the list of shown cameras and converts between world units, picture pixels and screen
 * points. All sorts the cameras by depth, and both the choice of a camera for a layer and the list
 * of visible graphics build on that order. Pictures count y downwards, while the world and screen
 * points count it upwards, so the conversions have to flip it in matching places. Snapshot draws
 * one camera into a texture of its own and reads the pixels back.
 */
#include "engine/draw/Camera.h"

#include <SDL.h>

#include <algorithm>

#include "engine/draw/DrawList.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/RendererState.h"
#include "engine/draw/Texture.h"
#include "engine/objects/SceneObject.h"

namespace {

REGISTER_COMPONENT(Camera);

std::vector<Ref<Camera>> running;

std::vector<std::string>& LayerNames() {
    // The index is the layer's number: "Default" is 0 and "UI" 5. The blanks hold 1 to 4, so the
    // first new name gets 6.
    static std::vector<std::string> names{"Default", "", "", "", "", "UI"};
    return names;
}

// A picture that began as transparent holds premultiplied colours; those of textures are not.
void Unmultiply(Pixels& pixels) {
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4) {
        const int alpha = pixels.rgba[i + 3];
        // At 0 there is no colour to recover and the division would fail; at 255 nothing would
        // change.
        if (alpha == 0 || alpha == 255) continue;
        // Divides by the alpha with rounding: 64 at alpha 128 gives (64 * 255 + 64) / 128 = 128.
        // The cap keeps a colour above its alpha from wrapping round in the byte.
        for (std::size_t c = i; c < i + 3; ++c)
            pixels.rgba[c] = std::uint8_t(std::min(255, (pixels.rgba[c] * 255 + alpha / 2) / alpha));
    }
}

}  // namespace

int Layers::Number(std::string_view name) {
    // Without this the search would stop at the first blank and answer 1.
    if (name.empty()) return 0;
    auto& names = LayerNames();
    const auto found = std::ranges::find(names, name);
    if (found != names.end()) return int(found - names.begin());
    names.emplace_back(name);
    return int(names.size()) - 1;
}

void Camera::Shown() { running.emplace_back(this); }

void Camera::Hidden() { std::erase(running, this); }

std::vector<Camera*> Camera::All() {
    std::vector<Camera*> all;
    for (const auto& camera : running)
        if (camera)
            all.insert(std::ranges::upper_bound(all, camera->depth, {}, &Camera::depth), camera.Get());
    return all;
}

// The camera with the greatest depth among those that see the layer, or null when none does.
Camera* Camera::For(int layer) {
    Camera* last = nullptr;
    for (Camera* camera : All())
        if (camera->Sees(layer)) last = camera;
    return last;
}

bool Camera::Sees(int layer) const {
    const auto isIt = [layer](const std::string& name) { return Layers::Number(name) == layer; };
    // A camera that names no layers sees all of them.
    return sees.empty() || std::ranges::any_of(sees, isIt);
}

Placement Camera::ToPicture(Vec2 picture) const {
    // size is half the visible height in units: a picture 600 pixels high at size 5 has 600 / 10 =
    // 60 pixels a unit.
    const float pixels = picture.y / (2 * size);
    const Vec3 center = Owner().Position();
    Placement place;
    place.xx = pixels;
    place.yy = -pixels;
    // Puts the camera's own position in the middle of the picture.
    place.at = {picture.x / 2 - center.x * pixels, picture.y / 2 + center.y * pixels};
    return place;
}

Vec2 Camera::ToScreen(Vec3 world) const {
    const Vec2 screen = Screen::Size();
    const Vec2 point = ToPicture(screen).Apply(world).XY();
    return {point.x, screen.y - point.y};
}

// The reverse of ToScreen. At size 5 and a screen height of 600, a point at y 600 lies (600 - 300)
// / 60 = 5 units above the camera. The z is the caller's, as a point doesn't tell it.
Vec3 Camera::ToWorld(Vec2 point, float z) const {
    const Vec2 screen = Screen::Size();
    const float units = 2 * size / screen.y;
    const Vec2 world = (point - screen / 2) * units + Owner().Position().XY();
    return {world, z};
}

Rect Camera::View() const {
    const Vec2 screen = Screen::Size();
    const Vec2 half{size * screen.x / screen.y, size};
    const Vec2 center = Owner().Position().XY();
    // Lower left corner, then width and height: on a screen of 1200 by 600, size 5 at the origin
    // gives -10, -5, 20, 10.
    return {center.x - half.x, center.y - half.y, half.x * 2, half.y * 2};
}

// A graphic appears once for each camera that sees its layer, grouped by camera from the lowest
// depth up.
std::vector<Camera::Seen> Camera::Visible() {
    std::vector<Seen> seen;
    const DrawList list;
    for (const Camera* camera : All())
        for (const auto& item : list.Items())
            if (camera->Sees(item.layer)) seen.push_back({camera, item.graphic});
    return seen;
}

std::shared_ptr<Texture> Camera::Snapshot(int width, int height) const {
    SDL_Renderer* renderer = RendererState::Instance().sdl;
    if (!renderer || width <= 0 || height <= 0) return nullptr;
    Screen::Size();  // Noted now: while the snapshot is drawn, the renderer would tell that one's.
    // RGBA32 means the byte order red, green, blue, alpha on every machine, which Unmultiply
    // counts on.
    SDL_Texture* target =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, width, height);
    if (!target) return nullptr;
    SDL_SetRenderTarget(renderer, target);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    Drawing drawing;
    DrawList().Draw(*this, {float(width), float(height)}, drawing);
    drawing.Draw(renderer, {0, 0, width, height});
    Pixels pixels{width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4)};
    // Has to come before the target is set back, since SDL reads from whichever target is current.
    SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.rgba.data(), width * 4);
    SDL_SetRenderTarget(renderer, nullptr);
    SDL_DestroyTexture(target);
    Unmultiply(pixels);
    return Texture::Make(std::move(pixels));
}
