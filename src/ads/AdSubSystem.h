#pragma once

#include <functional>
#include <string>

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"
#include "protocol/BiEventNames.h"

// Decides when a video or an interstitial may be shown, and what the player gets for it.
class AdSubSystem : public GlobalSystem<AdSubSystem>, public IUpdatable {
public:
    void Update(float deltaTime) override {}
    void Init() { Pending("AdSubSystem::Init"); }
    void LoadLocalRefreshedAdConfig() { Pending("AdSubSystem::LoadLocalRefreshedAdConfig"); }
    void RequestIDFAConfig() { Pending("AdSubSystem::RequestIDFAConfig"); }
    void RequestServerCampaignUserGroup() { Pending("AdSubSystem::RequestServerCampaignUserGroup"); }
    void CheckPlatformUserType() { Pending("AdSubSystem::CheckPlatformUserType"); }
    // The two groups that the player belongs to: by where he comes from, and by what he pays.
    int GetCurPlatformUserGroup() { return Pending("AdSubSystem::GetCurPlatformUserGroup", 0); }
    int CurUserType() { return Pending("AdSubSystem::CurUserType", 0); }
    // A level begins: it may offer a prop for a video.
    void Check4InGamePropUI() { Pending("AdSubSystem::Check4InGamePropUI"); }
    void LevelStart4LevelWinRV() { Pending("AdSubSystem::LevelStart4LevelWinRV"); }
    // So many levels have been won.
    void LevelPassed4RVShop(int levels) { Pending("AdSubSystem::LevelPassed4RVShop"); }
    void CheckUserGroupByTime() { Pending("AdSubSystem::CheckUserGroupByTime"); }
    // The player leaves the program, and comes back.
    void OutGame() { Pending("AdSubSystem::OutGame"); }
    bool Back2Game() { return Pending("AdSubSystem::Back2Game", false); }
    // Whether the next return is to be left alone; asking clears it.
    bool CheckSkipPauseInt() { return Pending("AdSubSystem::CheckSkipPauseInt", false); }
    bool CanPlayInterstitial(const std::string& position) {
        return Pending("AdSubSystem::CanPlayInterstitial", false);
    }
    // Shows one; the callback hears whether it was watched.
    void PlayInterstital(const std::string& position, std::function<void(bool)> callback = {}) {
        Pending("AdSubSystem::PlayInterstital");
    }
    // So many seconds more without interstitials. It reports them to analytics.
    void AddNoAdTime(int seconds, BiEventRovanti::ItemChangeReason r, const std::string& data1 = {},
                     const std::string& data2 = {}, const std::string& data3 = {},
                     const std::string& data4 = {}) {
        Pending("AdSubSystem::AddNoAdTime");
    }
    // For developers: so many from now on.
    void DebugSetNoAddTime(int seconds) { Pending("AdSubSystem::DebugSetNoAddTime"); }

    // ---- The piggy bank, which fills with diamonds for a day ----

    void UpdatePiggyBank() { Pending("AdSubSystem::UpdatePiggyBank"); }
    bool CanShowPiggyBank() { return Pending("AdSubSystem::CanShowPiggyBank", false); }
    bool IsCurPiggyFull() { return Pending("AdSubSystem::IsCurPiggyFull", false); }
    float GetCurPiggyProgress() { return Pending("AdSubSystem::GetCurPiggyProgress", 0.0f); }
    std::string GetCurPiggyProgressString() {
        return Pending("AdSubSystem::GetCurPiggyProgressString", std::string());
    }
    std::string GetCurPiggyLeftTime() { return Pending("AdSubSystem::GetCurPiggyLeftTime", std::string()); }

    // The wheel turns for players who have come far enough.
    bool IsSpinOpen() { return Pending("AdSubSystem::IsSpinOpen", false); }

    // ---- The two shops whose goods cost videos ----

    bool IsRVMarketOpen() { return Pending("AdSubSystem::IsRVMarketOpen", false); }
    bool IsRVMarketFinished() { return Pending("AdSubSystem::IsRVMarketFinished", false); }
    void UpdateRVShopState() { Pending("AdSubSystem::UpdateRVShopState"); }
    bool IsRVShopOpen() { return Pending("AdSubSystem::IsRVShopOpen", false); }
    // What comes next there; no picture when all has been bought.
    struct RVShopItem {
        std::string picture;
        bool isFree = false;
    };
    RVShopItem GetCurRVShopItem() { return Pending("AdSubSystem::GetCurRVShopItem", RVShopItem()); }

    // 0 none, 1 a video, 2 an interstitial.
    int PlayingAdState() { return Pending("AdSubSystem::PlayingAdState", 0); }
};
