/*
 * Shows either the button or the word, or neither, by asking the ads whether the placement has a
 * video. Bind must come first, since Look and Offer only find a component that is there already.
 * All of them, and Frame once a second, end in Update, which alone changes what is visible.
 */
#include "ads/VideoButton.h"

#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

REGISTER_COMPONENT(VideoButton);

void VideoButton::Bind(SceneObject* group, const char* button, const char* word, const std::string& placement,
                       Word from) {
    if (!group) return;
    // Binding a group again reuses its component, so hadVideo_ and isOffered_ keep their values.
    auto& video = group->GetOrAdd<VideoButton>();
    video.button_ = group->Find(button);
    video.word_ = group->Find(word);
    if (!video.button_ || !video.word_)
        DebugUtil::LogError("{0} lacks {1} or {2}", group->Path(), button, word);
    video.placement_ = placement;
    video.from_ = from;
    AdRewardedVideoPlacementMonitor::Bind(video.button_.Get(), placement);
    video.Update();
}

bool VideoButton::Look(const SceneObject* group) {
    auto* video = group ? group->Get<VideoButton>() : nullptr;
    return video && video->Update();
}

bool VideoButton::Offer(const SceneObject* group, bool isOffered) {
    if (auto* video = group ? group->Get<VideoButton>() : nullptr) video->isOffered_ = isOffered;
    return Look(group);
}

// Where there is no advertising, nobody misses a video.
bool VideoButton::Update() {
    // Each look, whoever asked for it, puts the next one from Frame off by a second. Real time is
    // used for this.
    nextLook_ = Clock::RealTime() + 1;
    auto& ads = AdSubSystem::Instance();
    const bool hasVideo = isOffered_ && ads.CanPlayRV(placement_);
    // Once true it stays so: a word that waits for a first video may then come whenever the video
    // is gone.
    hadVideo_ |= hasVideo;
    const bool mayMiss = isOffered_ && ads.HasAds() && (hadVideo_ || from_ == Word::FromTheStart);
    CommonUtils::SetVisible(button_.Get(), hasVideo);
    CommonUtils::SetVisible(word_.Get(), !hasVideo && mayMiss);
    // This tells of any video so far, not of one now: it can be true while the button is hidden.
    return hadVideo_;
}

void VideoButton::Frame() {
    if (Clock::RealTime() >= nextLook_) Update();
}
