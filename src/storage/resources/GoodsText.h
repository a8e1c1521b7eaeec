#pragma once

#include <string>
#include <vector>

struct ResData;

// Goods as text, for what must outlast the running game: a payment under way, a note in the save.
namespace GoodsText {

// "201,500#101,5". What comes once says so, and has the number of its room in place of an amount:
// "400105,1,room", "sofa,1,piece", "2,0,effect".
std::string Write(const std::vector<ResData>& goods);
std::vector<ResData> Read(const std::string& text);
// As payments of earlier versions hold them, which may still be under way.
std::vector<ResData> Read(const std::vector<int>& ids, const std::vector<int>& amounts);

}  // namespace GoodsText
