#pragma once

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

class StorageAdData;

// Which list of the video shop is today's, and which of its things comes next. What the player has no use for
// is left out. The rules see one player at one moment, by his own clock. Whoever asks gives him the things.
class RVShopRules {
public:
    // For each thing of a list, whether the player has a use for it.
    using Uses = std::function<std::vector<bool>(int list)>;

    RVShopRules(const std::vector<int>& lists, Uses usesOf, StorageAdData& saved, std::int64_t now)
        : lists_(lists), usesOf_(std::move(usesOf)), saved_(saved), now_(now) {}

    // A new day brings the next list.
    void Update();
    // Nothing comes any more today.
    bool IsFinished() const;
    // The player has got this. It may come from another day's list.
    void Take(int list, int place);

private:
    void BeginNextList();
    void GoOnFrom(int place);

    const std::vector<int>& lists_;
    const Uses usesOf_;
    StorageAdData& saved_;
    const std::int64_t now_;
};
