#pragma once

#include <fmt/format.h>

#include <fstream>
#include <string>

#include "config/tables/MainDataConfigManager.h"
#include "network/account/AccountManager.h"
#include "plugins/SDK.h"
#include "protocol/gift.pb.h"
#include "social/friends/FBModel.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Server.h"
#include "support/SignIn.h"

// Somebody with friends and a server, whose energy doesn't come back by itself. All four members of the
// sign-in service are played, so nobody acts for them.
class FriendsTest : public ServerTest {
protected:
    explicit FriendsTest(int limit = 5) {
        files["Configs/Home/globaldata"] =
            fmt::format(R"({{"global": [{{"MaxUserEnergy": 5, "EnergyRefillTime": 1000000000,
                "FBFriendEnergyDailyClaimLimitation": {}}}], "boosts": [],
                "resource": [{{"id": 101, "image": "a#b"}}, {{"id": 201, "image": "a#b"}}, {{"id": 301, "image": "a#b"}}]}})",
                        limit);
        MainDataConfigManager::Instance().InitConfigs();
        SDK::Instance().loginService = &signIn;
        std::ofstream(folder / "server/config/mails.json") << "{}";
        std::int64_t player = 0;
        for (const char* member : {"mia", "leo", "nora", "finn"}) {
            server.Memory().Run("INSERT INTO players VALUES (?, '')", {++player});
            server.Memory().Run("INSERT INTO identities VALUES ('social', ?, ?)", {member, player});
        }
    }
    ~FriendsTest() override { SDK::Instance().loginService = nullptr; }

    static FBModel& Friends() { return FBModel::Instance(); }
    static int Energy() { return EnergyModel::Instance().EnergyNumber(); }

    // Logs in as this member, for whom the device knows it already.
    void LogInAs(const std::string& member) {
        signIn.user = UserInfo{.userId = member, .userToken = "local:" + member};
        auto& account = AccountManager::Instance();
        const auto isIn = [&] {  // After a game that was killed while it logged in, one has to tap twice.
            if (account.loginStatus != LoginStatus::LOGIN_LOCKING && !account.HasLogin())
                account.HasBindFacebook() ? account.Login({}) : account.BindFacebook({});
            return account.HasLogin() && account.HasBindFacebook();
        };
        EXPECT_TRUE(Comes(isIn, 30));
    }
    void Send(const std::string& from, const std::string& to, int gifts = 1) {
        for (int i = 0; i < gifts; ++i)
            server.Memory().Run("INSERT INTO gifts VALUES (?, ?, ?, 0, 0)",
                                {GameServer::MadeByChance(), from, to});
    }
    // What has been taken, as the server knows it.
    int Claimed(const std::string& by) {
        return int(server.Memory().Run("SELECT 1 FROM gifts WHERE receiver = ? AND status = 1", {by}).size());
    }

    SignInService signIn;

private:
    Global<UserData> purse_;
};
