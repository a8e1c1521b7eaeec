#include <string>

#include "GameServer.h"
#include "Mails.h"
#include "engine/data/NumberIn.h"

// Where invitations lead. Whoever comes to play from there brings a present to the player who has invited
// him.
static const Topic invitations([](GameServer& server) {
    server.OnPage("/landing_page/invite", [&](const WebRequest& web) -> WebPage {
        constexpr int most = 5;  // Presents for one player.
        if (web.method != "POST") return {"Come and play!", "A friend would like to play with you.", "Play"};
        const auto player = NumberIn<std::int64_t>(web.Argument("invite_code"));
        const bool isHeard = player && SendLetter(server, *player, "invitation", most);
        return {"Have fun!", isHeard ? "Your friend hears that you are here." : "", ""};
    });
});
