#include <signal.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <map>
#include <optional>
#include <random>
#include <stdexcept>
#include <thread>

#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/story/StorySubSystem.h"
#include "engine/data/Preferences.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "gameserver/GameServer.h"
#include "network/account/AccountManager.h"
#include "protocol/profile.pb.h"
#include "scenes/SceneFsm.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Kills.h"
#include "support/OtherDevice.h"
#include "support/Saves.h"
#include "support/Server.h"
#include "support/SignIn.h"
#include "ui/UIRoot.h"

namespace {

using QuorraKit::Network::API::Protocol::Profile;

// The title, the home and the levels, with nothing in them.
class EmptyPlaces : public SceneFsm {
public:
    void Created() override {
        SceneFsm::Created();
        for (auto& [type, place] : mStateDictionary_) place = std::make_unique<FsmState<SceneFsm>>();
    }
};
REGISTER_COMPONENT(EmptyPlaces);

// One player, two devices and a third one, whose clocks differ, and one server. On each device he begins as a
// guest, until he signs in. In many sittings he only looks at his home, and begins a level at most: time
// passes there, events are shown and energy returns, and none of that is worth a question. Now and then one
// of them still has an older game, which knows nothing of deeds. Each sitting is a process of its own, so
// that it can be killed for good. The player's name tells all that he has ever done, "a,b,c,": progress has
// grown out of other progress when it begins with the other's name.
class TwoDevicesTest : public SaveTest {
protected:
    TwoDevicesTest() {
        files["Configs/Home/globaldata"] =
            R"({"global": [{"MaxUserEnergy": 5, "EnergyRefillTime": 1800, "EnergyRefillAmount": 1}],
                "resource": [], "boosts": []})";
        MainDataConfigManager::Instance().InitConfigs();
        // Each change of places keeps taps away for a moment.
        files["Loading/Common/UITouchMask"] = R"({"children": [{"name": "Mask", "Button": {}}]})";
    }

    static bool GrewOutOf(const std::string& progress, const std::string& older) {
        return progress.starts_with(older);
    }
    static std::string Name(const std::string& json) {
        StorageTree tree;
        return ReadStorage(json, tree) ? tree.Common.Name.Get() : "";
    }

    // What has happened in all sittings: a word, and when the player has chosen, what he has now and what he
    // has given up for it.
    void Note(const std::string& what, const std::string& chosen = "", const std::string& givenUp = "") {
        std::ofstream(folder / "story", std::ios::app)
            << what << ' ' << std::quoted(chosen) << ' ' << std::quoted(givenUp) << '\n';
    }
    // Progress may also have been given up when more had grown out of it.
    bool IsGivenUp(const std::string& name) const {
        std::ifstream story(folder / "story");
        for (std::string what, chosen, other; story >> what >> std::quoted(chosen) >> std::quoted(other);)
            if (GrewOutOf(other, name) && !GrewOutOf(chosen, name)) return true;
        return false;
    }

    // Plays on one device until the sitting ends, one way or the other.
    void Sit(int device, unsigned seed) {
        random_.seed(seed);
        SDK::Instance().loginService = &network_;
        server_.emplace(folder / "server", "a secret");
        database_.emplace(folder / "server/server.db");
        NameServer(server_->Address());
        Program::SetServers({server_->Address()});
        std::filesystem::create_directories(folder / std::to_string(device));
        Preferences::Open(folder / std::to_string(device));
        Start();
        Clock::SetWallTime(GameServer::Now() + (device - 1) * 3'600'000);
        UIRoot::Instance().mRoot = &SceneObject::Make("Windows");
        SceneObject::Make("Places").Add<EmptyPlaces>();
        EnergyModel::Instance();
        device_ = "device " + std::to_string(device);
        Common().DeviceId = device_;
        own_ = Common().Name;
        stored_ = ServersNames();
        Note("began");
        Listen();
        if (Any(8) == 0) PlayOlderGame(seed);

        Go(SceneType::Login);
        Login();
        const bool plays = Any(2);
        for (int moves = Any(40); moves > 0; --moves) Move(seed, plays);
        if (Any(3) == 0) {
            Note("killed");
            kill(getpid(), SIGKILL);
        }
        End();
    }

private:
    int Any(int count) { return int(random_() % unsigned(count)); }
    // What the server has of each player.
    std::map<std::int64_t, std::string> ServersNames() {
        std::map<std::int64_t, std::string> names;
        for (const auto& row : database_->Run("SELECT player, json FROM profiles")) {
            auto& [json, name] = read_[row.Number(0)];
            if (json != row.Text(1)) name = Name(json = row.Text(1));
            names[row.Number(0)] = name;
        }
        return names;
    }

    void Listen() {
        auto& events = EventManager::Instance();
        events.Subscribe<ProfileReplacedEvent>(Bound(&Manager(), [this](const ProfileReplacedEvent&) {
            const std::string now = Common().Name;
            EXPECT_TRUE(GrewOutOf(now, own_) || IsGivenUp(own_)) << own_ << " gave way to " << now;
            own_ = now;
            EXPECT_EQ(Common().DeviceId, device_);
            Note("replaced");
        }));
        events.Subscribe<ProfileConflictEvent>(Bound(&Manager(), [this](const ProfileConflictEvent& event) {
            Note("asked");
            StorageTree tree;
            ReadStorage(event.ServerProfile->json(), tree);
            const std::string other = tree.Common.Name;
            // Nobody can tell what he has done in an older game, if anything.
            if (Common().Deeds < 0 || tree.Common.Deeds < 0) return;
            EXPECT_FALSE(GrewOutOf(own_, other) || GrewOutOf(other, own_))
                << "there is nothing to choose between " << own_ << " and " << other;
        }));
    }

    void Login() {
        ++logins_;
        AccountManager::Instance().Login([this](bool) { ++answers_; });
    }

    void SignIn() {
        ++logins_;
        const auto hear = [this](bool) { ++answers_; };
        AccountManager::Instance().BindFacebook(hear, [=] { hear(false); });
    }

    void Go(SceneType place) {
        // Whoever set out anew in each frame would never arrive, and what waits for his home would wait on.
        if (SceneFsm::Instance().GetCurrSceneType() == place) return;
        SceneFsm::Instance().ChangeScene(place, {});
        while (SceneFsm::Instance().GetCurrSceneType() != place) Pass(0.1);
    }

    // An event comes up, the system has a new address for pushes, and he leaves the game open for hours. Or
    // he begins a level, and gives up.
    void LookAround() {
        if (Any(3) == 0) {
            Go(SceneType::TileGame);
            EnergyModel::Instance().CostEnergy(1, reason);
            for (int frames = Any(30); frames > 0; --frames) Pass(0.1);
        }
        Go(SceneType::Home);
        Manager().GetStorage<StorageTovel>()->RateUsData.LastPopUpTime = Clock::WallTime();
        Common().FirebaseInstanceId = std::to_string(random_());
        if (Any(3) == 0) Clock::SetWallTime(Clock::WallTime() + 3'600'000);
    }

    // He has been here before this one was installed. Nobody can tell what he has done in that one, so it
    // counts as something.
    void PlayOlderGame(unsigned seed) {
        own_ += "old" + std::to_string(seed % 100000) + "." + std::to_string(++deeds_) + ",";
        Common().Name = own_;
        Manager().NotePlay();
        Common().Deeds.Stamp(-1);
        Note("older");
    }

    // Wins something in a level, or takes a present at home.
    void Play(unsigned seed) {
        const bool isLevel = Any(2);
        Go(isLevel ? SceneType::TileGame : SceneType::Home);
        UserData::Instance().Give({RewardOf(ResourceId::Coin, 10)}, {reason});
        own_ += std::to_string(seed % 100000) + "." + std::to_string(++deeds_) + ",";
        Common().Name = own_;
        Note("played");
        for (int frames = Any(30); frames > 0; --frames) Pass(0.1);
        if (isLevel) Go(SceneType::Home);
    }

    void Move(unsigned seed, bool plays) {
        static constexpr const char* questions[] = {"CUpdateProfile", "CGetProfile", "CCreateProfile",
                                                    "CLogin", "CBindFacebook"};
        switch (Any(12)) {
            case 0:
            case 1:
            case 2:
                plays ? Play(seed) : LookAround();
                break;
            case 3:
                server_->Misbehave({.isLost = true}, 1, questions[Any(5)]);
                break;
            case 4:
                server_->Misbehave({.status = 500}, 1, questions[Any(5)]);
                break;
            case 5:
                server_->Misbehave({.delay = std::chrono::milliseconds(Any(100))}, 1, questions[Any(5)]);
                break;
            case 6:
                BeElsewhere(seed);
                break;
            case 7:
                AccountManager::Instance().Clear();
                Login();
                break;
            case 8:
                Choose();
                break;
            case 9:
                SignIn();
                break;
            case 10:
                EndServer();
                break;
            default:
                Pass(31);  // Time to upload.
        }
        for (int frames = Any(30); frames > 0; --frames) Pass(0.1);
    }

    void Pass(double seconds) {
        Frame(seconds);
        std::this_thread::sleep_for(std::chrono::microseconds(500));
        if (network_.logins > signIns_) {
            signIns_ = network_.logins;
            network_.SignIn(Any(4) ? "Mia" : "");
        }
        auto names = ServersNames();
        for (const auto& [player, before] : stored_)
            EXPECT_TRUE(GrewOutOf(names[player], before) || IsGivenUp(before))
                << before << " gave way to " << names[player];
        stored_ = std::move(names);
    }

    // It stays away for a while, and comes back with what it has written down.
    void EndServer() {
        const int port = std::stoi(server_->Address().substr(server_->Address().rfind(':') + 1));
        server_.reset();
        for (int frames = Any(30); frames > 0; --frames) Pass(0.1);
        while (!server_) {
            try {
                server_.emplace(folder / "server", "a secret", port);
            } catch (const std::runtime_error&) {
                Pass(0.1);  // Somebody else has the port for a moment.
            }
        }
    }

    // Another device, maybe one with an older game, has the newest progress, and goes on from there, or only
    // looks at it. Nothing may arrive from this one meanwhile.
    void BeElsewhere(unsigned seed) {
        const auto player = std::int64_t(Common().PlayerId);
        const bool isOlder = Any(3) == 0;
        std::string deed;
        if (isOlder || Any(3))
            deed = "other" + std::to_string(seed % 100000) + "." + std::to_string(++deeds_) + ",";
        database_->Transact([&] {
            const auto rows = database_->Run("SELECT json FROM profiles WHERE player = ?", {player});
            if (rows.empty()) return;
            const std::string& newest = rows.front().Text(0);
            database_->Run(
                "UPDATE profiles SET json = ?, version = version + ? WHERE player = ?",
                {PlayedElsewhere(newest, Name(newest) + deed, isOlder), std::int64_t(1 + Any(3)), player});
        });
    }

    // He is only asked outside of levels.
    void Choose() {
        Go(SceneType::Home);
        const auto other = Manager().ServerProgress();
        if (!other) return;
        const bool takesOther = Any(2) == 0;
        const std::string others = Name(other->json());
        takesOther ? Note("chose", others, own_) : Note("chose", own_, others);
        EXPECT_TRUE(Manager().ResolveProfileConfict(*other, takesOther));
        if (takesOther) return;
        own_ += "chose" + std::to_string(random_()) + ",";  // He would mind losing that, too.
        Common().Name = own_;
        Manager().NotePlay();
    }

    // While the server was away, somebody else's may have had its port. The game gives up what that never
    // answers, but only after a minute.
    void End() {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        while (answers_ < logins_ && std::chrono::steady_clock::now() < end) {
            Choose();
            Pass(0.1);
        }
        EXPECT_EQ(answers_, logins_) << "each login has one answer";
    }

    static constexpr auto reason = UserData::Reason::ITEM_CHANGE_REASON_DEBUG;
    std::mt19937 random_;
    Global<UserData> purse_;
    Global<StorySubSystem> stories_;  // Nobody tells him anything that progress would have to wait for.
    Global<GuideSubSystem> lessons_;
    std::string device_;
    SignInService network_;
    int signIns_ = 0;  // So many of them have been answered.
    std::optional<GameServer> server_;
    std::optional<Database> database_;
    std::map<std::int64_t, std::pair<std::string, std::string>>
        read_;                                    // What it had of them, and their names.
    std::string own_;                             // What the device has,
    std::map<std::int64_t, std::string> stored_;  // and the server, of each player.
    int deeds_ = 0, logins_ = 0, answers_ = 0;
};

// SITTINGS makes it longer, SEED plays one game again. A long one is many games of a hundred sittings.
TEST_F(TwoDevicesTest, NothingIsLostWithoutTheirPlayersWord) {
    const char *sittings = std::getenv("SITTINGS"), *given = std::getenv("SEED");
    unsigned seed = given ? unsigned(std::atoi(given)) : std::random_device()();
    std::map<std::string, int> events;
    for (int left = sittings ? std::atoi(sittings) : 20; left > 0; left -= 100) {
        SCOPED_TRACE("SEED=" + std::to_string(seed));
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        for (int i = 0; i < std::min(left, 100); ++i) {
            ++seed;
            LiveAndDie([&] { Sit(i % 7 % 3, seed); });
            ASSERT_FALSE(HasFailure()) << "sitting " << i;
        }
        std::ifstream story(folder / "story");
        for (std::string event, rest; story >> event && std::getline(story, rest);) ++events[event];
        for (const auto& [event, times] : events) std::cout << times << ' ' << event << "  ";
        std::cout << std::endl;
    }
}

}  // namespace
