/*
 * Offers a revive when the row is full, paid with an item, else with diamonds, or with a video;
 * each success leaves with Resurrect as the next step. PrivateAwake binds the buttons and prepares
 * the warning, OnOpenWindow fills in texts and looks for a pack for a first failure. That pack,
 * kept in m_OpenedPG_, later takes the place of the way to diamonds and of plain giving up.
 * Closing runs through the warning, then perhaps an interstitial, then GiveUp.
 */
#include "levelwindows/revive/UIResurgenceController.h"

#include <fmt/format.h>

#include "ads/VideoButton.h"
#include "config/localization/LocalizationManager.h"
#include "engine/ui/Image.h"
#include "home/visit/StateInHome.h"
#include "levelwindows/revive/SecondChance.h"
#include "network/MirelBI.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/resources/UserData.h"
#include "tilegame/board/M3GameHelper.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/TimeUtils.h"

REGISTER_WINDOW(UIResurgenceController);

static constexpr ResourceId item = ResourceId::RESOURCE_ITEM_REVIVE_ID;

void UIResurgenceController::PrivateAwake() {
    // Fetched once and kept, so that the request, the look of the button and the window event all
    // name the same placement.
    video_ = SecondChance::ReviveVideo();
    BindChoice("Root/UI/ButtonClose", Bound(this, &UIResurgenceController::OnCloseClick));
    for (const char* button : {"Root/UI/ButtonResurgence", "Root/UI/ButtonGroup/ButtonResurgence"})
        BindChoice(button, Bound(this, &UIResurgenceController::OnUseReviveItem));
    BindChoice("Root/UI/ButtonGroup/ButtonWatch", Bound(this, [this] {
                   Report(BiEventRovanti::GAME_EVENT_RELIVE_AD);
                   WatchThen(video_, M3GameHelper::Resurrect, true);
               }));
    VideoButton::Bind(GetItem("Root/UI/ButtonGroup"), "ButtonWatch", "ButtonLoadADS", video_,
                      VideoButton::Word::AfterAVideo);

    InitDialog("idle2");
}

void UIResurgenceController::OnOpenWindow(const Args& objs) {
    SecondChanceWindow::OnOpenWindow(objs);
    UIRoot::Instance().TriggerWindowEvent(video_, true, "UIResurgenceController");
    ShowBanner();
    ShowTriplesLeft();
    SetText("Root/UI/Middle/Text", LocalizationManager::Instance().GetLocalizedStringWithFormat(
                                       "&key.Tile_Revive_Goal", std::to_string(TriplesLeft())));
    SetText("ReviveButton/Root/CountText", std::to_string(UserData::Instance().GetRes(item)));

    auto& packs = PackGroupSubSystem::Instance();
    if (InGameLevelSubSystem::Instance().IsFirstFailed())
        m_OpenedPG_ = packs.TryOpenPackGroup(PackGroupOpenCond::FirstFail, 0);
    // A pack that isn't open at this moment is dropped, so OnPay4Revive and GiveUp need only test
    // the pointer.
    if (m_OpenedPG_ && !packs.IsPackGroupIsOpening(m_OpenedPG_->id())) m_OpenedPG_ = nullptr;

    Report(BiEventRovanti::GAME_EVENT_RELIVE_OPEN);
    ReportTilesLeft("0");
}

// What the player gets: more time, his tiles back, or both once more.
void UIResurgenceController::ShowBanner() {
    // Exactly one of the three groups is visible, and time goes before the rest: a FastCrash level
    // with 30 seconds to give shows IconGroup even after an earlier revive. With 0 seconds, or
    // without a board, ResurrectTimes chooses between the other two.
    const auto& level = LevelDataModel::Instance();
    const int seconds = M3ConfigManager::Instance().GlobalData().FastCrashAddTimeAtRevive;
    const bool isTimed =
        M3GameManager::Instance() && level.CurLevelType() == LevelType::FastCrash && seconds > 0;
    const bool isAgain = level.LevelRuntime().ResurrectTimes > 0;
    CommonUtils::SetVisible(GetItem("Root/UI/IconGroup"), isTimed);
    CommonUtils::SetVisible(GetItem("Root/UI/IconGroup2"), !isTimed && !isAgain);
    CommonUtils::SetVisible(GetItem("Root/UI/IconGroup3"), !isTimed && isAgain);
    SetText("Root/UI/IconGroup/Text", "+" + TimeUtils::InOwnUnits(fmt::format("{}s", seconds)));
}

// The item goes before diamonds, in the same order as OnUseReviveItem takes them: with one in
// stock the button shows a heart and 1, otherwise a diamond and RevivePrice. Both copies of the
// button are filled, since the video decides which of them is seen.
void UIResurgenceController::ShowButtons() {
    const bool hasVideo = VideoButton::Look(GetItem("Root/UI/ButtonGroup"));
    const bool hasHeart = UserData::Instance().CanAford(item, 1);
    const bool canPay = hasHeart || SecondChance::CanPayRevive();
    for (const char* icon : {"Root/UI/ButtonResurgence/Icon", "Root/UI/ButtonGroup/ButtonResurgence/Icon"}) {
        GetItem<Image>(icon)->sprite =
            hasHeart ? "UICommonAtlas/icon_heart" : "UICommonAtlas/icon_small_currency_diamond";
        SetText("Price", std::to_string(hasHeart ? 1 : SecondChance::RevivePrice()), GetItem(icon));
    }
    CommonUtils::SetVisible(GetItem("Root/UI/ButtonResurgence"), !hasVideo);
    CommonUtils::SetVisible(GetItem("Root/UI/ButtonGroup"), hasVideo);
    // On the first offer it stays even for a player who can't pay, because a press leads him to
    // diamonds. Once he is back without them, only the video is left in this group.
    CommonUtils::SetVisible(GetItem("Root/UI/ButtonGroup/ButtonResurgence"), canPay || !IsAskedAgain());
}

// ---- Going on ----

void UIResurgenceController::OnUseReviveItem() {
    // Tested before Pay, so that no item is spent on a level that is already over.
    if (LevelDataModel::Instance().IsOver()) return;
    if (!UserData::Instance().Pay(item, 1, BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_REVIVE,
                                  InGameLevelSubSystem::Instance().GetLevelCountText(),
                                  std::to_string(LevelDataModel::Instance().CurrLevelID())))
        return OnPay4Revive();  // Its price stands on the button.
    Leave(M3GameHelper::Resurrect, true);
}

void UIResurgenceController::OnPay4Revive() {
    // This can also be called from outside, past the test in BindChoice, so it looks for itself
    // whether the window is open.
    if (!IsWindowOpened()) return;
    Report(BiEventRovanti::GAME_EVENT_RELIVE_DIAMOND);
    if (SecondChance::PayRevive()) return Leave(M3GameHelper::Resurrect, true);
    // Diamonds have been tried and nothing was taken. Without a pack he goes to find some and
    // returns through BackToRevive; with one, the pack is shown instead.
    if (!m_OpenedPG_) return Leave([] { SecondChance::FindDiamonds(SecondChance::BackToRevive); });
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_RELIVE_BUNDLE);
    Leave([pack = m_OpenedPG_] { ShowPack(*pack); });
}

void UIResurgenceController::SetGuideParam(const std::string& param) {
    // Any other value changes nothing. ShowButtons sets the visibility of two of these buttons
    // too, so this has to run after it.
    if (param != "FreeOnly") return;
    for (const char* other : {"Root/UI/ButtonClose", "Root/UI/ButtonGroup", "Root/UI/ButtonResurgence"})
        CommonUtils::SetVisible(GetItem(other), false);
    const char* free = "Root/UI/ButtonPlayOnForFree";
    CommonUtils::SetVisible(GetItem(free), true);
    BindChoice(free, Bound(this, [this] { Leave(M3GameHelper::Resurrect, true); }));
}

// ---- Giving up ----

void UIResurgenceController::OnCloseClick() {
    // The wait is tested first, so that a press during it doesn't use up the one warning.
    if (IsWaiting() || AskToStay()) return;
    const Callback<> giveUp = Bound(this, &UIResurgenceController::GiveUp);
    // When the offer is accepted, giveUp has been handed over and the buttons are blocked
    // meanwhile, so he can't give up twice. Otherwise it runs right here.
    if (!StateInHome::Instance().OfferInterstitial(ConstDefine::InGameCloseRevive, giveUp)) return giveUp();
    SetWaiting(true);
}

void UIResurgenceController::GiveUp() {
    // The pack comes before the report: a player who is still to see it hasn't been counted as
    // quitting.
    if (m_OpenedPG_) return Leave([pack = m_OpenedPG_] { ShowPack(*pack); }, true);
    Report(BiEventRovanti::GAME_EVENT_RELIVE_QUIT);
    Leave(CloseHandler, true);
}

// A gift for a player who fails for the first time. Whoever doesn't want that either has lost.
void UIResurgenceController::ShowPack(const PackGroup& pack) {
    const auto bought = [] {
        InGameLevelSubSystem::Instance().ClearFirstFail();
        OpenThen(UINameConst::UIResurrect, SecondChance::GiveUpRow);
    };
    // It captures by reference, so it may run only inside this call, before ShowPack returns. Its
    // result says whether a pack window came up; if not, or if the offer is refused, the row is
    // given up at once and the player isn't left without a next step.
    const auto open = [&] {
        return PackGroupSubSystem::Instance().OpenPackUI(pack, PackGroupSubSystem::Reason::Time, bought,
                                                         SecondChance::GiveUpRow) != nullptr;
    };
    if (!StateInHome::Instance().Offer(open)) SecondChance::GiveUpRow();
}
