#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ads/AdSubSystem.h"

// Stands in for a subsystem of the running game, as long as it lives.
template <class System>
class Instead : public System {
public:
    Instead() { this->ToGlobal(); }
    ~Instead() override { before_.ToGlobal(); }

private:
    System& before_ = System::Instance();
};

// Videos can be watched, and end when a test says so.
class Videos : public Instead<AdSubSystem> {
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
