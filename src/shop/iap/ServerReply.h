#pragma once

#include <memory>
#include <string>

#include "engine/time/Routine.h"
#include "network/APIManager.h"
#include "protocol/error_code.pb.h"

// An answer of the server that a routine waits for.
template <class Answer>
struct ServerReply {
    bool isOver = false;
    APIManager::ErrorCode code{};  // 0: it did what it was asked to.
    std::string reason;
    Answer answer;

    bool IsDone() const { return code == 0; }
};

// Sends a request:  const auto reply = Ask<SFulfillPayment>(request);  co_await Answered(reply);
template <class Answer, class Request>
std::shared_ptr<ServerReply<Answer>> Ask(const Request& request) {
    const auto reply = std::make_shared<ServerReply<Answer>>();
    APIManager::Instance().Send<Request, Answer>(
        request,
        [reply](const Answer& answer) {
            reply->answer = answer;
            reply->isOver = true;
        },
        [reply](APIManager::ErrorCode code, const std::string& reason, const Answer*) {
            reply->code = code;
            reply->reason = reason;
            reply->isOver = true;
        });
    return reply;
}

template <class Answer>
Wait Answered(std::shared_ptr<ServerReply<Answer>> reply) {
    return Until([reply] { return reply->isOver; });
}
