/*
 * Turns the text of a notes file into a Piece, a list of notes timed in seconds. A Reader takes
 * the file line by line: settings change its fields, lines of bars become strikes whose places are
 * fractions of a bar. Only Play turns fractions into seconds, once reading is over, so tempo,
 * beats, swing, looseness and raise hold for the whole piece with the value they have at the end,
 * wherever they are written. Files named by "as" go through the same Reader and leave their voices
 * and sections in it. A Reader serves for one piece, since Play moves the result out.
 */
#include "Notes.h"
#include "engine/data/NumberIn.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <map>
#include <optional>
#include <random>
#include <sstream>
#include <tuple>

namespace packer {

NotesError::NotesError(const std::filesystem::path& file, int line, const std::string& what)
    : std::runtime_error(fmt::format("{}:{}: {}", file.string(), line, what)) {}

namespace {

// What begins at one moment of a bar; places and lengths are parts of the bar. A rest has no keys.
struct Strike {
    // In "G4 - A B" the three strikes lie at 0, 0.5 and 0.75, with lengths 0.5, 0.25 and 0.25.
    double at;
    double length;
    std::vector<int> keys;
    double accent;
};

struct Bar {
    std::vector<Strike> strikes;
    // For "- - A B" this is 0.5; a bar of nothing but "-" has 1 here and no strikes.
    double held = 0;  // How far the last note of the bar before reaches into this one.
};

// The bars of each voice.
using Section = std::map<int, std::vector<Bar>>;

// Gives at least one part, even for an empty text, and keeps empty parts between separators.
// Callers rely on this when they take front(), back() or parts[0] without a check.
std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    std::size_t from = 0;
    for (std::size_t to; (to = text.find(separator, from)) != text.npos; from = to + 1)
        parts.emplace_back(text.substr(from, to - from));
    parts.emplace_back(text.substr(from));
    return parts;
}

std::string Trimmed(std::string_view text) {
    const auto from = text.find_first_not_of(" \t\r");
    if (from == text.npos) return "";
    return std::string(text.substr(from, text.find_last_not_of(" \t\r") - from + 1));
}

std::vector<std::string> Words(const std::string& text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

// Reads one file, line by line, and then lays its sections out in time.
class Reader {
public:
    void Read(const std::filesystem::path& file);
    Piece Play();

private:
    [[noreturn]] void Fail(const std::string& what) const { throw NotesError(piece_.file, line_, what); }

    void ReadLine(const std::string& text);
    void ReadSetting(const std::string& word, const std::string& rest);
    void ReadVoice(const std::string& text);
    void ReadSection(const std::vector<std::string>& words);
    void ReadBars(const std::string& text);
    Bar ReadBar(const std::string& text);
    void ReadGroup(const std::vector<std::string>& marks, std::size_t from, std::size_t to, double at,
                   double length, Bar& bar);
    int ReadKey(const std::string& name);
    double ReadNumber(const std::string& text, double least, double most) const;
    int FindVoice(const std::string& name) const;

    std::size_t BarsOf(const std::string& name, const Section& section);
    void PlayBars(int voice, const std::vector<Bar>& bars, std::size_t count, double beat);
    void PlayStrike(int voice, const Strike& strike, double beat, std::vector<std::size_t>& played);
    double Seconds(double beat) const;
    // Above 0 and up to 1, as minstd_rand yields no 0. Each call moves the generator on, so one
    // call more or less changes the draws after it.
    double Chance() { return double(hand_()) / double(hand_.max()); }

    Piece piece_;
    int line_ = 0;
    int depth_ = 0;
    double tempo_ = 90;
    double beats_ = 4;
    double swing_ = 50;
    double loose_ = 0;
    double raise_ = 0;

    std::map<std::string, Section> sections_;
    std::map<std::string, int> sectionLines_;
    std::string section_;
    std::map<int, std::size_t> nextBar_;  // Where each voice goes on writing in the current section.
    std::map<int, int> octaves_;
    // The octave of the last note read, below 0 while there is none. ReadBars loads it from
    // octaves_ and stores it back, because lines of different voices alternate.
    int octave_ = -1;
    std::vector<std::string> order_;
    int orderLine_ = 0;
    std::minstd_rand hand_{7};  // The same notes always give the same sound.
};

void Reader::Read(const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) Fail("can't read " + file.string());
    piece_.file = file;
    line_ = 0;
    for (std::string text; std::getline(in, text);) {
        ++line_;
        text = Trimmed(std::string_view(text).substr(0, text.find("//")));
        if (!text.empty()) ReadLine(text);
    }
}

void Reader::ReadLine(const std::string& text) {
    if (text.find('|') != text.npos) return ReadBars(text);
    const auto space = std::min(text.find(' '), text.size());
    ReadSetting(text.substr(0, space), Trimmed(std::string_view(text).substr(space)));
}

void Reader::ReadSetting(const std::string& word, const std::string& rest) {
    if (word == "tempo") {
        tempo_ = ReadNumber(rest, 20, 1000);
    } else if (word == "beats") {
        beats_ = ReadNumber(rest, 0.25, 32);
    } else if (word == "swing") {
        swing_ = ReadNumber(rest, 25, 75);
    } else if (word == "loose") {
        loose_ = ReadNumber(rest, 0, 50);
    } else if (word == "level") {
        piece_.level = ReadNumber(rest, -40, 12);
    } else if (word == "room") {
        piece_.room = ReadNumber(rest, 0, 100);
    } else if (word == "cut") {
        piece_.cut = ReadNumber(rest, 0.02, 60);
    } else if (word == "raise") {
        // Adds up where tempo and the like replace: "raise 3" behind an "as" of a file with "raise
        // 2" moves everything up by 5.
        raise_ += ReadNumber(rest, -48, 48);
    } else if (word == "loop" && rest.empty()) {
        piece_.loops = true;
    } else if (word == "voice") {
        ReadVoice(rest);
    } else if (word == "section") {
        ReadSection(Words(rest));
    } else if (word == "play") {
        order_ = Words(rest);
        orderLine_ = line_;
    } else if (word == "as") {
        // Copies, since the inner Read writes to both fields. The voices, sections and settings it
        // leaves behind stay, and bars written below go on after its last ones unless their line
        // gives a number.
        const auto file = piece_.file;
        const int line = line_;
        const auto other = file.parent_path() / (rest + ".notes");
        // Ends a circle by depth: eight files may be nested, and a ninth is refused, circle or
        // not.
        if (++depth_ > 8) Fail("the files refer to each other in a circle");
        if (!std::filesystem::exists(other))
            Fail(fmt::format("there are no notes \"{}\" beside this file", rest));
        piece_.others.push_back(other);
        Read(other);
        --depth_;
        piece_.file = file;
        line_ = line;
    } else {
        Fail(fmt::format("\"{}\" is neither a setting nor a line of bars", word));
    }
}

void Reader::ReadVoice(const std::string& text) {
    const auto colon = text.find(':');
    if (colon == text.npos) Fail("a voice is written as \"voice tune: Marimba, volume 80\"");
    Voice voice;
    voice.name = Trimmed(std::string_view(text).substr(0, colon));
    voice.line = line_;
    const int known = FindVoice(voice.name);
    // After an "as" a known name is a replacement and no slip, so it is refused only where no
    // other file was taken in.
    if (known >= 0 && piece_.others.empty()) Fail(fmt::format("there is a voice \"{}\" already", voice.name));

    const auto parts = Split(std::string_view(text).substr(colon + 1), ',');
    voice.instrument = Trimmed(parts[0]);
    for (std::size_t i = 1; i < parts.size(); ++i) {
        const auto words = Words(parts[i]);
        if (words.size() != 2) Fail(fmt::format("\"{}\" is no setting of a voice", Trimmed(parts[i])));
        if (words[0] == "volume") {
            voice.volume = ReadNumber(words[1], 0, 100);
        } else if (words[0] == "touch") {
            voice.touch = ReadNumber(words[1], 1, 100);
        } else if (words[0] == "left") {
            voice.left = ReadNumber(words[1], 0, 100);
        } else if (words[0] == "right") {
            voice.left = -ReadNumber(words[1], 0, 100);
        } else if (words[0] == "roll") {
            voice.roll = ReadNumber(words[1], 0, 500);
        } else if (words[0] == "doubles") {
            // The other voice must be named further up. Its index stays good, because voices are
            // only appended or replaced in their place.
            voice.doubles = FindVoice(words[1]);
            if (voice.doubles < 0) Fail(fmt::format("there is no voice \"{}\" yet", words[1]));
        } else {
            Fail(fmt::format("a voice has no \"{}\"", words[0]));
        }
    }
    // Takes the old place, as bars are stored by the index of their voice. The settings start
    // afresh; none carry over from the voice replaced.
    if (known >= 0)
        piece_.voices[known] = std::move(voice);
    else
        piece_.voices.push_back(std::move(voice));
}

void Reader::ReadSection(const std::vector<std::string>& words) {
    const bool isCopy = words.size() == 3 && words[1] == "like";
    if (words.size() != 1 && !isCopy) Fail("a section is written as \"section B\" or \"section B like A\"");
    if (sections_.contains(words[0])) Fail(fmt::format("there is a section \"{}\" already", words[0]));
    if (isCopy && !sections_.contains(words[2])) Fail(fmt::format("there is no section \"{}\"", words[2]));
    section_ = words[0];
    sections_[section_] = isCopy ? sections_[words[2]] : Section();
    sectionLines_[section_] = line_;
    // Each voice writes from its first bar again, over what was copied, and needs an octave on its
    // first note.
    nextBar_.clear();
    octaves_.clear();
}

void Reader::ReadBars(const std::string& text) {
    auto parts = Split(text, '|');
    std::string name = Trimmed(parts.front());
    if (name.empty()) Fail("who plays this? A line of bars begins with the name of a voice");
    if (!Trimmed(parts.back()).empty()) Fail("the last bar has no bar line behind it");

    std::optional<std::size_t> from;
    // The whole name is tried first, so a voice that is itself called "tune 3" isn't taken for bar
    // 3 of "tune".
    int voice = FindVoice(name);
    const auto space = name.rfind(' ');
    if (voice < 0 && space != name.npos) {
        const int numbered = FindVoice(Trimmed(std::string_view(name).substr(0, space)));
        if (numbered >= 0) {
            voice = numbered;
            from = std::size_t(ReadNumber(name.substr(space + 1), 1, 999)) - 1;
        }
    }
    if (voice < 0) {
        voice = int(piece_.voices.size());
        piece_.voices.push_back({.name = name, .instrument = name, .line = line_});
    }

    auto& bars = sections_[section_][voice];
    sectionLines_.try_emplace(section_, line_);
    auto& next = nextBar_[voice];
    if (from) next = *from;
    octave_ = octaves_.contains(voice) ? octaves_[voice] : -1;
    for (std::size_t i = 1; i + 1 < parts.size(); ++i, ++next) {
        const std::string bar = Trimmed(parts[i]);
        // A "%" is copied at once, so a later change to the bar before doesn't reach it; that bar
        // has to exist already.
        if (bar == "%" && (next == 0 || next > bars.size()))
            Fail("there is no bar before this one to repeat");
        // A line that starts beyond the end leaves silent bars between: "tune 5" after two bars
        // makes bars 3 and 4 empty.
        if (next >= bars.size()) bars.resize(next + 1);
        bars[next] = bar == "%" ? bars[next - 1] : ReadBar(bar);
    }
    octaves_[voice] = octave_;
}

Bar Reader::ReadBar(const std::string& text) {
    std::string spaced;
    for (char c : text) {
        if (c == '[' || c == ']') {
            spaced += {' ', c, ' '};
        } else {
            spaced += c;
        }
    }
    const auto marks = Words(spaced);
    if (marks.empty()) Fail("an empty bar; a rest is written as \".\"");
    Bar bar;
    ReadGroup(marks, 0, marks.size(), 0, 1, bar);
    return bar;
}

// Shares a stretch of the bar among the marks from `from` to `to`.
void Reader::ReadGroup(const std::vector<std::string>& marks, std::size_t from, std::size_t to, double at,
                       double length, Bar& bar) {
    // Where each share begins, and one past the last.
    std::vector<std::size_t> shares;
    // Only marks outside inner brackets begin a share: "[ E5 D ] B4 A G" has shares at 0, 4, 5 and
    // 6, then 7 as the end.
    int depth = 0;
    for (std::size_t i = from; i < to; ++i) {
        if (depth == 0 && marks[i] != "]") shares.push_back(i);
        if (marks[i] == "[") ++depth;
        if (marks[i] == "]" && --depth < 0) Fail("a \"]\" without its \"[\"");
    }
    if (depth > 0) Fail("a \"[\" without its \"]\"");
    if (shares.empty()) Fail("there is nothing between \"[\" and \"]\"");
    shares.push_back(to);

    // Those four shares of a whole bar are 0.25 each; E5 and D then get 0.125 each from the inner
    // call, which leaves the brackets out.
    const double share = length / double(shares.size() - 1);
    for (std::size_t i = 0; i + 1 < shares.size(); ++i, at += share) {
        std::string mark = marks[shares[i]];
        // Strikes are appended in the order of time, and each ends where the next begins. So "-"
        // has only to lengthen the last one, even across brackets; with none yet in this bar it
        // adds to held instead.
        if (mark == "[") {
            ReadGroup(marks, shares[i] + 1, shares[i + 1] - 1, at, share, bar);
        } else if (mark == "-") {
            (bar.strikes.empty() ? bar.held : bar.strikes.back().length) += share;
        } else if (mark == ".") {
            bar.strikes.push_back({at, share, {}, 0});
        } else {
            const double accent = mark.back() == '!' ? 0.18 : mark.back() == '?' ? -0.18 : 0;
            if (accent != 0) mark.pop_back();
            Strike strike{at, share, {}, accent};
            for (const auto& name : Split(mark, '+')) strike.keys.push_back(ReadKey(name));
            bar.strikes.push_back(std::move(strike));
        }
    }
}

int Reader::ReadKey(const std::string& name) {
    // 0 marks a hit without a pitch; PlayStrike leaves it alone when it raises the keys.
    if (name == "x") return 0;
    static constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};  // A to G, in half tones above C.
    const char letter = name.empty() ? ' ' : char(std::toupper(name[0]));
    if (letter < 'A' || letter > 'G') Fail(fmt::format("\"{}\" is no note", name));
    int key = steps[letter - 'A'];
    std::size_t i = 1;
    for (; i < name.size() && (name[i] == '#' || name[i] == 'b'); ++i) key += name[i] == '#' ? 1 : -1;
    if (i + 1 == name.size() && std::isdigit(name[i])) {
        // One digit, so octaves run from 0 to 9. It stays for later notes: behind "B4" a plain "C"
        // is the C below it, not the next one up.
        octave_ = name[i] - '0';
    } else if (i != name.size()) {
        Fail(fmt::format("\"{}\" is no note", name));
    }
    if (octave_ < 0) Fail(fmt::format("the first note of a voice needs its octave: \"{}4\"", name));
    // C4 is 0 + 12 * 5 = 60, and Bb3 is 10 + 12 * 4 = 58.
    return key + 12 * (octave_ + 1);
}

double Reader::ReadNumber(const std::string& text, double least, double most) const {
    const auto number = NumberIn<double>(text);
    if (!number || *number < least || *number > most)
        Fail(fmt::format("\"{}\" should be a number from {} to {}", text, least, most));
    return *number;
}

int Reader::FindVoice(const std::string& name) const {
    for (std::size_t i = 0; i < piece_.voices.size(); ++i)
        if (piece_.voices[i].name == name) return int(i);
    return -1;
}

// How many bars a section lasts. A shorter voice begins again, and has to come out even: otherwise a bar was
// forgotten somewhere.
std::size_t Reader::BarsOf(const std::string& name, const Section& section) {
    std::size_t longest = 0;
    for (const auto& [voice, bars] : section) longest = std::max(longest, bars.size());
    for (const auto& [voice, bars] : section) {
        // With 4 as the longest, voices of 1, 2 and 4 bars pass and one of 3 is refused.
        if (longest % bars.size() == 0) continue;
        line_ = sectionLines_[name];
        Fail(fmt::format("\"{}\" has {} bars, which does not go into the {} of the section",
                         piece_.voices[std::size_t(voice)].name, bars.size(), longest));
    }
    return longest;
}

double Reader::Seconds(double beat) const {
    // Swing bends time inside each beat and leaves its ends in place. With swing 58 and tempo 60,
    // beat 1.5 comes at 1.58 seconds and beat 1.25 at 1.29; with swing 50 nothing moves.
    const double whole = std::floor(beat), part = beat - whole, first = swing_ / 100;
    const double swung = part < 0.5 ? part * 2 * first : first + (part - 0.5) * 2 * (1 - first);
    return (whole + swung) * 60 / tempo_;
}

Piece Reader::Play() {
    if (sections_.empty()) Fail("there is not a single bar");
    if (order_.empty()) {
        if (sections_.size() > 1) Fail("several sections need a line \"play A B\"");
        order_ = {sections_.begin()->first};
    }

    double beat = 0;
    for (const auto& name : order_) {
        line_ = orderLine_;
        const auto found = sections_.find(name);
        if (found == sections_.end()) Fail(fmt::format("there is no section \"{}\"", name));
        const Section& section = found->second;
        const std::size_t count = BarsOf(name, section);
        for (int voice = 0; voice < int(piece_.voices.size()); ++voice) {
            // Bars of its own win over doubling. Only one step is followed: to double a voice that
            // has no bars in this section gives silence, and -1 is in no section.
            const int from = section.contains(voice) ? voice : piece_.voices[std::size_t(voice)].doubles;
            if (section.contains(from)) PlayBars(voice, section.at(from), count, beat);
        }
        beat += double(count) * beats_;
    }
    piece_.length = beat * 60 / tempo_;
    // The voices were laid down one after another, so their notes have to be merged by time. Voice
    // and key settle ties, for std::sort doesn't keep the order of equals.
    std::sort(piece_.notes.begin(), piece_.notes.end(), [](const Note& a, const Note& b) {
        return std::tie(a.start, a.voice, a.key) < std::tie(b.start, b.voice, b.key);
    });
    return std::move(piece_);
}

// Lets a voice play its bars, again and again, until it has played `count` of them.
void Reader::PlayBars(int voice, const std::vector<Bar>& bars, std::size_t count, double beat) {
    // Places in piece_.notes and not pointers, which the growing vector would break. It starts
    // empty, so no note is held over into the next section of "play".
    std::vector<std::size_t> last;  // The notes that a "-" at the beginning of the next bar holds on.
    for (std::size_t i = 0; i < count; ++i, beat += beats_) {
        const Bar& bar = bars[i % bars.size()];
        // Half a bar held, with 4 beats at tempo 120, adds 1 second. The list isn't emptied here,
        // so a bar of only "-" passes the hold on to the bar behind it.
        for (auto index : last) piece_.notes[index].length += bar.held * beats_ * 60 / tempo_;
        for (const auto& strike : bar.strikes) {
            last.clear();
            PlayStrike(voice, strike, beat, last);
        }
    }
}

void Reader::PlayStrike(int voice, const Strike& strike, double beat, std::vector<std::size_t>& played) {
    const Voice& player = piece_.voices[std::size_t(voice)];
    const double start = Seconds(beat + strike.at * beats_);
    const double end = Seconds(beat + (strike.at + strike.length) * beats_);
    // Drawn once for the whole strike, even for a rest, so a chord stays together. With loose 10
    // it is up to 0.01 seconds.
    const double late = loose_ / 1000 * Chance();
    // With touch 60, "!" gives 0.78 and "?" 0.42; loose 10 then takes off up to 0.05.
    const double force = player.touch / 100 + strike.accent - loose_ / 200 * Chance();
    for (std::size_t i = 0; i < strike.keys.size(); ++i) {
        const int key = strike.keys[i] ? strike.keys[i] + int(raise_) : 0;
        played.push_back(piece_.notes.size());
        // With roll 30 the third key begins 0.06 seconds after the first; each key keeps the full
        // length.
        piece_.notes.push_back({start + late + player.roll / 1000 * double(i), end - start, key,
                                std::clamp(force, 0.02, 1.0), voice});
    }
}

}  // namespace

Piece ReadNotes(const std::filesystem::path& file) {
    // A new Reader each time, so nothing of one piece, the state of its random generator included,
    // reaches the next.
    Reader reader;
    reader.Read(file);
    return reader.Play();
}

std::string NameOfKey(int key) {
    static constexpr const char* names[] = {"C", "C#", "D", "Eb", "E", "F", "F#", "G", "Ab", "A", "Bb", "B"};
    // For keys from 0 up, as a remainder below 0 would miss the table. 58 gives names[10] and 4 -
    // 1, so "Bb3".
    return fmt::format("{}{}", names[key % 12], key / 12 - 1);
}

}  // namespace packer
