#pragma once

#include "framework/Manager.h"
#include "network/BIManager.h"
#include "network/SessionState.h"

// Carries what waits in the BIManager to the game's server, one batch after the other. Whatever happens to
// the game or to an answer, the server counts each event once: it knows them by the time and the number that
// they got when their batch was made. So a batch is on the disk before it leaves, and goes out unchanged
// until it has been answered.
class EventUpload : public Manager<EventUpload> {
public:
    void InitImmediately() override;
    void Frame() override;
    // A player who is away may never come back, and no frame follows: from then on each event goes to the
    // disk at once.
    void FocusChanged(bool focused) override;
    void PauseChanged(bool paused) override;
    void Quitting() override;

private:
    bool SayFarewell();
    bool MaySend() const;
    void SendNext();
    void AskTime();
    void MakeBatch();
    void SendBatch();
    void TryLater(bool isRefused);
    void EndBatch();
    // What waits belongs to the player as he is now, whoever comes after him.
    void SignAll();

    SessionState session_;
    double lastTick_ = 0, lastBackup_ = 0, lastBatch_ = 0;  // By Clock::RealTime.

    BIManager::Reports batch_;  // Until the server has answered.
    bool isUnderWay_ = false;
    double nextTry_ = 0, pause_ = 0;
    int refusals_ = 0;
    bool isLeaving_ = false;  // Nothing waits for its time any more.
};
