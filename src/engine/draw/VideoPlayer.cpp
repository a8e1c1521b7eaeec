#include "engine/draw/VideoPlayer.h"

#include "engine/system/Pending.h"
#include "engine/time/Tween.h"

namespace {

REGISTER_COMPONENT(VideoPlayer);

}  // namespace

void VideoPlayer::Prepare() {
    Pending("VideoPlayer::Prepare");
    const auto answer = [this] { failed("films can't be played yet: " + video); };
    Tween::DelayedCall(0, answer, this).SetRealTime();
}

void VideoPlayer::Play() { Pending("VideoPlayer::Play"); }

void VideoPlayer::Stop() { Pending("VideoPlayer::Stop"); }

bool VideoPlayer::IsPlaying() const { return Pending("VideoPlayer::IsPlaying", false); }
