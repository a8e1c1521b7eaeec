#pragma once

#include <string>
#include <vector>

// A line under a film, and when it is read. Times are seconds since the film's beginning.
struct SubtitleBlock {
    int Index = 0;
    double Length = 0, From = 0, To = 0;
    std::string Text;

    SubtitleBlock() = default;
    SubtitleBlock(int index, double from, double to, std::string text)
        : Index(index), Length(to - from), From(from), To(to), Text(std::move(text)) {}
    // The text without the line end that closes it in the file.
    std::string Key() const { return Text.substr(0, Text.find_last_not_of("\r\n ") + 1); }
    // Shown while nobody speaks.
    static const SubtitleBlock Blank;
};

// The subtitles of a film, as SubRip files have them:
//
//     1
//     00:00:01,000 --> 00:00:02,500
//     &key.UI_film_moving_day
//
// Blocks that are over are forgotten, so a parser serves one showing.
class CGSubtitleParser {
public:
    explicit CGSubtitleParser(const std::string& text) : m_Subtitles_(Load(text)) {}

    static std::vector<SubtitleBlock> Load(const std::string& text);
    // What is to be read at this time; none once all is over. It stays good for as long as the parser.
    const SubtitleBlock* GetForTime(double seconds);

private:
    std::vector<SubtitleBlock> m_Subtitles_;
    std::size_t next_ = 0;  // All before it are over.
};
