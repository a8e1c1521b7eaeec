#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>

#include "core/events/EventDispatcher.h"
#include "engine/data/Preferences.h"
#include "engine/objects/ObjectWorld.h"
#include "protocol/error_code.pb.h"
#include "social/mail/MailModel.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "support/Friends.h"
#include "support/Kills.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;

int Number(const char* name, int otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

// Two friends play on devices of their own, with one server. It has letters for both, and energy that they
// send each other. Their games can be killed at any instant, answers get lost, and claims are refused.
class PresentKillTest : public FriendsTest {
protected:
    static constexpr const char* players[] = {"mia", "leo"};
    static constexpr int everybody = 1000000;

    PresentKillTest() : FriendsTest(everybody) {}

    // The game of one of them, as it stands after its last end.
    void Open(const std::string& player) {
        ObjectWorld::Instance().Clear();
        Preferences::Close();
        Preferences::Open(folder / player);
        Start();
    }

    // What he has, and has used, is paid for in coins: so all that he ever got can be counted.
    static void UseEnergy(int amount) {
        const int used = std::min(amount, Energy());
        EnergyModel::Instance().SetEnergy(Energy() - used);
        if (used == 0) return;
        UserData::Instance().Give({RewardOf(ResourceId::Coin, used)},
                                  {BiEventRovanti::ITEM_CHANGE_REASON_DEBUG});
    }
    static int EnergyEver() { return Energy() + UserData::Instance().GetRes(ResourceId::Coin); }
    static int Diamonds() { return UserData::Instance().GetRes(ResourceId::Diamond); }
    static int NotedGifts() { return Manager().GetStorage<StorageMain>()->MailData.ClaimingGifts.Count(); }
    static int NotedLetters() { return Manager().GetStorage<StorageMain>()->MailData.ClaimingMails.Count(); }

    // One visit home: looks what there is, takes all of it, and plays on.
    void Visit() {
        Look();
        TakeAll();
    }
    void Look() {
        bool isAnswered = false;
        EventDispatcher::Instance().AddEventListener(
            "REFRESH_FACEBOOK_FRIENDS", [&](const BaseEvent&) { isAnswered = true; }, true);
        MailModel::Instance().RequestMailList();
        Friends().RequestGifts();
        Comes([&] { return isAnswered; }, 2);
        EventDispatcher::Instance().ClearEvent("REFRESH_FACEBOOK_FRIENDS");
    }
    void TakeAll() {
        for (const auto& letter : MailModel::Instance().MailList()) {
            bool isOver = false;
            MailModel::Instance().ClaimMail(
                letter, [&] { isOver = true; }, [&] { isOver = true; });
            Comes([&] { return isOver; });
        }
        FBModel::Ids gifts;
        for (const auto& gift : Friends().FBGifts(false)) gifts.push_back(gift.Gift.gift_id());
        bool isOver = EnergyModel::Instance().IsEnergyFull();
        if (!isOver && Friends().ClaimGifts(gifts, [&](bool) { isOver = true; }))
            Comes([&] { return isOver; });
        UseEnergy(3);
    }

    void Play(const std::string& player, int visits) {
        Open(player);
        LogInAs(player);
        for (int i = 0; i < visits; ++i) Visit();
    }

    void WriteLetters(int round) const {
        std::string all;
        for (int i = std::max(round - 3, 0); i <= round; ++i)
            all += fmt::format(R"({}"{}": {{"rewards": {{"101": 1}}}})", all.empty() ? "" : ", ", i);
        std::ofstream(folder / "server/config/mails.json") << "{" << all << "}";
    }
    int ClaimedLetters(const std::string& player) {
        return int(
            server.Memory()
                .Run("SELECT 1 FROM mails WHERE player = (SELECT player FROM identities WHERE name = ?)",
                     {player})
                .size());
    }

    void GoWrong(std::minstd_rand& chance) {
        const GameServer::Fault faults[] = {{.isLost = true}, {.status = 500}, {.code = PARAMETER_ERROR}};
        if (chance() % 2 == 0)
            server.Misbehave(faults[chance() % 3], 1, chance() % 2 ? "CClaimMail" : "CClaimGifts");
        if (chance() % 8 == 0) server.Misbehave({.code = TOKEN_EXPIRE_ERROR}, 1, "CListGifts");
    }
};

// MINUTES makes it longer, and the SEED of a failure plays it again:
//     MINUTES=60 build/release/tests --gtest_filter='PresentKillTest*'
TEST_F(PresentKillTest, EachPresentIsThereOnce) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(Number("MINUTES", 0));
    const int seed = Number("SEED", 1);
    std::minstd_rand chance{unsigned(seed)};
    int round = 0;
    for (; (round < 24 || std::chrono::steady_clock::now() < end) && !HasFailure(); ++round) {
        SCOPED_TRACE(fmt::format("seed {}, round {}", seed, round));
        const std::string player = players[chance() % 2], other = players[player == players[0]];
        WriteLetters(round);
        Send(other, player, int(chance() % 3));
        GoWrong(chance);
        const std::chrono::milliseconds time(chance() % 400);
        const bool isHasty = chance() % 4 == 0;
        LiveAndDie([&] {
            Open(player);
            if (isHasty) DieIn(time / 10);  // While he logs in.
            LogInAs(player);
            Look();
            DieIn(time);
            TakeAll();
            while (true) Visit();
        });
        Open(player);
        EXPECT_LE(Diamonds(), ClaimedLetters(player));
        EXPECT_GE(Diamonds() + NotedLetters(), ClaimedLetters(player));
        EXPECT_LE(EnergyEver(), Claimed(player));
        EXPECT_GE(EnergyEver() + NotedGifts(), Claimed(player));
    }
    for (const std::string player : players) {
        SCOPED_TRACE(player);
        Send("nora", player);
        Play(player, 3);
        // A game that was killed while it logged in may have to do so again.
        for (int visits = 0; visits < 20 && (NotedGifts() > 0 || NotedLetters() > 0); ++visits) {
            LogInAs(player);
            Visit();
        }
        EXPECT_EQ(NotedGifts() + NotedLetters(), 0);
        EXPECT_EQ(Diamonds(), ClaimedLetters(player));
        EXPECT_EQ(EnergyEver(), Claimed(player));
        EXPECT_GT(EnergyEver(), 0);
        std::printf("%s: %d rounds, %d letters, %d gifts\n", player.c_str(), round, Diamonds(), EnergyEver());
    }
}

}  // namespace
