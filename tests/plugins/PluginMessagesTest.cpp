/*
 * Covers the helpers that carry data between plugins and game: records that turn into text and
 * back, messages that are used again, a pool of objects and groups that speak for several
 * services. The records pass through a flat list of fields, from which a decoder reads beginning
 * at a given index. For the groups, small providers note in a shared string who was asked, so
 * order and repetition can be read from it.
 */
#include "plugins/spare/PluginMessages.h"

#include <gmock/gmock.h>

#include "plugins/spare/GroupProviders.h"
#include "plugins/spare/ObjectPool.h"
#include "plugins/spare/PluginUtil.h"
#include "support/World.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class PluginMessagesTest : public WorldTest {};

TEST_F(PluginMessagesTest, RecordsTurnIntoTextAndBack) {
    const ProductInfo coins{.productId = "coins", .description = "many", .title = "Coins", .price = 99};
    std::vector<std::string> fields = coins.Encode();
    for (const std::string& field : ProductInfo{.productId = "hat"}.Encode()) fields.push_back(field);
    // The character 1 separates fields, so this adds two more after the second product.
    const std::string text = PluginUtil::EncodeStructString(fields) + "\1left\1";
    const auto read = ProductInfo::DecodeMany(PluginUtil::DecodeStructString(text), 0);
    ASSERT_THAT(read, SizeIs(2)) << "two fields are no product";
    EXPECT_EQ(read[0].ToString(), coins.ToString());
    EXPECT_EQ(read[1].productId, "hat");
    EXPECT_THAT(PluginUtil::DecodeEngineMessage("a\2\2b"), ElementsAre("a", "", "b"));
    EXPECT_THAT(PluginUtil::DecodeStructString(""), IsEmpty());

    // Reading starts at index 1 and skips "x". Of the permissions, "many" is left out with a line
    // in the log, and the numbers around it are kept.
    const auto user = UserInfo::Decode({"x", "7", "Mia", "token", "", "2", "2,many,4"}, 1);
    EXPECT_EQ(user->userId + user->userName, "7Mia");
    EXPECT_EQ(user->status, Constants::kLoginStatusUserLogin);
    EXPECT_THAT(user->userPermissions, ElementsAre(2, 4));
    Forgive(testing::HasSubstr("many is not a valid permission number"));
    EXPECT_FALSE(UserInfo::Decode({}, 0));
    // Five fields are enough, the permissions may be missing. A status that is no number becomes
    // unknown and doesn't make the whole user invalid.
    EXPECT_EQ(UserInfo::Decode({"7", "Mia", "token", "", "busy"}, 0)->status, Constants::kLoginStatusUnknown);
    Forgive(testing::HasSubstr("busy is not a valid status number"));

    AdsUnitDefine unit{.m_PluginParam = "key", .m_PluginName = "MAX"};
    EXPECT_EQ(unit.GetKey(), "key@MAX");
    unit.m_PluginName = "other";
    // The key is built at the first call and kept. Name and parameter must be set before that, as
    // a later change has no effect on it.
    EXPECT_EQ(unit.GetKey(), "key@MAX");
    EXPECT_EQ(PluginUtil::ToStringEx({"a", ""}, "list"), "list = {\n\ta,\n\t,\n}");
}

// Whoever counts a payment has added who has paid, and what it was worth.
TEST_F(PluginMessagesTest, APaymentIsPassedOnAndItsMessageUsedAgain) {
    MSGPayment message;
    message.pluginId = "store";
    message.error = SDKError{.err = Constants::kErrorDelayed};
    message.paymentInfo = {.productId = "coins", .count = 3, .purchaseReceipt = "receipt"};
    DataStatPurchase purchase;
    purchase.userId = "7";
    purchase.revenue = 499;
    EXPECT_EQ(&purchase.CopyPaymentInfo(message.paymentInfo), &purchase);
    EXPECT_EQ(purchase.productId + purchase.purchaseReceipt + purchase.userId, "coinsreceipt7");
    // Copying brings the count of 3 and leaves the revenue of 499 alone, hence 502. The user set
    // before the copy is kept as well.
    EXPECT_EQ(purchase.count + purchase.revenue, 502);
    message.Clear();
    EXPECT_EQ(message.pluginId, "");
    EXPECT_FALSE(message.error);
}

TEST_F(PluginMessagesTest, AShareBecomesAWholeNumberBetweenTwoBounds) {
    // The bounds may come in either order: halfway between 10 and 1 lies 5.5, which gives 6. A
    // share of 2 is beyond the range and ends at the upper bound.
    const struct {
        float share;
        int a, b, number;
    } cases[] = {{0, 1, 10, 1}, {1, 1, 10, 10}, {0.5f, 10, 1, 6}, {2, 1, 10, 10}};
    for (const auto& [share, a, b, number] : cases)
        EXPECT_EQ(PluginUtil::Float01MapToInteger(share, a, b), number) << share;
}

TEST_F(PluginMessagesTest, APoolKeepsWhatIsFreeAndLetsGoOfHalf) {
    struct Thing {
        int number = 0;
    };
    auto& pool = ObjectPoolImp<Thing>::Get();
    for (int number = 1; number <= 5; ++number) pool.Free(std::make_unique<Thing>(Thing{number}));
    ObjectPool::ShrinkAll();
    // Of five things two are left after shrinking, and they are the ones freed first. The one
    // freed last among them comes out first, so 2 precedes 1.
    EXPECT_EQ(pool.Alloc()->number, 2);
    EXPECT_EQ(pool.Alloc()->number, 1);
    EXPECT_EQ(pool.Alloc()->number, 0) << "a new one";
}

// Says whether it has an advertisement, and notes that it was asked.
class Provider : public IAdsProvider {
public:
    Provider(std::string& asked, char name, bool isReady) : asked_(asked), name_(name), isReady_(isReady) {}

    void Initialize() override {}
    bool PlayAds(const AdsUnitDefine&, const std::string&) override {
        asked_ += name_;
        return isReady_;
    }
    // Leaves no mark in asked_, so that only playing, loading and disposing are seen there.
    bool IsAdsReady(const AdsUnitDefine&) override { return isReady_; }
    void HandleLoad(AD_Type) override { asked_ += name_; }
    void EndUnseen(AD_Type) override {}
    void DisposePlugin(const std::string&) override { asked_ += name_; }

private:
    // The providers of a test share one string, which shows their order among each other.
    std::string& asked_;
    const char name_;
    const bool isReady_;
};

TEST_F(PluginMessagesTest, OfSeveralServicesTheFirstThatCanDoesIt) {
    std::string asked;
    // They are declared before the group and so outlive it.
    Provider a(asked, 'a', false), b(asked, 'b', true), c(asked, 'c', true);
    GroupAdsProvider all;
    EXPECT_FALSE(all.PlayAds({}));
    // Adding b a second time changes nothing, as the later checks find it asked once per round.
    for (Provider* each : {&a, &b, &b, &c}) all.AddService(*each);
    EXPECT_TRUE(all.IsAdsReady({}));
    EXPECT_TRUE(all.PlayAds({}));
    // The group goes on to b because a refuses, and stops there, so c is not asked.
    EXPECT_EQ(asked, "ab");
    all.PreloadAds(AD_Type::RewardVideo);
    EXPECT_EQ(asked, "ababc") << "each fetches one";
    all.DisposePlugin("");
    EXPECT_EQ(asked, "ababccba") << "the last one first, and each once";
    // Disposing has also emptied the group, which now answers as it did before the first service
    // was added.
    EXPECT_FALSE(all.PlayAds({}));
}

TEST_F(PluginMessagesTest, EachServiceThatTakesTheLogGetsIt) {
    struct Reader : ILogProvider {
        void SendLog(const std::string& logFilePath) override { got += logFilePath + " "; }
        void SendErrorReport(const PARAMErrorReport& report) override { got += report.reason + " "; }
        std::string got;
    } a, b;
    a.m_PluginDefine = {"key", "A", "1.0"};
    GroupLogProvider all;
    all.AddService(a);
    all.AddService(b);
    all.SendLog("game.log");
    all.SendErrorReport({.reason = "it hangs"});
    // Unlike playing an advertisement, a log doesn't stop at the first service: both have received
    // the file and the report, in this order.
    EXPECT_EQ(a.got + b.got, "game.log it hangs game.log it hangs ");
    EXPECT_THAT(all.ToString(), testing::HasSubstr("\n\t[PluginDefine pluginId(key), pluginType(A), "));
}

}  // namespace
