/*
 * Plays a file of notes with FluidSynth and writes it as Ogg Vorbis. RenderNotes leads the samples
 * through all steps in memory: Orchestra plays them, CloseLoop or Trim gives them their final
 * length, SetLevel brings them to a common loudness and limits the peaks, and Encode packs them.
 * Length comes before level, because loudness and limiter work on the whole of what will be heard.
 */
#include "Music.h"

#include <fluidsynth.h>
#include <fmt/format.h>
#include <strings.h>
#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <memory>
#include <mutex>
#include <tuple>
#include <vector>

#include "Notes.h"

namespace packer {

namespace {

// The filter coefficients in Loudness hold for this rate alone; another rate needs others.
constexpr int rate = 48000;
constexpr auto soundfont = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";

// Loudness that music and sounds share, and the highest peak: music and one sound together never clip.
constexpr double musicLoudness = -22;
constexpr double soundLoudness = -20;
constexpr float highestPeak = 0.5f;

// Left and right ear.
using Sample = std::array<float, 2>;
using Samples = std::vector<Sample>;

struct Drum {
    std::string_view name;
    int kit;
    int key;
};
constexpr int standardKit = 0, brushKit = 40;
constexpr Drum drums[] = {
    {"Shaker", standardKit, 82},          {"Cabasa", standardKit, 69},
    {"Maracas", standardKit, 70},         {"Tambourine", standardKit, 54},
    {"Triangle", standardKit, 81},        {"Muted Triangle", standardKit, 80},
    {"High Wood Block", standardKit, 76}, {"Low Wood Block", standardKit, 77},
    {"Claves", standardKit, 75},          {"Side Stick", standardKit, 37},
    {"Finger Snap", standardKit, 26},     {"Bell Tree", standardKit, 84},
    {"High Bongo", standardKit, 60},      {"Low Bongo", standardKit, 61},
    {"Brush Tap", brushKit, 38},          {"Brush Slap", brushKit, 39},
    {"Brush Swirl", brushKit, 40},        {"Brush Kick", brushKit, 36},
};

// The sizes are compared first, as strncasecmp would read beyond a shorter name that has no end
// mark.
bool IsSameName(std::string_view a, std::string_view b) {
    return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

template <class T, void (*Delete)(T*)>
struct Deleter {
    void operator()(T* object) const { Delete(object); }
};
using Settings = std::unique_ptr<fluid_settings_t, Deleter<fluid_settings_t, delete_fluid_settings>>;
using Synth = std::unique_ptr<fluid_synth_t, Deleter<fluid_synth_t, delete_fluid_synth>>;

// The players of one piece: each voice has a channel of the synthesizer for itself.
class Orchestra {
public:
    explicit Orchestra(const Piece& piece);
    // Plays the piece and lets it ring until nothing is heard any more.
    Samples Play();

private:
    void Choose(int channel, const Voice& voice);
    void Strike(const Note& note, int key);
    void PlayUntil(double seconds);
    double LoudestSince(std::size_t from) const;

    // Only a reference: the piece must outlive the orchestra.
    const Piece& piece_;
    // Must be declared before the synthesizer, which uses the settings until it is deleted:
    // members are destroyed in reverse order.
    Settings settings_;
    Synth synth_;
    int font_ = 0;
    std::vector<int> drumKeys_;  // What a hit on each voice plays; 0 for instruments.
    Samples played_;
};

Orchestra::Orchestra(const Piece& piece) : piece_(piece), settings_(new_fluid_settings()) {
    fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
    // The synthesizer is built from these settings, so they all come before it.
    fluid_settings_setnum(settings_.get(), "synth.sample-rate", rate);
    fluid_settings_setnum(settings_.get(), "synth.gain", 0.4);
    fluid_settings_setint(settings_.get(), "synth.chorus.active", 0);
    fluid_settings_setint(settings_.get(), "synth.midi-channels", 64);
    fluid_settings_setint(settings_.get(), "synth.dynamic-sample-loading", 1);
    fluid_settings_setnum(settings_.get(), "synth.reverb.room-size", 0.45);
    fluid_settings_setnum(settings_.get(), "synth.reverb.damp", 0.5);
    fluid_settings_setnum(settings_.get(), "synth.reverb.width", 0.8);
    fluid_settings_setnum(settings_.get(), "synth.reverb.level", 0.8);
    {
        // The first synthesizer of the program fills tables that the others read.
        static std::mutex mutex;
        std::lock_guard lock(mutex);
        synth_.reset(new_fluid_synth(settings_.get()));
    }
    font_ = fluid_synth_sfload(synth_.get(), soundfont, 0);
    if (font_ == FLUID_FAILED)
        throw std::runtime_error(
            fmt::format("{} is missing: install musescore-general-soundfont-small", soundfont));
    // In order, since each call appends the drum key of its voice.
    for (std::size_t i = 0; i < piece.voices.size(); ++i) Choose(int(i), piece.voices[i]);
}

void Orchestra::Choose(int channel, const Voice& voice) {
    // A bank below 0 means that nothing has been found yet. Of several presets with the same name,
    // the first counts.
    int bank = -1, program = 0, drumKey = 0;
    if (voice.instrument.starts_with("drum ")) {
        for (const auto& drum : drums) {
            if (!IsSameName(drum.name, voice.instrument.substr(5))) continue;
            bank = 128;
            program = drum.kit;
            drumKey = drum.key;
        }
    } else {
        fluid_sfont_t* font = fluid_synth_get_sfont_by_id(synth_.get(), font_);
        fluid_sfont_iteration_start(font);
        while (auto* preset = fluid_sfont_iteration_next(font)) {
            if (bank >= 0 || !IsSameName(fluid_preset_get_name(preset), voice.instrument)) continue;
            bank = fluid_preset_get_banknum(preset);
            program = fluid_preset_get_num(preset);
        }
    }
    if (bank < 0)
        throw NotesError(piece_.file, voice.line,
                         fmt::format("there is no instrument \"{}\"", voice.instrument));

    constexpr int volume = 7, pan = 10, reverb = 91;
    // From 0 to 100 onto MIDI's 0 to 127: 50 gives 63.5, rounded to 64, the middle for pan. With
    // left at 100, pan is 0; at -100 it is 127.
    const auto Percent = [](double value) { return std::clamp(int(std::lround(value * 1.27)), 0, 127); };
    fluid_synth_program_select(synth_.get(), channel, font_, bank, program);
    fluid_synth_cc(synth_.get(), channel, volume, Percent(voice.volume));
    fluid_synth_cc(synth_.get(), channel, pan, Percent(50 - voice.left / 2));
    fluid_synth_cc(synth_.get(), channel, reverb, Percent(piece_.room));
    drumKeys_.push_back(drumKey);
}

void Orchestra::PlayUntil(double seconds) {
    // Times count from the start of the piece and not from the last call, so rounding errors don't
    // add up. After 0.5 s, or 24000 samples, a call for 0.75 s plays 12000 more; a time already
    // passed plays nothing.
    const auto from = played_.size(), to = std::size_t(std::llround(seconds * rate));
    if (to <= from) return;
    played_.resize(to);
    // Taken after the resize, which may move the samples. Both ears go into the same buffer, left
    // at the even places and right at the odd ones.
    float* out = played_[from].data();
    fluid_synth_write_float(synth_.get(), int(to - from), out, 0, 2, out, 1, 2);
}

double Orchestra::LoudestSince(std::size_t from) const {
    float loudest = 0;
    for (std::size_t i = from; i < played_.size(); ++i)
        loudest = std::max({loudest, std::abs(played_[i][0]), std::abs(played_[i][1])});
    return loudest;
}

// Some instruments have only a few notes. One that stays silent is a mistake that nobody would hear.
void Orchestra::Strike(const Note& note, int key) {
    // A key without a sample starts no voice in the synthesizer, so the count doesn't rise.
    const int sounding = fluid_synth_get_active_voice_count(synth_.get());
    // MIDI takes a force of 0 for the end of a note, so even the softest one gets 1.
    fluid_synth_noteon(synth_.get(), note.voice, key, std::max(1, int(note.force * 127)));
    if (fluid_synth_get_active_voice_count(synth_.get()) > sounding) return;
    const Voice& voice = piece_.voices[std::size_t(note.voice)];
    throw NotesError(piece_.file, voice.line, fmt::format("{} has no {}", voice.instrument, NameOfKey(key)));
}

Samples Orchestra::Play() {
    struct Event {
        double time;
        bool isStart;
        const Note* note;
    };
    std::vector<Event> events;
    for (const auto& note : piece_.notes) {
        events.push_back({note.start, true, &note});
        events.push_back({note.start + note.length, false, &note});
    }
    // A note ends before the next one begins, or the same key struck again would fall silent.
    std::sort(events.begin(), events.end(), [](const Event& a, const Event& b) {
        // false sorts before true, so ends come first. The note's place in the piece breaks the
        // last ties, which keeps the order the same each time.
        return std::tie(a.time, a.isStart, a.note) < std::tie(b.time, b.isStart, b.note);
    });

    for (const auto& [time, isStart, note] : events) {
        PlayUntil(time);
        const int drumKey = drumKeys_[std::size_t(note->voice)];
        // A drum plays its own key whatever the note says. Start and end of a note must agree on
        // the key.
        const int key = drumKey ? drumKey : std::clamp(note->key, 0, 127);
        if (isStart) {
            Strike(*note, key);
        } else {
            fluid_synth_noteoff(synth_.get(), note->voice, key);
        }
    }
    PlayUntil(piece_.length);

    // A 2000th of the loudest peak, about 66 dB below it. The tail grows by quarters of a second
    // until one of them stays below that, or until it has 11.75 s.
    const double silence = LoudestSince(0) / 2000;
    constexpr double step = 0.25, longestTail = 12;
    for (double ring = step; ring < longestTail; ring += step) {
        const auto from = played_.size();
        PlayUntil(piece_.length + ring);
        if (LoudestSince(from) < silence) break;
    }
    // A member isn't moved by itself on return. The orchestra has no samples afterwards, so it
    // plays only once.
    return std::move(played_);
}

// Lays what rings on after the last bar over the first ones: there, the piece has always been playing.
void CloseLoop(Samples& samples, double length) {
    // A loop of 2 s has 96000 samples, so sample 100000 is added to sample 4000. The remainder
    // lets a tail longer than the loop go round several times.
    const auto end = std::min(std::size_t(std::llround(length * rate)), samples.size());
    for (std::size_t i = end; i < samples.size(); ++i)
        for (int ear : {0, 1}) samples[i % end][ear] += samples[i][ear];
    samples.resize(end);
}

// Goes back from the last sample, which becomes 0. Halfway through the fade, a quarter of the
// level is left.
void Fade(Samples& samples, double seconds) {
    const auto count = std::min(std::size_t(seconds * rate), samples.size());
    for (std::size_t i = 0; i < count; ++i) {
        const float part = float(i) / float(count);
        for (float& side : samples[samples.size() - 1 - i]) side *= part * part;
    }
}

// A sound answers a finger: it begins at once, and ends when it is no longer heard.
void Trim(Samples& samples, double cut) {
    float loudest = 0;
    for (const auto& [left, right] : samples) loudest = std::max({loudest, std::abs(left), std::abs(right)});
    const auto IsHeard = [&](const Sample& sample, float part) {
        return std::max(std::abs(sample[0]), std::abs(sample[1])) > loudest * part;
    };
    const auto first =
        std::find_if(samples.begin(), samples.end(), [&](auto& s) { return IsHeard(s, 0.01f); });
    // Up to 48 samples, or 1 ms, before the first one heard stay and rise from 0, so that the
    // start doesn't click.
    const auto lead = std::min<std::ptrdiff_t>(rate / 1000, first - samples.begin());
    samples.erase(samples.begin(), first - lead);
    for (std::ptrdiff_t i = 0; i < lead; ++i)
        for (float& side : samples[std::size_t(i)]) side *= float(i) / float(lead);

    while (!samples.empty() && !IsHeard(samples.back(), 0.001f)) samples.pop_back();
    // The cut counts from the new beginning; 0 means none.
    if (cut > 0) samples.resize(std::min(samples.size(), std::size_t(cut * rate)));
    // A cut at 0.5 s fades for 0.25 s; without a cut, the fade takes 0.02 s.
    Fade(samples, std::clamp(cut / 2, 0.02, 0.6));
}

// One of the two filters that weigh frequencies as the ear does (ITU-R BS.1770, at 48 kHz).
struct EarFilter {
    double b0, b1, b2, a1, a2;
    // The last two inputs and outputs. One filter therefore serves one ear only, with its samples
    // in order.
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;

    double operator()(double x) {
        const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        return y;
    }
};

// How loud the ear finds it, in LUFS: music on average without its rests, a sound in its loudest moment.
double Loudness(const Samples& samples, bool isMusic) {
    constexpr std::size_t step = rate / 10;
    // Four more than the full steps, so that even an empty piece has a moment to measure.
    std::vector<double> steps(samples.size() / step + 4);  // Energy of each tenth of a second.
    for (int ear : {0, 1}) {
        EarFilter head{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241,
                       0.73248077421585};
        EarFilter bass{1, -2, 1, -1.99004745483398, 0.99007225036621};
        for (std::size_t i = 0; i < samples.size(); ++i) {
            const double heard = bass(head(samples[i][ear]));
            steps[i / step] += heard * heard / step;
        }
    }
    std::vector<double> moments;  // Of 0.4 s, overlapping.
    for (std::size_t i = 0; i + 4 <= steps.size(); ++i)
        moments.push_back((steps[i] + steps[i + 1] + steps[i + 2] + steps[i + 3]) / 4);

    // The tiny addend keeps the logarithm finite in silence, at about -121.
    const auto Level = [](double energy) { return -0.691 + 10 * std::log10(energy + 1e-12); };
    if (!isMusic) return Level(*std::max_element(moments.begin(), moments.end()));
    const auto Average = [&](double least) {
        double sum = 0, count = 0;
        for (double moment : moments)
            if (Level(moment) > least) sum += moment, ++count;
        return Level(count > 0 ? sum / count : 0);
    };
    // Averages energy, not levels, twice: first what is above -70, then only what is less than 10
    // below that average. If the first gives -24, moments at -34 or less are left out as rests.
    return Average(Average(-70) - 10);
}

// Turns down what is above the highest peak, and only that: one hard stroke doesn't make a whole piece soft.
// A loop has its end before its beginning, so each way goes round twice.
void LimitPeaks(Samples& samples) {
    const std::size_t count = samples.size();
    std::vector<float> gains(count);
    for (std::size_t i = 0; i < count; ++i) {
        const float peak = std::max(std::abs(samples[i][0]), std::abs(samples[i][1]));
        // A peak of 0.8 gets 0.5 / 0.8 = 0.625; what is at 0.5 or below keeps 1.
        gains[i] = std::min(1.0f, highestPeak / std::max(peak, 1e-6f));
    }
    // The most that the gain may change from one sample to the next: 1/240 on the way down and
    // 1/9600 on the way up.
    constexpr float before = 1 / (0.005f * rate), after = 1 / (0.2f * rate);
    // Backwards, so that the gain falls before the peak comes: from 1 down to 0.625 takes 90
    // samples.
    for (std::size_t i = 2 * count; i-- > 0;)
        gains[i % count] = std::min(gains[i % count], gains[(i + 1) % count] + before);
    // After that peak the gain recovers over 3600 samples. Both passes only lower gains, so no
    // peak gets above the limit again.
    for (std::size_t i = 1; i < 2 * count; ++i)
        gains[i % count] = std::min(gains[i % count], gains[(i - 1) % count] + after);
    for (std::size_t i = 0; i < count; ++i)
        for (float& side : samples[i]) side *= gains[i];
}

void SetLevel(Samples& samples, const Piece& piece) {
    const double target = (piece.loops ? musicLoudness : soundLoudness) + piece.level;
    // Music measured at -28 with a target of -22 needs 6 dB more, a factor of about 2.
    const auto gain = float(std::pow(10, (target - Loudness(samples, piece.loops)) / 20));
    for (auto& sample : samples)
        for (float& side : sample) side *= gain;
    LimitPeaks(samples);
}

// Packs the samples as Ogg Vorbis.
std::string Encode(const Samples& samples) {
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, 2, rate, 0.5f) != 0)
        throw std::runtime_error("Vorbis refuses to encode");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);  // Always the same number, for the same bytes.

    std::string file;
    ogg_page page;
    // ogg_stream_pageout gives only pages that are full enough, ogg_stream_flush also the
    // unfinished rest.
    const auto Write = [&](int (*next)(ogg_stream_state*, ogg_page*)) {
        while (next(&stream, &page) != 0) {
            file.append(reinterpret_cast<char*>(page.header), std::size_t(page.header_len));
            file.append(reinterpret_cast<char*>(page.body), std::size_t(page.body_len));
        }
    };

    ogg_packet head, notes, books;
    vorbis_analysis_headerout(&state, &comment, &head, &notes, &books);
    for (auto* packet : {&head, &notes, &books}) ogg_stream_packetin(&stream, packet);
    // The sound must begin on a new page after the headers.
    Write(ogg_stream_flush);

    std::size_t written = 0, count;
    do {
        // At the end count is 0: this last round tells the encoder so and collects the blocks it
        // still holds.
        count = std::min<std::size_t>(1024, samples.size() - written);
        float** ears = vorbis_analysis_buffer(&state, 1024);
        for (std::size_t i = 0; i < count; ++i)
            for (int ear : {0, 1}) ears[ear][i] = samples[written + i][ear];
        vorbis_analysis_wrote(&state, int(count));  // None left: the end.
        written += count;
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet) != 0) ogg_stream_packetin(&stream, &packet);
            Write(ogg_stream_pageout);
        }
    } while (count > 0);
    Write(ogg_stream_flush);

    // info goes last, since the others still refer to it.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

}  // namespace

void RenderNotes(const std::filesystem::path& source, const std::filesystem::path& target) {
    const Piece piece = ReadNotes(source);
    Samples samples = Orchestra(piece).Play();
    if (piece.loops) {
        CloseLoop(samples, piece.length);
    } else {
        Trim(samples, piece.cut);
    }
    SetLevel(samples, piece);

    std::ofstream out(target, std::ios::binary);
    out << Encode(samples);
    // A target that could not be opened is noticed here as well, since the stream stays failed.
    if (!out.flush()) throw std::runtime_error("can't write " + target.string());
}

}  // namespace packer
