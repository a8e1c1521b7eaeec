#include "engine/system/Http.h"

#include <arpa/inet.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "support/ResourceServer.h"
#include "support/World.h"

namespace {

using Http::State;

// A server with one file, "/file", of ten bytes.
class HttpTest : public WorldTest {
protected:
    HttpTest() {
        std::filesystem::create_directories(folder_);
        std::ofstream(folder_ / "file") << "0123456789";
    }
    ~HttpTest() override {
        Http::Close();
        std::filesystem::remove_all(folder_);
    }

    Http::RequestId Send(Http::Request request) {
        if (!request.receive) {
            request.receive = [this](int, std::string_view bytes) {
                body += bytes;
                return true;
            };
        }
        return Http::Send(std::move(request),
                          [this](const Http::Answer& answer) { answers.push_back(answer); });
    }

    // Frames until so many answers are there, and a few more in which no other may come.
    void Await(std::size_t count) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (answers.size() < count && std::chrono::steady_clock::now() < end) Pass();
        for (int i = 0; i < 5; ++i) Pass();
        ASSERT_EQ(answers.size(), count);
    }

    static void Pass() {
        Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    std::filesystem::path folder_ =
        std::filesystem::path(testing::TempDir()) / ("http" + std::to_string(getpid()));
    ResourceServer server{folder_};
    std::vector<Http::Answer> answers;
    std::string body;
};

TEST_F(HttpTest, EachFaultHasItsAnswer) {
    struct Case {
        const char* name;
        ResourceServer::Fault fault;
        const char* range;
        State state;
        int status;
        const char* body;
    };
    const Case cases[] = {
        {"whole", {}, "", State::Finished, 200, "0123456789"},
        {"rest", {}, "Range: bytes=4-10", State::Finished, 206, "456789"},
        {"nothing left", {}, "Range: bytes=10-10", State::Finished, 416, ""},
        {"range ignored", {.ignoresRange = true}, "Range: bytes=4-10", State::Finished, 200, "0123456789"},
        {"error page", {.status = 500}, "", State::Finished, 500, ""},
        {"redirect", {.status = 302}, "", State::Finished, 302, ""},
        {"dropped", {.drops = true}, "", State::Error, 0, ""},
        {"cut", {.cutAfter = 5}, "", State::Error, 200, "01234"},
        {"late", {.delay = std::chrono::hours(1)}, "", State::TimedOut, 0, ""},
        {"stalled", {.cutAfter = 5, .stalls = true}, "", State::TimedOut, 200, "01234"},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        answers.clear();
        body.clear();
        server.SetFault("/file", test.fault);
        Http::Request request{.url = server.Address("/file"),
                              .timeout = test.state == State::TimedOut ? 0.3 : 10};
        if (*test.range) request.headers = {test.range};
        Send(request);
        EXPECT_TRUE(answers.empty());
        ASSERT_NO_FATAL_FAILURE(Await(1));
        EXPECT_EQ(answers[0].state, test.state);
        EXPECT_EQ(answers[0].status, test.status);
        EXPECT_EQ(body, test.body);
    }
}

TEST_F(HttpTest, TellsTheSizeWithoutTheFile) {
    Send({.url = server.Address("/file"), .onlyHeaders = true});
    ASSERT_NO_FATAL_FAILURE(Await(1));
    EXPECT_EQ(answers[0].headers["content-length"], "10");
    EXPECT_EQ(body, "");
}

TEST_F(HttpTest, WhatCannotStartIsAnsweredToo) {
    for (const char* url : {"", "file:///etc/passwd", "http://"}) Send({.url = url});
    EXPECT_TRUE(answers.empty());
    ASSERT_NO_FATAL_FAILURE(Await(3));
    for (const Http::Answer& answer : answers) EXPECT_EQ(answer.state, State::Error);
    EXPECT_EQ(body, "");
}

// The system takes the call, but nobody ever speaks.
TEST_F(HttpTest, ASilentServerTimesOut) {
    const int silent = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(listen(silent, 5), 0);
    getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);
    const std::string place = "://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    Send({.url = "https" + place, .connectTimeout = 0.2});
    ASSERT_NO_FATAL_FAILURE(Await(1));
    EXPECT_EQ(answers[0].state, State::ConnectionTimedOut);
    Send({.url = "http" + place, .timeout = 0.2});
    ASSERT_NO_FATAL_FAILURE(Await(2));
    EXPECT_EQ(answers[1].state, State::TimedOut);
    close(silent);
}

TEST_F(HttpTest, AnAbortedRequestLeavesTheNextOneAlone) {
    Http::Abort(Send({.url = server.Address("/file")}));
    EXPECT_TRUE(answers.empty());
    Send({.url = server.Address("/file")});
    ASSERT_NO_FATAL_FAILURE(Await(2));
    EXPECT_EQ(answers[0].state, State::Aborted);
    EXPECT_EQ(answers[1].state, State::Finished);
    EXPECT_EQ(body, "0123456789");
}

TEST_F(HttpTest, NobodyIsToldWhenTheOwnerIsGone) {
    SceneObject& owner = Record("Owner");
    const auto add = [this](const Http::Answer& answer) { answers.push_back(answer); };
    Http::Send({.url = server.Address("/file")}, Bound(&owner, add));
    owner.Destroy();
    Frame();
    Send({.url = server.Address("/file")});
    ASSERT_NO_FATAL_FAILURE(Await(1));
}

}  // namespace
