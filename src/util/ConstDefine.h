#pragma once

// Numbers and names that several features share with the tables and the servers.
struct ConstDefine {
    // Who keeps the player company in windows, by the numbers of "storydata".
    static constexpr int HostNpcID = 1;       // The companion.
    static constexpr int NeighbourNpcID = 3;  // Asks him for a good word, and sells him something.
    static constexpr int LadyNpcID = 5;       // Bakes the cakes.

    // Where a video may be offered (R_...) or an interstitial may come (I_...), as tables name these places.
#define PLACEMENTS(PLACE)                                       \
    PLACE(InGameReviveRV, "R_MORE_CHANCE")                      \
    PLACE(InGameFreePropsRV, "R_INNER_LEVEL_BOOST")             \
    PLACE(BuyEnergyRV, "R_ASK_FOR_ENERGY")                      \
    PLACE(RVShop, "R_AD_TASK")                                  \
    PLACE(PiggyRV, "R_PIGGY_BANK")                              \
    PLACE(DailyBonusRV, "R_DAILY_BONUS")                        \
    PLACE(LevelWinRV, "R_GAME_WIN")                             \
    PLACE(SpinRV, "R_SPIN")                                     \
    PLACE(GiftRV, "R_R_REMOVE_I")                               \
    PLACE(InGameBalloon_, "R_INNER_BALLOON")                    \
    PLACE(RVMarket, "R_RVMARKET")                               \
    PLACE(MasterCardBalloon, "R_INNER_BALLOON_MASTER")          \
    PLACE(FastCrashTimeUp, "R_MORE_TIME")                       \
    PLACE(SummerBeachClaimMore, "R_WINSTREAK_WIN")              \
    PLACE(SummerBeachWarmYourHeart, "R_WINSTREAK_FAIL")         \
    PLACE(RoomFurnitureRV, "R_GET_FURNITURE")                   \
    PLACE(ThanksGivingGift, "R_ASK_FOR_PUMPKINCOIN")            \
    PLACE(MasterCardRV, "R_MASTERCARD_ONEDAY")                  \
    PLACE(ActivityRevive, "R_UNLIMIT_RELIVE")                   \
    PLACE(ChristmasGift, "R_ASK_FOR_XRIMASBELL")                \
    PLACE(ValentineGift, "R_ASK_FOR_VALENTINE")                 \
    PLACE(ValentineDoubleReward, "R_ASK_FOR_DOUBLE_PRIZE")      \
    PLACE(TrainRefresh, "R_TRAIN_REFRESH_TIME")                 \
    PLACE(TrainResign, "R_TRAIN_RETROACTIVE")                   \
    PLACE(InGameFreeShuffleRV, "R_INNER_LEVEL_BOOST_REFRESH")   \
    PLACE(NormalDoubleLevelRewards, "R_ASK_FOR_DOUBLE_COINS")   \
    PLACE(EasterDayGift, "R_ASK_FOR_EASTER_EGG")                \
    PLACE(InGameBack2HomeInt, "I_INNER_BACKTO_MAIN")            \
    PLACE(Back2GameFromBGInt, "I_BACKGROUND_BACK")              \
    PLACE(InGamePauseQuit, "I_INNER_QUIT_BACKTO_MAIN")          \
    PLACE(InGameFailUIQuit, "I_INNER_FAIL_BACKTO_MAIN")         \
    PLACE(InGameLoseBoxUIQuit, "I_INNER_LOSECHEST_BACKTO_MAIN") \
    PLACE(InGameSucReturnHome, "I_INNER_WIN_BACKTO_MAIN")       \
    PLACE(InGameRetryInt, "I_INNER_RETRY_BACKTO_INNER")         \
    PLACE(InGameCloseRevive, "I_CLOSE_REVIVE_FUNCTION")         \
    PLACE(InstallNodeFinished, "I_ROOM_FURNITURN_SELECTION_OK")
#define PLACEMENT(name, text) static constexpr const char* name = "MONETIZATION_AD_EVENT_PLACEMENT_" text;
    PLACEMENTS(PLACEMENT)
#define PLACEMENT_NAME(name, text) name,
    static constexpr const char* Placements[] = {PLACEMENTS(PLACEMENT_NAME)};
#undef PLACEMENTS
#undef PLACEMENT
#undef PLACEMENT_NAME
};
