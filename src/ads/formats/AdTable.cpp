#include "ads/formats/AdTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"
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

std::string FaultOfTrain(const LevelTrainDataJson& row, const std::vector<BonusConfig>& bonuses) {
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
    return {};
}

}  // namespace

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
    check.OneOfEach(bonus, &BonusConfig::id);
    check.OneOfEach(control, &ControlDataJson::platform);
    check.Rows(leveltrain, [this](const LevelTrainDataJson& row) -> std::string {
        try {
            return FaultOfTrain(row, bonus);
        } catch (const std::invalid_argument& error) {
            return error.what();
        }
    });
    check.OneOfEach(leveltrain, &LevelTrainDataJson::id);
}
