/*
 * Tells whether the game can reach its servers, without sending them anything. SetServers settles
 * the answer at once when one address lies on this machine or when all are empty. Otherwise
 * Network looks for a route out whenever it is asked, and keeps what it found for a second.
 * SetNetwork fixes a value and ends the looking until SetServers is called again.
 */
#include <arpa/inet.h>
#include <curl/curl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>

#include "engine/system/Program.h"
#include "engine/time/Clock.h"

namespace Program {

namespace {

constexpr double secondsBetweenLooks = 1;

Reachability network = Reachability::None;
bool mustLook = false;  // The servers are elsewhere, and the way to them comes and goes.
double nextLook = 0;

std::string HostOf(const std::string& address) {
    CURLU* const url = curl_url();
    char* host = nullptr;
    curl_url_set(url, CURLUPART_URL, address.c_str(), 0);
    curl_url_get(url, CURLUPART_HOST, &host, 0);
    // Null when the address can't be parsed; the empty name then matches nothing in
    // IsOnThisMachine.
    const std::string name = host ? host : "";
    curl_free(host);
    curl_url_cleanup(url);
    return name;
}

// Connecting such a socket only looks for a route and sends nothing.
template <class Address>
bool HasRoute(const Address& address) {
    const auto* to = reinterpret_cast<const sockaddr*>(&address);
    const int socket = ::socket(to->sa_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    if (socket < 0) return false;
    const bool hasRoute = connect(socket, to, sizeof address) == 0;
    close(socket);
    return hasRoute;
}

// Both addresses are set aside for examples: nobody lives there.
bool HasWayOut() {
    sockaddr_in four{.sin_family = AF_INET, .sin_port = htons(9)};
    inet_pton(AF_INET, "192.0.2.1", &four.sin_addr);
    sockaddr_in6 six{.sin6_family = AF_INET6, .sin6_port = htons(9)};
    inet_pton(AF_INET6, "2001:db8::1", &six.sin6_addr);
    // One family is enough: a network with only IPv6 has no route to the first address.
    return HasRoute(four) || HasRoute(six);
}

}  // namespace

// A name may begin with 127, too.
bool IsOnThisMachine(const std::string& address) {
    const std::string host = HostOf(address);
    in_addr four{};
    const bool isNumber = inet_pton(AF_INET, host.c_str(), &four) == 1;
    return host == "localhost" || host == "[::1]" || (isNumber && ntohl(four.s_addr) >> 24 == 127);
}

Reachability Network() {
    if (mustLook && Clock::RealTime() >= nextLook) {
        nextLook = Clock::RealTime() + secondsBetweenLooks;
        network = HasWayOut() ? Reachability::LocalNetwork : Reachability::None;
    }
    return network;
}

void SetServers(const std::vector<std::string>& addresses) {
    SetNetwork(std::ranges::any_of(addresses, IsOnThisMachine) ? Reachability::LocalNetwork
                                                               : Reachability::None);
    // Must follow SetNetwork, which clears mustLook and sets the value that is read here.
    mustLook = network == Reachability::None &&
               std::ranges::any_of(addresses, [](const std::string& address) { return !address.empty(); });
    // The next call of Network looks without waiting out the second.
    nextLook = 0;
}

void SetNetwork(Reachability reachability) {
    network = reachability;
    mustLook = false;
}

}  // namespace Program
