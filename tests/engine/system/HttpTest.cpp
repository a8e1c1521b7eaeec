/*
 * Sends real requests over the loopback to a file server that can be told to misbehave, or to bare
 * listeners where the exact bytes matter. Send starts a request and returns at once; the bytes go
 * to body and the final word to answers while Await lets the world play on. Await counts what has
 * come since answers was last empty, and also fails if there is one too many. Where a thread or a
 * server has to be ended first, the tests check the count only after that.
 */
#include "engine/system/Http.h"

#include <gmock/gmock.h>
#include <microhttpd.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <fstream>
#include <thread>

#include "gameserver/ResourceServer.h"
#include "support/Listener.h"
#include "support/World.h"

namespace {

using Http::State;
using namespace std::string_literals;

// A key and a certificate for "localhost" that nobody has signed but its owner.
std::pair<std::string, std::string> OwnCertificate() {
    // The key and the certificate belong to this function and are freed at its end; what it
    // returns are copies as text.
    EVP_PKEY* const key = EVP_EC_gen("P-256");
    X509* const certificate = X509_new();
    // X.509 counts its versions from zero, so 2 means version 3.
    X509_set_version(certificate, 2);
    // Valid from an hour ago for two hours, so its dates can't be the reason when it is refused.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_NAME* const name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"),
                               -1, -1, 0);
    // The issuer is the subject itself, which makes it self-signed.
    X509_set_issuer_name(certificate, name);
    X509_set_pubkey(certificate, key);
    // The signature covers the fields above, so it has to come after them.
    X509_sign(certificate, key, EVP_sha256());
    // Runs a writer on a buffer in memory and returns what was written. The bytes belong to the
    // buffer, so they are copied before it is freed.
    const auto text = [](const auto& write) {
        BIO* const memory = BIO_new(BIO_s_mem());
        write(memory);
        char* begin = nullptr;
        const long size = BIO_get_mem_data(memory, &begin);
        const std::string written(begin, std::size_t(size));
        BIO_free(memory);
        return written;
    };
    const std::pair written{
        text([&](BIO* to) { PEM_write_bio_PrivateKey(to, key, nullptr, nullptr, 0, nullptr, nullptr); }),
        text([&](BIO* to) { PEM_write_bio_X509(to, certificate); })};
    X509_free(certificate);
    EVP_PKEY_free(key);
    return written;
}

// A server with one file, "/file", of ten bytes.
class HttpTest : public WorldTest {
protected:
    // The members are there before this body runs, so the server starts first and the file only
    // has to exist by the first request.
    HttpTest() {
        std::filesystem::create_directories(folder_);
        std::ofstream(folder_ / "file") << "0123456789";
    }
    ~HttpTest() override {
        // The callbacks write to body and answers, so the requests have to end while those still
        // exist.
        Http::Close();
        std::filesystem::remove_all(folder_);
    }

    // Unless the request brings a receiver of its own, its bytes are added to body.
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

    // Until so many answers are there, and a little longer: no other may come.
    void Await(std::size_t count) {
        // A failed ASSERT leaves only this function. A test that goes on to read answers by index
        // has to stop by itself, hence ASSERT_NO_FATAL_FAILURE around the calls.
        Comes([&] { return answers.size() >= count; });
        Play(0.1);
        ASSERT_EQ(answers.size(), count);
    }

    // The process number keeps tests that run side by side out of each other's folders. It stands
    // before the server, which is built from it.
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
    // Finished means that an answer came to its end, whatever its status. A status of 0 means that
    // not even the headers came, while a cut or stalled answer keeps its 200 and the five bytes
    // that arrived. The range 4-10 reaches one past the last byte, 9, and gives the six that are
    // left; 10-10 starts behind the end and gives 416.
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
        // Only where the time is meant to run out is it short; elsewhere ten seconds leave room
        // for a slow machine.
        Http::Request request{.url = server.Address("/file"),
                              .timeout = test.state == State::TimedOut ? 0.3 : 10};
        if (*test.range) request.headers = {test.range};
        Send(request);
        // The answer comes in a later frame, not from within Send.
        EXPECT_TRUE(answers.empty());
        ASSERT_NO_FATAL_FAILURE(Await(1));
        EXPECT_EQ(answers[0].state, test.state);
        EXPECT_EQ(answers[0].status, test.status);
        EXPECT_EQ(body, test.body);
    }
}

// Whoever stands between the player and an open server could hand him anything.
TEST_F(HttpTest, OnlyThisMachineLeadsToAnOpenServer) {
    // The blank line that ends the headers is left out here and added where it is sent.
    const std::string found =
        "HTTP/1.1 302 Found\r\nContent-Length: 0\r\nLocation: " + server.Address("/file");
    const Listener listener;
    // Just the port with its colon, since the loop puts other hosts before it.
    const std::string port = listener.Place().substr(listener.Place().rfind(':'));
    // The second one leads here as well, and nobody can tell.
    for (const std::string host : {"127.0.0.1", "localhost:x@0.0.0.0"}) {
        // The listener waits for the request while this thread has to play the frames that send
        // it.
        std::thread other([&] { listener.Answer("\r\n\r\n", found + "\r\n\r\n"); });
        Send({.url = "http://" + host + port});
        // Not stopped on a failure here: a thread that is destroyed before it is joined ends the
        // whole process.
        Await(answers.size() + 1);
        other.join();
    }
    ASSERT_EQ(answers.size(), 2u);
    EXPECT_EQ(answers[0].state, State::Finished);
    EXPECT_EQ(answers[1].state, State::Error);
    EXPECT_EQ(server.Requests(), std::vector<std::string>{"GET /file"});
}

TEST_F(HttpTest, WhatIsSentGoesToNobodyElse) {
    // A GET would go on to the new place. With something to post, the redirect itself is the
    // answer, and "/other" isn't asked for.
    server.SetFault("/file", {.movedTo = "/other"});
    Send({.url = server.Address("/file"), .post = "secret"});
    ASSERT_NO_FATAL_FAILURE(Await(1));
    EXPECT_EQ(answers[0].status, 302);
    EXPECT_EQ(server.Requests(), std::vector<std::string>{"POST /file"});
}

TEST_F(HttpTest, TellsTheSizeWithoutTheFile) {
    Send({.url = server.Address("/file"), .onlyHeaders = true});
    ASSERT_NO_FATAL_FAILURE(Await(1));
    // Names of headers are kept in small letters, and each has a list, since it may come more than
    // once.
    EXPECT_EQ(answers[0].headers["content-length"], std::vector<std::string>{"10"});
    EXPECT_EQ(body, "");
}

TEST_F(HttpTest, WhatCannotStartIsAnsweredToo) {
    // No address, a scheme other than HTTP, and no host. Each still gets its one answer, and again
    // not from within Send.
    for (const char* url : {"", "file:///etc/passwd", "http://"}) Send({.url = url});
    EXPECT_TRUE(answers.empty());
    ASSERT_NO_FATAL_FAILURE(Await(3));
    for (const Http::Answer& answer : answers) EXPECT_EQ(answer.state, State::Error);
    EXPECT_EQ(body, "");
}

// The system takes the call, but nobody ever speaks.
TEST_F(HttpTest, ASilentServerTimesOut) {
    const Listener silent;
    // The TLS handshake is part of connecting, so this one fails before it is connected. The plain
    // one below is connected at once, and only the time for the whole request can end it.
    Send({.url = "https" + silent.Place(), .connectTimeout = 0.2});
    ASSERT_NO_FATAL_FAILURE(Await(1));
    EXPECT_EQ(answers[0].state, State::ConnectionTimedOut);
    Send({.url = "http" + silent.Place(), .timeout = 0.2});
    ASSERT_NO_FATAL_FAILURE(Await(2));
    EXPECT_EQ(answers[1].state, State::TimedOut);
}

TEST_F(HttpTest, APostArrivesAsItIsAndSoDoesItsAnswer) {
    const Listener listener;
    // The length is given because the text starts with a zero byte, where a plain C string would
    // end.
    const std::string post("\0binary\r\n\xff!", 11);
    Http::SetUserAgent("Game/1.0");
    // Not through the fixture's Send: without a receiver the bytes are collected in the answer's
    // own body.
    Http::Send({.url = "http" + listener.Place() + "/buy",
                .headers = {"content-type: application/octet-stream"},
                .post = post},
               [this](const Http::Answer& answer) { answers.push_back(answer); });
    // The last part is a std::string so that its zero byte counts: "a" and three more make the 4
    // of Content-Length.
    const std::string said =
        "HTTP/1.1 200 OK\r\nX-Time: 1\r\nx-time:2 \r\nContent-Length: 4\r\n\r\na" + "\0b\n"s;
    std::string heard;
    std::thread server([&] { heard = listener.Answer(post, said); });
    Await(1);
    server.join();
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_THAT(heard, testing::StartsWith("POST /buy HTTP/1.1\r\n"));
    for (const char* header :
         {"User-Agent: Game/1.0", "content-type: application/octet-stream", "Content-Length: 11"})
        EXPECT_THAT(heard, testing::HasSubstr(std::string("\r\n") + header + "\r\n"));
    // Both spellings end up under one name, in their order and without the spaces around the
    // values.
    EXPECT_EQ(answers[0].headers["x-time"], (std::vector<std::string>{"1", "2"}));
    EXPECT_EQ(answers[0].body, "a\0b\n"s);
}

// The server may have carried out what it didn't answer.
TEST_F(HttpTest, ARequestOnANewConnectionIsNeverSentTwice) {
    // This may leave an open connection behind, on which the next request could travel if it
    // didn't ask for a new one.
    Send({.url = server.Address("/file")});
    ASSERT_NO_FATAL_FAILURE(Await(1));
    server.SetFault("/file", {.drops = true});
    // Takes the first request off the list, so that only the POST is counted below.
    server.Requests();
    // An empty text to post still makes it a POST.
    Send({.url = server.Address("/file"), .post = "", .onNewConnection = true});
    ASSERT_NO_FATAL_FAILURE(Await(2));
    EXPECT_EQ(server.Requests(), std::vector<std::string>{"POST /file"});
    EXPECT_EQ(answers[1].state, State::Error);
    EXPECT_NE(answers[1].error, "");
}

TEST_F(HttpTest, AnAnswerHasItsLimit) {
    // Ten bytes fit a limit of exactly ten, and nine is one too few.
    for (const std::size_t limit : {10, 9}) {
        Http::Send({.url = server.Address("/file"), .largestBody = limit},
                   [this](const Http::Answer& answer) { answers.push_back(answer); });
        ASSERT_NO_FATAL_FAILURE(Await(answers.size() + 1));
    }
    EXPECT_EQ(answers[0].body, "0123456789");
    EXPECT_EQ(answers[1].state, State::Error);
    EXPECT_EQ(answers[1].error, "the answer is too large");
}

// Each of them stays below its own limit, and none of them ends.
TEST_F(HttpTest, AllAnswersTogetherHaveOneToo) {
    std::ofstream(folder_ / "large") << std::string(5'000'000, 'x');
    server.SetFault("/large", {.cutAfter = 4'900'000, .stalls = true});
    for (int i = 0; i < 7; ++i)
        Http::Send({.url = server.Address("/large"), .largestBody = 5'000'000},
                   [this](const Http::Answer& answer) { answers.push_back(answer); });
    // Seven times 4,900,000 bytes are too many together. One request has to give way, and then the
    // other six, with 29,400,000 at most, go on.
    ASSERT_NO_FATAL_FAILURE(Await(1));
    EXPECT_EQ(answers[0].error, "the answer is too large");
}

// Whoever stands between the player and the server could make himself such a certificate.
TEST_F(HttpTest, AServerWithACertificateOfItsOwnMakingHearsNothing) {
    const auto [key, certificate] = OwnCertificate();
    // Counted on the daemon's thread and read on this one.
    std::atomic<int> heard = 0;
    // A C library calls this, so it can't capture anything and gets the counter through the user
    // pointer.
    const auto answer = [](void* user, MHD_Connection*, const char*, const char*, const char*, const char*,
                           std::size_t*, void**) {
        ++*static_cast<std::atomic<int>*>(user);
        return MHD_NO;
    };
    // Port 0 lets the system choose a free one, which is asked for below. The texts of key and
    // certificate live until after the daemon has stopped.
    MHD_Daemon* const impostor =
        MHD_start_daemon(MHD_USE_INTERNAL_POLLING_THREAD | MHD_USE_TLS, 0, nullptr, nullptr, answer, &heard,
                         MHD_OPTION_HTTPS_MEM_KEY, key.c_str(), MHD_OPTION_HTTPS_MEM_CERT,
                         certificate.c_str(), MHD_OPTION_END);
    ASSERT_TRUE(impostor);
    const int port = MHD_get_daemon_info(impostor, MHD_DAEMON_INFO_BIND_PORT)->port;
    Send({.url = "https://localhost:" + std::to_string(port), .post = "secret"});
    // Goes on after a failure too, so that the daemon is stopped before the test can end.
    Await(1);
    MHD_stop_daemon(impostor);
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_EQ(answers[0].state, State::Error);
    EXPECT_THAT(answers[0].error, testing::HasSubstr("certificate"));
    // The client turned away during the handshake, so no request and no "secret" was sent.
    EXPECT_EQ(heard, 0);
}

TEST_F(HttpTest, AnAbortedRequestLeavesTheNextOneAlone) {
    // An aborted request is answered as well, in a later frame. Its bytes may not mix with those
    // of the next, or body would be longer than ten.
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
    // The answer is bound to the owner. The second request gives the first time to arrive, and
    // Await would notice if it were still told.
    Http::Send({.url = server.Address("/file")}, Bound(&owner, add));
    owner.Destroy();
    Frame();
    Send({.url = server.Address("/file")});
    ASSERT_NO_FATAL_FAILURE(Await(1));
}

}  // namespace
