/*
 * Takes a request from Ask to its callback. Ask checks the names and the route, then starts a
 * coroutine for HTTP or for the open line. SendOverHttp waits for a login if the route needs one,
 * seals the request and reads the answer in tasks beside the game, and takes the code from the
 * headers. Any step may end the question, so isOver has to be checked after each before going on.
 * Succeed and Fail only queue the callback; Frame runs the queues on the main thread.
 */
#include "network/APIManager.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <algorithm>
#include <exception>
#include <optional>
#include <utility>

#include "config/ConfigurationController.h"
#include "core/timers/AsyncTaskManager.h"
#include "engine/data/NumberIn.h"
#include "engine/system/Http.h"
#include "network/BIManager.h"
#include "network/DeviceHelper.h"
#include "network/account/AccountManager.h"
#include "network/formats/APIConfig.h"
#include "network/formats/ServerMessage.h"
#include "protocol/error_code.pb.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

REGISTER_COMPONENT(APIManager);

constexpr double secondsToReachServer = 5;  // Whatever the route grants: a dead address is known soon.

// Ciphers and packing, which take longer than a frame may when a message is large. So they run beside the
// game.
class Packing : public Task {
public:
    // Empty until it is done; then what went wrong, if anything.
    using Outcome = std::optional<std::exception_ptr>;

    Packing(std::function<void()> work, std::shared_ptr<Outcome> outcome)
        : work_(std::move(work)), outcome_(std::move(outcome)) {}
    void Execute() override { work_(); }
    // Assigning fills the optional even if the pointer is null. That keeps three states apart: an
    // empty optional is still at work, a null pointer is success, and any other pointer is a
    // failure.
    void OnFinish() override { *outcome_ = exception; }

private:
    const std::function<void()> work_;
    const std::shared_ptr<Outcome> outcome_;
};

std::vector<std::string> HeadersOf(const APIEntry& route, const std::string& token, bool isPacked) {
    std::vector<std::string> headers;
    const auto add = [&](std::string_view name, std::string_view value) {
        headers.push_back(std::string(name).append(": ").append(value));
    };
    for (const auto& [name, value] : DeviceHelper::Introduction()) add(name, value);
    add("content-type", "application/octet-stream");
    add(ServerHeader::method, route.method);
    // Routes that ignore the login may be asked without a token; the header is then left out
    // instead of sent empty.
    if (!token.empty()) add(ServerHeader::token, token);
    if (isPacked) add(ServerHeader::gzip, "1");
    return headers;
}

// Many requests may be under way at the same time, and a faulty server may answer all of them without an end.
std::size_t MostOfAnswer(const APIEntry& route) {
    // A prefix decides, so everything below /api/profile gets this limit as well.
    return route.uri.starts_with("/api/profile") ? ServerMessage::most : ServerMessage::mostOfOthers;
}

// The values of a header, in the order in which they came.
std::vector<std::string> Values(const Http::Answer& web, std::string_view header) {
    // A missing header gives an empty list, so callers must check for that before they take the
    // front.
    const auto found = web.headers.find(std::string(header));
    return found == web.headers.end() ? std::vector<std::string>() : found->second;
}

}  // namespace

void APIManager::InitImmediately() {
    DebugUtil::Log("api server host = {0}", ConfigurationController::Instance().APIServerURL());
    // What is wrong with a message from outside is no error of the program.
    google::protobuf::SetLogHandler([](google::protobuf::LogLevel, const char*, int,
                                       const std::string& line) { DebugUtil::LogWarning("{0}", line); });
}

void APIManager::Frame() {
    BeatAgain();
    MoveLine();
    // One call from each queue: three successes that end together reach their callers over three
    // frames. The queues come after MoveLine, so a push that has just arrived may still be told in
    // this frame.
    for (auto* calls : {&pushes_, &answers_, &failures_}) RunNext(*calls);
}

bool APIManager::CanReachServer() const {
    return HasNetwork() && ConfigurationController::Instance().HasAPIServer();
}

LoginStatus APIManager::loginStatus() const { return AccountManager::Instance().loginStatus; }
bool APIManager::HasLogin() const { return AccountManager::Instance().HasLogin(); }

// ---- The road of a request ----

void APIManager::Ask(const std::string& name, std::function<std::string()> encode,
                     std::shared_ptr<Message> answer, Answered answered, Failed failed, bool prefersLine) {
    // CHeartBeat must come with SHeartBeat: the first letter is changed and the rest kept. An
    // empty name already fails the first test and never reaches substr(1), which would throw.
    const std::string& answerName = answer->GetDescriptor()->name();
    if (!name.starts_with('C') || answerName != "S" + name.substr(1)) {
        DebugUtil::LogError("request type {0} response type {1} not match", name, answerName);
        return failed(PARAMETER_ERROR, "request and response type not match", nullptr);
    }
    const APIEntry* route = APIConfig::Find(name, ConfigurationController::Instance().API_Config_Class_Name);
    if (!route) return failed(API_NOT_EXISTS_ERROR, "api mapping dosen't contain the " + name, nullptr);

    // The question is shared because the coroutines and the packing tasks hold it at the same
    // time. The route is a bare pointer into the configuration and has to outlive it.
    const auto question = std::make_shared<Question>(
        Question{name, route, std::move(encode), answer, std::move(answered), std::move(failed)});
    // Decided once, here. A route of the ws scheme goes over HTTP while no line is connected.
    const bool takesLine = (prefersLine || route->scheme.starts_with("ws")) && WebsocketConnted();
    Start(takesLine ? SendOverWebsocket(question) : SendOverHttp(question));
}

Routine APIManager::SendOverHttp(std::shared_ptr<Question> question) {
    const auto& settings = ConfigurationController::Instance();
    const APIEntry& route = *question->route;
    // The longer time wins, and it is granted twice: with 10 seconds, the wait for the login may
    // take 10 and the HTTP request another 10.
    const int timeout = std::max(settings.APIServerTimeout(), route.timeout);
    if (!CanReachServer()) co_return Fail(*question, NETWORK_ERROR, "no network");
    if (!route.ignoreAuth) co_await WaitForLogin(question, timeout);
    if (question->isOver) co_return;

    // Another player may log in while this is packed. It still goes out in the name of the one who has asked.
    question->token = AccountManager::Instance().token;
    const auto sent = std::make_shared<ServerMessage>();
    co_await Seal(question, sent);
    if (question->isOver) co_return;

    // The same limit holds for the body as it is downloaded and again when Open unpacks it, since
    // a small packed body may grow large.
    const std::size_t most = MostOfAnswer(route);
    const auto web = std::make_shared<std::optional<Http::Answer>>();
    Http::Send({.url = settings.APIServerURL() + std::string(route.uri),
                .headers = HeadersOf(route, question->token, sent->isPacked),
                .post = std::move(sent->body),
                .onNewConnection = true,
                .connectTimeout = secondsToReachServer,
                .timeout = double(timeout),
                .largestBody = most},
               Bound(this, [web](const Http::Answer& answer) { *web = answer; }));
    // This wait has no limit of its own. It relies on the timeouts given to Http::Send to bring
    // the callback.
    co_await Until([web] { return web->has_value(); });
    CheckAnswer(*question, **web);
    if (question->isOver) co_return;

    // The body is moved out, so afterwards only the headers of `web` are of use, and TakeAnswer
    // needs no more. For gzip the header's presence counts, not its value.
    co_await Pack(question, [question, web, most, secret = settings.APIServerSecret()] {
        const ServerMessage received{std::move((*web)->body), !Values(**web, ServerHeader::gzip).empty()};
        if (!question->answer->ParseFromString(received.Open(secret, most)))
            throw std::runtime_error("this is no answer to " + question->name);
    });
    if (!question->isOver) TakeAnswer(*question, **web);
}

// A login that succeeds in the last frame comes too late.
Routine APIManager::WaitForLogin(std::shared_ptr<Question> question, int seconds) {
    // The wait is counted in frames, not by a clock: 10 seconds at a target of 30 are 300 frames,
    // which take 20 seconds if the game runs at 15.
    const int most = seconds * Program::TargetFrameRate();
    // 0 means that no player was known when the wait began; then whoever logs in will do.
    // Otherwise it has to be the same player, or the request would go out in another one's name.
    const std::uint64_t player = AccountManager::Player();
    int frames = 0;
    for (; frames < most && !HasLogin() && loginStatus() != LoginStatus::LOGOUT; ++frames)
        co_await NextFrame();
    if (loginStatus() == LoginStatus::LOGOUT)
        Fail(*question, TOKEN_EXPIRE_ERROR, "not login");
    else if (frames >= most)
        Fail(*question, HTTP_TIMEOUT_ERROR, "timeout wating for login lock");
    else if (player != 0 && player != AccountManager::Player())
        Fail(*question, TOKEN_EXPIRE_ERROR, "another player has logged in");
}

// Fills `sent` beside the game. If that fails, the question is over and `sent` stays as it was, so
// callers check isOver before they use it.
Routine APIManager::Seal(std::shared_ptr<Question> question, std::shared_ptr<ServerMessage> sent) {
    const std::string& secret = ConfigurationController::Instance().APIServerSecret();
    // The capture copies the secret although the name is a reference, so the task doesn't depend
    // on the settings while it runs.
    co_await Pack(question, [question, sent, secret] {
        // Taking `encode` out lets go of whatever it has captured as soon as the bytes are made.
        const auto encode = std::exchange(question->encode, {});
        *sent = ServerMessage::Seal(encode(), question->route->gzip, secret);
    });
}

// Runs `work` in a task and resumes when it is done. The work must touch only what it has captured
// and what nobody else changes meanwhile, for the game goes on beside it.
Routine APIManager::Pack(std::shared_ptr<Question> question, std::function<void()> work) {
    const auto outcome = std::make_shared<Packing::Outcome>();
    AsyncTaskManager::Instance().AddTask(std::make_unique<Packing>(std::move(work), outcome));
    // The outcome is shared by the task and this wait, so it lives as long as either needs it.
    co_await Until([outcome] { return outcome->has_value(); });
    // The first star opens the shared pointer, the second the optional; what is left is the
    // exception, null if all went well.
    if (!**outcome) co_return;
    try {
        std::rethrow_exception(**outcome);
    } catch (const std::exception& error) {
        Fail(*question, UNKNOWN_ERROR, error.what());
        // The name goes along so that SendException can leave out a failed upload of events.
        BIManager::Instance().SendException(error, question->name);
    }
}

// Returns with the question still open only if the exchange finished with a good status or 304.
// Each other state ends it, and a bad status becomes the reason's text.
void APIManager::CheckAnswer(Question& question, const Http::Answer& web) {
    switch (web.state) {
        case Http::State::Finished:
            if (!web.IsGood() && web.status != 304) Fail(question, HTTP_ERROR, std::to_string(web.status));
            return;
        case Http::State::Error:
            return Fail(question, UNKNOWN_ERROR, web.error);
        case Http::State::Aborted:
            return Fail(question, HTTP_ERROR, "http request aborted");
        case Http::State::ConnectionTimedOut:
        case Http::State::TimedOut:
            return Fail(question, HTTP_TIMEOUT_ERROR, "http request timeout");
    }
}

// The message has been read by now: with some codes it says what the server knows better.
void APIManager::TakeAnswer(Question& question, const Http::Answer& web) {
    // An unreadable time becomes 0, which SaveServerTime ignores; of several good ones the last
    // stays. This comes before the code is looked at, so a refusal sets the clock too.
    for (const std::string& time : Values(web, ServerHeader::time))
        SaveServerTime(NumberIn<std::int64_t>(time).value_or(0));

    const auto codes = Values(web, ServerHeader::code), texts = Values(web, ServerHeader::text);
    // An answer without a readable code counts as UNKNOWN_ERROR.
    const int code = codes.empty() ? UNKNOWN_ERROR : NumberIn<int>(codes.front()).value_or(UNKNOWN_ERROR);
    // Codes below SUCCESS pass as well here, while the open line takes SUCCESS alone.
    if (code <= SUCCESS) return Succeed(question);
    Refuse(question, ErrorCode(code), texts.empty() ? "Unknow" : texts.front());
}

// ---- The end of a request ----

void APIManager::Refuse(Question& question, ErrorCode code, const std::string& reason) {
    // Passes the parsed message along, unlike the other failures, whose callbacks get null.
    Fail(question, code, reason, true);
    // What is said of an old token doesn't matter to the new one.
    auto& account = AccountManager::Instance();
    if (question.token != account.token) return;
    if (code == TOKEN_EXPIRE_ERROR) account.OnTokenExpire();
    if (code == REFRESH_TOKEN_EXPIRE_ERROR) account.OnRefreshTokenExpire();
}

// The exchange lets only the first end through, whether it is this one or Fail. The callback and
// the answer are captured by themselves, so the question may go before they are used.
void APIManager::Succeed(Question& question) {
    if (std::exchange(question.isOver, true)) return;
    answers_.push_back(
        {question.name, [answered = question.answered, answer = question.answer] { answered(*answer); }});
}

void APIManager::Fail(Question& question, ErrorCode code, const std::string& reason, bool hasAnswer) {
    if (std::exchange(question.isOver, true)) return;
    const auto answer = hasAnswer ? question.answer : nullptr;
    // The callback gets a bare pointer that this entry keeps alive; it must not be kept after the
    // callback returns.
    failures_.push_back({question.name, [failed = question.failed, code, reason, answer] {
                             failed(code, reason, answer.get());
                         }});
}

void APIManager::RunNext(std::deque<Call>& calls) {
    if (calls.empty()) return;
    // The call leaves the queue before it runs. If it throws, it is reported once and not run
    // again in the next frame.
    const Call call = std::move(calls.front());
    calls.pop_front();
    try {
        call.run();
    } catch (const std::exception& error) {
        DebugUtil::LogError("{0} failed: {1}", call.name, error.what());
        BIManager::Instance().SendException(error, call.name);
    }
}
