#pragma once

#include <string>
#include <utility>
#include <vector>

#include "config/localization/formats/TextKey.h"
#include "engine/data/Fields.h"

// The goods of the two shops where one pays with videos. Operations that read a column throw
// std::invalid_argument for a text that isn't as it should be.

enum class RVShopRewardType { Resource = 1, Tile = 2, NodeItem = 3 };
enum class RVShopConsumeType { Ad = 1, Diamond = 2 };

// Something in the video shop.
struct RVShopResDataJson {
    int id = 0;
    int rewardType = 1;    // A RVShopRewardType,
    std::string rewardID;  // and the number of the resource or set of tiles, or "piece,room".
    int amount = 0;
    int consumeType = 1;    // A RVShopConsumeType,
    int consumeAmount = 0;  // and the price in diamonds.
    OrNone<CommonSprite> icon;
    FIELDS(RVShopResDataJson, id, rewardType, rewardID, amount, consumeType, consumeAmount, icon)

    RVShopRewardType RewardType() const { return RVShopRewardType(rewardType); }
    RVShopConsumeType ConsumeType() const { return RVShopConsumeType(consumeType); }
    // The resource or set of tiles.
    int RewardNumber() const;
    // The piece of furniture, and the room where it stands.
    std::pair<std::string, int> RewardPiece() const;
};

// What the video shop has on one day, one thing after the other.
struct RVShopListDataJson {
    int id = 0;
    std::vector<int> list, colorlist;  // Its things; 1: this one stands out.
    FIELDS(RVShopListDataJson, id, list, colorlist)
};

// The places of the video market, two large ones and four small ones.
enum class RVMarketPos {
    Big1,
    Big2,
    SmallLeftUpper,
    SmallLeftLower,
    SmallRightUpper,
    SmallRightLower,
    End,
    Start = Big1
};

// What one place of the video market has.
struct RVMarketPositionDataJson {
    int id = 0;
    int pos = 0;            // A RVMarketPos.
    std::string bonusList;  // "1#2,3": offers 1 and 2 on the first day, and offer 3 from the second on.
    FIELDS(RVMarketPositionDataJson, id, pos, bonusList)

    RVMarketPos Position() const { return RVMarketPos(pos); }
    std::vector<std::vector<int>> Bonus() const;
};

// An offer of the video market.
struct RVMarketBonusDataJson {
    int id = 0;
    std::string rewards;  // "101#5,2#1": resources, each with its amount.
    int is_master = 0;    // 1: for those who have the card.
    int ad_count = 1;     // How many videos.
    OrNone<TextKey> name;
    CommonSprite icon;
    FIELDS(RVMarketBonusDataJson, id, rewards, is_master, ad_count, name, icon)

    bool IsMasterBonus() const { return is_master == 1; }
    std::vector<std::pair<int, int>> Rewards() const;
};
