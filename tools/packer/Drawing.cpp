/*
 * Prepares an SVG drawing as text, parses it once with librsvg, then draws it on cairo pictures at
 * the scale asked for. The constructor does all checking and rewriting before the parser sees the
 * text, so DrawOn needs only the finished handle and size. For a part, the whole sheet stays in
 * the text, inside a frame as large as the part.
 */
#include "Drawing.h"

#include <fmt/format.h>
#include <librsvg/rsvg.h>

#include <cstdlib>
#include <string_view>

#include "PictureSet.h"
#include "Sources.h"
#include "Tags.h"

namespace packer {

namespace {

// atof needs a terminated string, hence the copy. Text that begins with no number counts as 0.
double Number(std::string_view text) { return std::atof(std::string(text).c_str()); }

// Takes over the error and frees it, so its text is copied first.
std::string MessageOf(GError* error) {
    std::string message = error ? error->message : "can't be drawn";
    g_clear_error(&error);
    return message;
}

}  // namespace

// The steps depend on their order: InsertThings takes the first svg element for the sheet itself,
// and FindPart then puts the frame in front of it.
Drawing::Drawing(const std::filesystem::path& folder, const std::string& name, PictureSet& things) {
    const std::size_t mark = name.find('#');
    file_ = folder / name.substr(0, mark);
    if (mark != name.npos) part_ = name.substr(mark + 1);
    text_ = ReadFile(file_);
    CheckWhatCannotBeDrawn();
    InsertThings(things);
    if (!part_.empty()) FindPart();

    GError* error = nullptr;
    const auto* bytes = reinterpret_cast<const guint8*>(text_.data());
    RsvgHandle* handle = rsvg_handle_new_from_data(bytes, text_.size(), &error);
    if (!handle) Refuse(MessageOf(error));
    handle_ = std::shared_ptr<RsvgHandle>(handle, g_object_unref);
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width_, &height_))
        Refuse("its outermost element needs a width and a height");
}

void Drawing::Refuse(const std::string& what) const { throw Refused(file_, part_, what); }

// librsvg leaves such shapes out without a word.
void Drawing::CheckWhatCannotBeDrawn() const {
    if (text_.find("<feDropShadow") != text_.npos)
        Refuse("feDropShadow can't be drawn; blur, offset and merge make the same shadow");
}

// Whether this place belongs to another part of the sheet. Pictures there would only have to be read in vain.
bool Drawing::IsElsewhere(std::size_t at) const {
    // The nearest svg that opens before this place decides. A place after that one has closed lies
    // on the sheet and is not elsewhere.
    const std::size_t begin = text_.rfind("<svg", at), end = text_.rfind("</svg>", at);
    if (part_.empty() || begin == text_.find("<svg") || (end != text_.npos && end > begin)) return false;
    const std::string_view tag = std::string_view(text_).substr(begin, text_.find('>', begin) - begin);
    return Attribute(tag, "id") != part_;
}

// Writes the pictures of things into the drawing: <image href="1f353" .../>.
void Drawing::InsertThings(PictureSet& things) {
    // Tags are views into text_, so the new text grows beside it and replaces it only after the
    // loop. For "1f353.png" the thing "1f353" is looked up, but the whole value gives way.
    std::string text;
    std::size_t done = 0;
    ForEachTag(text_, "image", [&](std::string_view tag) {
        const std::string_view code = Attribute(tag, "href");
        if (code.starts_with("data:") || IsElsewhere(std::size_t(tag.data() - text_.data()))) return;
        const std::string thing = things.FindAsText(code.substr(0, code.find('.')));
        if (thing.empty()) Refuse(fmt::format("there is no thing \"{}\"", code));
        const std::size_t at = std::size_t(code.data() - text_.data());
        text.append(text_, done, at - done).append(thing);
        done = at + code.size();
    });
    text_ = text.append(text_, done);
}

// Looks through a frame at this part alone. The sheet would do as well, but every soft edge then takes as
// much memory and time as all of it.
void Drawing::FindPart() {
    // A part at 100, 40 that is 200 by 80 gets a frame of 200 by 80 with the viewBox "100 40 200
    // 80": one unit stays one unit.
    std::string frame;
    ForEachTag(text_, "svg", [&](std::string_view tag) {
        if (!frame.empty() || Attribute(tag, "id") != part_) return;
        const auto number = [&](const char* name) { return Number(Attribute(tag, name)); };
        if (number("width") <= 0 || number("height") <= 0) Refuse("needs a width and a height");
        frame = fmt::format(
            R"(<svg xmlns="http://www.w3.org/2000/svg" width="{2}" height="{3}" viewBox="{0} {1} {2} {3}">)",
            number("x"), number("y"), number("width"), number("height"));
    });
    if (frame.empty()) Refuse("there is no <svg> with this id");
    // DrawOn asks for the part by its id, so only one element may have it.
    const std::string id = fmt::format(" id=\"{}\"", part_);
    if (text_.find(id) != text_.rfind(id)) Refuse("something else on the sheet has this id, too");
    text_.insert(text_.find("<svg"), frame).append("</svg>");
}

void Drawing::DrawOn(Picture& picture, double scale) const {
    cairo_t* context = cairo_create(picture.Surface());
    cairo_scale(context, scale, scale);
    // The frame is in units, as cairo already scales: at scale 2, a part of 200 by 80 covers 400
    // by 160 pixels.
    const RsvgRectangle frame{0, 0, width_, height_};
    GError* error = nullptr;
    const bool isDrawn = part_.empty() ? rsvg_handle_render_document(handle_.get(), context, &frame, &error)
                                       : rsvg_handle_render_layer(handle_.get(), context,
                                                                  ("#" + part_).c_str(), &frame, &error);
    cairo_destroy(context);
    cairo_surface_flush(picture.Surface());
    if (!isDrawn) Refuse(MessageOf(error));
}

}  // namespace packer
