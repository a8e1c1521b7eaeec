/*
 * Checks how a text of notes is read and how it sounds once rendered. One half of the tests
 * compares the notes from ReadNotes as short strings, or the message of a NotesError with its file
 * and line. The other half has RenderNotes write an Ogg file, decodes it again with libvorbisfile
 * and measures peak, energy and length of the samples. The fixture gives both a folder of their
 * own and writes the texts there.
 */
#include "packer/Notes.h"

#include <gmock/gmock.h>
#include <unistd.h>
#include <vorbis/vorbisfile.h>

#include <cmath>
#include <fstream>
#include <numeric>
#include <span>

#include "packer/Music.h"

namespace packer {
namespace {

using testing::HasSubstr;

class NotesTest : public testing::Test {
protected:
    NotesTest() { std::filesystem::create_directories(folder_); }
    ~NotesTest() override { std::filesystem::remove_all(folder_); }

    // The default name matters to other tests: errors are expected to begin with "piece.notes",
    // and a text that says "as piece" refers to itself.
    std::filesystem::path Write(const std::string& text, const std::string& name = "piece") {
        const auto file = folder_ / (name + ".notes");
        std::ofstream(file) << text;
        return file;
    }

    std::string ErrorOf(const std::string& text) {
        try {
            RenderNotes(Write(text), folder_ / "piece.ogg");
        } catch (const NotesError& error) {
            return error.what();
        }
        return "no error";
    }

    // The notes as "key@beat+length", at 60 beats a minute.
    std::string Played(const std::string& text) {
        // At this tempo a beat lasts a second, so starts and lengths read the same in either unit.
        std::string notes;
        for (const auto& note : ReadNotes(Write("tempo 60\n" + text)).notes) {
            std::ostringstream out;
            out << note.key << '@' << note.start << '+' << note.length << ' ';
            notes += out.str();
        }
        return notes;
    }

    const std::filesystem::path folder_ =
        std::filesystem::path(testing::TempDir()) / ("notes" + std::to_string(getpid()));
};

TEST_F(NotesTest, ABarIsSharedByWhatStandsInIt) {
    // The four beats of a bar are split evenly among its items. Here "-" holds C4 for a second
    // beat, "." is a rest, and the bracket shares one beat between E and G. A note without an
    // octave follows the one before, so E is 64.
    EXPECT_EQ(Played("Harp | C4 - . [E G] |"), "60@0+2 64@3+0.5 67@3.5+0.5 ");
    EXPECT_EQ(Played("Harp | C4+Eb+G# . |"), "60@0+2 63@0+2 68@0+2 ");
    // Two items get two beats each. C4 is held for 4 + 2 beats, and "%" repeats "- B3", so the
    // first B3 lasts 2 + 2 and another begins at beat 10.
    EXPECT_EQ(Played("Harp | C4 | - B3 | % |"), "60@0+6 59@6+4 59@10+2 ") << "held over a bar line";
    EXPECT_EQ(Played("beats 2\nraise 12\nHarp | C4 . |\nHarp | C |"), "72@0+1 72@2+2 ");
}

TEST_F(NotesTest, SectionsAreVariedAndPlayedInOrder) {
    // The single bar of the bass is repeated under both bars of the tune. Section B takes
    // everything from A, and "tune 2" replaces just the second bar, so 72 returns at beat 2 and
    // E5, 76, stands at beat 3.
    EXPECT_EQ(Played("beats 1\n"
                     "voice tune: Harp\nvoice bass: Harp\n"
                     "section A\ntune | C5 | D |\nbass | C2 |\n"
                     "section B like A\ntune 2 | E5 |\n"
                     "play A B"),
              "72@0+1 36@0+1 74@1+1 36@1+1 72@2+1 36@2+1 76@3+1 36@3+1 ");
}

TEST_F(NotesTest, AVoiceDoublesAnotherUnlessItHasItsOwnBars) {
    // In A the glow has no bars and plays the tune's 72 with it. In B its own C4, 60, takes the
    // place of the doubling.
    EXPECT_EQ(Played("beats 1\n"
                     "voice tune: Harp\nvoice glow: Harp, doubles tune\n"
                     "section A\ntune | C5 |\n"
                     "section B\ntune | D5 |\nglow | C4 |\n"
                     "play A B"),
              "72@0+1 72@0+1 74@1+1 60@1+1 ");
}

TEST_F(NotesTest, AnotherFileIsPlayedWithChanges) {
    Write("tempo 60\nHarp | C4 |", "other");
    EXPECT_EQ(Played("as other\nraise 2"), "62@0+4 ");
}

TEST_F(NotesTest, AMistakeIsNamedWithItsLine) {
    // Lines count from 1 and include comments and empty ones. A text without bars has no line to
    // blame and is reported with 0.
    const struct {
        std::string text, error;
    } cases[] = {
        {"", ":0: there is not a single bar"},
        {"\nHarp | C4 H |", ":2: \"H\" is no note"},
        {"Harp | C |", ":1: the first note of a voice needs its octave"},
        {"Harp | C4 [E G |", ":1: a \"[\" without its \"]\""},
        {"Harp | C4 E] G |", ":1: a \"]\" without its \"[\""},
        {"Harp | C4 | |", ":1: an empty bar"},
        {"Harp | % |", ":1: there is no bar before"},
        {"Harp | C4 | D4", ":1: the last bar has no bar line"},
        {"// A harp.\nHarpp | C4 |", ":2: there is no instrument \"Harpp\""},
        {"Temple Blocks | C4 C6 |", ":1: Temple Blocks has no C6"},
        {"tempo fast", ":1: \"fast\" should be a number"},
        {"temper 90", ":1: \"temper\" is neither"},
        {"voice tune: Harp, loud 3", ":1: a voice has no \"loud\""},
        {"voice tune: Harp, doubles bass", ":1: there is no voice \"bass\" yet"},
        {"voice a: Harp\nvoice b: Harp\n\na | C4 | D | E |\nb | C4 | D |", ":4: \"b\" has 2 bars"},
        {"section A\nHarp | C4 |\nplay A B", ":3: there is no section \"B\""},
        {"section A\nHarp | C4 |\nsection B like C", ":3: there is no section \"C\""},
        {"as nobody", ":1: there are no notes \"nobody\""},
        {"\nas piece", ":2: the files refer to each other in a circle"},
    };
    for (const auto& [text, error] : cases)
        EXPECT_THAT(ErrorOf(text), HasSubstr("piece.notes" + error)) << text;
}

// What a player hears of an Ogg file: left and right in turn.
std::vector<float> Heard(const std::filesystem::path& file) {
    // A file that can't be opened gives an empty list. The library owns the buffers behind `ears`,
    // so the samples are copied before the next read.
    OggVorbis_File vorbis;
    if (ov_fopen(file.c_str(), &vorbis) != 0) return {};
    std::vector<float> samples;
    float** ears;
    int part;
    while (const long count = ov_read_float(&vorbis, &ears, 4096, &part))
        for (long i = 0; i < count; ++i) samples.insert(samples.end(), {ears[0][i], ears[1][i]});
    ov_clear(&vorbis);
    return samples;
}

float Peak(std::span<const float> samples) {
    float peak = 0;
    for (float sample : samples) peak = std::max(peak, std::abs(sample));
    return peak;
}

TEST_F(NotesTest, ASoundBeginsAtOnceAndAsLoudAsOthers) {
    const auto Render = [&](const std::string& notes) {
        RenderNotes(Write(notes), folder_ / "sound.ogg");
        return Heard(folder_ / "sound.ogg");
    };
    // The sum of squares, which follows loudness better than a single peak does.
    const auto Energy = [](const std::vector<float>& samples) {
        return std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0f);
    };
    // The bar starts with two beats of rest, which is two seconds. The check of the first
    // hundredth passes only if that silence is left out of the file.
    const auto hard = Render("tempo 60\nvoice a: Marimba, touch 90\na | . C5 |");
    const auto soft = Render("tempo 60\nvoice a: Marimba, touch 20, volume 40\na | . C5 |");
    const auto quieter = Render("tempo 60\nlevel -6\ncut 0.25\nMarimba | . C5 |");

    // 480 frames of 48000 a second, with two samples each, are 960 floats.
    constexpr std::size_t hundredth = 2 * 480;
    EXPECT_GT(Peak(std::span(hard).first(hundredth)), Peak(hard) / 4);
    EXPECT_NEAR(Energy(hard) / Energy(soft), 1, 0.3);
    // Six decibels less are about a quarter of the energy, as 10 to the power of 0.6 is 3.98. The
    // cut at 0.25 seconds gives the 25 hundredths below.
    EXPECT_NEAR(Energy(hard) / Energy(quieter), 4, 1.2);
    EXPECT_EQ(quieter.size(), 25 * hundredth);
}

TEST_F(NotesTest, OneHardStrokeDoesNotMakeATuneSoft) {
    // The wood has eight bars and strikes at most on the first beat. The second half is therefore
    // the tune alone, and its peak may hardly differ between a stroke and a rest there.
    const auto SecondHalf = [&](const std::string& stroke) {
        RenderNotes(Write("tempo 240\nloop\nvoice wood: drum Claves, touch 100\nvoice tune: Harp, volume 70\n"
                          "wood | " +
                          stroke + " . . . | . | . | . | . | . | . | . |\ntune | C4 E G E |"),
                    folder_ / "loop.ogg");
        const auto samples = Heard(folder_ / "loop.ogg");
        EXPECT_LE(Peak(samples), 0.55f);
        return Peak(std::span(samples).last(samples.size() / 2));
    };
    EXPECT_NEAR(SecondHalf("x") / SecondHalf("."), 1, 0.25);
}

TEST_F(NotesTest, ALoopHasNoSeam) {
    const auto notes = Write("tempo 120\nloop\nMusic Box | . . . C5 |");
    RenderNotes(notes, folder_ / "loop.ogg");
    const auto samples = Heard(folder_ / "loop.ogg");
    // Four beats at 120 a minute last two seconds: 2 ears times 2 seconds times 48000. The ringing
    // after the end must not lengthen the file.
    ASSERT_EQ(samples.size(), 2 * 2 * 48000);
    EXPECT_LE(Peak(samples), 0.55f);

    // The last note rings on over the beginning, and the wave goes on where it was.
    EXPECT_GT(Peak(std::span(samples).first(4800)), 0.02f);
    // The widest step between neighbours in the left ear over the last 50 milliseconds. Samples of
    // one ear lie two apart. The step from the last frame back to the first may not exceed it, or
    // the loop would click.
    float widest = 0;
    for (std::size_t i = samples.size() - 4800; i + 2 < samples.size(); i += 2)
        widest = std::max(widest, std::abs(samples[i + 2] - samples[i]));
    EXPECT_LE(std::abs(samples.front() - samples[samples.size() - 2]), widest);

    RenderNotes(notes, folder_ / "again.ogg");
    EXPECT_EQ(samples, Heard(folder_ / "again.ogg")) << "the same notes gave another sound";
}

}  // namespace
}  // namespace packer
