#pragma once

#include "framework/Singleton.h"

// The store's own question how the player likes the game. A desktop has none; with LocalServices a message
// box stands for it.
class GooglePlayReviewManager : public Singleton<GooglePlayReviewManager> {
public:
    // Fetches the question, which can be asked once.
    void Prepare();
    void OpenReview();

private:
    friend class Singleton<GooglePlayReviewManager>;

    bool isPrepared_ = false;
};
