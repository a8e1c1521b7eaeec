#include <gmock/gmock.h>

#include "engine/data/Preferences.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/profile.pb.h"
#include "support/Server.h"
#include "util/Utils.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char *elsewhere = R"({"StorageCommon": {"name": "elsewhere"}})",
                     *newer = R"({"StorageCommon": {"name": "elsewhere", "pets": [1]}, "StoragePets": {}})",
                     *torn = R"({"StorageCommon": {"name": "els)", *offered = "what this device has offered",
                     *grown = "what has grown out of that", *none = "";

// A player whose progress on the server differs from that on this device.
class ProfileConflictTest : public ServerTest {
protected:
    // The device has read this version of his progress, and the server has confirmed that one.
    void Begin(std::uint64_t version, std::uint64_t confirmed) {
        Restart();
        Preferences::DeleteAll();
        Restart();
        Common().Name = "here";
        Common().DeviceId = "this one";
        Manager().LocalVersion = version;
        Manager().SetRemoteVersionACK(confirmed);
        Manager().SetRemoteVersionSYN(confirmed);
        Manager().SaveToLocal();
        Restart();
        AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
        AccountManager::Instance().token = server.LogIn(7);
        answers.clear();
    }
    // The server takes an upload, and its answer is lost.
    std::string Offer() {
        server.Misbehave({.status = 500}, 1, "CUpdateProfile");
        Upload();
        return Manager().ToJson();
    }
    static void Upload() {
        Manager().UploadProfile();
        EXPECT_TRUE(Comes([] { return !Manager().syncLock; }));
    }
    // The next question to the server is answered with this copy.
    template <class Answer>
    void Differ(const char* request, const std::string& text, std::uint64_t version, bool force) {
        Answer answer;
        if (!text.empty()) {
            answer.mutable_profile()->set_json(text);
            answer.mutable_profile()->set_version(version);
            answer.mutable_profile()->set_force(force);
        }
        server.Misbehave({.code = PROFILE_VERSION_CONFLICTION_ERROR, .message = answer.SerializeAsString()},
                         1, request);
    }
    void Fetch() {
        Manager().GetOrCreateProfile([this](bool isDone) { answers.push_back(isDone); });
        EXPECT_TRUE(Comes([] { return !Manager().syncLock; }));
    }

    std::vector<bool> answers;
};

TEST_F(ProfileConflictTest, TheFirstLineThatFitsDecides) {
    const struct {
        const char* name;
        std::uint64_t read, confirmed, now;  // The device's versions.
        bool hasPlayed;
        const char* text;  // The server's copy.
        std::uint64_t version;
        bool force;
        const char* outcome;
        std::uint64_t confirmedThen;
    } cases[] = {
        {"marked as the right one", 5, 5, 9, true, elsewhere, 3, true, "elsewhere", 3},
        {"marked, but torn", 5, 5, 5, false, torn, 8, true, "asked", 5},
        {"confirmed", 5, 5, 9, true, elsewhere, 5, false, "here", 5},
        {"offered, and the answer was lost", 5, 5, 9, true, offered, 9, false, "here, later", 9},
        {"another one with that number", 5, 5, 9, true, elsewhere, 9, false, "asked", 5},
        {"grown out of that, and nothing has changed here", 5, 5, 9, false, grown, 11, false, "elsewhere",
         11},
        {"grown out of that, but he has played here since", 5, 5, 9, true, grown, 11, false, "asked", 9},
        {"newer, and nothing has changed here", 5, 5, 5, true, elsewhere, 8, false, "elsewhere", 8},
        {"newer, and only time has passed here", 5, 5, 7, false, elsewhere, 6, false, "elsewhere", 6},
        {"newer, and written by a newer game", 5, 5, 5, false, newer, 8, false, "elsewhere", 8},
        {"newer, but torn", 5, 5, 5, false, torn, 8, false, "asked", 5},
        {"newer, but he has played here since", 5, 5, 7, true, elsewhere, 8, false, "asked", 5},
        {"newer, but he had played here before", 7, 5, 7, false, elsewhere, 8, false, "asked", 5},
        {"older", 5, 5, 5, false, elsewhere, 3, false, "asked", 5},
        {"newer than none at all", 0, 0, 0, false, elsewhere, 8, false, "asked", 0},
        {"not there", 5, 5, 5, false, none, 0, false, "here", 5},
    };
    for (const auto& one : cases) {
        for (const bool fetches : {true, false}) {
            SCOPED_TRACE(std::string(fetches ? "fetch: " : "upload: ") + one.name);
            Begin(one.read, one.confirmed);
            Manager().LocalVersion = one.now;
            Manager().HasPlayed = one.hasPlayed;
            std::string text = one.text;
            if (text == offered || text == grown) {
                text = Offer();
                if (one.text == grown) text.replace(text.find("here"), 4, "elsewhere");
                if (one.hasPlayed) Common().Name = "here, later";
            }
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
            if (!fetches || isAsked)
                EXPECT_THAT(answers, IsEmpty());
            else
                EXPECT_THAT(answers, ElementsAre(text != none));
        }
    }
}

// Whatever he gives up is kept aside.
TEST_F(ProfileConflictTest, ThePlayersChoiceDecidesTheRest) {
    for (const bool takesServers : {true, false}) {
        Begin(7, 5);
        Differ<SGetProfile>("CGetProfile", elsewhere, 12, false);
        Fetch();
        ASSERT_TRUE(Manager().ServerProgress());
        EXPECT_TRUE(Manager().ResolveProfileConfict(*Manager().ServerProgress(), takesServers));
        EXPECT_THAT(answers, ElementsAre(true));
        EXPECT_EQ(Common().Name, takesServers ? "elsewhere" : "here");
        EXPECT_EQ(Manager().RemoteVersionACK(), 12u);
        EXPECT_EQ(Manager().LocalVersion, takesServers ? 12u : 13u);
        EXPECT_THAT(Utils::ReadFromLocal("StorageDataReplaced", ""),
                    HasSubstr(takesServers ? "here" : "elsewhere"));
    }
}

}  // namespace
