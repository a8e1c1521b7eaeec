#include "GameServer.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"

using namespace QuorraKit::Network::API::Protocol;

// Documents that the game asks for by their names. Without one the answer names none, and the game goes by
// what it has. Those below "server/" are nobody else's business.
static const Topic config([](GameServer& server) {
    // The oldest program that is still served, and whether older ones must be updated:
    // {"google": 2, "force": {"google": true}}
    server.BeginDocument("minSupportAppVer", R"({"google": 1})");

    server.On<CGetConfig, SGetConfig>([&](const CGetConfig& request, SGetConfig& answer, const Visitor&) {
        if (request.route().starts_with("server/")) return SUCCESS;
        const std::string text = server.Document(request.route());
        if (!text.empty()) answer.mutable_config()->set_json(text);
        return SUCCESS;
    });
});
