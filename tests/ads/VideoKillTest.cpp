#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <random>
#include <thread>

#include "ads/AdSubSystem.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/time/Routine.h"
#include "framework/RoutineManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Advertising.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "util/ConstDefine.h"

// A player watches video after video, and his game is killed in the middle of it: sixteen times, or as often
// as the variable KILLS says. Each video that he has is counted and paid, and none is lost once it was saved.

namespace {

constexpr int gift = 5;  // Diamonds.
constexpr const char* placement = ConstDefine::RVMarket;

// Its videos last a few frames. Some of them are reported twice.
class ShortVideos : public MaxSdk {
public:
    void InitializeSdk(const std::string&, std::function<void(const MaxReport&)> listener) override {
        listener_ = std::move(listener);
        Tell(MaxReport::What::Initialized);
    }
    void SetUserId(const std::string&) override {}
    void Load(AD_Type, const std::string&) override {
        isLoaded_ = true;
        Tell(MaxReport::What::Loaded);
    }
    bool IsReady(AD_Type, const std::string&) const override { return isLoaded_; }
    void Show(AD_Type, const std::string&, const std::string&) override {
        isLoaded_ = false;
        routines_.Start(Play());
    }

private:
    Routine Play() {
        Tell(MaxReport::What::Displayed);
        co_await NextFrame();
        const bool isTwice = ++shown_ % 3 == 0;
        for (int i = 0; i < (isTwice ? 2 : 1); ++i) {
            Tell(MaxReport::What::ReceivedReward);
            Tell(MaxReport::What::Hidden);
        }
    }
    void Tell(MaxReport::What what) const {
        MaxReport report;
        report.what = what;
        report.kind = AD_Type::RewardVideo;
        listener_(report);
    }

    std::function<void(const MaxReport&)> listener_;
    bool isLoaded_ = false;
    int shown_ = 0;
    RoutineList routines_;
};

class VideoKillTest : public SaveTest, public testing::WithParamInterface<int> {
protected:
    // Plays until it is killed.
    [[noreturn]] void Live(int begun) {
        Preferences::Open(folder);
        Start();
        const Advertising<ShortVideos> advertising;
        ads_.Init();
        std::ofstream safe(folder / "safe", std::ios::app);
        while (true) {
            if (ads_.PlayingAdState() == 0 && ads_.CanPlayRV(placement)) {
                ads_.PlayRV(
                    placement, [&](bool) { Manager().AfterSaved([&safe] { safe << '.' << std::flush; }); },
                    [] { UserData::Instance().AddRes(ResourceId::Diamond, gift, {}); });
                (void)!write(begun, "!", 1);
            }
            Program::Frame(0.1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    // His time begins with the first video.
    void PlayAndKill(int milliseconds) {
        int begun[2];
        ASSERT_EQ(pipe(begun), 0);
        const pid_t game = fork();
        if (game == 0) Live(begun[1]);
        close(begun[1]);
        char mark;
        EXPECT_EQ(read(begun[0], &mark, 1), 1);
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        close(begun[0]);
    }

    // How many videos he has seen.
    int Check() {
        Preferences::Open(folder);
        Start();
        const auto seen = Manager().GetStorage<StorageMain>()->AdData.AdPlayRecords.Get(placement);
        const int videos = seen ? int(seen->PlayCount) : 0;
        EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), videos * gift);
        std::error_code none;
        const auto safe = std::filesystem::file_size(folder / "safe", none);
        if (!none) EXPECT_GE(videos, int(safe));
        ObjectWorld::Instance().Clear();
        Preferences::Close();
        Errors();
        return videos;
    }

private:
    Global<PurchaseSubSystem> shop_;
    Global<UserData> purse_;
    Global<AdSubSystem> ads_;
    Global<RoutineManager> routines_;
};

TEST_P(VideoKillTest, ItsGoodsAndItsCountComeTogether) {
    const char* wanted = std::getenv("KILLS");
    const int kills = ((wanted ? std::atoi(wanted) : 16) + 7) / 8;
    std::minstd_rand chance(unsigned(GetParam() + 1));
    int videos = 0;
    for (int round = 0; round < kills && !HasFailure(); ++round) {
        PlayAndKill(int(chance() % 500));
        videos = Check();
    }
    std::printf("%d kills, %d videos\n", kills, videos);
}

INSTANTIATE_TEST_SUITE_P(Players, VideoKillTest, testing::Range(0, 8));

}  // namespace
