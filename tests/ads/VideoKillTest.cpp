#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <random>
#include <thread>

#include "ads/AdSubSystem.h"
#include "engine/data/Resources.h"
#include "engine/time/Routine.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Advertising.h"
#include "support/Global.h"
#include "support/Kills.h"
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
    // Plays until it is killed, so long after the first video is on the disk.
    [[noreturn]] void Live(std::chrono::milliseconds time) {
        Restart();
        const Advertising<ShortVideos> advertising;
        ads_.Init();
        std::ofstream safe(folder / "safe", std::ios::app);
        const auto note = [&] {
            safe << '.' << std::flush;
            DieIn(time);
        };
        while (true) {
            if (ads_.PlayingAdState() == 0 && ads_.CanPlayRV(placement)) {
                ads_.PlayRV(
                    placement, [&](bool) { Manager().AfterSaved(note); },
                    [] { UserData::Instance().AddRes(ResourceId::Diamond, gift, {}); });
            }
            Program::Frame(0.1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    // How many videos he has seen.
    int Check() {
        Restart();
        const auto seen = Manager().GetStorage<StorageMain>()->AdData.AdPlayRecords.Get(placement);
        const int videos = seen ? int(seen->PlayCount) : 0;
        EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), videos * gift);
        EXPECT_GE(videos, int(std::filesystem::file_size(folder / "safe")));
        return videos;
    }

private:
    Global<PurchaseSubSystem> shop_;
    Global<UserData> purse_;
    Global<AdSubSystem> ads_;
    Routines routines_;
};

TEST_P(VideoKillTest, ItsGoodsAndItsCountComeTogether) {
    const int kills = ShareOfKills(16);
    std::minstd_rand chance(unsigned(GetParam() + 1));
    int videos = 0;
    for (int round = 0; round < kills && !HasFailure(); ++round) {
        const std::chrono::milliseconds time(chance() % 500);
        LiveAndDie([&] { Live(time); });
        videos = Check();
    }
    std::printf("%d kills, %d videos\n", kills, videos);
}

INSTANTIATE_TEST_SUITE_P(Players, VideoKillTest, testing::Range(0, 8));

}  // namespace
