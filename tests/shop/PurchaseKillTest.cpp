#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <optional>
#include <random>
#include <thread>

#include "ads/AdSubSystem.h"
#include "engine/data/Preferences.h"
#include "engine/system/Program.h"
#include "network/account/AccountManager.h"
#include "plugins/SDK.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/iap/IAPManager.h"
#include "standins/LocalStore.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Kills.h"
#include "support/Saves.h"
#include "support/Server.h"
#include "util/PathManager.h"

// A player buys and buys, and his game is killed in the middle of it: sixteen times, or as often as the
// variable KILLS says. Store, server and folder stay. Whatever the store has closed he must have, and once.

namespace {

constexpr int pack = 60;  // Diamonds.

class PurchaseKillTest : public SaveTest, public testing::WithParamInterface<int> {
protected:
    PurchaseKillTest() {
        NameServer(server_.Address());
        Program::SetServers({server_.Address()});
        files["Settings/LocalStore"] = R"({"LocalStoreAsks": false})";
        files["Configs/Home/iapdata"] =
            R"({"all": [{"id": 1, "product_id": "gems", "price": 0.99, "bundleItemList": [101],
                         "bundleItemCountList": [60]},
                        {"id": 2, "product_id": "more_gems", "price": 0.99, "bundleItemList": [101],
                         "bundleItemCountList": [60]}]})";
        // Where the game no longer knows what a payment was for, it looks through the events as well.
        files[PathManager::ActivityDataConfigPath] = "{}";
        IapDataConfigManager::Instance().InitConfigs();
        shop_.ToGlobal();
        purse_.ToGlobal();
        ads_.ToGlobal();
    }
    ~PurchaseKillTest() override { Program::SetServers({}); }

    // Plays until it is killed, so long after the store has sold something. Without a time, for a last look,
    // he only waits until nothing is open.
    void Live(unsigned seed, std::optional<std::chrono::milliseconds> time) {
        std::minstd_rand chance(seed);
        Restart();
        auto own =
            std::make_unique<LocalStore>(folder / "store.json", [](const std::string&) { return 0.99; });
        LocalStore& store = *own;
        store.behaviour.LocalStoreMood = chance() % 3 ? StoreMood::Sells : StoreMood::DeliversTwice;
        SDK::Instance().iapManager = std::make_unique<IAPManager>(std::move(own));
        auto& iap = *SDK::Instance().iapManager;
        shop_.Init();
        AccountManager::Instance().Login([](bool) {});
        const std::size_t before = store.Purchases().size();
        const auto isOpen = [&] {
            return std::ranges::any_of(store.Purchases(), &LocalStore::Purchase::isOpen);
        };
        for (int frame = 0; time || frame < 200 || (isOpen() && frame < 10000); ++frame) {
            if (frame % 100 == 20) shop_.CheckUnfulfilledPayments();
            if (time && AccountManager::Instance().HasLogin() && !iap.isPurchaseInProgress() &&
                chance() % 4 == 0)
                iap.PurchaseProduct(chance() % 2 ? "gems" : "more_gems", {}, "", "");
            if (store.Purchases().size() > before) DieIn(*time);
            Program::Frame(1.0 / 60);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Manager().SaveToLocal();
        Preferences::Flush();
    }

    // How many purchases there were. What the store has closed is the player's; nothing is his twice.
    int Check(bool isLast) {
        Restart();
        std::map<std::string, int> had;
        for (const auto& record : Manager().GetStorage<StorageMain>()->IAPData.IAPRecords)
            ++had[record->TransactionID];
        int all = 0;
        for (const auto& [transaction, times] : had) {
            EXPECT_EQ(times, 1) << transaction;
            all += times;
        }
        EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), all * pack);
        const LocalStore store(folder / "store.json", [](const std::string&) { return 0.99; });
        for (const auto& purchase : store.Purchases()) {
            if (!purchase.isOpen) EXPECT_EQ(had[purchase.transaction], 1) << purchase.transaction;
            if (isLast) EXPECT_FALSE(purchase.isOpen) << purchase.transaction;
        }
        return int(store.Purchases().size());
    }

private:
    const ServerProcess server_{folder / "server"};
    PurchaseSubSystem shop_;
    UserData purse_;
    AdSubSystem ads_;
};

TEST_P(PurchaseKillTest, WhatIsPaidArrivesOnce) {
    const int kills = ShareOfKills(16);
    std::minstd_rand chance(unsigned(GetParam() + 1));
    for (int round = 0; round < kills && !HasFailure(); ++round) {
        const unsigned seed = chance();
        const std::chrono::milliseconds time(chance() % 500);
        LiveAndDie([&] { Live(seed, time); });
        Check(false);
    }
    LiveAndDie([this] { Live(1, {}); });
    std::printf("%d kills, %d purchases\n", kills, Check(true));
}

INSTANTIATE_TEST_SUITE_P(Players, PurchaseKillTest, testing::Range(0, 8));

}  // namespace
