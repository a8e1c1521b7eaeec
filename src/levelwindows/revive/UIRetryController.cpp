/*
 * Asks a player who has lost whether he wants to try again, and helps him to energy if he needs
 * it. CanPlay decides between two sets of buttons: a plain retry, or a refill for diamonds and a
 * video. While energy is missing, WaitForEnergy looks once a second and swaps the sets when it
 * arrives. Retry, refill and video all end in SecondChance::Retry, handed to the leaving window as
 * its next step.
 */
#include "ads/AdDataConfigManager.h"
#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Touch.h"
#include "home/visit/StateInHome.h"
#include "levelwindows/revive/SecondChance.h"
#include "levelwindows/revive/SecondChanceWindow.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/ResData.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/Utils.h"

namespace {

// The three paths below lie inside this group, so hiding it hides each way to get energy.
constexpr const char* noEnergy = "Root/UI/DontHaveEnergyGroup";
constexpr const char* ways = "Root/UI/DontHaveEnergyGroup/ButtonGroup";
constexpr const char* watch = "Root/UI/DontHaveEnergyGroup/ButtonGroup/ButtonWatch";
constexpr const char* refill = "Root/UI/DontHaveEnergyGroup/ButtonGroup/ButtonPlayOn";

// The level is lost. Another try costs one energy; whoever has none can get some here.
class UIRetryController : public SecondChanceWindow {
    void PrivateAwake() override {
        BindChoice("Root/UI/ButtonClose", Bound(this, &UIRetryController::OnCloseClick));
        BindChoice("Root/UI/ButtonRetry", Bound(this, &UIRetryController::OnRetry));
        BindChoice(refill, Bound(this, &UIRetryController::OnBuyEnergy));
        // A watched video leads straight to the next try, without a press on ButtonRetry.
        BindChoice(watch,
                   Bound(this, [this] { WatchThen(ConstDefine::BuyEnergyRV, SecondChance::Retry, true); }));
        VideoButton::Bind(GetItem(ways), "ButtonWatch", "ButtonLoadADS", ConstDefine::BuyEnergyRV,
                          VideoButton::Word::AfterAVideo);
        SetText(std::string(refill) + "/DiamondCount/Text",
                std::to_string(MainDataConfigManager::Instance().GlobalConfig().EnergyGemPrice));
        SetText(std::string(refill) + "/Gives/Text",
                "+" + std::to_string(EnergyModel::Instance().MaxEnergy()));
        ShowVideoReward();
    }

    void OnOpenWindow(const Args& objs) override {
        SecondChanceWindow::OnOpenWindow(objs);
        const auto& texts = LocalizationManager::Instance();
        // A train level has a fixed title; the others show their number.
        const bool isTrain = LevelDataModel::Instance().IsTrain();
        SetText("Root/UI/Title/Title",
                isTrain ? texts.GetLocalizedString("&key.Train_Bonus")
                        : texts.GetLocalizedStringWithFormat(
                              "&key.UI_choose_level", InGameLevelSubSystem::Instance().GetLevelCountText()));
        ShowReason();
        ShowTriplesLeft();
        if (SceneObject* people = GetItem("Root/UI/Middle/People"))
            CommonUtils::CreateSpineNpcAt(*people, ConstDefine::HostNpcID, "think", false);
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::BuyEnergyRV, true, "UIRetryController");
        // The base class has already called ShowButtons, so the right set is visible; the routine
        // is needed only while energy is missing.
        if (!CanPlay()) Start(WaitForEnergy());
    }

    // Whoever couldn't pay for a second chance hasn't been asked, nor told what has happened.
    void ShowReason() {
        const auto& level = LevelDataModel::Instance();
        const M3GameManager* board = M3GameManager::Instance();
        // Time is the reason only in a FastCrash level whose board still exists and whose clock
        // stands at 0. In all other cases, also without a board, the full row is named.
        const bool isTimeUp =
            board && level.CurLevelType() == LevelType::FastCrash && board->FastCrashLeftTime() == 0;
        const auto& texts = LocalizationManager::Instance();
        SetText("Root/UI/Middle/Reason", texts.GetLocalizedString(isTimeUp ? "&key.UI_game_time_up_title_text"
                                                                           : "&key.UI_game_row_full_text"));
        if (level.CurLevelChest)
            SetText("Root/UI/Middle/Hint", texts.GetLocalizedString("&key.UI_game_retry_chest_text"));
    }

    // ---- Energy ----

    static bool CanPlay() {
        // A level that costs no energy can be played with none left.
        return !LevelDataModel::Instance().CostsEnergy() || !EnergyModel::Instance().IsEnergyEmpty();
    }

    // It may come while he thinks about buying some.
    Routine WaitForEnergy() {
        // The loop ends by CanPlay, not by the countdown, so energy from any other source ends it
        // too, within about a second. The time left is divided by 1000 before it is formatted:
        // 90000 becomes 90.
        while (!CanPlay()) {
            SetText(std::string(noEnergy) + "/Time",
                    Utils::GetTimeString("%mm:%ss", EnergyModel::Instance().LeftAutoAddEnergyTime() / 1000));
            co_await Seconds(1);
        }
        ShowButtons();
        Touch::LetLook();  // Another button has taken the place of those for energy.
    }

    void ShowButtons() override {
        // Retry and the energy group exclude each other, so he never sees both. The energy icon on
        // the retry button follows the cost of the level, not what he has.
        const bool canPlay = CanPlay();
        CommonUtils::SetVisible(GetItem("Root/UI/ButtonRetry"), canPlay);
        CommonUtils::SetVisible(GetItem("Root/UI/ButtonRetry/Icon"),
                                LevelDataModel::Instance().CostsEnergy());
        CommonUtils::SetVisible(GetItem(noEnergy), !canPlay);
        VideoButton::Look(GetItem(ways));
    }
    void ShowVideoReward() {
        const SceneObject* goods = GetItem("EneryCount", GetItem(watch));
        // The reward is read from the placement that the button requests, so picture and amount
        // follow its configuration.
        for (const ResData& bonus : AdDataConfigManager::Instance().GetVideoBonus(ConstDefine::BuyEnergyRV)) {
            UIUtils::ShowPicture(GetItem<Image>("Energy", goods), bonus);
            SetText("Text", bonus.NumString("+"), goods);
        }
    }
    void OnBuyEnergy() {
        // After a refill the next try starts at once. Otherwise the shop opens, and whatever its
        // result, he comes back to this question, because the loss still stands and energy may
        // still be missing.
        if (EnergyModel::Instance().BuyEnergyWithDiamond()) return Leave(SecondChance::Retry);
        Leave([] { PurchaseSubSystem::Instance().OpenShopPanel([](bool) { SecondChance::OfferRetry(); }); });
    }

    // ---- Another try ----

    void OnRetry() {
        const Callback<> retry = Bound(this, [this] { Leave(SecondChance::Retry); });
        // If an interstitial is accepted, retry has been passed on with it, and the wait keeps a
        // second press from starting another. If not, the try begins right away.
        if (!StateInHome::Instance().OfferInterstitial(ConstDefine::InGameRetryInt, retry)) return retry();
        SetWaiting(true);
    }
    void OnCloseClick() override {
        // No warning here, unlike in the windows before the loss: InitDialog isn't called, so
        // there is no dialog to show.
        if (!IsWaiting()) Leave();
    }
};
REGISTER_WINDOW(UIRetryController);

}  // namespace
