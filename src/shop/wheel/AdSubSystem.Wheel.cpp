// The wheel: which one the player sees, and what a turn costs and brings.

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "ads/SpinEvent.h"
#include "core/events/EventDispatcher.h"
#include "deco/inventory/InventorySubSystem.h"
#include "network/MirelBI.h"
#include "shop/wheel/WheelRules.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"
#include "util/DebugSwitches.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"
#include "util/formats/RandomSource.h"

using BiEventRovanti::ITEM_CHANGE_REASON_SPIN;

static StorageSpin& Kept() { return StorageManager::Instance().GetStorage<StorageMain>()->Spin; }
static const AdDataConfigManager& Table() { return AdDataConfigManager::Instance(); }

// ---- Which one he sees ----

bool AdSubSystem::IsSpinOpen() {
    // The level alone isn't enough: without a wheel in the table for this player it stays closed
    // as well.
    return InGameLevelSubSystem::Instance().GetPassedLevelCount() >= Table().GlobalData().Spin_Open_Level &&
           GetCurSpin();
}

bool AdSubSystem::AutoPopupSpin() {
    // The setting is in hours and the pause in milliseconds, so 24 becomes 86,400,000. The cast
    // comes before the multiplication because 600 hours would already exceed 32 bits.
    const std::int64_t pause = std::int64_t(Table().GlobalData().Spin_Popup_CD) * 3600 * 1000;
    // Opening the window stands last, so it is only tried when all other conditions hold. The 1
    // makes the window look for the right wheel first.
    if (!IsSpinOpen() || !TimeUtils::HasPassed(Kept().LastPopupTime, pause) ||
        GetSpinRVState() != SpinRVState::Ready ||
        !UIManager::Instance().OpenWindow(UINameConst::UISpin, Args{1}))
        return false;
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SPIN, "true");
    // Kept only after the window has opened, so a failed attempt doesn't use up the pause.
    Kept().LastPopupTime = CommonUtils::GetCurTime();
    return true;
}

static const SpinDataJson* FirstSpin() {
    // The strategy goes by the number of counted turns, so the wheel at the start of the chain can
    // change as SpinCount grows.
    const AdCommonDataJson& player = Table().GetPlayerData();
    return player.spinStrategy.empty() ? nullptr : Table().GetSpin(player.GetSpinStrategy(Kept().SpinCount));
}

// Whether the player has the wheel's jackpot.
static bool IsFinished(const SpinDataJson& spin) {
    // The first reward in a wheel's list is its jackpot, which is also field 0 of the window. The
    // list must not be empty here.
    const SpinRewardDataJson* jackpot = Table().GetSpinReward(spin.Rewards().front());
    if (!jackpot) return false;
    if (jackpot->Own().type == SpinRewardType::FullTile)
        return InventorySubSystem::Instance().IsTileDone(jackpot->reward_id);
    DebugUtil::LogError("Unsupported finish spin reward {0} at spin {1}", jackpot->reward_type, spin.id);
    return false;
}

// A player whose next wheel is missing keeps his.
void AdSubSystem::RefreshSpinJumpDepth() {
    // Follows finishJumpSpin from wheel to wheel while the jackpot is complete. With the first
    // wheel finished and the second not, the depth is 1. If the second is missing from the table,
    // the loop ends with 0.
    spinJumpDepth_ = 0;
    const SpinDataJson* spin = FirstSpin();
    while (spin && spin->finishJumpSpin > 0 && IsFinished(*spin)) {
        spin = Table().GetSpin(spin->finishJumpSpin);
        if (spin) ++spinJumpDepth_;
    }
    DebugUtil::Log("Refresh Spin Jump Depth {0}", spinJumpDepth_);
}

// Walks as many steps as the last refresh counted and doesn't ask again what is finished. So
// completing a set doesn't by itself swap the wheel under the player; that waits for
// RefreshSpinJumpDepth.
const SpinDataJson* AdSubSystem::GetCurSpin() {
    const SpinDataJson* spin = FirstSpin();
    for (int i = 0; i < spinJumpDepth_ && spin && spin->finishJumpSpin > 0; ++i)
        if (const SpinDataJson* next = Table().GetSpin(spin->finishJumpSpin)) spin = next;
    return spin;
}

// The fallback takes over only for tiles, only if the row names one, and only once the set is
// complete. It is worked out at each call, so a waiting prize is judged by the inventory at the
// time it is taken.
SpinRewardDataJson::Prize AdSubSystem::GetSpinPrize(const SpinRewardDataJson& field) {
    const bool isComplete = field.Own().type != SpinRewardType::Resource && field.fallback_reward != 0 &&
                            InventorySubSystem::Instance().IsTileDone(field.reward_id);
    return isComplete ? field.Fallback() : field.Own();
}

// ---- A turn ----

static WheelRules Rules() {
    // Built anew for each call, so that the rules work with the present time.
    return {Table().GetPlayerData(), Table().GlobalData(), Kept(), CommonUtils::GetCurTime(),
            CommonUtils::GetRandomer()};
}

AdSubSystem::SpinRVState AdSubSystem::GetSpinRVState() {
    // More than a question: HasVideoTurn begins a new round in the saved data when the pause is
    // over.
    if (!Rules().HasVideoTurn()) return SpinRVState::UsedUp;
    return CanPlayRV(ConstDefine::SpinRV) ? SpinRVState::Ready : SpinRVState::NoVideo;
}

std::string AdSubSystem::GetSpinRVLeftCDTimeText() {
    return CommonUtils::GetLeftTimeString(Rules().TimeToVideoTurns());
}

static int DrawSpin(const SpinDataJson& spin, bool counts) {
    // The rules draw even when a debug result replaces theirs, so the saved counts move on as
    // usual. A wanted 9 on a wheel with six fields becomes 5, the last one.
    const int field = Rules().Turn(spin, counts), wanted = DebugSwitches::DEBUG_SPIN_RET;
    if (wanted < 0) return field;
    DebugUtil::Log("Set Spin Ret to Debug Ret {0}", wanted);
    return std::min(wanted, int(spin.Rewards().size()) - 1);
}

int AdSubSystem::TurnSpin(SpinType type) {
    const SpinDataJson* spin = GetCurSpin();
    if (!spin) return -1;
    // There is room for one waiting prize only, so the old one is handed over before the new one
    // is written. A turn of type Again skips this, and its prize replaces the old one.
    if (type != SpinType::Again) TakeSpinPrize();  // One that the player hasn't seen yet is his, too.
    if (type == SpinType::Diamonds) {
        const int price = Table().GlobalData().Spin_Once_Diamond;
        // Paid before the draw: a player who can't pay gets -1, and neither the counts nor a new
        // prize are touched.
        if (!UserData::Instance().Pay(ResourceId::Diamond, price, ITEM_CHANGE_REASON_SPIN)) return -1;
    } else if (type == SpinType::Video) {
        Rules().CountVideoTurn();
    }
    const int field = DrawSpin(*spin, type != SpinType::Again);
    // What is kept is the id of the reward row, not the field, so the prize can be found without
    // knowing the wheel.
    Kept().WaitingPrize = spin->Rewards()[std::size_t(field)];
    EventDispatcher::Instance().DispatchEvent(SpinEvent());
    return field;
}

std::optional<SpinRewardDataJson::Prize> AdSubSystem::WaitingSpinPrize() {
    // 0 stands for no prize. An id whose row is no longer in the table gives none either.
    const SpinRewardDataJson* field =
        Kept().WaitingPrize == 0 ? nullptr : Table().GetSpinReward(Kept().WaitingPrize);
    return field ? std::optional(GetSpinPrize(*field)) : std::nullopt;
}

std::optional<SpinRewardDataJson::Prize> AdSubSystem::TakeSpinPrize() {
    // Read before the id is cleared, since it is worked out from that id. After the clearing a
    // second call gives nothing, so several places may call this for the same turn.
    const auto prize = WaitingSpinPrize();
    if (Kept().WaitingPrize != 0) Kept().WaitingPrize = 0;
    if (!prize) return {};
    // A full set is added with FullTileCount, whatever number its row has.
    if (prize->type == SpinRewardType::Resource)
        UserData::Instance().Give({RewardOf(prize->id, prize->num)}, {ITEM_CHANGE_REASON_SPIN});
    else  // What doesn't fit into this set is lost.
        InventorySubSystem::Instance().AddTileByTileGroup(
            prize->type == SpinRewardType::FullTile ? InventorySubSystem::FullTileCount : prize->num,
            prize->id, -1, ITEM_CHANGE_REASON_SPIN);
    return prize;
}
