/*
 * Puts the questions of the debug panel's network page to a running game and waits until a fitting
 * answer turns up. A table gives each question its text and the pattern of its answer, Ask handles
 * one of them, and AskAll goes through the table and then through the themes that begin with
 * "Requests". The test registers AskAll as a step, so it runs as a coroutine between the game's
 * frames, against a server process of its own. Afterwards the test reads what the outside services
 * were told.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>
#include <regex>

#include "debug/DebugGame.h"
#include "debug/panel/network/Questions.h"
#include "engine/system/Steps.h"
#include "support/Server.h"

using testing::HasSubstr;

namespace {

struct Case {
    std::string question, text, answer;  // The last one as a pattern.
};
// Asked from top to bottom in one session, so the order counts. ThirdPartyTrack stands here twice
// with the same text: first it has no rule, then AddThirdPartyTrackingConfig adds one, and only
// after that is the event passed on. In the pattern of PlayerIdTest, \1 demands that the answer
// ends with the same number it begins with.
const Case cases[] = {
    {"Login", "", "Login: player 2"},
    {"RefreshLogin", "", "Login: player 2"},
    {"UpdateProfile", "", "UpdateProfile: the server has version [1-9]"},
    {"GetProfile", "", "GetProfile: the server has nothing new"},
    {"FacebookTest", "", "BindFacebook: FACEBOOK_AUTH_EXPIRE_ERROR"},
    {"LoginWithEmail", "zoe@example.org secret", "Login as before: done"},
    {"UnbindFacebook", "", "UnbindFacebook: done"},
    {"CanShowAppleLogin", "", "CanShowAppleLogin: false"},
    {"StorageTest", "", "coin islandId_1: "},
    {"PlayerIdTest", "", "^(\\d+) \\w+ \\1$"},
    {"Receipt", "", ": token diamonds_1$"},
    {"TestDelegate", "", "TestDelegate: "},

    {"FriendsToInvite", "", "friends could be invited"},
    {"AppRequest", "", "is asked to invite"},
    {"ShareLink", "", "has the link"},
    {"FacebookPic", "0", "no face"},
    {"Prompts", "", "shows the way to sign in: true"},
    {"LikeUs", "", "isn't asked again"},
    {"RecordLikeUsPopToday", "", "asked for today"},

    {"DebugGroupList", "", "globaldata"},
    {"DebugCacheL1Get", "0", "globaldata"},
    {"GetGroupsAll", "", "groups: globaldata"},
    {"Tests", "colour", "^colour is \"\""},

    {"DebugEvent", "", "events wait"},
    {"OpsEvent", "", "events wait"},
    {"PurchaseEvent", "", "events wait"},
    {"AdEvent", "", "events wait"},
    {"ErrorWithCause", "", "events wait"},
    {"RevenueMilestone", "", "others hear of 0 cents"},
    {"ThirdPartyTrack", "panel", "has no rule"},
    {"AddThirdPartyTrackingConfig", "panel", "it has a rule now"},
    {"ThirdPartyTrack", "panel", "is told to others"},
    {"PlayerProperties", "", "synced"},

    {"MaskWord", "darn it, Darn", "^\\*{4} it, \\*{4}$"},
    {"AESEncrypt", "Zoë", "read back: Zoë$"},
};

// Null for an unknown name. Ask reports that as a failure and goes on to the next case, so a
// renamed question doesn't end the whole run.
const Question* Find(const std::string& name) {
    for (const Questions* theme : Questions::All())
        for (const Question& question : theme->questions)
            if (question.name == name) return &question;
    return nullptr;
}

// The case is taken by value, so the coroutine keeps its own copy across all the frames it waits.
Routine Ask(Case asked) {
    const Question* question = Find(asked.question);
    EXPECT_TRUE(question) << asked.question;
    if (!question) co_return;
    // Only answers after this point count. Several questions expect "events wait", and without the
    // mark an earlier answer would satisfy a later question.
    const std::size_t before = Questions::Answers().size();
    Questions::text = asked.text;
    Questions::Ask(*question);
    const auto isAnswered = [&] {
        const auto& answers = Questions::Answers();
        return std::any_of(answers.begin() + long(before), answers.end(), [&](const std::string& answer) {
            return std::regex_search(answer, std::regex(asked.answer));
        });
    };
    // Ends with the first fitting answer, or after 600 frames, so a question that stays silent
    // fails without hanging the run.
    for (int i = 0; i < 600 && !isAnswered(); ++i) co_await NextFrame();
    EXPECT_TRUE(isAnswered()) << asked.question << ": "
                              << (Questions::Answers().empty() ? "" : Questions::Answers().back());
}

Routine AskAll() {
    for (const Case& asked : cases) co_await Ask(asked);
    // The server for trial has no way for some of them. It says so.
    for (const Questions* theme : Questions::All())
        if (theme->theme.starts_with("Requests"))
            for (const Question& question : theme->questions)
                co_await Ask({std::string(question.name), "", ": (SUCCESS|API_NOT_EXISTS_ERROR)"});
}

using NetworkPageTest = DebugGameTest;

TEST_F(NetworkPageTest, EachQuestionIsAnswered) {
    const ServerProcess server(folder / "server");
    Steps::Register("all", [](const std::string&) { return AskAll; });
    // The text has 24 characters with its spaces and comma, and 24 bytes is one of the key lengths
    // that AES takes, so mind the length when changing it. The stream is a temporary and closes at
    // the end of the statement, before Run starts the game.
    std::ofstream(folder / "key.json") << R"({"AesKey": "a key of 24 bytes, so so"})";
    const int code =
        Run("tap ButtonGroup/PlayButton\nwait 300\nall\nask UploadImageAndShare\n"
            "wait 60\npicture " +
                (folder / "last.png").string(),
            {"--settings", server.Settings(), "--settings", folder / "key.json"});
    EXPECT_EQ(code, 0);
    EXPECT_EQ(said, "");

    const std::string services = Read("services.txt");
    EXPECT_THAT(services, HasSubstr("FaceBook RequestApp message=Come play"));
    EXPECT_THAT(services,
                HasSubstr("FaceBook ShareMessage button=Play image=" + server.Address() + "/uploads/"));
    EXPECT_THAT(services, HasSubstr("FireBase RecordError std::out_of_range: the cause"));
}

}  // namespace
