/*
 * Plays sign-ins against a test server and checks which account the player ends up with when
 * Facebook or Apple is bound, repeated, cancelled or dropped. The fixture puts its own sign-in
 * service into the SDK singleton. A test then calls AccountManager, answers for the player with
 * network.SignIn, and waits until the callbacks made by Hear have filled `results`. These answers
 * pile up over a whole test, so the numbers given to Await are totals and not increments. The
 * managers and the common records are singletons as well, which is why a change of player needs
 * explicit clearing.
 */
#include <gmock/gmock.h>

#include "network/account/AccountManager.h"
#include "network/account/AppleLoginManager.h"
#include "network/account/FacebookManager.h"
#include "plugins/SDK.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "storage/records/StorageCommon.h"
#include "support/Server.h"
#include "support/SignIn.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::ElementsAre;
using testing::IsEmpty;

// A device whose player can sign in. What proves that it is him stands in no line of the log.
class BindingTest : public ServerTest {
protected:
    // The SDK gets a plain pointer to a member of this fixture, so it must not be used after the
    // fixture is gone. The destructor takes it back.
    BindingTest() {
        SDK::Instance().loginService = &network;
        Restart();
    }
    // The proofs in these tests begin with "local:", so one search over the log lines finds a
    // leaked one. As this stands in the destructor, it covers each test of the fixture without a
    // word in the tests themselves.
    ~BindingTest() override {
        SDK::Instance().loginService = nullptr;
        EXPECT_THAT(Lines(), testing::Each(testing::Not(testing::HasSubstr("local:"))));
    }

    static AccountManager& Account() { return AccountManager::Instance(); }
    // Answers are appended and not just stored, so a callback that is called twice, or not at all,
    // shows in the count.
    Callback<bool> Hear() {
        return [this](bool isDone) { results.push_back(isDone); };
    }
    void Enter() {
        Account().Login({});
        EXPECT_TRUE(Comes([] { return Account().HasLogin(); }));
    }
    // Waits for so many results. Whoever comes to progress from elsewhere takes that.
    bool Await(std::size_t count) {
        // The progress question comes first, and the count is looked at only once that is settled.
        // The comparison is exact: if two answers have come, Await(1) fails instead of passing.
        return Comes([&] { return Manager().ResolveProfileConfictWithServer() && results.size() == count; });
    }
    // Somebody else has an account that this name leads to, on a device of his own.
    std::uint64_t MakeOther(const std::string& name) {
        // The device id has to change before Enter, because the login in there is made under
        // whatever id is set then.
        Common().DeviceId = "another device";
        Enter();
        Account().BindFacebook({});
        network.SignIn(name);
        EXPECT_TRUE(Comes([] { return Account().HasBindFacebook(); }));
        // The id is taken before the lines below wipe this device's side. After them the other
        // account exists on the server only.
        const std::uint64_t player = Common().PlayerId;
        // Without this the service would still know the player, and the next BindFacebook would
        // not have to ask him.
        network.user.reset();
        Account().Clear();
        Manager().ClearAll();
        return player;
    }

    SignInService network;
    std::vector<bool> results;
};

TEST_F(BindingTest, AGuestKeepsHisAccountWhenHeSignsIn) {
    Enter();
    const std::uint64_t guest = Common().PlayerId;
    Account().BindFacebook(Hear());
    EXPECT_EQ(network.logins, 1);
    network.SignIn("Mia");
    EXPECT_TRUE(Await(1));
    EXPECT_EQ(Common().PlayerId, guest);
    EXPECT_EQ(Account().GetFacebookId(), "Mia");
    // Nothing is awaited here: the second binding answers within the call, since the player is
    // still signed in.
    Account().BindFacebook(Hear());
    EXPECT_EQ(results.size(), 2u) << "he has signed in already";
    EXPECT_TRUE(results.back());

    // After the clearing a plain Login finds the same guest again, and the count of logins stays
    // 1, so the player was not asked a second time.
    Account().Clear();
    Account().Login({});
    EXPECT_TRUE(Comes([] { return Account().HasLogin(); }));
    EXPECT_EQ(Common().PlayerId, guest);
    EXPECT_EQ(network.logins, 1);

    Account().LogoutWithFacebook(Hear());
    // Three in total: the binding, its repetition and this logout.
    EXPECT_TRUE(Await(3));
    EXPECT_TRUE(results.back());
    EXPECT_FALSE(Account().HasBindFacebook());
}

// Two questions for his progress cross each other then, and only one of them can make it.
TEST_F(BindingTest, WhoSignsInDuringHisFirstLoginHearsThatItWorked) {
    // Plays the lost race: a CCreateProfile is answered with PROFILE_EXISTS_ERROR, as if the other
    // question had made the profile first. The caller must still hear true, and hear it once.
    server.Misbehave({.code = PROFILE_EXISTS_ERROR}, 1, "CCreateProfile");
    Account().Login(Hear());
    EXPECT_TRUE(Await(1));
    EXPECT_THAT(results, ElementsAre(true));
}

// A device maker may let the player sign in as well. Here none does.
TEST_F(BindingTest, ADeviceMakerCanSayWhoHeIs) {
    // This service counts but never reports an end, so the test decides when the answer comes.
    // After the second Login there is still one error in the list, and the second arrives only
    // with onLoginOver.
    struct : SignInService {
        void Login(const std::vector<int>&) override { ++logins; }
    } maker;
    auto& manager = AppleLoginManager::Instance();
    std::vector<int> errors;
    const auto hear = [&](const std::string&, const std::optional<UserInfo>&, const SDKError& error) {
        errors.push_back(error.err);
    };
    // Without a service the answer comes at once, as kErrorNotSupported, and the caller is not
    // left waiting.
    manager.Login(hear);
    EXPECT_FALSE(manager.CanShowAppleLogin());
    EXPECT_THAT(errors, ElementsAre(int(Constants::kErrorNotSupported)));

    SDK::Instance().AppleLoginService = &maker;
    EXPECT_TRUE(manager.CanShowAppleLogin());
    manager.Login(hear);
    EXPECT_EQ(errors.size(), 1u);
    SDK::Instance().AppleLoginDispatcher.onLoginOver("Apple", UserInfo(), {});
    EXPECT_EQ(errors.size(), 2u);
    Common().AppleAccountId = "his";
    EXPECT_FALSE(manager.CanShowAppleLogin()) << "he has done so";
    SDK::Instance().AppleLoginService = nullptr;
}

TEST_F(BindingTest, AnAccountOfTheDeviceMakersLeadsBackToTheGuests) {
    // Knows the player, and asks him nothing.
    struct Maker : SignInService {
        // Registers itself for as long as it lives. The destructor clears the pointer, as the SDK
        // outlives this local object.
        Maker() { SDK::Instance().AppleLoginService = this; }
        ~Maker() override { SDK::Instance().AppleLoginService = nullptr; }
        // Answers before it returns, so the test needs no step that stands for the player.
        void Login(const std::vector<int>&) override {
            user = {.appleIdentityToken = "local:Mia", .appleAuthorizationCode = "local:code"};
            SDK::Instance().AppleLoginDispatcher.onLoginOver("Apple", user, {});
        }
        void Logout() override {
            user.reset();
            SDK::Instance().AppleLoginDispatcher.onLogoutOver("Apple", {}, {});
        }
    } maker;
    std::string proofs;
    // The handler keeps both proofs, joined by a space, to show that they reach the server
    // unchanged and in this order.
    server.On<CBindApple, SBindApple>([&](const CBindApple& request, SBindApple& answer, const Visitor&) {
        proofs = request.apple_identity_token() + " " + request.apple_authorization_code();
        answer.set_apple_account_id("Mia");
        return SUCCESS;
    });
    server.On<CUnbindApple, SUnbindApple>(
        [](const CUnbindApple&, SUnbindApple&, const Visitor&) { return SUCCESS; });
    Enter();
    const std::uint64_t guest = Common().PlayerId;
    Account().BindApple(Hear());
    EXPECT_TRUE(Await(1));
    EXPECT_EQ(proofs, "local:Mia local:code");
    EXPECT_TRUE(Account().HasBindApple());

    // The answer to CLogin is built by hand: code 0 and a serialized SLogin with the guest's id
    // and a token for him. That is how the cleared device learns whose account it is. The maker
    // still has its user then, because only Logout resets it.
    SLogin welcome;
    welcome.set_player_id(guest);
    welcome.set_token(server.LogIn(guest));
    server.Misbehave({.code = 0, .message = welcome.SerializeAsString()}, 1, "CLogin");
    Account().Clear();
    Account().Login(Hear());
    EXPECT_TRUE(Await(2));
    EXPECT_EQ(Common().PlayerId, guest);

    Account().LogoutWithApple(Hear());
    EXPECT_TRUE(Await(3));
    EXPECT_THAT(results, ElementsAre(true, true, true));
    EXPECT_FALSE(Account().HasBindApple() || maker.user);
}

TEST_F(BindingTest, WhoHasAnAccountAlreadyChangesToThat) {
    const std::uint64_t other = MakeOther("Mia");
    Enter();
    // Enter has made a fresh guest here. Binding a name that already leads elsewhere gives him up
    // for the other account.
    EXPECT_NE(Common().PlayerId, other);
    Account().BindFacebook(Hear());
    network.SignIn("Mia");
    EXPECT_TRUE(Await(1));
    EXPECT_TRUE(Account().HasLogin());
    EXPECT_EQ(Common().PlayerId, other);
    EXPECT_EQ(Account().GetFacebookId(), "Mia");
}

TEST_F(BindingTest, WhoIsntLoggedInGetsInByHisName) {
    const std::uint64_t other = MakeOther("Mia");
    // MakeOther has bound a name itself, so the requests up to here are taken away first.
    // Otherwise its CBindFacebook would spoil the check at the end.
    server.Requests();
    Account().BindFacebook(Hear());
    network.SignIn("Mia");
    EXPECT_TRUE(Await(1));
    EXPECT_EQ(Common().PlayerId, other);
    EXPECT_THAT(server.Requests(), testing::Not(testing::Contains("CBindFacebook")));
}

TEST_F(BindingTest, EachCallerHearsOneAnswer) {
    Enter();
    int cancellations = 0;
    Account().BindFacebook(Hear());
    // One sign-in can be waiting at a time. The newer call takes the place, and the older caller
    // hears false at once.
    Account().BindFacebook(Hear(), [&] { ++cancellations; });
    EXPECT_THAT(results, ElementsAre(false)) << "his place is taken";
    // An empty name is a cancellation. A caller with a callback for that hears it there and not in
    // `results`, which still has one entry.
    network.SignIn("");
    EXPECT_EQ(cancellations, 1);
    // Nobody is waiting now, so this answer must reach no one. The next caller gives no cancel
    // callback and therefore hears false as the second result.
    network.SignIn("");
    Account().BindFacebook(Hear());
    network.SignIn("");
    EXPECT_THAT(results, ElementsAre(false, false));
    EXPECT_EQ(Account().LastErrorMessage, "user canceled");
    EXPECT_EQ(cancellations, 1);

    // With no service at all, three calls add three refusals at once to the two from before, which
    // makes five.
    SDK::Instance().loginService = nullptr;
    Account().BindFacebook(Hear());
    Account().BindApple(Hear());
    Account().LogoutWithApple(Hear());
    EXPECT_THAT(results, ElementsAre(false, false, false, false, false));
}

}  // namespace
