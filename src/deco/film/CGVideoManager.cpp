/*
 * Plays the opening film once and leads the player on, whatever happens to it. TryStartCG covers
 * the home, takes the attention and the back key, and has PreloadVideo build the window; the
 * player then goes from prepared to playing to OnStarted, which uncovers the film. The film's end,
 * a failure, the skip button and the back key all meet in StopVideo, which undoes these steps and
 * tells whatever callbacks are still waiting.
 */
#include "deco/film/CGVideoManager.h"

#include <utility>

#include "config/localization/LocalizeRichText.h"
#include "core/audio/AudioManager.h"
#include "core/timers/TimeScheduler.h"
#include "engine/draw/VideoPlayer.h"
#include "engine/objects/Template.h"
#include "engine/ui/Button.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/StateInHome.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "ui/BackEventManager.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

REGISTER_COMPONENT(CGVideoManager);

constexpr float skipAfter = 3;  // Seconds.
constexpr const char* backKey = "film";

// Hides the home until the film covers it.
void ShowBlackMask(bool isShown) {
    const auto& world = UIRoot::Instance().worldRoot;
    CommonUtils::SetVisible(world ? world->Find("BlackMask") : nullptr, isShown);
}

}  // namespace

void CGVideoManager::TryStartCG(Callback<> onStart, Callback<> onEnd) {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    // Without a saved game there is no way to remember the film, so it is passed over as if seen.
    // `onStart` is not called in either case.
    if (!saved || saved->CommonData.PlayCG) return onEnd();
    // Marked before anything plays: a film that fails or is broken off counts as seen too.
    saved->CommonData.PlayCG = true;
    m_VideoStartPlayCallback_ = std::move(onStart);
    m_VideoEndCallback_ = std::move(onEnd);
    attention_ = AttentionHold::Take();

    Velmora::AudioManager::Instance().StopAllMusic();
    ShowBlackMask(true);
    BackEventManager::Subscribe([this] { return OnBack(); }, -1, backKey);
    if (VideoPlayer* player = PreloadVideo()) return player->Prepare();
    DebugUtil::LogError("the window of the film is missing");
    // One frame later, so that TryStartCG has returned to its caller before the callbacks run,
    // even when there is nothing to show.
    TimeScheduler::NextFrame(Bound(this, &CGVideoManager::StopVideo));
}

VideoPlayer* CGVideoManager::PreloadVideo() {
    constexpr const char* window = "Video/UICGVideo";
    SceneObject* videos = UIRoot::Instance().mRoot->Find("Videos");
    m_VideoObject_ = videos && Templates::Exists(window) ? Templates::Create(window, videos) : nullptr;
    VideoPlayer* player = m_VideoObject_ ? m_VideoObject_->Get<VideoPlayer>() : nullptr;
    if (!player) return nullptr;

    // The handlers have to be in place before TryStartCG calls Prepare, as playing begins only in
    // answer to `prepared`.
    player->prepared.Add(Bound(player, &VideoPlayer::Play));
    player->started.Add(Bound(this, &CGVideoManager::OnStarted));
    player->ended.Add(Bound(this, &CGVideoManager::StopVideo));
    player->failed.Add(Bound(this, [this](const std::string& reason) {
        DebugUtil::LogError("{0}", reason);
        StopVideo();
    }));
    if (SceneObject* skip = m_VideoObject_->Find("SkipButton")) {
        skip->SetActive(false);
        skip->Get<Button>()->tapped.Add(Bound(this, &CGVideoManager::StopVideo));
        // The timer holds a Ref and not the bare pointer, since the film may end within these
        // three seconds and take its button along.
        TimeScheduler::Schedule(skipAfter, [skip = Ref(skip)] { CommonUtils::SetVisible(skip.Get(), true); });
    }
    return player;
}

// From here on the film hides what has to be hidden: at its end one looks through it into the room.
void CGVideoManager::OnStarted() {
    ShowBlackMask(false);
    Velmora::AudioManager::Instance().PlayMusic(RoomManager::Instance().CurrentRoomMusic(), true);
    StateInHome::CGVideoPlay = true;
    auto *text = m_VideoObject_->GetAt<LocalizeRichText>("Text1"),
         *text2 = m_VideoObject_->GetAt<LocalizeRichText>("Text2");
    auto* player = m_VideoObject_->Get<VideoPlayer>();
    if (text && text2) player->Start(CGSubtitleDisplayer(*player, *text, *text2).Begin());
    // Taken out before it is called, so that StopVideo finds it empty and the beginning is not
    // told twice.
    std::exchange(m_VideoStartPlayCallback_, {})();
}

// The back key does what the skip button does, once that is there.
bool CGVideoManager::OnBack() {
    const SceneObject* skip = m_VideoObject_ ? m_VideoObject_->Find("SkipButton") : nullptr;
    if (skip && skip->IsActive()) StopVideo();
    // The answer is the same while the button is still hidden and the press ends nothing.
    return true;
}

void CGVideoManager::StopVideo() {
    // The window, the back key, the attention and the mask are given back first, so the callbacks
    // at the end may already open something new.
    if (m_VideoObject_) m_VideoObject_->Destroy();
    BackEventManager::UnSubscribe(backKey);
    attention_.Release();
    ShowBlackMask(false);
    // Still filled only if the film never started. Then the beginning is told here, just ahead of
    // the end.
    std::exchange(m_VideoStartPlayCallback_, {})();
    std::exchange(m_VideoEndCallback_, {})();
}
