/*
 * Drives the login plugin and FacebookManager against a network that exists only in memory.
 * Network writes down requests as text and keeps the callback of the latest login or graph call
 * until a test calls it. The fixture hands network and plugin to the SDK singleton and collects
 * what the login events tell in heard. A test therefore asks, sets the token the network should
 * have, gives the answer and compares the texts.
 */
#include "plugins/FacebookSDKPlugin.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include "engine/time/Clock.h"
#include "network/account/FacebookManager.h"
#include "plugins/SDK.h"
#include "storage/records/StorageCommon.h"
#include "support/Saves.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Strings = std::vector<std::string>;

// A network that answers when a test says so.
class Network : public SocialNetwork {
public:
    std::optional<Token> token;
    bool isInitialized = true, isExpired = false;
    Strings asked;
    // There is one slot for logins and graph calls together. The next request overwrites it, so a
    // test has to give its answer before it asks for something else, or that answer can't be given
    // any more.
    Answered answered;
    Callback<bool> shown;

    void Initialize(Callback<>, Callback<bool> gameShown) override { shown = gameShown; }
    bool IsInitialized() const override { return isInitialized; }
    std::string AppId() const override { return ""; }
    void ActivateApp() override {}
    void LogIn(const Strings& permissions, Answered result) override {
        asked.push_back(fmt::format("login {}", fmt::join(permissions, " ")));
        answered = result;
    }
    void LogOut() override { token.reset(); }
    bool IsLoggedIn() const override { return token.has_value(); }
    std::optional<Token> CurrentToken() const override { return token; }
    bool IsDataAccessExpired() const override { return isExpired; }
    // It is over at once and leaves isExpired as it was, which is how a player looks who was asked
    // again and still doesn't agree.
    void ReauthorizeDataAccess(Callback<> over) override { over(); }
    // The path is noted without the parameters. Whatever a test wants to see of a request must be
    // in the path itself.
    void Graph(const std::string& path, Answered result, const Parameters&) override {
        asked.push_back(path);
        answered = result;
    }
    void RequestApp(const std::string& message, Answered) override { asked.push_back("invite " + message); }
    bool ShareMessage(const Parameters& message) override {
        asked.push_back("tell " + message.at("title") + " of " + message.at("link"));
        return true;
    }
    void ShareLink(const std::string& link, const std::string& title, const std::string& description,
                   const std::string& picture) override {
        asked.push_back(fmt::format("show {}, {}, {}, {}", link, title, description, picture));
    }
    void LogEvent(const std::string& name, double, const Parameters& facts) override {
        asked.push_back(name + " " + facts.at("ad_type"));
    }
    void LogPurchase(double price, const std::string& currency, const Parameters& facts) override {
        asked.push_back(fmt::format("paid {} {} for {}", price, currency, facts.at("product_id")));
    }
};

SocialNetwork::Token TokenWith(const Strings& permissions) {
    // The end lies ahead of the wall clock, so the token is valid from the start. A test that
    // needs an expired one moves expires back to the present.
    return {.text = "token", .userId = "7", .expires = Clock::WallTime() + 1000, .permissions = permissions};
}

class FacebookSDKPluginTest : public SaveTest {
protected:
    // The SDK's pointer owns the network from here on, and the member network only looks at it.
    // The destructor takes both out of the singleton again, so that the next test doesn't find a
    // plugin that is gone.
    FacebookSDKPluginTest() {
        SDK::Instance().socialNetwork.reset(network);
        SDK::Instance().loginService = &plugin;
        auto& told = SDK::Instance().loginDispatcher;
        // All four events share one handler. The texts in heard tell how often and with what an
        // answer came, but not through which event.
        for (auto* event : {&told.onLoginOver, &told.onReauthAccessTokenOver, &told.onChangePermissionOver,
                            &told.onRefreshUserInfoOver})
            event->Add(Bound(&owner_, [this](const std::string&, const std::optional<UserInfo>& user,
                                             const SDKError& error) {
                // The form is user, error number, message. A success for user 7 reads "7 0 " with
                // a space at its end, because the message after it is empty.
                heard.push_back(
                    fmt::format("{} {} {}", user ? user->userId : "nobody", error.err, error.errmsg));
            }));
    }
    ~FacebookSDKPluginTest() override {
        SDK::Instance().loginService = nullptr;
        SDK::Instance().socialNetwork.reset();
    }

    // It has to stand before plugin, whose initialiser already dereferences it.
    Network* const network = new Network;
    FacebookSDKPlugin plugin{*network};
    Strings heard;

private:
    // The handlers are bound to this object and write to heard. As the last member it is destroyed
    // first, while heard still exists.
    Object owner_;
};

TEST_F(FacebookSDKPluginTest, EachAnswerIsToldOnce) {
    using Ask = void (*)(FacebookSDKPlugin&);
    const Ask login = [](FacebookSDKPlugin& plugin) { plugin.Login({1, 2, 4}); };
    const Ask reauth = [](FacebookSDKPlugin& plugin) { plugin.ReauthToken({3}); };
    const Ask change = [](FacebookSDKPlugin& plugin) { plugin.ChangePermission({2}); };
    const Ask refresh = [](FacebookSDKPlugin& plugin) { plugin.RefreshUserInfo(); };
    // The order of the rows matters, because the token stays once a row has set it. Up to the
    // second refusal of reauth nobody is signed in and the user is "nobody". From the first row
    // with signsIn on, even a cancelled or failed request comes with user 7. The first row shows
    // that a refresh needs a token even if the network answers without an error.
    const struct {
        Ask ask;
        bool signsIn;
        SocialNetwork::Result result;
        const char* answer;
    } cases[] = {
        {refresh, false, {.text = "{}"}, "nobody 10 should login first"},
        {login, false, {.isCancelled = true}, "nobody 3 user canceled"},
        {login, false, {.error = "no"}, "nobody 8 no"},
        {reauth, false, {.isCancelled = true}, "nobody 3 ReAuthCallback user canceled"},
        {reauth, false, {.error = "no"}, "nobody 8 no"},
        {login, true, {}, "7 0 "},
        {reauth, true, {.isCancelled = true}, "7 3 ReAuthCallback user canceled"},
        {change, true, {.error = "no"}, "7 8 no"},
        {change, true, {}, "7 0 "},
        {refresh, true, {.isCancelled = true}, "7 3 canceled"},
        {refresh, true, {.text = R"({"name": "Mia"})"}, "7 0 "},
    };
    EXPECT_EQ(plugin.GetUserLoginStatus(), Constants::kLoginStatusUnknown);
    EXPECT_EQ(plugin.GetAccessToken(), "");
    for (const auto& test : cases) {
        SCOPED_TRACE(test.answer);
        heard.clear();
        test.ask(plugin);
        // Nothing may be told before the network has answered, otherwise the listeners would hear
        // of one request twice.
        EXPECT_THAT(heard, IsEmpty());
        // The token is set between question and answer, as in a real login, where it exists only
        // once the player has agreed. Set earlier, it could let Login() finish without the
        // network.
        if (test.signsIn) network->token = TokenWith({"public_profile", "user_friends"});
        network->answered(test.result);
        EXPECT_THAT(heard, ElementsAre(test.answer));
    }
    EXPECT_EQ(plugin.GetUserLoginStatus(), Constants::kLoginStatusUserLogin);
    EXPECT_EQ(plugin.GetAccessToken(), "token");
    // The name comes from the JSON of the last row, since the token carries only the user's
    // number.
    EXPECT_EQ(plugin.GetUserInfo()->userName, "Mia");
    EXPECT_THAT(plugin.GetUserInfo()->userPermissions, ElementsAre(3, 2, 4));
}

TEST_F(FacebookSDKPluginTest, WhoHasAllowedEverythingIsNotAskedAgain) {
    network->token = TokenWith({"public_profile", "email", "user_friends"});
    // The token covers both permissions, so the plugin answers within the call and
    // network->answered is not needed.
    plugin.Login({2, 4});
    EXPECT_THAT(network->asked, IsEmpty());
    EXPECT_THAT(heard, ElementsAre("7 0 "));
    // The token has no publish_actions, therefore this login reaches the network. It is left
    // without an answer.
    plugin.Login({3});
    // A token that ends at this very moment counts as expired. The next login goes to the network
    // although the token still names public_profile and email.
    network->token->expires = Clock::WallTime();
    plugin.Login({2});
    EXPECT_THAT(network->asked, ElementsAre("login publish_actions", "login public_profile email"));
}

TEST_F(FacebookSDKPluginTest, OnlyTwoKindsOfAdvertisementsCount) {
    // A banner leaves no trace in the network. Of the three calls only the impression of the
    // rewarded video does, because the interstitial comes when the network is no longer
    // initialised.
    plugin.LogAdEvent(AD_Type::Banner, AD_Event_Type::Click);
    plugin.LogAdEvent(AD_Type::RewardVideo, AD_Event_Type::Impression);
    network->isInitialized = false;
    plugin.LogAdEvent(AD_Type::Interstitial, AD_Event_Type::Click);
    EXPECT_THAT(network->asked, ElementsAre("AdImpression Rewarded"));
}

// Where there is no network, nobody waits for one.
TEST_F(FacebookSDKPluginTest, ThePlayerInvitesAndShowsThroughTheNetwork) {
    auto& friends = FacebookManager::Instance();
    const auto share = [&] {
        // The entries of a braced list are evaluated from left to right, so the requests reach the
        // network in the order in which the test expects them.
        return std::vector{friends.AppRequest("Come play"),
                           friends.FeedShare("link", "My room", "See", "a.png"),
                           friends.MessangerShare("link", "a.png", "page", "Home", "", "Play")};
    };
    EXPECT_THAT(share(), ElementsAre(true, true, true));
    // Only the request to leo is seen below. Its answer is never given here, and nora doesn't show
    // up among the requests. The empty list after it asks for nothing.
    friends.SendRequest({"leo", "nora"});
    friends.SendRequest({});
    plugin.LogPurchaseEvent(4.99, "EUR", "coins");
    EXPECT_THAT(network->asked,
                ElementsAre("invite Come play", "show link, My room, See, a.png", "tell Home of link",
                            "leo/apprequests", "paid 4.99 EUR for coins"));
    // Moving the pointer out leaves the SDK with none, while gone keeps the network alive to the
    // end of the test, as plugin still refers to it.
    std::unique_ptr<SocialNetwork> gone = std::move(SDK::Instance().socialNetwork);
    EXPECT_THAT(share(), ElementsAre(false, false, false));
}

TEST_F(FacebookSDKPluginTest, WhoeverAsksForFriendsHasAnAnswer) {
    Restart();
    const auto hear = [&](const std::vector<FacebookFriendInfoModel>& friends) {
        // The number comes first, so that an empty list is heard as "0" and can be told from no
        // answer at all.
        heard.push_back(std::to_string(friends.size()));
        for (const auto& one : friends) heard.push_back(one.Name + " " + one.AvatarUrl);
    };
    const auto ask = [&] {
        heard.clear();
        FacebookManager::Instance().GetFBFriendInGame(hear);
    };
    ask();
    EXPECT_THAT(heard, ElementsAre("0")) << "nobody has signed in";
    // The save knows the player, but the network has no token. The answer has to come within the
    // call, for nobody would call network->answered.
    Common().FacebookId = "7";
    ask();
    EXPECT_THAT(heard, ElementsAre("0")) << "the token is gone";

    network->token = TokenWith({});
    // The second friend has neither name nor picture and is kept with both empty, which leaves the
    // single space between them. Text that can't be read and an error both end in an empty list,
    // so whoever waits is answered.
    const std::pair<SocialNetwork::Result, Strings> cases[] = {
        {{.text =
              R"({"data": [{"id": "1", "name": "Leo", "picture": {"data": {"url": "leo.png"}}}, {"id": "2"}]})"},
         {"2", "Leo leo.png", " "}},
        {{.text = "nonsense"}, {"0"}},
        {{.error = "no", .text = R"({"error": {"type": "OAuthException", "code": 190}})"}, {"0"}},
    };
    for (const auto& [result, answer] : cases) {
        ask();
        EXPECT_THAT(heard, IsEmpty());
        network->answered(result);
        EXPECT_EQ(heard, answer);
    }
    heard.clear();
    FacebookManager::Instance().GetFBFriendInvitable(hear);
    EXPECT_THAT(network->asked.back(), testing::StartsWith("/me/invitable_friends?"));
    // The first row serves again, since the friends who can be invited are read from the same form
    // of JSON.
    network->answered(cases[0].first);
    EXPECT_EQ(heard, cases[0].second);
    network->isExpired = true;
    ask();
    EXPECT_THAT(heard, ElementsAre("0")) << "he doesn't allow it any more";
}

}  // namespace
