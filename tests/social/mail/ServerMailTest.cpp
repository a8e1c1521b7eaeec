/*
 * Drives the mail model against a test server. A config file holds the letters, the player logs
 * in, the list is asked for, and a claim is judged by its callback, the purse, the saved notes and
 * the logged errors. Answers come later, so the tests wait with Comes before they look. A claim is
 * noted in the save until its outcome is known, and the next request for the list settles what was
 * left open. LogIn goes before FindLetter, and FindLetter before Take, which needs a letter at the
 * front of the list.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "ads/AdDataConfigManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/objects/Template.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/mail.pb.h"
#include "social/mail/MailData.h"
#include "social/mail/MailModel.h"
#include "social/mail/ServerMail.h"
#include "social/mail/spare/ServerCMD.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/GoodsText.h"
#include "storage/resources/ResData.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Server.h"
#include "ui/UIWindow.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;

// Has nothing to do when it awakes, so the test of the thanks can open a window from a prefab that
// is just "{}".
class ThanksController : public UIWindow {
    void PrivateAwake() override {}
};
REGISTER_WINDOW(ThanksController);

// A player with a letter that brings him 5 diamonds.
class ServerMailTest : public ServerTest {
protected:
    // The resource table has to name 101 and 301 before InitConfigs reads it: a plain reward whose
    // id isn't found there is dropped, as 77 is further down.
    ServerMailTest() {
        files["Configs/Home/globaldata"] =
            R"({"global": [{}], "resource": [{"id": 101, "image": "a#b"}, {"id": 301, "image": "a#c"}],
                "boosts": []})";
        MainDataConfigManager::Instance().InitConfigs();
        Letters(R"({"five": {"title": "Hello", "rewards": {"101": 5}}})");
        Restart();
    }

    static MailModel& Mails() { return MailModel::Instance(); }
    static int Diamonds() { return UserData::Instance().GetRes(ResourceId::Diamond); }
    // Claims whose outcome is still unknown. It is 0 after a clear yes or no, and 1 while an
    // answer is missing or can't be used.
    static int Noted() { return Manager().GetStorage<StorageMain>()->MailData.ClaimingMails.Count(); }
    // Replaces the whole file, so a test that calls it again loses the letter "five". The stream
    // is a temporary and closes at the end of the statement, which puts the text on disk before
    // anything asks for it.
    void Letters(const char* all) const { std::ofstream(folder / "server/config/mails.json") << all; }
    static void LogIn() {
        std::optional<bool> isIn;
        AccountManager::Instance().Login([&](bool success) { isIn = success; });
        EXPECT_TRUE(Comes([&] { return isIn.has_value(); }));
    }
    // Comes home, and finds a letter.
    static void FindLetter() {
        Mails().RequestMailList();
        ASSERT_TRUE(Comes([] { return Mails().HasUnReadMail(); }));
    }
    // Whether he got it.
    static bool Take() {
        // Stays empty until one of the two callbacks has run, which tells a refusal from an answer
        // that never came. The latter fails the test and counts as not taken.
        std::optional<bool> has;
        Mails().ClaimMail(
            Mails().MailList().front(), [&] { has = true; }, [&] { has = false; });
        EXPECT_TRUE(Comes([&] { return has.has_value(); }));
        return has.value_or(false);
    }

private:
    Global<UserData> purse_;
};

TEST_F(ServerMailTest, BringsWhatIsInItOnce) {
    LogIn();
    FindLetter();
    // Keeps its own handle, because the list gives the letter up as soon as it is claimed and the
    // second tap needs it still.
    const MailModel::Letter letter = Mails().MailList().front();
    int taken = 0, refused = 0;
    // Both taps fall before the first answer. One is taken and the other refused, so the purse
    // ends at 5 and not at 10.
    for (int taps = 0; taps < 2; ++taps)
        Mails().ClaimMail(
            letter, [&] { ++taken; }, [&] { ++refused; });
    EXPECT_FALSE(Mails().HasUnReadMail()) << "it waits for its answer";
    EXPECT_EQ(Diamonds(), 0);
    EXPECT_TRUE(Comes([&] { return taken == 1; }));
    EXPECT_EQ(refused, 1);
    EXPECT_EQ(Diamonds(), 5);
    EXPECT_EQ(Noted(), 0);
    // Late presents are those that a later visit brings. This one was paid by its own answer.
    EXPECT_TRUE(Mails().TakeLatePresents().empty());

    SListMail late;
    late.add_mails()->set_mail_id("five");
    // The next CListMail gets this old list, which still has "five" in it, as a successful answer.
    // The model has to remember that the letter is gone.
    server.Misbehave({.code = 0, .message = late.SerializeAsString()}, 1, "CListMail");
    Mails().RequestMailList();
    // Nothing is expected to change, so there is no condition to wait for; all traffic has to be
    // over before the list is looked at.
    Settles();
    EXPECT_TRUE(Mails().MailList().empty()) << "the server had written that list before";
}

TEST_F(ServerMailTest, EachAnswerOfTheServer) {
    LogIn();
    // Only a clear refusal gives the letter back at once. After the others the player can't know
    // what the server did, so the claim stays noted. "lost" has to be the last: there the server
    // has carried out the claim, and no letter would be left for another round.
    const struct {
        const char* name;
        GameServer::Fault fault;
        int diamondsLater;  // After the next visit home.
        bool isBack;        // The letter, at once.
    } cases[] = {
        {"refused", {.code = PARAMETER_ERROR}, 0, true},
        {"broken", {.status = 500}, 0, false},
        {"of no sense", {.code = 0, .message = ""}, 0, false},
        {"lost", {.isLost = true}, 5, false},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        FindLetter();
        // Spoils a single claim. The list that is asked for afterwards gets a proper answer and
        // can settle the matter.
        server.Misbehave(test.fault, 1, "CClaimMail");
        EXPECT_FALSE(Take());
        EXPECT_EQ(Mails().HasUnReadMail(), test.isBack);
        EXPECT_FALSE(Mails().HasUntriedMail()) << "its window would come back for ever";
        // The bool counts as 0 or 1: a refused claim leaves no note, an uncertain one leaves one.
        EXPECT_EQ(Noted(), !test.isBack);
        EXPECT_EQ(Diamonds(), 0);
        Mails().RequestMailList();
        // Looked at before the new list can have come: the request itself makes a refused letter
        // count as untried again.
        EXPECT_EQ(Mails().HasUntriedMail(), test.isBack);
        EXPECT_TRUE(Comes([] { return Noted() == 0; }));
        EXPECT_EQ(Diamonds(), test.diamondsLater);
        EXPECT_EQ(Mails().TakeLatePresents().size(), test.diamondsLater ? 1u : 0u);
        // What has been read is gone from the log, or "lost" would find the complaint of the case
        // before it.
        EXPECT_EQ(Errors(),
                  test.name == std::string("of no sense") ? "Req claim mail five, response ok " : "");
    }
}

TEST_F(ServerMailTest, OnlyKnownGoodsAreTaken) {
    // "mixed" has an unknown resource and a negative amount. Both are dropped with a complaint,
    // but the letter stays and can be taken, so the 2 diamonds come from "small" alone.
    Letters(R"({"mixed": {"rewards": {"77": 1, "101": -1}}, "small": {"rewards": {"101": 2}}})");
    LogIn();
    FindLetter();
    EXPECT_EQ(Errors(), "a letter's reward is too large\nCan't find resource 77");
    ASSERT_EQ(Mails().MailList().size(), 2u);
    EXPECT_FALSE(Mails().MailList().front()->HasReward()) << "it would take something away";
    EXPECT_TRUE(Take());
    EXPECT_TRUE(Take());
    EXPECT_EQ(Diamonds(), 2);
}

// Whoever has all of his energy would get nothing.
TEST_F(ServerMailTest, PlainEnergyBecomesTimeInWhichLevelsCostNone) {
    // The 2 of resource 301 turn up as 600 of infinity_energy as soon as the rewards are read,
    // before anything is claimed.
    Letters(R"({"energy": {"rewards": {"301": 2}}})");
    LogIn();
    FindLetter();
    const std::vector<ResData> rewards = Mails().MailList().front()->GetRewards();
    ASSERT_EQ(rewards.size(), 1u);
    EXPECT_EQ(rewards.front().id, int(ResourceId::infinity_energy));
    EXPECT_EQ(rewards.front().num.Num(), 600);
}

TEST_F(ServerMailTest, AWindowThanksHimOnceForWhatHeHasTaken) {
    // The table is shared by the whole process, so the end of the test empties it again. "six" is
    // never taken and must get no thanks.
    AdDataConfigManager::Instance().table.mailclaimreward = {{"five", "Thanks", ""}, {"six", "Thanks", ""}};
    files["Prefabs/UI/Thanks"] = "{}";
    files["Scenes/Stage"] = R"({"children": [{"name": "UIRoot", "UIRoot": {"mRoot": "UIRoot/Windows"},
        "Canvas": {}, "children": [{"name": "Windows"}]}]})";
    Templates::CreateNodes("Scenes/Stage");
    LogIn();
    // Writes into the server's database that he has taken "five" already, without a claim by the
    // model. The player's id is there only after the login.
    server.Memory().Run("INSERT INTO mails VALUES ('five', ?)", {std::int64_t(Common().PlayerId.Get())});
    Mails().RequestMailList();
    const auto& thanked = Manager().GetStorage<StorageMain>()->MailData.ClaimedMailReward;
    int opened = 0;
    // Adds up the bools, so the wait ends with the first call that opens a window. The next call
    // has to find "five" among those already thanked for.
    EXPECT_TRUE(Comes([&] { return (opened += Mails().ClaimMailClaimReward()) > 0; }));
    EXPECT_FALSE(Mails().ClaimMailClaimReward());
    EXPECT_EQ(thanked.Count(), 1);
    EXPECT_TRUE(thanked.Contains("five"));
    AdDataConfigManager::Instance().table = {};
}

// The letters of one player pay into no other one's purse.
TEST_F(ServerMailTest, LettersGoWithTheirPlayer) {
    LogIn();
    FindLetter();
    const MailModel::Letter letter = Mails().MailList().front();
    AccountManager::Instance().PlayerChanging();
    EXPECT_FALSE(Mails().HasUnReadMail());
    bool isRefused = false;
    // The handle outlives the list it came from. The refusal comes inside the call, as the check
    // right after it shows.
    Mails().ClaimMail(letter, {}, [&] { isRefused = true; });
    EXPECT_TRUE(isRefused);
}

TEST_F(ServerMailTest, CanBeTakenByItsName) {
    LogIn();
    FindLetter();
    EXPECT_FALSE(Mails().HasRewardMail()) << "it comes from no room";
    const auto takes = [](const char* letter) {
        std::optional<bool> has;
        ServerCMD::ClaimEmailAward(letter, [&](bool isHis) { has = isHis; });
        EXPECT_TRUE(Comes([&] { return has.has_value(); }));
        return has.value_or(false);
    };
    // "six" doesn't exist, and "five" can be had once: a name obeys the same rules as a tap on the
    // letter.
    EXPECT_FALSE(takes("six"));
    EXPECT_TRUE(takes("five"));
    EXPECT_FALSE(takes("five"));
    EXPECT_EQ(Diamonds(), 5);
}

TEST_F(ServerMailTest, CanBringTiles) {
    // Built straight from the message, without server or login. The id 100101 isn't in the
    // resource table, yet the tiles are kept, as 2 of them.
    Mail mail;
    Mail::Reward& tiles = *mail.add_rewards();
    tiles.set_reward_id(100101);
    tiles.set_reward_value(2);
    EXPECT_EQ(GoodsText::Write(ServerMail(mail).GetRewards()), "100101,2");
}

// A newer server may write it in another way.
TEST_F(ServerMailTest, APlaceWithoutItsRoomIsLeftOut) {
    Mail mail;
    for (const char* room : {"1", "the hall", ""}) {
        Mail::Reward& place = *mail.add_rewards();
        place.set_reward_type("room_node");
        place.set_reward_id(400101);
        place.set_extra(room);
    }
    const ServerMail letter(mail);
    // Of the three only "1" can be read as a room. The others are left out one by one, each with
    // its complaint, and don't spoil the letter.
    ASSERT_EQ(letter.GetRewards().size(), 1u);
    EXPECT_EQ(letter.GetRewards()[0].room, 1);
    EXPECT_EQ(letter.GetRewards()[0].kind, ResData::Kind::Place);
    EXPECT_EQ(
        Errors(),
        "a letter's reward: \"the hall\" is no whole number\na letter's reward: \"\" is no whole number");
}

}  // namespace
