/*
 * Keeps the advertising tables in memory and finds rows in them by placement, player or id.
 * InitConfigs fills them from a file. InitConfigsByText may replace them with a document, which
 * must first pass MissingIn, then parse, then pass FaultOf; KeepOffers carries old offers over
 * before the swap. Lookups by player read the current group and user type from AdSubSystem, so a
 * change there counts at the next call without reading the tables again.
 */
#include "ads/AdDataConfigManager.h"

#include <algorithm>
#include <map>

#include "ads/AdSubSystem.h"
#include "config/tables/formats/TableReader.h"
#include "engine/data/Json.h"
#include "storage/resources/Reward.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"
#include "util/formats/FindRow.h"

// The pointer leads into the vector itself, so it is lost when the rows are replaced. The first
// match wins, and null means there was none.
template <class Row, class Match>
static const Row* Find(const std::vector<Row>& rows, Match isWanted) {
    const auto found = std::ranges::find_if(rows, isWanted);
    return found == rows.end() ? nullptr : &*found;
}

static int PlayersGroup() { return AdSubSystem::Instance().GetCurPlatformUserGroup(); }

static bool Has(const std::vector<int>& values, int value) {
    return std::ranges::find(values, value) != values.end();
}

// The row of a placement, for this kind of player.
template <class Row>
static const Row* FindPlacement(const std::vector<Row>& rows, int userType, const std::string& placement) {
    // The group is captured once for the whole search. A row can serve several groups and user
    // types, and the player must be in both of its lists.
    return Find(rows, [&, group = PlayersGroup()](const Row& row) {
        return row.placeId == placement && Has(row.platformGroup, group) && Has(row.userGroup, userType);
    });
}

void AdDataConfigManager::InitConfigs() {
    // A failed read leaves the table as it was.
    if (auto read = Tables::Read<AdTable>(PathManager::AdDataConfigPath)) table = std::move(*read);
}

// Takes the table as an argument so that FaultOf can search an incoming one before it is put in
// place.
static const AdCommonDataJson* FindPlayer(const AdTable& table, int userType) {
    return Find(table.common, [=, group = PlayersGroup()](const AdCommonDataJson& row) {
        return row.platform == group && row.userGroup == userType;
    });
}

// A document that broke off looks like one without its last sections. Not all have claims.
static std::string MissingIn(const std::string& document) {
    // A row type without fields: only the names of the sections matter here, and the rows are read
    // properly later.
    struct AnyRow {
        FIELDS(AnyRow)
    };
    const auto sections = Json::Read<std::map<std::string, std::vector<AnyRow>>>(document);
    if (!sections.contains("version")) return "Out of date ad config with no version";
    // The required names come from the fields of AdTable, so a field added there becomes a
    // required section too, unless it is excepted here.
    for (const Field& section : TypeOf<AdTable>().FieldsOf())
        if (section.name != "mailclaimreward" && !sections.contains(std::string(section.name)))
            return "ad/data: there is no section " + std::string(section.name);
    return {};
}

static std::string FaultOf(const AdTable& incoming, const AdTable& current) {
    const auto version = [](const AdTable& table) {
        return table.version.empty() ? 0 : table.version.front().version;
    };
    // With no version yet, which counts as 0, any incoming version is taken. With version 12 in
    // place, 13 is refused and so is 11.
    if (version(current) > 0 && version(incoming) != version(current))
        return "Incoming Ad Config Version not match local";
    const int player = AdSubSystem::Instance().CurUserType();
    return FindPlayer(incoming, player) ? ""
                                        : "ad/data: there is no row for players " + std::to_string(player);
}

// A document that says nothing of a group's offers leaves them as they are.
static void KeepOffers(AdTable& incoming, const AdTable& current) {
    for (const ControlDataJson& before : current.control) {
        // Rows are matched by platform. A platform the document lacks gets a new row with only its
        // number and the old offers. The iterator is taken from insert because the vector may have
        // moved its rows.
        auto row = std::ranges::find(incoming.control, before.platform, &ControlDataJson::platform);
        if (row == incoming.control.end()) row = incoming.control.insert(row, {.platform = before.platform});
        if (!row->packGroupOpen) row->packGroupOpen = before.packGroupOpen;
    }
}

bool AdDataConfigManager::InitConfigsByText(const std::string& text) {
    // This message stands unless MissingIn runs and replaces it, so an empty text is refused with
    // it.
    std::string fault = "InitConfigsByText with null";
    try {
        if (!text.empty()) fault = MissingIn(text);
    } catch (const JsonError& error) {
        fault = std::string("ad/data: ") + error.what();
    }
    // Parsed only when the sections are complete. If this read fails, fault stays empty, and the
    // missing result alone makes the method return false.
    auto read = fault.empty() ? Tables::Read<AdTable>("ad/data", text) : std::nullopt;
    if (read) fault = FaultOf(*read, table);
    if (!fault.empty()) DebugUtil::LogError(fault);
    if (!read || !fault.empty()) return false;
    // Must come before the move, since it reads the old table. All checks are done by now, so a
    // refused document has changed nothing.
    KeepOffers(*read, table);
    table = std::move(*read);
    return true;
}

const AdCommonDataJson* AdDataConfigManager::GetCommonData(int userType) const {
    return FindPlayer(table, userType);
}

const RvAdDataJson* AdDataConfigManager::GetRVData(int userType, const std::string& placement) const {
    return FindPlacement(table.rvad, userType, placement);
}

std::vector<ResData> AdDataConfigManager::GetVideoBonus(const std::string& placement) const {
    // Goes from the placement's row to its bonus id and from there to the reward. A gap at either
    // step gives an empty list.
    const RvAdDataJson* row = GetRVData(AdSubSystem::Instance().CurUserType(), placement);
    return row ? GetBonus(row->bonus) : std::vector<ResData>();
}

const InterstitialAdDataJson* AdDataConfigManager::GetInterstitialData(int userType,
                                                                       const std::string& placement) const {
    return FindPlacement(table.interstitialad, userType, placement);
}

const AdCommonDataJson& AdDataConfigManager::GetPlayerData() const {
    // Static, so the reference stays good after the return. GetControlData and GlobalData do the
    // same.
    static const AdCommonDataJson none;
    const AdCommonDataJson* row = GetCommonData(AdSubSystem::Instance().CurUserType());
    return row ? *row : none;
}

const ControlDataJson& AdDataConfigManager::GetControlData() const {
    static const ControlDataJson none;
    // Chosen by platform group alone, whereas GetPlayerData needs the user type to match as well.
    const ControlDataJson* row = FindRow(table.control, &ControlDataJson::platform, PlayersGroup());
    return row ? *row : none;
}

std::vector<ResData> AdDataConfigManager::GetBonus(int id) const {
    const BonusConfig* row = FindRow(table.bonus, id);
    if (!row) return {};
    return {RewardOf(row->rewardid, row->num)};
}

std::vector<ResData> AdDataConfigManager::GetBonuses(const std::vector<int>& ids) const {
    std::vector<ResData> rewards;
    // Keeps the order of the ids, skips unknown ones and doesn't merge. For 4, 4, 9 with no row 9,
    // the reward of 4 appears twice.
    for (const int id : ids)
        for (const ResData& reward : GetBonus(id)) rewards.push_back(reward);
    return rewards;
}

const SpinDataJson* AdDataConfigManager::GetSpin(int id) const {
    return FindRow(table.spin, id, "Can't Get Spin {0}");
}

const SpinRewardDataJson* AdDataConfigManager::GetSpinReward(int id) const {
    return FindRow(table.spinreward, id, "Can't find SpinReward {0}");
}

const PiggyBankDataJson* AdDataConfigManager::GetPiggyBankData(int id) const {
    return FindRow(table.piggybank, id, "Can't find piggy bank {0}");
}

const RVShopListDataJson* AdDataConfigManager::GetRVShopList(int id) const {
    return FindRow(table.rvshoplist, id, "Can't find RVShopList {0}");
}

const RVShopResDataJson* AdDataConfigManager::GetRVShopReward(int id) const {
    return FindRow(table.rvshopresource, id, "Can't find RVShop Reward {0}");
}

const RVMarketPositionDataJson* AdDataConfigManager::GetRVMarketPositionData(int id) const {
    return FindRow(table.rvmarketposition, id, "Can't find rvmarket pos data {0}");
}

const RVMarketBonusDataJson* AdDataConfigManager::GetRVMarketBonus(int id) const {
    return FindRow(table.rvmarketbonus, id, "Can't find rvmarket bonus {0}");
}

const AdGlobalDataJson& AdDataConfigManager::GlobalData() const {
    // Only the first row of the section is used.
    static const AdGlobalDataJson none;
    return table.global.empty() ? none : table.global.front();
}
