/*
 * Checks how the outside services of a game are chosen, started and reported. An encrypted text
 * names them, PluginsInfoManager turns it into a PluginConfigInfo, and SDK::Start runs the
 * starters which that info asks for. The first tests try these steps one at a time with starters
 * and texts of their own; the last two run a whole game with local services switched on. The
 * settings are shared by the whole process, so they have to be in place before the code under test
 * reads them.
 */
#include "plugins/SDK.h"

#include <gmock/gmock.h>

#include <fstream>
#include <stdexcept>

#include "engine/data/Settings.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/EncryptDecrypt.h"
#include "plugins/PluginsInfoManager.h"
#include "social/spare/GooglePlayReviewManager.h"
#include "support/Game.h"
#include "support/Saves.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "ui/spare/HapticsManager.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The stream is a temporary, so it is closed and its text written out before SetFiles gets the
// name. The file is removed right after that call, so the settings have to be read within it. The
// process number in the name keeps tests that run side by side from overwriting each other's file.
void Use(const std::string& settings) {
    const std::string file = testing::TempDir() + "services " + std::to_string(getpid());
    std::ofstream(file) << settings;
    Settings::SetFiles({file});
    std::filesystem::remove(file);
}

using SDKTest = SaveTest;

TEST_F(SDKTest, OneThatFailsCostsNobodyButItself) {
    std::string started;
    // Each starter adds its own letter, so the string shows which ones ran and in what order.
    const auto starts = [&](char name) { return [&started, name] { started += name; }; };
    const auto fails = [] { throw std::runtime_error("no connection"); };
    PluginConfigInfo used;
    used.m_Map.FireBase.emplace();
    used.m_Map.FaceBook.emplace();
    used.m_Map.MAX.emplace();
    // The starter without a name runs although the settings don't mention it, hence the a.
    // FireBase throws, and its line is the given beginning plus the text of the exception; MAX
    // still follows with c. FaceBook is asked for but has an empty function, which costs a line,
    // while Adjust isn't asked for and is passed over silently.
    SDK::Start({{"", "", starts('a')},
                {"FireBase", "the count fails: ", fails},
                {"FaceBook", "", {}},
                {"Adjust", "", starts('b')},
                {"MAX", "", starts('c')}},
               used);
    EXPECT_EQ(started, "ac") << "nobody asked for b";
    EXPECT_THAT(Lines(), ElementsAre("the count fails: no connection",
                                     "FaceBook is named, but this program comes without it"));
    Forgive(HasSubstr("no connection"));
}

TEST_F(SDKTest, SomeLinesCantBeOverlooked) {
    const std::string stars(49, '*'), row = stars + "\n" + stars + "\n";
    SDK::FormatWarning("{0} is {1}", "MAX", "late");
    EXPECT_THAT(Lines(), ElementsAre(HasSubstr(row + "      [Vantor warning]      MAX is late\n" + row)));
    SDK::FormatError("{0}", "no store");
    Forgive(HasSubstr("      [Vantor error]      no store\n"));
}

// The files were made by another program with the same cipher.
TEST_F(SDKTest, WhatNamesThemIsReadOrNamesNobody) {
    Use(R"({"PluginsConfigKey": "sixteen letters!"})");
    const std::string file = "QIedtHw+b5V38M1bvlaNUlQKMMdtXSad6nEwxpDYJ+6qefpLU7ckasNesCnISBll";
    const std::string letters = "schöne Grüße, Привет, こんにちは, 안녕, 🦊";
    // A text is either used, broken or neither. Neither is the one that says "Facebook" with a
    // small b and adds an unknown name: both are ignored without a word. A wrong type inside MAX
    // spoils the whole text, so that FaceBook beside it isn't used either. The letters take two,
    // three and four bytes in UTF-8 and must come through the cipher and the JSON unchanged.
    const struct {
        std::string text;
        bool isUsed = false, isBroken = false;
    } cases[] = {
        {file, true},
        {"pfHS40uFIdNV3wAMs/oYvdRNagmYJPVXCP1OMUBCz0xAHsaobyiMK3KZqtCV2zr1", false, true},  // Another key.
        {file.substr(0, 40), false, true},
        {file.substr(0, 44), false, true},
        {R"({"m_Map": {"FaceBook": {}}})", false, true},
        {EncryptDecrypt::Encrypt(R"({"m_Map": {"FaceBook": {}, "MAX": {"SDKKey": ")" + letters + R"("}}})"),
         true},
        {EncryptDecrypt::Encrypt(R"({"m_Map": {"Facebook": {}, "Unknown": 1}})")},
        {EncryptDecrypt::Encrypt(R"({"m_Map": {"FaceBook": {}, "MAX": {"SDKKey": ["hush"]}}})"), false, true},
        {EncryptDecrypt::Encrypt(R"({"m_Map": {"FaceBook": "hush)"), false, true},
        {EncryptDecrypt::Encrypt("{}")}};
    // Called only to drop what has been logged so far: Lines gives what is new since its last
    // call, and the loop relies on that to tell the cases apart.
    Lines();
    for (const auto& [text, isUsed, isBroken] : cases) {
        files["Settings/PluginsConfig"] = text;
        const PluginConfigInfo info = PluginsInfoManager::LoadPluginConfig(true);
        EXPECT_EQ(info.Has("FaceBook"), isUsed) << text;
        const std::vector<std::string> heard = Lines();
        EXPECT_EQ(heard.empty(), !isBroken) << text;
        // The complaint about a damaged text may quote neither the key, which holds "sixteen", nor
        // the contents, two of which hold "hush".
        for (const char* secret : {"sixteen", "hush"})
            EXPECT_THAT(heard, testing::Each(testing::Not(HasSubstr(secret))));
        // Also catches a MAX left over from the case with the list as its key, since that could
        // not equal the letters.
        if (info.m_Map.MAX) EXPECT_EQ(info.m_Map.MAX->SDKKey, letters);
    }
    Forgive(HasSubstr("Settings/PluginsConfig is damaged"));
    files.erase("Settings/PluginsConfig");
    // A missing file differs from a damaged one: it names nobody and logs nothing.
    EXPECT_FALSE(PluginsInfoManager::LoadPluginConfig(true).Has("FaceBook"));
    EXPECT_FALSE(PluginsInfoManager::LoadPluginConfig(false).Has("FaceBook"));
    EXPECT_THAT(Lines(), IsEmpty()) << "most games have no such service";
}

// A game whose developer has services on his own machine.
struct OwnServices {
    OwnServices() {
        Use(R"({"LocalServices": true, "LocalAttribution": {"network": "Cocoa", "campaign": "Spring"}})");
    }
};
// Bases are constructed in the order written here, so OwnServices sets the settings before
// GameTest is constructed. Swapped, the game could begin without them.
class LocalServicesTest : OwnServices, public GameTest {};

TEST_F(LocalServicesTest, TheyStartOnceAndBeforeTheGameAsks) {
    SDK& services = SDK::Instance();
    EXPECT_TRUE(PluginsInfoManager::Instance().UsePlugin("FaceBook"));
    EXPECT_TRUE(services.loginService);
    // Emptied by hand to see whether the second Initialize fills it again; it must not, as the
    // services have started already.
    services.loginService = nullptr;
    services.Initialize(true);
    EXPECT_FALSE(services.loginService);
    // The attribution isn't there at once as the login service is, so the test has to wait for it.
    ASSERT_TRUE(Comes([&] { return services.adjustPlugin->attributionData.has_value(); }));
    EXPECT_EQ(services.adjustPlugin->attributionData->campaign, "Spring") << "as the settings say";
}

TEST_F(LocalServicesTest, WhatADesktopLacksIsSeen) {
    EXPECT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
    const auto place = [] { return UIRoot::Instance().mRoot->LocalPosition().x; };
    const float before = place();
    HapticsManager::Haptics(HapticTypes::Warning);
    // Until Init has been called a vibration does nothing. Afterwards the whole root shifts
    // sideways instead, at once, and is back in its place a second later.
    EXPECT_EQ(place(), before);
    EXPECT_FALSE(HapticsManager::IsHapticsSupported());
    HapticsManager::Init();
    EXPECT_TRUE(HapticsManager::IsHapticsSupported());
    HapticsManager::Haptics(HapticTypes::Warning);
    EXPECT_NE(place(), before);
    Play(1);
    EXPECT_EQ(place(), before);

    auto& store = GooglePlayReviewManager::Instance();
    store.Prepare();
    store.OpenReview();
    EXPECT_TRUE(Comes([] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIMsgBox); }));
    // One Prepare is good for one question. The second call without another Prepare opens nothing
    // new and logs an error.
    store.OpenReview();
    EXPECT_EQ(Errors(), "the store has no question prepared") << "it has been asked already";
}

}  // namespace
