/*
 * Pauses the music when the program goes to the background; on return it logs the length and
 * reason of the stay, runs the waiting callbacks and resumes the music.
 */
#include "core/GamePauseManager.h"

#include "core/audio/AudioManager.h"
#include "engine/time/Clock.h"
#include "util/DebugUtil.h"

void GamePauseManager::OnApplicationPause(bool pause) {
    DebugUtil::Log("OnApplicationPause, pause = {0}", pause ? "True" : "False");
    if (pause) {
        m_PauseTime_ = Clock::RealTime();
        return Velmora::AudioManager::Instance().PauseAllMusic();
    }
    DebugUtil::Log("pause time : {0},  pause reason = {1}", Clock::RealTime() - m_PauseTime_,
                   int(pauseReason_));
    // A callback may wait for the next return at once.
    Signal<> called;
    // Emptied before the call, so each callback runs once and one added meanwhile is kept.
    std::swap(called, pauseCallback_);
    called();
    pauseReason_ = 0;
    Velmora::AudioManager::Instance().ResumeAllMusic();
}
