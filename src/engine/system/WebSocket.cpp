/*
 * Speaks the client's side of the WebSocket protocol over a connection that libcurl opens. Each
 * Move first connects, then sends, then receives, and none of these waits for the network. The
 * HTTP call lies in `waiting` from the start, while messages queue up in wslay until the server's
 * greeting has been accepted. From then on wslay writes its frames into `waiting` and reads them
 * from `incoming`, and finished messages gather until Move hands them over. Any failure ends in
 * Line::Close, after which Move does nothing more with the network.
 */
#include "engine/system/WebSocket.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <wslay/wslay.h>

#include <utility>

#include "engine/system/Curl.h"

namespace {

constexpr std::size_t longestGreeting = 16 << 10;
constexpr std::uint64_t longestMessage = 64 << 20;
constexpr std::size_t mostInAFrame = 256 << 10;  // However much there is to say, the game goes on.

std::string Base64(const unsigned char* bytes, std::size_t size) {
    // Each three bytes, begun or full, become four characters: 16 bytes need 18 / 3 * 4 = 24, and
    // one more for the zero.
    std::string text((size + 2) / 3 * 4 + 1, '\0');  // OpenSSL writes a zero behind it.
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes, int(size));
    text.pop_back();
    return text;
}

std::string NewKey() {
    unsigned char bytes[16];
    RAND_bytes(bytes, sizeof bytes);
    return Base64(bytes, sizeof bytes);
}

std::string Part(CURLU* url, CURLUPart part) {
    char* text = nullptr;
    // libcurl allocates the text, so it is copied and given back with curl_free. A part that the
    // address lacks leaves the pointer null and becomes an empty string.
    curl_url_get(url, part, &text, 0);
    const std::string copy = text ? text : "";
    curl_free(text);
    return copy;
}

// The call that asks a web server to keep the line open.
std::string Call(const std::string& address, const std::string& key) {
    CURLU* const url = curl_url();
    curl_url_set(url, CURLUPART_URL, address.c_str(), 0);
    // Both are empty unless the address names them, and then their ":" and "?" are left out too.
    // Path /chat, query room=2 and port 8443 give "GET /chat?room=2" and a Host that ends in
    // ":8443".
    const std::string port = Part(url, CURLUPART_PORT), query = Part(url, CURLUPART_QUERY);
    const std::string call = "GET " + Part(url, CURLUPART_PATH) + (query.empty() ? "" : "?") + query +
                             " HTTP/1.1\r\nHost: " + Part(url, CURLUPART_HOST) + (port.empty() ? "" : ":") +
                             port +
                             "\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\n"
                             "Sec-WebSocket-Key: " +
                             key + "\r\n\r\n";
    curl_url_cleanup(url);
    return call;
}

}  // namespace

// libcurl opens the connection and carries the bytes; wslay makes messages of them.
struct WebSocket::Line {
    CURLM* const network = curl_multi_init();
    CURL* const handle = curl_easy_init();
    wslay_event_context_ptr frames = nullptr;
    const std::string key = NewKey();
    State state = State::Opening;
    bool isConnected = false;
    std::string error;
    std::string incoming;  // What has come, and how much of it is read.
    std::size_t read = 0;
    std::string waiting, leaving;  // What TLS has begun to send must stay where it is: that is `leaving`.
    std::size_t left = 0;          // How much of `leaving` has gone.
    std::vector<Message> messages;

    explicit Line(const std::string& url);
    // wslay keeps a pointer to this object, and the handles are freed once, so there can be no
    // copy.
    Line(const Line&) = delete;
    ~Line();

    void Connect();
    void Receive();
    void ReadGreeting();
    void ReadFrames();
    void Send();
    void Close(const std::string& reason);
};

WebSocket::Line::Line(const std::string& url) {
    // curl_easy_setopt takes its value as a variable argument, so the type must fit exactly: hence
    // 1L and the cast to long. CONNECT_ONLY makes libcurl stop once the connection stands and
    // leave the bytes to Send and Receive.
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
    SetWay(handle, url);
    set(CURLOPT_CONNECT_ONLY, 1L);
    set(CURLOPT_HTTPPROXYTUNNEL, 1L);
    set(CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));  // Later ones know no such lines.
    // It is the first thing to go out, since Send lets wslay add frames only once the state is
    // Open.
    waiting = Call(url, key);
    if (curl_multi_add_handle(network, handle) != CURLM_OK) Close("the line can't be opened");

    wslay_event_callbacks callbacks{};
    // Gives wslay the next unread part of `incoming`. When there is none, WOULDBLOCK says "later";
    // without it, -1 would count as a broken line.
    callbacks.recv_callback = [](wslay_event_context_ptr context, std::uint8_t* bytes, std::size_t most, int,
                                 void* user) {
        Line& line = *static_cast<Line*>(user);
        const std::size_t size = line.incoming.copy(reinterpret_cast<char*>(bytes), most, line.read);
        line.read += size;
        if (!size) wslay_event_set_error(context, WSLAY_ERR_WOULDBLOCK);
        return size ? ssize_t(size) : -1;
    };
    // Collects frames until 256 KiB are waiting; the rest stays queued in wslay for a later frame.
    // The size is checked before appending, so the last piece may go beyond the limit.
    callbacks.send_callback = [](wslay_event_context_ptr context, const std::uint8_t* bytes, std::size_t size,
                                 int, void* user) {
        std::string& waiting = static_cast<Line*>(user)->waiting;
        const bool isFull = waiting.size() >= mostInAFrame;
        if (isFull)
            wslay_event_set_error(context, WSLAY_ERR_WOULDBLOCK);
        else
            waiting.append(reinterpret_cast<const char*>(bytes), size);
        return isFull ? -1 : ssize_t(size);
    };
    callbacks.genmask_callback = [](wslay_event_context_ptr, std::uint8_t* bytes, std::size_t size, void*) {
        return RAND_bytes(bytes, int(size)) == 1 ? 0 : -1;
    };
    callbacks.on_msg_recv_callback = [](wslay_event_context_ptr, const wslay_event_on_msg_recv_arg* message,
                                        void* user) {
        // Pings, pongs and closes are wslay's own business, and the owner never sees them.
        if (wslay_is_ctrl_frame(message->opcode)) return;
        static_cast<Line*>(user)->messages.push_back(
            {{reinterpret_cast<const char*>(message->msg), message->msg_length},
             message->opcode == WSLAY_TEXT_FRAME});
    };
    wslay_event_context_client_init(&frames, &callbacks, this);
    wslay_event_config_set_max_recv_msg_length(frames, longestMessage);
}

WebSocket::Line::~Line() {
    // The farewell is tried once, and nobody waits for an answer. It needs both `frames` and
    // `handle`, so they are freed after it.
    if (state == State::Open) {
        wslay_event_queue_close(frames, WSLAY_CODE_GOING_AWAY, nullptr, 0);
        Send();
    }
    wslay_event_context_free(frames);
    curl_multi_remove_handle(network, handle);
    curl_easy_cleanup(handle);
    curl_multi_cleanup(network);
}

void WebSocket::Line::Close(const std::string& reason) {
    // The first reason stays. ReadFrames relies on this when its Send has already closed the line
    // with an error.
    if (state == State::Closed) return;
    state = State::Closed;
    error = reason;
}

void WebSocket::Line::Connect() {
    int count = 0;
    curl_multi_perform(network, &count);
    const CURLMsg* const done = curl_multi_info_read(network, &count);
    // No news means that the connection is still being made; the next Move asks again.
    if (!done) return;
    isConnected = done->data.result == CURLE_OK;
    if (!isConnected) Close(curl_easy_strerror(done->data.result));
}

// What came before the server hung up still counts.
void WebSocket::Line::Receive() {
    char bytes[16 << 10];
    std::size_t size = 0;
    CURLcode result = CURLE_OK;
    // At most 16 full buffers of 16 KiB, so that a busy server can't hold the frame up. What is
    // left comes with the next Move.
    for (std::size_t sum = 0; sum < mostInAFrame; sum += size) {
        result = curl_easy_recv(handle, bytes, sizeof bytes, &size);
        if (result != CURLE_OK || !size) break;
        incoming.append(bytes, size);
    }
    if (state == State::Opening) ReadGreeting();
    // Not an "else": the server's first frames may have come right behind its greeting.
    if (state == State::Open) ReadFrames();
    // The line still stands if there was nothing more for now, or if the loop stopped at its limit
    // with bytes in hand. Success without a byte means that the other side has closed.
    if (result == CURLE_AGAIN || size) return;
    Close(result == CURLE_OK ? "the server has hung up" : curl_easy_strerror(result));
}

void WebSocket::Line::ReadGreeting() {
    const std::size_t end = incoming.find("\r\n\r\n");
    if (end == incoming.npos) {
        if (incoming.size() > longestGreeting) Close("the server doesn't greet");
        return;
    }
    const std::string greeting = incoming.substr(0, end);
    // Only the greeting and its empty line go; bytes behind them already belong to frames.
    incoming.erase(0, end + 4);
    if (!greeting.starts_with("HTTP/1.1 101") || greeting.find(ProofFor(key)) == greeting.npos)
        return Close("the server keeps no line open: " + greeting.substr(0, greeting.find('\r')));
    state = State::Open;
}

void WebSocket::Line::ReadFrames() {
    const bool isSound = wslay_event_recv(frames) == 0;
    // wslay has copied what it took, so `read` returns to 0 together with the erased bytes.
    incoming.erase(0, std::exchange(read, 0));
    if (isSound && wslay_event_want_read(frames)) return;
    Send();  // The server hears why.
    Close(wslay_event_get_close_received(frames) ? "the server has closed the line"
                                                 : "the server's message can't be read");
}

void WebSocket::Line::Send() {
    if (state == State::Open) wslay_event_send(frames);
    // New bytes never join `leaving` while it is under way. Of 1000 bytes 600 may go at once; then
    // `left` is 600, and the next try offers the other 400 from the same memory, in this call or,
    // after CURLE_AGAIN, in a later one.
    while (!leaving.empty() || !waiting.empty()) {
        if (leaving.empty()) leaving.swap(waiting);
        std::size_t size = 0;
        const CURLcode result = curl_easy_send(handle, leaving.data() + left, leaving.size() - left, &size);
        if (result == CURLE_AGAIN) return;
        if (result != CURLE_OK) return Close(curl_easy_strerror(result));
        left += size;
        if (left < leaving.size()) continue;
        leaving.clear();
        left = 0;
    }
}

std::string WebSocket::ProofFor(const std::string& key) {
    // The protocol fixes this text. SHA-1 gives 20 bytes, which become 28 characters.
    const std::string asked = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(asked.data(), asked.size(), digest, &size, EVP_sha1(), nullptr);
    return Base64(digest, size);
}

WebSocket::WebSocket(const std::string& url) : line_(std::make_unique<Line>(url)) {}
// Stands here because unique_ptr can delete a Line only where the type is complete.
WebSocket::~WebSocket() = default;

void WebSocket::Send(const Message& message) {
    const wslay_event_msg frame{std::uint8_t(message.isText ? WSLAY_TEXT_FRAME : WSLAY_BINARY_FRAME),
                                reinterpret_cast<const std::uint8_t*>(message.bytes.data()),
                                message.bytes.size()};
    wslay_event_queue_msg(line_->frames, &frame);
}

std::vector<WebSocket::Message> WebSocket::Move() {
    // The state is looked at anew before each step, since the one before may have closed the line.
    // Messages that came before the end are still returned, so an owner should use them before it
    // acts on Closed.
    if (line_->state == State::Opening && !line_->isConnected) line_->Connect();
    if (line_->isConnected && line_->state != State::Closed) line_->Send();
    if (line_->isConnected && line_->state != State::Closed) line_->Receive();
    return std::exchange(line_->messages, {});
}

WebSocket::State WebSocket::Now() const { return line_->state; }
const std::string& WebSocket::Error() const { return line_->error; }
