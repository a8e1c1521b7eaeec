/*
 * Turns subtitle text into timed blocks and tells which one is due. Load cuts the text into lines
 * and walks them through three states, index, time and words, until an empty line closes the
 * block. GetForTime then moves through the blocks in the order of the file, so it must be asked
 * with times that don't go back.
 */
#include "deco/film/formats/CGSubtitleParser.h"

#include <optional>
#include <utility>

namespace {

constexpr const char* lineEnd = "\r\n";

// Whole lines, whichever way they end; empty ones count.
std::vector<std::string> LinesOf(const std::string& text) {
    std::vector<std::string> lines(1);
    // A byte order mark at the start is skipped; left in, it would keep the first line from being
    // read as a number.
    for (std::size_t i = text.starts_with("\xEF\xBB\xBF") ? 3 : 0; i < text.size(); ++i) {
        if (text[i] != '\r' && text[i] != '\n') {
            lines.back() += text[i];
            continue;
        }
        // The pair "\r\n" is one line end. Taken as two, it would put an empty line after each
        // line and close blocks too early.
        if (text.compare(i, 2, lineEnd) == 0) ++i;
        lines.emplace_back();
    }
    return lines;
}

// The number, if that is all there is.
std::optional<int> ReadIndex(const std::string& line) {
    int index = 0, end = 0;
    // %n tells how far the reading came, spaces at the end included. So "12 " is taken, while
    // "12a" stops at 2 of 3 letters and is refused.
    if (std::sscanf(line.c_str(), "%d %n", &index, &end) != 1 || std::size_t(end) != line.size()) return {};
    return index;
}

// Hours, minutes and seconds: "00:00:01.500".
std::optional<double> ReadTime(const std::string& text) {
    int hours = 0, minutes = 0, end = 0;
    double seconds = 0;
    const bool isRead = std::sscanf(text.c_str(), "%d:%d:%lf %n", &hours, &minutes, &seconds, &end) == 3;
    if (!isRead || std::size_t(end) != text.size() || hours < 0 || minutes < 0 || minutes > 59) return {};
    // Written as a negation so that "nan", which %lf can read, is refused as well.
    if (!(seconds >= 0 && seconds < 60)) return {};
    // "00:01:02.500" gives 0 + 60 + 2.5 = 62.5.
    return hours * 3600 + minutes * 60 + seconds;
}

std::optional<std::pair<double, double>> ReadTimes(std::string line) {
    // SubRip puts a comma before the milliseconds, while ReadTime wants a point.
    for (char& letter : line)
        if (letter == ',') letter = '.';
    const auto arrow = line.find("-->");
    if (arrow == line.npos) return {};
    const auto from = ReadTime(line.substr(0, arrow)), to = ReadTime(line.substr(arrow + 3));
    if (!from || !to) return {};
    return std::pair(*from, *to);
}

}  // namespace

const SubtitleBlock SubtitleBlock::Blank;

std::vector<SubtitleBlock> CGSubtitleParser::Load(const std::string& text) {
    enum class ReadState { Index, Time, Text } state = ReadState::Index;
    std::vector<SubtitleBlock> blocks;
    int index = 0;
    std::pair<double, double> times;
    std::string words;
    const std::vector<std::string> lines = LinesOf(text);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const std::string& line = lines[i];
        if (state == ReadState::Index) {
            // A line that doesn't fit is passed over and the state stays, so stray empty lines
            // between blocks do no harm.
            if (const auto read = ReadIndex(line)) index = *read, state = ReadState::Time;
        } else if (state == ReadState::Time) {
            if (const auto read = ReadTimes(line)) times = *read, state = ReadState::Text;
        } else {
            if (!words.empty()) words += lineEnd;
            words += line;
            // The last line of the text closes its block even if it isn't empty. An empty one has
            // added a line end to the words by now, which Key cuts off again.
            if (!line.empty() && i + 1 < lines.size()) continue;
            blocks.emplace_back(index, times.first, times.second, std::exchange(words, {}));
            state = ReadState::Index;
        }
    }
    return blocks;
}

const SubtitleBlock* CGSubtitleParser::GetForTime(double seconds) {
    if (next_ < m_Subtitles_.size() && m_Subtitles_[next_].To <= seconds) ++next_;
    if (next_ == m_Subtitles_.size()) return nullptr;
    const SubtitleBlock& block = m_Subtitles_[next_];
    // A block from 1.0 to 2.5 is blank at 0.9 and shown from 1.0 on; at 2.5 it counts as over.
    return seconds < block.From ? &SubtitleBlock::Blank : &block;
}
