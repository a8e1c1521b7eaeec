/*
 * Checks how the server settings are put together from the game's own table and a file of the
 * player's, whose values win. With writes the player's file, points Settings to it and reads
 * everything anew, so a call doesn't depend on the one before. The tests look at the addresses and
 * timeouts that come out, at the lines logged, or at the UsageError that ends the start.
 */
#include "config/ConfigurationController.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <fstream>

#include "engine/data/Settings.h"
#include "engine/system/Program.h"
#include "support/World.h"

namespace {

class ServerSettingsTest : public WorldTest {
protected:
    ServerSettingsTest() {
        // Leaves out the release timeout and the beta file server, so that the tests can see what
        // stands in for them. The secrets are all the same word, so one search finds any of them
        // in a message.
        files["Settings/ConfigurationController"] =
            R"({"version": "RELEASE", "API_Server_URL_Release": "https://play", "API_Server_URL_Beta": "https://try",
                "API_Server_Secret_Release": "hush", "API_Server_Secret_Beta": "hush",
                "Res_Server_URL_Release": "https://files", "API_Server_Timeout_Beta": 3,
                "AndroidKeyStorePass": "hush"})";
    }
    ~ServerSettingsTest() override { std::filesystem::remove(file_); }

    ConfigurationController With(const std::string& own) const {
        // The stream is closed at the end of the statement, before the file is read.
        std::ofstream(file_) << own;
        Settings::SetFiles({file_});
        return ConfigurationController::Read();
    }

private:
    // The process number keeps tests that run side by side from writing to the same file.
    const std::filesystem::path file_ = testing::TempDir() + "own settings " + std::to_string(getpid());
};

TEST_F(ServerSettingsTest, TheVersionChoosesTheServers) {
    const auto release = With("{}");
    // The file server's address gets a slash at its end, the API server's doesn't.
    EXPECT_EQ(release.APIServerURL() + " " + release.ResServerURL(), "https://play https://files/");
    // No release timeout is given, so this is the default.
    EXPECT_EQ(release.APIServerTimeout(), 15);
    // Both versions take the beta values. There is no beta file server, so nothing follows the
    // blank, not even a slash.
    for (const char* version : {"DEBUG", "LOCAL"}) {
        const auto beta = With(std::string(R"({"version": ")") + version + "\"}");
        EXPECT_EQ(beta.APIServerURL() + " " + beta.ResServerURL(), "https://try ");
        EXPECT_EQ(beta.APIServerTimeout(), 3);
    }
}

TEST_F(ServerSettingsTest, AWrongValueIsNamedAndNoSecretWithIt) {
    // A wrong number beside a secret, a secret of the wrong kind, and a text that breaks off
    // within the secret: the message must name the file each time, but never quote the value.
    for (const char* own :
         {R"({"API_Server_Secret_Release": "hush", "API_Server_Timeout_Release": "soon"})",
          R"({"API_Server_Secret_Release": ["hush"]})", R"({"API_Server_Secret_Release": "hush)"}) {
        try {
            With(own);
            ADD_FAILURE() << own;
        } catch (const UsageError& error) {
            const std::string line = error.what();
            EXPECT_NE(line.find("own settings"), line.npos);
            EXPECT_EQ(line.find("hush"), line.npos) << line;
            // Only the first text has a fault in a timeout, so the exact ending is asked for there
            // alone.
            if (line.find("Timeout") != line.npos)
                EXPECT_TRUE(line.ends_with("API_Server_Timeout_Release: a whole number is expected")) << line;
        }
    }
}

// A slip in an address would let him play offline for ever, without a line.
TEST_F(ServerSettingsTest, ANameThatNobodyAsksForIsTold) {
    // Only the small r in "release" is told. The other two names are known, so exactly one line is
    // expected.
    With(R"({"Res_Server_URL_release": "https://files", "version": "RELEASE", "LocalAds": "Play"})");
    EXPECT_THAT(Lines(),
                testing::ElementsAre(testing::EndsWith(": Res_Server_URL_release: is not known here")));
}

// The player's own file is his to mend, so he is told of it. The game's own ones can't keep him from playing.
TEST_F(ServerSettingsTest, AFileThatCantBeReadEndsTheStartOnlyIfItIsThePlayers) {
    // A missing file and a folder are told alike. The try is the body of the loop, so each path
    // has its own catch.
    for (const std::string& none : {testing::TempDir() + "nothing here", testing::TempDir()}) try {
            Settings::SetFiles({none});
            ADD_FAILURE() << none;
        } catch (const UsageError& error) {
            EXPECT_EQ(error.what(), none + ": can't be read");
        }
    files["Settings/ConfigurationController"] = "{\"v";
    // The game's table breaks off, yet reading goes on, and the 4 comes from the player's file
    // alone.
    EXPECT_EQ(With(R"({"version": "LOCAL", "API_Server_Timeout_Beta": 4})").APIServerTimeout(), 4);
    Forgive(testing::StartsWith("Settings/ConfigurationController: line 1"));
}

TEST_F(ServerSettingsTest, WhatOthersMustNotReadOrChangeTravelsSafely) {
    // Plain http is accepted only for the device itself, with or without a port. The whole host
    // counts, not how the address begins: what stands before an @ is a user name, and the host
    // follows it.
    const std::pair<const char*, const char*> cases[] = {
        {"https://play.example.org", ""},
        {"http://127.0.0.1:8000", ""},
        {"http://localhost", ""},
        {"http://[::1]:8000", ""},
        {"http://play.example.org", "https is needed"},
        {"http://127.example.org", "https is needed"},
        {"http://127.0.0.1@example.org", "https is needed"},
        {"ftp://127.0.0.1", "https is needed"},
        {"play.example.org", "https is needed"},
        {"https://play.example.org\", \"API_Server_Secret_Release\": \"",
         "Secret_Release: the server needs one"},
    };
    for (const auto& [address, fault] : cases) {
        std::string line;
        try {
            // The last address closes its own quote and brings a second field along, so that case
            // changes the secret as well.
            With(std::string(R"({"API_Server_URL_Release": ")") + address + "\"}");
        } catch (const UsageError& error) {
            line = error.what();
        }
        // An empty fault is found in any line, so for good addresses only the next check decides:
        // no line at all may have come.
        EXPECT_THAT(line, testing::HasSubstr(fault)) << address;
        EXPECT_EQ(line.empty(), !*fault) << address;
    }
    // The file server is held to https too.
    EXPECT_THROW(With(R"({"Res_Server_URL_Release": "http://files.example.org"})"), UsageError);
}

}  // namespace
