#pragma once

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

class StorageAdData;
struct AdGlobalDataJson;
struct PiggyBankDataJson;

// The piggy banks of a day, one after the other: when they are there, how one fills, when it opens, and which
// one comes next. The rules see one player at one moment, by his own clock. Whoever asks gives him what was
// in it.
class PiggyBankRules {
public:
    // The bank of this number; none when it can't be paid for here.
    using Find = std::function<const PiggyBankDataJson*(int)>;

    PiggyBankRules(const std::vector<int>& banks, Find find, const AdGlobalDataJson& settings,
                   StorageAdData& saved, std::int64_t now)
        : banks_(banks), find_(std::move(find)), settings_(settings), saved_(saved), now_(now) {}

    const PiggyBankDataJson* Current() const;
    // Ends it with its day, and begins the first one of the next.
    void Update();
    // Begins the one at this place of the day, or the next one that can be opened here; at -1 there is none.
    void Begin(int place);
    std::int64_t TimeLeft() const;

    // -1 none; 0 it still fills; 1 it can be opened; 2 it is full.
    int Phase() const;
    void AddChest();
    // It was paid for, or one of its videos was watched. Whether it has opened: then the next one is there.
    bool Open();

private:
    std::int64_t TodayAt(int hour) const;

    const std::vector<int>& banks_;
    const Find find_;
    const AdGlobalDataJson& settings_;
    StorageAdData& saved_;
    const std::int64_t now_;
};
