#include <memory>
#include <string>
#include <vector>

#include "activity/ActivitySubSystem.h"
#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "ads/ClaimDailyBonusEvent.h"
#include "ads/VideoButton.h"
#include "core/events/EventDispatcher.h"
#include "engine/ui/Image.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/Reward.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/HomeWindow.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/DateTime.h"
#include "util/DebugUtil.h"

namespace {

// The day's gift, which comes up by itself. "Root" is for everybody, "Root2" for owners of a membership card,
// who get more. Where it costs a video, whoever closes it is asked once whether he means it. Elsewhere it is
// his already, and there is nothing to refuse.
class UIDailyBonusController : public HomeWindow {
    void PrivateAwake() override {
        const bool hasCard = PurchaseSubSystem::Instance().IsMasterCardUser();
        const std::string root = hasCard ? "Root2" : "Root";
        root_ = GetItem(root);
        CommonUtils::SetVisible(GetItem("Root"), !hasCard);
        CommonUtils::SetVisible(GetItem("Root2"), hasCard);
        if (!root_) return;
        BindWayOut(root + "/CloseButton", Bound(this, &UIDailyBonusController::OnCloseClicked));
        BindWayOut(root + "/ClaimButton", Bound(this, &UIDailyBonusController::OnClaimClicked));
        VideoButton::Bind(root_.Get(), "ClaimButton", "ADSLoadButton", ConstDefine::DailyBonusRV);
        CommonUtils::SetVisible(GetItem("ClaimButton/Video", root_.Get()), AdSubSystem::Instance().HasAds());
        const auto& events = ActivitySubSystem::Instance();
        if (SceneObject* background = GetItem("ActivityBg", root_.Get())) events.DecoDailyBonus(*background);
        if (SceneObject* row = GetItem("Activity", root_.Get())) added_ = events.AddDailyBonus(*row);
        if (!added_.empty()) MakeRoom();
        for (const auto& [face, pose] :
             {std::pair("MiddleGet", hasCard ? "smile" : "suprise2"), std::pair("MiddleLose", "sad")})
            if (SceneObject* person = GetItem(std::string(face) + "/Person", root_.Get()))
                CommonUtils::CreateSpineNpcAt(*person, ConstDefine::NeighbourNpcID, pose, false);
    }

    // With what an event adds, the row of gifts still lies in the middle.
    void MakeRoom() const {
        constexpr float half = 52;
        for (const char* gift : {"DiaminGroup", "DiaminGroup2", "Activity"})
            if (SceneObject* item = root_->Find(gift))
                item->SetLocalPosition(item->LocalPosition() - Vec3{half, 0, 0});
    }

    void OnOpenWindow(const Args&) override {
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::DailyBonusRV, true, "");
        ShowFace(false);
        gifts_ = TodaysGifts();
        if (gifts_.empty()) {
            DebugUtil::LogError("Can't find bonus for {0} in usergroup {1}", ConstDefine::DailyBonusRV,
                                AdSubSystem::Instance().CurUserType());
            return CloseWindowWithinUIMgr(true);
        }
        SetText("DiaminGroup/Text", gifts_[0].NumString(""), root_.Get());
        if (gifts_.size() > 1) {
            UIUtils::ShowPicture(GetItem<Image>("DiaminGroup2/Image", root_.Get()), gifts_[1]);
            SetText("DiaminGroup2/Text", gifts_[1].NumString(""), root_.Get());
        }
        gifts_.insert(gifts_.end(), added_.begin(), added_.end());
        isHis_ = !AdSubSystem::Instance().HasAds();
        CommonUtils::SetVisible(GetItem("CloseButton", root_.Get()), !isHis_);
        if (isHis_) gifts_ = Give(gifts_);
    }

    static std::vector<ResData> TodaysGifts() {
        const auto& tables = AdDataConfigManager::Instance();
        const RvAdDataJson* place =
            tables.GetRVData(AdSubSystem::Instance().CurUserType(), ConstDefine::DailyBonusRV);
        std::vector<ResData> gifts = place ? tables.GetBonus(place->bonus) : std::vector<ResData>();
        if (gifts.empty() || !PurchaseSubSystem::Instance().IsMasterCardUser()) return gifts;
        const AdGlobalDataJson& more = tables.GlobalData();
        gifts[0] = RewardOf(gifts[0].id, gifts[0].num.Num() + more.DailyBonusAddByMasterCard);
        if (more.DailyBonusAddBubbleByMasterCard > 0)
            gifts.push_back(
                RewardOf(ResourceId::RESOURCE_ITEM_MATCH_ID, more.DailyBonusAddBubbleByMasterCard));
        return gifts;
    }

    void ShowFace(bool isSad) {
        CommonUtils::SetVisible(GetItem("MiddleGet", root_.Get()), !isSad);
        CommonUtils::SetVisible(GetItem("MiddleLose", root_.Get()), isSad);
    }

    void OnCloseClicked() {
        if (hasDeclined_) return CloseWindowWithinUIMgr(true);
        hasDeclined_ = true;
        ShowFace(true);
    }

    void OnClaimClicked() {
        if (isTaking_) return;
        isTaking_ = true;
        if (isHis_) return ShowGiven(gifts_);
        const auto given = std::make_shared<std::vector<ResData>>();
        const auto answer = [this, given](bool isWatched) {
            if (isWatched) return ShowGiven(*given);
            isTaking_ = false;
        };
        AdSubSystem::Instance().PlayRV(ConstDefine::DailyBonusRV, Bound(this, answer),
                                       [gifts = gifts_, given] { *given = Give(gifts); });
    }

    void ShowGiven(const std::vector<ResData>& gifts) {
        UIGetRewardController::ShowGiven(gifts, Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
    }

    static std::vector<ResData> Give(const std::vector<ResData>& gifts) {
        EventDispatcher::Instance().DispatchEvent(ClaimDailyBonusEvent(
            CommonUtils::ConvertFromUnixTimestamp(CommonUtils::GetTimeStamp()).DayOfYear()));
        return UserData::Instance().Give(
            gifts, {BiEventRovanti::ITEM_CHANGE_REASON_ADS,
                    std::to_string(InGameLevelSubSystem::Instance().GetCurLevelCount()), "0",
                    ConstDefine::DailyBonusRV});
    }

    Ref<SceneObject> root_;
    std::vector<ResData> gifts_, added_;  // With what an event adds.
    bool isHis_ = false, hasDeclined_ = false, isTaking_ = false;
};
REGISTER_WINDOW(UIDailyBonusController);

}  // namespace
