#include <string>

#include "GameServer.h"

// What a link says may be anything, and stands on a page as it was typed.
static std::string Harmless(const std::string& text) {
    std::string harmless;
    for (const char letter : text) switch (letter) {
            case '<':
                harmless += "&lt;";
                break;
            case '&':
                harmless += "&amp;";
                break;
            case '"':
                harmless += "&quot;";
                break;
            default:
                harmless += letter;
        }
    return harmless;
}

// Only what players have uploaded here is shown.
static std::string Uploaded(const GameServer& server, const std::string& address) {
    const bool isOurs = address.starts_with(server.Address() + "/uploads/");
    return isOurs ? "<p><img style=\"max-width:100%\" src=\"" + Harmless(address) + "\">" : "";
}

// What the game leads to outside of itself: these stand for its page in the store, for the makers' own, and
// for those that its players share.
static const Topic pages([](GameServer& server) {
    server.OnPage("/store", [](const WebRequest&) {
        return WebPage{"The store", "Here players rate the game. Five stars, please!", ""};
    });
    server.OnPage("/our_page", [](const WebRequest&) {
        return WebPage{"Our own page", "Pictures of new rooms, and answers to many questions.", ""};
    });
    server.OnPage("/landing_page/achivements", [&](const WebRequest& web) {
        return WebPage{"A friend has done it!",
                       Harmless(web.Argument("name")) + Uploaded(server, web.Argument("imgUrl")), ""};
    });
    server.OnPage("/landing_page/gallery_share", [](const WebRequest& web) {
        return WebPage{"A card for you", "It has the number " + Harmless(web.Argument("id")) + ".", ""};
    });
    server.OnPage("/landing_page/share", [](const WebRequest& web) {
        return WebPage{"A friend has a new room!", "It is called " + Harmless(web.Argument("map")) + ".", ""};
    });
});
