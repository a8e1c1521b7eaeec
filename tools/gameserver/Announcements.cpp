/*
 * Turns a JSON document of announcements, keyed by their ids, into the answer that the game asks
 * for. The document is read at each request and goes out in the order of the ids, since a map
 * sorts them. Every player gets the whole list: the condition on players is passed on and not
 * checked here.
 */
#include <limits>
#include <map>
#include <string>

#include "GameServer.h"
#include "engine/data/Fields.h"
#include "engine/data/Json.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

// One entry of the document; its id is the key and not a field. FIELDS names the members that are
// read from JSON, so a new member has to be added there too.
struct StoredAnnouncement {
    std::string title, message;
    std::map<std::string, std::string> titles, messages;  // In other languages: "de".
    std::string picture, link;
    std::string players;  // Who it is for, as JSON; empty: everybody.
    FIELDS(StoredAnnouncement, title, message, titles, messages, picture, link, players)
};

}  // namespace

// What all players are to hear. A link that begins with "/" leads to a page of this server.
static const Topic announcements([](GameServer& server) {
    server.BeginDocument("announcements", R"({
    "new_rooms": {
        "title": "New rooms!", "message": "Have you seen the studio? It's under the roof, and full of colours.",
        "titles": {"de": "Neue Räume!"},
        "messages": {"de": "Hast du schon das Atelier gesehen? Es liegt unter dem Dach und steckt voller Farben."},
        "picture": "share/new_rooms.png", "link": "/our_page"
    }
})");

    server.On<CListAnnouncements, SListAnnouncements>([&](const CListAnnouncements&,
                                                          SListAnnouncements& answer, const Visitor&) {
        const auto all =
            Json::Read<std::map<std::string, StoredAnnouncement>>(server.Document("announcements"));
        for (const auto& [id, stored] : all) {
            Announcement& announcement = *answer.add_announcement();
            announcement.set_announcement_id(id);
            // The largest number stands for an announcement without an end.
            announcement.set_end_time(std::numeric_limits<std::uint64_t>::max());
            announcement.set_msg_title(stored.title);
            announcement.set_msg_text(stored.message);
            announcement.mutable_locale_msg_titles()->insert(stored.titles.begin(), stored.titles.end());
            announcement.mutable_locale_msg_infos()->insert(stored.messages.begin(), stored.messages.end());
            announcement.set_img_url(server.PictureAddress(stored.picture));
            // "/our_page" gets the server's address in front; a link that begins otherwise goes
            // out as it is.
            announcement.set_link(stored.link.starts_with('/') ? server.Address() + stored.link
                                                               : stored.link);
            announcement.set_player_condition(stored.players);
        }
        return SUCCESS;
    });
});
