/*
 * Sorts paying players by the hours to their first payment, and limits which kinds the server may
 * swap. Both answers depend on the arguments alone; nothing is stored here.
 */
#include "ads/UserTypeRules.h"

#include <algorithm>
#include <utility>

using enum CommercialUserType;

CommercialUserType UserTypeRules::AtFirstPayment(double hours,
                                                 const std::function<bool(CommercialUserType)>& isKnown) {
    constexpr std::pair<int, CommercialUserType> kinds[] = {{24, FirstPayWithin24hours},
                                                            {48, FirstPayBetween24To48Hours},
                                                            {72, FirstPayBetween48To72Hours},
                                                            {96, FirstPayBetween72To96Hours}};
    // The limits must rise, for the first known kind wins. At 24 hours sharp it is still the first
    // one; at 30 hours, if the kind up to 48 isn't known, it is the one up to 72.
    for (const auto& [limit, kind] : kinds)
        if (hours <= limit && isKnown(kind)) return kind;
    // The last resort, given without asking isKnown.
    return FirstPayOver96Hours;
}

bool UserTypeRules::MayForce(CommercialUserType from, CommercialUserType to, bool hasPaid) {
    constexpr std::pair<CommercialUserType, CommercialUserType> neighbours[] = {
        {FirstPayBetween24To48Hours, FirstPayWithin24hours},
        {FirstPayBetween72To96Hours, FirstPayOver96Hours},
        {JustEntered, NotPaidWithin96hours}};
    // A pair works both ways, but the one with JustEntered only for those who haven't paid, the
    // others only for those who have. FirstPayBetween48To72Hours is in no pair, so it can't be
    // forced either way.
    return std::ranges::any_of(neighbours, [&](const auto& two) {
        return (two.first != JustEntered) == hasPaid &&
               (two == std::pair(from, to) || two == std::pair(to, from));
    });
}
