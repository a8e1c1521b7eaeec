#include "ads/formats/AdTable.h"

#include <algorithm>
#include <numeric>

#include "config/tables/formats/TableReader.h"
#include "engine/data/NumberIn.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"
#include "util/formats/RandomSource.h"
#include "util/formats/TableDate.h"

namespace {

REGISTER_TABLE(PathManager::AdDataConfigPath, AdTable);

constexpr int diamond = 101;

std::invalid_argument Expected(const std::string& text, const char* what) {
    return std::invalid_argument("\"" + text + "\": " + what);
}

TableDate ReadDay(const char* column, const std::string& text) {
    return ReadColumn(column, text, TableDate::Read);
}

double ReadChance(const std::string& text) {
    const double chance = NumberIn<double>(text).value_or(-1);
    if (!(chance >= 0 && chance < 1e6)) throw Expected(text, "is no chance");
    return chance;
}

template <class Row>
bool Has(const std::vector<Row>& rows, int id) {
    return std::ranges::find(rows, id, &Row::id) != rows.end();
}

std::string FaultOfWheel(const SpinDataJson& row, const AdTable& table) {
    const std::vector<int> prizes = row.Rewards();
    if (prizes.empty() || prizes.size() > SpinDataJson::MostFields)
        return "rewardPool: a wheel has one to six fields";
    for (const int id : prizes)
        if (!Has(table.spinreward, id)) return "rewardPool: there is no prize " + std::to_string(id);
    const std::vector<double> chances = row.Chances();
    if (chances.size() < prizes.size()) return "rewardProb: each field needs a chance";
    if (std::accumulate(chances.begin(), chances.begin() + std::ptrdiff_t(prizes.size()), 0.0) <= 0)
        return "rewardProb: it would never stop";
    row.GetFixReward(0);
    if (row.finishJumpSpin > 0 && !Has(table.spin, row.finishJumpSpin))
        return "finishJumpSpin: there is no wheel " + std::to_string(row.finishJumpSpin);
    // A player who has everything is led from wheel to wheel, and has to arrive.
    auto next = std::ranges::find(table.spin, row.finishJumpSpin, &SpinDataJson::id);
    for (std::size_t steps = 0; next != table.spin.end(); ++steps) {
        if (steps == table.spin.size()) return "finishJumpSpin: it leads in a circle";
        next = std::ranges::find(table.spin, next->finishJumpSpin, &SpinDataJson::id);
    }
    return {};
}

std::string FaultOfPrize(const SpinRewardDataJson& row, const TableCheck& check) {
    const auto faultOf = [&](const SpinRewardDataJson::Prize& prize) -> std::string {
        if (prize.type < SpinRewardType::Resource || prize.type > SpinRewardType::SingleTile)
            return "there is no such kind of prize";
        if (prize.id < 1 || prize.num < 1) return "it gives nothing";
        const std::string picture = prize.atlas + "/" + prize.icon;
        if (!check.ThereIs("sprite", picture)) return "there is no sprite \"" + picture + "\"";
        return prize.type == SpinRewardType::Resource ? FaultOfPresent(check, prize.id) : "";
    };
    const std::string fault = faultOf(row.Own());
    return fault.empty() && row.fallback_reward != 0 ? faultOf(row.Fallback()) : fault;
}

std::string FaultOfBank(const PiggyBankDataJson& row) {
    if (row.type != PiggyBankDataJson::Bought && row.type != PiggyBankDataJson::Videos)
        return "type: a bank is bought, or opened by videos";
    if (row.type == PiggyBankDataJson::Videos && row.watchTimes < 1) return "watchTimes: it opens by itself";
    if (row.gem1st < 1 || row.gem2nd < row.gem1st) return "gem1st, gem2nd: it never has enough";
    return row.levelGem < 1 ? "levelGem: it stays empty" : "";
}

std::string FaultOfTrain(const LevelTrainDataJson& row, const std::vector<BonusConfig>& bonuses,
                         const TableCheck& check) {
    if (row.level_per_day != 1) return "level_per_day: a day has one level";
    if (ReadDay("start_date", row.start_date).year == 0 || ReadDay("end_date", row.end_date).year == 0)
        return "start_date, end_date: a year is missing";
    const auto presents = row.Presents();
    if (presents.size() < LevelTrainDataJson::Days) return "bonus: a present for each day is expected";
    for (const auto& present : presents)
        if (row.pay_refresh_limit > 0 && present.resource == diamond &&
            present.amount >= row.pay_refresh_price)
            return "pay_refresh_price: a present gives it back";
    for (const auto& chest : row.Chests())
        for (const int id : chest.bonuses)
            if (std::ranges::find(bonuses, id, &BonusConfig::id) == bonuses.end())
                return "chests: there is no bonus " + std::to_string(id);
    return FaultOfPresents(check, presents, &LevelTrainDataJson::Present::resource);
}

}  // namespace

// ---- What holds for one kind of player ----

std::vector<int> AdCommonDataJson::GenLevelWinBonus(RandomSource& chance) const {
    return ReadColumn("levelwinRewardList", levelwinRewardList, [&](const std::string& text) {
        const std::vector<std::string> parts = ReadParts(text, '#');
        if (parts.empty()) return std::vector<int>();
        std::vector<int> bonuses{ReadNumber(parts[0])};
        const std::vector<int> others = parts.size() > 1 ? ReadNumbers(parts[1]) : std::vector<int>();
        if (!others.empty()) bonuses.push_back(others[std::size_t(chance.Draw(int(others.size())))]);
        return bonuses;
    });
}

std::vector<std::pair<int, int>> AdCommonDataJson::SpinStrategy() const {
    return ReadColumn("spinStrategy", spinStrategy, [](const std::string& text) {
        std::vector<std::pair<int, int>> wheels;
        for (const std::string& part : ReadParts(text, '#')) {
            const std::vector<int> values = ReadNumbers(part);
            if (values.size() != 2) throw Expected(part, "a wheel and its turns are expected");
            wheels.emplace_back(values[0], values[1]);
        }
        if (wheels.empty()) throw Expected(text, "a wheel is expected");
        return wheels;
    });
}

int AdCommonDataJson::GetSpinStrategy(int turns) const {
    const auto wheels = SpinStrategy();
    const auto found = std::ranges::find_if(
        wheels, [&](const auto& wheel) { return wheel.second == -1 || wheel.second > turns; });
    return found == wheels.end() ? wheels.front().first : found->first;
}

std::pair<int, int> AdCommonDataJson::SpinJackpotRange() const {
    return ReadColumn("spinJackpotRange", spinJackpotRange, ReadRange);
}

std::pair<int, int> AdGlobalDataJson::PiggyBankHours() const {
    return ReadColumn("PiggyBank_Exist_Time", PiggyBank_Exist_Time, [](const std::string& text) {
        const std::vector<int> hours = ReadNumbers(text, '#');
        if (hours.size() != 2 || hours[0] < 0 || hours[0] >= hours[1] || hours[1] > 23)
            throw Expected(text, "two hours of a day are expected");
        return std::pair(hours[0], hours[1]);
    });
}

// ---- The wheel ----

std::vector<int> SpinDataJson::Rewards() const { return ReadNumbersOf("rewardPool", rewardPool); }

std::vector<double> SpinDataJson::Chances() const {
    return ReadColumn("rewardProb", rewardProb, [](const std::string& text) {
        std::vector<double> chances;
        for (const std::string& part : ReadParts(text, ',')) chances.push_back(ReadChance(part));
        return chances;
    });
}

int SpinDataJson::GetFixReward(int turn) const {
    const std::vector<int> arranged = ReadNumbersOf("fixedResult", fixedResult), prizes = Rewards();
    if (turn < 0 || std::size_t(turn) >= arranged.size()) return -1;
    const auto field = std::ranges::find(prizes, arranged[std::size_t(turn)]);
    return field == prizes.end() ? -1 : int(field - prizes.begin());
}

int SpinDataJson::GenRetByBase(RandomSource& chance) const {
    constexpr int steps = 1000000;
    std::vector<double> chances = Chances();
    chances.resize(Rewards().size());
    const double sum = std::accumulate(chances.begin(), chances.end(), 0.0);
    double left = double(chance.Draw(steps + 1)) / steps * sum;
    for (std::size_t field = 0; field < chances.size(); ++field) {
        if (left <= chances[field]) return int(field);
        left -= chances[field];
    }
    return int(chances.size()) - 1;  // The sum was rounded.
}

// ---- The train ----

std::vector<LevelTrainDataJson::Present> LevelTrainDataJson::Presents() const {
    return ReadColumn("bonus", bonus, [](const std::string& text) {
        std::vector<Present> presents;
        for (const std::string& part : ReadParts(text, '#')) {
            const std::vector<std::string> values = ReadParts(part, ',');
            if (values.size() != 3) throw Expected(part, "three values are expected");
            presents.push_back({ReadNumber(values[0]), ReadNumber(values[1]), values[2]});
            if (presents.back().amount < 1) throw Expected(part, "it gives nothing");
        }
        return presents;
    });
}

std::vector<LevelTrainDataJson::Chest> LevelTrainDataJson::Chests() const {
    return ReadColumn("chests", chests, [](const std::string& text) {
        std::vector<Chest> found;
        for (const std::string& part : ReadParts(text, '|')) {
            const std::vector<std::string> values = ReadParts(part, '#');
            if (values.size() != 2) throw Expected(part, "days and bonuses are expected");
            const int days = ReadNumber(values[0]);
            if (days < 1 || days > Days || std::ranges::find(found, days, &Chest::days) != found.end())
                throw Expected(part, "each chest needs a day of its own");
            found.push_back({days, ReadNumbers(values[1])});
        }
        return found;
    });
}

void AdTable::Check(TableCheck& check) {
    check.Readable(common, [this](const AdCommonDataJson& row) {
        RandomSource anything;
        row.GenLevelWinBonus(anything);
        for (const auto& [wheel, turns] : row.SpinStrategy())
            if (!Has(spin, wheel)) throw Expected(row.spinStrategy, "spinStrategy: there is no such wheel");
        if (row.SpinJackpotRange().first < 1) throw Expected(row.spinJackpotRange, "spinJackpotRange");
        for (const int bank : row.piggyBankList)
            if (!Has(piggybank, bank))
                throw Expected(std::to_string(bank), "piggyBankList: there is no such bank");
        if (row.interstitialADReward != 0 && !Has(bonus, row.interstitialADReward))
            throw std::invalid_argument("interstitialADReward: there is no such bonus");
    });
    check.Rows(rvad, [this](const RvAdDataJson& row) -> std::string {
        if (row.placeId.empty()) return "placeId: it is missing";
        return row.bonus == 0 || Has(bonus, row.bonus) ? "" : "bonus: there is none of this number";
    });
    check.Rows(bonus, [&](const BonusConfig& row) { return FaultOfPresent(check, row.rewardid); });
    check.OneOfEach(bonus, &BonusConfig::id);
    check.Rows(interstitialad, [](const InterstitialAdDataJson& row) {
        return row.placeId.empty() ? "placeId: it is missing" : "";
    });
    check.Rows(spinreward, [&](const SpinRewardDataJson& row) { return FaultOfPrize(row, check); });
    check.OneOfEach(spinreward, &SpinRewardDataJson::id);
    check.Rows(spin, [this](const SpinDataJson& row) {
        std::string fault;
        const std::string unreadable = FaultOf([&] { fault = FaultOfWheel(row, *this); });
        return unreadable.empty() ? fault : unreadable;
    });
    check.OneOfEach(spin, &SpinDataJson::id);
    check.Rows(piggybank, FaultOfBank);
    check.OneOfEach(piggybank, &PiggyBankDataJson::id);
    check.Readable(global, [](const AdGlobalDataJson& row) { row.PiggyBankHours(); });
    check.OneOfEach(control, &ControlDataJson::platform);
    check.Readable(global, [](const AdGlobalDataJson& row) {
        if (!row.Campaign_Group_Time.empty()) ReadDay("Campaign_Group_Time", row.Campaign_Group_Time);
    });
    check.OneOfEach(serverusergroup, &ServerUserGroupDataJson::userGroup);
    check.OneOfEach(initplatformgroup, &InitPlatformGroupJson::country);
    CheckShops(check);
    check.Rows(leveltrain, [&](const LevelTrainDataJson& row) -> std::string {
        try {
            return FaultOfTrain(row, bonus, check);
        } catch (const std::invalid_argument& error) {
            return error.what();
        }
    });
    check.OneOfEach(leveltrain, &LevelTrainDataJson::id);
    check.OneOfEach(activitycontrol, &ActivityControlDataJson::activity);
    check.Rows(activitycontrol, [this](const auto& row) { return row.Fault(activitycontrol); });
    check.Rows(mailclaimreward, [&](const MailClaimRewardDataJson& row) {
        const bool isThere = check.ThereIs("template", "Prefabs/UI/" + row.open_ui);
        return isThere ? "" : "open_ui: there is no window \"" + row.open_ui + "\"";
    });
}
