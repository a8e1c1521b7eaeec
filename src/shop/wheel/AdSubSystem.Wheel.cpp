// The wheel: which one the player sees, what a turn brings, and when one is free.

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "ads/SpinEvent.h"
#include "core/events/EventDispatcher.h"
#include "deco/inventory/InventorySubSystem.h"
#include "network/MirelBI.h"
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
    return InGameLevelSubSystem::Instance().GetPassedLevelCount() >= Table().GlobalData().Spin_Open_Level &&
           GetCurSpin();
}

bool AdSubSystem::AutoPopupSpin() {
    const std::int64_t pause = std::int64_t(Table().GlobalData().Spin_Popup_CD) * 3600 * 1000;
    if (!IsSpinOpen() || !TimeUtils::HasPassed(Kept().LastPopupTime, pause) ||
        GetSpinRVState() != SpinRVState::Ready ||
        !UIManager::Instance().OpenWindow(UINameConst::UISpin, Args{1}))
        return false;
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_SPIN, "true");
    Kept().LastPopupTime = CommonUtils::GetCurTime();
    return true;
}

static const SpinDataJson* FirstSpin(int userType) {
    const AdCommonDataJson* player = Table().GetCommonData(userType);
    return player ? Table().GetSpin(player->GetSpinStrategy(Kept().SpinCount)) : nullptr;
}

// Whether the player has the wheel's jackpot.
static bool IsFinished(const SpinDataJson& spin) {
    const SpinRewardDataJson* jackpot = Table().GetSpinReward(spin.Rewards().front());
    if (!jackpot) return false;
    if (jackpot->Own().type == SpinRewardType::FullTile)
        return InventorySubSystem::Instance().IsTileDone(jackpot->reward_id);
    DebugUtil::LogError("Unsupported finish spin reward {0} at spin {1}", jackpot->reward_type, spin.id);
    return false;
}

// A player whose next wheel is missing keeps his.
void AdSubSystem::RefreshSpinJumpDepth() {
    spinJumpDepth_ = 0;
    const SpinDataJson* spin = FirstSpin(CurUserType());
    while (spin && spin->finishJumpSpin > 0 && IsFinished(*spin)) {
        spin = Table().GetSpin(spin->finishJumpSpin);
        if (spin) ++spinJumpDepth_;
    }
    DebugUtil::Log("Refresh Spin Jump Depth {0}", spinJumpDepth_);
}

const SpinDataJson* AdSubSystem::GetCurSpin() {
    const SpinDataJson* spin = FirstSpin(CurUserType());
    for (int i = 0; i < spinJumpDepth_ && spin && spin->finishJumpSpin > 0; ++i)
        if (const SpinDataJson* next = Table().GetSpin(spin->finishJumpSpin)) spin = next;
    return spin;
}

SpinRewardDataJson::Prize AdSubSystem::GetSpinPrize(const SpinRewardDataJson& field) {
    const bool isComplete = field.Own().type != SpinRewardType::Resource && field.fallback_reward != 0 &&
                            InventorySubSystem::Instance().IsTileDone(field.reward_id);
    return isComplete ? field.Fallback() : field.Own();
}

// ---- Turns for a video ----

static std::int64_t RoundLength(int userType) {
    const AdCommonDataJson* player = Table().GetCommonData(userType);
    return player ? std::int64_t(player->spinCD) * 1000 : 0;
}

AdSubSystem::SpinRVState AdSubSystem::GetSpinRVState() {
    const AdCommonDataJson* player = Table().GetCommonData(CurUserType());
    if (!player) return SpinRVState::UsedUp;
    if (TimeUtils::HasPassed(Kept().LastRoundEndTime, RoundLength(CurUserType()))) {
        Kept().CurRoundSpinCount = 0;
        Kept().LastRoundEndTime = CommonUtils::GetCurTime();
    }
    if (Kept().CurRoundSpinCount >= player->spinCounts) return SpinRVState::UsedUp;
    return CanPlayRV(ConstDefine::SpinRV) ? SpinRVState::Ready : SpinRVState::NoVideo;
}

std::string AdSubSystem::GetSpinRVLeftCDTimeText() {
    return CommonUtils::GetLeftTimeString(Kept().LastRoundEndTime + RoundLength(CurUserType()) -
                                          CommonUtils::GetCurTime());
}

// ---- A turn ----

static int DrawJackpotCount(int userType) {
    const AdCommonDataJson* player = Table().GetCommonData(userType);
    if (!player) return 0;
    const auto [fewest, most] = player->SpinJackpotRange();
    return fewest + CommonUtils::GetRandomer().Draw(most - fewest + 1);
}

// The first ones are arranged and don't count. Of the others, the jackpot comes in time.
int AdSubSystem::DrawSpin(const SpinDataJson& spin, bool counts) {
    StorageSpin& saved = Kept();
    if (saved.SpinFixRewardCount < Table().GlobalData().Spin_Fix_Count)
        if (const int field = spin.GetFixReward(saved.SpinFixRewardCount); field > 0) {
            DebugUtil::Log("use spin fix reward on fix {0} ret {1} on spin {2}",
                           saved.SpinFixRewardCount.Get(), field, spin.id);
            saved.SpinFixRewardCount += 1;
            return field;
        }
    if (saved.SpinJackpotCount == 0) saved.SpinJackpotCount = DrawJackpotCount(CurUserType());
    int field = 0;
    if (saved.SpinCount4Jackpot < saved.SpinJackpotCount) {
        field = spin.GenRetByBase(CommonUtils::GetRandomer());
        DebugUtil::Log("Local Gen Ret {0} in Spin {1}", field, spin.id);
    } else {
        DebugUtil::Log("Local count {0} over jackpot {1}", saved.SpinCount4Jackpot.Get(),
                       saved.SpinJackpotCount.Get());
        saved.SpinCount4Jackpot = 0;
        saved.SpinJackpotCount = DrawJackpotCount(CurUserType());
    }
    saved.SpinCount += counts;
    saved.SpinCount4Jackpot += counts;
    return field;
}

int AdSubSystem::TurnSpin(SpinType type) {
    const SpinDataJson* spin = GetCurSpin();
    if (!spin) return -1;
    StorageSpin& saved = Kept();
    if (type != SpinType::Again) TakeSpinPrize();  // One that the player hasn't seen yet is his, too.
    if (type == SpinType::Diamonds) {
        const int price = Table().GlobalData().Spin_Once_Diamond;
        if (!UserData::Instance().Pay(ResourceId::Diamond, price, ITEM_CHANGE_REASON_SPIN)) return -1;
    } else if (type == SpinType::Video) {
        saved.CurRoundSpinCount += 1;
        const AdCommonDataJson* player = Table().GetCommonData(CurUserType());
        if (player && saved.CurRoundSpinCount >= player->spinCounts)
            saved.LastRoundEndTime = CommonUtils::GetCurTime();
    }
    int field = DrawSpin(*spin, type != SpinType::Again);
    const auto fields = spin->Rewards();
    if (const int wanted = DebugSwitches::DEBUG_SPIN_RET; wanted >= 0) {
        field = std::min(wanted, int(fields.size()) - 1);
        DebugUtil::Log("Set Spin Ret to Debug Ret {0}", field);
    }
    saved.WaitingPrize = fields[std::size_t(field)];
    EventDispatcher::Instance().DispatchEvent(SpinEvent());
    return field;
}

std::optional<SpinRewardDataJson::Prize> AdSubSystem::WaitingSpinPrize() {
    const SpinRewardDataJson* field =
        Kept().WaitingPrize == 0 ? nullptr : Table().GetSpinReward(Kept().WaitingPrize);
    return field ? std::optional(GetSpinPrize(*field)) : std::nullopt;
}

std::optional<SpinRewardDataJson::Prize> AdSubSystem::TakeSpinPrize() {
    const auto prize = WaitingSpinPrize();
    if (Kept().WaitingPrize != 0) Kept().WaitingPrize = 0;
    if (!prize) return {};
    if (prize->type == SpinRewardType::Resource)
        UserData::Instance().Give({RewardOf(prize->id, prize->num)}, {ITEM_CHANGE_REASON_SPIN});
    else  // What doesn't fit into this set is lost.
        InventorySubSystem::Instance().AddTileByTileGroup(
            prize->type == SpinRewardType::FullTile ? InventorySubSystem::FullTileCount : prize->num,
            prize->id, -1, ITEM_CHANGE_REASON_SPIN);
    return prize;
}
