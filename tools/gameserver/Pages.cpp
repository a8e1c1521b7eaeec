#include "GameServer.h"

// What the game leads to outside of itself: these stand for its page in the store, and for the makers' own.
static const Topic pages([](GameServer& server) {
    server.OnPage("/store", [](const WebRequest&) {
        return WebPage{"The store", "Here players rate the game. Five stars, please!", ""};
    });
    server.OnPage("/our_page", [](const WebRequest&) {
        return WebPage{"Our own page", "Pictures of new rooms, and answers to many questions.", ""};
    });
});
