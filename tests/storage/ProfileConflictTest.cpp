/*
 * Plays out what happens to a player's progress when the server answers with a different copy from
 * the device's. Begin sets the device's versions and signs a new player in, Differ prepares the
 * conflicting answer, and Fetch or Upload sends the request that meets it and waits for the sync
 * lock to fall. The name then shows whose progress won, and an open ServerProgress that the player
 * must choose. Begin has to come first, and Differ before the request it is meant for.
 */
#include <gmock/gmock.h>

#include "engine/data/Preferences.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/profile.pb.h"
#include "support/OtherDevice.h"
#include "support/Server.h"
#include "util/Utils.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The first three are server texts as they stand. The names `offered`, `grown` and `forgetful`
// only mark rows of the table, which get a text made from the device's own upload instead, and
// `none` leaves the profile out of the answer.
constexpr const char *elsewhere = R"({"StorageCommon": {"name": "elsewhere"}})",
                     *newer = R"({"StorageCommon": {"name": "elsewhere", "pets": [1]}, "StoragePets": {}})",
                     *torn = R"({"StorageCommon": {"name": "els)", *offered = "what this device has offered",
                     *grown = "what has grown out of that", *forgetful = "the same in an older game",
                     *none = "";

// A player whose progress on the server differs from that on this device.
class ProfileConflictTest : public ServerTest {
protected:
    // The device has this version of his progress. What he has done himself is part of `played`, and the
    // server has confirmed `confirmed`.
    void Begin(std::uint64_t confirmed, std::uint64_t played, std::uint64_t version) {
        Restart();
        Preferences::DeleteAll();
        Restart();
        Common().Name = "here";
        Common().DeviceId = "this one";
        std::string marks;  // He has played for months, and only the last hundred sittings are kept.
        for (int sitting = 0; sitting < 100; ++sitting) marks += std::to_string(sitting) + ":0 ";
        Common().Uploads = marks;
        // Set after the fields above, since writing them can count the version up. NotePlay marks
        // play at `played`, and the jump to `version` stands for time without play: with 5, 5, 7
        // he last played at 5 and the device has gone on to 7.
        Manager().LocalVersion = played;
        Manager().NotePlay();
        Manager().LocalVersion = version;
        Manager().SetRemoteVersionACK(confirmed);
        Manager().SetRemoteVersionSYN(confirmed);
        Manager().SaveToLocal();
        Restart();
        AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
        AccountManager::Instance().token = server.LogIn(++player_);  // The server has nothing of him.
        answers.clear();
    }
    // The server may have taken an upload, but its answer is lost.
    std::string Offer() {
        // One upload gets a server error, so the device can't know whether its text arrived. The
        // JSON is taken right after the attempt, to serve as the copy that the server did keep.
        server.Misbehave({.status = 500}, 1, "CUpdateProfile");
        Upload();
        return Manager().ToJson();
    }
    static void PlayOn() {
        Common().Name = "here, later";
        Manager().NotePlay();
    }
    static void Upload() {
        Manager().UploadProfile();
        EXPECT_TRUE(Comes([] { return !Manager().syncLock; }));
    }
    static Profile ProfileOf(const std::string& text, std::uint64_t version, bool force = false) {
        Profile profile;
        profile.set_json(text);
        profile.set_version(version);
        profile.set_force(force);
        return profile;
    }
    // The next question to the server is answered with this copy.
    template <class Answer>
    void Differ(const char* request, const std::string& text, std::uint64_t version, bool force) {
        Answer answer;
        if (!text.empty()) *answer.mutable_profile() = ProfileOf(text, version, force);
        // The server's profile travels as a serialized answer inside the message of the error, and
        // the 1 limits it to a single request of this name.
        server.Misbehave({.code = PROFILE_VERSION_CONFLICTION_ERROR, .message = answer.SerializeAsString()},
                         1, request);
    }
    // The callback's answer is collected in a list because it doesn't come while the player still
    // has to choose.
    void Fetch() {
        Manager().GetOrCreateProfile([this](bool isDone) { answers.push_back(isDone); });
        EXPECT_TRUE(Comes([] { return !Manager().syncLock; }));
    }

    std::vector<bool> answers;

private:
    std::uint64_t player_ = 0;
};

// Each row runs as a fetch and as an upload, and both must end alike. For a device at 5, 9, 9 a
// server copy with version 5 is the confirmed one, so "here" stays. Version 9 with a foreign text
// has his number but not his progress, so he is asked.
TEST_F(ProfileConflictTest, TheFirstLineThatFitsDecides) {
    const struct {
        const char* name;
        std::uint64_t confirmed, played, now;  // The device's versions.
        const char* text;                      // The server's copy.
        std::uint64_t version;
        const char* outcome;
        // Moves to the server's version when its copy is taken, as from 5 to 8, and stays where it
        // was while he is asked.
        std::uint64_t confirmedThen;
        bool force = false, playsOn = false;
    } cases[] = {
        {"marked as the right one", 5, 9, 9, elsewhere, 3, "elsewhere", 3, true},
        {"marked, but torn", 5, 5, 5, torn, 8, "asked", 5, true},
        {"confirmed", 5, 9, 9, elsewhere, 5, "here", 5},
        {"offered", 5, 9, 9, offered, 9, "here, later", 9, false, true},
        {"another one with that number", 5, 9, 9, elsewhere, 9, "asked", 5},
        {"grown out of what was offered", 5, 9, 9, grown, 11, "elsewhere", 11},
        {"the same, but he has played on here", 5, 9, 9, grown, 11, "asked", 5, false, true},
        {"the same, but he has played there in an older game", 5, 9, 9, forgetful, 11, "asked", 5, false,
         true},
        {"where only time has passed since", 5, 9, 9, offered, 11, "here, later", 12, false, true},
        {"newer, and nothing has changed here", 5, 5, 5, elsewhere, 8, "elsewhere", 8},
        {"newer, and only time has passed here", 5, 5, 7, elsewhere, 6, "elsewhere", 6},
        {"newer, and written by a newer game", 5, 5, 5, newer, 8, "elsewhere", 8},
        {"newer, but torn", 5, 5, 5, torn, 8, "asked", 5},
        {"newer, but he has played here", 5, 7, 7, elsewhere, 8, "asked", 5},
        {"older", 5, 5, 5, elsewhere, 3, "asked", 5},
        {"newer, and he has never played here", 0, 0, 3, elsewhere, 8, "elsewhere", 8},
        {"newer, and he has played here without a server", 0, 2, 3, elsewhere, 8, "asked", 0},
        {"not there", 5, 5, 5, none, 0, "here", 5},
    };
    for (const auto& one : cases) {
        for (const bool fetches : {true, false}) {
            SCOPED_TRACE(std::string(fetches ? "fetch: " : "upload: ") + one.name);
            Begin(one.confirmed, one.played, one.now);
            std::string text = one.text;
            // Offer has to come before PlayOn, or the server's text would already hold the later
            // play. Here the content is compared, but `one.text` below by its address, which works
            // because the rows hold these very constants.
            if (text == offered || text == grown || text == forgetful) {
                text = Offer();
                if (one.text != offered) text = PlayedElsewhere(text, "elsewhere", one.text == forgetful);
            }
            if (one.playsOn) PlayOn();
            if (fetches) {
                Differ<SGetProfile>("CGetProfile", text, one.version, one.force);
                Fetch();
            } else {
                Differ<SUpdateProfile>("CUpdateProfile", text, one.version, one.force);
                Upload();
            }
            const bool isAsked = Manager().ServerProgress() != nullptr;
            EXPECT_EQ(isAsked ? "asked" : Common().Name.Get(), one.outcome);
            EXPECT_EQ(Manager().RemoteVersionACK(), one.confirmedThen);
            // An upload has no callback, and a fetch with an open choice withholds its own.
            // Otherwise it reports once: true if the server had a profile, false for `none`.
            if (!fetches || isAsked)
                EXPECT_THAT(answers, IsEmpty());
            else
                EXPECT_THAT(answers, ElementsAre(text != none));
        }
    }
}

// He has played in an older game, and then looked at his home on one device and played on the other.
TEST_F(ProfileConflictTest, TwoDevicesKnowThatBothHaveGoneOnFromAnOlderGame) {
    Begin(5, 5, 5);
    const std::string older = PlayedElsewhere(Offer(), "elsewhere", true);
    std::string looked;
    // Each device starts afresh and takes the older game's copy. The first then merely tries to
    // upload, and that text is what the second one meets after playing on.
    for (int device = 0; device < 2; ++device) {
        Begin(5, 5, 5);
        Differ<SGetProfile>("CGetProfile", older, 8, false);
        Fetch();
        ASSERT_EQ(Common().Name, "elsewhere");
        if (device == 0) looked = Offer();
    }
    PlayOn();
    // The version 9 is above the 8 that both took, but no play stands behind it, so the play here
    // wins without a question.
    Differ<SUpdateProfile>("CUpdateProfile", looked, 9, false);
    Upload();
    EXPECT_FALSE(Manager().ServerProgress());
    EXPECT_EQ(Common().Name, "here, later");
}

TEST_F(ProfileConflictTest, WithoutUploadsTheDeviceSavesAllTheSame) {
    Begin(5, 5, 5);
    Manager().uploadEnable = false;
    PlayOn();
    bool isSafe = false;
    Manager().AfterSaved([&] { isSafe = true; });
    EXPECT_TRUE(Comes([&] { return isSafe; }));
    Frame(31);
    EXPECT_FALSE(Manager().syncLock);
    Manager().uploadEnable = true;
    // One frame is enough, because the change has been waiting all along. The lock shows that a
    // request has begun.
    Frame();
    EXPECT_TRUE(Manager().syncLock);
}

// Whatever he gives up is kept aside.
TEST_F(ProfileConflictTest, ThePlayersChoiceDecidesTheRest) {
    for (const bool takesServers : {true, false}) {
        Begin(5, 7, 7);
        Differ<SGetProfile>("CGetProfile", elsewhere, 12, false);
        Fetch();
        ASSERT_TRUE(Manager().ServerProgress());
        EXPECT_TRUE(Manager().ResolveProfileConfict(*Manager().ServerProgress(), takesServers));
        EXPECT_THAT(answers, ElementsAre(true));
        EXPECT_EQ(Common().Name, takesServers ? "elsewhere" : "here");
        EXPECT_EQ(Manager().RemoteVersionACK(), 12u);
        // Taking the server's copy leaves the device level with it at 12. Keeping his own puts it
        // one above, at 13, so that the server still has to hear of it.
        EXPECT_EQ(Manager().LocalVersion, takesServers ? 12u : 13u);
        EXPECT_THAT(Utils::ReadFromLocal("StorageDataReplaced", ""),
                    HasSubstr(takesServers ? "here" : "elsewhere"));
    }
}

TEST_F(ProfileConflictTest, AChoiceThatWasLeftOpenIsAskedAgainBeforeHePlays) {
    Begin(5, 7, 7);
    Differ<SGetProfile>("CGetProfile", elsewhere, 12, false);
    Fetch();
    ASSERT_TRUE(Manager().ServerProgress());
    Frame();
    Restart();
    EXPECT_FALSE(Manager().ServerProgress());
    Differ<SGetProfile>("CGetProfile", elsewhere, 12, false);
    AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
    AccountManager::Instance().token = server.LogIn(100);
    AccountManager::Instance().Login([this](bool isDone) { answers.push_back(isDone); });
    EXPECT_TRUE(Comes([] { return Manager().ServerProgress() != nullptr; }));
    // Signing in isn't reported as done while the choice is open, so whoever waits for it can't
    // let him play yet.
    EXPECT_THAT(answers, IsEmpty());

    Manager().ResolveProfileConfict(*Manager().ServerProgress(), false);
    Restart();
    EXPECT_FALSE(Manager().IsChoiceOpen());
}

// The other device's progress says nothing of this one, and may come from before he has signed in.
TEST_F(ProfileConflictTest, WhoHeIsAndWhereStaysAsItIs) {
    Begin(5, 5, 5);
    Common().FacebookId = "mia";
    Common().PlayerId = 7;
    // This copy has another device's id and no Facebook or player id, so the first must not be
    // replaced and the others must not be emptied.
    Differ<SGetProfile>("CGetProfile", R"({"StorageCommon": {"name": "elsewhere", "deviceId": "that one"}})",
                        8, false);
    Fetch();
    EXPECT_EQ(Common().Name, "elsewhere");
    EXPECT_EQ(Common().DeviceId, "this one");
    EXPECT_EQ(Common().FacebookId, "mia");
    EXPECT_EQ(Common().PlayerId, 7u);
}

// A newer game on another device of his has something more in the tree, in a record and in a record of a map.
TEST_F(ProfileConflictTest, WhatOnlyANewerGameKnowsGoesAlongWithHisProgress) {
    const std::string tree = R"("StoragePets":{"cats":[1,null]})",
                      record = R"("luck":123456789012345678901234)", inMap = R"("scent":"r\u00f4se")";
    const std::string newer = R"({"StorageCommon": {"name": "elsewhere",)" + record +
                              R"(}, "StorageMain": {"homeData": {"rooms": {"1": {"nodes": {"5": {)" + inMap +
                              "}}}}}}," + tree + "}";
    const auto hasAll = testing::AllOf(HasSubstr(tree), HasSubstr(record), HasSubstr(inMap));
    for (const bool takesServers : {true, false}) {
        Begin(5, 5, 5);
        Differ<SGetProfile>("CGetProfile", newer, 8, false);
        Fetch();
        PlayOn();
        Manager().SaveToLocal();
        Restart();
        EXPECT_EQ(Common().Name, "here, later");
        EXPECT_THAT(Manager().ToJson(), hasAll);

        // Both sides have now gone on from the same copy, so he must choose. The conflict is
        // handed over directly, with an empty callback, instead of through a request.
        Manager().OnServerProfileConfict(ProfileOf(PlayedElsewhere(newer, "elsewhere, later"), 12), {});
        ASSERT_TRUE(Manager().ServerProgress());
        EXPECT_TRUE(Manager().ResolveProfileConfict(*Manager().ServerProgress(), takesServers));
        EXPECT_EQ(Common().Name, takesServers ? "elsewhere, later" : "here, later");
        EXPECT_THAT(Manager().ToJson(), hasAll);
        EXPECT_THAT(Utils::ReadFromLocal("StorageData", ""), hasAll);
        EXPECT_THAT(Utils::ReadFromLocal("StorageDataReplaced", ""), hasAll);
    }
    Manager().ClearAll();
    EXPECT_THAT(Manager().ToJson(), testing::Not(HasSubstr("StoragePets")));
}

TEST_F(ProfileConflictTest, WhatHadToGiveWayCanBePutBack) {
    Begin(5, 5, 5);
    EXPECT_FALSE(Manager().PutBackReplaced());
    Differ<SGetProfile>("CGetProfile", elsewhere, 8, false);
    Fetch();
    // Putting back is an exchange. The first call brings "here" and sets "elsewhere" aside, and
    // the second brings that one back.
    for (const char* name : {"here", "elsewhere"}) {
        EXPECT_TRUE(Manager().PutBackReplaced());
        EXPECT_EQ(Common().Name, name);
        EXPECT_GT(Manager().LocalVersion, Manager().RemoteVersionACK()) << "the server has to hear of it";
    }
}

TEST_F(ProfileConflictTest, ChangesReachTheServerInTime) {
    Begin(0, 0, 1);
    Fetch();
    Manager().SetRemoteInterval(0);
    EXPECT_EQ(Manager().RemoteInterval(), 30) << "without a pause it would ask all the time";
    Manager().SetRemoteInterval(5);
    // Longer than the interval of 5, so that what is left from the beginning goes out now and
    // isn't mistaken for the change below.
    Frame(6);
    Settles();  // What is new so far arrives.
    server.Requests();
    bool isThere = false;
    const auto isSent = [&] {
        // A hit is kept in `isThere`, because the check is polled and a later list need not name
        // the upload again.
        return isThere |= std::ranges::count(server.Requests(), "CUpdateProfile") > 0;
    };
    Common().Name = "Ada";
    Frame(4);
    Settles();
    EXPECT_FALSE(isSent());
    Frame(2);
    EXPECT_TRUE(Comes(isSent));

    Settles();
    server.Requests();
    // Forgets the upload of "Ada", or the last check would hold without a new one.
    isThere = false;
    Common().Name = "Eva";
    EXPECT_FALSE(Manager().SayFarewell()) << "what is new goes out before the game ends";
    EXPECT_TRUE(Comes([] { return Manager().SayFarewell(); }));
    EXPECT_TRUE(isSent());
}

}  // namespace
