/*
 * Serves the lines that stay open, and answers their events through the same ReplyTo as web
 * requests. Open turns a web request into a socket and gives it to Talk, which passes the packets
 * on to Hear. Hear enters a line in lines_ once its token is accepted, Push writes to the lines in
 * there, and Talk takes the line out at the end.
 */
#include <google/protobuf/message.h>
#include <microhttpd.h>

#include <exception>

#include "GameServer.h"
#include "OpenLine.h"
#include "protocol/error_code.pb.h"

using namespace QuorraKit::Network::API::Protocol;
using Type = SocketPacket::Type;

bool GameServer::Open(const WebRequest& web) {
    const Fault fault = NextFault(web.path);
    web_->Wait(fault.delay);
    if (fault.delay >= LocalServer::forEver) return false;
    if (fault.status) return web.Answer(fault.status, "an error page");

    const Visitor visitor{0, web.Argument(ServerHeader::device), web.Argument(ServerHeader::token)};
    return web.KeepOpen([this, visitor, fault](int socket, const std::string& early) {
        if (fault.isLost) return;
        OpenLine line(socket, early);
        Talk(line, visitor);
    });
}

void GameServer::Talk(OpenLine& line, const Visitor& visitor) {
    try {
        line.Run([&](const SocketPacket& packet) { Hear(line, packet, visitor); },
                 [&] { return web_->IsEnding(); });
    } catch (const std::exception& error) {
        Note(std::string("/socket.io/ UNREADABLE: ") + error.what());
    }
    // Note takes noting_ itself, so this lock has to come after it. The line must leave the set
    // before Open's handler destroys it. Push holds the same lock while it writes, so the line
    // can't vanish under it.
    const std::lock_guard lock(noting_);
    lines_.erase(&line);
}

void GameServer::Hear(OpenLine& line, const SocketPacket& packet, const Visitor& visitor) {
    if (packet.type == Type::Connect) {
        const std::lock_guard lock(working_);
        if (!PlayerOf(visitor.token)) {
            line.Say({.type = Type::Refusal, .arguments = {R"({"message": "not login"})"}});
            return line.HangUp();
        }
        // The greeting goes out before the line joins the set, so that no push can overtake it.
        line.Say({.type = Type::Connect, .arguments = {R"({"sid": "line"})"}});
        const std::lock_guard noting(noting_);
        lines_.insert(&line);
    }
    if (packet.type != Type::Event) return;

    const std::string name = packet.Text(0);
    const Fault fault = NextFault(name);
    web_->Wait(fault.delay);
    if (fault.delay >= LocalServer::forEver) return;
    const auto reply = ReplyTo({name, {packet.FirstAttachment(), packet.IsSet(2)}, visitor, true}, fault);
    if (fault.isLost) return line.HangUp();
    // Without a number the packet asks for no acknowledgement, but its work has been done all the
    // same.
    if (!reply || !packet.number) return;
    line.Say({.type = Type::Acknowledgement,
              .number = packet.number,
              .arguments = {std::to_string(reply->code), reply->text,
                            SocketPacket::Attachment{reply->message.body}, reply->message.isPacked}});
}

void GameServer::Push(const google::protobuf::Message& message) {
    const std::string body = ServerMessage::Seal(message.SerializeAsString(), false, secret_).body;
    const std::lock_guard lock(noting_);
    for (OpenLine* line : lines_)
        line->Say({.arguments = {"/push", message.GetDescriptor()->name(), SocketPacket::Attachment{body}}});
}
