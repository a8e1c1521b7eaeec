#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/data/Fields.h"
#include "engine/data/OrderedMap.h"
#include "storage/resources/ResourceId.h"

// The rows of the home tables that say what the home holds. Several columns are lists written as one text;
// what they say stands below the FIELDS of their row, once the table was read. The operations that read them
// throw std::invalid_argument, with the column, for a text that isn't as it should be.

// A chapter: rooms that open one after another.
struct WorldDataJson {
    int worldID = 0;
    std::vector<int> roomID;
    FIELDS(WorldDataJson, worldID, roomID)
};

// One look of a room. A room that opens to the player takes the one of the highest priority, and keeps it.
struct RoomDataJson {
    int roomID = 0;
    int unlock_Type = 0;    // The room that has to be finished before; -1: coming soon, -2: of an event.
    int prefabPath_ID = 0;  // Its resource: the first four digits of its nodes' ids.
    std::string icon;
    std::string sound_Id;  // Its music.
    std::string iconName, picDescTitle, picDesc, pic;
    int resolutionType = 0;  // 1: drawn in 1625 x 966 pixels instead of 1690 x 1022.
    int people1 = 0;         // Who stands on its card; 0: nobody.
    std::string people1Emotion;
    int people2 = 0;
    std::string people2Emotion;
    std::string peopleColor;
    int priority = 0;
    int defaultSelection = 0;  // Which piece stands first at a place that was just bought.
    FIELDS(RoomDataJson, roomID, unlock_Type, prefabPath_ID, icon, sound_Id, iconName, picDescTitle, picDesc,
           pic, resolutionType, people1, people1Emotion, people2, people2Emotion, peopleColor, priority,
           defaultSelection)
};

enum class ItemPriceType { Ad = 1, Diamond = 2, Coin = 3 };

// What something in the home costs.
struct ItemPrice {
    ItemPriceType type = ItemPriceType::Coin;  // Or the number of another resource.
    int cost = 0;

    ResourceId ToResource() const;
    bool operator==(const ItemPrice&) const = default;
};

// A part of a piece that is shown while another place shows a certain piece.
struct PartAlongWithItem {
    std::int64_t along_node = 0;
    std::string part_relative_path;
    std::string node_item;
};

// One place in a room that can be furnished: a node.
struct TableRoom_Node {
    int id = 0;
    // The nodes that have to be owned before; [0]: open from the start. Numbers below 0 are marks: -1 won
    // from a chest, -2 its pieces are won one by one, -3 given along with another node, -6 paid in its panel,
    // -7 is given, by an event or a sale. Without a list it never opens.
    std::optional<std::vector<int>> node_Constraint;
    int roomResID = 0;
    int node_Type = 0;  // 1: counts for the room's progress.
    int nod_Type_ItemType = 0;
    int openResource = 0;  // 201: coins; the id of a "nodeprice" row; or the number of a resource.
    int price = 0;
    std::vector<int> overrideOffset;  // Where its bubble stands; empty: on the piece.
    std::vector<int> hideNode;        // What vanishes when it is bought.
    std::string autoInstallItem;      // Stands there at once, without a choice.
    std::string addition_nodes, partShowByOtherNode, partHideByOtherNode;
    float focusScale = 0;  // How far the camera goes towards it; 0: a third of the way.
    std::string hideOnSelect, showAlongWithNodeItem, hideWhenChoose;
    std::vector<int> firstConfirmAlong;
    int changeType = 0;  // 1: a new piece is wiped over the old one.
    int hostID = 0;      // From 1 on: the entrance to this sub-room, and its background there.
    int hostGroup = 0;   // The sub-room that it stands in.
    std::string playOtherAnimOnBuy;
    int useSpecialPanel = 0;
    FIELDS(TableRoom_Node, id, node_Constraint, roomResID, node_Type, nod_Type_ItemType, openResource, price,
           overrideOffset, hideNode, autoInstallItem, addition_nodes, partShowByOtherNode,
           partHideByOtherNode, focusScale, hideOnSelect, showAlongWithNodeItem, hideWhenChoose,
           firstConfirmAlong, changeType, hostID, hostGroup, playOtherAnimOnBuy, useSpecialPanel)

    std::vector<int> AdditionalGiveNodes;            // Bought along with it.
    std::map<std::string, int> PartShowByOtherNode;  // Parts that come with another node,
    std::map<std::string, int> PartHideByOtherNode;  // and that vanish with it.
    std::vector<std::string> HideOnSelectParts;      // Away while the player chooses here.
    std::vector<PartAlongWithItem> PartShowAlongWithItems;
    std::vector<std::int64_t> HideNodesWhenChoose;                  // Whole nodes that are away meanwhile.
    std::vector<int> FirstConfirmAlongNodes;                        // Move along with a first choice.
    std::map<std::int64_t, std::string> PlayOtherNodeAnimOnBought;  // Node and the state that it plays.

    void Parse();  // Fills these lists.

    bool Holds(int mark) const;
    bool IsLockItemNode() const { return Holds(-2); }
    bool IsBindGiveNode() const { return Holds(-3); }
    bool IsMultiPriceNode() const { return Holds(-6); }
    bool IsActivityNode() const { return Holds(-7); }
    bool IsMainNode() const { return node_Type == 1; }
    // Whether it opens only when somebody gives it or some of it: nobody misses it before.
    bool IsWon() const { return Holds(-1) || IsLockItemNode() || IsActivityNode(); }
    bool UseSpecialPanel() const { return useSpecialPanel == 1; }

    // What it costs this player now.
    ItemPrice GetCost() const;
    // The price in coins; 1 when it isn't paid in coins.
    int CoinPrice() const;
};

// A kind of furniture: its name and its icon.
struct TableRoom_ItemType {
    int id = 0;
    std::string item_RoomRes;  // Icon.
    std::string item_NameKey;
    FIELDS(TableRoom_ItemType, id, item_RoomRes, item_NameKey)
};

struct RoomNodeReward {
    int res_id = 0;
    int num = 0;
};

// A letter with presents that a room gives when so many of its main nodes are owned.
struct RoomRewardJson {
    int id = 0;
    std::string content;  // "201,500#101,5"
    int roomResID = 0;
    int nodeAmount = 0;
    std::string mailTitle, mailDesc, mailPic;
    int people = 0;  // Who sends it; 0: nobody.
    std::string peopleEmotion;
    FIELDS(RoomRewardJson, id, content, roomResID, nodeAmount, mailTitle, mailDesc, mailPic, people,
           peopleEmotion)

    std::vector<RoomNodeReward> rewards;

    void ParseContent();  // Fills the rewards.
};

// A price that may differ between groups of players: "price": "3,500" for everybody, "price_2": "2,20" for
// group 2.
struct NodePriceJson : OrderedMap<std::string> {
    int id = 0;
    std::map<int, ItemPrice> m_Prices;  // By group; 0 is everybody.

    void Parse();
    // That of the player's group, else that for everybody; nothing at all when there is neither.
    ItemPrice CurPrice() const;
};
template <>
struct Describe<NodePriceJson> : DescribeMap<NodePriceJson> {};
