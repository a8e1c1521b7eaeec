/*
 * Checks music, sounds and loudness by moving time forward in frames of a tenth of a second and
 * asking what became of each track. A track is known by the number it got when it began; State
 * turns that number into a word, whichever of the two managers started it. Fades and stops need
 * frames to take effect, so the length of each Play call decides what a test can see. The loudness
 * test alone opens a mixer and reads the volume of a channel.
 */
#include <SDL.h>
#include <SDL_mixer.h>

#include "core/audio/AudioManager.h"
#include "core/audio/KitAudioManager.h"
#include "core/audio/SoundSubSystem.h"
#include "engine/data/Resources.h"
#include "engine/draw/Camera.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Sound.h"
#include "support/World.h"

namespace {

// The game's own clips, heard by the clock: there is no sound card.
class AudioTest : public WorldTest {
protected:
    AudioTest() {
        Resources::SetFolder("build/pack.assets");  // As plain files.
        // An empty scene, so that Scenes::Load("Next") has something to open.
        files["Scenes/Next"] = "{}";
    }
    // Closing the sounds here covers the test that opens the mixer, even if that test stops early.
    ~AudioTest() override {
        ObjectWorld::Instance().Clear();
        Sounds::Close();
    }

    // Runs whole frames of 0.1 seconds. The 0.01 taken off absorbs rounding in the sum, so
    // Play(0.9f) is nine frames and not ten.
    static void Play(float seconds) {
        for (float played = 0; played < seconds - 0.01f; played += 0.1f) Frame(0.1);
    }
    int Music(const std::string& name, bool persist = true) {
        return kit.PlayMusic("Audios/BGM/" + name, 1, true, persist);
    }
    // Whether this track is still known, and then whether it can be heard.
    std::string State(int id) {
        const QuorraKit::Audio* audio = kit.GetAudio(id);
        return !audio ? "gone" : audio->paused() ? "paused" : "heard";
    }

    // How many others have begun since the last call: tracks are numbered.
    int SoundsBegun() {
        // The click played here takes a number too, hence the -1. If the last count ended at 7 and
        // two sounds got 8 and 9, the click gets 10 and the result is 10 - 7 - 1 = 2. The first
        // call of a test only sets the starting point.
        const int now = kit.PlaySound("Audios/Sound/btn_click");
        return now - std::exchange(lastCounted_, now) - 1;
    }

    // This one takes bare clip names, while kit takes whole paths. Numbers from either are looked
    // up in kit.
    Velmora::AudioManager& game = Velmora::AudioManager::Instance();
    QuorraKit::AudioManager& kit = QuorraKit::AudioManager::Instance();

private:
    int lastCounted_ = 0;
};

TEST_F(AudioTest, OneTuneFadesIntoTheNext) {
    const int home = Music("BGM_Home_1");
    Play(1);
    const int level = Music("BGM_Level_1");
    // The old tune takes a second to fade: after 0.9 seconds it is still there, after 1.1 it is
    // gone.
    Play(0.9f);
    EXPECT_EQ(State(home), "heard");
    Play(0.2f);
    EXPECT_EQ(State(home), "gone");
    EXPECT_EQ(State(level), "heard");

    game.PlayMusic("BGM_Nowhere");  // The tune that is heard stays.
    Play(2);
    EXPECT_EQ(State(level), "heard");
}

TEST_F(AudioTest, ThePlayersSwitchForMusicPausesItAndAllThatBegins) {
    const int home = Music("BGM_Home_1");
    game.SetMusicClose(true);
    Play(0.1f);
    EXPECT_EQ(State(home), "paused");
    // A tune that begins while music is off still replaces the old one, but waits paused until the
    // switch is back.
    const int level = Music("BGM_Level_1");
    Play(2);
    EXPECT_EQ(State(home), "gone");
    game.ResumeAllMusic();  // Back from another program, for instance.
    EXPECT_EQ(State(level), "paused");
    game.SetMusicClose(false);
    EXPECT_EQ(State(level), "heard");
}

TEST_F(AudioTest, ThePlayersSwitchForSoundsEndsThemAndLetsNoneBegin) {
    const int ticking = game.PlayLoopingSound("sfx_countdown1");
    EXPECT_EQ(State(ticking), "heard");
    game.SetSoundClose(true);
    Play(0.1f);
    EXPECT_EQ(State(ticking), "gone");
    EXPECT_EQ(game.PlayLoopingSound("sfx_countdown1"), -1);
    EXPECT_FALSE(Sounds::PlayTap("Audios/Sound/btn_click").IsPlaying()) << "buttons are heard by themselves";
    game.SetSoundClose(false);
    // The sound begins anew under a higher number; the ended one isn't taken up again.
    EXPECT_GT(game.PlayLoopingSound("sfx_countdown1"), ticking);
    EXPECT_TRUE(Sounds::PlayTap("Audios/Sound/btn_click").IsPlaying());
    EXPECT_EQ(game.PlayLoopingSound("no such sound"), -1);
}

TEST_F(AudioTest, ASceneTakesItsOwnMusicAndEndlessSoundsAlong) {
    const int ofScene = Music("BGM_Level_1", false);
    Play(1);
    const int kept = Music("BGM_Home_1");
    const int ticking = kit.PlaySound("Audios/Sound/sfx_countdown1", 1, true);
    const int click = kit.PlaySound("Audios/Sound/sfx_level_success");
    const int stopped = kit.PlaySound("Audios/Sound/sfx_level_fail", 1, true);
    kit.StopSoundById(stopped);
    Frame(0.1);
    EXPECT_EQ(State(stopped), "gone");
    // Only 0.3 seconds pass between the start of the second tune and the checks, less than a fade
    // takes. So the first tune is gone because of the scene, not because it was replaced.
    Scenes::Load("Next");
    Frame(0.1);
    const int next = Music("BGM_Home_1", false);
    Frame(0.1);
    EXPECT_EQ(State(kept), "heard");
    EXPECT_EQ(State(ofScene), "gone");
    EXPECT_EQ(State(ticking), "gone");
    EXPECT_EQ(State(click), "heard");
    EXPECT_EQ(State(next), "heard");
    // The click isn't endless, so it outlives its scene and ends by itself once the clip is over.
    Play(10);
    EXPECT_EQ(State(click), "gone");
}

TEST_F(AudioTest, ASoundEndsWithTheObjectThatItComesFrom) {
    const std::string clip = "Audios/Sound/sfx_countdown1";
    SceneObject& clock = SceneObject::Make("Clock");
    const int ticking = kit.PlaySound(clip, 1, true, &clock, 1.5f);
    Play(1);
    EXPECT_EQ(State(ticking), "heard");
    EXPECT_EQ(kit.GetAudio(clip), kit.GetSoundAudio(ticking));
    clock.Destroy();
    Play(0.2f);
    EXPECT_EQ(State(ticking), "gone");
}

TEST_F(AudioTest, EverythingStandsStillAndGoesOnTogether) {
    const int tune = Music("BGM_Home_1");
    const int ticking = game.PlayLoopingSound("sfx_countdown1");
    const auto states = [&] { return State(tune) + " " + State(ticking); };
    kit.PauseAll();
    Play(1);
    EXPECT_EQ(states(), "paused paused");
    EXPECT_FALSE(kit.AnyMusicPlaying());
    kit.ResumeAll();
    EXPECT_EQ(states(), "heard heard");
    EXPECT_TRUE(kit.AnyMusicPlaying());

    kit.StopAll();
    Play(0.5f);
    EXPECT_EQ(states(), "heard gone") << "music takes a second to fade";
    // Half a second into the fade, playing the tune again calls the fade off; otherwise it would
    // be gone two seconds later.
    kit.GetAudio(tune)->Play();
    Play(2);
    EXPECT_EQ(State(tune), "heard") << "it was asked for again";
    kit.PauseAllMusic();
    kit.GetAudio(tune)->Play();
    EXPECT_EQ(State(tune), "heard");
    kit.StopAll(0.2f);
    Play(0.3f);
    EXPECT_EQ(State(tune), "gone");
    EXPECT_NE(kit.GetNativeAudioId(), kit.GetNativeAudioId());
}

// Short clips are decoded at once, so the mixer knows them in the same frame.
TEST_F(AudioTest, ASoundIsAsLoudAsItShouldBe) {
    // Has to be set before the mixer opens, because SDL picks its driver then.
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    Sounds::Open();
    // A volume of -1 only asks for the present one. SDL_mixer counts up to MIX_MAX_VOLUME, 128, so
    // 96 is reported as 96 * 100 / 128 = 75.
    const auto loudness = [] { return Mix_Volume(0, -1) * 100 / MIX_MAX_VOLUME; };
    QuorraKit::Audio& click = *kit.GetSoundAudio(game.PlayLoopingSound("btn_click"));
    EXPECT_EQ(loudness(), 100);
    // From 1 down to 0.5 in two seconds: 0.75 after the first, 0.5 after the second.
    click.SetVolume(0.5f, 2);
    Play(1);
    EXPECT_EQ(loudness(), 75);
    Play(1);
    EXPECT_EQ(loudness(), 50);
    // The 2 is cut to 1, so the rise from 0 is at 0.5 after half of its second. Uncut, it would be
    // at 100 already.
    click.SetVolume(2, 1, 0);
    Play(0.5f);
    EXPECT_EQ(loudness(), 50) << "nothing is louder than 1";
    click.SetVolume(0.25f);
    Play(0.1f);
    EXPECT_EQ(loudness(), 25) << "sounds need no time";

    game.SetMusicEnable(false);
    Play(0.1f);
    EXPECT_EQ(loudness(), 25);
    game.SetSoundEnable(false);
    Play(0.1f);
    EXPECT_EQ(loudness(), 0);
    game.SetSoundEnable(true);
    game.SetMusicEnable(true);

    SceneObject& lamp = SceneObject::Make("Lamp");
    SceneObject::Make("Camera").Add<Camera>();
    // Loudness is read from channel 0 only, so the click has to give it up before the hum begins.
    click.Drop();
    QuorraKit::Audio& hum = *kit.GetSoundAudio(kit.PlaySound("Audios/Sound/btn_click", 1, true, &lamp));
    hum.Set3DMinDistance(10);
    hum.Set3DMaxDistance(20);
    // The lamp is 15 away from the camera, between full loudness at 10 and silence at 20: (20 -
    // 15) / (20 - 10) = 0.5.
    lamp.SetPosition({0, 15});
    Play(0.1f);
    EXPECT_EQ(loudness(), 50) << "half the way is left";
}

TEST_F(AudioTest, EqualSoundsOfABurstAreHeardOnce) {
    SoundSubSystem sounds;
    SoundsBegun();
    sounds.PlaySound("sfx_combo_1", 0.5f);
    sounds.PlaySound("sfx_combo_1", 0.5f);
    sounds.PlaySound("sfx_combo_2", 0.5f);
    EXPECT_EQ(SoundsBegun(), 2);
    // After 0.4 of the 0.5 seconds the clip is still held back; the next 0.1 sets it free.
    sounds.Update(0.4f);
    sounds.PlaySound("sfx_combo_1", 0.5f);
    EXPECT_EQ(SoundsBegun(), 0);
    sounds.Update(0.1f);
    sounds.PlaySound("sfx_combo_1", 0.5f);
    // Asked for without a time, the clip is heard although the line above has just begun a new
    // wait.
    sounds.PlaySound("sfx_combo_1");
    EXPECT_EQ(SoundsBegun(), 2);
}

}  // namespace
