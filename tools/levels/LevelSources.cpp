/*
 * Loads the level table and the layouts from the content folder, and keeps the file of winning
 * taps beside the layouts. The table and layouts stay in the struct, while the taps are read from
 * the disk at each call and written back as a whole.
 */
#include "LevelSources.h"

#include <fmt/format.h>

#include <fstream>
#include <iterator>
#include <stdexcept>

#include "engine/data/FileWriter.h"
#include "engine/data/Json.h"
#include "tilegame/progression/formats/LayoutPicture.h"
#include "util/formats/ColumnText.h"

namespace fs = std::filesystem;

// Puts the file's path in front of whatever the reader throws, since a parser sees only text.
template <class Reader>
static auto ReadWith(const fs::path& file, Reader read) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error(file.string() + ": can't be read");
    try {
        return read(std::string(std::istreambuf_iterator<char>(stream), {}));
    } catch (const std::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

LevelSources LevelSources::Read(const fs::path& content) {
    LevelSources sources{.folder = content / "levels"};
    sources.table = ReadWith(content / "tables/Configs/Home/leveldata.json", [](const std::string& text) {
        return Json::Read<LevelTable>(text, {.mayComment = true});
    });
    for (const auto& entry : fs::directory_iterator(sources.folder)) {
        if (entry.path().extension() != ".layout") continue;
        const std::string name = entry.path().stem();
        const int number = std::stoi(name);
        // For "12-cat.layout", stoi stops at the dash and gives 12, and the shape is "cat".
        // Without a dash, npos + 1 wraps to 0 and the whole name is the shape.
        sources.shapes[name.substr(name.find('-') + 1)] = number;
        sources.layouts[number] = std::make_shared<M3LevelLayout>(ReadWith(entry.path(), ReadLayoutPicture));
    }
    return sources;
}

// A line for each level: its number, and then its tiles.
static fs::path TapsFile(const fs::path& folder) { return folder / "taps"; }

LevelSources::TapsOfLevels LevelSources::AllTaps() const {
    TapsOfLevels all;
    std::ifstream file(TapsFile(folder));
    // If the file can't be opened, the loop ends at once and the map is empty.
    for (std::string line; std::getline(file, line);) {
        const std::vector<int> numbers = ReadNumbers(line, ' ');
        all[numbers.at(0)].assign(numbers.begin() + 1, numbers.end());
    }
    return all;
}

void LevelSources::KeepTaps(const TapsOfLevels& all) const {
    std::string lines;
    // A level without taps gets no line. The file is replaced, so levels missing from the map lose
    // their taps: change what AllTaps gave.
    for (const auto& [level, taps] : all)
        if (!taps.empty()) lines += fmt::format("{} {}\n", level, fmt::join(taps, " "));
    FileWriter::Replace(TapsFile(folder), lines);
}

std::vector<int> LevelSources::Taps(int level) const { return AllTaps()[level]; }
