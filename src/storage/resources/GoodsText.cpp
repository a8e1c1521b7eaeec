/*
 * Turns a list of goods into one line of text and back. Write joins the entries with '#' and Read
 * cuts at the same mark, so both must change together. The number of fields between commas tells
 * the forms apart: two for what is counted, three for what comes once.
 */
#include "storage/resources/GoodsText.h"

#include <fmt/format.h>

#include <stdexcept>

#include "storage/resources/Reward.h"
#include "util/DebugUtil.h"
#include "util/formats/ColumnText.h"

using enum ResData::Kind;

// Used for writing and for reading, so a changed word would make texts that are already stored
// unreadable.
static const char* WordOf(ResData::Kind kind) {
    return kind == Effect ? "effect" : kind == Place ? "room" : "piece";
}

static std::string WriteOne(const ResData& good) {
    // Num is the drawn amount, so a range becomes one exact number here and reads back as such.
    if (good.IsCounted()) return fmt::format("{},{}", good.id, good.num.Num());
    const std::string name = good.kind == Furniture ? good.sid : std::to_string(good.id);
    return fmt::format("{},{},{}", name, good.room, WordOf(good.kind));
}

static ResData ReadOne(const std::string& text) {
    const std::vector<std::string> parts = ReadParts(text, ',');
    // The kind isn't in the text: RewardOf finds it from the number, so "201,500" is a resource
    // and "100001,5" is tiles.
    if (parts.size() == 2) return RewardOf(ReadNumber(parts[0]), ReadNumber(parts[1]));
    for (const auto kind : {Effect, Place, Furniture}) {
        // The count of fields is tested first, since parts[2] exists only when there are three.
        if (parts.size() != 3 || parts[2] != WordOf(kind)) continue;
        ResData good{.kind = kind, .room = ReadNumber(parts[1])};
        if (kind == Furniture)
            good.sid = parts[0];
        else
            good.id = ReadNumber(parts[0]);
        return good;
    }
    throw std::invalid_argument("it has no such form");
}

std::string GoodsText::Write(const std::vector<ResData>& goods) {
    std::string text;
    for (const ResData& good : goods) text += (text.empty() ? "" : "#") + WriteOne(good);
    return text;
}

std::vector<ResData> GoodsText::Read(const std::string& text) {
    std::vector<ResData> goods;
    for (const std::string& entry : ReadParts(text, '#')) {
        // ReadOne throws before push_back runs, so a bad entry adds nothing and the entries after
        // it are still read.
        const std::string fault = FaultOf([&] { goods.push_back(ReadOne(entry)); });
        if (!fault.empty()) DebugUtil::LogError("Can't read the goods {0}", entry);
    }
    return goods;
}

std::vector<ResData> GoodsText::Read(const std::vector<int>& ids, const std::vector<int>& amounts) {
    std::vector<ResData> goods;
    // With fewer amounts than ids, at() throws std::out_of_range; amounts beyond the last id are
    // ignored.
    for (std::size_t i = 0; i < ids.size(); ++i) goods.push_back(RewardOf(ids[i], amounts.at(i)));
    return goods;
}
