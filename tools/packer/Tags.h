#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace packer {

// Drawings are read as text where only their frame counts: what is on a sheet, and where.

// The value of an element's attribute, as a part of the tag; empty when it has none.
std::string_view Attribute(std::string_view tag, std::string_view name);
// Calls `visit` with each tag of this element, as a part of the text.
void ForEachTag(const std::string& text, std::string_view element,
                const std::function<void(std::string_view tag)>& visit);
// An attribute of several numbers, with blanks or commas between them.
std::vector<float> Numbers(std::string_view text);

}  // namespace packer
