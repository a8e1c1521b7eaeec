/*
 * Opens links through the handler that Program::LinkOpened() returns and checks what becomes of
 * them. The first test listens for DeepLinkEvent and writes route and parameters into one string,
 * so that a link and its result fit into one row of a table. The second opens a link inside a
 * level and looks at the refusal which DeepLinkModel then holds.
 */
#include "plugins/DeepLinkPlugin.h"

#include <gmock/gmock.h>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/system/Program.h"
#include "social/DeepLinkModel.h"
#include "support/Levels.h"
#include "support/Saves.h"

namespace {

using DeepLinkPluginTest = SaveTest;

// Links come from mails, pages and other programs, each of which may have added something.
TEST_F(DeepLinkPluginTest, ALinkTellsTheRunningGameWhatItBrings) {
    std::string told;
    EventManager::Instance().Subscribe<DeepLinkEvent>([&](const DeepLinkEvent& link) {
        told = link.route;
        // The space stands before each pair, so a link without a route gives " couponId=B". The
        // same row shows that the later of two equal names wins.
        for (const auto& [name, value] : link.rawData) told += " " + name + "=" + value;
    });
    DeepLinkPlugin::Instance().Init();
    const std::pair<const char*, const char*> cases[] = {
        {"rovanti://open?route=coupon&couponId=WELCOME", "coupon couponId=WELCOME route=coupon"},
        {"https://example.org/go?route=coupon&couponId=WELCOME#top", "coupon couponId=WELCOME route=coupon"},
        {"rovanti://open?couponId=A&couponId=B", " couponId=B"},
        {"rovanti://open", ""},
        {"rovanti://open?", ""},
        {"rovanti://open#why?route=coupon", ""},
        {"", ""}};
    for (const auto& [link, brought] : cases) {
        told.clear();
        // The handler is fetched anew for each link, after Init() has run.
        Program::LinkOpened()(link);
        EXPECT_EQ(told, brought) << link;
    }
    EXPECT_THAT(Lines(), testing::Each(testing::Not(testing::HasSubstr("WELCOME"))))
        << "whoever reads the log could use it";
}

using LinkInGameTest = LevelTest;

TEST_F(LinkInGameTest, WhereNoServerKnowsCouponsThePlayerIsToldSo) {
    Program::LinkOpened()("rovanti://open?route=coupon&couponId=WELCOME");
    Play(0.1f);
    EXPECT_TRUE(DeepLinkModel::Instance().IsRefused);
}

}  // namespace
