#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "engine/system/Program.h"
#include "framework/Manager.h"

enum class LoginStatus;
class SocketIoClient;
struct APIEntry;
struct ServerMessage;
namespace Http {
struct Answer;
}
struct SocketPacket;
namespace google::protobuf {
class Message;
}
namespace QuorraKit::Network::API::Protocol {
enum ErrorCode : int;
}

// The way to the game's own server. A feature hands over a request and hears exactly one answer: what the
// server says, or why there is none. Requests that need a login wait for one that is under way. The server's
// clock is here too, and the open line on which the server speaks first.
//
// Only the main thread asks, and only there are answers given: at most one push, one success and one failure
// a frame.
class APIManager : public Manager<APIManager> {
public:
    using ErrorCode = QuorraKit::Network::API::Protocol::ErrorCode;
    using Message = google::protobuf::Message;

    // ---- Requests: APIManager.cpp ----

    // Sends a request and gives its answer, or the reason why there is none, with what the server has said
    // instead, if anything. That comes in a later frame; only a request that has no route, or names another
    // one's answer, is refused inside this call. `prefersLine` sends it on the open line while there is one,
    // as some routes do.
    template <class Request, class Answer>
    void Send(const Request& request, Callback<const Answer&> answered,
              Callback<ErrorCode, const std::string& /*reason*/, const Answer*> failed = {},
              bool prefersLine = false) {
        SendLong<Request, Answer>([body = request.SerializeAsString()] { return body; }, answered, failed,
                                  prefersLine);
    }
    // Sends a request that takes long to put together: the thread that packs it runs `encode`.
    template <class Request, class Answer>
    void SendLong(std::function<std::string()> encode, Callback<const Answer&> answered,
                  Callback<ErrorCode, const std::string& /*reason*/, const Answer*> failed = {},
                  bool prefersLine = false) {
        Ask(
            Request::descriptor()->name(), std::move(encode), std::make_shared<Answer>(),
            [answered](const Message& answer) { answered(static_cast<const Answer&>(answer)); },
            [failed](ErrorCode code, const std::string& reason, const Message* answer) {
                failed(code, reason, static_cast<const Answer*>(answer));
            },
            prefersLine);
    }

    Program::Reachability NetworkStatus() const { return Program::Network(); }
    bool HasNetwork() const { return NetworkStatus() != Program::Reachability::None; }
    // Whether the settings name a server, and there is a network to reach it.
    bool CanReachServer() const;
    LoginStatus loginStatus() const;
    bool HasLogin() const;

    // ---- The server's clock: APIManager.Time.cpp ----

    // The server's time in milliseconds since 1970, UTC; the device's until the server has told it. It stands
    // still once the server has been silent for two hours, and when the player turns his clock back.
    std::int64_t GetServerTime();
    // Whether it is the server's own, and still runs.
    bool KnowsServerTime() const;
    void SaveServerTime(std::int64_t serverTime);
    // How far the server's clock was ahead of the device's when it last said something.
    std::int64_t GetServerTimeOffset() const { return lastSyncServerTime_ - lastSyncLocalTime_; }
    // Tells the server that somebody plays, and asks it for the time. Comes once a minute by itself.
    void HeartBeat(Callback<> over = {});

    // ---- The open line: APIManager.Channel.cpp ----

    // Opens the line, when the settings want one and the player is logged in.
    void InitWebsocket();
    // Hangs up. The line opens again at once, with the player's new token.
    void CloseWebsocket();
    bool WebsocketConnted() const;

    void InitImmediately() override;
    void Frame() override;

    // ---- Spare: the game does without these ----

    // As above, for a request whose type is known only while the game runs. The answer's is found by its
    // name.
    void Send(const Message& request, Callback<const Message&> answered,
              Callback<ErrorCode, const std::string& /*reason*/, const Message*> failed = {});
    // Hears what the server sends unasked. Of two listeners to the same message the second one stays.
    template <class Push>
    void OnPush(Callback<const Push&> pushed) {
        Listen(std::make_shared<Push>(),
               [pushed](const Message& message) { pushed(static_cast<const Push&>(message)); });
    }
    // Forgets what the device knows of an account.
    void Clear();
    // What the server said last, and when that was by the device's clock.
    std::int64_t GetLastSyncServerTime() const { return lastSyncServerTime_; }
    std::int64_t GetLastSyncLocalTime() const { return lastSyncLocalTime_; }

private:
    using Answered = std::function<void(const Message&)>;
    using Failed = std::function<void(ErrorCode, const std::string& /*reason*/, const Message*)>;

    // A request on its way, and who waits for its answer.
    struct Question {
        std::string name;  // "CLogin"
        const APIEntry* route = nullptr;
        std::function<std::string()> encode;  // Gives the request's bytes; gone once they are packed.
        std::shared_ptr<Message> answer;      // Empty until the server's has been read.
        Answered answered;
        Failed failed;
        std::string token;    // With which it was sent.
        bool isOver = false;  // Whatever else comes is dropped.
    };
    void Ask(const std::string& name, std::function<std::string()> encode, std::shared_ptr<Message> answer,
             Answered answered, Failed failed, bool prefersLine);
    Routine SendOverHttp(std::shared_ptr<Question> question);
    Routine SendOverWebsocket(std::shared_ptr<Question> question);
    // The steps on that road. Each may end the question.
    Routine WaitForLogin(std::shared_ptr<Question> question, int seconds);
    Routine Seal(std::shared_ptr<Question> question, std::shared_ptr<ServerMessage> sent);
    Routine Pack(std::shared_ptr<Question> question, std::function<void()> work);
    void CheckAnswer(Question& question, const Http::Answer& web);
    void TakeAnswer(Question& question, const Http::Answer& web);
    // The one end of a question, told in a later frame.
    void Succeed(Question& question);
    void Fail(Question& question, ErrorCode code, const std::string& reason, bool hasAnswer = false);
    void Refuse(Question& question, ErrorCode code, const std::string& reason);  // The server did.

    // Something that somebody waits for, with the name of its request or push.
    struct Call {
        std::string name;
        std::function<void()> run;
    };
    static void RunNext(std::deque<Call>& calls);

    void MoveLine();
    void Hear(const SocketPacket& packet);
    void HearPush(const SocketPacket& packet);
    void OnLineRefused(const std::string& reason);
    void OnLineClosed(const std::string& reason);
    void BeatAgain();

    std::deque<Call> pushes_, answers_, failures_;

    std::int64_t lastSyncServerTime_ = 0, lastSyncLocalTime_ = 0;
    bool isClockLost_ = false;
    float sinceHeartBeat_ = 0;

    struct Listener {
        std::shared_ptr<const Message> message;
        Answered pushed;
    };
    std::map<std::string, Listener> listeners_;
    std::shared_ptr<SocketIoClient> line_;
    float sinceLastCall_ = 0;
    bool isLineRefused_ = false;  // Since the last one that was open.
    // What the server has answered on the line, by the numbers of the requests.
    std::map<int, std::shared_ptr<std::optional<SocketPacket>>> asked_;
    int lastNumber_ = 0;

    // ---- Spare: the game does without these ----

    void Listen(std::shared_ptr<Message> push, Answered pushed);
};
