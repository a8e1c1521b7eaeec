/*
 * Sets the environment, the network or the size of the renderer's target, then checks the words
 * and the screen class that DeviceHelper derives from them when it is asked again.
 */
#include "network/DeviceHelper.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/draw/Renderer.h"
#include "engine/system/Program.h"
#include "support/Saves.h"

namespace {

class DeviceHelperTest : public SaveTest {};

TEST_F(DeviceHelperTest, NamesThePlayersLanguage) {
    // Encodings and script tags are cut off before the lookup. fil and the begin like the
    // two-letter codes fi and th, so a match on two letters could name a wrong language.
    const std::pair<const char*, const char*> cases[] = {
        {"de_DE.UTF-8", "German"}, {"pt_BR", "Portuguese"},     {"ja", "Japanese"}, {"zh-Hans", "Chinese"},
        {"fil_PH", "Unknown"},     {"the_NP.UTF-8", "Unknown"}, {"C", "Unknown"},   {"sr@latin", "Unknown"}};
    for (const auto& [system, language] : cases) {
        setenv("LC_ALL", system, 1);
        EXPECT_EQ(DeviceHelper::GetLanguage(), language) << system;
        EXPECT_EQ(DeviceHelper::GetCountry() + DeviceHelper::GetRegion(), std::string(language) + language);
    }
}

TEST_F(DeviceHelperTest, TellsTheServerWhereTheDeviceStandsAndWhatItReaches) {
    for (const auto& [zone, name] :
         {std::pair("Europe/Berlin", "CET"), {"Asia/Tokyo", "JST"}, {"UTC", "UTC"}}) {
        // CET is expected all year round, so the summer name CEST wouldn't do.
        setenv("TZ", zone, 1);
        EXPECT_EQ(DeviceHelper::GetTimezone(), name);
    }
    using Program::Reachability;
    for (const auto& [network, name] : {std::pair(Reachability::None, "NoNetwork"),
                                        {Reachability::MobileData, "Cellular"},
                                        {Reachability::LocalNetwork, "Wifi"}}) {
        Program::SetNetwork(network);
        EXPECT_EQ(DeviceHelper::GetNetworkName(), name);
    }
}

TEST_F(DeviceHelperTest, AScreenIsWideUpToThreeToTwo) {
    // The limit itself counts as wide: 1200 / 800 is exactly 1.5, while 1365 / 768 is about 1.78.
    // Upright, 768 / 1024 is 0.75.
    for (const auto& [size, isWide] : {std::pair(Vec2(1024, 768), true),
                                       {Vec2(1200, 800), true},
                                       {Vec2(1365, 768), false},
                                       {Vec2(768, 1024), true}}) {
        Renderer::Choose(Renderer::Target::Nothing, int(size.x), int(size.y));
        EXPECT_EQ(DeviceHelper::IsWideScreenDevice(), isWide) << size.x;
    }
}

}  // namespace
