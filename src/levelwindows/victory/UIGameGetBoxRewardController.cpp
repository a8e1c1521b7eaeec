/*
 * Shows a won chest beside the coins of the level. The first tap moves it from Closed to Opening
 * and starts the lid; the reveal moves it to Open and brings the rewards, then the piggy bank, and
 * at last Finish, with which the base class offers its video and lets the player leave. The
 * winnings are only read here, from LevelDataModel, and nothing is given out.
 */
#include "assets/ResourcesManager.h"
#include "config/localization/LocalizationManager.h"
#include "core/audio/AudioManager.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "levelwindows/victory/RewardCell.h"
#include "levelwindows/victory/WinRewardWindow.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

// A won chest, closed until the player taps it. What it holds is his already, so he may as well leave it.
class UIGameGetBoxRewardController : public WinRewardWindow {
public:
    // Told by the opening of the chest: its lid is up.
    void PropsRewardAppear() {
        // An opening can call this twice, from the animation and from OpenAtLast. The first call
        // moves the state on and the second finds Open, so the rewards are not shown twice.
        if (state_ != State::Opening) return;
        state_ = State::Open;
        Start(ShowRewards());
    }
    METHODS(UIGameGetBoxRewardController, PropsRewardAppear)

private:
    enum class State { Closed, Opening, Open };

    void OnOpenWindow(const Args& objs) override {
        WinRewardWindow::OnOpenWindow(objs);
        PlaySound("sfx_afterlevel_chest1");
        auto& level = LevelDataModel::Instance();
        CommonUtils::SetVisible(GetItem("Root/OpenButton"), true);
        if (level.CurLevelChest)
            UIUtils::SetAtlasImage(
                GetItem<Image>("Root/Box/UIVisitGetBox/VisitBoxGroup/RewardButton/Visit_box_01"),
                "UITileAtlas", level.CurLevelChest->pic);

        const int coins = level.Winnings().Coins(), more = level.Winnings().MemberCoins();
        // The base class doubles this sum and takes it home, so it must hold both parts: 100 coins
        // and 20 for the member stand in two cells, but coins_ is 120.
        coins_ = coins + more;
        SetText("Root/PropsRewardGroup/PropsReward/PropsCount", std::to_string(coins));
        if (more == 0) return;
        const SceneObject* card = GetItem("Root/PropsRewardGroup/PropsReward2");
        CommonUtils::SetVisible(GetItem("Root/PropsRewardGroup/PropsReward2"), true);
        SetText("PropsCount", std::to_string(more), card);
        CommonUtils::SetVisible(GetItem("IconMaster", card), true);
        CommonUtils::SetVisible(GetItem("IconMaster/Text", card), false);
        CommonUtils::SetVisible(GetItem("IconMaster/UIBg", card), false);
    }

    void OnCloseClick() override {
        // Only a closed chest takes the tap for itself. Later taps go to the base class, which
        // ignores them until Finish has enabled leaving.
        if (state_ == State::Closed)
            OpenChest();
        else
            WinRewardWindow::OnCloseClick();
    }
    const char* LeaveHint() const override { return "Root/ReturnButton"; }

    // ---- The chest ----

    void OpenChest() {
        // Set before the lid moves, because PropsRewardAppear does nothing in any other state.
        state_ = State::Opening;
        PlaySound("sfx_afterlevel_chest2");
        Start(OpenAtLast(RewardCell::OpenBox(Owner())));
    }
    // A second way to the reveal: if the animation doesn't tell the window, the rewards still come
    // when its length has passed. Without it the player could be stuck before Finish.
    Routine OpenAtLast(float seconds) {
        co_await RealSeconds(seconds);
        PropsRewardAppear();
    }

    Routine ShowRewards() {
        SceneObject* row = GetItem("Root/Box/UIVisitGetBox/VisitReawrdContentGroup/RewardGroup");
        for (const ResData& reward : LevelDataModel::Instance().Winnings().Chest()) {
            SceneObject* cell = ResourcesManager::Instance().LoadTemplate("Prefabs/UI/Tile/PropsReward", row);
            // A cell that can't be loaded is skipped, and the rewards after it still come.
            if (cell) FillCell(*cell, reward);
            co_await RealSeconds(RewardCell::SecondsBetween);
        }
        CommonUtils::SetVisible(GetItem("Root/OpenButton"), false);
        // Awaited, so that leaving becomes possible only after the banner has played. With no
        // diamonds it returns at once.
        co_await ShowPiggyBank(LevelDataModel::Instance().Winnings().PiggyBankDiamonds());
        Finish();
    }
    static void FillCell(SceneObject& cell, const ResData& reward) {
        RewardCell::Fill(cell, reward, reward.IsCounted() ? reward.NumString("") : RoomOf(reward));
        // Fill ties UIBg to an empty amount, but furniture has a room name there. This must come
        // after Fill, to show UIBg for furniture all the same.
        CommonUtils::SetVisible(cell.Find("Root/BG/UIBg"), !reward.IsCounted());
    }
    // Where the player finds his new furniture.
    static std::string RoomOf(const ResData& furniture) {
        const RoomDataJson* look = HomeDataConfigManager::Instance().GetRoomData(
            furniture.room, RoomManager::Instance().GetRoomResID(furniture.room));
        // With no data for the room the text is empty, and Fill then hides the count.
        return look ? LocalizationManager::Instance().GetLocalizedString(look->iconName) : "";
    }

    // The piggy bank says how much it has got.
    Routine ShowPiggyBank(int diamonds) {
        if (diamonds == 0) co_return;
        SceneObject* banner =
            ResourcesManager::Instance().LoadTemplate("Prefabs/UI/Tile/SafeBoxGroup", GetItem("Root"));
        if (!banner) co_return;
        SetText("Text", "+" + std::to_string(diamonds), banner);
        auto* animator = banner->Get<Animator>();
        // A banner that can't play its animation stays where it is, and the show goes on without
        // waiting.
        if (animator && animator->Play("Appear")) co_await RealSeconds(animator->Length());
    }

    void ShowDoubled(int coins) override {
        // The base class passes the present sum: 120 makes coins_ 240, and the new cell shows the
        // 120 that came on top. Going home then reports 240.
        coins_ += coins;
        const SceneObject* original = GetItem("Root/PropsRewardGroup/PropsReward");
        if (original) SetText("PropsCount", std::to_string(coins), &original->Clone(original->Parent()));
    }

    State state_ = State::Closed;
};
REGISTER_WINDOW(UIGameGetBoxRewardController);

}  // namespace
