/*
 * Gets the size or the pixels of an encoded picture held in memory. `Open` looks at the first
 * bytes, makes the reader of that format and hands it to the work it was given. Each reader offers
 * `Measure` and `Decode`, and `Decode` writes into a buffer that the caller has already made. So
 * the size always comes first: it decides how many bytes there are to fill, four a pixel in the
 * order RGBA.
 */
#include "engine/draw/PictureFile.h"

#include <cstdio>  // For jpeglib.h, which doesn't include it.

#include <jpeglib.h>
#include <png.h>
#include <webp/decode.h>

#include <csetjmp>

namespace {

using PictureFile::Size;

const std::uint8_t* Bytes(const std::string& file) {
    return reinterpret_cast<const std::uint8_t*>(file.data());
}

// All zeros, which is transparent black: 3 by 2 pixels take 24 bytes.
Pixels Blank(const Size& size) {
    return {size.width, size.height, std::vector<std::uint8_t>(size.Pixels() * 4)};
}

// ---- PNG ----

class PngFile {
public:
    explicit PngFile(const std::string& file) {
        png_.version = PNG_IMAGE_VERSION;
        isOpen_ = png_image_begin_read_from_memory(&png_, file.data(), file.size());
        // Opening the file writes the file's own format here, so this must come after it. libpng
        // then converts whatever it reads to four bytes a pixel.
        png_.format = PNG_FORMAT_RGBA;
    }
    ~PngFile() { png_image_free(&png_); }
    PngFile(const PngFile&) = delete;

    std::optional<Size> Measure() const {
        return isOpen_ ? std::optional(Size{int(png_.width), int(png_.height)}) : std::nullopt;
    }
    bool Decode(Pixels& pixels) {
        // A row stride of 0 means rows without gaps, as `Blank` lays them out.
        return png_image_finish_read(&png_, nullptr, pixels.rgba.data(), 0, nullptr);
    }

private:
    png_image png_{};
    bool isOpen_;
};

// ---- JPEG ----

// The library leaves a damaged file with a jump, which runs no destructors: between it and whoever sets the
// mark there must be nothing that needs one.
class JpegFile {
public:
    explicit JpegFile(const std::string& file) {
        reader_.err = jpeg_std_error(&errors_);
        // Both this and `err` are set before the reader is created, which clears all the rest of
        // it.
        reader_.client_data = this;
        // The library's own handler would end the program.
        errors_.error_exit = [](j_common_ptr reader) { Fail(reader); };
        errors_.output_message = [](j_common_ptr) {};
        progress_.progress_monitor = [](j_common_ptr reader) {
            // Each round goes over the whole picture, and a small file has room for thousands.
            constexpr int mostRounds = 100;
            if (reinterpret_cast<j_decompress_ptr>(reader)->input_scan_number > mostRounds) Fail(reader);
        };
        // A jump back to here leaves `isOpen_` false, so `Measure` gives none.
        if (setjmp(failed_)) return;
        jpeg_create_decompress(&reader_);
        // Creating the reader would have wiped this, so it can't be set with the others above.
        reader_.progress = &progress_;
        jpeg_mem_src(&reader_, Bytes(file), file.size());
        isOpen_ = jpeg_read_header(&reader_, true) == JPEG_HEADER_OK;
    }
    ~JpegFile() { jpeg_destroy_decompress(&reader_); }
    JpegFile(const JpegFile&) = delete;

    std::optional<Size> Measure() const {
        return isOpen_ ? std::optional(Size{int(reader_.image_width), int(reader_.image_height)})
                       : std::nullopt;
    }
    bool Decode(Pixels& pixels) {
        // The constructor's mark died when the constructor returned, so a jump needs a new one
        // here.
        if (setjmp(failed_)) return false;
        // Reading the header chose a default, and starting fixes the choice: it can be changed
        // only in between.
        reader_.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&reader_);
        while (reader_.output_scanline < reader_.output_height) {
            // In a picture 10 pixels wide, row 3 begins at byte 3 * 10 * 4 = 120. Reading a row
            // moves `output_scanline` on, which ends the loop.
            JSAMPROW row = &pixels.rgba[std::size_t(reader_.output_scanline) * reader_.output_width * 4];
            jpeg_read_scanlines(&reader_, &row, 1);
        }
        return true;
    }

private:
    [[noreturn]] static void Fail(j_common_ptr reader) {
        std::longjmp(static_cast<JpegFile*>(reader->client_data)->failed_, 1);
    }

    jpeg_decompress_struct reader_{};
    jpeg_error_mgr errors_;
    jpeg_progress_mgr progress_{};
    std::jmp_buf failed_;
    bool isOpen_ = false;
};

// ---- WebP ----

class WebPFile {
public:
    explicit WebPFile(const std::string& file) : file_(file) {}

    std::optional<Size> Measure() const {
        Size size;
        const bool isOpen = WebPGetInfo(Bytes(file_), file_.size(), &size.width, &size.height);
        return isOpen ? std::optional(size) : std::nullopt;
    }
    bool Decode(Pixels& pixels) {
        WebPDecoderConfig config;
        if (!WebPInitDecoderConfig(&config)) return false;
        config.options.use_threads = 1;  // The player waits for atlases, and this halves the time.
        config.output.colorspace = MODE_RGBA;
        // The decoder writes straight into `pixels`, so it has no buffer of its own to be freed
        // afterwards.
        config.output.is_external_memory = 1;
        config.output.u.RGBA = {pixels.rgba.data(), pixels.width * 4, pixels.rgba.size()};
        return WebPDecode(Bytes(file_), file_.size(), &config) == VP8_STATUS_OK;
    }

private:
    // Not a copy: the file's bytes must outlive this reader.
    const std::string& file_;
};

// Lets the reader of the file's format work with it.
template <class Work>
auto Open(const std::string& file, Work work) {
    // `work` must return the same type for all three readers, as this function has one return
    // type.
    if (file.starts_with("\x89PNG")) {
        PngFile png(file);
        return work(png);
    }
    if (file.starts_with("\xFF\xD8")) {
        JpegFile jpeg(file);
        return work(jpeg);
    }
    // Whatever is neither of the two above lands here, and what isn't WebP fails in `Measure`.
    WebPFile webP(file);
    return work(webP);
}

}  // namespace

std::optional<Size> PictureFile::Measure(const std::string& file) {
    return Open(file, [](const auto& picture) { return picture.Measure(); });
}

Pixels PictureFile::Decode(const std::string& file) {
    return Open(file, [](auto& picture) {
        const auto size = picture.Measure();
        Pixels pixels = size ? Blank(*size) : Pixels();
        // Without a size `Decode` isn't tried at all. If it fails halfway, the rows it has filled
        // are thrown away with the rest.
        return size && picture.Decode(pixels) ? pixels : Pixels();
    });
}
