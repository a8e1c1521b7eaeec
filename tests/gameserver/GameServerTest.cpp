/*
 * Runs a game server inside the test and talks to it over HTTP and over a Socket.IO line. Sealed
 * encodes a request with the secret that the server was given, Ask sends it and opens the answer
 * with the same secret, and Reply keeps the HTTP status apart from the error code that travels in
 * a header. The tests go through refusals, shared pictures, a second server on the same folder,
 * and a line that stays open for questions, pushes and a loss.
 */
#include "gameserver/GameServer.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <optional>

#include "engine/system/Http.h"
#include "network/SocketIoClient.h"
#include "protocol/error_code.pb.h"
#include "protocol/helpers.pb.h"
#include "protocol/others.pb.h"
#include "support/World.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;

class GameServerTest : public WorldTest {
protected:
    // This body runs before the members are destroyed, so the server still stands while Http is
    // closed and the folder removed.
    ~GameServerTest() override {
        Http::Close();
        std::filesystem::remove_all(folder_);
    }

    // What comes back, or no status when the server hangs up.
    struct Reply {
        int status = 0;
        std::string code;
        std::string body;
    };
    // The body is handed over as a post whatever the method is, and the method itself is named in
    // x-method. That is how a "GET" can carry a sealed question.
    static Reply Ask(const GameServer& to, const std::string& method, const std::string& path,
                     const std::string& body, const std::string& token = "") {
        std::optional<Reply> reply;
        const std::vector<std::string> headers{"x-method: " + method, "x-token: " + token};
        Http::Send({.url = to.Address() + path, .headers = headers, .post = body},
                   [&](const Http::Answer& answer) {
                       // An answer without x-errno keeps an empty code, which is what the cases
                       // with status 400 expect.
                       const auto code = answer.headers.find("x-errno");
                       const bool hasCode = code != answer.headers.end();
                       reply = {answer.status, hasCode ? code->second.front() : "",
                                ServerMessage{answer.body}.Open("secret")};
                   });
        EXPECT_TRUE(Comes([&] { return reply.has_value(); }));
        return reply.value_or(Reply{});
    }
    static std::string Sealed(const google::protobuf::Message& message) {
        return ServerMessage::Seal(message.SerializeAsString(), false, "secret").body;
    }

    const std::filesystem::path folder_ = testing::TempDir() + "gameserver" + std::to_string(getpid());
    // Must be declared after folder_, because members are made in the order of their declaration
    // and the server needs the folder's name.
    GameServer server{folder_, "secret"};
};

// Or it would hide faults of the game's until the real server finds them.
TEST_F(GameServerTest, TakesNothingThatTheRealOneWouldRefuse) {
    // The old token is made with a lifetime of minus one second, and gets the same code 16 as no
    // token at all.
    const std::string token = server.LogIn(7), oldToken = server.LogIn(7, std::chrono::seconds(-1));
    CGetConfig request;
    request.set_route("minSupportAppVer");
    const std::string question = Sealed(request);
    // A wrong method and an unknown path both come back with status 200 and code 4. Only a body
    // that can't be opened, because it was never sealed or has bytes added to it, gets status 400
    // and no code.
    const struct {
        const char *method, *path;
        std::string body, token;
        int status;
        const char* code;
    } cases[] = {
        {"GET", "/client_config", question, "", 200, "0"},
        {"POST", "/client_config", question, "", 200, "4"},
        {"GET", "/nowhere", question, "", 200, "4"},
        {"GET", "/client_config", request.SerializeAsString(), "", 400, ""},
        {"GET", "/client_config", question + "more", "", 400, ""},
        {"GET", "/api/heart_beat", "", token, 200, "0"},
        {"GET", "/api/heart_beat", "", oldToken, 200, "16"},
        {"GET", "/api/heart_beat", "", "", 200, "16"},
    };
    for (const auto& test : cases) {
        const Reply reply = Ask(server, test.method, test.path, test.body, test.token);
        EXPECT_EQ(reply.status, test.status) << test.method << " " << test.path << " " << test.token;
        EXPECT_EQ(reply.code, test.code) << test.method << " " << test.path << " " << test.token;
    }
}

// An uploaded picture can be looked at by whoever has its address, and nothing else can.
TEST_F(GameServerTest, KeepsPicturesThatPlayersShare) {
    // The first three bytes are those a JPEG file begins with. They matter: "<script>" is sent
    // under the same file type below and refused with code 2.
    const std::string token = server.LogIn(7), picture = "\xFF\xD8\xFF and more";
    const auto upload = [&](const std::string& bytes) {
        CUploadFile request;
        request.mutable_file()->set_file_type("jpg");
        request.mutable_file()->set_file_data(bytes);
        return Ask(server, "POST", "/api/helpers/upload_file", Sealed(request), token);
    };
    SUploadFile answer;
    ASSERT_TRUE(answer.ParseFromString(upload(picture).body));
    ASSERT_TRUE(answer.file_rul().starts_with(server.Address() + "/uploads/"));
    // Asks with an address alone, without token or method headers. Each status other than 200
    // counts as an empty picture.
    const auto look = [&](const std::string& path) {
        std::optional<Http::Answer> found;
        Http::Send({.url = server.Address() + path}, [&](const Http::Answer& answer) { found = answer; });
        EXPECT_TRUE(Comes([&] { return found.has_value(); }));
        return found->status == 200 ? found->body : "";
    };
    EXPECT_EQ(look(answer.file_rul().substr(server.Address().size())), picture);
    // "%2e%2e" is ".." in encoded form, so this path would climb from the uploads to the database
    // beside them.
    EXPECT_EQ(look("/uploads/%2e%2e/server.db"), "");
    EXPECT_EQ(upload("<script>").code, "2");
    // Puts a link to /proc where the uploads were. No file can be created there, so the upload has
    // to answer with an error code.
    std::filesystem::remove_all(folder_ / "uploads");
    std::filesystem::create_directory_symlink("/proc", folder_ / "uploads");
    EXPECT_NE(upload(picture).code, "0") << "nobody can write there";
    // The name decodes to "<script>" and must not stand in the page as markup.
    EXPECT_EQ(look("/landing_page/achivements?name=%3Cscript%3E").find("<script>"), std::string::npos);
}

// Each device on a desk has a server of its own.
TEST_F(GameServerTest, SharesWhatItKnowsWithOthers) {
    GameServer other(folder_, "secret");
    // The token comes from the first server and is shown to the second.
    EXPECT_EQ(Ask(other, "GET", "/api/heart_beat", "", server.LogIn(7)).code, "0");

    // Written while both servers are running, so the answer must come from the file as it is now.
    std::ofstream(folder_ / "config/campaigns.json") << "{}";
    // The last two routes lead out of the config folder or name nothing. They still get an answer
    // that can be parsed, only with empty json.
    const struct {
        const char *route, *json;
    } cases[] = {{"campaigns", "{}"}, {"minSupportAppVer", "{\"google\": 1}\n"}, {"../server", ""}, {"", ""}};
    for (const auto& [route, json] : cases) {
        CGetConfig request;
        request.set_route(route);
        SGetConfig answer;
        EXPECT_TRUE(answer.ParseFromString(Ask(other, "GET", "/client_config", Sealed(request)).body));
        EXPECT_EQ(answer.config().json(), json) << route;
    }
}

TEST_F(GameServerTest, TalksOnAnOpenLineToo) {
    takesItsTime = true;
    const auto call = [&](const std::string& token) {
        return SocketIoClient(server.Address() + "/socket.io/?EIO=4&transport=websocket&x-token=" + token);
    };
    std::vector<SocketPacket> heard;
    // Empties the list first, so front() is the first packet since the previous wait and not an
    // older one.
    const auto hears = [&](SocketIoClient& line, std::size_t count) {
        heard.clear();
        return Comes([&] {
            for (SocketPacket& packet : line.Move()) heard.push_back(std::move(packet));
            return heard.size() >= count;
        });
    };
    // Without a token the line still opens far enough to bring a packet that says no.
    SocketIoClient stranger = call("");
    ASSERT_TRUE(hears(stranger, 1));
    EXPECT_EQ(heard.front().type, SocketPacket::Type::Refusal);

    SocketIoClient line = call(server.LogIn(7));
    ASSERT_TRUE(hears(line, 1));
    EXPECT_EQ(heard.front().type, SocketPacket::Type::Connect);
    // The acknowledgement repeats the number 5, which ties it to this question. Its first argument
    // is the code as text, its attachment the sealed answer.
    line.Send({.number = 5, .arguments = {"CHeartBeat", SocketPacket::Attachment{}, false}});
    ASSERT_TRUE(hears(line, 1));
    EXPECT_EQ(heard.front().type, SocketPacket::Type::Acknowledgement);
    EXPECT_EQ(heard.front().number, 5);
    EXPECT_EQ(heard.front().Text(0), "0");
    SHeartBeat answer;
    EXPECT_TRUE(answer.ParseFromString(ServerMessage{heard.front().FirstAttachment()}.Open("secret")));
    EXPECT_NEAR(double(answer.timestamp()), double(GameServer::Now()), 10000);

    // A push answers no question, so it is known by its path and by the name of its message.
    server.Push(answer);
    ASSERT_TRUE(hears(line, 1));
    EXPECT_EQ(heard.front().Text(0) + " " + heard.front().Text(1), "/push SHeartBeat");

    // Question 6 is never acknowledged: the server ends the line instead, and the client has to
    // report that as a packet, too.
    server.Misbehave({.isLost = true});
    line.Send({.number = 6, .arguments = {"CHeartBeat", SocketPacket::Attachment{}, false}});
    ASSERT_TRUE(hears(line, 1));
    EXPECT_EQ(heard.front().type, SocketPacket::Type::Disconnect);
}

}  // namespace
