/*
 * Draws the cell behind the last level from the player's record and the track's total: which
 * side's picture fits, whether it is masked, and how many rewards wait to be claimed.
 */
#include "activity/pass/BattlePassFinalRewardItem.h"

#include <string>

#include "activity/pass/BattlePassConfigManager.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/ui/Button.h"
#include "storage/records/StorageBattlePass.h"
#include "util/CommonUtils.h"
#include "util/UISceneObjectWrapper.h"

void BattlePassFinalRewardItem::Init(int pass, const Callback<>& tapped) {
    const auto mine = BattlePassSubSystem::Instance().GetBattlePassStorage(pass);
    const auto* track = BattlePassConfigManager::Instance().GetBattlePass(pass);
    // EarnFinalRewards takes off whole rewards only, so Exp doesn't fall below FullExp again: with
    // FullExp 100 and 30 points a reward, 170 becomes two rewards and 110.
    const bool isReached = track && mine->Exp >= track->FullExp;
    const int count = mine->UnclaimedFinalReward;
    UISceneObjectWrapper cell(&Owner());
    const auto show = [&](const char* part, bool isShown) {
        CommonUtils::SetVisible(cell.GetItem(part), isShown);
    };
    if (Button* button = cell.BindButton("LastGroup", tapped)) button->interactable = count >= 1;
    show("LastGroup/NormalGroup", !mine->IsPaid);
    show("LastGroup/MasterGroup", mine->IsPaid);
    show("LastGroup/NormalGroup/Mask", !isReached);
    show("LastGroup/MasterGroup/Mask", !isReached);
    show("LastGroup/ButtonClaim", count >= 1);
    // A single waiting reward shows the claim button without a number.
    show("LastGroup/ButtonClaim/CountGroup", count > 1);
    cell.GetItem<LocalizeRichText>("LastGroup/ButtonClaim/CountGroup/Text")->SetText(std::to_string(count));
}
