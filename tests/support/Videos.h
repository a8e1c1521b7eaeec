#pragma once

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
    bool CanPlayRV(const std::string&) override { return true; }
    bool CanShowLevelWinRV() override { return hasBox; }
    void PlayRV(const std::string&, Callback<bool> callback, bool) override { asked.push_back(callback); }

    bool hasBox = false;  // One brings a box after a win.
    std::vector<Callback<bool>> asked;
};
