/*
 * Exchanges messages with the support through a test server. Send and Talk turn the callbacks of
 * the model into plain results by waiting for them. The draft is the player's unsent text: it goes
 * when a message has arrived, stays when sending failed, and is dropped when the player changes.
 */
#include "social/support/ContactUsModel.h"

#include <gtest/gtest.h>

#include "engine/time/Clock.h"
#include "network/account/AccountManager.h"
#include "support/Global.h"
#include "support/Server.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/RedPointCenter.h"

namespace {

// A player who can write to the support.
class ContactUsModelTest : public ServerTest {
protected:
    ContactUsModelTest() {
        Restart();
        RedPointCenter::Instance().Init();
        std::optional<bool> isIn;
        AccountManager::Instance().Login([&](bool success) { isIn = success; });
        EXPECT_TRUE(Comes([&] { return isIn.has_value(); }));
    }

    static ContactUsModel& Model() { return ContactUsModel::Instance(); }
    // Whether it has arrived, as far as he knows.
    static bool Send(const std::string& text) {
        // Moves the clock on before each message, so that no two are sent at the same wall time.
        Clock::SetWallTime(Clock::WallTime() + 1000);
        Model().Draft = text;
        std::optional<bool> isSent;
        Model().SenMyMessage(
            text, [&](const auto&) { isSent = true; }, [&] { isSent = false; });
        EXPECT_TRUE(Comes([&] { return isSent.has_value(); }));
        return isSent.value_or(false);
    }
    // "mine", and an answer as "<".
    static std::string Talk() {
        // His own words end with a space and an answer is a bare "<", so one message and its
        // answer read "hello <". An empty talk differs from a failed request, which gives "nobody
        // answers".
        std::optional<std::string> talk;
        const auto answered = [&](const ContactUsModel::Messages& answer) {
            talk = "";
            for (const auto& message : answer.messages())
                *talk +=
                    message.message_type() == ContactUsModel::Message::REPLY ? "<" : message.message() + " ";
        };
        Model().GetMessageList(answered, [&] { talk = "nobody answers"; });
        EXPECT_TRUE(Comes([&] { return talk.has_value(); }));
        return talk.value_or("");
    }
    // Makes the messages older in the server's database instead of waiting; after that the server
    // has an answer to give.
    void LetHalfAMinutePass() { server.Memory().Run("UPDATE complaints SET arrived = arrived - 30000"); }

private:
    Global<InGameLevelSubSystem> levels_;
};

TEST_F(ContactUsModelTest, AnAnswerComesAndIsToldOnce) {
    EXPECT_TRUE(Send("hello"));
    EXPECT_EQ(Model().Draft, "");
    EXPECT_EQ(Talk(), "hello ");
    LetHalfAMinutePass();
    const auto isTold = [] {
        // Set to 0 first, so that a 1 can only come from this check.
        RedPointCenter::Instance().Set("menu.set.contact_us", 0);
        Model().CheckAnswer();
        return Comes([] { return RedPointCenter::Instance().Get("menu.set.contact_us") == 1; }, 1);
    };
    // The server has answered since his last look; the test turned back its clock, so that look has to go,
    // too.
    server.Memory().Run("DELETE FROM complaints_read");
    EXPECT_TRUE(isTold());
    EXPECT_EQ(Talk(), "hello <");
    // Talk has fetched the answer in between, which counts as reading it, so the red point stays
    // away.
    EXPECT_FALSE(isTold());
}

TEST_F(ContactUsModelTest, AMessageWhoseAnswerWasLostIsKeptOnce) {
    // The server keeps the message, but its answer gets lost. The same text sent again must be
    // known as a repetition, so the talk has one "hello"; after a success the same words are a new
    // message.
    server.Misbehave({.isLost = true}, 1, "CSendUserComplainMessage");
    EXPECT_FALSE(Send("hello"));
    EXPECT_EQ(Model().Draft, "hello");
    EXPECT_TRUE(Send("hello"));
    EXPECT_EQ(Talk(), "hello ");
    EXPECT_TRUE(Send("hello")) << "he means it again";
    EXPECT_EQ(Talk(), "hello hello ");

    server.Misbehave({.status = 500}, 1, "CSendUserComplainMessage");
    // The failure leaves the draft in place, which gives the change of player something to clear.
    EXPECT_FALSE(Send("for one player"));
    AccountManager::Instance().PlayerChanging();
    EXPECT_EQ(Model().Draft, "");
}

}  // namespace
