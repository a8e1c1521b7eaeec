/*
 * Lets several players take turns at one server to follow gifts, wishes and invitations between
 * them. List writes each gift as sender, receiver and status and remembers its id under that text;
 * Finish looks ids up by the same text, and Offer names the friends to give to or to ask. A gift
 * must therefore have been listed before Finish can name it, with the status it had then.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/system/Http.h"
#include "protocol/error_code.pb.h"
#include "protocol/gift.pb.h"
#include "protocol/mail.pb.h"
#include "support/Asking.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::ElementsAre;
using testing::IsSupersetOf;

class GiftsTest : public AskingTest {
protected:
    // What the player finds: "leo mia SENT".
    std::vector<std::string> List() {
        SListGifts answer;
        EXPECT_EQ(Ask(CListGifts(), answer), SUCCESS);
        std::vector<std::string> gifts;
        for (const Gift& gift : answer.gifts()) {
            gifts.push_back(fmt::format("{} {} {}", gift.sender_facebook_id(), gift.receiver_facebook_id(),
                                        GiftStatus_Name(gift.gift_status())));
            // Ids outlast a change of player or status: "mia leo SENT" still finds the gift after
            // it has become CLAIMED. Two gifts with the same text share one entry, and the later
            // one stays.
            ids_[gifts.back()] = gift.gift_id();
        }
        return gifts;
    }
    // How many of the gifts, which have been listed, the server then calls done.
    template <class Request, class Answer>
    int Finish(const std::vector<std::string>& gifts) {
        Request request;
        for (const std::string& gift : gifts) request.add_gift_ids(ids_[gift]);
        Answer answer;
        EXPECT_EQ(Ask(request, answer), SUCCESS);
        return answer.gift_ids_size();
    }
    template <class Request, class Answer>
    void Offer(const std::vector<std::string>& friends) {
        Request request;
        for (const std::string& each : friends) request.add_target_facebook_ids(each);
        EXPECT_EQ(Ask<Answer>(request), SUCCESS);
    }

private:
    std::map<std::string, std::string> ids_;
};

TEST_F(GiftsTest, FriendsGiveEachOtherWhatIsTakenOnce) {
    Enter(Device("a"));
    EXPECT_THAT(List(), testing::IsEmpty());
    // Gifts go between Facebook names, so a player who has only a device can list them but not
    // send any.
    EXPECT_EQ(Ask<SSendGifts>(CSendGifts()), HOME_NO_BIND_FB_ERROR);
    // With players of their own, these names aren't played by the server, as unused ones are in
    // the next test.
    for (const char* taken : {"leo", "nora", "finn"}) Enter(Friend(std::string("local:") + taken));
    const SLogin mia = Enter(Friend("local:mia"));
    // Four names leave a single gift. The repeated leo, Mia herself and the stranger are dropped
    // without an error, and so is the second offer to leo.
    Offer<CSendGifts, SSendGifts>({"leo", "leo", "mia", "a stranger"});
    Offer<CSendGifts, SSendGifts>({"leo"});
    Offer<CAskGifts, SAskGifts>({"nora"});
    EXPECT_THAT(List(), ElementsAre("mia leo SENT", "mia nora ASKED"));
    EXPECT_EQ((Finish<CClaimGifts, SClaimGifts>({"mia leo SENT"})), 0) << "it is for Leo";

    Enter(Friend("local:leo"));
    EXPECT_THAT(List(), ElementsAre("mia leo SENT"));
    // The same id twice in one request counts once.
    EXPECT_EQ((Finish<CClaimGifts, SClaimGifts>({"mia leo SENT", "mia leo SENT"})), 1);
    EXPECT_EQ((Finish<CClaimGifts, SClaimGifts>({"mia leo SENT"})), 0);
    EXPECT_THAT(List(), ElementsAre("mia leo CLAIMED"));

    Enter(Friend("local:nora"));
    EXPECT_THAT(List(), ElementsAre("mia nora ASKED"));
    // A wish can't be claimed, only replied to. The reply turns it into HELPED and makes a new
    // gift from Nora to Mia, which Mia's last list shows.
    EXPECT_EQ((Finish<CClaimGifts, SClaimGifts>({"mia nora ASKED"})), 0);
    EXPECT_EQ((Finish<CReplyGifts, SReplyGifts>({"mia nora ASKED"})), 1);
    EXPECT_EQ((Finish<CReplyGifts, SReplyGifts>({"mia nora ASKED"})), 0);
    Be(mia);
    EXPECT_THAT(List(), ElementsAre("mia leo CLAIMED", "mia nora HELPED", "nora mia SENT"));
}

TEST_F(GiftsTest, FacesThatNobodyHasPlayAlong) {
    Enter(Friend("local:leo"));
    Enter(Friend("local:mia"));
    const auto first = List();
    EXPECT_EQ(first.size(), 2u);
    // Compares only the end of the text, because the test doesn't settle which face gives and
    // which one asks.
    EXPECT_EQ(std::ranges::count_if(first, [](const auto& gift) { return gift.ends_with(" mia SENT"); }), 1);
    EXPECT_EQ(std::ranges::count_if(first, [](const auto& gift) { return gift.ends_with(" mia ASKED"); }), 1);
    EXPECT_EQ(List(), first) << "once a day";
    // Leo has a player, so his wish stays ASKED. Nora has none here, so hers is HELPED at once and
    // her gift is already there.
    Offer<CAskGifts, SAskGifts>({"leo", "nora"});
    EXPECT_THAT(List(), IsSupersetOf({"mia leo ASKED", "mia nora HELPED", "nora mia SENT"}));
}

TEST_F(GiftsTest, AnInvitationBringsTheInvitingPlayerLetters) {
    const auto inviting = Enter(Device("a")).player_id();
    const auto visit = [&](const std::string& code, bool plays) {
        std::string page;
        // Without a post the page is only looked at; an empty post stands for the button being
        // pressed.
        Http::Send({.url = server.Address() + "/landing_page/invite?locale=de&invite_code=" + code,
                    .post = plays ? std::optional<std::string>("") : std::nullopt},
                   [&](const Http::Answer& answer) { page = answer.body; });
        EXPECT_TRUE(Comes([&] { return !page.empty(); }));
        return page;
    };
    const auto letters = [&] {
        SListMail answer;
        EXPECT_EQ(Ask(CListMail(), answer), SUCCESS);
        return answer.mails_size();
    };
    // A new player may already have letters, so only the difference counts.
    const int before = letters();
    EXPECT_THAT(visit(std::to_string(inviting), false), testing::HasSubstr("<button>"));
    // None of these codes belongs to a player; the last one decodes to "1 OR 1", which must not be
    // read as the number 1 either.
    for (const char* nobody : {"99", "", "x", "1%20OR%201"})
        EXPECT_THAT(visit(nobody, true), testing::Not(testing::HasSubstr("Your friend hears")));
    EXPECT_EQ(letters(), before);
    // Seven clicks bring only five letters. Device b, which invited nobody, then has as many as
    // this player began with.
    for (int clicks = 0; clicks < 7; ++clicks) visit(std::to_string(inviting), true);
    EXPECT_EQ(letters(), before + 5);
    Enter(Device("b"));
    EXPECT_EQ(letters(), before);
}

}  // namespace
