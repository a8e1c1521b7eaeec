/*
 * Holds the messages and the routes to what the server expects. The first test fills messages from
 * text, compares their bytes with known ones and reads them back. The others go through the table
 * of APIConfig: each entry must name messages that exist, be found by its request and differ from
 * the others in address or method, and a named setting may hide some entries. A changed field
 * number or type in the .proto files shows up here as different bytes.
 */
#include <fmt/format.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "network/formats/APIConfig.h"
#include "protocol/abtest_api.pb.h"
#include "protocol/account.pb.h"
#include "protocol/activity.pb.h"
#include "protocol/ad_mediation.pb.h"
#include "protocol/bundle_activity.pb.h"
#include "protocol/coupon.pb.h"
#include "protocol/gift.pb.h"
#include "protocol/helpers.pb.h"
#include "protocol/leaderboard_api.pb.h"
#include "protocol/mail.pb.h"
#include "protocol/others.pb.h"
#include "protocol/payment.pb.h"
#include "protocol/personas_api.pb.h"
#include "protocol/profile.pb.h"
#include "protocol/remote_config.pb.h"
#include "protocol/root.pb.h"
#include "protocol/shop.pb.h"
#include "protocol/user_complain.pb.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using google::protobuf::Message;
using google::protobuf::TextFormat;

// "0A 02 18 01"
std::string Bytes(const Message& message) {
    // Going through uint8_t makes each byte a number from 00 to FF, whatever the sign of char. The
    // format for one number is applied to each element of the join.
    const std::string bytes = message.SerializeAsString();
    return fmt::format("{:02X}", fmt::join(std::vector<std::uint8_t>(bytes.begin(), bytes.end()), " "));
}

// Generated messages have no operator== of their own, so two of them are compared by this text,
// which also reads well when a test fails. Single-line mode keeps it free of line breaks.
std::string Text(const Message& message) {
    std::string text;
    TextFormat::Printer printer;
    printer.SetSingleLineMode(true);
    printer.PrintToString(message, &text);
    return text;
}

// The real server understands these bytes and no others. Here stands whatever is easily got wrong: numbers
// that are left out, tags of two bytes, messages that are there and empty.
TEST(MessagesTest, TravelAsTheServerKnowsThem) {
    const struct {
        // Refers to a temporary made in the table below. Initialising the struct with braces keeps
        // that temporary alive as long as the array; with a constructor of its own the struct
        // would lose this, and the reference would dangle.
        const Message& kind;
        // In protobuf's text format. A zero byte has to be written as an escape for that parser,
        // as in file_data, because a real one would end the C string.
        const char* text;
        // A tag is the field number times 8 plus the wire type. Field 2 as a number gives 10, so
        // old_version 5 is "10 05", and 0 isn't sent at all. Field 16 gives 128, which no longer
        // fits in seven bits and becomes "80 01". An empty message still has its tag and a length
        // of 0, as in "42 00". A number of -1 is widened to 64 bits and takes ten bytes.
        const char* bytes;
    } cases[] = {
        {CHeartBeat(), "", ""},
        {CGetConfig(), "route: 'ad/data'", "0A 07 61 64 2F 64 61 74 61"},
        {SGetConfig(), "config {}", "42 00"},
        {CGetProfile(), "old_version: 0", ""},
        {CGetProfile(), "old_version: 5", "10 05"},
        {SUpdateProfile(), "profile {}", "12 00"},
        {CUpdateProfile(), "profile { force: true } old_version: 3", "0A 02 18 01 10 03"},
        {CLogin(), "platform: PLATFORM_GOOGLE", "80 01 03"},
        {SBindApple(), "apple_account_id: 'abc'", "8A 01 03 61 62 63"},
        {SGetPlayerProperties(), "player_properties {}", "12 00"},
        {File(), "file_type: 'jpg' file_data: '\\x00'", "0A 03 6A 70 67 1A 01 00"},
        {Payment(), "localized_price: 'x' extra_info: 'y'", "9A 01 01 78 A2 01 01 79"},
        {CCheckSubPayments(), "purchase_type: SUBSCRIPTION", "18 02"},
        {Mail(), "extra_info {} validTime: 1", "82 01 00 88 01 01"},
        {SCheckClaimMail(), "is_claimed: true mail_id: 'm'", "08 01 12 01 6D"},
        {CSendGifts(), "target_facebook_ids: ['a', 'b'] gift_info {}", "0A 01 61 0A 01 62 12 00"},
        {Gift(), "sender_facebook_id: 's'", "1A 01 73"},
        {Coupon::Reward(), "reward_type: '201' reward_value: 50", "0A 03 32 30 31 10 32"},
        {UserComplainMessage(), "message_type: REPLY platform: PLATFORM_GOOGLE", "18 01 70 03"},
        {CGetSegmentationConfig(),
         "config_key: ['a', 'b'] config_group_id { key: 'a' value: 3 } only_group_config: true",
         "0A 01 61 0A 01 62 12 05 0A 01 61 10 03 18 01"},
        {SGetSegmentationConfig(), "campaign_type_code: -1", "20 FF FF FF FF FF FF FF FF FF 01"},
        {ABTestFilter(), "operator: IN values: ['1', '2']", "10 06 2A 01 31 2A 01 32"},
        {Personas(), "email: 'a'", "82 01 01 61"},
        {Personas(), "revenue_ads_total: 1.5", "E5 02 00 00 C0 3F"},
        {Personas(), "extras { key: 'k' value: 'v' }", "FA 02 06 0A 01 6B 12 01 76"},
        {ActivityTime(), "start_time: -1", "10 FF FF FF FF FF FF FF FF FF 01"},
        {ResActivity(), "activity_sub_type: 's'", "4A 01 73"},
        {BundleResActivity(), "config: 'c' img_url: 'i'", "32 01 63 4A 01 69"},
        {ShopSaleConfig(), "config: 'c'", "6A 01 63"},
        {CUpdateLeaderboard(), "score: '0'", "12 01 30"},
        {CUpdatePersonas(), "personas { player_type: 1 }", "0A 02 10 01"},
        {CGetABTestConfig(), "extras { key: 'k' value: 'v' }", "0A 06 0A 01 6B 12 01 76"},
        {Request(), "c_get_profile {}", "82 01 00"},
    };
    for (const auto& [kind, text, bytes] : cases) {
        // Names the row in each failure, as all rows share the lines below.
        SCOPED_TRACE(kind.GetTypeName() + " " + text);
        // New makes an empty message of the row's real type, though only the base class is known
        // here. The caller owns it.
        const std::unique_ptr<Message> sent(kind.New()), received(kind.New());
        ASSERT_TRUE(TextFormat::ParseFromString(text, sent.get()));
        EXPECT_EQ(Bytes(*sent), bytes);
        // Reading is tested apart from writing: both must agree on the same bytes.
        ASSERT_TRUE(received->ParseFromString(sent->SerializeAsString()));
        EXPECT_EQ(Text(*received), Text(*sent));
    }
}

TEST(MessagesTest, EachRouteHasItsRequestAndItsAnswer) {
    // Gives a null pointer for an unknown name. The generated pool knows the messages whose
    // generated code is linked into this program.
    const auto exists = [](const std::string& name) {
        return google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(
            "QuorraKit.Network.API.Protocol." + name);
    };
    for (const APIEntry& entry : APIConfig::APIEntries()) {
        EXPECT_TRUE(exists(std::string(entry.request))) << entry.request;
        EXPECT_TRUE(exists(entry.Answer())) << entry.Answer();
        // Compares addresses, not contents. Find gives one pointer for a name, so of two entries
        // with the same request at least one fails here.
        EXPECT_EQ(APIConfig::Find(entry.request), &entry) << entry.request << " stands there twice";
        // Two entries may share an address if their methods differ, or a method if their addresses
        // differ, but not both. An entry is not compared with itself.
        for (const APIEntry& other : APIConfig::APIEntries())
            EXPECT_TRUE(&entry == &other || entry.uri != other.uri || entry.method != other.method)
                << "the server can't tell " << entry.request << " from " << other.request;
    }
    EXPECT_FALSE(APIConfig::Find("CListProfiles"));
}

// The second argument names the setting. With it CGetPersonas is gone, while CLogin, which has
// nothing to do with such tests, stays; without it CGetPersonas is found again.
TEST(MessagesTest, ASettingCanLeaveOutRoutes) {
    EXPECT_TRUE(APIConfig::Find("CGetABTestConfig", "AbtestAPIConfig"));
    EXPECT_FALSE(APIConfig::Find("CGetPersonas", "AbtestAPIConfig"));
    EXPECT_TRUE(APIConfig::Find("CLogin", "AbtestAPIConfig"));
    EXPECT_TRUE(APIConfig::Find("CGetPersonas"));
}

}  // namespace
