/*
 * True only while the film's window is there and its player runs.
 */
#include "deco/film/CGVideoManager.h"

#include "engine/draw/VideoPlayer.h"

bool CGVideoManager::IsVideoPlaying() const {
    const auto* player = m_VideoObject_ ? m_VideoObject_->Get<VideoPlayer>() : nullptr;
    return player && player->IsPlaying();
}
