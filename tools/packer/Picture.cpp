/*
 * Draws and recolours pictures on a Cairo surface, and encodes finished pages as WebP. Some
 * methods draw through Cairo, others change the pixels through Row, and the two can follow each
 * other because the first flush the surface and the second mark it dirty. Copies of a Picture
 * share one surface, so a change to one shows in all of them. Colour work divides by alpha first
 * and multiplies by it again at the end, since the pixels are premultiplied.
 */
#include "Picture.h"

#include <webp/decode.h>
#include <webp/encode.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace packer {

Picture::Picture(int width, int height)
    : surface_(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy) {
    // Cairo reports a failure through the status of the surface it returns, not by a null pointer.
    if (cairo_surface_status(Surface())) throw std::length_error("a picture is too large to draw");
}

Picture Picture::FromWebP(const std::string& file) {
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(file.data());
    WebPDecoderConfig config;
    WebPInitDecoderConfig(&config);
    if (WebPGetFeatures(bytes, file.size(), &config.input) != VP8_STATUS_OK) return Picture(0, 0);
    Picture picture(config.input.width, config.input.height);
    // Premultiplied, with blue in the first byte: on a little-endian machine this is the layout of
    // Cairo's ARGB32.
    config.output.colorspace = MODE_bgrA;
    // The decoder writes straight into the surface, so it must be given the surface's stride, and
    // there is no buffer of its own to free.
    config.output.is_external_memory = 1;
    const int stride = cairo_image_surface_get_stride(picture.Surface());
    config.output.u.RGBA = {reinterpret_cast<std::uint8_t*>(picture.Row(0)), stride,
                            std::size_t(stride) * picture.Height()};
    const bool isRead = WebPDecode(bytes, file.size(), &config) == VP8_STATUS_OK;
    cairo_surface_mark_dirty(picture.Surface());
    // A broken file may have filled some rows already, so an empty picture is returned instead of
    // a partial one.
    return isRead ? picture : Picture(0, 0);
}

std::uint32_t* Picture::Row(int y) const {
    // The stride counts bytes, so it is added before the cast to whole pixels.
    return reinterpret_cast<std::uint32_t*>(cairo_image_surface_get_data(Surface()) +
                                            std::ptrdiff_t(y) * cairo_image_surface_get_stride(Surface()));
}

void Picture::Lay(const Picture& other, double x, double y, double width, double height) {
    cairo_t* context = cairo_create(Surface());
    // Moving before scaling keeps x and y in this picture's pixels. A picture 64 wide laid 32 wide
    // is scaled by 0.5; the other one must not be empty, as its size is the divisor.
    cairo_translate(context, x, y);
    cairo_scale(context, width / other.Width(), height / other.Height());
    cairo_set_source_surface(context, other.Surface(), 0, 0);
    cairo_pattern_set_filter(cairo_get_source(context), CAIRO_FILTER_BEST);
    cairo_paint(context);
    cairo_destroy(context);
    cairo_surface_flush(Surface());
}

namespace {

struct Hsl {
    double hue, saturation, lightness;
};

Hsl ToHsl(double red, double green, double blue) {
    const double high = std::max({red, green, blue}), low = std::min({red, green, blue});
    const double range = high - low, lightness = (high + low) / 2;
    // Greys have no hue. Leaving here also avoids a division by zero, for the range and, with
    // black and white, for the saturation.
    if (range < 1e-6) return {0, 0, lightness};
    double hue = high == red     ? (green - blue) / range
                 : high == green ? (blue - red) / range + 2
                                 : (red - green) / range + 4;
    // Adding 360 lifts negative hues: (1, 0, 0.5) gives -0.5, so -30 degrees become 330.
    return {std::fmod(hue * 60 + 360, 360), range / (1 - std::abs(2 * lightness - 1)), lightness};
}

// One of the three colours of a hue; the offset chooses which.
double Part(const Hsl& colour, double offset) {
    // Offsets 0, 8 and 4 give red, green and blue. For pure red (hue 0, saturation 1, lightness
    // 0.5) offset 0 gives 0.5 + 0.5 = 1, and offset 8 gives 0.5 - 0.5 = 0.
    const double k = std::fmod(offset + colour.hue / 30, 12);
    const double reach = colour.saturation * std::min(colour.lightness, 1 - colour.lightness);
    return colour.lightness - reach * std::max(-1.0, std::min({k - 3, 9 - k, 1.0}));
}

// How much a hue belongs between two others: wholly inside, not at all 20 degrees outside.
double Belongs(double hue, double from, double to) {
    // The span may cross 0 degrees: from 350 to 20 it is 30 wide. Hue 10 lies 20 inside and
    // belongs wholly; hue 30 lies 10 outside and belongs by half.
    const double width = std::fmod(to - from + 360, 360);
    const double inside = std::fmod(hue - from + 720, 360);
    const double outside = inside <= width ? 0 : std::min(inside - width, 360 - inside);
    return std::clamp(1 - outside / 20, 0.0, 1.0);
}

}  // namespace

void Picture::TurnHues(double from, double to, double turn) {
    for (int y = 0; y < Height(); ++y) {
        std::uint32_t* row = Row(y);
        for (int x = 0; x < Width(); ++x) {
            const double alpha = row[x] >> 24;
            if (alpha == 0) continue;
            // Rounding can leave a colour slightly above its alpha, hence the limit of 1.
            const auto part = [&](int shift) { return std::min((row[x] >> shift & 255) / alpha, 1.0); };
            Hsl colour = ToHsl(part(16), part(8), part(0));
            // A grey has hue 0 by convention and would otherwise pass for red.
            const double share = colour.saturation > 0 ? Belongs(colour.hue, from, to) : 0;
            if (share == 0) continue;
            colour.hue = std::fmod(colour.hue + turn * share + 720, 360);
            colour.saturation *= 1 - share / 3;
            // Turned colours also become paler: at a full share they lose a third of their
            // saturation and go 12 percent of the way to white, so lightness 0.5 becomes 0.56.
            colour.lightness += (1 - colour.lightness) * 0.12 * share;
            const auto byte = [&](double offset) {
                return std::uint32_t(std::lround(Part(colour, offset) * alpha));
            };
            row[x] = std::uint32_t(alpha) << 24 | byte(0) << 16 | byte(8) << 8 | byte(4);
        }
    }
    cairo_surface_mark_dirty(Surface());
}

void Picture::RoundCorners(double radius) {
    const double width = Width(), height = Height();
    cairo_t* context = cairo_create(Surface());
    // Keeps what is there only as far as the new shape covers it, and clears what lies outside. Of
    // the source just its alpha counts, and Cairo's default source is opaque.
    cairo_set_operator(context, CAIRO_OPERATOR_DEST_IN);
    cairo_arc(context, radius, radius, radius, M_PI, 1.5 * M_PI);
    cairo_arc(context, width - radius, radius, radius, 1.5 * M_PI, 2 * M_PI);
    cairo_arc(context, width - radius, height - radius, radius, 0, 0.5 * M_PI);
    cairo_arc(context, radius, height - radius, radius, 0.5 * M_PI, M_PI);
    cairo_close_path(context);
    cairo_fill(context);
    cairo_destroy(context);
    cairo_surface_flush(Surface());
}

namespace {

// Spreads each value over its neighbours in a row of values that lie `step` apart.
void Blur(float* values, int count, int step, int reach) {
    // The values are overwritten on the way, while the window still needs the old ones.
    std::vector<float> before(count);
    for (int i = 0; i < count; ++i) before[i] = values[i * step];
    float sum = 0;
    // Starts before the first value to fill the window. Places beyond the ends count as 0, though
    // the divisor stays the same: with a reach of 1, the values 0, 3, 0 become 1, 1, 1.
    for (int i = -reach; i < count; ++i) {
        if (i + reach < count) sum += before[i + reach];
        if (i - reach - 1 >= 0) sum -= before[i - reach - 1];
        if (i >= 0) values[i * step] = sum / float(2 * reach + 1);
    }
}

}  // namespace

void Picture::CastShadow(int down) {
    const int width = Width(), height = Height();
    std::vector<float> dark(std::size_t(width) * height);
    for (int y = down; y < height; ++y)
        for (int x = 0; x < width; ++x) dark[y * width + x] = 0.34f * float(Row(y - down)[x] >> 24) / 255;
    // Two rounds of half the depth spread the shadow by about its full depth: 8 down means a reach
    // of 4, twice.
    for (int round = 0; round < 2; ++round) {
        for (int y = 0; y < height; ++y) Blur(&dark[y * width], width, 1, down / 2);
        for (int x = 0; x < width; ++x) Blur(&dark[x], height, width, down / 2);
    }
    // From the lowest byte up: blue, green, red, alpha.
    constexpr std::uint32_t brown[] = {0x1E, 0x2A, 0x4A, 0xFF};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            std::uint32_t& pixel = Row(y)[x];
            // The shadow shows only as far as the pixel above it lets it through; an opaque pixel
            // stays as it is.
            const float seen = dark[y * width + x] * (1 - float(pixel >> 24) / 255);
            // No byte can overflow into the next, as a premultiplied colour is at most its alpha
            // and the shadow adds at most a part of the rest. On an empty pixel with 0.34 seen,
            // alpha becomes 86 and red 25.
            for (int i = 0; i < 4; ++i) pixel += std::uint32_t(float(brown[i]) * seen) << 8 * i;
        }
    cairo_surface_mark_dirty(Surface());
}

std::string Picture::ToPng() const {
    std::string file;
    cairo_surface_write_to_png_stream(
        Surface(),
        [](void* to, const unsigned char* bytes, unsigned length) {
            static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(bytes), length);
            return CAIRO_STATUS_SUCCESS;
        },
        &file);
    return file;
}

std::string Page::ToWebP() const {
    WebPConfig config;
    WebPConfigInit(&config);
    config.quality = 92;
    // Without this the encoder may change the colours of pixels whose alpha is 0.
    config.exact = 1;
    config.use_sharp_yuv = 1;  // Or thin lines in strong colours would look washed out.
    WebPPicture picture;
    WebPPictureInit(&picture);
    // The pixels stay RGB until WebPEncode, which then does the conversion that use_sharp_yuv
    // refers to.
    picture.use_argb = 1;
    picture.width = width;
    picture.height = height;
    WebPMemoryWriter writer;
    WebPMemoryWriterInit(&writer);
    picture.writer = WebPMemoryWrite;
    picture.custom_ptr = &writer;
    const bool isDone =
        WebPPictureImportRGBA(&picture, reinterpret_cast<const std::uint8_t*>(pixels.data()), width * 4) &&
        WebPEncode(&config, &picture);
    // Copied before the writer's memory is released; the error is thrown only after both are
    // freed.
    std::string file(reinterpret_cast<const char*>(writer.mem), writer.size);
    WebPMemoryWriterClear(&writer);
    WebPPictureFree(&picture);
    if (!isDone) throw std::runtime_error("a page of an atlas can't be encoded");
    return file;
}

}  // namespace packer
