#include <fstream>
#include <functional>

#include "engine/data/Preferences.h"
#include "engine/time/Clock.h"
#include "home/visit/StateInHome.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "social/mail/MailModel.h"
#include "support/Levels.h"
#include "support/OnlineGame.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// A new player on the title, with a server.
class OnlineLoginTest : public OnlineGameTest {
protected:
    // How long he waits on the title, in frames that are too long for any request to end by itself meanwhile.
    static double SecondsOnTitle() {
        const double begin = Clock::GameTime();
        while (Place() == "Login LoginScene" && Clock::GameTime() < begin + 60) Frame(0.1);
        return Clock::GameTime() - begin;
    }
};

TEST_F(OnlineLoginTest, ASilentServerKeepsNobodyOnTheTitle) {
    server->Misbehave({.delay = LocalServer::forEver}, 10);
    TapPlay();
    EXPECT_NEAR(SecondsOnTitle(), 20, 1);
    EXPECT_EQ(Journey(3).substr(0, 7), "Loading");
}

TEST_F(OnlineLoginTest, WhereNoServerIsNobodyWaits) {
    server.reset();
    TapPlay();
    EXPECT_LT(SecondsOnTitle(), 1);
}

// The home brings letters up by itself. One that the server doesn't give him now must not hold him there.
TEST_F(OnlineLoginTest, ALetterThatCantBeTakenComesUpOnce) {
    std::ofstream(server->Folder() / "config/mails.json") << R"({"hello": {"rewards": {"101": 5}}})";
    server->Misbehave({.code = QuorraKit::Network::API::Protocol::PARAMETER_ERROR}, 10, "CClaimMail");
    Preferences::Open(server->Folder() / "device");  // Nothing is taken before it is noted there.
    Preferences::SetInt("GDPR", 1);
    TapPlay();
    ASSERT_TRUE(Comes([] { return MailModel::Instance().HasUnReadMail(); }));
    const auto window = [] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::Mail); };
    StateInHome::Instance().ExternalCheck();
    ASSERT_TRUE(Comes(window));
    Play(1);
    window()->SimulateButtonClick("Root/MailItem/RightGroup/ButtonClaim");
    EXPECT_TRUE(Comes([&] { return !window(); }));
    Play(3);
    EXPECT_FALSE(window());
    EXPECT_TRUE(MailModel::Instance().HasUnReadMail());
}

}  // namespace
