/*
 * Answers requests that come over HTTP. Answer sorts them by path: open lines, uploaded pictures
 * and browser pages go their own ways. What is left counts as a game request: NameOf finds its
 * name, NextFault says what is to go wrong, and ReplyTo does the work. The outcome travels in a
 * header with status 200, even when the code is a refusal.
 */
#include <fmt/format.h>
#include <microhttpd.h>

#include <algorithm>
#include <fstream>
#include <iterator>

#include "GameServer.h"
#include "engine/data/Resources.h"
#include "network/formats/APIConfig.h"
#include "protocol/error_code.pb.h"

using namespace QuorraKit::Network::API::Protocol;

// The name of what came this way. Several requests share a path and differ in what the server is to do.
static std::string NameOf(const WebRequest& web) {
    const std::string method = web.Header(ServerHeader::method);
    const auto entries = APIConfig::APIEntries();
    const auto found = std::ranges::find_if(
        entries, [&](const APIEntry& entry) { return entry.uri == web.path && entry.method == method; });
    // A path without a route serves as its own name. It still shows up in Requests and in the log,
    // and ReplyTo, which has no subject for it, answers API_NOT_EXISTS_ERROR.
    return found == entries.end() ? web.path : std::string(found->request);
}

// A picture that a player has uploaded.
static bool ShowFile(const std::filesystem::path& folder, const WebRequest& web) {
    const std::string name = web.path.substr(1);
    std::ifstream file;
    // "/uploads/a.jpg" is looked for as "uploads/a.jpg" in the folder. A refused name leaves the
    // file closed and so ends in the same 404 as a missing one.
    if (Resources::IsSafePath(name)) file.open(folder / name, std::ios::binary);
    if (!file.is_open()) return web.Answer(MHD_HTTP_NOT_FOUND, "There is no such picture.");
    return web.Answer(MHD_HTTP_OK, {std::istreambuf_iterator<char>(file), {}},
                      {{"Content-Type", "image/jpeg"}});
}

bool GameServer::Answer(const WebRequest& web) {
    if (web.path == "/socket.io/") return Open(web);
    if (web.path.starts_with("/uploads/")) return ShowFile(folder_, web);
    if (pages_.contains(web.path)) return ShowPage(web);
    const std::string name = NameOf(web);
    const Fault fault = NextFault(name);
    web_->Wait(fault.delay);
    if (fault.delay >= LocalServer::forEver) return false;
    // Faults up to here keep the request from being carried out. A lost one is dropped only after
    // ReplyTo, so its changes stay and just the answer is missing.
    if (fault.status) return web.Answer(fault.status, "an error page");

    const auto reply = ReplyTo({name,
                                {web.body, !web.Header(ServerHeader::gzip).empty()},
                                {0, web.Header(ServerHeader::device), web.Header(ServerHeader::token)},
                                !web.Header(ServerHeader::acceptsGzip).empty()},
                               fault);
    if (fault.isLost) return false;
    if (!reply) return web.Answer(MHD_HTTP_BAD_REQUEST, "This can't be read.");
    WebRequest::Headers headers{{ServerHeader::time, fault.time.value_or(std::to_string(Now()))}};
    if (!fault.hasNoCode) headers[ServerHeader::code] = std::to_string(reply->code);
    if (reply->code != SUCCESS) headers[ServerHeader::text] = reply->text;
    if (reply->message.isPacked) headers[ServerHeader::gzip] = "1";
    return web.Answer(MHD_HTTP_OK, reply->message.body, headers);
}

bool GameServer::ShowPage(const WebRequest& web) {
    WebPage page;
    {
        // Pages share the database with game requests, so they take the same lock. It is let go
        // before the page is laid out and sent.
        const std::lock_guard lock(working_);
        database_.Transact([&] { page = pages_.at(web.path)(web); });
    }
    // A form without an action posts to the address that it came from.
    const std::string button =
        page.button.empty() ? "" : "<form method=post><button>" + page.button + "</button></form>";
    const std::string text = fmt::format(R"(<!DOCTYPE html>
<meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>{0}</title>
<style>
body {{ font: 20px sans-serif; color: #5B3716; background: #FDEFD3; text-align: center; padding: 15vh 2em }}
button {{ font: inherit; color: white; background: #62B53B; border: 0; border-radius: 1em; padding: .7em 2em }}
</style>
<h1>{0}</h1><p>{1}</p>{2}
)",
                                         page.title, page.text, button);
    return web.Answer(MHD_HTTP_OK, text, {{"Content-Type", "text/html; charset=utf-8"}});
}
