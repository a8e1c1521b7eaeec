#include "ads/RVShopRules.h"

#include <algorithm>

#include "storage/records/StorageAdData.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

bool RVShopRules::IsFinished() const {
    return saved_.CurRVShopListIndex >= int(usesOf_(saved_.CurRVShopListID).size());
}

// To the first thing from this one on that is of use; to the end when there is none.
void RVShopRules::GoOnFrom(int place) {
    const std::vector<bool> uses = usesOf_(saved_.CurRVShopListID);
    while (place < int(uses.size()) && !uses[std::size_t(place)]) ++place;
    if (saved_.CurRVShopListIndex != place) saved_.CurRVShopListIndex = place;
}

// The player may have got what was next elsewhere.
void RVShopRules::Update() {
    const bool isKnown = std::ranges::count(lists_, saved_.CurRVShopListID.Get()) > 0;
    if (isKnown && TimeUtils::IsSameDay(saved_.RVShopListOpenTime, now_))
        GoOnFrom(saved_.CurRVShopListIndex);
    else if (!lists_.empty())
        BeginNextList();
}

// The list after the last one, or the next that has something for the player. When none has, the shop stays
// closed until tomorrow.
void RVShopRules::BeginNextList() {
    const auto last = std::ranges::find(lists_, saved_.CurRVShopListID.Get());
    std::size_t next = last == lists_.end() ? 0 : std::size_t(last - lists_.begin()) + 1;
    for (std::size_t tries = 0; tries < lists_.size(); ++tries, ++next) {
        saved_.CurRVShopListID = lists_[next % lists_.size()];
        GoOnFrom(0);
        if (!IsFinished()) break;
    }
    saved_.RVShopListOpenTime = now_;
    saved_.CurRVShopListGotRecord.Clear();
    saved_.LastRVShopPopupTime = 0;
    DebugUtil::Log("Refresh Cur RVShop List id to {0}", saved_.CurRVShopListID.Get());
}

void RVShopRules::Take(int list, int place) {
    if (saved_.CurRVShopListID != list || saved_.CurRVShopListIndex != place) return;
    saved_.CurRVShopListGotRecord.Add(place);
    GoOnFrom(place + 1);
}
