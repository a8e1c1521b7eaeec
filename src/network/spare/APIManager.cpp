/*
 * Sends a request whose answer type is known only at run time, and registers the handlers for
 * pushes. Both work by the protobuf message's own name: Send derives the answer's type from it,
 * and Listen files its handler under it.
 */
#include "network/APIManager.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <utility>

#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

void APIManager::Clear() { AccountManager::Instance().Clear(); }

void APIManager::Send(const Message& request, Callback<const Message&> answered,
                      Callback<ErrorCode, const std::string&, const Message*> failed) {
    const std::string& name = request.GetDescriptor()->name();
    DebugUtil::LogWarning("{0}: Send is deprecated without an answer's type, please use Send<T1,T2> instead.",
                          name);
    // The first letter of the name gives way to S within the same package, so CLogin in package p
    // looks for p.SLogin. With no such generated type, `failed` is called at once and nothing is
    // sent.
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(
        request.GetDescriptor()->file()->package() + ".S" + name.substr(1));
    if (!type) return failed(PARAMETER_ERROR, "request and response type not match", nullptr);
    const std::shared_ptr<Message> answer(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
    // The body is serialised here, so changing the request afterwards doesn't alter what is sent.
    Ask(
        name, [body = request.SerializeAsString()] { return body; }, answer, answered, failed, false);
}

void APIManager::Listen(std::shared_ptr<Message> push, Answered pushed) {
    const std::string& name = push->GetDescriptor()->name();
    if (listeners_.contains(name)) DebugUtil::Log("push callback duplicated, replacing...");
    // One handler per message name: a later call replaces both the message and the callback.
    listeners_[name] = {std::move(push), std::move(pushed)};
}
