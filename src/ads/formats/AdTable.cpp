/*
 * Turns the text columns of AdTable's rows into numbers, pairs and small structs, and draws or
 * looks up results from them. Nothing is kept: each call reads its text again, so GetSpinStrategy,
 * GetFixReward and GenRetByBase can throw just as the readers they build on. ReadColumn gets the
 * column's name along with the text and the reader. AdTable::Check calls the readers too, and so
 * meets the same exceptions.
 */
#include "ads/formats/AdTable.h"

#include <algorithm>
#include <numeric>

#include "engine/data/NumberIn.h"
#include "util/formats/ColumnText.h"
#include "util/formats/RandomSource.h"

namespace {

// Returns the exception instead of throwing it, so that the throw stands where the reading ends.
std::invalid_argument Expected(const std::string& text, const char* what) {
    return std::invalid_argument("\"" + text + "\": " + what);
}

double ReadChance(const std::string& text) {
    const double chance = NumberIn<double>(text).value_or(-1);
    // Text that is no number has become -1 and is refused with the negative ones. The condition is
    // negated so that NaN, for which each comparison is false, is refused too.
    if (!(chance >= 0 && chance < 1e6)) throw Expected(text, "is no chance");
    return chance;
}

}  // namespace

// ---- What holds for one kind of player ----

std::vector<int> AdCommonDataJson::GenLevelWinBonus(RandomSource& chance) const {
    // "5#7,8" gives 5 and 7, or 5 and 8. An empty text gives no bonuses, and "5" alone gives 5
    // without a draw.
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
    const auto wheels = ReadColumn("spinStrategy", spinStrategy, ReadPairs, '#', ',');
    if (wheels.empty()) throw std::invalid_argument("spinStrategy: a wheel is expected");
    return wheels;
}

int AdCommonDataJson::GetSpinStrategy(int turns) const {
    const auto wheels = SpinStrategy();
    // The first wheel whose end lies beyond the turns made, so the order in the text counts. With
    // "11,5#12,-1", 4 turns give wheel 11 and 5 give wheel 12.
    const auto found = std::ranges::find_if(
        wheels, [&](const auto& wheel) { return wheel.second == -1 || wheel.second > turns; });
    // Once all wheels have ended the first one comes again: "11,5#12,9" gives 11 after 9 turns.
    return found == wheels.end() ? wheels.front().first : found->first;
}

std::pair<int, int> AdCommonDataJson::SpinJackpotRange() const {
    return ReadColumn("spinJackpotRange", spinJackpotRange, ReadRange);
}

std::pair<int, int> AdGlobalDataJson::PiggyBankHours() const {
    return ReadColumn("PiggyBank_Exist_Time", PiggyBank_Exist_Time, [](const std::string& text) {
        const std::vector<int> hours = ReadNumbers(text, '#');
        // The first hour has to be smaller, so a span over midnight such as "22#6" throws.
        if (hours.size() != 2 || hours[0] < 0 || hours[0] >= hours[1] || hours[1] > 23)
            throw Expected(text, "two hours of a day are expected");
        return std::pair(hours[0], hours[1]);
    });
}

// ---- The wheel ----

std::vector<int> SpinDataJson::Rewards() const {
    return ReadColumn("rewardPool", rewardPool, ReadNumbers, ',');
}

std::vector<double> SpinDataJson::Chances() const {
    return ReadColumn("rewardProb", rewardProb, [](const std::string& text) {
        std::vector<double> chances;
        for (const std::string& part : ReadParts(text, ',')) chances.push_back(ReadChance(part));
        return chances;
    });
}

int SpinDataJson::GetFixReward(int turn) const {
    const std::vector<int> arranged = ReadColumn("fixedResult", fixedResult, ReadNumbers, ','),
                           prizes = Rewards();
    // A negative turn has to be caught before the cast, which would make it a huge index. Turns
    // beyond the arranged ones get -1.
    if (turn < 0 || std::size_t(turn) >= arranged.size()) return -1;
    // From the prize's number to its field: with the pool "1,2,3" and "3,2" arranged, turn 0 stops
    // at field 2.
    const auto field = std::ranges::find(prizes, arranged[std::size_t(turn)]);
    return field == prizes.end() ? -1 : int(field - prizes.begin());
}

int SpinDataJson::GenRetByBase(RandomSource& chance) const {
    constexpr int steps = 1000000;
    std::vector<double> chances = Chances();
    // One chance for each field: surplus ones are dropped and missing ones become 0.
    chances.resize(Rewards().size());
    const double sum = std::accumulate(chances.begin(), chances.end(), 0.0);
    // steps + 1 lets the draw reach the whole sum.
    double left = double(chance.Draw(steps + 1)) / steps * sum;
    for (std::size_t field = 0; field < chances.size(); ++field) {
        // With chances 1 and 3, half of the sum is 2: that is more than 1, and the 1 that is left
        // falls into field 1.
        if (left <= chances[field]) return int(field);
        left -= chances[field];
    }
    // A wheel without fields ends here as well, with -1.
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
            // One bad day throws away the whole list, so callers never get a train with gaps.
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
            // Two chests for the same day, as in "4#11|4#12", throw; their order is free.
            if (days < 1 || days > Days || std::ranges::find(found, days, &Chest::days) != found.end())
                throw Expected(part, "each chest needs a day of its own");
            found.push_back({days, ReadNumbers(values[1])});
        }
        return found;
    });
}
