/*
 * Shows the coins of a won level and counts extra ones up to them. When the window has appeared,
 * the member's coins are counted in first, and only then does Finish let the base class offer its
 * video. The coins of that video run through the same CountUp.
 */
#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "levelwindows/victory/WinRewardWindow.h"
#include "tilegame/progression/LevelDataModel.h"
#include "util/CommonUtils.h"

namespace {

constexpr float countTime = 0.5f;

// The coins of a won level. Those of a membership card, and of a video, are counted up to them.
class UIGameGetRewardController : public WinRewardWindow {
    void OnOpenWindow(const Args& objs) override {
        WinRewardWindow::OnOpenWindow(objs);
        auto& level = LevelDataModel::Instance();
        coins_ = level.Winnings().Coins();
        ShowCoins(coins_);
        SetText("Root/TextLevel",
                LocalizationManager::Instance().GetLocalizedStringWithFormat(
                    "&key.UI_game_win_level_text", std::to_string(level.LevelResult().LevelCount)));
    }
    void OnAppearAnimFinished() override { Start(ShowAll()); }
    const char* LeaveHint() const override { return "Root/TapButton"; }
    void ShowDoubled(int coins) override { Start(CountUp(coins)); }

    Routine ShowAll() {
        if (const int more = LevelDataModel::Instance().Winnings().MemberCoins()) {
            CommonUtils::SetVisible(GetItem("Root/BottomGroup/MasterCard"), true);
            co_await CountUp(more);
        }
        Finish();
    }

    Routine CountUp(int more) {
        // The sum is raised before the counting starts, so a player who goes home in the middle of
        // it still takes the full amount along.
        const int before = std::exchange(coins_, coins_ + more);
        if (auto* text = GetItem<LocalizeRichText>(coinText)) text->SetColor(Colour::Hex(0x03FF09));
        // From 100 with 20 more, after 0.25 of the 0.5 seconds, this shows 100 + int(0.5 * 20) =
        // 110. The fraction is cut off, so the number doesn't run ahead.
        const auto show = [=, this](float passed) { ShowCoins(before + int(passed / countTime * more)); };
        // The last callback passes the full time, which gives exactly 120, wherever the last step
        // of the counting fell.
        co_await CommonUtils::ProgressWork(countTime, show, [=] { show(countTime); });
    }
    void ShowCoins(int coins) { SetText(coinText, "×" + std::to_string(coins)); }

    static constexpr const char* coinText = "Root/RewardGroup/PropsReward/Root/BG/PropsCount";
};
REGISTER_WINDOW(UIGameGetRewardController);

}  // namespace
