#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "debug/inspector/InspectorRow.h"

// Something that the inspector begins with. A line in any file, and nothing else has to know of it:
//
//     const InspectorRoot save("Purse", [] { return InspectorRow::Of("Purse", purse); });
struct InspectorRoot {
    InspectorRoot(std::string name, std::function<InspectorRow()> look);
    static const std::vector<const InspectorRoot*>& All();

    const std::string name;
    const std::function<InspectorRow()> look;  // May throw while the game hasn't got it yet.
};

// How it shows things; its first root.
struct InspectorOptions {
    int labelWidth = 250;
    int indentOffset = 15;
    int listBucketSize = 30;    // Longer lists are shown in groups.
    int showSearchAtSize = 10;  // Longer ones can be searched.
    bool sortFields = false;
    FIELDS(InspectorOptions, labelWidth, indentOffset, listBucketSize, showSearchAtSize, sortFields)
};

namespace Inspector {

using Path = std::vector<std::string>;  // The names of the rows from a root on.

extern InspectorOptions options;

// The row that is there now, or none.
std::optional<InspectorRow> Find(const Path& path);

// What of these rows is to be seen, in which order.
std::vector<InspectorRow> Choose(std::vector<InspectorRow> rows, const std::string& search);
// How many rows go into each group; all of them when they need none.
std::size_t GroupSize(std::size_t rows);
// A long name keeps its beginning and its end.
std::string Shorten(std::string name);

}  // namespace Inspector
