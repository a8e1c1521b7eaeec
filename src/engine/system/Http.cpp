/*
 * Sends requests through one curl multi handle and gives the answers back at the start of a frame.
 * Send stores a Transfer under a new id and hands it to curl. BeginFrame lets curl work, during
 * which ReadHeader and ReadBody fill the answer, then notes what has ended and calls those who
 * asked. Abort only sets a mark, so a transfer leaves the map in GiveAnswers or Close. The map and
 * the handle are shared without a lock, so the calls belong on one thread.
 */
#include "engine/system/Http.h"

#include <algorithm>
#include <cctype>
#include <memory>

#include "engine/system/Curl.h"
#include "engine/system/Program.h"

namespace Http {

namespace {

struct Transfer {
    Request request;
    Callback<const Answer&> answered;
    Answer answer;
    CURL* handle = curl_easy_init();
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = "";
    bool isAborted = false;
    bool hasEnded = false;

    Transfer() = default;
    Transfer(const Transfer&) = delete;
    ~Transfer();
};

CURLM* Network() {
    static CURLM* const network = curl_multi_init();
    return network;
}

std::map<RequestId, std::unique_ptr<Transfer>> transfers;
RequestId lastId = 0;
std::string userAgent;

constexpr std::size_t mostKept = 32 << 20;
std::size_t kept = 0;  // Of all bodies together.

Transfer::~Transfer() {
    kept -= answer.body.size();
    // curl wants the handle out of the multi handle before it is cleaned up, and the headers kept
    // until it no longer uses them.
    curl_multi_remove_handle(Network(), handle);
    curl_easy_cleanup(handle);
    curl_slist_free_all(headers);
}

// curl gives one line a call, and takes a result other than size as a failure. Names are kept in
// small letters, and a repeated header adds to its list.
std::size_t ReadHeader(char* bytes, std::size_t, std::size_t size, void* user) {
    Answer& answer = static_cast<Transfer*>(user)->answer;
    const std::string_view line(bytes, size);
    if (line.starts_with("HTTP/")) answer.headers.clear();  // An earlier "100 Continue" had its own.
    const std::size_t colon = line.find(':');
    if (colon == line.npos) return size;
    std::string name(line.substr(0, colon));
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
    const std::size_t begin = line.find_first_not_of(" \t", colon + 1);
    const std::size_t end = line.find_last_not_of(" \t\r\n");
    answer.headers[name].emplace_back(begin <= end ? line.substr(begin, end + 1 - begin) : "");
    return size;
}

// Keeps a piece of the body for the answer.
bool Keep(Transfer& transfer, std::string_view bytes) {
    std::string& body = transfer.answer.body;
    // Compared with the room left, not with a sum that could overflow. Neither difference drops
    // below zero, as the earlier pieces were checked in the same way. With largestBody 1000 and
    // 900 bytes there, 101 more are refused.
    if (bytes.size() > std::min(transfer.request.largestBody - body.size(), mostKept - kept)) {
        transfer.answer.error = "the answer is too large";
        kept -= body.size();  // At once, so that the others have room.
        body.clear();
        return false;
    }
    body += bytes;
    kept += bytes.size();
    return true;
}

std::size_t ReadBody(char* bytes, std::size_t, std::size_t size, void* user) {
    constexpr std::size_t refused = 0;
    Transfer& transfer = *static_cast<Transfer*>(user);
    if (transfer.isAborted || transfer.answered.IsGone()) return refused;
    long status = 0;
    curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
    // Other bodies are passed over but count as taken, so the transfer still ends as Finished with
    // its status.
    if (status < 200 || status > 299) return size;
    const auto& receive = transfer.request.receive;
    // An exception must not pass through curl, which is C.
    try {
        const bool isTaken = receive ? receive(int(status), {bytes, size}) : Keep(transfer, {bytes, size});
        return isTaken ? size : refused;
    } catch (...) {
        LogCaught("Http::Request");
        return refused;
    }
}

void Prepare(Transfer& transfer) {
    // curl doesn't copy the posted data, the header list or the error buffer, so they have to be
    // the transfer's own and stay in place until its end.
    const Request& request = transfer.request;
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(transfer.handle, option, value); };
    const auto add = [&](const char* header) {
        transfer.headers = curl_slist_append(transfer.headers, header);
    };
    for (const std::string& header : request.headers) add(header.c_str());
    if (request.post) {
        add("Expect:");  // Or a large body would wait until the server asks for it.
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.post->size()));
        set(CURLOPT_POSTFIELDS, request.post->data());
    }
    SetWay(transfer.handle, request.url);
    // A file may have moved. What is sent is meant for this server alone, and may not be carried out twice.
    set(CURLOPT_FOLLOWLOCATION, long(!request.post));
    set(CURLOPT_MAXREDIRS, 5L);
    // Servers for trial know no https.
    set(CURLOPT_REDIR_PROTOCOLS_STR, Program::IsOnThisMachine(request.url) ? "http,https" : "https");
    set(CURLOPT_NOBODY, long(request.onlyHeaders));
    set(CURLOPT_HTTPHEADER, transfer.headers);
    if (!userAgent.empty()) set(CURLOPT_USERAGENT, userAgent.c_str());
    set(CURLOPT_FRESH_CONNECT, long(request.onNewConnection));
    set(CURLOPT_FORBID_REUSE, long(request.onNewConnection));
    set(CURLOPT_CONNECTTIMEOUT_MS, long(request.connectTimeout * 1000));
    set(CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
    set(CURLOPT_ERRORBUFFER, transfer.error);
    set(CURLOPT_HEADERFUNCTION, &ReadHeader);
    set(CURLOPT_HEADERDATA, &transfer);
    set(CURLOPT_WRITEFUNCTION, &ReadBody);
    set(CURLOPT_WRITEDATA, &transfer);
    set(CURLOPT_PRIVATE, &transfer);
}

// The pre-transfer time stays 0 until the connection is ready for the request, so a timeout before
// that is the connection's, whichever limit ran out.
State StateOf(CURL* handle, CURLcode result) {
    if (result == CURLE_OK) return State::Finished;
    if (result != CURLE_OPERATION_TIMEDOUT) return State::Error;
    curl_off_t reached = 0;
    curl_easy_getinfo(handle, CURLINFO_PRETRANSFER_TIME_T, &reached);
    return reached > 0 ? State::TimedOut : State::ConnectionTimedOut;
}

void NoteEnded() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(Network(), &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        long status = 0;
        curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
        Answer& answer = transfer->answer;
        answer.status = int(status);
        answer.state = StateOf(message->easy_handle, message->data.result);
        // Keep may have left a better reason than curl's, which would only speak of a failed
        // write.
        if (answer.state != State::Finished && answer.error.empty())
            answer.error = *transfer->error ? transfer->error : curl_easy_strerror(message->data.result);
        transfer->hasEnded = true;
    }
}

// An answer may send and abort others, even one that has ended in the same frame.
void GiveAnswers() {
    std::vector<RequestId> ended;
    for (const auto& [id, transfer] : transfers)
        if (transfer->hasEnded || transfer->isAborted || transfer->answered.IsGone()) ended.push_back(id);
    for (const RequestId id : ended) {
        // Taken out of the map first, so that it outlives a Close from its own answer. Nothing is
        // found when an earlier answer has closed all.
        const auto found = transfers.extract(id);
        if (!found) continue;
        Transfer& transfer = *found.mapped();
        // Looked at again here, as an answer just given may have aborted this one; that counts
        // even if it had ended.
        if (transfer.isAborted) transfer.answer.state = State::Aborted;
        try {
            transfer.answered(transfer.answer);
        } catch (...) {
            LogCaught("Http::Request");
        }
    }
}

}  // namespace

void SetUserAgent(const std::string& name) { userAgent = name; }

std::string Escape(const std::string& argument) {
    char* const text = curl_easy_escape(nullptr, argument.data(), int(argument.size()));
    const std::string escaped = text ? text : "";
    curl_free(text);
    return escaped;
}

RequestId Send(Request request, Callback<const Answer&> answered) {
    auto transfer = std::make_unique<Transfer>();
    transfer->request = std::move(request);
    transfer->answered = std::move(answered);
    Prepare(*transfer);
    // No answer is given from here: a handle that curl refuses counts as ended and is answered by
    // the next BeginFrame.
    transfer->hasEnded = curl_multi_add_handle(Network(), transfer->handle) != CURLM_OK;
    transfers[++lastId] = std::move(transfer);
    return lastId;
}

bool IsAsking() { return !transfers.empty(); }

// Only a mark, since a receive callback may call this while curl is still at work on the handle.
// The answer then comes with State::Aborted; an id that is gone is ignored.
void Abort(RequestId id) {
    const auto found = transfers.find(id);
    if (found != transfers.end()) found->second->isAborted = true;
}

void BeginFrame(bool waits) {
    if (transfers.empty()) return;
    int running = 0;
    curl_multi_perform(Network(), &running);
    if (waits && running) {
        // Waits 16 ms at most, 1000 / 60 in whole numbers, and less when something arrives.
        curl_multi_poll(Network(), nullptr, 0, 1000 / 60, nullptr);
        curl_multi_perform(Network(), &running);
    }
    NoteEnded();
    GiveAnswers();
}

// Ends the transfers without giving their answers.
void Close() { transfers.clear(); }

}  // namespace Http
