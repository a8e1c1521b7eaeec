/*
 * Draws one level's cell: its number, then the free and the golden side. Init asks
 * BattlePassSubSystem for the state of a side, and the helpers turn that state into masks, marks
 * and a button that can or can't be tapped. A tap only reports its side through the callback;
 * nothing is taken or bought here.
 */
#include "activity/pass/BattlePassRewardItem.h"

#include <string>
#include <utility>

#include "activity/pass/BattlePassConfigManager.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"
#include "util/UISceneObjectWrapper.h"

namespace {

// Vertical shift of a reward while its claim button shows.
constexpr float roomForButton = 18;

// Only what has an answer can be tapped: a reward to take, or one that can still be bought.
void Bind(UISceneObjectWrapper& cell, const char* side, bool canTap, Callback<> tapped) {
    if (Button* button = cell.BindButton(side, std::move(tapped))) button->interactable = canTap;
}

void Show(const UISceneObjectWrapper& cell, const std::string& part, bool isShown) {
    CommonUtils::SetVisible(cell.GetItem(part), isShown);
}

void ShowReward(const UISceneObjectWrapper& cell, const std::string& place,
                const BattlePassBonusDataJson& bonus) {
    const ResData reward = BattlePassConfigManager::ToResData(bonus);
    UIUtils::ShowPicture(cell.GetItem<Image>(place + "/Icon"), reward);
    if (auto* amount = cell.TryGetItem<LocalizeRichText>(place + "/Text"))
        amount->SetText(reward.NumString("×"));
}

// Shows at most one of mask, finish mark and claim button. Locked shows none of them; ShowGolden
// adds the lock.
void ShowState(const UISceneObjectWrapper& cell, const std::string& side, const std::string& item,
               PassReward state) {
    const bool isReady = state == PassReward::Ready;
    // Set in both cases, so a cell that held a ready reward before moves back.
    cell.GetItem(side + item)->Rectangle()->SetAnchored({0, isReady ? roomForButton : 0});
    Show(cell, side + item + "/Mask", state == PassReward::Ahead);
    Show(cell, side + "FinishGroup", state == PassReward::Taken);
    Show(cell, side + "ButtonClaim", isReady);
}

// One, two or three rewards, each number in its own arrangement.
void ShowGolden(const UISceneObjectWrapper& cell, const BattlePassLevelData& level, PassReward state) {
    const int count = int(level.paid_rewards.size());
    // Two rewards show Item2 and fill its Award1 and Award2; a single one sits in Item1 itself,
    // with no Award below it.
    const std::string side = "GoldenGroup/", item = "Item" + std::to_string(count);
    for (int number = 1; number <= BattlePassDataJson::MostGolden; ++number)
        Show(cell, side + "Item" + std::to_string(number), number == count);
    for (int i = 0; i < count; ++i)
        ShowReward(cell, side + item + (count == 1 ? "" : "/Award" + std::to_string(i + 1)),
                   level.paid_rewards[i]);
    ShowState(cell, side, item, state);
    // StateOf answers Ahead before it looks at the payment, so levels ahead show the lock even
    // when the golden side is bought.
    Show(cell, side + "LockGroup", state == PassReward::Ahead || state == PassReward::Locked);
}

}  // namespace

void BattlePassRewardItem::Init(int pass, const BattlePassLevelData& level,
                                const Callback<PassSide>& tapped) {
    auto& rules = BattlePassSubSystem::Instance();
    UISceneObjectWrapper cell(&Owner());
    const PassReward free = rules.StateOf(pass, level.level, PassSide::Free);
    // Both sides need the same points, so the free side's state also tells whether the level is
    // reached.
    Show(cell, "LevelGroup/Mask", free == PassReward::Ahead);
    Show(cell, "LevelGroup/Icon", level.level == 0);
    Show(cell, "LevelGroup/Text", level.level != 0);
    cell.GetItem<LocalizeRichText>("LevelGroup/Text")->SetText(std::to_string(level.level));

    ShowReward(cell, "FreeGroup/Item", level.free_rewards.front());
    ShowState(cell, "FreeGroup/", "Item", free);
    Bind(cell, "FreeGroup", free == PassReward::Ready, [tapped] { tapped(PassSide::Free); });

    const bool hasGolden = rules.HasGoldenSide(pass);
    Show(cell, "GoldenGroup", hasGolden);
    if (!hasGolden) return;
    const PassReward golden = rules.StateOf(pass, level.level, PassSide::Golden);
    // Only the running pass can still be bought: in a finished one, an unpaid golden reward keeps
    // its lock and doesn't react.
    const bool canBuy = golden == PassReward::Locked && pass == rules.CurBattlePassID();
    ShowGolden(cell, level, golden);
    Bind(cell, "GoldenGroup", golden == PassReward::Ready || canBuy, [tapped] { tapped(PassSide::Golden); });
}
