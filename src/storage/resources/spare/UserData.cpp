/*
 * Lets callers add, take and check whole ItemData and lists of them. A list goes item by item to
 * the form for one item, which calls the one for a number and a count. So each item is reported by
 * itself, with the same reason and texts.
 */
#include "storage/resources/UserData.h"

#include <algorithm>

#include "storage/resources/ItemData.h"

void UserData::AddRes(const ItemData& item, Reason r, const std::string& data1, const std::string& data2,
                      const std::string& data3, const std::string& data4) {
    AddRes(item.id, item.count, r, data1, data2, data3, data4);
}

void UserData::AddRes(const std::vector<ItemData>& items, Reason r, const std::string& data1,
                      const std::string& data2, const std::string& data3, const std::string& data4) {
    for (const ItemData& item : items) AddRes(item, r, data1, data2, data3, data4);
}

void UserData::CosumeRes(const ItemData& item, Reason r, const std::string& data1, const std::string& data2,
                         const std::string& data3, const std::string& data4) {
    CosumeRes(item.id, item.count, r, data1, data2, data3, data4);
}

void UserData::CosumeRes(const std::vector<ItemData>& items, Reason r, const std::string& data1,
                         const std::string& data2, const std::string& data3, const std::string& data4) {
    // Doesn't ask whether he can afford them, so CanAford for the list belongs before it.
    for (const ItemData& item : items) CosumeRes(item, r, data1, data2, data3, data4);
}

bool UserData::CanAford(const std::vector<ItemData>& items) const {
    // Stops at the first item that he can't afford. An empty list can be afforded.
    return std::ranges::all_of(items, [this](const ItemData& item) { return CanAford(item); });
}
