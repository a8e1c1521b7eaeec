/*
 * Shows the day's gift and hands it over once a video has been watched, or merely shows goods that
 * the opener passes in as already given. PrivateAwake chooses the root and counts the event's
 * goods; OnOpenWindow needs both to fill the two slots. A claim goes straight to the reward window
 * or first through PlayRV, and the reward window's callback closes this one. Two flags steer the
 * clicks: one lets a single claim run at a time, the other remembers that the player was asked
 * before leaving.
 */
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "activity/ActivitySubSystem.h"
#include "ads/AdSubSystem.h"
#include "ads/VideoButton.h"
#include "engine/ui/Image.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/bonus/DailyGift.h"
#include "ui/HomeWindow.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// The day's gift, which comes up by itself. "Root" is for everybody, "Root2" for owners of a membership card,
// who get more. Whoever closes it is asked once whether he means it. Opened with what he has got already, it
// has nothing to refuse.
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
        // The video sign is hidden where there is no advertising.
        CommonUtils::SetVisible(GetItem("ClaimButton/Video", root_.Get()), AdSubSystem::Instance().HasAds());
        const auto& events = ActivitySubSystem::Instance();
        if (SceneObject* background = GetItem("ActivityBg", root_.Get())) events.DecoDailyBonus(*background);
        // The event draws its goods in a row of its own. Their number is kept so that OnOpenWindow
        // doesn't take them for a second gift.
        if (SceneObject* row = GetItem("Activity", root_.Get())) added_ = events.AddDailyBonus(row).size();
        if (added_ > 0) MakeRoom();
        // Both figures are made now, so that ShowFace has only to switch between them.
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

    void OnOpenWindow(const Args& args) override {
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::DailyBonusRV, true, "");
        ShowFace(false);
        const auto* given = args.Get<std::vector<ResData>>(0);
        // The mere presence of a list decides, even an empty one: the goods are then his, and
        // Today isn't asked.
        isHis_ = given;
        gift_ = given ? *given : DailyGift::Today();
        // From here on gift_[0] is read, so an empty gift has to close the window first.
        if (gift_.empty()) return CloseWindowWithinUIMgr(true);
        CommonUtils::SetVisible(GetItem("CloseButton", root_.Get()), !isHis_);
        UIUtils::ShowPicture(GetItem<Image>("DiaminGroup/Image", root_.Get()), gift_[0]);
        SetText("DiaminGroup/Text", gift_[0].NumString(""), root_.Get());
        SceneObject* second = TryGetItem("DiaminGroup2", root_.Get());
        // One gift from the tables and two from an event make 3 entries; 3 > 1 + 2 is false, and
        // the second slot stays hidden.
        const bool hasSecond = second && gift_.size() > 1 + added_;
        CommonUtils::SetVisible(second, hasSecond);
        if (!hasSecond) return;
        UIUtils::ShowPicture(GetItem<Image>("Image", second), gift_[1]);
        SetText("Text", gift_[1].NumString(""), second);
    }

    void ShowFace(bool isSad) {
        CommonUtils::SetVisible(GetItem("MiddleGet", root_.Get()), !isSad);
        CommonUtils::SetVisible(GetItem("MiddleLose", root_.Get()), isSad);
    }

    void OnCloseClicked() {
        // The first click only shows the sad face, the second one closes.
        if (hasDeclined_) return CloseWindowWithinUIMgr(true);
        hasDeclined_ = true;
        ShowFace(true);
    }

    void OnClaimClicked() {
        // Sets the flag and reads its old value in one step, so a second click during the video or
        // the reward does nothing. Only a video that wasn't watched clears it again.
        if (std::exchange(isTaking_, true)) return;
        if (isHis_) return ShowGiven(gift_);
        // Shared by both callbacks: the one that gives fills it, the answer shows it. Giving
        // therefore has to come before an answer of true.
        const auto given = std::make_shared<std::vector<ResData>>();
        const auto answer = [this, given](bool isWatched) {
            if (isWatched) return ShowGiven(*given);
            isTaking_ = false;
        };
        // The giving captures a copy of the gift and the shared list but not the window, so it
        // doesn't need this one to be still there.
        AdSubSystem::Instance().PlayRV(ConstDefine::DailyBonusRV, Bound(this, answer),
                                       [gift = gift_, given] { *given = DailyGift::Give(gift); });
    }

    void ShowGiven(const std::vector<ResData>& gift) {
        UIGetRewardController::ShowGiven(gift, Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
    }

    Ref<SceneObject> root_;
    std::vector<ResData> gift_;
    std::size_t added_ = 0;  // So much of it, at its end, is an event's.
    bool isHis_ = false, hasDeclined_ = false, isTaking_ = false;
};
REGISTER_WINDOW(UIDailyBonusController);

}  // namespace
