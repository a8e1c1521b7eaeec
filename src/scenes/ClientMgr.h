#pragma once

#include <memory>

#include "framework/Manager.h"
#include "scenes/SceneFsm.h"

// The one entry for trips into the world: home after the title or a level, and straight into the next level.
// It keeps what the home wants to know when the player arrives.
class ClientMgr : public Manager<ClientMgr> {
public:
    int CurrWorldId = 1;
    int NextWorldId = 1;
    std::string TryIntAd;                       // Where an interstitial may be tried on arrival.
    SceneType EnterScene = SceneType::Non;      // Where the last trip began.
    std::shared_ptr<EnterWorldParm> WorldParm;  // What the last trip brought along.

    void Init() {}
    // Only the player's own tap begins a trip, and none while another one is under way.

    // A trip home. From inside the home only the room changes, behind the curtain.
    void BeforeEnterWorld(EnterWorldParm parm = {});
    // A trip into the next level.
    void GoNextLevelDirectly(EnterWorldParm parm = {});

private:
    static bool IsUnderWay();
    void ChangeRoom();
};
