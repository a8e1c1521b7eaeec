#include "GameServer.h"

#include <fmt/format.h>
#include <google/protobuf/message.h>
#include <microhttpd.h>
#include <openssl/rand.h>

#include <algorithm>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "engine/data/Resources.h"
#include "network/formats/APIConfig.h"
#include "network/formats/ServerMessage.h"
#include "protocol/error_code.pb.h"

using namespace QuorraKit::Network::API::Protocol;
using google::protobuf::Message;

namespace {

std::vector<std::function<void(GameServer&)>>& Topics() {
    static std::vector<std::function<void(GameServer&)>> topics;
    return topics;
}

// The request that came this way. Several share a path and differ in what the server is to do.
const APIEntry* RouteOf(const WebRequest& web) {
    const std::string method = web.Header(ServerHeader::method);
    const auto entries = APIConfig::APIEntries();
    const auto found = std::ranges::find_if(
        entries, [&](const APIEntry& entry) { return entry.uri == web.path && entry.method == method; });
    return found == entries.end() ? nullptr : &*found;
}

using Headers = std::map<std::string_view, std::string>;

bool Send(const WebRequest& web, int status, std::string body, const Headers& headers = {}) {
    MHD_Response* response = MHD_create_response_from_buffer(body.size(), body.data(), MHD_RESPMEM_MUST_COPY);
    for (const auto& [name, value] : headers)
        MHD_add_response_header(response, std::string(name).c_str(), value.c_str());
    const MHD_Result result = MHD_queue_response(web.connection, unsigned(status), response);
    MHD_destroy_response(response);
    return result == MHD_YES;
}

}  // namespace

Topic::Topic(std::function<void(GameServer&)> teach) { Topics().push_back(std::move(teach)); }

struct GameServer::Outcome {
    ErrorCode code = SUCCESS;
    std::string message;
};

GameServer::GameServer(std::filesystem::path folder, std::string secret, int port)
    : folder_(std::move(folder)),
      secret_(std::move(secret)),
      database_((std::filesystem::create_directories(folder_), folder_ / "server.db")) {
    database_.Run("CREATE TABLE IF NOT EXISTS tokens (token TEXT PRIMARY KEY, player, expires)");
    for (const auto& teach : Topics()) teach(*this);
    web_.emplace(port, [this](const WebRequest& web) { return Answer(web); });
}

GameServer::~GameServer() = default;

// ---- What topics do ----

void GameServer::Teach(std::unique_ptr<Message> request, std::unique_ptr<Message> answer,
                       Work<Message, Message> work) {
    const std::string name = request->GetDescriptor()->name();
    const APIEntry* route = APIConfig::Find(name);
    if (!route || route->Answer() != answer->GetDescriptor()->name())
        throw std::logic_error(name + " has no route, or another answer");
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

std::string GameServer::LogIn(std::uint64_t player, std::chrono::seconds time) {
    const std::string token = MadeByChance();
    const std::lock_guard lock(working_);
    database_.Run("INSERT INTO tokens VALUES (?, ?, ?)",
                  {token, std::int64_t(player), std::int64_t(Now()) + 1000 * time.count()});
    return token;
}

// ---- Answers ----

bool GameServer::Answer(const WebRequest& web) {
    const auto begin = std::chrono::steady_clock::now();
    const APIEntry* route = RouteOf(web);
    const std::string name = route ? std::string(route->request) : web.path;
    const Fault fault = NextFault(name);
    web_->Wait(fault.delay);
    if (fault.delay >= LocalServer::forEver) return false;
    if (fault.status) return Send(web, fault.status, "an error page");

    std::optional<Outcome> outcome = Outcome{API_NOT_EXISTS_ERROR, {}};
    if (fault.code)
        outcome->code = ErrorCode(*fault.code);
    else if (route)
        outcome = CarryOut(*route, {web.body, !web.Header(ServerHeader::gzip).empty()},
                           {.device = web.Header(ServerHeader::device)}, web.Header(ServerHeader::token));
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - begin;
    Note(fmt::format("{} {} {:.0f} ms", name, outcome ? ErrorCode_Name(outcome->code) : "UNREADABLE",
                     time.count()));
    if (!outcome) return Send(web, MHD_HTTP_BAD_REQUEST, "This can't be read.");
    if (fault.isLost) return false;

    const ServerMessage answer = ServerMessage::Seal(
        fault.message.value_or(outcome->message + fault.newFields),
        !web.Header(ServerHeader::acceptsGzip).empty(), fault.hasOtherSecret ? "another secret" : secret_);
    Headers headers{{ServerHeader::time, fault.time.value_or(std::to_string(Now()))}};
    if (!fault.hasNoCode) headers[ServerHeader::code] = std::to_string(outcome->code);
    if (outcome->code != SUCCESS) headers[ServerHeader::text] = ErrorCode_Name(outcome->code);
    if (answer.isPacked) headers[ServerHeader::gzip] = "1";
    return Send(web, MHD_HTTP_OK, answer.body, headers);
}

std::optional<GameServer::Outcome> GameServer::CarryOut(const APIEntry& route, const ServerMessage& message,
                                                        Visitor visitor, const std::string& token) {
    const auto subject = subjects_.find(route.request);
    if (subject == subjects_.end()) return Outcome{API_NOT_EXISTS_ERROR, {}};
    const std::unique_ptr<Message> request(subject->second.request->New());
    const std::unique_ptr<Message> answer(subject->second.answer->New());
    try {
        if (!request->ParseFromString(message.Open(secret_))) return {};
    } catch (const std::runtime_error&) {
        return {};
    }

    Outcome outcome;
    const std::lock_guard lock(working_);
    database_.Transact([&] {
        const auto players = database_.Run("SELECT player FROM tokens WHERE token = ? AND expires > ?",
                                           {token, std::int64_t(Now())});
        if (!players.empty()) visitor.player = std::uint64_t(players.front().Number(0));
        const bool mayAsk = route.ignoreAuth || visitor.player;
        outcome.code = mayAsk ? subject->second.work(*request, *answer, visitor) : TOKEN_EXPIRE_ERROR;
    });
    answer->SerializeToString(&outcome.message);
    return outcome;
}

// ---- What tests do ----

void GameServer::Misbehave(const Fault& fault, int times, const std::string& request) {
    const std::lock_guard lock(noting_);
    faults_.insert(faults_.end(), std::size_t(times), {request, fault});
}

GameServer::Fault GameServer::NextFault(const std::string& request) {
    const std::lock_guard lock(noting_);
    requests_.push_back(request);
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
