#include "engine/system/Sound.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <dlfcn.h>
#include <fmt/format.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <functional>
#include <future>
#include <map>
#include <utility>
#include <vector>

#include "engine/data/Resources.h"
#include "engine/objects/Callback.h"
#include "engine/system/Log.h"
#include "engine/time/Clock.h"

namespace {

using Samples = std::vector<Uint8>;  // As the mixer takes them.

// An Ogg Vorbis file in memory. (The mixer could decode it too, but stands still meanwhile, and with it
// every sound.)
class Vorbis {
public:
    Vorbis(std::string bytes, float pitch)
        : bytes_(std::move(bytes)),
          source_(SDL_RWFromConstMem(bytes_.data(), int(bytes_.size()))),
          pitch_(pitch) {
        const ov_callbacks calls = {
            [](void* to, std::size_t size, std::size_t count, void* from) {
                return SDL_RWread(static_cast<SDL_RWops*>(from), to, size, count);
            },
            [](void* in, ogg_int64_t offset, int from) {
                return SDL_RWseek(static_cast<SDL_RWops*>(in), offset, from) < 0 ? -1 : 0;
            },
            nullptr,
            [](void* in) { return long(SDL_RWtell(static_cast<SDL_RWops*>(in))); },
        };
        isOpen_ = source_ && ov_open_callbacks(source_, &file_, nullptr, 0, calls) == 0;
    }
    ~Vorbis() {
        if (isOpen_) ov_clear(&file_);
        if (source_) SDL_RWclose(source_);
    }
    Vorbis(const Vorbis&) = delete;

    // Seconds, without decoding anything; 0 when it is no such file, or a senseless one.
    double Length();
    // Tells after the first second where all samples will lie: who listens from then on never catches up.
    Samples Decode(const std::function<void(Mix_Chunk)>& tellBeginning);

private:
    // How many of its samples are heard in a second.
    int Rate() { return int(std::lround(float(ov_info(&file_, -1)->rate) * pitch_)); }

    const std::string bytes_;
    SDL_RWops* source_;
    const float pitch_;
    OggVorbis_File file_{};
    bool isOpen_ = false;
};

// A clip as everybody shares it who plays it.
struct Clip {
    Clip(std::string file, float pitch);

    void Decode();
    bool IsDecoding();
    bool CanBeHeard();

    double length = 0;  // Seconds.
    Mix_Chunk sound{};  // Without samples while nothing can be heard.

private:
    std::unique_ptr<Vorbis> file_;  // Until it is decoded.
    Samples samples_;
    Mix_Chunk beginning_{};
    std::atomic<bool> hasBegun_ = false;
    std::future<Samples> later_;  // Being decoded on another thread.
};

}  // namespace

// A sound on its way from its start to its end. It has a channel of the mixer as soon as it can be heard;
// without one its time is counted here.
struct Sound::Playing {
    std::string path;
    std::shared_ptr<Clip> clip;  // Until it is over.
    float volume = 1, side = 0, pitch = 1;
    bool loop = false;
    bool isPaused = false;
    bool isOver = false;
    int channel = -1;
    double heard = 0;

    void Start();
    void Follow();
    void BeginFrame();
    void End();
};

namespace {

constexpr int sampleRate = 48000;
// How long a touch waits for its sound, in samples: a hundredth of a second.
constexpr int bufferSize = 512;
// Decoding takes two milliseconds for each second of a clip, so longer ones are decoded beside the game.
constexpr double longestAtOnce = 1;
// A minute of music takes 11 MB: what is longer is kept only while it is heard.
constexpr double longestKept = 10;
// What a damaged file says of itself may take all memory there is.
constexpr double longestOfAll = 600;
constexpr int lowestRate = 8000, highestRate = 192000;
constexpr float lowestPitch = 0.25f, highestPitch = 4;

bool isOpen = false;
bool isHeld = false;
bool areTapsHeard = true;
std::vector<std::shared_ptr<Sound::Playing>> playing;
std::map<std::pair<std::string, float>, std::shared_ptr<Clip>> clips;  // By path and pitch.

double Vorbis::Length() {
    if (!isOpen_ || ov_streams(&file_) != 1) return 0;
    const long rate = ov_info(&file_, -1)->rate;
    const double length = ov_time_total(&file_, -1);
    return rate >= lowestRate && rate <= highestRate && length <= longestOfAll ? length / pitch_ : 0;
}

Samples Vorbis::Decode(const std::function<void(Mix_Chunk)>& tellBeginning) {
    if (Length() <= 0) return {};
    const int rate = Rate();
    SDL_AudioStream* stream = SDL_NewAudioStream(AUDIO_S16SYS, Uint8(ov_info(&file_, -1)->channels), rate,
                                                 AUDIO_S16SYS, 2, sampleRate);
    if (!stream) return {};
    Samples samples;
    const auto take = [&] {
        const auto from = samples.size();
        samples.resize(from + std::size_t(SDL_AudioStreamAvailable(stream)));
        SDL_AudioStreamGet(stream, samples.data() + from, int(samples.size() - from));
    };
    char part[4096];
    // Where the rate has to change, their number is only known in the end.
    const std::size_t all = rate == sampleRate ? std::size_t(ov_pcm_total(&file_, -1)) * 4 : 0;
    bool isTold = all <= sampleRate * 4;
    // A damaged file may be longer than it says, or shorter. More than it says is never made room for.
    const std::size_t most = all > 0 ? all : std::size_t(std::ceil(Length() * sampleRate)) * 4;
    const std::size_t mostOfPart =
        sizeof part * 2 * sampleRate / std::size_t(rate) + sizeof part;  // In mono.
    samples.reserve(most + mostOfPart);
    while (samples.size() < most) {
        const long size = ov_read(&file_, part, sizeof part, SDL_BYTEORDER == SDL_BIG_ENDIAN, 2, 1, nullptr);
        if (size == OV_HOLE) continue;
        if (size <= 0) break;
        SDL_AudioStreamPut(stream, part, int(size));
        take();
        if (isTold || samples.size() < sampleRate * 4) continue;
        tellBeginning({0, samples.data(), Uint32(all), MIX_MAX_VOLUME});
        isTold = true;
    }
    SDL_AudioStreamFlush(stream);
    take();
    SDL_FreeAudioStream(stream);
    if (all > 0) samples.resize(all);
    return samples;
}

Clip::Clip(std::string file, float pitch) : file_(std::make_unique<Vorbis>(std::move(file), pitch)) {
    length = file_->Length();
}

void Clip::Decode() {
    if (!file_) return;
    const auto how = length > longestAtOnce ? std::launch::async : std::launch::deferred;
    const auto tellBeginning = [this](Mix_Chunk sound) {
        beginning_ = sound;
        hasBegun_ = true;
    };
    later_ = std::async(how, [=, file = std::move(file_)] { return file->Decode(tellBeginning); });
}

bool Clip::IsDecoding() {
    if (!later_.valid()) return false;
    if (later_.wait_for(std::chrono::seconds(0)) == std::future_status::timeout) return true;
    try {
        samples_ = later_.get();  // The samples stay where they lie.
    } catch (...) {
        LogCaught("the decoding of a sound");  // Which nobody hears, then.
    }
    if (sound.alen == 0) sound = {0, samples_.data(), Uint32(samples_.size()), MIX_MAX_VOLUME};
    return false;
}

bool Clip::CanBeHeard() {
    if (IsDecoding() && sound.alen == 0 && hasBegun_) sound = beginning_;
    return sound.alen > 0;
}

std::shared_ptr<Clip> FindClip(std::string_view path, float pitch = 1) {
    const std::pair key(std::string(path), pitch);
    if (const auto found = clips.find(key); found != clips.end()) return found->second;
    auto file = Resources::Read(path, ResourceKind::Sound);
    if (!file) return nullptr;
    auto clip = std::make_shared<Clip>(std::move(*file), pitch);
    if (clip->length <= 0) Log::Error(fmt::format("{} is no sound", path));
    return clips[key] = std::move(clip);
}

// Clips that are being decoded stay: to free them would mean to wait.
void ForgetClips(double longest) {
    std::erase_if(clips, [longest](const auto& entry) {
        const auto& clip = entry.second;
        return clip->length >= longest && clip.use_count() == 1 && !clip->IsDecoding();
    });
}

// On a machine without a sound card ALSA would tell the player so, in five lines for each try.
void KeepSilent(const char* file, int line, const char* function, int error, const char* format, ...) {}

int FreeChannel() {
    int channel = 0;
    const auto IsTaken = [&](const auto& sound) { return sound->channel == channel; };
    while (std::any_of(playing.begin(), playing.end(), IsTaken)) ++channel;
    if (channel >= Mix_AllocateChannels(-1)) Mix_AllocateChannels(channel + 16);
    return channel;
}

}  // namespace

// Gives it a channel, unless it has to wait for its clip or for the end of a pause.
void Sound::Playing::Start() {
    if (!isOpen || isOver || isPaused || isHeld || channel >= 0) return;
    clip->Decode();
    if (!clip->CanBeHeard()) return;
    channel = FreeChannel();
    Follow();
    Mix_PlayChannel(channel, &clip->sound, loop ? -1 : 0);
}

// Lets the channel do what was asked of the sound.
void Sound::Playing::Follow() {
    if (channel < 0) return Start();
    Mix_Volume(channel, int(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME)));
    const auto ear = [this](float away) { return Uint8(255 * std::clamp(1 - away * side, 0.0f, 1.0f)); };
    Mix_SetPanning(channel, ear(1), ear(-1));
    if (isPaused || isHeld) {
        Mix_Pause(channel);
    } else {
        Mix_Resume(channel);
    }
}

void Sound::Playing::BeginFrame() {
    if (isOver || isPaused || isHeld) return;
    Start();
    if (channel >= 0) {
        isOver = !Mix_Playing(channel);
    } else if (!clip->IsDecoding()) {
        heard += Clock::RealFrameTime();
        isOver = !loop && heard >= clip->length;
    }
    if (isOver) End();
}

// Gives everything back.
void Sound::Playing::End() {
    if (channel >= 0) Mix_HaltChannel(std::exchange(channel, -1));
    clip = nullptr;
    isOver = true;
}

Sound Sound::Play(std::string_view path, float volume, bool loop) {
    Sound sound;
    auto clip = FindClip(path);
    if (!clip) {
        Log::Warning(fmt::format("there is no sound {}", path));
        return sound;
    }
    sound.playing_ = std::make_shared<Playing>();
    sound.playing_->path = path;
    sound.playing_->clip = std::move(clip);
    sound.playing_->volume = volume;
    sound.playing_->loop = loop;
    sound.playing_->Start();
    playing.push_back(sound.playing_);
    return sound;
}

bool Sound::IsPlaying() const { return playing_ && !playing_->isOver; }
bool Sound::IsPaused() const { return IsPlaying() && playing_->isPaused; }
std::string_view Sound::Path() const { return playing_ ? std::string_view(playing_->path) : ""; }

void Sound::SetVolume(float volume) {
    if (!IsPlaying() || playing_->volume == volume) return;
    playing_->volume = volume;
    playing_->Follow();
}

void Sound::SetSide(float side) {
    if (!IsPlaying() || playing_->side == side) return;
    playing_->side = side;
    playing_->Follow();
}

void Sound::SetPitch(float pitch) {
    pitch = std::clamp(pitch, lowestPitch, highestPitch);
    if (!IsPlaying() || playing_->pitch == pitch) return;
    auto clip = FindClip(playing_->path, pitch);
    if (!clip) return;
    playing_->End();
    playing_->isOver = false;
    playing_->pitch = pitch;
    playing_->clip = std::move(clip);
    playing_->heard = 0;
    playing_->Start();
}

void Sound::Pause() {
    if (!IsPlaying()) return;
    playing_->isPaused = true;
    playing_->Follow();
}

void Sound::Resume() {
    if (!IsPlaying()) return;
    playing_->isPaused = false;
    playing_->Follow();
}

void Sound::Stop() {
    if (IsPlaying()) playing_->End();
}

namespace Sounds {

void Open() {
    if (isOpen) return;
    using SetHandler = int (*)(decltype(&KeepSilent));
    if (const auto set = reinterpret_cast<SetHandler>(dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler")))
        set(&KeepSilent);

    isOpen = Mix_OpenAudioDevice(sampleRate, AUDIO_S16SYS, 2, bufferSize, nullptr, 0) == 0;
    if (!isOpen) return Log::Info(fmt::format("no sound: {}", SDL_GetError()));
    Mix_AllocateChannels(32);
}

void Close() {
    for (const auto& sound : std::exchange(playing, {})) sound->End();
    clips.clear();
    if (!std::exchange(isOpen, false)) return;
    Mix_CloseAudio();
}

void BeginFrame() {
    for (const auto& sound : playing) sound->BeginFrame();
    std::erase_if(playing, [](const auto& sound) { return sound->isOver; });
    ForgetClips(longestKept);
}

Sound PlayTap(std::string_view path) { return areTapsHeard && !path.empty() ? Sound::Play(path) : Sound(); }

void SetTapsHeard(bool heard) { areTapsHeard = heard; }

void HoldAll(bool hold) {
    isHeld = hold;
    for (const auto& sound : playing) sound->Follow();
}

bool IsClip(std::string file) { return Vorbis(std::move(file), 1).Length() > 0; }

void EmptyCache() { ForgetClips(0); }

}  // namespace Sounds
