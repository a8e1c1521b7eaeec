/*
 * Describes the player's time, rooms and resources in short texts, moves some players to another
 * platform group, and restarts the piggy bank for debugging. The texts are built from the
 * managers' current values at each call.
 */
#include "ads/AdSubSystem.h"

#include <fmt/format.h>

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/bonus/PiggyBankRules.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

std::string AdSubSystem::GetOnlineTime() {
    const std::int64_t since = StorageManager::Instance().GetStorage<StorageMain>()->FirstLoginTimePerDay;
    // Time since the day's first login, not time spent playing. A difference of 90500 gives
    // "OnlineTime_90.5".
    return fmt::format("OnlineTime_{}", float(CommonUtils::GetCurTime() - since) / 1000);
}

std::string AdSubSystem::GetRoomProgress() {
    const WorldDataJson* world = HomeDataConfigManager::Instance().GetFirstWorld();
    // Without a world, or with one that has no rooms, the maximum is 0, since back() needs a list
    // that isn't empty.
    return fmt::format("Cur_{}_Max_{}", RoomManager::Instance().CurrentInOrMaxUnlockedRoomId(),
                       world && !world->roomID.empty() ? world->roomID.back() : 0);
}

std::string AdSubSystem::GetRes() {
    const auto amount = [](ResourceId resource) { return UserData::Instance().GetRes(resource); };
    return fmt::format("Diamond_{}_Coin_{}_Energy_{}_Remove_{}", amount(ResourceId::Diamond),
                       amount(ResourceId::Coin), amount(ResourceId::Energy),
                       amount(ResourceId::RESOURCE_ITEM_MATCH_ID));
}

void AdSubSystem::FixOldUser() {
    constexpr int given = 101, newcomersBefore = 100, newcomers = 200, everybody = 700;
    const std::string country = StorageManager::Instance().GetStorage<StorageCommon>()->Country;
    const bool hasRow = std::ranges::count(AdDataConfigManager::Instance().table.initplatformgroup, country,
                                           &InitPlatformGroupJson::country) > 0;
    const int current = GetCurPlatformUserGroup();
    const bool isOrganic = (current == newcomersBefore || current == newcomers) && !hasRow;
    // Players who have paid keep their group. Group 101 moves whatever the country, 100 and 200
    // only if the country has no row in the table. Once the group reads 700 neither test matches,
    // so another call changes nothing.
    if (PurchaseSubSystem::Instance().IsPlayerPaid() || (current != given && !isOrganic)) return;
    DebugUtil::Log(isOrganic ? "Convert organic user to 700" : "Convert old 101 user to 700");
    SetPlatformUserGroup(everybody, "");
}

void AdSubSystem::Debug_ResetPiggy() { PiggyBank().Begin(0); }
