#pragma once

#include <string>
#include <vector>

#include "storage/resources/ItemData.h"

struct ResData;

// Goods as text, for what must outlast the running game: a payment under way, a note in the save.
namespace GoodsText {

// "201,500#101,5"; a place in a room has the room's number in place of an amount: "400105,1,room".
std::string Write(const std::vector<ItemData>& goods);
std::string Write(std::vector<ResData> goods);
std::vector<ItemData> Read(const std::string& text);
// As payments of earlier versions hold them, which may still be under way.
std::vector<ItemData> Read(const std::vector<int>& ids, const std::vector<int>& amounts);

}  // namespace GoodsText
