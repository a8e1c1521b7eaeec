#include "storage/resources/GoodsText.h"

#include <fmt/format.h>

#include <cstdio>

#include "storage/resources/ResData.h"
#include "util/DebugUtil.h"
#include "util/formats/ColumnText.h"

std::string GoodsText::Write(const std::vector<ItemData>& goods) {
    std::string text;
    for (const ItemData& item : goods)
        text += fmt::format("{}{},{}{}", text.empty() ? "" : "#", int(item.id), item.count,
                            item.is_room_node ? ",room" : "");
    return text;
}

std::string GoodsText::Write(std::vector<ResData> goods) {
    std::vector<ItemData> items;
    for (ResData& each : goods) items.emplace_back(ResourceId(each.id), each.num.Num());
    return Write(items);
}

std::vector<ItemData> GoodsText::Read(const std::string& text) {
    std::vector<ItemData> goods;
    for (const std::string& entry : ReadParts(text, '#')) {
        int id = 0, count = 0;
        if (std::sscanf(entry.c_str(), "%d,%d", &id, &count) != 2) {
            DebugUtil::LogError("Can't read the goods {0}", entry);
            continue;
        }
        goods.emplace_back(ResourceId(id), count).is_room_node = entry.ends_with(",room");
    }
    return goods;
}

std::vector<ItemData> GoodsText::Read(const std::vector<int>& ids, const std::vector<int>& amounts) {
    std::vector<ItemData> goods;
    for (std::size_t i = 0; i < ids.size(); ++i) goods.emplace_back(ResourceId(ids[i]), amounts.at(i));
    return goods;
}
