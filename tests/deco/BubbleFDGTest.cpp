/*
 * Runs BubbleFDG on small sets of discs, each of size 96, and checks where they end up. Discs that
 * overlap are pushed apart but stay near their start, discs that do not touch keep their place,
 * and a pinned one neither moves nor is reported. Spread does one run and gathers the reported
 * places by id for the tests to compare.
 */
#include "deco/decorating/BubbleFDG.h"

#include <gtest/gtest.h>

#include <map>

namespace {

struct Disc : IFDGNode {
    Disc(int id, Vec2 place, bool isPin = false) : id(id), place(place), isPin(isPin) {}
    float Size() const override { return 96; }
    int Id() const override { return id; }
    bool IsPin() const override { return isPin; }
    Vec3 GetPosition(Space) const override { return place; }

    int id;
    Vec2 place;
    bool isPin;
};

// The nodes point into discs, so the list has to outlive the run. A disc that is not reported gets
// no entry, which the test with the pin counts on.
std::map<int, Vec2> Spread(const std::vector<Disc>& discs) {
    std::vector<const IFDGNode*> nodes;
    for (const Disc& disc : discs) nodes.push_back(&disc);
    std::map<int, Vec2> places;
    BubbleFDG().StartSimulatePos(nodes, [&](int id, Vec2 place) { places[id] = place; });
    return places;
}

TEST(BubbleFDG, BubblesComeToRestSideBySide) {
    // Half covered, wholly covered, and three in a corner of a room.
    for (const std::vector<Disc>& discs : {std::vector<Disc>{{1, {0, 0}}, {2, {48, 0}}},
                                           {{1, {0, 0}}, {2, {0, 0}}},
                                           {{1, {0, 0}}, {2, {30, 10}}, {3, {10, 40}}}}) {
        const auto places = Spread(discs);
        ASSERT_EQ(places.size(), discs.size());
        for (const auto& [a, first] : places) {
            // Ids start at 1 in the order of the list, hence a - 1.
            EXPECT_LT((first - discs[a - 1].place).Length(), 120) << "it still lies near its piece";
            for (const auto& [b, second] : places)
                if (a < b) EXPECT_GT((first - second).Length(), 90) << a << " covers " << b;
        }
    }
}

TEST(BubbleFDG, WhoTouchesNobodyStays) {
    // At size 96, centres 97 apart leave a gap of 1.
    const auto places = Spread({{1, {0, 0}}, {2, {97, 0}}});
    EXPECT_EQ(places.at(1), Vec2(0, 0));
    EXPECT_EQ(places.at(2), Vec2(97, 0));
}

TEST(BubbleFDG, PinsStayAndAreNotTold) {
    const auto places = Spread({{1, {0, 0}, true}, {2, {40, 0}}});
    ASSERT_EQ(places.size(), 1);
    EXPECT_GT(places.at(2).x, 90);
    EXPECT_EQ(places.at(2).y, 0);
}

}  // namespace
