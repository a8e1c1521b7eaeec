#pragma once

#include <string>

#include "engine/objects/Component.h"

// Plays a film into the image beside it. Films can't be played yet: Prepare is answered by `failed` in the
// next frame, and whoever waits for the film goes on as after its end.
class VideoPlayer : public Component {
public:
    std::string video;  // The resource to play.
    FIELDS(VideoPlayer, video)

    Signal<> prepared, started, ended;
    Signal<const std::string&> failed;  // With the reason.

    void Prepare();
    void Play();
    void Stop();
    bool IsPlaying() const;
};
