/*
 * Runs the check of the installed files against a game packed for the test and a resource server,
 * and judges it by the text that it shows. A test may first damage the package, the server or what
 * the bundles hold; Check then plays until the verdict stands in the log. Faults reduces that log
 * to its red lines, and Bundles tells what the player is left with. The server's bundles are
 * copied in the constructor, so later damage to the package doesn't reach them.
 */
#include "game/loading/AssetCheck.h"

#include <gmock/gmock.h>

#include <sstream>

#include "engine/objects/Scenes.h"
#include "engine/objects/Template.h"
#include "engine/ui/Button.h"
#include "gameserver/ResourceServer.h"
#include "support/PackedWorld.h"

namespace fs = std::filesystem;

namespace {

using testing::HasSubstr;
using testing::UnorderedElementsAre;

// A game that is installed, and a resource server that offers the same bundles.
class AssetCheckTest : public PackedWorldTest {
protected:
    // A request path, with a leading slash. Where it names a file, + 1 skips the slash, because
    // joining an absolute path to a folder would discard the folder.
    static constexpr const char* versionFile = "/android/Version.1.txt";

    // The server is a member and so exists before this body runs, which lets the settings name its
    // address although its folder is filled only at the end.
    AssetCheckTest() {
        WriteWhole(content / "Settings/ConfigurationController.json",
                   R"({"version": "RELEASE", "Res_Server_URL_Release": ")" + server.Address() + "\"}");
        files["Scenes/AssetCheck"] = ReadWhole("content/templates/Scenes/AssetCheck.json");
        Build("built", {{"UI", {{"a.json", "1"}, {"shop.template.json", R"({"Button": {}})"}}},
                        {"Rooms", {{"a.json", "2"}}}});
        Install();
        fs::create_directories(content / "server/android");
        fs::copy(content / "android", content / "server/android/v1_0_0", fs::copy_options::recursive);
        fs::copy(content / "versionfile/Version.json", content / "server" / (versionFile + 1));
    }

    // The whole log, from the moment when the check begins to its verdict.
    static std::string Check() {
        AssetCheck::CheckStart();
        std::string log;
        // Both verdicts, success and fail, end in these characters, so either ends the wait. If
        // none comes, the expectation fails and the log so far is returned.
        EXPECT_TRUE(Comes([&] {
            if (const SceneObject* check = SceneObject::FindActive("Check"))
                log = check->Get<AssetCheck>()->text->text;
            return log.ends_with("!!!</color>\n");
        }));
        return log;
    }
    // The red lines of a log.
    static std::vector<std::string> Faults(const std::string& log) {
        constexpr std::string_view red = "<color=#880000FF>", end = "</color>";
        std::vector<std::string> faults;
        std::istringstream lines(log);
        // The red line of the verdict fail!!! has 32 characters; without the 17 of the opening tag
        // and the 8 of the closing one, 7 remain. This needs a line that ends with its closing
        // tag.
        for (std::string line; std::getline(lines, line);)
            if (line.starts_with(red))
                faults.push_back(line.substr(red.size(), line.size() - red.size() - end.size()));
        return faults;
    }

    ResourceServer server{content / "server"};
};

TEST_F(AssetCheckTest, WhatIsWholeSucceeds) {
    WriteWhole(Mine("left.txt"), "from long ago");
    const std::string log = Check();
    EXPECT_THAT(log, HasSubstr("copy progress：0.0%\ncopy progress：100.0%\ncopy initpackage done\n"));
    EXPECT_THAT(log,
                HasSubstr("download progress：0.0%\ndownload progress：100.0%\ndownload all asset done\n"));
    EXPECT_THAT(log, HasSubstr("check all asset done\n<color=#00FF00FF>success!!!"));
    EXPECT_EQ(Bundles(), "rooms=2 ui=1");
    EXPECT_FALSE(fs::exists(Mine("left.txt")));
}

TEST_F(AssetCheckTest, ASilentServerCostsThePlayerNothing) {
    server.SetFault(versionFile, {.drops = true});
    EXPECT_THAT(Faults(Check()), UnorderedElementsAre(HasSubstr("Server unreachable?"), "fail!!!"));
    EXPECT_EQ(Bundles(), "rooms=2 ui=1");
    EXPECT_TRUE(fs::exists(Mine("Version.txt")));
}

TEST_F(AssetCheckTest, AServerWithoutBundlesIsSoonChecked) {
    WriteWhole(content / "server" / (versionFile + 1), R"({"Version": "v2_0", "ResGroups": {"All": {}}})");
    EXPECT_THAT(Check(), HasSubstr("success!!!"));
}

// ui.ab fails to load once, since the server still has a whole copy to replace it. rooms.ab can be
// neither copied nor downloaded, so its loading message is expected twice and only ui=1 remains.
TEST_F(AssetCheckTest, EachFaultIsARedLineAndTheCheckGoesOn) {
    WriteWhole(Packed("ui.ab"), "damaged");
    fs::remove(Packed("rooms.ab"));
    server.SetFault("/android/v1_0_0/rooms.ab", {.status = 404});
    EXPECT_THAT(Faults(Check()),
                UnorderedElementsAre(HasSubstr("ui.ab md5 not equal version record"),
                                     "can not load bundle file : ui.ab",
                                     testing::AllOf(HasSubstr("can not copy file"), HasSubstr("rooms.ab")),
                                     "can not load bundle file : rooms.ab",
                                     "can not download : " + server.Address("/android/v1_0_0/rooms.ab"),
                                     "can not load bundle file : rooms.ab", "fail!!!"));
    EXPECT_EQ(Bundles(), "ui=1");
}

TEST_F(AssetCheckTest, TemplatesOfANewerGameAreNamed) {
    Build("newer", {{"UI", {{"shop.template.json", R"({"children": [{"name": "Sofa", "Later": {}}]})"}}}});
    Restart();
    Install();
    EXPECT_THAT(Faults(Check()),
                UnorderedElementsAre("shop prefab exist null component in bundle ：ui.ab", "fail!!!"));
}

TEST_F(AssetCheckTest, WhatCannotBeLoadedIsNamed) {
    // Five files go into Rooms and four are named: the empty notes.txt counts as loaded.
    Build("broken", {{"UI", {{"a.json", "1"}}},
                     {"Rooms",
                      {{"sofa.webp", "no picture"},
                       {"lamp.png", "\x89PNG"},
                       {"prices.json", R"({"all": [)"},
                       {"click.ogg", "no sound"},
                       {"notes.txt", ""}}}});
    Restart();
    Install();
    EXPECT_THAT(Faults(Check()),
                UnorderedElementsAre("null in bundle load : rooms.ab, sofa.webp",
                                     "null in bundle load : rooms.ab, lamp.png",
                                     "null in bundle load : rooms.ab, prices.json",
                                     "null in bundle load : rooms.ab, click.ogg", "fail!!!"));
}

TEST_F(AssetCheckTest, WhatPlayersGetByWithIsNamedAndNoFault) {
    // The second resource has a word for its id. That gives a yellow line, which Faults would pass
    // over, and the verdict is still success. Rows are counted from 1.
    Build("slip",
          {{"Configs/Home",
            {{"globaldata.json",
              R"({"global": [{}], "resource": [{"id": 1, "image": 5}, {"id": "x"}], "boosts": []})"}}}});
    Restart();
    Install();
    const std::string log = Check();
    EXPECT_THAT(log, HasSubstr("<color=#CCCC00FF>configs/home/globaldata: resource, row 2: id: "));
    EXPECT_THAT(log, HasSubstr("success!!!"));
}

TEST_F(AssetCheckTest, ThreeRoundsOfSevenTapsLeadThere) {
    files["Title"] = R"({"EnterAssetCheck": {"left": "Left", "right": "Right"},
        "children": [{"name": "Left", "Button": {}}, {"name": "Right", "Button": {}}]})";
    SceneObject& title = *Templates::Create("Title");
    for (int tap = 0; tap < 21; ++tap) {
        // The frame comes before the expectation, so each round sees what the taps of the round
        // before have done: after 20 pairs of taps no scene is open yet, and only the 21st pair,
        // three times seven, opens one.
        Frame();
        EXPECT_EQ(Scenes::Current(), "") << tap;
        for (const char* side : {"Left", "Right"}) title.GetAt<Button>(side)->Tap();
    }
    Frame();
    EXPECT_EQ(Scenes::Current(), "AssetCheck");
}

}  // namespace
