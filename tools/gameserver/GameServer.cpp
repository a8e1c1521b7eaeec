/*
 * Holds what all ways into the server share: the topics, the database, the tokens and the planned
 * faults. Topics sign up before the server exists; the constructor lets each one teach it requests
 * and only then opens the web server. A request passes through ReplyTo, which decodes it, has
 * CarryOut do the work and seals the answer. The lock working_ makes the work take turns, while
 * noting_ guards faults, request names and the log.
 */
#include "GameServer.h"

#include <fmt/format.h>
#include <google/protobuf/message.h>
#include <openssl/rand.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "engine/data/Resources.h"
#include "network/formats/APIConfig.h"
#include "protocol/error_code.pb.h"

using namespace QuorraKit::Network::API::Protocol;
using google::protobuf::Message;

namespace {

// Topics are static objects in several files, and C++ doesn't fix the order in which these are
// made. A static inside a function exists from its first use, so whichever topic comes first finds
// the list ready.
std::vector<std::function<void(GameServer&)>>& Topics() {
    static std::vector<std::function<void(GameServer&)>> topics;
    return topics;
}

}  // namespace

Topic::Topic(std::function<void(GameServer&)> teach) { Topics().push_back(std::move(teach)); }

// Members are made in the order of the header, so folder_ is filled before database_ uses it. The
// comma creates the folder before SQLite opens a file in it.
GameServer::GameServer(std::filesystem::path folder, std::string secret, int port, std::string files)
    : filesAddress(std::move(files)),
      folder_(std::move(folder)),
      secret_(std::move(secret)),
      database_((std::filesystem::create_directories(folder_), folder_ / "server.db")) {
    database_.Run("CREATE TABLE IF NOT EXISTS tokens (token TEXT PRIMARY KEY, player, expires)");
    for (const auto& teach : Topics()) teach(*this);
    // This comes last because requests read subjects_ and pages_ without a lock. Making and
    // opening are two steps, since the handlers use web_ themselves.
    web_.emplace(port, [this](const WebRequest& web) { return Answer(web); });
    web_->Open();
}

// It stands here because the header only declares Message, and deleting the ones in subjects_
// needs the whole type.
GameServer::~GameServer() = default;

// ---- What topics do ----

void GameServer::Teach(std::unique_ptr<Message> request, std::unique_ptr<Message> answer,
                       Work<Message, Message> work) {
    const std::string name = request->GetDescriptor()->name();
    const APIEntry* route = APIConfig::Find(name);
    if (!route || route->Answer() != answer->GetDescriptor()->name())
        throw std::logic_error(name + " has no route, or another answer");
    // These two messages are only patterns: ReplyTo makes fresh ones from them for each request.
    if (!subjects_.try_emplace(name, Subject{std::move(request), std::move(answer), std::move(work)}).second)
        throw std::logic_error(name + " is answered twice");
}

std::uint64_t GameServer::Now() {
    using namespace std::chrono;
    return std::uint64_t(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

std::string GameServer::MadeByChance() {
    unsigned char bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("there is no chance on this machine");
    // The format holds for each byte, so 7 becomes "07" and 16 bytes always give 32 digits.
    return fmt::format("{:02x}", fmt::join(bytes, ""));
}

static std::filesystem::path DocumentFile(const std::filesystem::path& folder, const std::string& name) {
    return folder / "config" / (name + ".json");
}

std::string GameServer::Document(const std::string& name) const {
    if (!Resources::IsSafePath(name)) return {};
    std::ifstream file(DocumentFile(folder_, name), std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

void GameServer::BeginDocument(const std::string& name, const std::string& text) {
    const std::filesystem::path file = DocumentFile(folder_, name);
    if (std::filesystem::exists(file)) return;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << text << '\n';
}

std::string GameServer::PictureAddress(const std::string& name) const {
    if (name.find("://") != name.npos) return name;
    return name.empty() || filesAddress.empty() ? "" : filesAddress + name;
}

std::string GameServer::LogIn(std::uint64_t player, std::chrono::seconds time) {
    const std::string token = MadeByChance();
    // A topic may call this from within its work, when CarryOut holds the lock already; hence a
    // recursive mutex. The token then belongs to that transaction and is gone if the work throws.
    // An hour adds 1000 * 3600 = 3600000 milliseconds.
    const std::lock_guard lock(working_);
    database_.Run("INSERT INTO tokens VALUES (?, ?, ?)",
                  {token, std::int64_t(player), std::int64_t(Now()) + 1000 * time.count()});
    return token;
}

// ---- Requests ----

static bool Read(const ServerMessage& bytes, const std::string& secret, Message& message) {
    try {
        return message.ParseFromString(bytes.Open(secret));
    } catch (const std::runtime_error&) {
        return false;
    }
}

std::optional<GameServer::Reply> GameServer::ReplyTo(const Question& question, const Fault& fault) {
    const auto begin = std::chrono::steady_clock::now();
    const auto note = [&](const std::string& outcome) {
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - begin;
        Note(fmt::format("{} {} {:.0f} ms", question.request, outcome, time.count()));
    };

    ErrorCode code = API_NOT_EXISTS_ERROR;
    std::string message;
    if (fault.code) {
        code = ErrorCode(*fault.code);
    } else if (const auto subject = subjects_.find(question.request); subject != subjects_.end()) {
        const std::unique_ptr<Message> request(subject->second.request->New());
        const std::unique_ptr<Message> answer(subject->second.answer->New());
        if (!Read(question.message, secret_, *request)) {
            note("UNREADABLE");
            return {};
        }
        code = CarryOut(subject->second, *request, *answer, question.visitor);
        message = answer->SerializeAsString();
    }
    const std::string text = ErrorCode_Name(code);
    note(text);
    // Encoded protobuf messages can be joined end to end, so newFields simply follow the answer.
    // Bytes given by fault.message replace both.
    return Reply{code, text,
                 ServerMessage::Seal(fault.message.value_or(message + fault.newFields), question.takesGzip,
                                     fault.hasOtherSecret ? "another secret" : secret_)};
}

GameServer::ErrorCode GameServer::CarryOut(const Subject& subject, const Message& request, Message& answer,
                                           Visitor visitor) {
    ErrorCode code = TOKEN_EXPIRE_ERROR;
    const std::lock_guard lock(working_);
    // The token is looked up in the same transaction as the work. Only an exception undoes
    // changes: a topic that returns an error code keeps what it has written until then. The code
    // set above stands when the visitor may not ask.
    database_.Transact([&] {
        visitor.player = PlayerOf(visitor.token);
        // Find can't come back empty here, as Teach has refused requests without a route.
        const bool mayAsk = visitor.player || APIConfig::Find(request.GetDescriptor()->name())->ignoreAuth;
        if (mayAsk) code = subject.work(request, answer, visitor);
    });
    return code;
}

std::uint64_t GameServer::PlayerOf(const std::string& token) {
    const auto players = database_.Run("SELECT player FROM tokens WHERE token = ? AND expires > ?",
                                       {token, std::int64_t(Now())});
    return players.empty() ? 0 : std::uint64_t(players.front().Number(0));
}

// ---- What tests do ----

void GameServer::Misbehave(const Fault& fault, int times, const std::string& request) {
    const std::lock_guard lock(noting_);
    faults_.insert(faults_.end(), std::size_t(times), {request, fault});
}

GameServer::Fault GameServer::NextFault(const std::string& request) {
    const std::lock_guard lock(noting_);
    requests_.push_back(request);
    // The first fault that fits is used up, and others keep their places. With one for "CLogin"
    // and then one for any name, "CSendGifts" takes the second, and the first still waits for a
    // "CLogin".
    const auto next = std::ranges::find_if(
        faults_, [&](const auto& fault) { return fault.first.empty() || fault.first == request; });
    if (next == faults_.end()) return {};
    const Fault fault = next->second;
    faults_.erase(next);
    return fault;
}

std::vector<std::string> GameServer::Requests() {
    const std::lock_guard lock(noting_);
    return std::exchange(requests_, {});
}

// What somebody has asked for and how it went, but never what was in it.
void GameServer::Note(const std::string& line) {
    const std::lock_guard lock(noting_);
    std::ofstream(folder_ / "log.txt", std::ios::app) << line << std::endl;
}
