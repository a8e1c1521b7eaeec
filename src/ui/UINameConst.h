/*
 * Holds the paths by which windows are asked for, as compile-time strings without state.
 * UIRoot::CreateWindow puts a folder before a path to find the template, trying one with "_Pad"
 * behind it first on squarish screens, and names the new object after the part behind the last
 * slash. WindowRegistration::ClassOf looks for a registered class by that same part. So a path,
 * its template and its class have to be renamed together, while the constant's own name plays no
 * part in the lookup.
 */
#pragma once

// The paths of the windows. A path names a template below "Prefabs/UI/", and its last part the class that
// serves it, with "Controller" behind it.
class UINameConst {
public:
    // ---- Windows of the home, and those that can open anywhere ----

    static constexpr const char* UIDecorationMain = "Home/UIDecorationMain";
    static constexpr const char* UIMainGroup = "Home/UIMainGroup";
    // Without a slash the whole path counts as the last part, so the class looked for is
    // UIInDevelopingController.
    static constexpr const char* UIInDeveloping = "UIInDeveloping";
    static constexpr const char* UIMsgBox = "Home/UIMsgBox";
    static constexpr const char* UIMsgBoxWithTexture = "Home/UIMsgBoxWithTexture";
    static constexpr const char* UICurrencyGroup = "Home/UICurrencyGroup";
    static constexpr const char* UIStory = "Story/UIStory";
    // The constant and the path differ here: the class that serves it is looked up as
    // UIYourNameController, not as UINameEditController.
    static constexpr const char* UINameEdit = "Story/UIYourName";
    static constexpr const char* GameShopPanel = "Shop/UIShopPanel";
    static constexpr const char* TipReward = "TimeLimitPass/TipReward";
    static constexpr const char* UITipBox = "Home/UITipBox";
    // The last part has no "UI" in front, and nothing adds it: the lookup asks for
    // SaveProgressController.
    static constexpr const char* UISaveProgress = "Common/SaveProgress";
    static constexpr const char* UIChooseProgress = "Common/UIChooseProgress";
    static constexpr const char* UINotice = "Common/Notice";
    static constexpr const char* UILogin = "Home/Login";
    static constexpr const char* UIChoseRoom = "Home/UIChoseRoom";
    static constexpr const char* UIInventory = "Home/UIInventory";
    static constexpr const char* UIInventoryLetter = "Home/UIInventoryLetter";
    // UIRoot leaves windows out of its reports when their name contains "UIGetReward". This one is
    // therefore never part of the trail that led to an offer.
    static constexpr const char* UIGetReward = "Common/UIGetReward";
    static constexpr const char* UIGetRewardInt = "Common/UIGetRewardInt";
    // The last part, UIGetRewardSpinner, contains "UIGetReward" too, so the reports pass over this
    // window as well. A new path with that text in its last part would drop out of them in the
    // same way.
    static constexpr const char* UISpinAdReward = "Common/UIGetRewardSpinner";
    static constexpr const char* UIRVShop = "Shop/UIRVShopPanel";
    static constexpr const char* UISafeBox = "Shop/UISafeBox";
    static constexpr const char* UISafeBoxReward = "Shop/UISafeBoxReward";
    static constexpr const char* UIDailyBonus = "Home/UIDailyBonus";
    static constexpr const char* UIChooseLanguage = "Home/UIChooseLanguage";
    static constexpr const char* UILanguage = "Home/UILanguage";
    static constexpr const char* UIRVMarket = "Shop/UIADSShopPanel";
    static constexpr const char* UIMasterCard = "Shop/UIMasterCard";
    static constexpr const char* UIMasterCardReward = "Shop/UIMasterCardReward";
    static constexpr const char* UIShopMasterReward = "Shop/UIGetRewardMaster";
    static constexpr const char* UIFurnitureShop = "Shop/UIFurnitureShopPanel";
    // "UIFurnitureGetReward" does not contain "UIGetReward" in one piece, so unlike the reward
    // windows above it is remembered for the reports.
    static constexpr const char* UIFurnitureShopBuyReward = "Shop/UIFurnitureGetReward";
    static constexpr const char* UIDailyTask = "Common/UIDailyTask";
    static constexpr const char* UINotice3 = "Common/UINotice3";
    static constexpr const char* Notice4 = "Common/Notice4";
    static constexpr const char* UIBuyEnergy = "Home/UIBuyEnergy";
    static constexpr const char* UIWaiting = "Home/UIWaiting";
    static constexpr const char* UITransition = "Common/UITransition";
    // The seasonal variants keep "UITransition" at the start of their last part. That is what
    // keeps them out of the reports without an entry of their own in UIRoot.
    static constexpr const char* UIThanksGivingTransition = "Common/UITransitionThanksGiving";
    static constexpr const char* UIChristmasTransition = "Common/UITransitionChristmas";
    static constexpr const char* UIValentineTransition = "Common/UITransitionValentineDay";
    static constexpr const char* UIBluePrint = "Story/UIBlueprint";
    // UITouchMaskController opens this path itself, as a Fixed window, and is also the class that
    // the path leads to. The reports skip it by its name.
    static constexpr const char* UITouchMask = "Common/UITouchMask";
    static constexpr const char* UIComingSoon = "Home/UIComingSoon";
    static constexpr const char* UIDownLoading = "Home/UIDownLoading";
    static constexpr const char* UIDownLoadFinish = "Home/UIDownLoadFinish";
    static constexpr const char* UICoupon = "Common/Coupon";
    static constexpr const char* UILikeUs = "Home/UILikeUs";
    static constexpr const char* UISpin = "Home/UISpinner";
    static constexpr const char* UINewTile = "Home/UINewTile";
    static constexpr const char* UIJackPot = "Home/UISpinnerJackpotReward";
    static constexpr const char* UINewTilePreview = "Home/UINewTilePreview";
    static constexpr const char* UIAnnouncement = "Home/UINewEvent";
    // Reports show the last part of the path, so this window appears there as UIClockOfCake.
    // Changing the path changes what the reports say, even when the constant stays as it is.
    static constexpr const char* UILevelRush = "Home/UIClockOfCake";
    static constexpr const char* UIBattlePass = "Home/UIBattlePass";
    static constexpr const char* UIBattleBuy = "Home/UIBattlePassBuy";
    static constexpr const char* UIBattleHelp = "Home/UIBattlePassHelp";
    static constexpr const char* UILevelTrain = "Home/UILevelChallenge";
    static constexpr const char* UILevelTrainHelp = "Home/UITrainHelp";
    static constexpr const char* UILevelChallengeResign = "Home/UILevelChallengeActivation";
    static constexpr const char* UITrainGetReward = "Home/UILevelChallengeWellDone";
    static constexpr const char* UINoInternetHint = "Home/UINoInternetHint";
    static constexpr const char* UIContactUs = "Home/UIContactUs";
    static constexpr const char* UIRateUs = "Home/UIRateUs";
    static constexpr const char* Mail = "Home/UIMail";
    // Looked up as UISetController and reported as UISet.
    static constexpr const char* Settings = "Home/UISet";
    static constexpr const char* FBLoginFirst = "Common/FBLoginFirst";
    static constexpr const char* InviteBackground = "Common/InviteBackground";
    static constexpr const char* DebugLocale = "Home/UILanguageDebugTmp";

    // ---- Windows of a level ----

    static constexpr const char* UIGameMain = "Tile/UIGameMain";
    static constexpr const char* UIFREEPROPS = "Tile/UIGameGetProps";
    static constexpr const char* UIGameChestGoal = "Tile/UIGameTarget";
    static constexpr const char* UIFastCrashTimeGoal = "Tile/UIGameTargetTime";
    static constexpr const char* UIGameFTE = "Tile/UIGameFTE";
    static constexpr const char* UIGameSuccess = "Tile/UISuccess";
    static constexpr const char* UIGameNormalReward = "Tile/UIGameGetReward";
    static constexpr const char* UIGameOpenBox = "Tile/UIGameGetBoxReward";
    static constexpr const char* UILevelWinRVBox = "Tile/UIGameGetExtraBoxReward";
    static constexpr const char* UIExitTile = "Tile/UIExit";
    static constexpr const char* UIResurrect = "Tile/UIResurgence";
    static constexpr const char* UITimeUp = "Tile/UITimeUp";
    static constexpr const char* UILoseChest = "Tile/UILoseBoxHint";
    static constexpr const char* UIRetry = "Tile/UIRetry";
    static constexpr const char* UIBubble = "Tile/UILightBulb";
    static constexpr const char* UIBubbleNew = "Tile/UILightBulbNew";
    static constexpr const char* UIParcel = "Tile/UIParcel";
    static constexpr const char* UITileEffect = "Tile/UITileGameEffect";
    static constexpr const char* UIBuyReviveItem = "Tile/UIGameGetResurgenceProps";
    static constexpr const char* UITreasureReward = "Tile/UIChestLevelReward";
    // Only the part behind the slash counts for the reports, and "UILevelChallengeGetReward" lacks
    // the unbroken "UIGetReward", so this window is remembered.
    static constexpr const char* UIGameTrainGetReward = "Tile/UILevelChallengeGetReward";
    static constexpr const char* UIGamePause = "Tile/UIGamePause";
    static constexpr const char* UITileEffectInventory = "Tile/UIInventoryEffect";
};
