/*
 * Feeds subtitle files to the parser and compares the blocks that come out. Read turns the blocks
 * into one line of text, so that a whole file can be checked against a single string, while the
 * second test asks a parser for the block of a given moment.
 */
#include <gtest/gtest.h>

#include "deco/film/formats/CGSubtitleParser.h"

namespace {

// "index from-to text", one behind the other.
std::string Read(const std::string& file) {
    std::string all;
    for (const SubtitleBlock& block : CGSubtitleParser::Load(file)) {
        char times[60];
        std::snprintf(times, sizeof times, "%d %g-%g ", block.Index, block.From, block.To);
        all += times + block.Text + "|";
    }
    return all;
}

TEST(CGSubtitle, OddFilesAreReadAsFarAsTheyGo) {
    const std::string first = "1\n00:00:01,000 --> 00:00:02,500\n",
                      second = "2\n00:00:03,000 --> 00:00:04,000\n";
    // Each line of text keeps a "\r\n" if the file ended it, however it did so. A time may lack
    // its fraction: 01:02:03 is 3600 + 120 + 3 = 3723 seconds.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {first + "Hello\n\n" + second + "World", "1 1-2.5 Hello\r\n|2 3-4 World|"},
        {"\xEF\xBB\xBF" + first + "Hello", "1 1-2.5 Hello|"},
        {first + "A\r\nB\r\n\r\n", "1 1-2.5 A\r\nB\r\n|"},
        {"1\r00:00:01.000-->00:00:02.000\rMac\r", "1 1-2 Mac\r\n|"},
        {"\n\nNobody reads this\n" + first + "Hello", "1 1-2.5 Hello|"},
        {"1\n00:00 --> soon\n00:99:00 --> 01:00:00\n01:02:03 --> 01:02:04,5\nLate", "1 3723-3724.5 Late|"},
        {"1\n", ""},
        {first, "1 1-2.5 |"}};
    for (const auto& [file, blocks] : cases) EXPECT_EQ(Read(file), blocks) << file;
}

TEST(CGSubtitle, ComeAtTheirTime) {
    CGSubtitleParser parser(
        "1\n00:00:01,000 --> 00:00:02,500\nHello\n\n2\n00:00:03,000 --> 00:00:04,000\nWorld");
    // Before and between the blocks the answer is Blank, but after the last one it is null.
    EXPECT_EQ(parser.GetForTime(0.5), &SubtitleBlock::Blank);
    EXPECT_EQ(parser.GetForTime(1.2)->Index, 1);
    EXPECT_EQ(parser.GetForTime(2.6), &SubtitleBlock::Blank);
    EXPECT_EQ(parser.GetForTime(3)->Text, "World");
    EXPECT_FALSE(parser.GetForTime(4.5));
}

}  // namespace
