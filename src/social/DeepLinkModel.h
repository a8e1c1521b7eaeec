#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "framework/Manager.h"

class DeepLinkEvent;
namespace QuorraKit::Network::API::Protocol {
class Coupon;
}

// What a coupon has brought, amounts by the number of their resource, and what its givers say.
struct CouponData {
    std::map<int, int> Items;
    std::string title, desc;
};

// Coupons that links bring along. Each is kept until the game's server has said what is in it, and the goods
// are the player's at once. He gets each coupon once, at whatever moment the game is killed: its id is saved
// together with the goods, and the link goes after that. Anybody can write a link, so nothing else in it
// counts.
class DeepLinkModel : public Manager<DeepLinkModel> {
public:
    // A link has opened the game.
    void OnWorking(const DeepLinkEvent& link);
    // Asks the server for the coupons that wait, if the player is logged in and in no level.
    void TryClaimCoupons();

    // What the home still has to show: given coupons, and that one can't be had.
    std::vector<CouponData> CouponList;
    bool IsRefused = false;
    bool HasNews() const { return IsRefused || !CouponList.empty(); }

    void InitImmediately() override;

private:
    void Claim(const std::string& id);
    void Refuse(const std::string& id);
    void Give(const std::string& id, const QuorraKit::Network::API::Protocol::Coupon& coupon);

    std::set<std::string> asking_;  // Those that the server is about to answer for.
};
