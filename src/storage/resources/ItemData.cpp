/*
 * Reads amounts of resources from text and writes them for windows. ParseList cuts at ';' and
 * hands each piece to Parse, which answers a failure with (0, 0), so a bad piece keeps its place
 * in the list and doesn't stop the others. Making an ItemData asks UserData for the present
 * amount, even for (0, 0).
 */
#include "storage/resources/ItemData.h"

#include <fmt/format.h>

#include "storage/resources/UserData.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"
#include "util/TimeUtils.h"

namespace {

std::string WithCommas(int number) {
    std::string text = std::to_string(number);
    const int first = number < 0 ? 1 : 0;
    // Goes from the right, so an inserted comma doesn't shift the places still to come: 1234567
    // gets commas at 4 and then 1, "1,234,567". Stopping at first keeps "-100" from becoming
    // "-,100".
    for (int place = int(text.size()) - 3; place > first; place -= 3) text.insert(std::size_t(place), ",");
    return text;
}

}  // namespace

ItemData::ItemData(ResourceId id, int count)
    : id(id), count(count), captureCount(UserData::Instance().GetRes(id)) {}

std::string ItemData::GetValueTextFormat(const ItemData& item) {
    if (item.id == ResourceId::infinity_energy) return TimeUtils::GetTimeString(item.count, true);
    return WithCommas(item.count);
}

ItemData ItemData::Parse(const std::string& cfg) {
    // These are ordinary ways to say nothing, so they get no error line.
    if (cfg.empty() || cfg == "0") return {ResourceId(0), 0};
    try {
        const auto parts = StringUtils::Split(cfg, ',');
        const int id = StringUtils::Parse<int>(parts[0]);
        return {ResourceId(id), StringUtils::Parse<int>(parts.size() > 1 ? parts[1] : "")};
    } catch (const std::exception& error) {
        DebugUtil::LogError("cfg:{0}: {1}", cfg, error.what());
        return {ResourceId(0), 0};
    }
}

std::vector<ItemData> ItemData::ParseList(const std::string& cfg) {
    std::vector<ItemData> items;
    for (const std::string& item : StringUtils::Split(cfg, ';')) items.push_back(Parse(item));
    return items;
}
