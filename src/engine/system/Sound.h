#pragma once

#include <memory>
#include <string>
#include <string_view>

// One clip that is being heard, as whoever started it sees it. Any number play at once, and music is a clip
// like any other. Handles may be empty, outlive their sound and be stopped twice; a sound whose handles are
// all gone plays on to its end.
class Sound {
public:
    Sound() = default;

    // Starts a clip, asked for like any resource: "Audios/Sound/btn_click". A missing one is a warning in the
    // log and a sound that is over already.
    static Sound Play(std::string_view path, float volume = 1, bool loop = false);

    // Until its end, or until it is stopped; a paused sound still counts. The end is noticed at the
    // beginning of a frame, so that everybody in a frame gets the same answer.
    bool IsPlaying() const;
    bool IsPaused() const;
    // Which clip it plays; empty for an empty handle.
    std::string_view Path() const;

    // From 0 to 1, at any time.
    void SetVolume(float volume);
    // From which side it comes: -1 is the left one, 1 the right one.
    void SetSide(float side);
    // 2 is an octave higher, and takes half the time. It begins anew, so this belongs to its first moment.
    void SetPitch(float pitch);
    void Pause();
    void Resume();
    void Stop();

    bool operator==(const Sound&) const = default;

    struct Playing;

private:
    std::shared_ptr<Playing> playing_;
};

// The sound card and the clips that are ready to be heard.
namespace Sounds {

// Opens the sound card. Without one, or before, nothing is heard, but every sound lasts as long as its clip
// does, by the real time of the game's clock: rules that wait for one go on all the same.
void Open();
// Stops everything and gives the card back.
void Close();
// Notices which sounds have ended. The frame loop calls it when a frame begins.
void BeginFrame();
// What a template gives its button or toggle to be heard by. The player can switch that off.
Sound PlayTap(std::string_view path);
void SetTapsHeard(bool heard);
// Holds all sounds while the player is away, whatever their own pause says, and lets them go on.
void HoldAll(bool hold);
// Whether these bytes are a clip that can be played.
bool IsClip(std::string file);
// Forgets the clips that nobody is listening to.
void EmptyCache();

}  // namespace Sounds
