/*
 * Talks to a server about logins, Facebook sign-in, account deletion and stored progress, and
 * compares the codes and players it answers with. Each test is one conversation whose order
 * matters: a later Enter or Be changes who is asking, so the same request can succeed at one step
 * and be refused at the next.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"
#include "protocol/profile.pb.h"
#include "support/Asking.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;

using AccountsTest = AskingTest;

TEST_F(AccountsTest, TheLastLoginWins) {
    const SLogin first = Enter(Device("a"));
    EXPECT_EQ(Ask<SHeartBeat>(CHeartBeat()), SUCCESS);
    const SLogin second = Enter(Device("a"));
    EXPECT_EQ(second.player_id(), first.player_id());
    EXPECT_NE(Enter(Device("b")).player_id(), first.player_id());

    // Goes back to a login that the same device has since replaced. Its token and its refresh
    // token are both spent, while the second login can still be renewed and leads to the same
    // player.
    Be(first);
    EXPECT_EQ(Ask<SHeartBeat>(CHeartBeat()), TOKEN_EXPIRE_ERROR);
    EXPECT_EQ(Ask<SLogin>(Again(first)), REFRESH_TOKEN_EXPIRE_ERROR);
    EXPECT_EQ(Enter(Again(second)).player_id(), first.player_id());
    // A known device with another secret is refused just like a login that names no device at all.
    EXPECT_EQ(Ask<SLogin>(Device("a", "another secret")), CHECKSUM_ERROR);
    EXPECT_EQ(Ask<SLogin>(CLogin()), CHECKSUM_ERROR);
}

TEST_F(AccountsTest, WhoSignsInFindsHisPlayerOnEachDevice) {
    EXPECT_EQ(Ask<SLogin>(Friend("somebody")), FACEBOOK_AUTH_EXPIRE_ERROR);
    const SLogin first = Enter(Device("a"));
    CBindFacebook bind;
    bind.set_facebook_token("local:Mia");
    EXPECT_EQ(Ask<SBindFacebook>(bind), SUCCESS);
    // Binding again what this player already holds is a success; the same name asked for by the
    // player of device b is an error.
    EXPECT_EQ(Ask<SBindFacebook>(bind), SUCCESS);

    Enter(Device("b"));
    EXPECT_EQ(Ask<SBindFacebook>(bind), FACEBOOK_ALREADY_BINDED_ERROR);
    const SLogin again = Enter(Friend("local:Mia"));
    EXPECT_EQ(again.player_id(), first.player_id());
    EXPECT_EQ(again.facebook_id(), "Mia");

    EXPECT_EQ(Ask<SDeleteAccount>(CDeleteAccount()), SUCCESS);
    EXPECT_EQ(Ask<SHeartBeat>(CHeartBeat()), TOKEN_EXPIRE_ERROR);
    // The binding went with the account, so the same name now begins a new player.
    EXPECT_NE(Enter(Friend("local:Mia")).player_id(), first.player_id());
}

TEST_F(AccountsTest, ProgressIsOnlyReplacedByWhatHasGrownOutOfIt) {
    Enter(Device("a"));
    const auto get = [&](std::uint64_t old) {
        CGetProfile request;
        request.set_old_version(old);
        SGetProfile answer;
        const int code = Ask(request, answer);
        // Reads as code, version and json: "50 3a" is code 50 with version 3 and json "a", while
        // "0 0" is success with an empty profile.
        return fmt::format("{} {}{}", code, answer.profile().version(), answer.profile().json());
    };
    const auto update = [&](std::uint64_t old, std::uint64_t version) {
        CUpdateProfile request;
        request.set_old_version(old);
        request.mutable_profile()->set_version(version);
        request.mutable_profile()->set_json("b");
        SUpdateProfile answer;
        const int code = Ask(request, answer);
        return fmt::format("{} {}{}", code, answer.profile().version(), answer.profile().json());
    };
    EXPECT_EQ(get(0), "49 0");
    EXPECT_EQ(update(0, 5), "49 0");
    CCreateProfile create;
    create.mutable_profile()->set_version(3);
    create.mutable_profile()->set_json("a");
    EXPECT_EQ(Ask<SCreateProfile>(create), SUCCESS);
    EXPECT_EQ(Ask<SCreateProfile>(create), PROFILE_EXISTS_ERROR);
    EXPECT_EQ(get(3), "0 0");
    EXPECT_EQ(get(0), "50 3a");
    // An update must name the stored version as its old one: 2 against the stored 3 only gets the
    // stored profile back, 3 is accepted and version 5 takes its place.
    EXPECT_EQ(update(2, 5), "50 3a");
    EXPECT_EQ(update(3, 5), "0 5");
    EXPECT_EQ(get(3), "50 5b");
}

}  // namespace
