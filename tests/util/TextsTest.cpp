#include <gmock/gmock.h>
#include <stdlib.h>

#include "engine/system/Machine.h"
#include "network/DeviceHelper.h"
#include "support/World.h"
#include "util/CommonMessageReceiver.h"
#include "util/CommonUtils.h"
#include "util/StringExtension.h"
#include "util/StringUtils.h"
#include "util/Utils.h"

using testing::ElementsAre;
using testing::Pair;

namespace {

using TextsTest = WorldTest;

TEST_F(TextsTest, KnowsAnAddress) {
    for (const char* good : {"ann@example.com", "  a.b-c_d@mail.example.org\n", "1@22.info"})
        EXPECT_TRUE(CommonUtils::IsEmail(good)) << good;
    for (const char* bad :
         {"", "ann", "ann@example", "ann@.com", "ann@e.com", ".ann@example.com", "ann.@example.com",
          "ann@example.c", "ann@example.abcdefghij", "ann@ex ample.com", "a@b@example.com"})
        EXPECT_FALSE(CommonUtils::IsEmail(bad)) << bad;
}

TEST_F(TextsTest, APlayersNumberComesBackFromItsText) {
    for (const std::uint64_t id : {std::uint64_t(0), std::uint64_t(123456789), ~std::uint64_t(0)})
        EXPECT_EQ(Utils::StringToPlayerId(Utils::PlayerIdToString(id)), id);
    EXPECT_EQ(Utils::PlayerIdToString(1), "b2c3d5");  // Known to the support.
    EXPECT_THROW(Utils::StringToPlayerId("b2c3d5!"), std::invalid_argument);
}

TEST_F(TextsTest, ReadsWhatALinkBrings) {
    EXPECT_THAT(Utils::ParseQueryString("https://example.com/x?a=1&b&c=2=3&a=4"),
                ElementsAre(Pair("a", "1"), Pair("b", ""), Pair("c", ""), Pair("a", "4")));
}

TEST_F(TextsTest, AnAnswerCanBeReadByPeople) {
    EXPECT_EQ(Utils::ConvertJsonString(R"({"b":[1],"a":"ä"})"),
              "{\n    \"b\": [\n        1\n    ],\n    \"a\": \"ä\"\n}");
    EXPECT_EQ(Utils::ConvertJsonString(" null"), " null");
    EXPECT_ANY_THROW(Utils::ConvertJsonString(R"({"b":)"));
}

TEST_F(TextsTest, NumbersThatCantBeReadCountAsNothing) {
    EXPECT_THAT(StringUtils::StringToIntList("1, -2 ,x,+3"), ElementsAre(1, -2, 0, 3));
    EXPECT_EQ(Errors(), "not a number: \"x\"");
    EXPECT_THAT(StringUtils::StringToIntList(""), ElementsAre());

    EXPECT_EQ(StringExtension::ToInt(" 1,000.0 "), 1000);
    EXPECT_EQ(StringExtension::ToInt("5-"), -5);
    EXPECT_EQ(StringExtension::ToInt("1.5"), 0);
    EXPECT_EQ(StringExtension::ToByte("256"), 0);
}

TEST_F(TextsTest, EmojiGoAndWordsStay) {
    const std::pair<const char*, const char*> cases[] = {{"Tea for 2 ☕, 好的!", "Tea for 2 , 好的!"},
                                                         {"1️⃣ ❤️ #1", "  #1"},
                                                         {"👩‍🌾👍🏽", ""},
                                                         {"", ""}};
    for (const auto& [text, words] : cases) EXPECT_EQ(Utils::ValidateEx(text), words);
    EXPECT_EQ(Utils::RemoveEmoji("a1b22", "[0-9]+"), "ab");
    EXPECT_THROW(Utils::RemoveEmoji("a", "["), std::invalid_argument);
}

TEST_F(TextsTest, WritesNumbersAsPeopleDo) {
    setenv("LC_ALL", "C", 1);
    EXPECT_EQ(Utils::FormatNumber(1234567), "1,234,567");
    EXPECT_EQ(Utils::FormatNumber(1234.5), "1,235");
    EXPECT_EQ(Utils::FormatMoney(1234.5f), "1234.50");
}

TEST_F(TextsTest, FindsTheSystemsVersion) {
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
    for (const char* bad : {"", "file:///etc/passwd", "-version", "/bin/sh", " https://example.org"})
        EXPECT_FALSE(Machine::OpenAddress(bad)) << bad;
    EXPECT_EQ(StringUtils::EscapeForAddress("a-1 b&c\nß"), "a-1%20b%26c%0A%C3%9F");
}

TEST_F(TextsTest, AnAnimationsWordReachesAllWhoWaitForIt) {
    SceneObject& chest = SceneObject::Make("Chest");
    for (const char* name : {"Lid", "Coins"})
        CommonMessageReceiver::GetReceiver(chest).HookAniCB("Open", [name] { Recorder::Say(name); });
    CommonMessageReceiver::GetReceiver(chest).HookAniCB("Open", nullptr);
    EXPECT_EQ(Errors(), "hook a null callback for Open");

    chest.Call("OnAnimationEvent", "Open");
    chest.Call("OnAnimationEvent", "Close");
    EXPECT_EQ(Recorder::Said(), "Lid Coins");
}

}  // namespace
