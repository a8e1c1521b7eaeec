#include "network/APIManager.h"

#include <google/protobuf/message.h>

#include <utility>

#include "engine/system/Pending.h"
#include "network/BIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

REGISTER_COMPONENT(APIManager);

}  // namespace

LoginStatus APIManager::loginStatus() const { return AccountManager::Instance().loginStatus; }
bool APIManager::HasLogin() const { return AccountManager::Instance().HasLogin(); }
void APIManager::Clear() { AccountManager::Instance().Clear(); }

void APIManager::InitImmediately() {}

void APIManager::Frame() {
    for (auto* calls : {&pushes_, &answers_, &failures_}) RunNext(*calls);
}

void APIManager::RunNext(std::deque<Call>& calls) {
    if (calls.empty()) return;
    const Call call = std::move(calls.front());
    calls.pop_front();
    try {
        call.run();
    } catch (const std::exception& error) {
        LogCaught(call.name.c_str());
        BIManager::Instance().SendException(error, 0, call.name);
    }
}

void APIManager::Ask(const Message& request, std::shared_ptr<Message> answer, Answered answered,
                     Failed failed) {
    const std::string& name = request.GetDescriptor()->name();
    const auto question = std::make_shared<Question>(Question{.name = name,
                                                              .body = request.SerializeAsString(),
                                                              .answer = std::move(answer),
                                                              .answered = std::move(answered),
                                                              .failed = std::move(failed)});
    Start(SendOverHttp(question));
}

Routine APIManager::SendOverHttp(std::shared_ptr<Question> question) {
    Pending("APIManager::Send");
    Fail(*question, NETWORK_ERROR, "no network");
    co_return;
}

void APIManager::Succeed(Question& question) {
    if (std::exchange(question.isOver, true)) return;
    answers_.push_back(
        {question.name, [answered = question.answered, answer = question.answer] { answered(*answer); }});
}

void APIManager::Fail(Question& question, ErrorCode code, const std::string& reason, bool hasAnswer) {
    if (std::exchange(question.isOver, true)) return;
    failures_.push_back({question.name, [failed = question.failed, code, reason,
                                         answer = hasAnswer ? question.answer : nullptr] {
                             failed(code, reason, answer.get());
                         }});
}
