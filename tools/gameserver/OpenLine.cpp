/*
 * Speaks WebSocket over an open socket, with wslay doing the framing. Run greets the game and then
 * repeats Move, which receives, hands packets to `hear`, and sends what waits. Received messages
 * pass from wslay's callback through heard_ and reader_. Other threads reach the line through Say
 * and HangUp, which just leave something under the mutex for the next Move; wslay itself is
 * touched by the thread in Run alone.
 */
#include "OpenLine.h"

#include <poll.h>
#include <sys/socket.h>
#include <wslay/wslay.h>

#include <chrono>
#include <utility>

#include "engine/data/Json.h"

using Type = SocketPacket::Type;
using Time = std::chrono::steady_clock;

// 64 * 2^20 = 67108864 bytes.
static constexpr std::uint64_t longestMessage = 64 << 20;

OpenLine::OpenLine(int socket, std::string early) : socket_(socket), early_(std::move(early)) {
    wslay_event_callbacks callbacks{};
    callbacks.recv_callback = [](wslay_event_context_ptr context, std::uint8_t* bytes, std::size_t most, int,
                                 void* user) {
        OpenLine& line = *static_cast<OpenLine*>(user);
        // What came with the request is older than anything on the socket, so it must be used up
        // first, or the frames would be out of order.
        if (const std::size_t size = line.early_.copy(reinterpret_cast<char*>(bytes), most)) {
            line.early_.erase(0, size);
            return ssize_t(size);
        }
        const ssize_t size = recv(line.socket_, bytes, most, MSG_DONTWAIT);
        if (size > 0) return size;
        // A size of 0 means that the other side has hung up, so it counts as failure and not as
        // silence.
        const bool isJustQuiet = size < 0 && (errno == EAGAIN || errno == EINTR);
        wslay_event_set_error(context, isJustQuiet ? WSLAY_ERR_WOULDBLOCK : WSLAY_ERR_CALLBACK_FAILURE);
        return ssize_t(-1);
    };
    callbacks.send_callback = [](wslay_event_context_ptr context, const std::uint8_t* bytes, std::size_t size,
                                 int, void* user) {
        // MSG_NOSIGNAL turns writing to a closed line into an error; otherwise SIGPIPE could end
        // the whole process.
        const ssize_t sent =
            send(static_cast<OpenLine*>(user)->socket_, bytes, size, MSG_DONTWAIT | MSG_NOSIGNAL);
        if (sent >= 0) return sent;
        const bool isJustFull = errno == EAGAIN || errno == EINTR;
        wslay_event_set_error(context, isJustFull ? WSLAY_ERR_WOULDBLOCK : WSLAY_ERR_CALLBACK_FAILURE);
        return ssize_t(-1);
    };
    callbacks.on_msg_recv_callback = [](wslay_event_context_ptr, const wslay_event_on_msg_recv_arg* message,
                                        void* user) {
        // wslay answers pings and closing frames by itself, so they aren't messages for the
        // reader.
        if (wslay_is_ctrl_frame(message->opcode)) return;
        static_cast<OpenLine*>(user)->heard_.push_back(
            {{reinterpret_cast<const char*>(message->msg), message->msg_length},
             message->opcode == WSLAY_TEXT_FRAME});
    };
    wslay_event_context_server_init(&frames_, &callbacks, this);
    wslay_event_config_set_max_recv_msg_length(frames_, longestMessage);
}

// Frees wslay's state but leaves the socket open, for whoever lent it to close.
OpenLine::~OpenLine() { wslay_event_context_free(frames_); }

void OpenLine::Say(SocketPacket packet) {
    const std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(packet));
}

void OpenLine::HangUp() {
    const std::lock_guard lock(mutex_);
    isOver_ = true;
}

void OpenLine::Run(const std::function<void(const SocketPacket&)>& hear,
                   const std::function<bool()>& isOver) {
    const SocketGreeting greeting{"line"};
    Say({.type = Type::Open, .arguments = {Json::Write(greeting)}});
    auto lastPing = Time::now();
    // Move comes before isOver, so the greeting is sent even if the end has come already.
    // `continue` leads back here too, and the wait inside Move keeps the loop from spinning.
    while (Move(hear) && !isOver()) {
        if (Time::now() - lastPing < std::chrono::milliseconds(greeting.pingInterval)) continue;
        lastPing = Time::now();
        Say({.type = Type::Ping});
    }
}

// Waits a moment for something to hear, and says what waits.
bool OpenLine::Move(const std::function<void(const SocketPacket&)>& hear) {
    constexpr int moment = 5;  // Milliseconds.
    // POLLOUT is asked for only when something is left to send: a socket is nearly always
    // writable, and poll would return at once.
    pollfd wait{socket_, short(wslay_event_want_write(frames_) ? POLLIN | POLLOUT : POLLIN), 0};
    // Bytes in early_ don't show on the socket, so there is no waiting for them. Say doesn't wake
    // poll, so its packet may wait these 5 milliseconds.
    poll(&wait, 1, early_.empty() ? moment : 0);
    // A failure is kept for the end, so that messages heard before it still reach `hear`.
    const bool isSound = wslay_event_recv(frames_) == 0;
    // This runs without the mutex, so `hear` may call Say or HangUp on this same line without
    // blocking itself. Not every message gives a packet.
    for (WebSocket::Message& message : std::exchange(heard_, {}))
        if (const auto packet = reader_.Read(std::move(message))) hear(*packet);

    bool isOver;
    {
        const std::lock_guard lock(mutex_);
        isOver = isOver_;
        for (const SocketPacket& packet : std::exchange(waiting_, {}))
            for (const WebSocket::Message& message : packet.Messages()) {
                const wslay_event_msg frame{
                    std::uint8_t(message.isText ? WSLAY_TEXT_FRAME : WSLAY_BINARY_FRAME),
                    reinterpret_cast<const std::uint8_t*>(message.bytes.data()), message.bytes.size()};
                // wslay copies the bytes, so the message may go away after this call.
                wslay_event_queue_msg(frames_, &frame);
            }
    }
    // Sending stands first, so it is tried even when the line is over: what was said before HangUp
    // still has a chance to go out.
    return wslay_event_send(frames_) == 0 && isSound && wslay_event_want_read(frames_) && !isOver;
}
