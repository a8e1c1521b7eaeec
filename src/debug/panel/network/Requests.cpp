// Requests that the server has a way for, and that nothing in the game sends. Each goes out empty.

#include <fmt/format.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <memory>

#include "debug/panel/network/Questions.h"
#include "network/APIManager.h"
#include "protocol/error_code.pb.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using google::protobuf::Message;

// Sends a message known only by its name, by way of protobuf's descriptors, so that the list below
// needs no code for each type. The name is kept as a view in both handlers, which may run much
// later; it must therefore point at lasting text, as the literals in names do.
void Send(std::string_view name) {
    // The pool knows types by their full names: "CBindEmail" is looked up as
    // "QuorraKit.Network.API.Protocol.CBindEmail". A type that isn't compiled in gives null, and
    // the line below says so instead of sending.
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(
        "QuorraKit.Network.API.Protocol." + std::string(name));
    if (!type) return Questions::Say(fmt::format("{}: there is no such message", name));
    const auto answered = [name](const Message& answer) {
        // The answer's type isn't known here, so its size is told instead of its content; 0 bytes
        // means that it came with every field at its default.
        Questions::Say(fmt::format("{}: {}, {} bytes", name, ErrorCode_Name(SUCCESS), answer.ByteSizeLong()));
    };
    const auto failed = [name](ErrorCode code, const std::string& reason, const Message*) {
        Questions::Say(fmt::format("{}: {} {}", name, ErrorCode_Name(code), reason));
    };
    // The prototype belongs to the factory and is shared, so it must not be sent or deleted. New
    // makes an empty message of the same type, which the caller owns; unique_ptr frees it when
    // this function ends.
    const std::unique_ptr<Message> request(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
    APIManager::Instance().Send(*request, answered, failed);
}

// CDeleteAccount is none of them: it would do so.
constexpr std::string_view names[] = {"CBindEmail",
                                      "CUnbindEmail",
                                      "CInviteFinished",
                                      "CListInvited",
                                      "CGetPlayerProperties",
                                      "CCheckDeleteAccount",
                                      "CCheckSubscription",
                                      "CAutoSendUserComplainMessage",
                                      "CCheckClaimMail",
                                      "CGetAdMediationConfigs",
                                      "CGetActivities",
                                      "CGetResActivities",
                                      "CGetActivityTimes",
                                      "CGetBundles",
                                      "CGetResBundles",
                                      "CGetNewResBundles",
                                      "CGetShopConfig",
                                      "CGetProfileFixList",
                                      "CDeleteProfileFix",
                                      "CListLeaderboard",
                                      "CListLeaderboardFriends",
                                      "CUpdateLeaderboard",
                                      "CListMultipleLeaderboards",
                                      "CUpdateMultipleLeaderboards",
                                      "CGetMultipleLeaderboardsMeInfo",
                                      "CQuitMultipleLeaderboards"};

// Must stand before the theme below: the span takes the vector's address and size when the theme
// is built, and within a file globals are built from top to bottom. It is const, so it can't grow
// and leave the span pointing at old memory.
const std::vector<Question> questions = [] {
    std::vector<Question> questions;
    // The inner lambda copies the name, since the loop's variable is gone by the time of a click.
    for (const std::string_view name : names) questions.push_back({name, [name] { Send(name); }});
    return questions;
}();
const Questions requests("Requests that nobody sends", questions);

}  // namespace
