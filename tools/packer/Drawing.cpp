#include "Drawing.h"

#include <fmt/format.h>
#include <librsvg/rsvg.h>

#include <cmath>
#include <cstdlib>
#include <regex>

#include "PictureSet.h"
#include "Sources.h"

namespace {

RsvgHandle* Handle(const std::shared_ptr<void>& handle) { return static_cast<RsvgHandle*>(handle.get()); }

std::string Attribute(const std::string& tag, const std::string& name) {
    std::smatch found;
    const std::regex pattern("\\s" + name + "\\s*=\\s*[\"']([^\"']*)[\"']");
    return std::regex_search(tag, found, pattern) ? found[1].str() : "";
}

std::string MessageOf(GError* error) {
    std::string message = error ? error->message : "can't be drawn";
    g_clear_error(&error);
    return message;
}

}  // namespace

Drawing::Drawing(const std::filesystem::path& folder, const std::string& name, PictureSet& things) {
    const std::size_t mark = name.find('#');
    file_ = folder / name.substr(0, mark);
    if (mark != name.npos) part_ = name.substr(mark + 1);
    text_ = ReadFile(file_);
    CheckWhatCannotBeDrawn();
    InsertThings(things);

    GError* error = nullptr;
    const auto* bytes = reinterpret_cast<const guint8*>(text_.data());
    RsvgHandle* handle = rsvg_handle_new_from_data(bytes, text_.size(), &error);
    if (!handle) Refuse(MessageOf(error));
    handle_ = std::shared_ptr<void>(handle, g_object_unref);
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &sheetWidth_, &sheetHeight_))
        Refuse("its outermost element needs a width and a height");
    width_ = sheetWidth_, height_ = sheetHeight_;
    if (!part_.empty()) FindPart();
}

void Drawing::Refuse(const std::string& what) const { throw Refused(file_, part_, what); }

// librsvg leaves such shapes out without a word.
void Drawing::CheckWhatCannotBeDrawn() const {
    if (text_.find("<feDropShadow") != text_.npos)
        Refuse("feDropShadow can't be drawn; blur, offset and merge make the same shadow");
}

// Writes the pictures of things into the drawing: <image href="1f353" .../>.
void Drawing::InsertThings(PictureSet& things) {
    static const std::regex image("(<image[^>]*href\\s*=\\s*[\"'])([^\"']*)([\"'])");
    std::string text;
    auto end = text_.cbegin();
    for (std::sregex_iterator found(text_.begin(), text_.end(), image), none; found != none; ++found) {
        const std::string code = (*found)[2].str();
        if (code.starts_with("data:") || code.starts_with("#")) continue;
        const Picture picture = things.Find(code.substr(0, code.find('.')));
        if (picture.IsEmpty()) Refuse(fmt::format("there is no picture of a thing \"{}\"", code));
        const std::string png = picture.ToPng();
        gchar* letters = g_base64_encode(reinterpret_cast<const guchar*>(png.data()), png.size());
        text.append(end, (*found)[2].first).append("data:image/png;base64,").append(letters);
        g_free(letters);
        end = (*found)[2].second;
    }
    text_ = text.append(end, text_.cend());
}

void Drawing::FindPart() {
    static const std::regex element("<svg\\s[^>]*>");
    for (std::sregex_iterator found(text_.begin(), text_.end(), element), none; found != none; ++found) {
        const std::string tag = found->str();
        if (Attribute(tag, "id") != part_) continue;
        x_ = std::atof(Attribute(tag, "x").c_str());
        y_ = std::atof(Attribute(tag, "y").c_str());
        width_ = std::atof(Attribute(tag, "width").c_str());
        height_ = std::atof(Attribute(tag, "height").c_str());
        if (width_ <= 0 || height_ <= 0) Refuse("needs a width and a height");
        return;
    }
    Refuse("there is no <svg> with this id");
}

Picture Drawing::Draw(double scale) const {
    Picture picture(int(std::ceil(width_ * scale - 0.001)), int(std::ceil(height_ * scale - 0.001)));
    cairo_t* context = cairo_create(picture.Surface());
    cairo_scale(context, scale, scale);
    cairo_translate(context, -x_, -y_);
    const RsvgRectangle sheet{0, 0, sheetWidth_, sheetHeight_};
    GError* error = nullptr;
    const bool isDrawn = part_.empty() ? rsvg_handle_render_document(Handle(handle_), context, &sheet, &error)
                                       : rsvg_handle_render_layer(Handle(handle_), context,
                                                                  ("#" + part_).c_str(), &sheet, &error);
    cairo_destroy(context);
    cairo_surface_flush(picture.Surface());
    if (!isDrawn) Refuse(MessageOf(error));
    return picture;
}
