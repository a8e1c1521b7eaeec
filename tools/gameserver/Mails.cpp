/*
 * Delivers letters with presents and remembers who has claimed them. Their words and rewards stand
 * in two JSON documents, one for letters to everybody and one for kinds that single players get;
 * the database holds the rest. SendLetter adds a row to own_mails, and LettersTo joins such rows
 * with the general letters under their ids. Listing leaves out what HasClaimed finds in the table
 * mails, and claiming adds a row there.
 */
#include "Mails.h"

#include <map>
#include <string>

#include "GameServer.h"
#include "engine/data/Fields.h"
#include "engine/data/Json.h"
#include "protocol/error_code.pb.h"
#include "protocol/mail.pb.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

struct StoredWords {
    std::string title, message;
    FIELDS(StoredWords, title, message)
};

struct StoredMail {
    std::string title, message;
    std::map<std::string, StoredWords> texts;  // In other languages: "de".
    std::map<std::string, int> rewards;        // Amounts by the number of their resource.
    std::map<std::string, int> places;         // Rooms by the number of a place in them.
    std::string picture, link, button;
    FIELDS(StoredMail, title, message, texts, rewards, places, picture, link, button)
};

// Resources and rooms both become rewards, told apart by the reward type, which is set for rooms
// alone. The keys must begin with a number, or std::stoul throws.
void Write(const GameServer& server, const std::string& id, const StoredMail& stored, Mail& mail) {
    mail.set_mail_id(id);
    mail.mutable_mail_info()->set_title(stored.title);
    mail.mutable_mail_info()->set_message(stored.message);
    for (const auto& [locale, words] : stored.texts) {
        Mail::MailInfo& info = (*mail.mutable_locale_mail_infos())[locale];
        info.set_title(words.title);
        info.set_message(words.message);
    }
    for (const auto& [resource, amount] : stored.rewards) {
        Mail::Reward& reward = *mail.add_rewards();
        // {"101": 5} becomes the id 101 with the value 5.
        reward.set_reward_id(std::uint32_t(std::stoul(resource)));
        reward.set_reward_value(std::uint32_t(amount));
    }
    for (const auto& [place, room] : stored.places) {
        Mail::Reward& reward = *mail.add_rewards();
        // Here the key is the place and the value the room: {"7": 3} becomes the id 7 with "3" as
        // extra.
        reward.set_reward_type("room_node");
        reward.set_reward_id(std::uint32_t(std::stoul(place)));
        reward.set_extra(std::to_string(room));
    }
    mail.set_img_url(server.PictureAddress(stored.picture));
    mail.set_link(stored.link);
    mail.set_button_key(stored.button);
}

using Letters = std::map<std::string, StoredMail>;

// The letters to everybody, and the player's own.
Letters LettersTo(GameServer& server, std::int64_t player) {
    Letters letters = Json::Read<Letters>(server.Document("mails"));
    // A row holds no words, just the letter's id and kind. The words are looked up at each
    // request, so a change in the document also reaches letters sent before.
    const auto own = server.Memory().Run("SELECT id, kind FROM own_mails WHERE player = ?", {player});
    if (own.empty()) return letters;
    const Letters kinds = Json::Read<Letters>(server.Document("server/letters"));
    // A kind that has gone from the document is passed over, but its row stays, and the letter is
    // back when the kind is. If an id is also that of a general letter, emplace keeps the general
    // one.
    for (const auto& row : own)
        if (const auto found = kinds.find(row.Text(1)); found != kinds.end())
            letters.emplace(row.Text(0), found->second);
    return letters;
}

// One row in mails means claimed. General and own letters share this table, as both are known by
// their id.
bool HasClaimed(Database& memory, const std::string& id, const Visitor& visitor) {
    return !memory
                .Run("SELECT 1 FROM mails WHERE mail = ? AND player = ?", {id, std::int64_t(visitor.player)})
                .empty();
}

}  // namespace

// The limit counts letters of this kind that were ever sent, claimed or not, since no row is taken
// out of own_mails here. With `most` at 5, the fifth letter still goes out as 4 >= 5 is false, and
// the sixth doesn't.
bool SendLetter(GameServer& server, std::int64_t player, const std::string& kind, int most) {
    Database& memory = server.Memory();
    const auto sent =
        memory.Run("SELECT COUNT(*) FROM own_mails WHERE player = ? AND kind = ?", {player, kind});
    const bool isThere = !memory.Run("SELECT 1 FROM players WHERE id = ?", {player}).empty();
    // COUNT gives a row even when it counts nothing, so front() is there.
    if (!isThere || sent.front().Number(0) >= most) return false;
    // The made-up id keeps several letters of one kind apart, so that each can be claimed by
    // itself.
    memory.Run("INSERT INTO own_mails VALUES (?, ?, ?)", {GameServer::MadeByChance(), player, kind});
    return true;
}

// Letters to all players, and to single ones. Each of them gets each letter once.
static const Topic mails([](GameServer& server) {
    // Despite its name this table holds claims, not letters. Its key allows one claim per letter
    // and player.
    server.Memory().Run("CREATE TABLE IF NOT EXISTS mails (mail, player, PRIMARY KEY (mail, player))");
    server.Memory().Run("CREATE TABLE IF NOT EXISTS own_mails (id PRIMARY KEY, player, kind)");
    // The keys are the ids under which claims are stored. Renaming "welcome" would offer it anew
    // to players who have had it.
    server.BeginDocument("mails", R"({
    "welcome": {
        "title": "Hello!", "message": "Nice to have you here. Something for your new home.", "rewards": {"101": 5},
        "texts": {"de": {"title": "Hallo!", "message": "Schön, dass du da bist. Etwas für dein neues Zuhause."}}
    },
    "weather": {"title": "What a day!", "message": "The sun is out. We just wanted to say hello.",
                "picture": "share/sunny_day.png", "button": "&key.UI_button_ok",
                "texts": {"de": {"title": "Was für ein Tag!",
                                 "message": "Die Sonne scheint. Wir wollten nur Hallo sagen."}}},
    "parcel": {
        "title": "A whole parcel", "message": "We couldn't decide, so we packed it all.",
        "rewards": {"201": 100, "101": 5, "302": 900},
        "texts": {"de": {"title": "Ein ganzes Paket", "message": "Wir konnten uns nicht entscheiden: Es ist alles drin."}}
    }
})");
    // The keys are the kinds that callers hand to SendLetter, so "invitation" must keep its name
    // for invitations to bring a letter.
    server.BeginDocument("server/letters", R"({
    "invitation": {
        "title": "A new player!", "message": "Somebody has come by your invitation. Thank you!", "rewards": {"101": 20},
        "texts": {"de": {"title": "Jemand Neues!", "message": "Deine Einladung hat jemanden hergebracht. Danke!"}}
    }
})");

    server.On<CListMail, SListMail>([&](const CListMail&, SListMail& answer, const Visitor& visitor) {
        for (const auto& [id, stored] : LettersTo(server, std::int64_t(visitor.player)))
            if (!HasClaimed(server.Memory(), id, visitor)) Write(server, id, stored, *answer.add_mails());
        return SUCCESS;
    });
    server.On<CClaimMail, SClaimMail>(
        [&](const CClaimMail& request, SClaimMail& answer, const Visitor& visitor) {
            const std::string& id = request.mail_id();
            // Looking among the player's own choice of letters refuses invented ids and those of
            // other players before a row is written.
            if (!LettersTo(server, std::int64_t(visitor.player)).contains(id)) return PARAMETER_ERROR;
            // A second claim gets an error of its own, and the INSERT isn't tried, which the key
            // of the table would reject.
            if (HasClaimed(server.Memory(), id, visitor)) return DATABASE_DUPLICATE_KEY_ERROR;
            server.Memory().Run("INSERT INTO mails VALUES (?, ?)", {id, std::int64_t(visitor.player)});
            // The answer names just the letter; what it brings was told by the list.
            answer.set_mail_id(id);
            return SUCCESS;
        });
    server.On<CCheckClaimMails, SCheckClaimMails>(
        [&](const CCheckClaimMails& request, SCheckClaimMails& answer, const Visitor& visitor) {
            // An unknown id is no error here and gives false, like a letter that is still to be
            // claimed.
            for (const std::string& id : request.mail_ids())
                (*answer.mutable_check_result())[id] = HasClaimed(server.Memory(), id, visitor);
            return SUCCESS;
        });
});
