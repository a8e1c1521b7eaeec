/*
 * Brings pictures from decoding to the renderer, and back out as pixels, JPEG or PNG. A texture
 * begins with a future of its pixels. The first `OnScreen` waits for them, uploads them and
 * empties the future; from then on the picture lives in an SDL texture that belongs to one
 * renderer, known by its number. `Read` takes the pixels from whichever of the two has them.
 */
#include "engine/draw/Texture.h"

#include <SDL.h>
#include <SDL_image.h>
#include <png.h>

#include <chrono>

#include "engine/draw/PictureFile.h"
#include "engine/draw/RendererState.h"
#include "engine/system/Log.h"

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// SDL writes into this text as if into a file.
SDL_RWops* WriteTo(std::string& text) {
    SDL_RWops* file = SDL_AllocRW();
    // Only the address is kept, so the text must outlive the stream.
    file->hidden.unknown.data1 = &text;
    file->size = [](SDL_RWops* file) {
        return Sint64(static_cast<std::string*>(file->hidden.unknown.data1)->size());
    };
    // There is no going back: bytes can only be appended.
    file->seek = [](SDL_RWops*, Sint64, int) { return Sint64(-1); };
    file->read = [](SDL_RWops*, void*, size_t, size_t) { return size_t(0); };
    file->write = [](SDL_RWops* file, const void* bytes, size_t size, size_t count) {
        static_cast<std::string*>(file->hidden.unknown.data1)
            ->append(static_cast<const char*>(bytes), size * count);
        // SDL expects the number of items here, not of bytes.
        return count;
    };
    file->close = [](SDL_RWops* file) { return SDL_FreeRW(file), 0; };
    return file;
}

}  // namespace

std::string Pixels::ToJpeg(int quality) const {
    if (IsEmpty()) return {};
    // The surface borrows these bytes without copying them, and they are only read, so dropping
    // `const` changes nothing.
    void* bytes = const_cast<std::uint8_t*>(rgba.data());
    const Surface whole(
        SDL_CreateRGBSurfaceWithFormatFrom(bytes, width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    // JPEG has no alpha, so the fourth channel goes first.
    const Surface opaque(SDL_ConvertSurfaceFormat(whole.get(), SDL_PIXELFORMAT_RGB24, 0), SDL_FreeSurface);
    std::string file;
    // The 1 has the stream closed when done, which also frees it.
    if (IMG_SaveJPG_RW(opaque.get(), WriteTo(file), 1, quality) == 0) return file;
    Log::Error(std::string("a picture can't be encoded: ") + SDL_GetError());
    return {};
}

std::string Pixels::ToPng(bool withAlpha) const {
    if (IsEmpty()) return {};
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(width);
    png.height = png_uint_32(height);
    png.format = withAlpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    png.flags = PNG_IMAGE_FLAG_FAST;  // A fifth of the time for a third more bytes: the game stands still.
    // Three bytes for every four: 100 pixels go from 400 to 300. With alpha it stays empty, as
    // `rgba` itself is written.
    std::vector<std::uint8_t> opaque(withAlpha ? 0 : rgba.size() / 4 * 3);
    if (!withAlpha)
        SDL_ConvertPixels(width, height, SDL_PIXELFORMAT_RGBA32, rgba.data(), width * 4,
                          SDL_PIXELFORMAT_RGB24, opaque.data(), width * 3);
    // The most that a PNG of this size and format can take, so one attempt is enough. Writing sets
    // `size` to the true length, to which the text is then cut.
    std::string file(PNG_IMAGE_PNG_SIZE_MAX(png), '\0');
    png_alloc_size_t size = file.size();
    if (png_image_write_to_memory(&png, file.data(), &size, 0, (withAlpha ? rgba : opaque).data(), 0,
                                  nullptr)) {
        file.resize(size);
        return file;
    }
    Log::Error(std::string("a picture can't be encoded: ") + png.message);
    return {};
}

std::shared_ptr<Texture> Texture::Make(Pixels pixels) {
    // Noted before the pixels are moved away.
    const int width = pixels.width, height = pixels.height;
    std::promise<Pixels> ready;
    // A future that is ready at once lets these pixels take the same way as decoded ones.
    ready.set_value(std::move(pixels));
    return std::make_shared<Texture>(width, height, ready.get_future());
}

std::shared_ptr<Texture> Texture::Decode(std::string file, std::size_t mostPixels) {
    const auto size = PictureFile::Measure(file);
    // The limit is checked before memory for the pixels is taken; a picture of just `mostPixels`
    // still passes.
    if (!size || size->Pixels() > mostPixels) return nullptr;
    // In a run that draws nothing, decoding waits until somebody asks for the pixels, and then
    // happens on the asking thread.
    const auto when = RendererState::Instance().willDraw ? std::launch::async : std::launch::deferred;
    return std::make_shared<Texture>(size->width, size->height, std::async(when, [file = std::move(file)] {
                                         return PictureFile::Decode(file);
                                     }));
}

Texture::Texture(int width, int height, std::future<Pixels> pixels)
    : width_(width), height_(height), pixels_(std::move(pixels)) {}

Texture::~Texture() {
    // A renderer takes its textures with it when it is destroyed. The number tells whether another
    // has been opened since, and `sdl` whether this one has been closed.
    if (onScreen_ && renderer_ == RendererState::Instance().number && RendererState::Instance().sdl)
        SDL_DestroyTexture(onScreen_);
}

SDL_Texture* Texture::OnScreen() {
    if (pixels_.valid()) Upload();
    // What was uploaded to an earlier renderer is gone, and its pointer must not be used with this
    // one.
    return renderer_ == RendererState::Instance().number ? onScreen_ : nullptr;
}

void Texture::Upload() {
    const auto& state = RendererState::Instance();
    // Waits here if the decoder isn't done.
    const Pixels& pixels = pixels_.get();
    if (pixels.IsEmpty()) {
        Log::Error("a picture can't be decoded");
    } else {
        onScreen_ =
            SDL_CreateTexture(state.sdl, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width_, height_);
        renderer_ = state.number;
        SDL_UpdateTexture(onScreen_, nullptr, pixels.rgba.data(), pixels.width * 4);
        SDL_SetTextureBlendMode(onScreen_, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(onScreen_, SDL_ScaleModeLinear);
    }
    // After this `valid()` is false and `OnScreen` doesn't come here again, not even after a
    // failure, so the error is written once.
    pixels_ = {};
}

bool Texture::IsReady() const {
    // Decoding that was put off counts as ready, though it has yet to run: `wait_for` answers
    // `deferred`, not `timeout`.
    return !pixels_.valid() || pixels_.wait_for(std::chrono::seconds(0)) != std::future_status::timeout;
}

Pixels Texture::Read() const {
    if (pixels_.valid()) return pixels_.get();
    auto& state = RendererState::Instance();
    if (!onScreen_ || !state.sdl || renderer_ != state.number) return {};

    // SDL reads pixels back from a render target, not from a static texture, so the picture is
    // first drawn into one.
    SDL_Texture* copy =
        SDL_CreateTexture(state.sdl, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, width_, height_);
    SDL_Texture* before = SDL_GetRenderTarget(state.sdl);
    SDL_SetRenderTarget(state.sdl, copy);
    // Blending would mix the picture with what the new target holds; without it colours and alpha
    // arrive unchanged. Drawing needs the blending back afterwards.
    SDL_SetTextureBlendMode(onScreen_, SDL_BLENDMODE_NONE);
    SDL_RenderCopy(state.sdl, onScreen_, nullptr, nullptr);
    SDL_SetTextureBlendMode(onScreen_, SDL_BLENDMODE_BLEND);
    Pixels pixels{width_, height_, std::vector<std::uint8_t>(std::size_t(width_) * height_ * 4)};
    // Reads from the current target, so it must come before the old one is set again.
    SDL_RenderReadPixels(state.sdl, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.rgba.data(), width_ * 4);
    SDL_SetRenderTarget(state.sdl, before);
    SDL_DestroyTexture(copy);
    return pixels;
}
