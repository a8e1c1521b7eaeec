#pragma once

// Numbers and names that several features share with the tables and the servers.
struct ConstDefine {
    // Who keeps the player company in windows, by the numbers of "storydata".
    static constexpr int HostNpcID = 1;       // The companion.
    static constexpr int NeighbourNpcID = 3;  // Asks him for a good word, and sells him something.
    static constexpr int LadyNpcID = 5;       // Bakes the cakes.

    // ---- Where a video may be offered ----

#define PLACEMENT "MONETIZATION_AD_EVENT_PLACEMENT_"
    static constexpr const char* InGameReviveRV = PLACEMENT "R_MORE_CHANCE";
    static constexpr const char* InGameFreePropsRV = PLACEMENT "R_INNER_LEVEL_BOOST";
    static constexpr const char* BuyEnergyRV = PLACEMENT "R_ASK_FOR_ENERGY";
    static constexpr const char* RVShop = PLACEMENT "R_AD_TASK";
    static constexpr const char* PiggyRV = PLACEMENT "R_PIGGY_BANK";
    static constexpr const char* DailyBonusRV = PLACEMENT "R_DAILY_BONUS";
    static constexpr const char* LevelWinRV = PLACEMENT "R_GAME_WIN";
    static constexpr const char* SpinRV = PLACEMENT "R_SPIN";
    static constexpr const char* GiftRV = PLACEMENT "R_R_REMOVE_I";
    static constexpr const char* InGameBalloon_ = PLACEMENT "R_INNER_BALLOON";
    static constexpr const char* RVMarket = PLACEMENT "R_RVMARKET";
    static constexpr const char* MasterCardBalloon = PLACEMENT "R_INNER_BALLOON_MASTER";
    static constexpr const char* FastCrashTimeUp = PLACEMENT "R_MORE_TIME";
    static constexpr const char* SummerBeachClaimMore = PLACEMENT "R_WINSTREAK_WIN";
    static constexpr const char* SummerBeachWarmYourHeart = PLACEMENT "R_WINSTREAK_FAIL";
    static constexpr const char* RoomFurnitureRV = PLACEMENT "R_GET_FURNITURE";
    static constexpr const char* ThanksGivingGift = PLACEMENT "R_ASK_FOR_PUMPKINCOIN";
    static constexpr const char* MasterCardRV = PLACEMENT "R_MASTERCARD_ONEDAY";
    static constexpr const char* ActivityRevive = PLACEMENT "R_UNLIMIT_RELIVE";
    static constexpr const char* ChristmasGift = PLACEMENT "R_ASK_FOR_XRIMASBELL";
    static constexpr const char* ValentineGift = PLACEMENT "R_ASK_FOR_VALENTINE";
    static constexpr const char* ValentineDoubleReward = PLACEMENT "R_ASK_FOR_DOUBLE_PRIZE";
    static constexpr const char* TrainRefresh = PLACEMENT "R_TRAIN_REFRESH_TIME";
    static constexpr const char* TrainResign = PLACEMENT "R_TRAIN_RETROACTIVE";
    static constexpr const char* InGameFreeShuffleRV = PLACEMENT "R_INNER_LEVEL_BOOST_REFRESH";
    static constexpr const char* NormalDoubleLevelRewards = PLACEMENT "R_ASK_FOR_DOUBLE_COINS";
    static constexpr const char* EasterDayGift = PLACEMENT "R_ASK_FOR_EASTER_EGG";

    // ---- Where an interstitial may come ----

    static constexpr const char* InGameBack2HomeInt = PLACEMENT "I_INNER_BACKTO_MAIN";
    static constexpr const char* Back2GameFromBGInt = PLACEMENT "I_BACKGROUND_BACK";
    static constexpr const char* InGamePauseQuit = PLACEMENT "I_INNER_QUIT_BACKTO_MAIN";
    static constexpr const char* InGameFailUIQuit = PLACEMENT "I_INNER_FAIL_BACKTO_MAIN";
    static constexpr const char* InGameLoseBoxUIQuit = PLACEMENT "I_INNER_LOSECHEST_BACKTO_MAIN";
    static constexpr const char* InGameSucReturnHome = PLACEMENT "I_INNER_WIN_BACKTO_MAIN";
    static constexpr const char* InGameRetryInt = PLACEMENT "I_INNER_RETRY_BACKTO_INNER";
    static constexpr const char* InGameCloseRevive = PLACEMENT "I_CLOSE_REVIVE_FUNCTION";
    static constexpr const char* InstallNodeFinished = PLACEMENT "I_ROOM_FURNITURN_SELECTION_OK";
#undef PLACEMENT
};
