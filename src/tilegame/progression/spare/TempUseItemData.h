#pragma once

#include <algorithm>
#include <map>

#include "framework/Singleton.h"

// Counts how often items were used since the game began. Nothing of it is saved.
class TempUseItemData : public Singleton<TempUseItemData> {
public:
    int GetCount(int item) const {
        const auto found = tempUse_.find(item);
        return found == tempUse_.end() ? 0 : found->second;
    }
    // These give the new count; it never falls below 0 by taking away.
    int AddCount(int item, int count) { return tempUse_[item] += count; }
    int RemoveCount(int item, int count) {
        const auto found = tempUse_.find(item);
        return found == tempUse_.end() ? 0 : found->second = std::max(found->second - count, 0);
    }
    void ClearCount(int item) { tempUse_.erase(item); }
    void Reset() { tempUse_.clear(); }

private:
    friend class Singleton<TempUseItemData>;
    std::map<int, int> tempUse_;
};
