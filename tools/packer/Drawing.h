#pragma once

#include <filesystem>
#include <string>

#include "Picture.h"

struct _RsvgHandle;

namespace packer {

class PictureSet;

// One of our own drawings, or a part of a sheet: "parts.svg#ui_panel" is the inner <svg id="ui_panel"> of
// parts.svg, with its own place, size and coordinates.
class Drawing {
public:
    // Refused when there is no such file or part, or when the drawing holds what can't be drawn.
    Drawing(const std::filesystem::path& folder, const std::string& name, PictureSet& things);

    // In canvas units.
    double Width() const { return width_; }
    double Height() const { return height_; }
    // Draws it from the picture's upper left corner on, with so many pixels a unit.
    void DrawOn(Picture& picture, double scale) const;

private:
    [[noreturn]] void Refuse(const std::string& what) const;
    void CheckWhatCannotBeDrawn() const;
    bool IsElsewhere(std::size_t at) const;
    void InsertThings(PictureSet& things);
    void FindPart();

    std::filesystem::path file_;
    std::string part_;
    std::string text_;
    std::shared_ptr<_RsvgHandle> handle_;
    double width_ = 0, height_ = 0;
};

}  // namespace packer
