/*
 * Turns the text columns of room rows into typed fields, which are empty until the row's parse
 * method has run. Small readers split the text at its separators and throw std::invalid_argument
 * for a missing half or a repeated key. Parsing replaces earlier results, so a row can be parsed
 * again.
 */
#include "home/formats/RoomRows.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "util/formats/ColumnText.h"

namespace {

// "rug_red,01/fringe": what stands before and behind the first separator.
std::pair<std::string, std::string> ReadHalves(const std::string& text, char separator) {
    // Only the first separator splits; later ones stay in the second half. Text without one is
    // refused.
    const std::size_t middle = text.find(separator);
    if (middle == text.npos) throw std::invalid_argument("\"" + text + "\": two values are expected");
    return {text.substr(0, middle), text.substr(middle + 1)};
}

// "light_sofa#400101,...": parts of a piece, each with another place.
std::map<std::string, int> ReadPartsByNode(const std::string& text) {
    std::map<std::string, int> nodes;
    for (const std::string& each : ReadParts(text, ',')) {
        const auto [part, node] = ReadHalves(each, '#');
        // A map's emplace keeps the entry that is there and reports false, which is how a repeated
        // name is noticed.
        if (!nodes.emplace(part, ReadNumber(node)).second)
            throw std::invalid_argument(part + " is named twice");
    }
    return nodes;
}

// "400102_rug_red,01/fringe|..."
std::vector<PartAlongWithItem> ReadPartsByPiece(std::string text) {
    // Works on its own copy of the text, so the row's column keeps its backslashes.
    std::ranges::replace(text, '\\', '/');
    std::vector<PartAlongWithItem> parts;
    for (const std::string& each : ReadParts(text, '|')) {
        const auto [piece, part] = ReadHalves(each, ',');
        // The node's number is what stands before the first "_": "400102_rug_red" gives 400102,
        // and the whole name is kept beside it. Without "_" the whole name has to be a number.
        parts.push_back({ReadNumber(piece.substr(0, piece.find('_'))), part, piece});
    }
    return parts;
}

// "400102_wave#...": other places, each with the state that it plays.
std::map<std::int64_t, std::string> ReadStates(const std::string& text) {
    std::map<std::int64_t, std::string> states;
    for (const std::string& each : ReadParts(text, '#')) {
        // Since only the first "_" splits, a state may contain more: "400102_wave_big" plays
        // "wave_big".
        const auto [node, state] = ReadHalves(each, '_');
        if (!states.emplace(ReadNumber(node), state).second)
            throw std::invalid_argument(node + " is named twice");
    }
    return states;
}

}  // namespace

ResourceId ItemPrice::ToResource() const {
    if (type == ItemPriceType::Diamond) return ResourceId::Diamond;
    // Other types already carry the number of a resource and are passed on as they are.
    return type == ItemPriceType::Coin ? ResourceId::Coin : ResourceId(type);
}

void TableRoom_Node::Parse() {
    AdditionalGiveNodes = ReadColumn("addition_nodes", addition_nodes, ReadNumbers, ',');
    PartShowByOtherNode = ReadColumn("partShowByOtherNode", partShowByOtherNode, ReadPartsByNode);
    PartHideByOtherNode = ReadColumn("partHideByOtherNode", partHideByOtherNode, ReadPartsByNode);
    HideOnSelectParts = ReadParts(hideOnSelect, '#');
    // No numbers at all is accepted here, but one alone isn't a place.
    if (overrideOffset.size() == 1) throw std::invalid_argument("overrideOffset: two numbers are expected");
    PartShowAlongWithItems = ReadColumn("showAlongWithNodeItem", showAlongWithNodeItem, ReadPartsByPiece);
    const std::vector<int> hidden = ReadColumn("hideWhenChoose", hideWhenChoose, ReadNumbers, '|');
    HideNodesWhenChoose.assign(hidden.begin(), hidden.end());
    FirstConfirmAlongNodes = firstConfirmAlong;
    PlayOtherNodeAnimOnBought = ReadColumn("playOtherAnimOnBuy", playOtherAnimOnBuy, ReadStates);
}

bool TableRoom_Node::Holds(int mark) const {
    // A node without constraints holds no mark.
    return node_Constraint && std::ranges::count(*node_Constraint, mark) > 0;
}

void RoomRewardJson::ParseContent() {
    rewards.clear();
    // Amounts below 1 are dropped, and a letter left with nothing is refused.
    for (const auto& [id, amount] : ReadColumn("content", content, ReadPairs, '#', ','))
        if (amount >= 1) rewards.push_back({id, amount});
    if (rewards.empty()) throw std::invalid_argument("content: the letter brings nothing");
}

void NodePriceJson::Parse() {
    constexpr std::string_view ofGroup = "price_";
    m_Prices.clear();
    // The row is itself a map from column names to texts, so the number of price groups isn't
    // fixed.
    for (const auto& [column, text] : *this) {
        if (column == "id") {
            id = ReadColumn("id", text, ReadNumber);
            continue;
        }
        const bool isOfGroup = column.starts_with(ofGroup);
        if (column != "price" && !isOfGroup)
            throw std::invalid_argument(column + ": \"price\" or \"price_2\" is expected");
        // An empty cell means that this group has no price of its own.
        if (text.empty()) continue;
        const std::vector<int> price = ReadColumn(column.c_str(), text, ReadNumbers, ',');
        if (price.size() != 2) throw std::invalid_argument(column + ": \"3,500\" is expected");
        // "price_2" with "3,500" gives group 2 a price of 500 in type 3. Plain "price" is group 0,
        // so "price_0" beside it is refused as a repetition.
        const int group = isOfGroup ? ReadNumber(column.substr(ofGroup.size())) : 0;
        if (!m_Prices.emplace(group, ItemPrice{ItemPriceType(price[0]), price[1]}).second)
            throw std::invalid_argument(column + ": this group has a price already");
    }
    if (m_Prices.empty()) throw std::invalid_argument("has no real price");
}
