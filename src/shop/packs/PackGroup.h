#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "shop/formats/IapTable.h"

// What opens an offer.
enum class PackGroupOpenCond {
    LevelPassCount = 1,
    FirstFail = 2,
    LoopPassedCount = 3,
    UnlockSinceLastOpenTime = 4,
    OverLevelCountButNeverOpened = 5,
    BuyPackGroup = 6,
    WeeklyTimeAfterUnlocked = 7,
    LackOfDiamondAndNeverUnlocked = 8,
};

// What the player lacks when an offer shows itself.
enum class PackGroupPopupType {
    LackOfEnergy = 1,
    LackOfRemove = 2,
    LackOfDiamond = 3,
    IntSuc = 4,
    LackOfShuffle = 5
};

// An offer: packs that are sold one after the other while it is open. Times are in milliseconds.
class PackGroup {
public:
    explicit PackGroup(PackGroupDataJson row) : row_(std::move(row)) {}

    int id() const { return row_.id; }
    const std::vector<int>& PackData() const { return row_.content; }  // Its packs, in their order.
    int maxBuyCount() const { return row_.maxBuy; }                    // Below 1: no limit.
    const std::string& uiPath() const { return row_.uiPath; }          // Its window,
    const std::string& buttonName() const { return row_.buttonName; }  // and the button that leads there.

    bool HasCond(PackGroupOpenCond cond) const { return std::ranges::count(row_.openType, int(cond)) > 0; }
    const std::vector<int>& OpenLevels() const { return row_.triggerLevel; }
    int OpenUnlockTime() const { return row_.unlockTime; }  // The hour of the day.
    // From which day of the week on it comes back, 0 is Sunday, and from which hour. These stand last.
    std::pair<int, int> OpenWeekTime() const { return {*(OpenLevels().end() - 2), OpenLevels().back()}; }
    int prePack() const { return row_.prePack; }  // Has to be bought first; below 1: none.
    std::int64_t existTimeInMs() const { return Milliseconds(row_.existenceTime); }
    std::int64_t repeatCDTimeInMs() const { return Milliseconds(row_.repeatCD); }

    PackGroupPopupType PopupType() const { return PackGroupPopupType(row_.popupType); }
    std::int64_t PopupCDInMs() const { return Milliseconds(row_.popupCD); }
    std::int64_t showIntervalInMs() const { return Milliseconds(row_.showInterval); }
    // From so many won levels on it shows itself; -1: from the first.
    int showIntervalLevelThreshold() const {
        return row_.showIntervalLevelThreshold < 1 ? -1 : row_.showIntervalLevelThreshold;
    }
    int RVCount() const { return row_.adCount; }  // Videos that stand for the price.
    // Of the offers in a set only that with the lowest number has its button.
    int uiButtonGroup() const { return row_.uiButtonGroup; }
    int uiButtonPri() const { return row_.uiButtonPri; }

private:
    static std::int64_t Milliseconds(int seconds) { return std::int64_t(seconds) * 1000; }

    PackGroupDataJson row_;
};
