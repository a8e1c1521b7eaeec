#pragma once

#include <optional>
#include <string>

#include "ads/formats/AdTable.h"
#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"
#include "protocol/BiEventNames.h"

struct Delivery;

// Decides when a video or an interstitial may be shown, and what the player gets for it. What windows ask can
// be answered by another subsystem in its place: virtual.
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
    virtual int CurUserType();
    // Whether the player still has the old rooms. A new one is given the new ones at his first login.
    static bool UseOldHomeData();
    static bool NeedRefreshUseOldHomeData();
    static void RefreshUseOldHomeData();
    // A new player has just come in; nobody knows yet what kind of customer he is.
    static void InitUserGroup();
    // A level begins: it may offer a prop for a video.
    void Check4InGamePropUI() { Pending("AdSubSystem::Check4InGamePropUI"); }
    void LevelStart4LevelWinRV() { Pending("AdSubSystem::LevelStart4LevelWinRV"); }
    // So many levels have been won.
    void LevelPassed4RVShop(int levels) { Pending("AdSubSystem::LevelPassed4RVShop"); }
    void CheckUserGroupByTime() { Pending("AdSubSystem::CheckUserGroupByTime"); }
    // The player leaves the program, and comes back.
    void OutGame() { Pending("AdSubSystem::OutGame"); }
    bool Back2Game() { return Pending("AdSubSystem::Back2Game", false); }
    // Whether he is to be asked for the permission to follow his way to the store.
    bool ShouldShowIDFARequest() { return Pending("AdSubSystem::ShouldShowIDFARequest", false); }
    // Whether the next return is to be left alone; asking clears it.
    bool CheckSkipPauseInt() { return Pending("AdSubSystem::CheckSkipPauseInt", false); }
    // The next one is left out.
    virtual void SkipAPauseInt() { Pending("AdSubSystem::SkipAPauseInt"); }
    virtual bool CanPlayInterstitial(const std::string& position) {
        return Pending("AdSubSystem::CanPlayInterstitial", false);
    }
    // Shows one; the callback hears once whether it was watched.
    virtual void PlayInterstital(const std::string& position, Callback<bool> callback = {});

    // ---- Videos for a reward ----

    // Whether there is any advertising at all. Without it nothing waits for a video.
    virtual bool HasAds() { return Pending("AdSubSystem::HasAds", false); }
    // The day's gift and the wheel's free turn need no advertising: there the answer is yes, and the video is
    // over at once.
    virtual bool CanPlayRV(const std::string& placement);
    // Shows one; the callback hears once whether it was watched to its end. By then the player has the reward
    // of that placement, unless `outer_reward` says that the caller gives it.
    virtual void PlayRV(const std::string& placement, Callback<bool> callback, bool outer_reward);
    // A video that brings a box after a win: it comes back after some levels.
    virtual bool CanShowLevelWinRV() { return Pending("AdSubSystem::CanShowLevelWinRV", false); }
    virtual void TakeLevelWinRV() { Pending("AdSubSystem::TakeLevelWinRV"); }
    virtual void GiveUpLevelRV() { Pending("AdSubSystem::GiveUpLevelRV"); }

    // So many seconds more without interstitials. It reports them to analytics.
    void AddNoAdTime(int seconds, BiEventRovanti::ItemChangeReason r, const std::string& data1 = {},
                     const std::string& data2 = {}, const std::string& data3 = {},
                     const std::string& data4 = {}) {
        Pending("AdSubSystem::AddNoAdTime");
    }
    // For developers: so many from now on.
    void DebugSetNoAddTime(int seconds) { Pending("AdSubSystem::DebugSetNoAddTime"); }

    // ---- The piggy bank, which fills with diamonds for a day: AdSubSystem.Piggy.cpp ----

    // Ends it with its day, and begins the first one of the next.
    void UpdatePiggyBank();
    // Whether there is one. Those that can't be paid for here are left out.
    virtual bool CanShowPiggyBank() { return GetCurPiggyBank(); }
    virtual const PiggyBankDataJson* GetCurPiggyBank();
    // Whether it has enough to be opened, and whether no more goes in.
    virtual bool CanPiggyGet();
    virtual bool IsCurPiggyFull();
    // -1 none; 0 it still fills; 1 it can be opened; 2 it is full.
    virtual int GetPiggyBankPhase();
    int GetCurPiggyDiamond();
    float GetCurPiggyProgress();  // From 0 to 1.
    std::string GetCurPiggyProgressString();
    std::string GetCurPiggyAdCountString();
    // The time until its day ends: "02h00m" or "59:59", and "02:00:00".
    std::string GetCurPiggyLeftTime();
    std::string GetCurPiggyLeftDetailTime();
    // A chest has been won.
    virtual void PiggyBankUpdate();
    // It was paid for, or one of its videos was watched. Whether it has opened: then the next one is there,
    // and the caller gives what was in it.
    bool InvokeCurPiggy();
    // One of its videos was watched. The diamonds that this has brought: 0 until it was the last one.
    int WatchPiggyBank();
    // What its purchase brings: what is in it when that begins.
    Delivery PiggyBankDelivery();

    // The player looks at it at home; for a while he needn't be told that it is full.
    void NotePiggyBankSeen();
    // Whether it is full, and the home should say so now; that is asked for once in a while.
    bool CanShowBackMainPiggyBank();
    // The same in a level.
    virtual bool CanShowInGamePiggyBank();
    // Offers it there; `closed` runs when its windows have gone, or at once when there are none.
    virtual void ShowInGamePiggyBank(Callback<> closed);

    // Whether the player has come far enough for the day's gift, and can get it now.
    virtual bool CanShowDailyBonus();

    // ---- The wheel: AdSubSystem.Wheel.cpp ----

    // It turns for players who have come far enough. Once in a while it comes up by itself, when a turn is
    // free: whether it does now.
    bool IsSpinOpen();
    bool AutoPopupSpin();

    // The wheel that he sees; none when there is none. Whoever has a wheel's jackpot already is led to the
    // next one, but never while he looks at it: RefreshSpinJumpDepth looks for that.
    const SpinDataJson* GetCurSpin();
    void RefreshSpinJumpDepth();
    // What a field brings him: another prize when he has all tiles of that set.
    SpinRewardDataJson::Prize GetSpinPrize(const SpinRewardDataJson& field);

    // Whether a turn for a video is there, and the time to the next one.
    enum class SpinRVState { Ready, NoVideo, UsedUp };
    SpinRVState GetSpinRVState();
    std::string GetSpinRVLeftCDTimeText();

    // Takes the price, draws and counts, all in one call, and answers the field where the wheel stops: -1,
    // and nothing has changed, when he can't pay. His prize waits until TakeSpinPrize gives it to him, so the
    // wheel can tell him first, and no kill takes it from him.
    enum class SpinType { Diamonds, Video };
    int TurnSpin(SpinType type);
    // What he has got; none when nothing waits.
    std::optional<SpinRewardDataJson::Prize> TakeSpinPrize();

    // ---- The two shops whose goods cost videos ----

    bool IsRVMarketOpen() { return Pending("AdSubSystem::IsRVMarketOpen", false); }
    bool IsRVMarketFinished() { return Pending("AdSubSystem::IsRVMarketFinished", false); }
    void UpdateRVShopState() { Pending("AdSubSystem::UpdateRVShopState"); }
    bool IsRVShopOpen() { return Pending("AdSubSystem::IsRVShopOpen", false); }
    // Whether it is time for a look at one of them; asking counts as having seen it.
    bool Time2PopUpRVShop() { return Pending("AdSubSystem::Time2PopUpRVShop", false); }
    bool Time2PopUpRVMarket() { return Pending("AdSubSystem::Time2PopUpRVMarket", false); }
    // The market begins anew for whoever gets a card, and when that ends.
    void ResetRVMarket() { Pending("AdSubSystem::ResetRVMarket"); }
    // The market has new goods each day.
    void UpdateRVMarket() { Pending("AdSubSystem::UpdateRVMarket"); }
    // What comes next there; no picture when all has been bought.
    struct RVShopItem {
        std::string picture;
        bool isFree = false;
    };
    RVShopItem GetCurRVShopItem() { return Pending("AdSubSystem::GetCurRVShopItem", RVShopItem()); }

    // 0 none, 1 a video, 2 an interstitial.
    int PlayingAdState() { return Pending("AdSubSystem::PlayingAdState", 0); }

private:
    int DrawSpin(const SpinDataJson& spin);

    int spinJumpDepth_ = 0;
};
