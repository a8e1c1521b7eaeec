#include "GameServer.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"

using namespace QuorraKit::Network::API::Protocol;

// The game tells that somebody plays, and learns the time.
static const Topic heartBeat([](GameServer& server) {
    server.On<CHeartBeat, SHeartBeat>([](const CHeartBeat&, SHeartBeat& answer, const Visitor&) {
        answer.set_timestamp(GameServer::Now());
        return SUCCESS;
    });
});
