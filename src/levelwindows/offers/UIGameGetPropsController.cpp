/*
 * Sells a pack of one prop in the middle of a level. InitData takes the boost that the window was
 * opened with, finds the prop's video placement and fills in texts, price and pictures; without a
 * placement the window closes again. Buy pays with diamonds, and Watch plays a video for the bonus
 * of the placement. Both ways, the effect on the prop's button comes last, from callbacks that
 * hold copies of what they need. Who can't pay is led to diamonds, with the same offer to come
 * back to.
 */
#include "ads/AdDataConfigManager.h"
#include "ads/VideoButton.h"
#include "config/tables/formats/GlobalTable.h"
#include "core/audio/AudioManager.h"
#include "engine/ui/Image.h"
#include "levelwindows/LackOfDiamonds.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "network/MirelBI.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/board/Props.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

namespace {

constexpr const char* buyButton = "Root/UI/ButtonPlayOn";
constexpr const char* buttons = "Root/UI/ButtonGroup";  // Where a video can be watched as well.

// Where the piggy bank is offered, for analytics.
constexpr const char* place = "2";

void Report(const char* choice) {
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_BUYPROP_REMOVE_CLICK, choice);
}

// A handful of a prop that the player has run out of: for diamonds, or some for a video.
class UIGameGetPropsController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent("Root/UI/ButtonClose", Bound(this, &UIGameGetPropsController::OnCloseClick));
        // The two layouts each have a button of this name. ShowButtons shows one layout at a time,
        // but both are bound here.
        for (const SceneObject* group : {GetItem("Root/UI"), GetItem(buttons)})
            BindEvent("ButtonPlayOn", Bound(this, &UIGameGetPropsController::Buy), group);
        BindEvent("ButtonWatch", Bound(this, &UIGameGetPropsController::Watch), GetItem(buttons));
    }

    void OnOpenWindow(const Args& objs) override {
        if (const auto* boost = objs.Get<BoostDataJson>(0)) InitData(*boost);
    }

    void InitData(const BoostDataJson& boost) {
        boost_ = boost;
        const Prop* row = FindProp(boost.id);
        // The row also holds the video placement, on which the rest of the window depends, so a
        // prop without one isn't offered at all.
        if (!row || !row->video) {
            DebugUtil::Log("Unknown boost {0}", boost.id);
            return Leave(CloseHandler, true);
        }
        // Has to be set before the calls below, which read it for the buttons, the window event
        // and the bonus.
        placement_ = row->video;
        VideoButton::Bind(GetItem(buttons), "ButtonWatch", "ButtonLoadADS", placement_,
                          VideoButton::Word::AfterAVideo);
        ShowButtons();
        UIRoot::Instance().TriggerWindowEvent(placement_, true, std::string(ClassName()));
        ShowVideoReward();

        const auto prop = ResourceId(boost.id);
        // The price is for the whole pack: 3 pieces at 30 each show 90.
        const std::string price = std::to_string(boost.costAmount * boost.buyCount);
        SetText("Root/UI/Title/Title", UserData::GetResourceName(prop));
        SetText("Root/UI/Middle/TextHint", UserData::GetResourceDesc(prop));
        SetText("Root/UI/Middle/UICount/TextCount", "×" + std::to_string(boost.buyCount));
        SetText("Root/UI/ButtonPlayOn/DiamondCount/Text", price);
        SetText("Root/UI/ButtonGroup/ButtonPlayOn/DiamondCount/Text", price);
        SetText("DiamondButton/Root/CountText", std::to_string(DiamondModel::Instance().DiamondNumber()));
        UIUtils::SetImage(GetItem("Root/UI/Middle/ImageProps/PropsIcon"),
                          UserData::GetResourceIcon(boost.id));
    }

    void ShowButtons() override {
        // Either the group with both buttons is visible or the single buy button, never both, so
        // the player sees one price.
        const bool hasVideo = VideoButton::Look(GetItem(buttons));
        CommonUtils::SetVisible(GetItem(buttons), hasVideo);
        CommonUtils::SetVisible(GetItem(buyButton), !hasVideo);
    }

    void ShowVideoReward() {
        const SceneObject* amount = GetItem("ButtonWatch/EneryCount", GetItem(buttons));
        // The prop's own icon stands in until a bonus brings its picture, and stays if the
        // placement has none.
        UIUtils::SetImage(GetItem("icon_energy", amount), UserData::GetResourceIcon(boost_.id));
        for (const ResData& bonus : AdDataConfigManager::Instance().GetVideoBonus(placement_)) {
            UIUtils::ShowPicture(GetItem<Image>("icon_energy", amount), bonus);
            SetText("Text2", bonus.NumString("+"), amount);
        }
    }

    void OnCloseClick() override {
        // While a payment or a video is under way, closing is ignored and not reported.
        if (!IsWindowOpened() || IsWaiting()) return;
        Report("quit");
        Leave();
    }

    void Watch() {
        if (IsWaiting()) return;
        Report("watch");
        // The bonus is read at the tap and travels with the callback, so the effects don't need
        // this window any more.
        WatchThen(placement_, [goods = AdDataConfigManager::Instance().GetVideoBonus(placement_)] {
            for (const ResData& each : goods) UIGameMainController::PlayAddEffect(each.id);
        });
    }

    void Buy() {
        if (IsWaiting()) return;
        // Set before paying, so that further taps on any button do nothing. It isn't set back,
        // because both ways out of here leave the window.
        SetWaiting(true);
        Report("gem");
        if (!M3GameHelper::BuyGameProps(boost_)) return LeadToDiamonds();
        PlaySound("button_purchase");
        // First the window goes, then the gain is shown, and only after that the prop's button
        // gets its effect. The callbacks copy id and count, as they can't rely on the window's
        // fields by then.
        Leave([prop = boost_.id, count = boost_.buyCount] {
            UIGetRewardController::ShowGiven({RewardOf(prop, count)},
                                             [prop] { UIGameMainController::PlayAddEffect(prop); });
        });
    }

    void LeadToDiamonds() {
        // Holds its own copy of the boost and passes it as the first argument, which is where
        // OnOpenWindow looks for it.
        const auto offerAgain = [boost = boost_] {
            UIManager::Instance().OpenWindow(UINameConst::UIFREEPROPS, {boost});
        };
        Leave([offerAgain] { LackOfDiamonds::LeadOut(place, offerAgain); });
    }

    BoostDataJson boost_;
    // Empty until InitData has found the prop's row.
    std::string placement_;
};
REGISTER_WINDOW(UIGameGetPropsController);

}  // namespace
