#pragma once

#include <map>
#include <memory>
#include <tuple>
#include <vector>

#include "framework/Singleton.h"
#include "tilegame/progression/formats/LevelTable.h"

struct M3LevelLayout;

// The tables of the levels, read by the loading sequence, and the shapes of their boards, read when they are
// first played. Lookups that name something unknown leave an error line and give none. Pointers to rows are
// good until the tables are read again.
class M3ConfigManager : public Singleton<M3ConfigManager> {
public:
    // False when the table is missing or of no use; the game can't go on without it. Then the old one stays.
    bool InitConfigs();

    const LevelGlobalJson& GlobalData() const;
    // Every level, by its number.
    const std::map<int, HomeTileLevelConfig>& Levels() const { return levels_; }
    const HomeTileLevelConfig* GetLevelConfig(int levelId) const;
    // None, with an error line, also when it could never be cleared.
    std::shared_ptr<const M3LevelLayout> GetLevelLayout(int layout);

    const std::vector<LevelGroupJson>& RawLevelGroupData() const { return table_.level_group; }
    // The row of the player's first level, second level ...; where there is none, the nearest before it.
    const LevelCountDataJson* GetLevelCountData(int levelCount) const;
    const SimpleLevelsJson* GetSimpleLevels(int id) const;
    // Those with so many levels.
    std::vector<const SimpleLevelsJson*> GetSimpleLevelsByCount(int levels) const;

    // What a level puts into the seats: GetLevelItemData<LevelBannerBlockData>(2) is the blocker with two
    // hits.
    template <class Item>
    const Item* GetLevelItemData(int key) const {
        const auto& items = std::get<std::map<int, Item>>(items_);
        const auto found = items.find(key);
        return found == items.end() ? LogMissingItem(key), nullptr : &found->second;
    }
    // How a combo of so many quick triples looks; none when the table has no combos.
    const FastCrashComboRes* GetComboRes(int combo) const;

    const std::vector<BalloonDataJson>& RawBalloonData() const { return table_.balloon; }
    const BalloonBonusDataJson* GetBalloonReward(int id) const;
    // The key of a rush that begins after so many wins, or 0.
    int IsMatchALevelRush(int passedLevels) const;
    const LevelRushDataJson* GetLevelRushData(int levelActive) const;

private:
    friend class Singleton<M3ConfigManager>;

    static void LogMissingItem(int key);

    LevelTable table_;
    // What is often looked up, by its keys.
    std::map<int, HomeTileLevelConfig> levels_;
    std::map<int, LevelCountDataJson> counts_;
    std::vector<FastCrashComboRes> combos_;
    std::tuple<std::map<int, LevelBannerBlockData>, std::map<int, LevelBannerTreasureData>> items_;
    std::map<int, std::shared_ptr<const M3LevelLayout>> layouts_;
};
