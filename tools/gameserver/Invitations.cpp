#include <charconv>
#include <string>

#include "GameServer.h"
#include "Mails.h"

// Where invitations lead. Whoever comes to play from there brings a present to the player who has invited
// him.
static const Topic invitations([](GameServer& server) {
    server.OnPage("/landing_page/invite", [&](const WebRequest& web) -> WebPage {
        constexpr int most = 5;  // Presents for one player.
        if (web.method != "POST") return {"Come and play!", "A friend would like to play with you.", "Play"};
        const std::string code = web.Argument("invite_code");
        std::int64_t player = 0;
        const auto [end, error] = std::from_chars(code.data(), code.data() + code.size(), player);
        const bool isHeard =
            end == code.data() + code.size() && SendLetter(server, player, "invitation", most);
        return {"Have fun!", isHeard ? "Your friend hears that you are here." : "", ""};
    });
});
