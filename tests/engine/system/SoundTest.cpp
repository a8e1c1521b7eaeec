/*
 * Checks how long sounds count as playing, both with no audio device opened, when the game clock
 * alone decides, and with SDL's dummy driver behind the mixer. The fixture renders small clips
 * from notes into its own folder, and a test can forge a clip's header so that it lies about its
 * length. Tests play clips by name and then step time: Frames moves only the clock, while Comes
 * also sleeps so that real time passes with it. Sounds and clock are reached through static calls,
 * so the fixture closes the sounds after each test.
 */
#include "engine/system/Sound.h"

#include <SDL.h>
#include <gtest/gtest.h>
#include <ogg/ogg.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <numeric>
#include <thread>

#include "engine/data/Resources.h"
#include "engine/time/Clock.h"
#include "packer/Music.h"

namespace {

// Frames of a tenth of a second, and a clip that lasts half a second.
class SoundTest : public testing::Test {
protected:
    // folder_ is declared further down, but its initializer runs before this body, so Render can
    // already use it.
    SoundTest() {
        Render("short", "cut 0.5\nHarp | C4 |");
        Resources::SetFolder(folder_);
    }
    ~SoundTest() override {
        Sounds::Close();
        std::filesystem::remove_all(folder_);
    }

    // The stream for the notes is a temporary, closed at the end of its statement, so the text is
    // on disk before RenderNotes reads it.
    void Render(const std::string& name, const std::string& notes) {
        std::filesystem::create_directories(folder_);
        std::ofstream(folder_ / "notes") << notes;
        packer::RenderNotes(folder_ / "notes", folder_ / (name + ".ogg"));
    }

    // The same clip in a file that says something else of its rate, and of its length in samples.
    void Forge(const std::string& name, const std::string& clip, std::int32_t rate, std::int64_t length) {
        std::ifstream source(folder_ / (clip + ".ogg"), std::ios::binary);
        std::string file{std::istreambuf_iterator(source), {}};
        // The sample rate of a Vorbis stream stands at byte 40: 27 bytes of page header, 1 of
        // segment table, then 12 of packet type, "vorbis", version and channel count.
        std::memcpy(&file[40], &rate, sizeof rate);
        // Six bytes into a page comes its granule position, which in the last page gives the
        // length of the stream in samples.
        std::memcpy(&file[file.rfind("OggS") + 6], &length, sizeof length);
        // Both pages that were changed need a new checksum, or libogg would discard them as
        // damaged.
        for (const std::size_t start : {std::size_t(0), file.rfind("OggS")}) {
            auto* const page = reinterpret_cast<unsigned char*>(&file[start]);
            const int headerSize = 27 + page[26];
            const long size = std::accumulate(page + 27, page + headerSize, 0L);
            ogg_page forged{page, headerSize, page + headerSize, size};
            ogg_page_checksum_set(&forged);
        }
        std::ofstream(folder_ / (name + ".ogg"), std::ios::binary) << file;
    }

    void Frames(int count, double seconds = 0.1) {
        for (int i = 0; i < count; ++i) {
            Clock::Advance(seconds);
            Sounds::BeginFrame();
        }
    }

    // Frames in real time, as the sound card needs them.
    bool Comes(const std::function<bool()>& moment) {
        // At most 300 rounds of 10 milliseconds, so about three seconds, with one last look after
        // the final frame.
        for (int i = 0; i < 300 && !moment(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            Frames(1, 0.01);
        }
        return moment();
    }

    const std::filesystem::path folder_ =
        std::filesystem::path(testing::TempDir()) / ("notes" + std::to_string(getpid()));
};

TEST_F(SoundTest, WithoutASoundCardItEndsByTheClock) {
    Sound sound = Sound::Play("short");
    Frames(4);
    EXPECT_TRUE(sound.IsPlaying());

    sound.Pause();
    Frames(20);
    EXPECT_TRUE(sound.IsPlaying());
    sound.Resume();
    Sounds::HoldAll(true);
    Frames(20);
    EXPECT_TRUE(sound.IsPlaying());
    Sounds::HoldAll(false);

    // The clip had used 0.4 seconds before the pause. Two more frames make 0.6, which is past its
    // end only because neither wait of two seconds took anything from it.
    Frames(2);
    EXPECT_FALSE(sound.IsPlaying());
}

TEST_F(SoundTest, AHigherOneIsSoonerOver) {
    Sound high = Sound::Play("short"), low = Sound::Play("short");
    high.SetPitch(2);
    low.SetPitch(0.5f);
    // Double pitch shortens the half second to 0.25, and half pitch stretches it to 1. The checks
    // fall at 0.4, 0.8 and 1.2 seconds.
    Frames(4);
    EXPECT_FALSE(high.IsPlaying());
    Frames(4);
    EXPECT_TRUE(low.IsPlaying());
    Frames(4);
    EXPECT_FALSE(low.IsPlaying());
}

TEST_F(SoundTest, ALoopEndsOnlyWhenStopped) {
    Sound sound = Sound::Play("short", 0.5f, true);
    // Ten seconds, twenty times the length of the clip.
    Frames(100);
    EXPECT_TRUE(sound.IsPlaying());
    sound.Stop();
    sound.Stop();
    Frames(2);
    EXPECT_FALSE(sound.IsPlaying());
}

TEST_F(SoundTest, ATuneThatClaimsTwentyYearsIsLeftOut) {
    Forge("endless", "short", 48000, 20LL * 365 * 24 * 60 * 60 * 48000);
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    Sounds::Open();
    const Sound sound = Sound::Play("endless");
    EXPECT_TRUE(Comes([&] { return !sound.IsPlaying(); }));
}

// Ten minutes that call themselves a second would take more memory than the whole game.
TEST_F(SoundTest, ATuneIsOverWhenItSaysSo) {
    Render("music", "cut 2\nHarp | C4 |");
    Forge("slow", "music", 8000, 4000);
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    Sounds::Open();
    const Sound sound = Sound::Play("slow");
    // Two seconds at 48000 samples a second last twelve at the forged 8000, while the forged 4000
    // samples make half a second. Comes gives up after about three, so playing it all would fail.
    EXPECT_TRUE(Comes([&] { return !sound.IsPlaying(); })) << "it lasts twelve seconds, and says half of one";
}

TEST_F(SoundTest, AMissingClipIsOverAtOnce) { EXPECT_FALSE(Sound::Play("nothing").IsPlaying()); }

TEST_F(SoundTest, TheMixerPlaysManyAtOnceAndMusicThatIsDecodedBeside) {
    Render("music", "loop\ntempo 120\nHarp | C4 |");
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    Sounds::Open();
    std::vector<Sound> sounds;
    for (int i = 0; i < 60; ++i) sounds.push_back(Sound::Play("short", 0.1f));
    Sound music = Sound::Play("music", 0, true);
    Sound paused = Sound::Play("short");
    paused.Pause();

    EXPECT_TRUE(Comes([&] { return !sounds.back().IsPlaying(); }));
    for (const auto& sound : sounds) EXPECT_FALSE(sound.IsPlaying());
    EXPECT_TRUE(music.IsPlaying());
    EXPECT_TRUE(paused.IsPlaying());

    // Its channel was free for a moment: the new sound must not take the old one's orders.
    sounds.front().Stop();
    Sound another = Sound::Play("short");
    sounds.front().SetVolume(0);
    EXPECT_TRUE(another.IsPlaying());

    music.Stop();
    // Two sounds of the clip are still unfinished here, and both must reach their end with the
    // cache emptied.
    Sounds::EmptyCache();
    paused.Resume();
    EXPECT_TRUE(Comes([&] { return !paused.IsPlaying() && !another.IsPlaying(); }));
}

}  // namespace
