#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/time/Tween.h"

class Animator;

// Plays a film. That is a template whose animator moves everything in it, so it is sharp in every window and
// small on the disk. The film lasts as long as its animator's first state.
class VideoPlayer : public Component {
public:
    std::string video;        // The film's template.
    Ref<SceneObject> screen;  // It appears here, over whatever is there.
    FIELDS(VideoPlayer, video, screen)

    Signal<> prepared;  // All its pictures can be drawn.
    Signal<> started, ended;
    Signal<const std::string&> failed;  // With the reason, in place of `prepared`.

    // Loads the film, still hidden. The answer comes later, also when there is no such film.
    void Prepare();
    // Shows it from its beginning.
    void Play();
    // Takes the film away at once, without a word.
    void Stop();
    bool IsPlaying() const { return isPlaying_; }
    // The second that is being shown; it stands still while the game does.
    float Time() const;

    void LateFrame() override;
    void Destroyed() override { Stop(); }

private:
    void LoadSoon();
    void Load();
    const Animator* Projector() const;

    Tween loading_;
    Ref<SceneObject> film_;
    bool isPlaying_ = false, isNew_ = false;
};
