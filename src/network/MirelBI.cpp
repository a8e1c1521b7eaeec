/*
 * Turns what happens in the game into reports for the analytics server. Each kind of report starts
 * from NewReport, which notes what the player owns, gets the one part that belongs to its event
 * and goes to BIManager. A funnel step is first looked up in the save, and a change of a resource
 * also stays in a short list in memory. DoThirdPartyEvt makes no report: it passes a bare name to
 * the social network plugin and to BIManager.
 */
#include "network/MirelBI.h"

#include "engine/time/Clock.h"
#include "network/BIManager.h"
#include "network/LevelResultVO.h"
#include "plugins/SDK.h"
#include "plugins/SocialNetwork.h"
#include "protocol/ProtocolText.h"
#include "protocol/rovanti_bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/EnergyModel.h"
#include "util/DebugUtil.h"

namespace {

using Report = QuorraKit::Network::API::Protocol::BiEventRovanti;

// The common part is there even in an early report, since mutable_common creates it before the
// check; only the three amounts are missing then.
Report NewReport() {
    Report report;
    auto& owned = *report.mutable_common();
    // The first events come before the player's progress has been read.
    if (!StorageManager::HasInstance() || !StorageManager::Instance().Inited()) return report;
    // The casts to unsigned count on amounts of zero or more: -1 would become
    // 18446744073709551615.
    owned.set_diamond(std::uint64_t(DiamondModel::Instance().DiamondNumber()));
    owned.set_energy(std::uint64_t(EnergyModel::Instance().EnergyNumber()));
    owned.set_coin(std::uint64_t(CoinModel::Instance().CoinNumber()));
    return report;
}

// Bounds the list of ItemChanges, which would otherwise grow for as long as the game runs.
constexpr std::size_t keptChanges = 100;

}  // namespace

// The server's name for a resource; none for those that it doesn't follow.
BiEventRovanti::Item MirelBI::ItemID2BIItem(int id) {
    // ItemChangeBI takes ITEM_NONE as the sign to report nothing. So a new resource needs its own
    // case here, or its changes end as error lines.
    switch (id) {
        case 2:
            return BiEventRovanti::ITEM_REMOVE;
        case 3:
            return BiEventRovanti::ITEM_SHUFFLE;
        case 4:
            return BiEventRovanti::ITEM_REVIVE;
        case 101:
            return BiEventRovanti::ITEM_DIAMOND;
        case 201:
            return BiEventRovanti::ITEM_COIN;
        case 301:
            return BiEventRovanti::ITEM_ENERGY;
        case 302:
            return BiEventRovanti::ITEM_ENERGY_INFINITE;
        case 700:
            return BiEventRovanti::ITEM_NOADS;
        case 701:
            return BiEventRovanti::ITEM_NOADS_TIME;
        case 1001:
            return BiEventRovanti::ITEM_NODE;
        case 1002:
            return BiEventRovanti::ITEM_TILE;
        case 1003:
            return BiEventRovanti::ITEM_ITEM;
        case 49901:
            return BiEventRovanti::ITEM_PUMPKIN_COIN;
        case 49902:
            return BiEventRovanti::ITEM_CHRISTMAS_BELL;
        case 49903:
            return BiEventRovanti::ITEM_VALENTINE_ROSE;
        case 49904:
            return BiEventRovanti::ITEM_EASTER_EGG;
        default:
            return BiEventRovanti::ITEM_NONE;
    }
}

// The list is made at the first call, so it is ready however early somebody asks. All callers
// share this one list, and ItemChangeBI changes it through the reference.
std::deque<MirelBI::ItemChange>& MirelBI::ItemChanges() {
    static std::deque<MirelBI::ItemChange> changes;
    return changes;
}

void MirelBI::SendGameEvent(BiEventRovanti::GameEventType gt, const std::string& data1,
                            const std::string& data2, const std::string& data3, const std::string& data4) {
    Report report = NewReport();
    auto& event = *report.mutable_game_event();
    // The cast carries over the number and not the name, so the enum that callers use and the one
    // of the protocol must number their events alike. The same holds for items and reasons in
    // ItemChangeBI.
    event.set_game_event_type(Report::GameEventType(gt));
    event.set_data1(data1);
    event.set_data2(data2);
    event.set_data3(data3);
    event.set_data4(data4);
    BIManager::Instance().SendEvent(report);
}

// The save remembers which steps have been told. A second call with the same step finds it there
// and ends after the first log line.
void MirelBI::SendFunnelGameEvent(BiEventRovanti::GameEventType gt) {
    const std::string name = ValueText(Report::GameEventType(gt));
    DebugUtil::Log("Try Send Funnel Event {0}", name);
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    // Without a save nothing could remember the step, so it isn't told either, and a later call
    // can still do it.
    if (!saved || saved->Bi.FunnelGameEventRecords.Contains(gt)) return;
    // Noted before it is sent: should the sending break off, the step counts as told and isn't
    // tried again.
    saved->Bi.FunnelGameEventRecords.Add(gt);
    DebugUtil::Log("Send Funnel {0}", name);
    SendGameEvent(gt);
}

// Translates the id, keeps the change in memory and then reports it. Id 201 with cur_num 150 and
// change_num 50, for example, goes out as ITEM_COIN with current 150 and amount 50.
void MirelBI::ItemChangeBI(int id, std::int64_t cur_num, std::int64_t change_num,
                           BiEventRovanti::ItemChangeReason r, const std::string& data1,
                           const std::string& data2, const std::string& data3, const std::string& data4) {
    const auto item = Report::Item(ItemID2BIItem(id));
    // Ends before the list and the report, so an unknown resource leaves nothing but the error
    // line.
    if (item == Report::ITEM_NONE) return DebugUtil::LogError("Unknown itemchange bi item {0}", id);
    const auto reason = Report::ItemChangeReason(r);
    // Item and reason are kept as names, to be read without the protocol at hand. Of the four
    // texts only the first is kept; the report carries them all.
    ItemChanges().push_back(
        {Clock::WallTime(), cur_num, change_num, ValueText(item), ValueText(reason), data1});
    // One comes in and at most one goes out, so the list never stays above its bound: the 101st
    // change pushes out the oldest.
    if (ItemChanges().size() > keptChanges) ItemChanges().pop_front();

    Report report = NewReport();
    auto& change = *report.mutable_item_change();
    change.set_item(item);
    change.set_current(cur_num);
    change.set_amount(change_num);
    change.set_reason(reason);
    change.set_data1(data1);
    change.set_data2(data2);
    change.set_data3(data3);
    change.set_data4(data4);
    BIManager::Instance().SendEvent(report);
}

void MirelBI::SendLevelInfo(const LevelResultVO& ret) {
    Report report = NewReport();
    auto& level = *report.mutable_level_info();
    level.set_level_count(ret.LevelCount);
    level.set_level_id(ret.LevelId);
    level.set_layout_id(ret.LayoutId);
    level.set_level_difficulty(ret.LevelDifficulty);
    level.set_level_group_id(ret.LevelGroupId);
    level.set_level_group_type(ret.LevelGroupType);
    level.set_retry_time(ret.RetryTime);
    level.set_level_play_time(ret.LevelPlayTime);
    level.set_level_result(ret.LevelResultStr);
    // From here some names differ from those in LevelResultVO: GainCoin travels as total_coin, and
    // MoveSteps below as level_fail_step.
    level.set_total_coin(ret.GainCoin);
    level.set_boosts_remove(ret.BoostsRemoveCount);
    level.set_respawn_count(ret.RespawnCount);
    // Filled whatever the result is, so a level that was passed carries its triples here too.
    level.set_level_fail_step(ret.MoveSteps);
    level.set_level_type(ret.LevelType);
    level.set_level_type_subparam(ret.LevelTypeParam);
    level.set_level_type_subparam2(ret.LevelTypeParam2);
    level.set_shuffle_count(ret.ShuffleCount);
    BIManager::Instance().SendEvent(report);
}

void MirelBI::SendDecorBI(int room_id, int enter_count, int node_id, const std::string& select_item,
                          bool first_select) {
    Report report = NewReport();
    auto& choice = *report.mutable_decoration();
    // These two texts are all that tells a first choice from a later change; the other fields are
    // filled alike for both.
    choice.set_feature(first_select ? "purchase_style" : "change_style");
    choice.set_room_id(room_id);
    // Takes enter_count, so despite the name of the field it isn't a time of day.
    choice.set_room_enter_time(enter_count);
    choice.set_room_item_id(node_id);
    choice.set_item_style_id(select_item);
    BIManager::Instance().SendEvent(report);
}

void MirelBI::DoThirdPartyEvt(const std::string& evt) {
    DebugUtil::Log("Try send ThirdParty {0}", evt);
    const auto& network = SDK::Instance().socialNetwork;
    // A plugin that is absent or not yet initialized is passed over, and the milestone isn't kept
    // here for later.
    if (network && network->IsInitialized()) network->LogEvent(evt, 0, {});
    // Called in either case, so BIManager hears of the milestone even without the plugin.
    BIManager::Instance().onThirdPartyTracking(evt);
}
