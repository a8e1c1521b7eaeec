#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Database.h"
#include "LocalServer.h"
#include "network/formats/ServerMessage.h"

namespace google::protobuf {
class Message;
}
namespace QuorraKit::Network::API::Protocol {
enum ErrorCode : int;
}
class OpenLine;
struct SocketPacket;

// Who asks, as far as the server knows him.
struct Visitor {
    std::uint64_t player = 0;  // 0 while he isn't logged in.
    std::string device, token;
};

// A page for browsers. Its button, if there is one, asks for the same page once more, with the method "POST".
struct WebPage {
    std::string title, text, button;
};

// The game's own server, made for a desk: whoever develops or tries out what needs a server has one at home.
// The server speaks the protocol of the real one, and takes nothing that the real one would refuse. What it
// knows is in topics, one file each. Everything that it keeps lies in its folder, so several servers can
// share one: each device has its own, and all have the same players.
class GameServer {
public:
    using ErrorCode = QuorraKit::Network::API::Protocol::ErrorCode;
    template <class Request, class Answer>
    using Work = std::function<ErrorCode(const Request&, Answer&, const Visitor&)>;

    // Without a port it takes a free one. `files` is the address of the resource server, with "/" at its end.
    GameServer(std::filesystem::path folder, std::string secret, int port = 0, std::string files = "");
    ~GameServer();

    // "http://127.0.0.1:40123"
    std::string Address() const { return web_->Address(); }

    // ---- For topics ----

    // Says how a request is answered. Requests are carried out one after another, and what one of them
    // changes in the database is kept as a whole, or not at all when it throws. With a code other than
    // SUCCESS the answer travels all the same, as far as it was filled in.
    template <class Request, class Answer>
    void On(Work<Request, Answer> work) {
        Teach(std::make_unique<Request>(), std::make_unique<Answer>(),
              [work](const google::protobuf::Message& request, google::protobuf::Message& answer,
                     const Visitor& visitor) {
                  return work(static_cast<const Request&>(request), static_cast<Answer&>(answer), visitor);
              });
    }
    // Says what a browser finds at a path: "/landing_page/invite".
    void OnPage(const std::string& path, std::function<WebPage(const WebRequest&)> work) {
        pages_[path] = std::move(work);
    }
    Database& Memory() { return database_; }
    const std::filesystem::path& Folder() const { return folder_; }
    // What the game and the server know, and nobody else.
    const std::string& Secret() const { return secret_; }
    // Milliseconds since 1970, UTC.
    static std::uint64_t Now();
    // 32 hexadecimal digits that nobody can guess: a secret, a token.
    static std::string MadeByChance();
    // What stands in "config/NAME.json", to be changed by hand while the server runs; empty without one.
    std::string Document(const std::string& name) const;
    // Begins a document, unless there is one.
    void BeginDocument(const std::string& name, const std::string& text);
    // The address of a picture that a document names: "share/card.png" lies beside the bundles. Empty without
    // them.
    std::string PictureAddress(const std::string& name) const;
    std::string filesAddress;  // Tests set it before the game starts.
    // Lets a player in. Requests with this token are his, for so long.
    std::string LogIn(std::uint64_t player, std::chrono::seconds time = std::chrono::hours(1));

    // Sends something unasked to everybody whose line is open.
    void Push(const google::protobuf::Message& message);

    // ---- For tests ----

    // What goes wrong with an answer.
    struct Fault {
        std::chrono::milliseconds delay{0};  // Thinks before it does anything. LocalServer::forEver: silence.
        int status = 0;                      // Does nothing, and answers with this one.
        std::optional<int> code;             // Does nothing, and refuses with this code.
        bool isLost = false;                 // Does what it is asked to, and hangs up without an answer.
        bool hasNoCode = false;              // Says nothing about success.
        bool hasOtherSecret = false;         // Enciphers with another secret.
        std::optional<std::string> message;  // Answers with these bytes.
        std::string newFields;               // Adds fields, encoded, as a newer server would.
        std::optional<std::string> time;     // Tells this time.
    };
    // Misbehaves with the next answers. A name such as "CLogin" waits for requests of this kind,
    // "/socket.io/" for calls that ask for an open line: a lost one is taken, and nobody speaks.
    void Misbehave(const Fault& fault, int times = 1, const std::string& request = "");
    // What has arrived since the last call, in its order: "CLogin".
    std::vector<std::string> Requests();

private:
    struct Subject {
        std::unique_ptr<google::protobuf::Message> request, answer;
        Work<google::protobuf::Message, google::protobuf::Message> work;
    };
    struct Question {
        std::string request;  // "CLogin"
        ServerMessage message;
        Visitor visitor;
        bool takesGzip;
    };
    struct Reply {
        ErrorCode code;
        std::string text;
        ServerMessage message;
    };

    void Teach(std::unique_ptr<google::protobuf::Message> request,
               std::unique_ptr<google::protobuf::Message> answer,
               Work<google::protobuf::Message, google::protobuf::Message> work);
    // What every request goes through, whichever way it came. None when its bytes make no sense.
    std::optional<Reply> ReplyTo(const Question& question, const Fault& fault);
    ErrorCode CarryOut(const Subject& subject, const google::protobuf::Message& request,
                       google::protobuf::Message& answer, Visitor visitor);

    // ---- Over HTTP: GameServer.Web.cpp ----
    bool Answer(const WebRequest& web);
    bool ShowPage(const WebRequest& web);

    // ---- On open lines: GameServer.Lines.cpp ----
    bool Open(const WebRequest& web);
    void Talk(OpenLine& line, const Visitor& visitor);
    void Hear(OpenLine& line, const SocketPacket& packet, const Visitor& visitor);

    std::uint64_t PlayerOf(const std::string& token);
    Fault NextFault(const std::string& request);
    void Note(const std::string& line);

    const std::filesystem::path folder_;
    const std::string secret_;
    std::map<std::string, Subject, std::less<>> subjects_;
    std::map<std::string, std::function<WebPage(const WebRequest&)>> pages_;
    std::recursive_mutex working_;  // Guards the database and whatever topics do.
    Database database_;
    std::mutex noting_;  // Guards what tests look at, and the log.
    std::deque<std::pair<std::string, Fault>> faults_;
    std::vector<std::string> requests_;
    std::set<OpenLine*> lines_;
    std::optional<LocalServer> web_;  // Goes first: whoever is still being answered needs the others.
};

// Something that the server knows of: `static const Topic mail([](GameServer& server) { server.On<...>(...);
// });` in a file of its own is all that it takes.
struct Topic {
    explicit Topic(std::function<void(GameServer&)> teach);
};
