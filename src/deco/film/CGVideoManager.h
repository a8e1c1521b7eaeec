#pragma once

#include "deco/film/CGSubtitleDisplayer.h"
#include "framework/Manager.h"
#include "ui/AttentionHold.h"

class VideoPlayer;

// Shows the film of moving day to a new player, once, on the way to his first room. Whatever becomes of it,
// he goes on: the beginning is told before the end, and each of them exactly once.
class CGVideoManager : public Manager<CGVideoManager> {
public:
    // Plays it; `onStart` comes with its first picture. Whoever has seen it only hears of the end, at once.
    void TryStartCG(Callback<> onStart, Callback<> onEnd);
    // Ends it wherever it is, as the skip button does. Nothing when there is none.
    void StopVideo();

    // ---- Spare: the game does without these ----

    bool IsVideoPlaying() const;

private:
    VideoPlayer* PreloadVideo();
    void OnStarted();
    bool OnBack();

    Ref<SceneObject> m_VideoObject_;
    Callback<> m_VideoStartPlayCallback_, m_VideoEndCallback_;
    AttentionHold attention_;
};
