/*
 * Holds the list of roots and finds the row that a path of names leads to, starting at a root and
 * asking row after row for its parts. It also settles what the page shows of a row's parts: which
 * ones match a search, in what order, in groups of what size and under how long a name.
 */
#include "debug/inspector/Inspector.h"

#include <algorithm>

#include "util/formats/Utf8.h"

namespace {

std::vector<const InspectorRoot*>& Roots() {
    static std::vector<const InspectorRoot*> roots;
    return roots;
}

// Numbers by their size, and before all words.
bool IsBefore(const InspectorRow& a, const InspectorRow& b) {
    const auto isNumber = [](const std::string& name) {
        return !name.empty() &&
               std::ranges::all_of(name, [](char letter) { return letter >= '0' && letter <= '9'; });
    };
    // More digits mean a larger number, so "9" comes before "10". With equal length the order of
    // the texts is that of the numbers.
    if (isNumber(a.name) && isNumber(b.name) && a.name.size() != b.name.size())
        return a.name.size() < b.name.size();
    return a.name < b.name;
}

}  // namespace

InspectorRoot::InspectorRoot(std::string name, std::function<InspectorRow()> look)
    : name(std::move(name)), look(std::move(look)) {
    Roots().push_back(this);
}

const std::vector<const InspectorRoot*>& InspectorRoot::All() { return Roots(); }

InspectorOptions Inspector::options;

std::optional<InspectorRow> Inspector::Find(const Path& path) {
    // An empty path throws here. Whatever look() throws is passed on to the caller as well.
    const auto root = std::ranges::find(Roots(), path.at(0), &InspectorRoot::name);
    if (root == Roots().end()) return {};
    InspectorRow row = (*root)->look();
    for (std::size_t i = 1; i < path.size(); ++i) {
        const std::vector<InspectorRow> parts = row.Parts();
        const auto part = std::ranges::find(parts, path[i], &InspectorRow::name);
        if (part == parts.end()) return {};
        // A copy, because the list that holds the part ends with this turn of the loop.
        row = *part;
    }
    return row;
}

std::vector<InspectorRow> Inspector::Choose(std::vector<InspectorRow> rows, const std::string& search) {
    // An empty search is found in any name and so keeps all rows. Capitals matter.
    std::erase_if(rows, [&](const InspectorRow& row) { return row.name.find(search) == row.name.npos; });
    if (options.sortFields) std::ranges::sort(rows, IsBefore);
    return rows;
}

std::size_t Inspector::GroupSize(std::size_t rows) {
    // At least 2, since with 1 the size below would never grow. With 30, up to 900 rows go into
    // groups of 30; 1000 rows give a size of 900, hence two groups, which are divided again when
    // opened.
    const std::size_t most = std::size_t(std::max(options.listBucketSize, 2));
    if (rows <= most) return rows;
    std::size_t size = most;
    while (most * size < rows) size *= most;
    return size;
}

std::string Inspector::Shorten(std::string name) {
    constexpr std::size_t longest = 27, end = 12;
    std::erase(name, '\n');
    std::vector<std::size_t> letters;  // Where each begins.
    for (std::size_t at = 0; at < name.size();
         at += std::max<std::size_t>(Utf8::CharacterLength(std::string_view(name).substr(at)), 1))
        letters.push_back(at);
    if (letters.size() <= longest) return name;
    return name.substr(0, letters[end]) + "..." + name.substr(letters[letters.size() - end]);
}
