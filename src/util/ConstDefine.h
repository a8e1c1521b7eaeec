#pragma once

// Numbers and names that several features share with the tables and the servers.
struct ConstDefine {
    // The character who keeps the player company in windows.
    static constexpr int HostNpcID = 1;

    // ---- Where a video may be offered ----

    static constexpr const char* MatchPropRV = "MONETIZATION_AD_EVENT_PLACEMENT_R_INNER_LEVEL_BOOST";
    static constexpr const char* ShufflePropRV =
        "MONETIZATION_AD_EVENT_PLACEMENT_R_INNER_LEVEL_BOOST_REFRESH";
    static constexpr const char* InGameBalloon = "MONETIZATION_AD_EVENT_PLACEMENT_R_INNER_BALLOON";
    static constexpr const char* MasterCardRV = "MONETIZATION_AD_EVENT_PLACEMENT_R_MASTERCARD_ONEDAY";
    static constexpr const char* MasterCardBalloon = "MONETIZATION_AD_EVENT_PLACEMENT_R_INNER_BALLOON_MASTER";
    static constexpr const char* InGameReviveRV = "MONETIZATION_AD_EVENT_PLACEMENT_R_MORE_CHANCE";
    static constexpr const char* ActivityRevive = "MONETIZATION_AD_EVENT_PLACEMENT_R_UNLIMIT_RELIVE";
    static constexpr const char* FastCrashTimeUp = "MONETIZATION_AD_EVENT_PLACEMENT_R_MORE_TIME";
    static constexpr const char* BuyEnergyRV = "MONETIZATION_AD_EVENT_PLACEMENT_R_ASK_FOR_ENERGY";
    static constexpr const char* NormalDoubleLevelRewards =
        "MONETIZATION_AD_EVENT_PLACEMENT_R_ASK_FOR_DOUBLE_COINS";
    static constexpr const char* LevelWinRV = "MONETIZATION_AD_EVENT_PLACEMENT_R_GAME_WIN";
    static constexpr const char* DailyBonusRV = "MONETIZATION_AD_EVENT_PLACEMENT_R_DAILY_BONUS";
    static constexpr const char* PiggyRV = "MONETIZATION_AD_EVENT_PLACEMENT_R_PIGGY_BANK";
    static constexpr const char* GiftRV = "MONETIZATION_AD_EVENT_PLACEMENT_R_R_REMOVE_I";
    static constexpr const char* SpinRV = "MONETIZATION_AD_EVENT_PLACEMENT_R_SPIN";
    static constexpr const char* TrainRefresh = "MONETIZATION_AD_EVENT_PLACEMENT_R_TRAIN_REFRESH_TIME";
    static constexpr const char* TrainResign = "MONETIZATION_AD_EVENT_PLACEMENT_R_TRAIN_RETROACTIVE";

    // ---- Where an interstitial may come ----

    static constexpr const char* InGameQuit = "MONETIZATION_AD_EVENT_PLACEMENT_I_INNER_QUIT_BACKTO_MAIN";
    static constexpr const char* InGameLoseChest =
        "MONETIZATION_AD_EVENT_PLACEMENT_I_INNER_LOSECHEST_BACKTO_MAIN";
    static constexpr const char* InGameSucReturnHome =
        "MONETIZATION_AD_EVENT_PLACEMENT_I_INNER_WIN_BACKTO_MAIN";
    static constexpr const char* InGameCloseRevive =
        "MONETIZATION_AD_EVENT_PLACEMENT_I_CLOSE_REVIVE_FUNCTION";
    static constexpr const char* InGameFailUIQuit =
        "MONETIZATION_AD_EVENT_PLACEMENT_I_INNER_FAIL_BACKTO_MAIN";
    static constexpr const char* InGameRetryInt =
        "MONETIZATION_AD_EVENT_PLACEMENT_I_INNER_RETRY_BACKTO_INNER";
};
