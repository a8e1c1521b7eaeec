#pragma once

#include <functional>

// What a player is to those who sell: whether he has ever paid, and how soon after he came.
enum class CommercialUserType {
    JustEntered = 101,
    NotPaidWithin96hours = 201,
    FirstPayBetween24To48Hours = 301,
    FirstPayBetween48To72Hours = 302,
    FirstPayBetween72To96Hours = 303,
    FirstPayOver96Hours = 304,
    FirstPayWithin24hours = 401
};

class UserTypeRules {
public:
    // Who pays for the first time so many hours after he came. Not every group of players has all kinds.
    static CommercialUserType AtFirstPayment(double hours,
                                             const std::function<bool(CommercialUserType)>& isKnown);
    // The server may only make a neighbour of him: one who has paid stays one who has.
    static bool MayForce(CommercialUserType from, CommercialUserType to, bool hasPaid);
};
