#include "ads/AdDataConfigManager.h"
#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "levelwindows/revive/SecondChance.h"
#include "levelwindows/revive/SecondChanceWindow.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/ResData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/Utils.h"

namespace {

constexpr const char* noEnergy = "Root/UI/DontHaveEnergyGroup";
constexpr const char* watch = "Root/UI/DontHaveEnergyGroup/ButtonGroup/ButtonWatch";
constexpr const char* refill = "Root/UI/DontHaveEnergyGroup/ButtonGroup/ButtonPlayOn";
constexpr const char* loading = "Root/UI/DontHaveEnergyGroup/ButtonGroup/ButtonLoadADS";

// The level is lost. Another try costs one energy; whoever has none can get some here.
class UIRetryController : public SecondChanceWindow {
    void PrivateAwake() override {
        BindChoice("Root/UI/ButtonClose", Bound(this, &UIRetryController::OnCloseClick));
        BindChoice("Root/UI/ButtonRetry", Bound(this, &UIRetryController::OnRetry));
        BindChoice(refill, Bound(this, &UIRetryController::OnBuyEnergy));
        BindChoice(watch, Bound(this, [this] {
                       isVideoLate_ = true;
                       AskVideo(ConstDefine::BuyEnergyRV, SecondChance::Retry);
                   }));
        AdRewardedVideoPlacementMonitor::Bind(GetItem(watch), ConstDefine::BuyEnergyRV);
        SetText(std::string(refill) + "/DiamondCount/Text",
                std::to_string(MainDataConfigManager::Instance().GlobalConfig().EnergyGemPrice));
        SetText(std::string(refill) + "/Gives/Text",
                "+" + std::to_string(EnergyModel::Instance().MaxEnergy()));
        ShowVideoReward();
    }

    void OnOpenWindow(const Args& objs) override {
        SecondChanceWindow::OnOpenWindow(objs);
        const auto& texts = LocalizationManager::Instance();
        const bool isTrain = LevelDataModel::Instance().LevelChallengeType == ChallengeType::TrainChallenge;
        SetText("Root/UI/Title/Title",
                isTrain ? texts.GetLocalizedString("&key.Train_Bonus")
                        : texts.GetLocalizedStringWithFormat(
                              "&key.UI_choose_level", InGameLevelSubSystem::Instance().GetLevelCountText()));
        ShowTriplesLeft();
        if (SceneObject* people = GetItem("Root/UI/Middle/People"))
            CommonUtils::CreateSpineNpcAt(*people, ConstDefine::HostNpcID, "think", false);
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::BuyEnergyRV, true, "UIRetryController");
        if (!CanPlay()) Start(WaitForEnergy());
    }

    // ---- Energy ----

    static bool CanPlay() {
        return !LevelDataModel::Instance().CostsEnergy() || !EnergyModel::Instance().IsEnergyEmpty();
    }

    // It may come while he thinks about buying some.
    Routine WaitForEnergy() {
        while (!CanPlay()) {
            SetText(std::string(noEnergy) + "/Time",
                    Utils::GetTimeString("%mm:%ss", EnergyModel::Instance().LeftAutoAddEnergyTime() / 1000));
            co_await Seconds(1);
        }
        RefreshButton(false);
    }

    void ShowButtons() override { RefreshButton(std::exchange(isVideoLate_, false)); }

    // A video that has just failed may still come: for a second its button says so.
    void RefreshButton(bool isVideoLate) {
        const bool canPlay = CanPlay();
        const bool hasVideo = AdSubSystem::Instance().CanPlayRV(ConstDefine::BuyEnergyRV);
        CommonUtils::SetVisible(GetItem("Root/UI/ButtonRetry"), canPlay);
        CommonUtils::SetVisible(GetItem("Root/UI/ButtonRetry/Icon"),
                                LevelDataModel::Instance().CostsEnergy());
        CommonUtils::SetVisible(GetItem(noEnergy), !canPlay);
        CommonUtils::SetVisible(GetItem(watch), hasVideo);
        CommonUtils::SetVisible(GetItem(loading), isVideoLate && !hasVideo);
        if (isVideoLate && !hasVideo && !canPlay) Start(RefreshLater());
    }
    Routine RefreshLater() {
        co_await Seconds(1);
        RefreshButton(false);
    }
    void ShowVideoReward() {
        const auto& ads = AdDataConfigManager::Instance();
        const auto* video = ads.GetRVData(AdSubSystem::Instance().CurUserType(), ConstDefine::BuyEnergyRV);
        if (!video) return;
        for (ResData& bonus : ads.GetBonus(video->bonus))
            SetText(std::string(watch) + "/EneryCount/Text", bonus.NumString("+"));
    }
    void OnBuyEnergy() {
        if (EnergyModel::Instance().BuyEnergyWithDiamond()) return Leave(SecondChance::Retry);
        Leave([] { PurchaseSubSystem::Instance().OpenShopPanel([](bool) { SecondChance::OfferRetry(); }); });
    }

    // ---- Another try ----

    void OnRetry() {
        auto& ads = AdSubSystem::Instance();
        if (!ads.CanPlayInterstitial(ConstDefine::InGameRetryInt)) return Leave(SecondChance::Retry);
        SetWaiting(true);
        ads.PlayInterstital(ConstDefine::InGameRetryInt,
                            Bound(this, [this](bool) { Leave(SecondChance::Retry); }));
    }
    void OnCloseClick() override {
        if (!IsWaiting()) Leave();
    }

    bool isVideoLate_ = false;
};
REGISTER_WINDOW(UIRetryController);

}  // namespace
