/*
 * Tests the helpers that read, check, convert and write texts, from mail addresses and numbers to
 * colours, paths, digests and emoji. Most tests run through a list of inputs with the expected
 * result beside each, and print the input when it fails. Helpers differ in how they treat what
 * they can't read: some throw, some return a plain value in silence and some also log it. Errors()
 * hands over what was logged since it was last asked, so it is called right after the step in
 * question.
 */
#include <gmock/gmock.h>
#include <stdlib.h>

#include <limits>

#include "engine/system/Http.h"
#include "engine/system/Machine.h"
#include "network/DeviceHelper.h"
#include "network/TavikUtils.h"
#include "support/World.h"
#include "util/CommonMessageReceiver.h"
#include "util/CommonUtils.h"
#include "util/PathManager.h"
#include "util/StringExtension.h"
#include "util/StringUtils.h"
#include "util/Utils.h"
#include "util/formats/Sha1.h"

using testing::ElementsAre;
using testing::Pair;

namespace {

using TextsTest = WorldTest;

TEST_F(TextsTest, KnowsAnAddress) {
    for (const char* good : {"ann@example.com", "  a.b-c_d@mail.example.org\n", "1@22.info"})
        EXPECT_TRUE(CommonUtils::IsEmail(good)) << good;
    // A host of one letter, as in e.com, is refused, and so are endings of one or of ten letters.
    // Spaces and line ends around a good address, as above, don't matter.
    for (const char* bad :
         {"", "ann", "ann@example", "ann@.com", "ann@e.com", ".ann@example.com", "ann.@example.com",
          "ann@example.c", "ann@example.abcdefghij", "ann@ex ample.com", "a@b@example.com"})
        EXPECT_FALSE(CommonUtils::IsEmail(bad)) << bad;
}

TEST_F(TextsTest, APlayersNumberComesBackFromItsText) {
    // Both ends of the range: 0 and the largest number of 64 bits.
    for (const std::uint64_t id : {std::uint64_t(0), std::uint64_t(123456789), ~std::uint64_t(0)})
        EXPECT_EQ(Utils::StringToPlayerId(Utils::PlayerIdToString(id)), id);
    EXPECT_EQ(Utils::PlayerIdToString(1), "b2c3d5");  // Known to the support.
    EXPECT_THROW(Utils::StringToPlayerId("b2c3d5!"), std::invalid_argument);
}

TEST_F(TextsTest, ReadsWhatALinkBrings) {
    // A part without "=" or with more than one keeps its name but gets an empty value. Names that
    // occur twice stay twice, in their order.
    EXPECT_THAT(Utils::ParseQueryString("https://example.com/x?a=1&b&c=2=3&a=4"),
                ElementsAre(Pair("a", "1"), Pair("b", ""), Pair("c", ""), Pair("a", "4")));
}

TEST_F(TextsTest, AnAnswerCanBeReadByPeople) {
    // The keys stay in the order of the text and the umlaut is not escaped.
    EXPECT_EQ(Utils::ConvertJsonString(R"({"b":[1],"a":"ä"})"),
              "{\n    \"b\": [\n        1\n    ],\n    \"a\": \"ä\"\n}");
    // A null comes back exactly as it was given, with its space.
    EXPECT_EQ(Utils::ConvertJsonString(" null"), " null");
    EXPECT_ANY_THROW(Utils::ConvertJsonString(R"({"b":)"));
}

TEST_F(TextsTest, NumbersThatCantBeReadCountAsNothing) {
    // What can't be read becomes 0 and keeps its place in the list, so the later numbers don't
    // move up.
    EXPECT_THAT(StringUtils::StringToIntList("1, -2 ,x,+3"), ElementsAre(1, -2, 0, 3));
    EXPECT_EQ(Errors(), "not a number: \"x\"");
    EXPECT_THAT(StringUtils::StringToIntList(""), ElementsAre());
    EXPECT_EQ(StringUtils::StringToUInt("4294967295"), 4294967295u);
    // A negative number gives 0 instead of wrapping round to a huge one.
    EXPECT_EQ(StringUtils::StringToUInt("-1"), 0u);
    EXPECT_EQ(Errors(), "not a number: \"-1\"");
    EXPECT_EQ(StringUtils::StringToVector3("1, -2.5,3"), Vec3(1, -2.5f, 3));
    // With a part missing the whole vector is zero, not just the last axis.
    EXPECT_EQ(StringUtils::StringToVector3("1,2"), Vec3());
    EXPECT_NE(Errors(), "");
    // Parse itself is strict and throws.
    for (const char* text : {"", "+-5", "1,5", "nan", "-inf"})
        EXPECT_THROW(StringUtils::Parse<double>(text), std::invalid_argument) << text;
}

TEST_F(TextsTest, ReadsNumbersAsPeopleWriteThem) {
    constexpr std::int64_t most = std::numeric_limits<std::int64_t>::max();
    const struct {
        const char* text;
        std::int64_t whole;
        double any;
        float alone;
    } cases[] = {{"", 0, 0, 0},
                 {" -7 ", -7, -7, -7},
                 {" 1,000.0 ", 1000, 1000, 0},
                 {"5-", -5, -5, 0},
                 {"1.5", 0, 1.5, 1.5f},
                 {"2e3", 0, 2000, 2000},
                 {"(5)", 0, -5, 0},
                 {"$1,234.50", 0, 1234.5, 0},
                 {"-5 €", 0, -5, 0},
                 {"+-5", 0, 0, 0},
                 {"5 5", 0, 0, 0},
                 {"nan", 0, 0, 0},
                 {"1e999", 0, 0, 0},
                 {"9223372036854775807", most, 0x1p63, 0x1p63f}};
    for (const auto& [text, whole, any, alone] : cases) {
        EXPECT_EQ(StringExtension::ToLong(text), whole) << text;
        EXPECT_EQ(StringExtension::ToDouble(text), any) << text;
        EXPECT_EQ(StringExtension::ToFloat(text), alone) << text;
    }
    // What doesn't fit is nothing, never some other number.
    EXPECT_EQ(StringExtension::ToByte("255") + StringExtension::ToByte("256"), 255);
    // Two checks in one sum: the first text just fits and the second counts as 0. Had 128 wrapped
    // round to -128, the sum would be -256.
    EXPECT_EQ(StringExtension::ToSbyte("-128") + StringExtension::ToSbyte("128"), -128);
    EXPECT_EQ(StringExtension::ToShort("32,767") + StringExtension::ToShort("32,768"), 32767);
    EXPECT_EQ(StringExtension::ToUShort("65,535") + StringExtension::ToUShort("-1"), 65535);
    EXPECT_EQ(StringExtension::ToInt("-2147483648") + StringExtension::ToInt("2147483648"), -2147483648);
    EXPECT_EQ(StringExtension::ToUInt("4294967295") + StringExtension::ToUInt("4294967296"), 4294967295u);
    EXPECT_EQ(StringExtension::ToULong("18446744073709551615"), ~std::uint64_t(0));

    EXPECT_TRUE(StringExtension::ToBool(" True "));
    for (const char* text : {"", "1", "truely", "false"}) EXPECT_FALSE(StringExtension::ToBool(text)) << text;
    EXPECT_EQ(StringExtension::HexToColor("ff8000"), Colour::Hex(0xff8000));
    // With eight digits the last two are the alpha, not the first.
    EXPECT_EQ(StringExtension::HexToColor("FF800000"), Colour::Hex(0xff8000).WithAlpha(0));
    for (const char* text : {"", "#ff8000", "ff80zz"})
        EXPECT_THROW(StringExtension::HexToColor(text), std::invalid_argument) << text;
}

TEST_F(TextsTest, ACameraStandsWhereItsTextSays) {
    StringUtils::View view;
    EXPECT_TRUE(StringUtils::ParsePosAndRot("1,2,-3;0,90,0;60", view));
    EXPECT_EQ(view.position, Vec3(1, 2, -3));
    EXPECT_EQ(view.turns, Vec3(0, 90, 0));
    EXPECT_EQ(view.fieldOfView, 60);
    // The view still holds the numbers read before. A failed reading must replace them with its
    // defaults, position (1, 1, 1) and field of view 55, and leave nothing half filled.
    for (const char* text : {"", "1,2,3;0,90,0", "1,2,3;0,90,0;wide"}) {
        EXPECT_FALSE(StringUtils::ParsePosAndRot(text, view)) << text;
        EXPECT_EQ(view.position, Vec3(1, 1, 1)) << text;
        EXPECT_EQ(view.fieldOfView, 55) << text;
    }
    // A wrong number of parts fails in silence; only the part that is no number is logged.
    EXPECT_EQ(Errors(), "not a number: \"wide\"");
}

TEST_F(TextsTest, NamesAndWordsTakeTheirForm) {
    const std::pair<const char*, const char*> names[] = {
        {"GAME_EVENT_1", "GameEvent1"}, {"__a_bC", "ABc"}, {"", ""}};
    for (const auto& [upper, camel] : names)
        EXPECT_EQ(StringUtils::UPPER_UNDERLINE_2_UpperCamelCase(upper), camel);
    // The first character may take several bytes, as the umlaut does. Characters without capitals
    // and broken bytes stay as they are.
    const std::pair<const char*, const char*> words[] = {
        {"sofa", "Sofa"}, {"übung", "Übung"}, {"好的", "好的"}, {"\xFFx", "\xFFx"}, {"", ""}};
    for (const auto& [small, large] : words) EXPECT_EQ(TavikUtils::FirstCharToUpper(small), large);
    EXPECT_EQ(StringUtils::GetDummyString(3), "   ");

    const std::pair<std::string, const char*> seen[] = {
        {"Größe 好 ☕", "Größe 好 ☕"}, {std::string("a\0b\n\u200Bc", 8), "abc"}, {"a\xFF\u00E4", "aä"}};
    for (const auto& [text, valid] : seen) EXPECT_EQ(Utils::Validate(text), valid);

    // 50 bytes are 0.049K and would round to 0.0, but what isn't empty shows at least 0.1K. M is
    // the largest unit, so 2 to the power of 40 becomes 1048576.0M.
    const std::pair<std::int64_t, const char*> sizes[] = {
        {-1, "0K"}, {0, "0K"}, {50, "0.1K"}, {2048, "2.0K"}, {3 << 19, "1.5M"}, {1LL << 40, "1048576.0M"}};
    for (const auto& [bytes, size] : sizes) EXPECT_EQ(Utils::FormatSize(bytes), size);
    EXPECT_EQ(Utils::GetLevelDisplay(10205), "5");
    EXPECT_EQ(CommonUtils::ConvertDateNumber(7) + CommonUtils::ConvertDateNumber(12), "0712");
    EXPECT_EQ(CommonUtils::ToHexColor(ColorOfLog::lightblue), "add8e6ff");
    // An unknown colour gives opaque black.
    EXPECT_EQ(CommonUtils::ToHexColor(ColorOfLog(-1)), "000000ff");
}

// The builders of paths know the folders that the fixed ones lie in.
TEST_F(TextsTest, APathHasOneForm) {
    EXPECT_EQ(PathManager::CommonTemplate("FriendHead"), PathManager::FriendHeadPath);
    EXPECT_EQ(PathManager::TileTemplates("PropsReward"), PathManager::PropsComponentPath);
    EXPECT_EQ(PathManager::HomeTemplates("Mat"),
              PathManager::TovelingTemplatePrefix + std::string("Home/Mat"));
    EXPECT_EQ(PathManager::RoomMaterial(3), "RoomRes/Materials/Room3");
}

// As md5sum and sha1sum write them.
TEST_F(TextsTest, DigestsAreThoseThatOthersKnow) {
    EXPECT_EQ(Utils::GetMD5Hash(""), "D41D8CD98F00B204E9800998ECF8427E");
    EXPECT_EQ(Utils::GetMD5Hash("abc"), "900150983CD24FB0D6963F7D28E17F72");
    // Each character outside ASCII is hashed as one question mark, however many bytes it has.
    // Names that differ in such characters alone therefore share a digest.
    EXPECT_EQ(Utils::GetMD5Hash("Größe"), Utils::GetMD5Hash("Gr??e"));
    EXPECT_EQ(Sha1::HashEx("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    // The same 20 bytes as above, in Base64 instead of hexadecimal digits.
    EXPECT_EQ(Sha1::Hash("abc"), "qZk+NkcGgWq6PiVxeFDCbJzQ2J0=");
}

TEST_F(TextsTest, EmojiGoAndWordsStay) {
    // The first 1 belongs to a keycap emoji and goes with it, while the plain 1 after # stays.
    // Emoji joined from several characters go as a whole, with their joiners and skin tones.
    const std::pair<const char*, const char*> cases[] = {{"Tea for 2 ☕, 好的!", "Tea for 2 , 好的!"},
                                                         {"1️⃣ ❤️ #1", "  #1"},
                                                         {"👩‍🌾👍🏽", ""},
                                                         {"", ""}};
    for (const auto& [text, words] : cases) EXPECT_EQ(Utils::ValidateEx(text), words);
    // The second argument is a regular expression for what is to be removed; one that can't be
    // read throws.
    EXPECT_EQ(Utils::RemoveEmoji("a1b22", "[0-9]+"), "ab");
    EXPECT_THROW(Utils::RemoveEmoji("a", "["), std::invalid_argument);
}

TEST_F(TextsTest, WritesNumbersAsPeopleDo) {
    // The C locale has no thousands separator, so the commas have to come from the helper itself.
    setenv("LC_ALL", "C", 1);
    EXPECT_EQ(Utils::FormatNumber(1234567), "1,234,567");
    // Halves go up; rounding to the even neighbour would give 1,234.
    EXPECT_EQ(Utils::FormatNumber(1234.5), "1,235");
    EXPECT_EQ(Utils::FormatMoney(1234.5f), "1234.50");
}

TEST_F(TextsTest, FindsTheSystemsVersion) {
    // For Android the API level counts and not the release, so 33 rather than 13. A name without a
    // number gives zeros.
    const struct {
        const char* name;
        int main, secondary;
    } cases[] = {
        {"Android OS 13 / API-33 (TQ3A.230901.001)", 33, 0}, {"Linux 6.1.0-18", 6, 1}, {"Plan", 0, 0}};
    for (const auto& [name, main, secondary] : cases) {
        EXPECT_EQ(DeviceHelper::VersionOf(name).main, main) << name;
        EXPECT_EQ(DeviceHelper::VersionOf(name).secondary, secondary) << name;
    }
}

// An address may come from a table or a server, and goes to another program.
TEST_F(TextsTest, OnlyPagesMailsAndTheStoreAreOpened) {
    for (const char* good :
         {"https://example.org", "http://example.org", "mailto:a@example.org", "market://details"})
        EXPECT_TRUE(Machine::OpenAddress(good)) << good;
    // A text that starts with a dash could be taken for an option by the program that opens it.
    // Even a space before a good address is refused.
    for (const char* bad : {"", "file:///etc/passwd", "-version", "/bin/sh", " https://example.org"})
        EXPECT_FALSE(Machine::OpenAddress(bad)) << bad;
    // Escaping goes byte by byte, so ß becomes two groups; a space is %20 and not a plus.
    EXPECT_EQ(Http::Escape("a-1 b&c\nß"), "a-1%20b%26c%0A%C3%9F");
}

TEST_F(TextsTest, AnAnimationsWordReachesAllWhoWaitForIt) {
    SceneObject& chest = SceneObject::Make("Chest");
    // GetReceiver is asked anew each time, yet both callbacks are kept for the same chest and run
    // in the order they were hooked.
    for (const char* name : {"Lid", "Coins"})
        CommonMessageReceiver::GetReceiver(chest).HookAniCB("Open", [name] { Recorder::Say(name); });
    // A null callback is reported and not kept, so the "Open" below doesn't try to call it.
    CommonMessageReceiver::GetReceiver(chest).HookAniCB("Open", nullptr);
    EXPECT_EQ(Errors(), "hook a null callback for Open");

    chest.Call("OnAnimationEvent", "Open");
    // Nobody waits for this word, and it passes without an effect.
    chest.Call("OnAnimationEvent", "Close");
    EXPECT_EQ(Recorder::Said(), "Lid Coins");
}

}  // namespace
