#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ads/AdSubSystem.h"
#include "support/Global.h"

// Videos can be watched, and end when a test says so.
class Videos : public Global<AdSubSystem> {
public:
    bool HasAds() override { return true; }
    bool CanPlayRV(const std::string&) override { return isReady; }
    bool CanPlayInterstitial(const std::string&) override { return false; }
    bool CanShowLevelWinRV() override { return hasBox; }
    void PlayRV(const std::string&, Callback<bool> answer, std::function<void()> reward) override {
        asked.push_back({std::move(answer), std::move(reward)});
    }

    struct Video {
        Callback<bool> answer;
        std::function<void()> reward;

        // Ends it.
        void operator()(bool isWatched) const {
            if (isWatched && reward) reward();
            answer(isWatched);
        }
    };
    std::vector<Video> asked;
    bool isReady = true;
    bool hasBox = false;  // One brings a box after a win.
};
