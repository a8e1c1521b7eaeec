#include "home/formats/RoomRows.h"
#include "engine/data/NumberIn.h"

#include <algorithm>
#include <string_view>

namespace {

// ---- Lists in one text: "12, 13", "lamp#400103" ----

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

bool Take(std::string_view text, std::string& value) {
    value = text;
    return true;
}

template <class Number>
bool Take(std::string_view text, Number& value) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    const auto number = NumberIn<Number>(text);
    if (number) value = *number;
    return number.has_value();
}

template <class T>
bool TakeList(std::string_view text, char separator, std::vector<T>& list) {
    list.clear();
    if (text.empty()) return true;
    for (const std::string_view piece : Split(text, separator))
        if (!Take(piece, list.emplace_back())) return false;
    return true;
}

// Each key may come once.
template <class K, class V>
bool TakePairs(std::string_view text, char separator, char inside, std::map<K, V>& pairs) {
    pairs.clear();
    if (text.empty()) return true;
    for (const std::string_view piece : Split(text, separator)) {
        const std::size_t middle = piece.find(inside);
        K key{};
        if (middle == piece.npos || !Take(piece.substr(0, middle), key) || pairs.contains(key)) return false;
        if (!Take(piece.substr(middle + 1), pairs[key])) return false;
    }
    return true;
}

// "400102_1#rug_red,01/fringe|..."
bool TakeAlong(std::string text, std::vector<PartAlongWithItem>& parts) {
    parts.clear();
    if (text.empty()) return true;
    std::ranges::replace(text, '\\', '/');
    for (const std::string_view piece : Split(text, '|')) {
        const std::size_t middle = piece.find(',');
        if (middle == piece.npos) return false;
        PartAlongWithItem& part = parts.emplace_back();
        part.node_item = piece.substr(0, middle);
        part.part_relative_path = piece.substr(middle + 1);
        if (!Take(std::string_view(part.node_item).substr(0, part.node_item.find('_')), part.along_node))
            return false;
    }
    return true;
}

bool TakePrice(std::string_view text, ItemPrice& price) {
    const auto parts = Split(text, ',');
    int type = 0;
    if (parts.size() != 2 || !Take(parts[0], type) || !Take(parts[1], price.cost)) return false;
    price.type = ItemPriceType(type);
    return true;
}

}  // namespace

ResourceId ItemPrice::ToResource() const {
    if (type == ItemPriceType::Diamond) return ResourceId::Diamond;
    return type == ItemPriceType::Coin ? ResourceId::Coin : ResourceId(type);
}

std::string TableRoom_Node::Parse() {
    if (!TakeList(addition_nodes, ',', AdditionalGiveNodes)) return "addition_nodes: \"12,13\" is expected";
    if (!TakePairs(partShowByOtherNode, ',', '#', PartShowByOtherNode))
        return "partShowByOtherNode: \"part#12,other part#13\" is expected";
    if (!TakePairs(partHideByOtherNode, ',', '#', PartHideByOtherNode))
        return "partHideByOtherNode: \"part#12,other part#13\" is expected";
    TakeList(hideOnSelect, '#', HideOnSelectParts);
    if (overrideOffset.size() == 1) return "overrideOffset: two numbers are expected";
    if (!TakeAlong(showAlongWithNodeItem, PartShowAlongWithItems))
        return "showAlongWithNodeItem: \"12_1#name,part|...\" is expected";
    if (!TakeList(hideWhenChoose, '|', HideNodesWhenChoose)) return "hideWhenChoose: \"12|13\" is expected";
    FirstConfirmAlongNodes = firstConfirmAlong;
    if (!TakePairs(playOtherAnimOnBuy, '#', '_', PlayOtherNodeAnimOnBought))
        return "playOtherAnimOnBuy: \"12_open#13_shake\" is expected";
    return {};
}

bool TableRoom_Node::Holds(int mark) const {
    return node_Constraint && std::ranges::count(*node_Constraint, mark) > 0;
}

std::string RoomRewardJson::ParseContent() {
    rewards.clear();
    for (const std::string_view piece : Split(content, '#')) {
        const auto parts = Split(piece, ',');
        RoomNodeReward& reward = rewards.emplace_back();
        if (parts.size() != 2 || !Take(parts[0], reward.res_id) || !Take(parts[1], reward.num))
            return "content: \"201,500#101,5\" is expected";
    }
    return {};
}

std::string NodePriceJson::Parse() {
    constexpr std::string_view ofGroup = "price_";
    m_Prices.clear();
    for (const auto& [column, text] : *this) {
        int group = 0;
        if (column == "id") {
            if (!Take(text, id)) return "id: a number is expected";
            continue;
        }
        if (column != "price" && !(column.starts_with(ofGroup) && Take(column.substr(ofGroup.size()), group)))
            return column + ": \"price\" or \"price_2\" is expected";
        if (text.empty()) continue;
        if (m_Prices.contains(group)) return column + ": this group has a price already";
        if (!TakePrice(text, m_Prices[group])) return column + ": \"3,500\" is expected";
    }
    return m_Prices.empty() ? "has no real price" : "";
}
