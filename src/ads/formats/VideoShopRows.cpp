/*
 * Turns the text columns of the video shop rows into typed values when a caller asks, so a
 * malformed text shows up as an exception at that call.
 */
#include "ads/formats/VideoShopRows.h"

#include <stdexcept>

#include "util/formats/ColumnText.h"

int RVShopResDataJson::RewardNumber() const { return ReadColumn("rewardID", rewardID, ReadNumber); }

std::pair<std::string, int> RVShopResDataJson::RewardPiece() const {
    return ReadColumn("rewardID", rewardID, [](const std::string& text) {
        // "sofa,12" gives the pair of "sofa" and 12, while "sofa" alone or "a,1,2" throws.
        const std::vector<std::string> parts = ReadParts(text, ',');
        if (parts.size() != 2) throw std::invalid_argument("a piece and its room are expected");
        return std::pair(parts[0], ReadNumber(parts[1]));
    });
}

std::vector<std::vector<int>> RVMarketPositionDataJson::Bonus() const {
    return ReadColumn("bonusList", bonusList, [](const std::string& text) {
        std::vector<std::vector<int>> days;
        // The outer index is the day and the inner one the offer: "1#2,3" becomes {{1, 2}, {3}}.
        for (const std::string& day : ReadParts(text, ',')) days.push_back(ReadNumbers(day, '#'));
        return days;
    });
}

std::vector<std::pair<int, int>> RVMarketBonusDataJson::Rewards() const {
    return ReadColumn("rewards", rewards, ReadPairs, ',', '#');
}
