/*
 * Turns a drawn board into tile positions. The text is split into layers of numbered lines; in
 * each layer the leftmost character left in a line must begin a tile, which is then wiped out of
 * its two lines, until only spaces remain. The finished board is checked, and then all layers are
 * moved together, so they keep their places above each other.
 */
#include "tilegame/progression/formats/LayoutPicture.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

static constexpr std::string_view Upper = "[  ]", Lower = "[__]";

namespace {

// One line of the drawing, from which the tiles are taken one by one.
struct Line {
    int number;
    std::string text;

    // Wipes what it has taken, so that the next search finds the next tile. Without a match the
    // line stays as it is.
    bool Take(std::size_t column, std::string_view part) {
        if (text.compare(column, part.size(), part) != 0) return false;
        text.replace(column, part.size(), part.size(), ' ');
        return true;
    }
};

}  // namespace

static std::vector<std::vector<Line>> SplitLayers(std::string_view text) {
    std::vector<std::vector<Line>> layers(1);
    // Remarks and separators are counted too, so an error names the line as it stands in the text.
    for (int number = 1; !text.empty(); ++number) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.starts_with("//")) continue;
        if (line.starts_with("----"))
            layers.emplace_back();
        else
            layers.back().push_back({number, std::string(line)});
    }
    return layers;
}

static M3LevelLayer ReadLayer(std::vector<Line> lines) {
    M3LevelLayer layer;
    for (std::size_t row = 0; row < lines.size(); ++row) {
        for (std::size_t column; (column = lines[row].text.find_first_not_of(' ')) != std::string::npos;) {
            // The lower half must stand right below the upper one. The length is tested first
            // because compare throws when the column lies beyond the end of a line.
            const bool isTile = column % 2 == 0 && lines[row].Take(column, Upper) && row + 1 < lines.size() &&
                                column < lines[row + 1].text.size() && lines[row + 1].Take(column, Lower);
            if (!isTile)
                throw std::runtime_error(
                    fmt::format("line {}, column {}: no tile begins here", lines[row].number, column + 1));
            // A tile is four characters by two lines, thus 100 by 100 units. Column 2 in row 1
            // gives 50, -50: y falls from line to line.
            layer.t.push_back({int(column) * 25, int(row) * -50});
        }
    }
    return layer;
}

// The origin lies in the middle of the drawing, so that the order of the tiles in depth is the same for all.
static void Centre(M3LevelLayout& layout) {
    for (int axis : {0, 1}) {
        // These start beyond any coordinate to be expected, so the first tile replaces both.
        int low = 1 << 20, high = -low;
        for (const M3LevelLayer& layer : layout.l)
            for (const auto& tile : layer.t)
                low = std::min(low, tile[axis]), high = std::max(high, tile[axis]);
        for (M3LevelLayer& layer : layout.l)
            for (auto& tile : layer.t) tile[axis] -= (low + high) / 2;
    }
}

M3LevelLayout ReadLayoutPicture(std::string_view text) {
    M3LevelLayout layout;
    for (auto& lines : SplitLayers(text)) layout.l.push_back(ReadLayer(std::move(lines)));
    if (const std::string fault = layout.Fault(); !fault.empty()) throw std::runtime_error(fault);
    Centre(layout);
    return layout;
}
