#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <random>
#include <thread>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "engine/data/Settings.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "gameserver/GameServer.h"
#include "network/account/AccountManager.h"
#include "protocol/profile.pb.h"
#include "support/Saves.h"

namespace {

using QuorraKit::Network::API::Protocol::Profile;

// One player, two devices, one server. Each sitting is a process of its own, so that it can be killed for
// good. The player's name tells all that he has ever done, "a,b,c,": progress has grown out of other progress
// when it begins with the other's name.
class TwoDevicesTest : public SaveTest {
protected:
    static bool GrewOutOf(const std::string& progress, const std::string& older) {
        return progress.starts_with(older);
    }
    static std::string Name(const std::string& json) {
        StorageTree tree;
        return ReadStorage(json, tree) ? tree.Common.Name.Get() : "";
    }

    // What the player has given up by his choice, in all sittings.
    void GiveUp(const std::string& name) {
        std::ofstream(folder / "given up", std::ios::app) << name << '\n';
    }
    bool IsGivenUp(const std::string& name) const {
        std::ifstream file(folder / "given up");
        for (std::string line; std::getline(file, line);)
            if (line == name) return true;
        return false;
    }

    // Plays on one device until the sitting ends, one way or the other.
    void Sit(int device, unsigned seed) {
        random_.seed(seed);
        server_.emplace(folder / "server", "a secret");
        database_.emplace(folder / "server/server.db");
        const auto settings = folder / ("settings" + std::to_string(getpid()));
        std::ofstream(settings) << R"({"version": "RELEASE", "API_Server_Secret_Release": "a secret",
            "API_Server_URL_Release": ")"
                                << server_->Address() << "\"}";
        Settings::SetFiles({settings});
        Program::SetServers({server_->Address()});
        std::filesystem::create_directories(folder / std::to_string(device));
        Preferences::Open(folder / std::to_string(device));
        Start();
        Clock::SetWallTime(GameServer::Now());
        own_ = Common().Name;
        stored_ = ServersName(*database_);
        Listen();

        Login();
        for (int moves = Any(40); moves > 0 && !testing::Test::HasFailure(); --moves) Move(seed);
        if (Any(3) == 0) kill(getpid(), SIGKILL);
        End();
    }

private:
    int Any(int count) { return int(random_() % unsigned(count)); }
    static std::string ServersName(Database& memory) {
        const auto rows = memory.Run("SELECT json FROM profiles");
        return rows.empty() ? "" : Name(rows.front().Text(0));
    }

    void Listen() {
        auto& events = EventManager::Instance();
        events.Subscribe<ProfileReplacedEvent>(Bound(&Manager(), [this](const ProfileReplacedEvent&) {
            const std::string now = Common().Name;
            EXPECT_TRUE(GrewOutOf(now, own_) || IsGivenUp(own_)) << own_ << " gave way to " << now;
            own_ = now;
        }));
        events.Subscribe<ProfileConflictEvent>(Bound(&Manager(), [this](const ProfileConflictEvent& event) {
            const std::string other = Name(event.ServerProfile->json());
            if (!Manager().RemoteVersionACK()) return;
            EXPECT_FALSE(GrewOutOf(own_, other) || GrewOutOf(other, own_))
                << "there is nothing to choose between " << own_ << " and " << other;
        }));
    }

    void Login() {
        ++logins_;
        AccountManager::Instance().Login([this](bool) { ++answers_; });
    }

    void Move(unsigned seed) {
        static constexpr const char* questions[] = {"CUpdateProfile", "CGetProfile", "CCreateProfile"};
        switch (Any(9)) {
            case 0:
            case 1:
            case 2:
                Manager().HasPlayed = true;
                own_ += std::to_string(seed % 100000) + "." + std::to_string(++deeds_) + ",";
                Common().Name = own_;
                break;
            case 3:
                server_->Misbehave({.isLost = true}, 1, questions[Any(3)]);
                break;
            case 4:
                server_->Misbehave({.status = 500}, 1, questions[Any(3)]);
                break;
            case 5:
                PlayElsewhere(seed);
                break;
            case 6:
                AccountManager::Instance().Clear();
                Login();
                break;
            case 7:
                Choose();
                break;
            default:
                Pass(31);  // Time to upload.
        }
        for (int frames = Any(30); frames > 0; --frames) Pass(0.1);
    }

    void Pass(double seconds) {
        Frame(seconds);
        std::this_thread::sleep_for(std::chrono::microseconds(500));
        const std::string now = ServersName(*database_);
        EXPECT_TRUE(GrewOutOf(now, stored_) || IsGivenUp(stored_)) << stored_ << " gave way to " << now;
        stored_ = now;
    }

    // The other device has the newest progress, and goes on from there.
    void PlayElsewhere(unsigned seed) {
        const auto rows = database_->Run("SELECT json FROM profiles");
        if (rows.empty()) return;
        std::string json = rows.front().Text(0);
        const std::string before = "\"name\":\"" + stored_ + "\"";
        const std::size_t place = json.find(before);
        if (place == json.npos) return;
        stored_ += "other" + std::to_string(seed % 100000) + "." + std::to_string(++deeds_) + ",";
        json.replace(place, before.size(), "\"name\":\"" + stored_ + "\"");
        database_->Run("UPDATE profiles SET json = ?, version = version + ?",
                       {json, std::int64_t(1 + Any(3))});
    }

    void Choose() {
        const auto other = Manager().ServerProgress();
        if (!other) return;
        const bool takesOther = Any(2) == 0;
        GiveUp(takesOther ? own_ : Name(other->json()));
        EXPECT_TRUE(Manager().ResolveProfileConfict(*other, takesOther));
    }

    void End() {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (answers_ < logins_ && std::chrono::steady_clock::now() < end) {
            Choose();
            Pass(0.1);
        }
        EXPECT_EQ(answers_, logins_) << "each login has one answer";
        EXPECT_EQ(Errors(), "");
    }

    std::mt19937 random_;
    std::optional<GameServer> server_;
    std::optional<Database> database_;
    std::string own_, stored_;  // What the device has, and the server.
    int deeds_ = 0, logins_ = 0, answers_ = 0;
};

// SITTINGS makes it longer, SEED plays one game again.
TEST_F(TwoDevicesTest, NothingIsLostWithoutTheirPlayersWord) {
    const char *sittings = std::getenv("SITTINGS"), *given = std::getenv("SEED");
    unsigned seed = given ? unsigned(std::atoi(given)) : std::random_device()();
    SCOPED_TRACE("SEED=" + std::to_string(seed));
    for (int i = 0; i < (sittings ? std::atoi(sittings) : 20); ++i) {
        const pid_t sitting = fork();
        if (sitting == 0) {
            Sit(i % 3 == 0, ++seed);
            _exit(testing::Test::HasFailure());
        }
        ++seed;
        int status = 0;
        waitpid(sitting, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status) ? WTERMSIG(status) == SIGKILL : WEXITSTATUS(status) == 0)
            << "sitting " << i;
    }
}

}  // namespace
