/*
 * Checks how messages behave beyond their plain fields: unknown values survive being read and
 * written, enum values are spelled in the server's manner, and a message that is formatted for a
 * log doesn't show its contents.
 */
#include <gtest/gtest.h>

#include "protocol/ProtocolText.h"
#include "protocol/bi.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/rovanti_bi.pb.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;

TEST(ProtocolTest, PassesOnWhatANewerServerHasAdded) {
    // A reason that this game doesn't know, and a field of a number that it doesn't know.
    const std::string received = "\x20\xE8\x07\xFA\x06\x03new";
    BiEventRovanti::ItemChange change;
    // 20 is field 4 as a number, and E8 07 is 0x68 + 7 * 128 = 1000. FA 06 is field 111 with a
    // length, here three bytes.
    ASSERT_TRUE(change.ParseFromString(received));
    EXPECT_EQ(change.reason(), 1000);
    // Unknown fields are written after the known ones, which is why the new field stands last in
    // the bytes above.
    EXPECT_EQ(change.SerializeAsString(), received);
}

TEST(ProtocolTest, SpellsValuesAsTheServerKnowsThem) {
    EXPECT_EQ(ValueText(PROFILE_NOT_EXISTS_ERROR), "ProfileNotExistsError");
    // A value without a name becomes its number.
    EXPECT_EQ(ValueText(ErrorCode(1000)), "1000");
    EXPECT_EQ(ValueText(PLATFORM_WP8), "Wp8") << "the name of its kind is left out";
    EXPECT_EQ(ValueText(BiEventRovanti::GAME_EVENT_LAUNCH_APP), "GameEventLaunchApp");
}

TEST(ProtocolTest, NeverShowsAMessageInALog) {
    BiEventCommon::IapDetail purchase;
    purchase.set_data("receipt");
    EXPECT_EQ(fmt::format("{}", purchase),
              "pb::JsonFormatter.ToDiagnosticString not supported on Native Platform");
}

}  // namespace
