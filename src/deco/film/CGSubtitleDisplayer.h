#pragma once

#include <string>

#include "engine/objects/Ref.h"
#include "engine/time/Routine.h"

class LocalizeRichText;
class VideoPlayer;

// Shows the words under a film in the player's language, at the time that the film itself tells. Two texts
// take turns, so that one goes while the next comes.
class CGSubtitleDisplayer {
public:
    // The subtitles are listed in "CG/CGSubtitle", with text keys in place of words.
    CGSubtitleDisplayer(VideoPlayer& film, LocalizeRichText& text, LocalizeRichText& text2);
    // For the host to start together with the film.
    Routine Begin() const;

private:
    Ref<VideoPlayer> film_;
    Ref<LocalizeRichText> Text_, Text2_;
    std::string Subtitle_;
};
