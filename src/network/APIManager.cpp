#include "network/APIManager.h"

#include "engine/system/Pending.h"
#include "protocol/error_code.pb.h"

Routine APIManager::FailSoon(Callback<ErrorCode, const std::string&> failed) {
    Pending("APIManager::Send");
    co_await NextFrame();
    failed(QuorraKit::Network::API::Protocol::NETWORK_ERROR, "no network");
}
