#include "engine/system/Curl.h"

#include <cstdlib>
#include <string_view>

namespace {

// The user's own exceptions from his proxy, and always this machine.
std::string WithoutProxy() {
    const char* own = std::getenv("no_proxy");
    if (!own) own = std::getenv("NO_PROXY");
    if (!own || !*own) return "localhost,127.0.0.0/8,::1";
    return own == std::string_view("*") ? own : std::string(own) + ",localhost,127.0.0.0/8,::1";
}

}  // namespace

void SetWay(CURL* handle, const std::string& url) {
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_NOPROXY, WithoutProxy().c_str());
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // Or ending a request would wait for a name server that doesn't answer.
}
