#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "ads/formats/AdTable.h"
#include "engine/draw/Sprite.h"
#include "engine/objects/Callback.h"
#include "framework/SubSystem.h"
#include "protocol/BiEventNames.h"
#include "storage/resources/ResData.h"

class BaseEvent;
class PiggyBankRules;
enum class CommercialUserType;
struct Delivery;

// Decides when a video or an interstitial may be shown, and what the player gets for it. Most games have no
// advertising, and offer neither. What windows ask can be answered by another subsystem in its place:
// virtual. Wheel, piggy bank and both shops have their rules in classes of their own, such as WheelRules:
// this asks them, and pays.
class AdSubSystem : public GlobalSystem<AdSubSystem>, public IUpdatable {
public:
    void Update(float deltaTime) override;
    // The tables are there.
    void Init();
    // Takes the copy of the tables that the server gave last, and asks it for a fresh one:
    // AdSubSystem.Refresh.cpp.
    void LoadLocalRefreshedAdConfig();
    // Whether the player still has the old rooms. A new one is given the new ones at his first login.
    static bool UseOldHomeData();
    static bool NeedRefreshUseOldHomeData();
    static void RefreshUseOldHomeData();

    // Whether there is any advertising; the answer stays the same for the whole run. It doesn't tell whether
    // a video is ready now.
    virtual bool HasAds();
    // What plays: 0 nothing, 1 a video, 2 an interstitial.
    int PlayingAdState() const { return playingAd_; }

    // For reports: the level that the player is in, "0" outside of levels.
    static std::string ReportedLevel();

    // ---- Groups and kinds of players: AdSubSystem.Groups.cpp ----

    // The player's group by where he comes from, his kind by what he has paid. Both choose table rows.
    int GetCurPlatformUserGroup();
    virtual int CurUserType();
    // A new player has just come in; nobody knows yet what kind of customer he is.
    void InitUserGroup();
    double HoursSinceInstall();
    void CheckUserGroupByTime();
    // The player's kind only rises. A purchase counts for more than what the server has said.
    void SetUserGroup(CommercialUserType type, bool isPurchase = false);
    void ServerForceSetUserGroup(CommercialUserType type);
    // The player comes home: from his first visit on he is in the group of his country, or of his campaign.
    void CheckPlatformUserType();
    // Whether the player is in that group now. One who has paid stays where he is.
    bool SetPlatformUserGroup(int group, const std::string& campaign);
    void RequestServerCampaignUserGroup();
    // What else follows from the rows of the player's group, after he or they have changed.
    void DoControl();

    // ---- Videos for a reward: AdSubSystem.Videos.cpp ----

    // Whether one can be offered now. Without advertising the day's gift and the wheel's free turn cost
    // nothing: there the answer is yes, and no video comes.
    virtual bool CanPlayRV(const std::string& placement);
    // Shows one. `reward` gives the player what it brings, in the call that counts it, so it must depend on
    // no window; without one he gets the bonus of the placement. `answer` only shows what has become of it,
    // after the video has gone. One that came too late was answered with a "no", and now with a "yes".
    virtual void PlayRV(const std::string& placement, Callback<bool> answer,
                        std::function<void()> reward = {});
    // Whether the player has come far enough for the day's gift, and can get it now.
    virtual bool CanShowDailyBonus();
    // A level begins. Whoever has no magnet or shuffle left may be offered one for a video.
    void Check4InGamePropUI();
    // A video that brings a box after a win: it comes back after some levels.
    void LevelStart4LevelWinRV();
    virtual bool CanShowLevelWinRV();
    virtual void TakeLevelWinRV();
    virtual void GiveUpLevelRV();

    // ---- Interstitials: AdSubSystem.Interstitials.cpp ----

    virtual bool CanPlayInterstitial(const std::string& position);
    // Shows one; the callback hears once, after the player's thanks, whether it was watched.
    virtual void PlayInterstital(const std::string& position, Callback<bool> callback = {});
    // The next interstitial is left out. Asking whether it is clears that.
    virtual void SkipAPauseInt() { skipsNext_ = true; }
    bool CheckSkipPauseInt() { return std::exchange(skipsNext_, false); }

    // The player can win some time without them: so many seconds more, reported to analytics.
    void AddNoAdTime(int seconds, BiEventRovanti::ItemChangeReason r, const std::string& data1 = {},
                     const std::string& data2 = {}, const std::string& data3 = {},
                     const std::string& data4 = {});
    // For developers: so many from now on.
    void DebugSetNoAddTime(int seconds);
    static bool IsInNoAdsTime();
    static std::int64_t GetNoAdsLeftTime();       // In seconds.
    static std::string GetNoAdsLeftTimeString();  // "05:00", "25h00m".

    // ---- The piggy bank, which fills with diamonds for a day: AdSubSystem.Piggy.cpp ----

    // Ends it with its day, and begins the first one of the next.
    void UpdatePiggyBank();
    // Whether there is one. Those that can't be paid for here are left out.
    virtual bool CanShowPiggyBank() { return GetCurPiggyBank(); }
    virtual const PiggyBankDataJson* GetCurPiggyBank();
    // -1 none; 0 it still fills; 1 it can be opened; 2 it is full.
    virtual int GetPiggyBankPhase();
    virtual bool CanPiggyGet() { return GetPiggyBankPhase() >= 1; }
    virtual bool IsCurPiggyFull() { return GetPiggyBankPhase() == 2; }
    int GetCurPiggyDiamond();
    float GetCurPiggyProgress();  // From 0 to 1.
    std::string GetCurPiggyProgressString();
    std::string GetCurPiggyAdCountString();
    // The time until its day ends: "02h00m" or "59:59", and "02:00:00".
    std::string GetCurPiggyLeftTime();
    std::string GetCurPiggyLeftDetailTime();
    // A chest has been won.
    virtual void PiggyBankUpdate();
    // The piggy bank was paid for, or one of its videos was watched. Whether it has opened: then the next one
    // is there, and the caller gives what was in it.
    bool InvokeCurPiggy();
    // A video for the piggy bank was watched. The diamonds that this brings: 0 until the last one.
    int WatchPiggyBank();
    // What its purchase brings: what is in it when that begins.
    Delivery PiggyBankDelivery();

    // Whether it is full, and home or level should say so now; then they do, and not again for a while.
    bool CanShowBackMainPiggyBank();
    virtual bool CanShowInGamePiggyBank();
    // The player looks at it at home, and needn't be told.
    void NotePiggyBankSeen();
    // Offers it there; `closed` runs when its windows have gone, or at once when there are none.
    virtual void ShowInGamePiggyBank(Callback<> closed);

    // ---- The wheel: AdSubSystem.Wheel.cpp ----

    // The wheel turns for players who have come far enough. Once in a while it comes up by itself, when a
    // turn is free: whether it does now.
    bool IsSpinOpen();
    bool AutoPopupSpin();

    // The wheel that the player sees; none when there is none. Whoever has a wheel's jackpot already is led
    // to the next one, but never while he looks at it: RefreshSpinJumpDepth looks for that.
    const SpinDataJson* GetCurSpin();
    void RefreshSpinJumpDepth();
    // What a field brings the player: another prize when he has all tiles of that set.
    SpinRewardDataJson::Prize GetSpinPrize(const SpinRewardDataJson& field);

    // Whether a turn for a video is there, and the time to the next one.
    enum class SpinRVState { Ready, NoVideo, UsedUp };
    SpinRVState GetSpinRVState();
    std::string GetSpinRVLeftCDTimeText();

    // Takes the price, draws and counts, all in one call, and answers the field where the wheel stops: -1,
    // and nothing has changed, when the player can't pay. His prize waits until TakeSpinPrize gives it to
    // him, so the wheel can tell him first, and no kill takes it from him. Again is a second turn for a
    // video: its prize takes the place of the one that waits.
    enum class SpinType { Diamonds, Video, Again };
    int TurnSpin(SpinType type);
    // What waits, and the same when it is handed over; none when nothing does.
    std::optional<SpinRewardDataJson::Prize> WaitingSpinPrize();
    std::optional<SpinRewardDataJson::Prize> TakeSpinPrize();

    // ---- The video shop, a list of things for each day: AdSubSystem.Shops.cpp ----

    // Something of today's list. It stays as it is, whatever becomes of the tables.
    struct RVShopItem {
        enum class State { AlreadyGot, CanGet, Locked };

        RVShopResDataJson thing;
        int list = 0, place = 0;
        State state = State::Locked;
        bool isPurple = false;

        SpriteName Picture() const;
        SpriteName SmallPicture() const;  // For the button at home.
        ResData Reward() const;           // As windows show it.
    };

    // The shop is there for players who have come far enough, where there is advertising, and not on a day on
    // which it has nothing that they lack.
    bool IsRVShopOpen();
    bool IsRVShopListFinished();
    // Opens it for the first time, and brings the next list with each new day.
    void UpdateRVShopState();
    // Whether it is time for a look at it; asking counts as having seen it.
    bool Time2PopUpRVShop();
    std::string GetCurRVShopListRestTimeString();
    // What the player has got today, what he can get now, and what comes after that.
    std::vector<RVShopItem> GetCurRVShopItems();
    std::optional<RVShopItem> GetCurRVShopItem();
    // Takes the diamonds and gives the thing, in one call. False, and nothing has changed, when the player
    // can't pay or has no use for it any more.
    bool BuyRVShopItem(const RVShopItem& item);
    // Gives the player what he has paid for, and goes on to the next thing.
    void RVShopFinishItem(const RVShopItem& item);

    // ---- The video market, six places with an offer each: AdSubSystem.Shops.cpp ----

    static constexpr int RVMarketPlaces = int(RVMarketPos::End);

    // What a place has now.
    struct RVMarketItem {
        int place = 0;
        RVMarketBonusDataJson offer;
        int watched = 0;  // Videos for it so far.
        bool isFinished = false;
    };

    bool IsRVMarketOpen();
    bool IsRVMarketFinished();
    bool Time2PopUpRVMarket();
    // The market has new offers each day.
    void UpdateRVMarket();
    // The market begins anew for whoever gets a card, and when that ends.
    void ResetRVMarket();
    std::string GetRVMarketLeftTimeString();
    std::optional<RVMarketItem> GetRVMarketItem(int place);
    // Counts a video. With the last one the offer is the player's: whether it is.
    bool RVMarketItemWatched(const RVMarketItem& item);

    // ---- Spare: the game does without these ----

    // For reports: "OnlineTime_90.5", the seconds since the day's first look at the home; "Cur_1_Max_11",
    // rooms; "Diamond_50_Coin_150_Energy_5_Remove_2".
    static std::string GetOnlineTime();
    static std::string GetRoomProgress();
    static std::string GetRes();
    // Players of groups that are given up go to 700, unless they have paid.
    void FixOldUser();
    // For developers: the day's first piggy bank begins now.
    void Debug_ResetPiggy();

private:
    void RefreshLoginTime();
    void TakeConfig(const std::string& text);
    void RequestConfigRefresh();

    void OnIAPItemPaid(const BaseEvent&);
    void MoveTo(int group, const std::string& reason, const std::string& campaign);
    const ServerUserGroupDataJson* GetDestPlatformGroup4Campaign(const std::string& campaign) const;
    void CheckPlatformUserGroup4Campaign();

    void RegisterChecks();
    void RegisterInterstitialChecks();
    void BeginAd(int kind);
    void EndAd();

    static PiggyBankRules PiggyBank();

    bool isInited_ = false;
    NamedList<int> campaigns_;  // The server's numbers for groups, by a part of the campaign's name.
    bool hasAskedForCampaigns_ = false;
    int playingAd_ = 0;
    bool skipsNext_ = false;
    // In real time: the request of the one that plays, the day's first start and the last interstitial.
    double adBegan_ = 0;
    std::optional<double> dayBegan_, lastInterstitial_;
    int spinJumpDepth_ = 0;
};
