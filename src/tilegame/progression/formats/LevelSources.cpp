/*
 * Loads the level table and the .layout files of a content folder, and reads or writes the winning
 * taps beside those layouts. Read goes through ReadWith, which puts the file's name before the
 * error that a reader throws. Taps aren't loaded with the rest: Taps and KeepTaps go to the disk
 * at each call.
 */
#include "tilegame/progression/formats/LevelSources.h"

#include <fmt/format.h>

#include <fstream>
#include <iterator>
#include <stdexcept>

#include "engine/data/Json.h"
#include "tilegame/progression/formats/LayoutPicture.h"

namespace fs = std::filesystem;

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
    for (const auto& entry : fs::directory_iterator(sources.folder))
        if (entry.path().extension() == ".layout")
            sources.layouts[std::stoi(entry.path().stem())] =
                std::make_shared<M3LevelLayout>(ReadWith(entry.path(), ReadLayoutPicture));
    return sources;
}

static fs::path TapsFile(const fs::path& folder, int level) { return folder / fmt::format("{}.taps", level); }

std::vector<int> LevelSources::Taps(int level) const {
    std::ifstream stream(TapsFile(folder, level));
    // A missing file leaves the stream failed, which yields an empty list; reading also ends at
    // the first text that is no number.
    return {std::istream_iterator<int>(stream), {}};
}

void LevelSources::KeepTaps(int level, const std::vector<int>& taps) const {
    std::ofstream stream(TapsFile(folder, level));
    // Fifteen numbers go on a line; Taps skips spaces and line breaks alike.
    for (std::size_t i = 0; i < taps.size(); ++i) stream << taps[i] << ((i + 1) % 15 ? ' ' : '\n');
    stream << '\n';
}
