/*
 * Checks the two rules that need no saved game: which kind a first payment makes of a player, by
 * the hours since he came, and which moves between kinds the server may force.
 */
#include "ads/UserTypeRules.h"

#include <gtest/gtest.h>

using enum CommercialUserType;

namespace {

TEST(UserTypeRulesTest, TheFirstPaymentSaysWhatKindOfCustomerHeIs) {
    // The upper bound belongs to the lower kind: 24 hours are still within 24, and 24.1 are not.
    // With 48 to 72 unknown, 72 hours give the next kind up.
    const std::pair<double, CommercialUserType> cases[] = {{24, FirstPayWithin24hours},
                                                           {24.1, FirstPayBetween24To48Hours},
                                                           {72, FirstPayBetween72To96Hours},
                                                           {96.1, FirstPayOver96Hours}};
    const auto isKnown = [](CommercialUserType kind) { return kind != FirstPayBetween48To72Hours; };
    for (const auto& [hours, kind] : cases)
        EXPECT_EQ(UserTypeRules::AtFirstPayment(hours, isKnown), kind) << hours;
}

TEST(UserTypeRulesTest, TheServerMakesNobodyPayNorAnyPaymentUndone) {
    // A forced move must agree with whether he has paid, and even between two kinds of payers not
    // each move is allowed.
    const struct {
        CommercialUserType one, other;
        bool hasPaid, mayMove;
    } cases[] = {{JustEntered, NotPaidWithin96hours, false, true},
                 {JustEntered, NotPaidWithin96hours, true, false},
                 {FirstPayBetween24To48Hours, FirstPayWithin24hours, true, true},
                 {FirstPayBetween24To48Hours, FirstPayWithin24hours, false, false},
                 {FirstPayBetween72To96Hours, FirstPayOver96Hours, true, true},
                 {FirstPayWithin24hours, FirstPayOver96Hours, true, false},
                 {JustEntered, FirstPayWithin24hours, true, false}};
    for (const auto& [one, other, hasPaid, mayMove] : cases) {
        EXPECT_EQ(UserTypeRules::MayForce(one, other, hasPaid), mayMove) << int(one) << " " << int(other);
        // The rule has no direction, so each pair is tried both ways round.
        EXPECT_EQ(UserTypeRules::MayForce(other, one, hasPaid), mayMove) << int(other) << " " << int(one);
    }
}

}  // namespace
