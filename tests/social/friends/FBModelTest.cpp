/*
 * Checks what FBModel makes of gifts between friends, from the rules for one day down to answers
 * that get lost. Meaning turns a list of gifts into a short text, so that a table can hold the
 * rules without a server. The other tests play mia against the game server: Send puts gifts there,
 * LookAround fetches them, Waiting reads their ids and Take claims them. A fetch also settles
 * claims whose answer was lost, so the tests look around again before they count energy and gifts.
 */
#include "social/friends/FBModel.h"

#include <gmock/gmock.h>

#include "core/events/EventDispatcher.h"
#include "protocol/error_code.pb.h"
#include "storage/records/StorageMain.h"
#include "storage/records/StorageTovel.h"
#include "support/Friends.h"
#include "util/CommonUtils.h"
#include "util/formats/ColumnText.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;

// Whom he can send something, whom he can ask, and what waits: "ab ab 1".
std::string Meaning(const std::vector<Gift>& gifts) {
    // The friends are a and b, and he himself is "me". A gift that changes nothing leaves "ab ab
    // ", with nothing after the second space.
    FriendGifts::Friends friends;
    for (const char* id : {"a", "b"}) friends[id] = std::make_shared<FacebookFriend>();
    SListGifts list;
    for (const Gift& gift : gifts) *list.add_gifts() = gift;
    const FriendGifts now(list, "me", friends);
    std::string words;
    for (const auto& [id, each] : now.sendingTo) words += id;
    words += ' ';
    for (const auto& [id, each] : now.askingFor) words += id;
    words += ' ';
    for (const auto& [id, each] : now.waiting) words += id;
    return words;
}

// What he sends today takes that friend out of the first part, whether it is still SENT or already
// CLAIMED; what he asks today takes him out of the second. Gifts of his from earlier days block
// nobody. Those to him wait until they are CLAIMED or HELPED, and a SENT one of an earlier day
// still waits. Gifts to himself, to a stranger or between two friends count for nothing.
TEST(FriendGiftsTest, SayWhatFriendsCanDoToday) {
    const struct {
        const char *sender, *receiver;
        GiftStatus status;
        bool isToday;
        const char* meaning;
    } cases[] = {
        {"me", "a", SENT, true, "b ab "},      {"me", "a", CLAIMED, true, "b ab "},
        {"me", "a", ASKED, true, "ab b "},     {"me", "a", HELPED, true, "ab b "},
        {"me", "a", CLAIMED, false, "ab ab "}, {"me", "a", HELPED, false, "ab ab "},
        {"a", "me", SENT, false, "ab ab 1"},   {"a", "me", ASKED, true, "ab ab 1"},
        {"a", "me", CLAIMED, true, "ab ab "},  {"a", "me", HELPED, true, "ab ab "},
        {"me", "me", SENT, true, "ab ab "},    {"me", "nobody", SENT, true, "ab ab "},
        {"a", "b", SENT, true, "ab ab "},
    };
    for (const auto& test : cases) {
        Gift gift;
        gift.set_gift_id("1");
        gift.set_sender_facebook_id(test.sender);
        gift.set_receiver_facebook_id(test.receiver);
        gift.set_gift_status(test.status);
        gift.set_is_today(test.isToday);
        EXPECT_EQ(Meaning({gift}), test.meaning)
            << test.sender << ' ' << test.receiver << ' ' << GiftStatus_Name(test.status) << test.isToday;
    }
}

class FBModelTest : public FriendsTest {
protected:
    FBModelTest() {
        Restart();
        LogInAs("mia");
    }

    // Asks the server anew and waits for the event that follows. The flag is cleared and the
    // listener added before the request, so that neither an old event nor a quick answer can
    // mislead the test.
    void LookAround() {
        isRefreshed_ = false;
        EventDispatcher::Instance().AddEventListener(
            "REFRESH_FACEBOOK_FRIENDS", [this](const BaseEvent&) { isRefreshed_ = true; }, true);
        Friends().RequestGifts();
        EXPECT_TRUE(Comes([&] { return isRefreshed_; }));
    }
    static FBModel::Ids Waiting() {
        FBModel::Ids ids;
        for (const auto& gift : Friends().FBGifts(false)) ids.push_back(gift.Gift.gift_id());
        return ids;
    }
    // Whether he gets anything of it.
    static bool Take(const FBModel::Ids& gifts) {
        // Empty means no answer yet, which differs from an answer of false. When ClaimGifts itself
        // returns false, nobody waits for the callback.
        std::optional<bool> has;
        if (!Friends().ClaimGifts(gifts, [&](bool isDone) { has = isDone; })) return false;
        EXPECT_TRUE(Comes([&] { return has.has_value(); }));
        return has.value_or(false);
    }
    // Counts the claims that are noted in storage because their outcome is still open.
    static int Noted() { return Manager().GetStorage<StorageMain>()->MailData.ClaimingGifts.Count(); }

private:
    bool isRefreshed_ = false;
};

// Energy and the day's limit work differently. With energy 4 of 5 and three gifts he takes one,
// and two stay. With four taken today and two gifts he takes none, as 4 + 2 is more than five; a
// single one still goes through. After a whole day the count starts again, so both gifts of the
// last row come in.
TEST_F(FBModelTest, HeTakesWhatHeHasRoomFor) {
    Routines routines;
    constexpr std::int64_t day = 24 * 60 * 60 * 1000;
    const auto wallet = Manager().GetStorage<StorageTovel>();
    const struct {
        int energy, gifts, takenBefore;
        std::int64_t ago;
        int energyLater, giftsLater;
    } cases[] = {
        {2, 2, 0, 0, 4, 0}, {4, 3, 0, 0, 5, 2}, {5, 1, 0, 0, 5, 1},   {1, 2, 4, 0, 1, 2},
        {1, 1, 4, 0, 2, 0}, {1, 1, 5, 0, 1, 1}, {1, 2, 5, day, 3, 0},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(fmt::format("energy {}, {} gifts, {} taken", test.energy, test.gifts, test.takenBefore));
        server.Memory().Run("DELETE FROM gifts");
        Send("leo", "mia", test.gifts);
        EnergyModel::Instance().SetEnergy(test.energy);
        wallet->LastAcceptEnergyCount = test.takenBefore;
        wallet->LastAcceptEnergyTime = CommonUtils::GetTimeStamp() - test.ago;
        // Waiting reads the list fetched last, so the gifts just sent have to be fetched first.
        LookAround();
        Take(Waiting());
        // There is no window here to tell him why.
        EXPECT_THAT(ReadParts(Errors(), '\n'),
                    testing::Each(testing::AnyOf(testing::HasSubstr("Common/Notice"),
                                                 testing::HasSubstr("&key.UI_gift_"))));
        EXPECT_EQ(Energy(), test.energyLater);
        // Fetched once more, so that the count below shows what the server still holds.
        LookAround();
        EXPECT_EQ(int(Waiting().size()), test.giftsLater);
        EXPECT_EQ(Noted(), 0);
    }
}

// After a refusal or a 500 the gift stays where it is: no energy, and one still waits. When the
// answer is lost, the server has already handed the gift over, so it is gone from the list and the
// next visit brings the energy. As a gift is worth one energy, energyLater also serves as the
// number of late presents.
TEST_F(FBModelTest, EachAnswerOfTheServer) {
    const struct {
        const char* name;
        GameServer::Fault fault;
        int energyLater;  // After the next visit home.
        std::size_t waits;
    } cases[] = {
        {"refused", {.code = PARAMETER_ERROR}, 0, 1},
        {"broken", {.status = 500}, 0, 1},
        {"lost", {.isLost = true}, 1, 0},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        server.Memory().Run("DELETE FROM gifts");
        Send("leo", "mia");
        EnergyModel::Instance().SetEnergy(0);
        LookAround();
        // The fault hits the claim alone; the visits after it are answered properly.
        server.Misbehave(test.fault, 1, "CClaimGifts");
        EXPECT_FALSE(Take(Waiting()));
        EXPECT_EQ(Energy(), 0);
        LookAround();
        EXPECT_EQ(Energy(), test.energyLater);
        EXPECT_EQ(Waiting().size(), test.waits);
        EXPECT_EQ(Friends().TakeLatePresents().size(), std::size_t(test.energyLater));
        EXPECT_EQ(Noted(), 0);
        // Another visit must not bring the same present again: 1 stays 1.
        LookAround();
        EXPECT_EQ(Energy(), test.energyLater);
    }
}

// The home and the window may both ask what has become of it.
TEST_F(FBModelTest, ALostAnswerIsMadeGoodOnce) {
    Send("leo", "mia");
    EnergyModel::Instance().SetEnergy(0);
    LookAround();
    server.Misbehave({.isLost = true}, 1, "CClaimGifts");
    Take(Waiting());
    // This request isn't waited for, so the next one starts while it may still be open. Both could
    // find the same noted claim, yet energy rises by one, and one of the five claims a day is used
    // up.
    Friends().RequestGifts();
    LookAround();
    LookAround();
    EXPECT_EQ(Energy(), 1);
    EXPECT_EQ(Friends().TakeLatePresents().size(), 1u);
    EXPECT_EQ(Friends().ClaimsLeft(), 4);
}

// What he has taken already waits for him when he can't use it.
TEST_F(FBModelTest, ALostAnswerWaitsForRoom) {
    Send("leo", "mia");
    EnergyModel::Instance().SetEnergy(4);
    LookAround();
    server.Misbehave({.isLost = true}, 1, "CClaimGifts");
    Take(Waiting());
    // He is full now, so the present can't be added. It stays noted, although the server no longer
    // lists it, and comes in with the next visit that finds room: 3 becomes 4.
    EnergyModel::Instance().SetEnergy(5);
    LookAround();
    EXPECT_EQ(Noted(), 1);
    EXPECT_TRUE(Waiting().empty());
    EnergyModel::Instance().SetEnergy(3);
    LookAround();
    EXPECT_EQ(Energy(), 4);
    EXPECT_EQ(Noted(), 0);
}

TEST_F(FBModelTest, HisGiftsGoWithHim) {
    Send("leo", "mia");
    EnergyModel::Instance().SetEnergy(0);
    LookAround();
    bool isTold = false;
    // The claim is still on its way when the player changes. isTold becomes true only if the
    // callback hears false, and that has to happen within PlayerChanging, as nothing waits in
    // between.
    Friends().ClaimGifts(Waiting(), [&](bool isDone) { isTold = !isDone; });
    AccountManager::Instance().PlayerChanging();
    EXPECT_TRUE(isTold);
    EXPECT_EQ(Noted(), 0);
    EXPECT_TRUE(Waiting().empty());
    // Gives the server's answer time to arrive. It must not add energy any more.
    Settles();
    EXPECT_EQ(Energy(), 0);
}

}  // namespace
